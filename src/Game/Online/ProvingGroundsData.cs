namespace Game;

/// <summary>The save's record of the proving grounds.</summary>
[NotBuilt]
public partial class ProvingGroundsData
{
    [NotBuilt]
    public bool IsHeroicModeActive()
    {
        NotBuilt.Report();
        return false;
    }
}
