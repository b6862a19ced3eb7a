namespace Game;

/// <summary>Data about the boss tower, as stored in the save.</summary>
public class PlayerBossTowerData
{
    /// <summary>Highest level that has been won, starting from 0, or -1 if there is none.</summary>
    public SecureInt highestCompletedLevel = -1;

    /// <summary>Level that is selected when the tower's window opens, starting from 0. If null, the first level that hasn't been won is selected.</summary>
    public int? lastLevel;
}
