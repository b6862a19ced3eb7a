namespace Game;

/// <summary>What an event sells. It is up to date whenever the event's window is.</summary>
public abstract partial class SeasonalEventTile : Component
{
    [NotAuthored] public SeasonalEventType bindedEventType;
    [NotAuthored] public int bindedItemIndex;

    protected static SeasonalEventsController Events => ST.GameplayManager.seasonalEventsController;

    protected override void Activated()
    {
        Events.OnAnyPanelUpdatePing += UpdateSelf;
        UpdateSelf();
    }

    protected override void Deactivated() => Events.OrNull()?.OnAnyPanelUpdatePing -= UpdateSelf;

    protected abstract void UpdateSelf();
}
