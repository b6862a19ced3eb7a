namespace Game;

/// <summary>Resource buildings.</summary>
[NotBuilt]
public partial class BuildingsController : Component
{
    public int GetHighestBuildingLevel() => ST.SaveManager.playerWorldData.Buildings.Values.Select(static building => building.level).DefaultIfEmpty().Max();

    /// <summary>Its part of the hero's power.</summary>
    [NotBuilt]
    public int GetTotalBuildingHeroPowerContribution()
    {
        NotBuilt.Report();
        return 0;
    }
}
