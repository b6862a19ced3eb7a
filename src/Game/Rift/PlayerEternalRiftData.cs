namespace Game;

/// <summary>What the save keeps of the Eternal Rift.</summary>
public class PlayerEternalRiftData
{
    public SecureInt highestCompletedLevel;
    public int? repeatingLevel;
    public bool lastPlayedHeroic;
    public SecureInt highestCompletedLevel_Heroic;
    public int? repeatingLevel_Heroic;

    /// <summary>Null when there is nothing to continue.</summary>
    public EternalRiftController.ActiveRiftData? lastSavedSession;
}
