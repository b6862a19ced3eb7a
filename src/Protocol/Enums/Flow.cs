namespace Protocol;

/// <summary>The flow of the game.</summary>
public enum GameState
{
    MainMenu = 0,
    InGame = 1,
    DeadStage = 2,
    WinStage = 3,
    LevelMenu = 4,
    ReadyToStart = 5,
}

/// <summary>Where the hero plays.</summary>
public enum GameMode
{
    OpenWorld = 0,
    EternalRift = 1,
    Labyrinth = 2,
    Customization = 3,
    ClanRaid = 4,
    RoomsOfCuriosities = 5,
    BossTower = 6,
    ProvingGrounds = 7,
}

/// <summary>What was defeated or opened.</summary>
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

/// <summary>The calendar's resets.</summary>
public enum GameResetType
{
    Daily = 0,
    Weekly = 1,
    Monthly = 2,
}

/// <summary>When a use counter begins anew.</summary>
public enum ResetType
{
    IntervalInSeconds = 0,
    IntervalInDailyMidnight = 1,
    IntervalInWeeklyMidnight = 2,
    IntervalInMonthlyMidnight = 3,
}
