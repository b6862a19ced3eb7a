namespace Game;

/// <summary>The save's record of the player's progress.</summary>
[NotBuilt]
public partial class PlayerProgressData
{
    public ProvingGroundsData provingGroundsData = new();
}
