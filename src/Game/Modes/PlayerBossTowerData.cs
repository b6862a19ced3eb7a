namespace Game;

/// <summary>What the save keeps of the Boss Tower.</summary>
public class PlayerBossTowerData
{
    /// <summary>-1 for none.</summary>
    public SecureInt highestCompletedLevel = -1;

    public int? lastLevel;
}
