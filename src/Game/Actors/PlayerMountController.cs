namespace Game;

/// <summary>The player's mount.</summary>
[NotBuilt]
public partial class PlayerMountController : Component
{

    /// <summary>Its part of the hero's power.</summary>
    [NotBuilt]
    public int GetTotalMountPowerContribution()
    {
        NotBuilt.Report();
        return 0;
    }
}
