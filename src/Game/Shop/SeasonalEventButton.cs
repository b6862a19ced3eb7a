namespace Game;

/// <summary>The main menu's button of a running event.</summary>
[NotBuilt]
public partial class SeasonalEventButton : Component
{
    [NotBuilt]
    public void SetUp(SeasonalEventType type) => NotBuilt.Report();

    [NotBuilt]
    public void UpdateRedBadge() => NotBuilt.Report();
}
