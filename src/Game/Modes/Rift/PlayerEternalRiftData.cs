namespace Game;

/// <summary>Data about the Eternal Rift, as stored in the save.</summary>
public class PlayerEternalRiftData
{
    public SecureInt highestCompletedLevel;
    public int? repeatingLevel;
    public bool lastPlayedHeroic;
    public SecureInt highestCompletedLevel_Heroic;
    public int? repeatingLevel_Heroic;

    /// <summary>The current or interrupted run, or null if there is none to continue.</summary>
    public EternalRiftController.ActiveRiftData? lastSavedSession;

    /// <summary>Returns the highest completed level, or 0 if there is none.</summary>
    public int GetHighest(bool heroic) => heroic ? highestCompletedLevel_Heroic : highestCompletedLevel;

    /// <summary>Returns the level that the player plays next: the one that they are repeating, or else the first new one.</summary>
    public int GetNext(bool heroic) => (heroic ? repeatingLevel_Heroic : repeatingLevel) ?? GetHighest(heroic) + 1;

    /// <summary>Records a completed level.</summary>
    /// <returns>Whether the player has never completed such a high level before.</returns>
    public bool Complete(int level, bool heroic)
    {
        bool isRecord = level > GetHighest(heroic);
        int? repeated = isRecord ? null : level;
        lastPlayedHeroic = heroic;
        if (heroic)
        {
            highestCompletedLevel_Heroic = isRecord ? level : highestCompletedLevel_Heroic;
            repeatingLevel_Heroic = repeated;
        }
        else
        {
            highestCompletedLevel = isRecord ? level : highestCompletedLevel;
            repeatingLevel = repeated;
        }
        return isRecord;
    }
}
