namespace Game;

/// <summary>Base class of the offers in an event's window. Each refreshes itself when the event's progress changes.</summary>
public abstract class SeasonalEventTile : Component
{
    [NotAuthored] public SeasonalEventType bindedEventType;
    [NotAuthored] public int bindedItemIndex;

    protected static SeasonalEventsController Events => ST.GameplayManager.seasonalEventsController;

    protected override void Activated()
    {
        Events.OnAnyPanelUpdatePing.While(this, UpdateSelf);
        UpdateSelf();
    }

    protected abstract void UpdateSelf();
}
