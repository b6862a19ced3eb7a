namespace Game;

/// <summary>The window of a resource building.</summary>
[NotBuilt]
public partial class BuildingsPanel : Component
{
    /// <summary>Closing leads back to the list of all buildings.</summary>
    [NotAuthored] public bool openAllBuildingsPanelOnClose;

    [NotBuilt]
    public void ShowBuildingsPanel(string uniqueId, WorldBuildingType buildingType) => NotBuilt.Report();
}
