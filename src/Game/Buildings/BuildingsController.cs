namespace Game;

/// <summary>Resource buildings.</summary>
[NotBuilt]
public partial class BuildingsController : Component
{

    /// <summary>Its part of the hero's power.</summary>
    [NotBuilt]
    public int GetTotalBuildingHeroPowerContribution()
    {
        NotBuilt.Report();
        return 0;
    }
}
