namespace Game;

/// <summary>The buttons of the main menu.</summary>
public enum MenuButtonType
{
    HeroPass = 0,
    Rewards = 1,
    WeeklyLogin = 2,
    MonthlyLogin = 3,
    GrowthFund = 4,
    Adventure = 5,
    EternalRift = 6,
    Labyrinth = 7,
    TheTower = 8,
    ProvingGrounds = 9,
    HallOfMight = 10,
    Stables = 11,
    Buildings = 12,
    Jewels = 13,
    PathOfAscension = 14,
    Professions = 15,
    Tasks = 16,
    Map = 17,
    TeleportBook = 18,
    Loadout = 19,
    Leaderboard = 20,
}

public enum MenuButtonSide
{
    Left = 0,
    Right = 1,
}

public enum ButtonRequirementType
{
    QuestCompleted = 0,
    PlayerLevel = 1,

    /// <summary>Not used by the game.</summary>
    IfAnyChildActive = 2,
    QuestStartedOrCompleted = 3,
}

public enum RequirementLogicType
{
    AllMustBeMet = 0,

    /// <summary>Not used by the game.</summary>
    AnyCanBeMet = 1,
}
