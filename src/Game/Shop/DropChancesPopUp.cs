namespace Game;

/// <summary>The chances of what a seasonal event gives.</summary>
[NotBuilt]
public partial class DropChancesPopUp : Component
{
    [NotBuilt]
    public void SetUp(SeasonalEventType type) => NotBuilt.Report();
}
