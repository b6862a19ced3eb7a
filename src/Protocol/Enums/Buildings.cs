namespace Protocol;

public enum ProfessionType
{
    Mining = 0,
    Logging = 1,
    Fishing = 2,
    Prospecting = 3,
}

/// <summary>Mastery of a profession, from lowest to highest.</summary>
public enum ProfessionRank
{
    Novice = 0,
    Apprentice = 1,
    Journeyman = 2,
    Adept = 3,
    Specialist = 4,
    Expert = 5,
    Master = 6,
    Grandmaster = 7,
    Paragon = 8,
    Legendary = 9,
}

/// <summary>Resources that gathering nodes can contain.</summary>
public enum ResourceNodeType
{
    Stone = 0,
    Gold = 1,
    ForgingDust = 2,
    Gem = 3,
    DivineEssence = 4,
    Oak = 5,
    Willow = 6,
    Yew = 7,
    Magic = 8,
    Elder = 9,
    Minnow = 10,
    Glintscale = 11,
    Shadowfin = 12,
    ThunderCarp = 13,
    CelestialKoi = 14,
    MinorVein = 15,
    NormalVein = 16,
    DenseVein = 17,
    RichVein = 18,
    MassiveVein = 19,
}

/// <summary>Buildings that produce resources.</summary>
public enum WorldBuildingType
{
    Woodcutter = 0,
    Mine = 1,
    Tower = 2,
    Jewelcrafter = 3,
    Graveyard = 4,
}
