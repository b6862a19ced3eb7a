namespace Game;

/// <summary>Data about the boss tower, as stored in the save.</summary>
public class PlayerBossTowerData
{
    /// <summary>Highest level that has been won, starting from 0, or -1 if there is none.</summary>
    public SecureInt highestCompletedLevel = -1;

    /// <summary>Level that the tower's window selects at first, starting from 0. Null for the first level that hasn't been won.</summary>
    public int? lastLevel;
}
