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
            targetObject.Active = ST.GameplayManager.seasonalEventsController.OrNull()?.IsEventActive(eventType) == true;
            yield return Wait.Seconds(SecondsBetweenLooks);
        }
    }
}
