namespace Protocol;

/// <summary>Rewards of shrines.</summary>
public enum ShrineType
{
    Power = 0,
    MasteryPoint = 1,
}

public enum RegionId
{
    /// <summary>Also used for positions outside all regions.</summary>
    Other = 0,
    VerdantShores = 1,
    SearingDesert = 2,
    Gloomwood = 3,
    SerpentsSpine = 4,
    FrostbiteHollow = 5,
    HauntedDescent = 6,
    DelversDen = 7,
}

public enum PuzzleState
{
    Initializing = 0,
    Locked = 1,
    Unlocked = 2,
    Completed = 3,
}

/// <summary>Kinds of points of interest on the map.</summary>
public enum MapPoiType
{
    TreasureBasic = 0,
    TreasureEpic = 1,
    TreasureLegendary = 2,
    TreasureMythic = 3,
    ShrinePower = 4,
    ShrineMastery = 5,
    Boss = 6,
    LootGoblinSpawnPoint = 7,
    LootGoblinSpawn = 8,
    Portal = 9,
    MiningNode = 10,
    LoggingNode = 11,
    FishingNode = 12,
    ProspectingNode = 13,
    Building = 14,
    TargetDummy = 15,
    EternalRift = 16,
    EternalRiftHeroic = 17,
    Labyrinth = 18,
    Tower = 19,
    ProvingGrounds = 20,
    WorldPickUpObject = 21,
    QuestPickUpMain = 22,
    QuestReturnMain = 23,
    QuestPickUpSide = 24,
    QuestReturnSide = 25,
    ShoppingVendor = 26,
    Anvil = 27,
    Altar = 28,
    Lever = 29,
}
