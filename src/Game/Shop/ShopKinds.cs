namespace Game;

public enum ShopTabType
{
    Offers = 0,
    Treasures = 1,
    Weapons = 2,
    Pets = 3,
    Mounts = 4,
    Gem = 5,
    Gold = 6,
    DailyGoods = 7,
    Cosmetics = 8,
    Other = 9,
}

public enum StorageExpansionType
{
    Inventory = 0,
    Stash = 1,
    Loadout = 2,
}

public enum GenericRewardTrackType
{
    HeroPass = 0,
    GrowthFund = 1,
    WeeklySignIn = 2,
    MonthlySignIn = 3,
}

public enum ExtraShopRewardItemType
{
    Currency = 0,
    ConsumableItem = 1,
    Item = 2,
}

public enum BundleType
{
    WarriorsLegacy = 0,
    HuntersLegacy = 1,
    WarriorsAscendance = 2,
    HuntersAscendance = 3,
    KnightsDivine = 4,
    HuntersDivine = 5,
    WarriorsDivine = 6,
}

public enum ShopCacheType
{
    UniqueWeapon = 0,
    NormalWeapon = 1,
    UniqueBelt = 2,
    UniqueRing = 3,
}
