namespace Game;

/// <summary>The chest in which a building gathers its income.</summary>
[NotBuilt]
public partial class IncomeCollectController : Component
{
    [NotBuilt]
    public void PickedUp() => NotBuilt.Report();
}
