namespace Game;

public enum EventMusicType
{
    StartMenu = 0,
    BossFight = 1,
    EventMenu = 2,
}

public enum EventSfxType
{
    PopUp = 0,
    AttemptButton = 1,
    AttemptShort = 2,
    AttemptLong = 3,
    NormalWin = 4,
    BigWin = 5,
}

public enum SeasonalEventTaskType
{
    KillBoss = 0,
    OpenChest = 1,
    OpenEpicChest = 2,
    KillEliteMobs = 3,
    KillMobs = 4,
}

public enum SeasonalEventRewardItemType
{
    Currency = 0,
    ConsumableItem = 1,
    Item = 2,
}

public enum SeasonalEventPackPurchaseType
{
    Ads = 0,
    Gems = 1,
    IAP = 2,
}
