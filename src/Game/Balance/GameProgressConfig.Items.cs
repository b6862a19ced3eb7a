namespace Game;

public static partial class GameProgressConfig
{
    // Chances by item rank. Luck and other factors increase them, but not above `MaxPossibleChances`.
    public static readonly float[] ItemRankChances =
        [0.75f, 0.25f, 0.1f, 0.05f, 0.025f, 0.01f, 0.005f, 0.002f, 0.002f, 0.002f, 0.0001f, 0.0001f, 0.0001f, 0.0001f, 0.00005f];

    public static readonly float[] MaxPossibleChances =
        [1, 0.8f, 0.5f, 0.25f, 0.1f, 0.5f, 0.2f, 0.1f, 0.1f, 0.05f, 0.025f, 0.025f, 0.0125f, 0.0125f, 0.005f];

    /// <summary>Chances by <see cref="ItemRefinementQuality"/>.</summary>
    public static readonly float[] RefinementChances = [0.75f, 0.25f, 0.1f, 0.05f, 0.025f];

    /// <summary>IDs of the unique items.</summary>
    public static readonly int[] SGradeItemIds = [75, 76, 81, 82, 83, 84, 85, 86, 92, 93, 94, 103, 105, 106, 107, 108, 109];

    private const float UniqueItemRankPower = 100;
    private const float UniqueItemPowerFactor = 1.1f;

    /// <summary>Returns a random rank for a dropped item. If the chances add up to less than 1, the rest goes to the lowest rank.</summary>
    public static ItemRank RollForItemRank(RewardingContentType contentType, float playerLuckStat, int worldLevel)
    {
        var content = GetRewards(contentType);
        float luck = GetGlobalLuckMultiplier(worldLevel);
        int lowest = (int)content.MinItemRank;
        Span<float> chances = stackalloc float[Math.Max(0, (int)content.MaxItemRank - lowest + 1)];
        for (int i = 0; i < chances.Length; i++)
            chances[i] = MathF.Min(
                content.ItemQualityChanceBoost * (luck * ((playerLuckStat / 100 + 1) * ItemRankChances[lowest + i])),
                MaxPossibleChances[lowest + i]);
        return (ItemRank)(lowest + Roll(chances));
    }

    /// <summary>Returns a random refinement for a dropped item.</summary>
    public static ItemRefinementQuality RollForItemRefinement(RewardingContentType contentType, float playerLuckStat, int worldLevel)
    {
        float luck = GetGlobalLuckMultiplier(worldLevel);
        Span<float> chances = stackalloc float[Math.Max(0, (int)GetRewards(contentType).MaxItemRefinement + 1)];
        for (int i = 0; i < chances.Length; i++)
            chances[i] = luck * ((playerLuckStat / 100 + 1) * RefinementChances[i]);
        return (ItemRefinementQuality)Roll(chances);
    }

    /// <summary>Returns how good an item is within its rank: a random number from 0.5 to 1.7 with three decimals.</summary>
    public static float RollForRankProc(float playerLuckStat)
    {
        float bestChance = 0.04f, goodChance = 0.125f;
        if (playerLuckStat > 0)
        {
            bestChance += ST.Percent(bestChance, playerLuckStat);
            goodChance += ST.Percent(goodChance, playerLuckStat);
        }
        float drawn = Rng.Value;
        float share = drawn < bestChance ? Rng.Between(0.55f, 1)
            : drawn < goodChance ? Rng.Between(0.275f, 0.55f)
            : Rng.Between(0, 0.275f);
        return (float)Math.Round((double)(0.5f + 1.2f * share), 3);
    }

    /// <summary>Returns a random rank from a range (both limits inclusive), weighted by <see cref="ItemRankChances"/>.</summary>
    public static ItemRank GetRandomItemRankInRange(ItemRank minRank, ItemRank maxRank)
    {
        float sum = 0;
        for (var rank = minRank; rank <= maxRank; rank++)
            sum += ItemRankChances[(int)rank];
        float threshold = sum * Rng.Value;
        float cumulative = 0;
        for (var rank = minRank; rank <= maxRank; rank++)
        {
            cumulative += ItemRankChances[(int)rank];
            if (threshold <= cumulative)
                return rank;
        }
        return minRank;
    }

    /// <summary>Returns how much an item adds to the hero power.</summary>
    public static int CalculateItemPower(QVInventory.QVItemData itemData)
    {
        bool unique = SGradeItemIds.Contains(itemData.itemId);
        float rankPower = GetCumulativePowerValueOfRank(itemData.itemGrade) * ((itemData.rankRoll - 0.5f) / 1.5f * 100) / 100;
        float refinement = 1 + ItemUpgradeSettings.Refinement_Modifiers[(int)itemData.itemRefinementQuality.Value];
        int power = (int)MathF.Floor(GetItemTypePowerMultiplier(itemData.itemType)
            * (refinement * (rankPower + (unique ? UniqueItemRankPower : 0) + itemData.upgradeLevel)));
        if (unique)
            power = (int)MathF.Floor(power * UniqueItemPowerFactor);
        power = Math.Max(power, 1);

        int jewels = 0;
        foreach (var jewel in itemData.jewels ?? [])
            if (jewel is not null)
                jewels += JewelFeatureSettings.CalculateHeroPowerForJewel(jewel);
        return power + Math.Max(0, jewels);
    }

    public static int GetCumulativePowerValueOfRank(ItemRank rank)
    {
        int power = 0;
        for (var passed = ItemRank.Basic; passed <= rank; passed++)
            power += GetPowerValueOfRank(passed);
        return power;
    }

    public static int GetPowerValueOfRank(ItemRank rank) => rank switch
    {
        ItemRank.Basic => 0,
        ItemRank.Common => 5,
        ItemRank.Rare => 10,
        ItemRank.Epic => 20,
        ItemRank.RadiantEpic => 25,
        ItemRank.Ascended => 50,
        ItemRank.RadiantAscended => 60,
        ItemRank.Divine => 100,
        ItemRank.Divine1 => 125,
        ItemRank.Divine2 => 150,
        ItemRank.Celestial => 200,
        ItemRank.Celestial1 => 230,
        ItemRank.Celestial2 => 260,
        ItemRank.Celestial3 => 290,
        ItemRank.Eternal => 400,
        _ => throw new ArgumentOutOfRangeException(nameof(rank), rank, null),
    };

    public static float GetItemTypePowerMultiplier(ItemGreaterType type) => type switch
    {
        ItemGreaterType.Weapon => 5,
        ItemGreaterType.Armor => 1,
        ItemGreaterType.Jewelry => 1.5f,
        ItemGreaterType.Trinket => 2,
        ItemGreaterType.Follower => 2,
        ItemGreaterType.Relic => 3,
        _ => throw new ArgumentOutOfRangeException(nameof(type), type, null),
    };

    /// <summary>Returns the index of a randomly chosen entry, or 0 if none is chosen. If the chances add up to more than 1, they are scaled down.</summary>
    private static int Roll(Span<float> chances)
    {
        float sum = 0;
        foreach (float chance in chances)
            sum += chance;
        float scale = MathF.Max(sum, 1);
        float drawn = Rng.Value, cumulative = 0;
        for (int i = 0; i < chances.Length; i++)
        {
            cumulative += chances[i] / scale;
            if (drawn < cumulative)
                return i;
        }
        return 0;
    }
}
