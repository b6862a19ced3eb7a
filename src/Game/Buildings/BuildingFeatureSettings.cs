namespace Game;

/// <summary>Income, costs, construction times and stat bonuses of buildings by level.</summary>
public static class BuildingFeatureSettings
{
    /// <summary>Hero power from a building of level 1.</summary>
    public const float baseBuildingPower = 100;

    /// <summary>Price of a speed-up for each remaining minute, in gems.</summary>
    public const int MinutesToGemConversionRate = 20;

    /// <summary>Percentage of the remaining construction time that a speed-up skips.</summary>
    public const float MaxSkipPercentage = 90;

    public const int maxBuildingLevel = 30;
    public const float statGrowthFactor = 1.1f;

    /// <summary>Length of an income interval in seconds.</summary>
    public const int generationInterval = 900;

    /// <summary>Number of income intervals that a building can store. Together they last one day.</summary>
    public const int maxIntervalRepeatForGeneration = 96;

    /// <summary>How long it takes to build level 1, in seconds.</summary>
    public const int baseBuildDuration = 1800;

    private const int LastLevelOfPhase1 = 15;
    private const float IncomeGrowth = 1.075f, CostGrowth = 1.2f;

    public static float GetPhase1GrowthFactor() => 1.4305952f;

    public static float GetPhase2GrowthFactor() => 1.010233f;

    /// <summary>Returns the income per interval at a level.</summary>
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

    /// <summary>Returns how long it takes to build a level, in seconds. For levels that don't exist, returns the time for the highest level.</summary>
    public static int GetBuildDurationForLevel(int level)
    {
        if (level is < 1 or > maxBuildingLevel)
            level = maxBuildingLevel;
        return (int)MathF.Round(level <= LastLevelOfPhase1
            ? baseBuildDuration * MathF.Pow(GetPhase1GrowthFactor(), level - 1)
            : GetBuildDurationForLevel(LastLevelOfPhase1) * MathF.Pow(GetPhase2GrowthFactor(), level - LastLevelOfPhase1));
    }

    /// <param name="level">The level to be built.</param>
    public static OrderedDictionary<CurrencyType, int> GetConstructionCostForLevel(WorldBuildingPresentationData data, int level)
    {
        var cost = new OrderedDictionary<CurrencyType, int>();
        foreach (var (currency, price) in data.buildingCost)
            if (level - 1 - price.afterLevel is >= 0 and var n)
                cost[currency] = n == 0 ? price.baseAmount : price.baseAmount + 2 * n + (int)MathF.Round(price.baseAmount * MathF.Pow(CostGrowth, n));
        return cost;
    }

    /// <summary>Returns the price of a speed-up in gems.</summary>
    public static int GetSkipConstructionCost(BuildingData building) =>
        (int)MathF.Ceiling(building.GetRemainingTime() / 60f * MinutesToGemConversionRate);

    /// <summary>Returns the stat bonuses that a level adds to those of the levels below it.</summary>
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

    /// <summary>Returns the sum of the stat bonuses of all levels up to <paramref name="level"/>.</summary>
    public static OrderedDictionary<Stat, float> GetTotalStatBuffs(WorldBuildingPresentationData data, int level)
    {
        var total = new OrderedDictionary<Stat, float>();
        for (int each = 1; each <= level; each++)
            foreach (var (stat, amount) in GetBuildingStatBuffs(data, each))
                total[stat] = total.GetValueOrDefault(stat) + amount;
        return total;
    }

    /// <summary>Returns the building's model, which changes at levels 10 and 20.</summary>
    public static SceneObject GetBuildingPrefab(WorldBuildingPresentationData data, int level) =>
        Templates.Get(data.buildingPrefabs[level < 10 ? 0 : level < 20 ? 1 : 2].Key)!;
}
