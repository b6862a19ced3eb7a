namespace Game;

/// <summary>Rules for relics.</summary>
public static class RelicSettings
{
    /// <summary>Maximum relic level, which also unlocks the last perk.</summary>
    public const int maxRelicLevel = 6;

    public const int relicPerBossXp = 10;

    /// <summary>Price in gems of an extraction, which resets a relic to the lowest rank.</summary>
    public const int relicForgingResetCost = 25_000;

    /// <summary>Returns the experience that a relic needs to advance from a level to the next one.</summary>
    public static int GetRequiredXp(int level) => level switch
    {
        1 => 750,
        2 => 2_000,
        3 => 5_000,
        4 => 10_000,
        5 => 20_000,
        _ => 50_000,
    };

    /// <summary>Returns the rank that a relic needs to advance from a level to the next one.</summary>
    public static ItemRank GetRequiredRank(int level) => level switch
    {
        1 => ItemRank.Epic,
        2 => ItemRank.Divine,
        3 => ItemRank.Celestial,
        4 => ItemRank.Celestial2,
        _ => ItemRank.Eternal,
    };

    /// <summary>Returns the highest level that relics of a rank can reach.</summary>
    public static int GetMaxLevelForItemRank(ItemRank rank) => rank switch
    {
        < ItemRank.Epic => 1,
        < ItemRank.Divine => 2,
        < ItemRank.Celestial => 3,
        < ItemRank.Celestial2 => 4,
        < ItemRank.Eternal => 5,
        _ => 6,
    };
}
