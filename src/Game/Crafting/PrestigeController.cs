namespace Game;

/// <summary>Prestige tiers.</summary>
[NotBuilt]
public partial class PrestigeController : Component
{

    /// <summary>Its part of the hero's power.</summary>
    [NotBuilt]
    public int GetTotalPrestigePowerContribution()
    {
        NotBuilt.Report();
        return 0;
    }
}
