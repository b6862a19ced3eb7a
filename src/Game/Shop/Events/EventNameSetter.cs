namespace Game;

/// <summary>Shows an event's name and a second line of text on a label in the world.</summary>
public class EventNameSetter : Component
{
    public SeasonalEventType eventType;
    public string lineKey = "";
    public WorldLabel text = null!;

    protected override void FirstFrame() =>
        text.Text = $"<color=green>{ST.GameplayManager.seasonalEventsController.GetEventDefinition(eventType)?.GetName()}</color>\n<b>{ST.Text(lineKey)}</b>";
}
