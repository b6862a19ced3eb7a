namespace Game;

/// <summary>What buildings earn, cost and give, level by level.</summary>
public static class BuildingFeatureSettings
{
    /// <summary>The hero's power from a building of level 1.</summary>
    public const float baseBuildingPower = 100;

    /// <summary>Gems for each minute that is left.</summary>
    public const int MinutesToGemConversionRate = 20;

    /// <summary>What the one speed-up takes off, in percent of the rest.</summary>
    public const float MaxSkipPercentage = 90;

    public const int maxBuildingLevel = 30;
    public const float statGrowthFactor = 1.1f;

    /// <summary>Seconds from income to income.</summary>
    public const int generationInterval = 900;

    /// <summary>A store holds a day.</summary>
    public const int maxIntervalRepeatForGeneration = 96;

    /// <summary>Seconds for the first level.</summary>
    public const int baseBuildDuration = 1800;

    private const int LastOfPhase1 = 15;
    private const float IncomeGrowth = 1.075f, CostGrowth = 1.2f;

    public static float GetPhase1GrowthFactor() => 1.4305952f;

    public static float GetPhase2GrowthFactor() => 1.010233f;

    /// <summary>Income each time.</summary>
    public static OrderedDictionary<CurrencyType, int> GetGenerationAmountForLevel(WorldBuildingPresentationData data, int level)
    {
        var income = new OrderedDictionary<CurrencyType, int>();
        foreach (var (currency, generation) in data.baseGeneration)
            if (level - generation.unlockLevel is >= 0 and var n)
                income[currency] = generation.isFixedIncrement
                    ? generation.baseAmount + generation.fixedIncrementAmount * (n / Math.Max(generation.fixedIncrementLevelInterval, 1))
                    : (int)(generation.baseAmount * MathF.Pow(IncomeGrowth, n)) + n;
        return income;
    }

    /// <summary>Seconds; a level that there is not takes as long as the last.</summary>
    public static int GetBuildDurationForLevel(int level)
    {
        if (level is < 1 or > maxBuildingLevel)
            level = maxBuildingLevel;
        return (int)MathF.Round(level <= LastOfPhase1
            ? baseBuildDuration * MathF.Pow(GetPhase1GrowthFactor(), level - 1)
            : GetBuildDurationForLevel(LastOfPhase1) * MathF.Pow(GetPhase2GrowthFactor(), level - LastOfPhase1));
    }

    /// <param name="level">The one that is to be built.</param>
    public static OrderedDictionary<CurrencyType, int> GetConstructionCostForLevel(WorldBuildingPresentationData data, int level)
    {
        var cost = new OrderedDictionary<CurrencyType, int>();
        foreach (var (currency, price) in data.buildingCost)
            if (level - 1 - price.afterLevel is >= 0 and var n)
                cost[currency] = n == 0 ? price.baseAmount : price.baseAmount + 2 * n + (int)MathF.Round(price.baseAmount * MathF.Pow(CostGrowth, n));
        return cost;
    }

    /// <summary>Gems.</summary>
    public static int GetSkipConstructionCost(BuildingData building) =>
        (int)MathF.Ceiling(building.GetRemainingTime() / 60f * MinutesToGemConversionRate);

    /// <summary>What this one level adds to the hero.</summary>
    public static OrderedDictionary<Stat, float> GetBuildingStatBuffs(WorldBuildingPresentationData data, int level) =>
        new(GetBuildingStatBuffsWithUnlockLevel(data, level).Select(static buff => KeyValuePair.Create(buff.Stat, buff.Amount)));

    public static List<(Stat Stat, float Amount, int UnlockLevel)> GetBuildingStatBuffsWithUnlockLevel(WorldBuildingPresentationData data, int level)
    {
        var buffs = new List<(Stat, float, int)>();
        foreach (var (stat, buff) in data.buildingStatBuffs)
            if (level - buff.afterLevel is >= 0 and var n)
            {
                float amount = n == 0 ? buff.baseAmount : buff.baseAmount + buff.baseAmount * MathF.Pow(statGrowthFactor, n);
                buffs.Add((stat, (float)Math.Round((double)amount, 2), buff.afterLevel));
            }
        return buffs;
    }

    /// <summary>What all levels up to this one add together.</summary>
    public static OrderedDictionary<Stat, float> GetTotalStatBuffs(WorldBuildingPresentationData data, int level)
    {
        var total = new OrderedDictionary<Stat, float>();
        for (int each = 1; each <= level; each++)
            foreach (var (stat, amount) in GetBuildingStatBuffs(data, each))
                total[stat] = total.GetValueOrDefault(stat) + amount;
        return total;
    }

    /// <summary>It looks grander from level 10 and from level 20 on.</summary>
    public static SceneObject GetBuildingPrefab(WorldBuildingPresentationData data, int level) =>
        Templates.Get(data.buildingPrefabs[level < 10 ? 0 : level < 20 ? 1 : 2].Key)!;
}
