namespace Game;

/// <summary>Rules for augmentation. Rank power is given as a fraction (0 to 1) of its possible range.</summary>
public static class AugmentationSettings
{
    public const float baseMinRange = -0.25f;
    public const float luckShardMinRangeAdd = 0.05f;
    public const float perAugmentStoneRangeAddMin = 0.05f;
    public const float perAugmentStoneRangeAddMax = 0.06f;
    public const long baseGoldCost = 5_000_000;

    public static long GetGoldCost(ItemGreaterType type) => baseGoldCost * type switch
    {
        ItemGreaterType.Armor => 1,
        ItemGreaterType.Jewelry or ItemGreaterType.Trinket or ItemGreaterType.Follower => 2,
        _ => 3,
    };

    /// <summary>Converts an item's <see cref="QVInventory.QVItemData.rankRoll"/> to a fraction (0 to 1) of its possible range.</summary>
    public static float Normalize(float rankRoll) => (rankRoll - 0.5f) / 1.5f;

    public static float ToRankRoll(float normalized) => Math.Clamp(normalized, 0, 1) * 1.5f + 0.5f;

    /// <summary>Returns the range of the next roll. The limits can be outside 0 to 1, so clamp them.</summary>
    public static (float Min, float Max) GetRange(float normalized, int stones, bool hasLuckShard) =>
    (
        Math.Clamp(normalized + baseMinRange, 0, 1) + stones * perAugmentStoneRangeAddMin + (hasLuckShard ? luckShardMinRangeAdd : 0),
        normalized + (stones == 0 ? 0 : stones + 1) * perAugmentStoneRangeAddMax
    );

    /// <summary>Returns a new rank power that differs from the old one.</summary>
    public static float Roll(float normalized, int stones, bool hasLuckShard)
    {
        var (min, max) = GetRange(normalized, stones, hasLuckShard);
        float roll = Rng.Between(Math.Clamp(min, 0, 1), Math.Clamp(max, 0, 1));
        if (Math.Abs(roll - normalized) * 100 < 0.2f)
            roll += 0.01f;
        return roll > 0.99f ? 1 : roll;
    }
}
