using System.Collections;

namespace Game;

/// <summary>Something that is there only while a seasonal event runs.</summary>
public sealed class SeasonalEnabler : Component
{
    private const float SecondsBetweenLooks = 30;

    public SeasonalEventType eventType;
    public SceneObject targetObject = null!;

    protected override void Started() => Run(Look());

    private IEnumerator Look()
    {
        while (!ST.GameplayManager.Alive())
            yield return null;
        while (true)
        {
            bool isOn = ST.GameplayManager.seasonalEventsController.OrNull()?.IsEventActive(eventType) == true;
            // Whoever is being fought ends the fight first, or what he has thrown would go on without him.
            if (!isOn)
                targetObject.GetAllInChildren<EnemyBoss>(includeInactive: false).ForEach(static boss => boss.ResetBoss(dead: false));
            targetObject.Active = isOn;
            yield return Wait.Seconds(SecondsBetweenLooks);
        }
    }
}
