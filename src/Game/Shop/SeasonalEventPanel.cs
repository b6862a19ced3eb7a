namespace Game;

/// <summary>The window of a seasonal event.</summary>
[NotBuilt]
public partial class SeasonalEventPanel : Component
{
    [NotBuilt]
    public void SetUp(SeasonalEventType eventType) => NotBuilt.Report();
}
