namespace Game;

public enum RaidEndState
{
    Win = 0,
    Defeat = 1,
    TimeOut = 2,
    Kicked = 3,
}

/// <summary>Sources of hero power.</summary>
public enum HeroPowerDisplayType
{
    Equipment = 0,
    Stables = 1,
    Buildings = 2,
    Mastery = 3,
    PathOfAscension = 4,
    Clan = 5,
    JewelGlobals = 6,
    Professions = 7,
}
