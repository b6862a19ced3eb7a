namespace Protocol;

/// <summary>Rank of an item, from lowest to highest. Formulas use the numeric value.</summary>
public enum ItemRank
{
    Basic = 0,
    Common = 1,
    Rare = 2,
    Epic = 3,
    RadiantEpic = 4,
    Ascended = 5,
    RadiantAscended = 6,
    Divine = 7,
    Divine1 = 8,
    Divine2 = 9,
    Celestial = 10,
    Celestial1 = 11,
    Celestial2 = 12,
    Celestial3 = 13,
    Eternal = 14,
}

/// <summary>Quality of an item, from lowest to highest. Refining improves it.</summary>
public enum ItemRefinementQuality
{
    Poor = 0,
    Weak = 1,
    Normal = 2,
    Superior = 3,
    Exceptional = 4,
}

/// <summary>Main categories of items.</summary>
public enum ItemGreaterType
{
    Weapon = 0,
    Armor = 1,
    Jewelry = 2,
    Trinket = 3,
    Follower = 4,
    Resource = 5,
    Relic = 6,
}

/// <summary>Kinds of loot that enemies and chests can drop.</summary>
public enum ItemDropType
{
    Item = 0,
    Currency = 1,
    PowerUp = 2,
    Consumable = 3,
}

public enum JewelFamily
{
    Sunstone = 0,
    Bloodstone = 1,
    Cinnabar = 2,
    Spinel = 3,
    Carnelian = 4,
    Ruby = 5,
    Garnet = 6,
    Emerald = 7,
    Jade = 8,
    Topaz = 10,
}

public enum ConsumableItemType
{
    Customization = 0,
    HeroPass = 1,
    HeroPassPlus = 2,
    NoAds = 3,
    Mount = 4,
    Costume = 5,
    ClanBoost = 6,
    TradeSkillPass = 7,
    ItemCache = 8,
    ProvingGroundsPass = 9,
}

public enum EquipmentSlot
{
    Weapon = 0,
    Head = 1,
    Shoulder = 2,
    Chest = 3,
    Gloves = 4,
    Pants = 5,
    Boots = 6,
    Jewelry1 = 7,
    Jewelry2 = 8,
    Trinket = 9,
    Trinket2 = 10,
    Follower1 = 11,
    Follower2 = 12,
    Back = 13,
    Necklace = 14,
    Belt = 15,
    Relic = 16,
}

public enum SetType
{
    None = 0,
    Adventurer = 1,
    Spellranger = 2,
    Skullreaver = 3,
    Arcweave = 4,
    Centurion = 5,
    Dragon = 6,
}
