namespace Protocol;

public enum GameState
{
    MainMenu = 0,
    InGame = 1,

    // Not used by the game.
    DeadStage = 2,
    WinStage = 3,
    LevelMenu = 4,

    ReadyToStart = 5,
}

/// <summary>Game modes, including the open world and the customization of the hero.</summary>
public enum GameMode
{
    OpenWorld = 0,
    EternalRift = 1,
    Labyrinth = 2,
    Customization = 3,
    ClanRaid = 4,

    /// <summary>Not used by the game.</summary>
    RoomsOfCuriosities = 5,
    BossTower = 6,
    ProvingGrounds = 7,
}

/// <summary>Enemies, chests and quests that give rewards.</summary>
public enum RewardingContentType
{
    NormalMob = 0,
    EliteMob = 1,
    Boss = 2,
    Quest = 3,
    TreasureChest = 4,
    TreasureChestEpic = 5,
    LootGoblin = 6,
    TreasureChestLegendary = 7,
    TreasureChestMythic = 8,
}

/// <summary>Fixed times at which daily, weekly and monthly limits are reset.</summary>
public enum GameResetType
{
    Daily = 0,
    Weekly = 1,
    Monthly = 2,
}

/// <summary>Rule for resetting a usage limit: after an interval, or at midnight after a day, week or month.</summary>
public enum ResetType
{
    IntervalInSeconds = 0,
    IntervalInDailyMidnight = 1,
    IntervalInWeeklyMidnight = 2,
    IntervalInMonthlyMidnight = 3,
}
