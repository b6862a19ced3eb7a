namespace Protocol;

/// <summary>Tables of translated texts.</summary>
public enum LocalizationTable
{
    Currency = 0,
    Enemy = 1,
    Generic = 2,
    Item = 3,
    Quest = 4,
    Talent = 5,
    Tutorial = 6,
    Regions = 7,
    SpecialItemDescriptions = 8,
    Buildings = 9,
    Affixes = 10,
    RiftUpgrades = 11,
    Clan = 12,
    SeasonalEvents = 13,
    Jewels = 14,
    SpecialJewelDescriptions = 15,
}

/// <summary>Kinds of lines in the notification feed.</summary>
public enum NotificationType
{
    General = 0,
    System = 1,
    Currency = 2,
    ItemLoot = 3,
    AutoSalvage = 4,
    Clan = 5,
}
