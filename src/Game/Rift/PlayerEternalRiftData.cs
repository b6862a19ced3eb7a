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

    /// <summary>0 before the first.</summary>
    public int GetHighest(bool heroic) => heroic ? highestCompletedLevel_Heroic : highestCompletedLevel;

    /// <summary>Where the player goes on: at the level he repeats, else at the next new one.</summary>
    public int GetNext(bool heroic) => (heroic ? repeatingLevel_Heroic : repeatingLevel) ?? GetHighest(heroic) + 1;

    /// <summary>A level was won.</summary>
    /// <returns>For the first time.</returns>
    public bool Complete(int level, bool heroic)
    {
        bool isRecord = level > GetHighest(heroic);
        int? repeated = isRecord ? null : level;
        lastPlayedHeroic = heroic;
        if (heroic)
            (highestCompletedLevel_Heroic, repeatingLevel_Heroic) = (isRecord ? level : highestCompletedLevel_Heroic, repeated);
        else
            (highestCompletedLevel, repeatingLevel) = (isRecord ? level : highestCompletedLevel, repeated);
        return isRecord;
    }
}
