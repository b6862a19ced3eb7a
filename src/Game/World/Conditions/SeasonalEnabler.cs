using System.Collections;

namespace Game;

/// <summary>Shows an object only while a seasonal event is active.</summary>
public sealed class SeasonalEnabler : Component
{
    private const float CheckInterval = 30;

    public SeasonalEventType eventType;
    public SceneObject targetObject = null!;

    protected override void FirstFrame() => Run(CheckEvent());

    private IEnumerator CheckEvent()
    {
        while (!ST.GameplayManager.Alive())
            yield return null;
        while (true)
        {
            bool isOn = ST.GameplayManager.seasonalEventsController.OrNull()?.IsEventActive(eventType) == true;
            // If the object contains a boss, end his fight first. Otherwise his projectiles would remain.
            if (!isOn)
                targetObject.GetAllInChildren<EnemyBoss>(includeInactive: false).ForEach(static boss => boss.ResetBoss(dead: false));
            targetObject.Active = isOn;
            yield return Wait.Seconds(CheckInterval);
        }
    }
}
