namespace Game;

/// <summary>The save's record of the player's progress.</summary>
[NotBuilt]
public partial class PlayerProgressData
{
    public SecureInt level = 1;
    public SecureFloat xp;
    public ProvingGroundsData provingGroundsData = new();
}
