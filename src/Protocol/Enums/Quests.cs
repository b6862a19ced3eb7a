namespace Protocol;

public enum QuestType
{
    Main = 0,
    Side = 1,
}

public enum QuestState
{
    NotStarted = 0,
    InProgress = 1,
    ReadyToTurn = 2,
    Finished = 3,
}

public enum QuestObjectiveType
{
    CollectItem = 0,
    Kill = 1,
    Locate = 2,
    HaveCurrency = 3,
    ReachLevel = 4,
    Special = 5,
    CompleteEternalRift = 6,
    CompleteHeroicRift = 15,
    Interact = 7,
    Forge = 8,
    Upgrade = 9,
    Salvage = 10,
    Refine = 11,
    CompleteLabyrinth = 12,
    BookMark = 13,
    BookTeleport = 14,
    PerformProfessionAction = 16,
    ReachRiftLevel = 17,
    EquipWeaponOfRank = 18,
    ReachTowerLevel = 19,
    ReachProvingGroundsWave = 20,
    UpgradePathOfAscension = 21,
    ActivateAltar = 22,
}

/// <summary>NPCs that give quests or sell items.</summary>
public enum WorldNpcType
{
    GeneralDidoved = 0,
    LioraDawnbringer = 1,
    ThalionSwiftswipe = 2,
    PawlineTailswag = 3,
    BobberBaitsmuch = 4,
    TimberlyChopwell = 5,
    RockyDigsmore = 6,
    ZarivorSteelbender = 7,
    EldrakTheBinder = 8,
    JadeBrightcut = 9,
}
