namespace Protocol;

/// <summary>Objectives of loyalty missions.</summary>
public enum MissionType
{
    LoginDaily = 0,
    DefeatBoss = 1,
    DefeatEnemies = 2,
    CompleteRift = 3,
    SalvageItem = 4,
    UpgradeItem = 5,
    OpenTreasure = 6,
    StayOnline = 7,
    CompleteLabyrinth = 8,
    ClanContribution = 9,
    CompleteHeroicRift = 10,
    PerformProfession = 11,
    CompleteTheTower = 12,
}

public enum HeroPassType
{
    HeroPass = 0,
    HeroPassPlus = 1,
    FreePass = 2,
}

public enum TrackRewardType
{
    Currency = 0,
    RandomItem = 1,
}

/// <summary>Chests sold in the shop.</summary>
public enum ShopTreasureChestType
{
    None = 0,
    Rare = 1,
    Epic = 2,
    Legendary = 3,
}

/// <summary>Shops that open in a separate window.</summary>
public enum ExtraShopType
{
    ProvingGroundsShop = 0,
    ForgingDustsShop = 1,
    JewelsShop = 2,
    BuildingResources = 3,
}

public enum SeasonalEventType
{
    Summer = 0,
    Halloween = 1,
}
