namespace Game;

public static partial class GameProgressConfig
{
    public static class ItemUpgradeSettings
    {
        public const float ItemRank_GrowthFactor = 1.32f;
        public const float Upgrade_LinearFactor = 0.2f;
        public const float Upgrade_GrowthFactor = 1.025f;
        public const float Upgrade_GrowthFactorBeyond200 = 1.05f;

        // The level ranges in these names are approximate. StepCost defines the exact ones.
        public const int ItemUpgradeCost_ScrollsForLevel1To3 = 2;
        public const int ItemUpgradeCost_ScrollsForLevel4To5 = 3;
        public const int ItemUpgradeCost_ScrollsForLevel6To9 = 5;
        public const int ItemUpgradeCost_ScrollsForLevel10To14 = 8;
        public const int ItemUpgradeCost_ScrollsForLevel15To20 = 15;
        public const int ItemUpgradeCost_ScrollsForLevel21To29 = 25;
        public const int ItemUpgradeCost_ScrollsForLevel30To40 = 50;
        public const int ItemUpgradeCost_ScrollsForLevel40To100 = 100;
        public const int ItemUpgradeCost_ScrollsForLevel100To150 = 250;
        public const int ItemUpgradeCost_ScrollsForLevel150To200 = 500;
        public const int ItemUpgradeCost_ScrollsForLevelAbove200 = 5000;

        public const int ItemUpgradeCost_CurrencyIncrementPerLevelUpTo14 = 500;
        public const int ItemUpgradeCost_CurrencyFlatRate15To20 = 7500;
        public const int ItemUpgradeCost_CurrencyFlatRate21To29 = 15000;
        public const int ItemUpgradeCost_CurrencyFlatRate30To36 = 20000;
        public const int ItemUpgradeCost_CurrencyFlatRate37To100 = 50000;
        public const int ItemUpgradeCost_CurrencyFlatRate100to200 = 100000;
        public const int ItemUpgradeCost_CurrencyFlatRateAbove200 = 1000000;

        // Not used by the game.
        public const float Min_ItemGradeBonus_Multiplier = 0.5f;
        public const float Max_ItemGradeBonus_Multiplier = 2;
        public const float DropsCanProcUpToMaxPercent = 0.85f;

        public const float WeaponTypeCostMultiplier = 2;
        public const float RelicTypeCostMultiplier = 2;
        public const float ArmorTypeCostMultiplier = 0.75f;
        public const float JewelryTypeCostMultiplier = 1.25f;
        public const float FollowerTypeCostMultiplier = 1.5f;
        public const float TrinketTypeCostMultiplier = 1.25f;

        /// <summary>Relative change in an item's values for each <see cref="ItemRefinementQuality"/>. For example, -0.2 reduces them by 20%.</summary>
        public static readonly float[] Refinement_Modifiers = [-0.2f, -0.1f, 0, 0.1f, 0.2f];
    }

    /// <summary>What the player gets for salvaging an item.</summary>
    public sealed class SalvageReturnValue
    {
        public long TotalGoldSpent;
        public long TotalScrollsSpent;
        public CurrencyType ScrollCurrencyType;
        public Dictionary<CurrencyType, long> ForgingMaterialReward = [];
    }

    private static readonly CurrencyType[] catalysts =
        [CurrencyType.WeakCatalyst, CurrencyType.NormalCatalyst, CurrencyType.SuperiorCatalyst, CurrencyType.ExceptionalCatalyst];

    private static readonly CurrencyType[] luckShards =
        [CurrencyType.LesserLuckShard, CurrencyType.GreaterLuckShard, CurrencyType.UltimateLuckShard];

    /// <summary>Returns an item's damage, or one of its stats, after applying its rank, refinement and upgrade level.</summary>
    /// <param name="statBonus">The stat that the value belongs to, or null for damage.</param>
    /// <param name="weaponPower">Percentage of its damage that the weapon deals, or null for 100%.</param>
    public static float CalculateUpgradeFactors(
        float baseDamage, int rank, int refinement, int upgradeLevel, ItemGreaterType itemType, Stat? statBonus = null,
        float? weaponPower = null)
    {
        if (statBonus is Stat.Overkill or Stat.Slayer or Stat.Resilience)
            return baseDamage;

        var (perLevel, baseWeight, growthWeight) = itemType switch
        {
            ItemGreaterType.Armor => (0f, 1f, 0.4f),
            ItemGreaterType.Jewelry or ItemGreaterType.Trinket => (0f, 1f, 0.5f),
            ItemGreaterType.Follower => (0.25f, 0.8f, 0.065f),
            _ => (0f, 1f, 1f),
        };
        int upgrades = upgradeLevel - 1;
        float linear = ItemUpgradeSettings.Upgrade_LinearFactor * upgrades;
        float upgradeBonus = statBonus switch
        {
            null => growthWeight * linear * UpgradeGrowth(upgrades),
            Stat.CurrentHp or Stat.MaxHp or Stat.Execute or Stat.IncreasedDamageTaken =>
                growthWeight * growthWeight * linear * UpgradeGrowth(upgrades),
            Stat.AllDamage or Stat.MeleeDamage => growthWeight * linear,
            { } stat => growthWeight * upgrades * StatGrowth(stat),
        };
        float value = perLevel * upgrades
            + (ItemUpgradeSettings.Refinement_Modifiers[refinement] + 1)
            * (baseWeight * MathF.Pow(ItemUpgradeSettings.ItemRank_GrowthFactor, rank) * baseDamage + upgradeBonus);
        if (statBonus is not null)
            return value;

        switch (itemType)
        {
            case ItemGreaterType.Weapon:
                value += 0.5f * RankAddition(rank);
                return weaponPower is { } percent ? ST.Percent(value, percent) : value;
            case ItemGreaterType.Trinket:
                return value / 5 + RankAddition(rank) / 3;
            default:
                return value;
        }
    }

    public static int GetMaxUpgradeLevelForRank(ItemRank itemRank) => itemRank switch
    {
        >= ItemRank.Basic and <= ItemRank.Celestial2 => 10 * ((int)itemRank + 1),
        ItemRank.Celestial3 => 150,
        ItemRank.Eternal => 250,
        _ => throw new ArgumentOutOfRangeException(nameof(itemRank), itemRank, null),
    };

    /// <summary>Returns the price of the next upgrade: scrolls, then gold.</summary>
    public static List<UpgradeCostDetails> GetUpgradeCostForItem(ItemGreaterType itemType, int upgradeLevel)
    {
        var (scrolls, gold) = StepCost(itemType, upgradeLevel);
        return [new(GetScrollTypeForItem(itemType), scrolls), new(CurrencyType.Gold, gold)];
    }

    public static CurrencyType GetScrollTypeForItem(ItemGreaterType itemType) => itemType switch
    {
        ItemGreaterType.Armor => CurrencyType.ArmorUpgradeScroll,
        ItemGreaterType.Jewelry => CurrencyType.JewelryUpgradeScroll,
        ItemGreaterType.Trinket => CurrencyType.TrinketUpgradeScroll,
        ItemGreaterType.Follower => CurrencyType.FollowerUpgradeScroll,
        ItemGreaterType.Relic => CurrencyType.None,
        _ => CurrencyType.WeaponUpgradeScroll,
    };

    /// <summary>Returns the price of forging an item to a rank: material, gold and power cores.</summary>
    public static Dictionary<CurrencyType, int> GetRequiredForgingCost(ItemRank rank, ItemGreaterType greaterType, bool onlyForgingMaterial)
    {
        var (material, amount, gold, cores) = rank switch
        {
            ItemRank.Basic => (CurrencyType.ForgingDust, 1, 0, 0),
            ItemRank.Common => (CurrencyType.ForgingDust, 5, 5_000, 0),
            ItemRank.Rare => (CurrencyType.ForgingDust, 20, 50_000, 0),
            ItemRank.Epic => (CurrencyType.ForgingDust, 80, 100_000, 0),
            ItemRank.RadiantEpic => (CurrencyType.ForgingDust, 320, 200_000, 20),
            ItemRank.Ascended => (CurrencyType.ForgingDust, 960, 300_000, 50),
            ItemRank.RadiantAscended => (CurrencyType.ForgingDust, 2_880, 400_000, 100),
            ItemRank.Divine => (CurrencyType.DivineEssence, 4, 1_000_000, 300),
            ItemRank.Divine1 => (CurrencyType.DivineEssence, 6, 1_500_000, 550),
            ItemRank.Divine2 => (CurrencyType.DivineEssence, 8, 2_000_000, 1_000),
            ItemRank.Celestial => (CurrencyType.CelestialSigil, 1, 2_500_000, 1_750),
            ItemRank.Celestial1 => (CurrencyType.CelestialSigil, 2, 2_750_000, 3_000),
            ItemRank.Celestial2 => (CurrencyType.CelestialSigil, 4, 3_000_000, 4_750),
            ItemRank.Celestial3 => (CurrencyType.EternalSphere, 1, 3_500_000, 7_500),
            ItemRank.Eternal => (CurrencyType.EternalSphere, 2, 4_000_000, 20_000),
            _ => throw new ArgumentOutOfRangeException(nameof(rank), rank, null),
        };
        int times = greaterType == ItemGreaterType.Relic ? 2 : 1;
        var cost = new Dictionary<CurrencyType, int> { [material] = amount * times };
        if (onlyForgingMaterial)
            return cost;
        if (gold > 0)
            cost[CurrencyType.Gold] = (int)(gold * times * CostMultiplier(greaterType));
        if (cores > 0)
            cost[CurrencyType.PowerCore] = cores * times;
        return cost;
    }

    public static List<UpgradeCostDetails> GetForgeCostForItemRank(ItemRank rank, ItemGreaterType itemType) =>
        CostList(GetRequiredForgingCost(rank, itemType, onlyForgingMaterial: false));

    /// <summary>Returns the rift level that the hero must have completed to forge an item to a rank, or -1 if there is no such condition.</summary>
    public static int GetRequiredForgingRiftLevelRequirement(ItemRank rank) => rank switch
    {
        >= ItemRank.Basic and <= ItemRank.Epic => -1,
        ItemRank.RadiantEpic => 20,
        ItemRank.Ascended => 30,
        ItemRank.RadiantAscended => 40,
        ItemRank.Divine => 50,
        ItemRank.Divine1 => 60,
        ItemRank.Divine2 => 70,
        ItemRank.Celestial => 100,
        ItemRank.Celestial1 => 110,
        ItemRank.Celestial2 => 120,
        ItemRank.Celestial3 => 130,
        ItemRank.Eternal => 150,
        _ => throw new ArgumentOutOfRangeException(nameof(rank), rank, null),
    };

    /// <summary>Returns the price of refining an item to a quality: gold and power cores.</summary>
    public static Dictionary<CurrencyType, int> GetRequiredRefiningCost(ItemRefinementQuality refinement, ItemGreaterType greaterType)
    {
        var (gold, cores) = refinement switch
        {
            ItemRefinementQuality.Poor => (50_000, 20),
            ItemRefinementQuality.Weak => (150_000, 50),
            ItemRefinementQuality.Normal => (350_000, 200),
            ItemRefinementQuality.Superior => (2_500_000, 2_500),
            ItemRefinementQuality.Exceptional => (5_000_000, 8_000),
            _ => throw new ArgumentOutOfRangeException(nameof(refinement), refinement, null),
        };
        return new() { [CurrencyType.Gold] = (int)(gold * CostMultiplier(greaterType)), [CurrencyType.PowerCore] = cores };
    }

    public static List<UpgradeCostDetails> GetRefineCostForItemRefinement(ItemRefinementQuality refinement, ItemGreaterType itemType) =>
        CostList(GetRequiredRefiningCost(refinement, itemType));

    /// <summary>Returns the catalysts that can refine an item of this quality, weakest first, followed by the luck shards.</summary>
    public static List<CurrencyType> GetAppropriateResourcesForItem(ItemRefinementQuality refinementQuality, bool onlyCatalysts)
    {
        List<CurrencyType> resources = [];
        if (Enum.IsDefined(refinementQuality))
            resources.AddRange(catalysts.SkipWhile(c => c != GetBaseCatalystTypeForRefinementQuality(refinementQuality)));
        if (!onlyCatalysts)
            resources.AddRange(luckShards);
        return resources;
    }

    public static CurrencyType GetBaseCatalystTypeForRefinementQuality(ItemRefinementQuality refinementQuality) => refinementQuality switch
    {
        ItemRefinementQuality.Poor => CurrencyType.WeakCatalyst,
        ItemRefinementQuality.Weak => CurrencyType.NormalCatalyst,
        ItemRefinementQuality.Normal => CurrencyType.SuperiorCatalyst,
        ItemRefinementQuality.Superior or ItemRefinementQuality.Exceptional => CurrencyType.ExceptionalCatalyst,
        _ => throw new ArgumentOutOfRangeException(nameof(refinementQuality), refinementQuality, null),
    };

    /// <summary>Returns the number of percentage points that a luck shard adds to the chance of success.</summary>
    public static float GetLuckShardChanceValue(CurrencyType luckShardType) => luckShardType switch
    {
        CurrencyType.LesserLuckShard => 5,
        CurrencyType.GreaterLuckShard => 12.5f,
        CurrencyType.UltimateLuckShard => 25,
        _ => 0,
    };

    /// <summary>
    /// Returns the chance of success in percent. It is 25 with the necessary catalyst, and 25 more for each step that the catalyst is better. The best catalyst
    /// then adds another 25. Luck shards also increase the chance.
    /// </summary>
    public static float GetRefineChanceForItemRefinement(
        ItemRefinementQuality baseRefinement, CurrencyType catalystType, CurrencyType luckShardType)
    {
        int stepsAbove = catalystType - GetBaseCatalystTypeForRefinementQuality(baseRefinement);
        float chance = GetLuckShardChanceValue(luckShardType) + 25 * stepsAbove + 25;
        if (stepsAbove > 0 && catalystType == CurrencyType.ExceptionalCatalyst)
            chance += 25;
        return Math.Clamp(chance, 0, 100);
    }

    public static bool CanAffordCostDetails(List<UpgradeCostDetails> costDetails) => !ST.CurrencyManager.GetMissing(costDetails).Any();

    public static SalvageReturnValue GetSalvageReturn(QVInventory.QVItemData itemData)
    {
        var result = new SalvageReturnValue
        {
            ScrollCurrencyType = GetScrollTypeForItem(itemData.itemType),
            ForgingMaterialReward = GetSalvageForgeMaterialAmount(itemData.itemGrade, itemData.itemType),
        };
        for (int level = 1; level < itemData.upgradeLevel; level++)
        {
            var (scrolls, gold) = StepCost(itemData.itemType, level);
            result.TotalScrollsSpent += scrolls;
            result.TotalGoldSpent += gold;
        }
        return result;
    }

    public static Dictionary<CurrencyType, long> GetSalvageForgeMaterialAmount(ItemRank rank, ItemGreaterType greaterType)
    {
        var sum = new Dictionary<CurrencyType, long>();
        for (var passed = rank; passed >= ItemRank.Basic; passed--)
            foreach (var (material, amount) in GetRequiredForgingCost(passed, greaterType, onlyForgingMaterial: true))
                sum[material] = sum.GetValueOrDefault(material) + amount;
        return sum;
    }

    private static float UpgradeGrowth(int upgrades)
    {
        float growth = MathF.Pow(ItemUpgradeSettings.Upgrade_GrowthFactor, Math.Clamp(upgrades, 0, 200) - 1);
        return upgrades < 200 ? growth : growth + MathF.Pow(ItemUpgradeSettings.Upgrade_GrowthFactorBeyond200, upgrades - 201);
    }

    private static float StatGrowth(Stat stat) => stat switch
    {
        Stat.AttackSpeed or Stat.CriticalChance or Stat.LifeSteal or Stat.Luck or Stat.TalentBenefitBoost => 0.075f,
        Stat.CriticalDamage => 0.7f,
        Stat.AttackRange or Stat.PickUpRange => 0.5f,
        Stat.MovementSpeed or Stat.ExtraAttackTargets or Stat.Dodge or Stat.AllyDamage => 0.05f,
        Stat.RangedDamage or Stat.FireDotDamage or Stat.BleedDamage or Stat.PoisonDamage => 0.15f,
        Stat.RangedAttackRicochet => 0.025f,
        Stat.Knockback or Stat.ArmorPenetration => 0.1f,
        Stat.Armor => 0.4f,
        Stat.XPBuff => 0.65f,
        Stat.HpRegen => 0.8f,
        Stat.GoldDropBoost => 0.55f,
        _ => throw new ArgumentOutOfRangeException("statBonus", stat, null),
    };

    private static float RankAddition(int rank)
    {
        float sum = 0;
        for (int i = 0; i <= rank; i++)
            sum += 0.5f * (i * i * i);
        return sum;
    }

    private static (int Scrolls, int Gold) StepCost(ItemGreaterType itemType, int upgradeLevel)
    {
        int level = upgradeLevel + 1;
        int scrolls = level switch
        {
            <= 3 => ItemUpgradeSettings.ItemUpgradeCost_ScrollsForLevel1To3,
            <= 5 => ItemUpgradeSettings.ItemUpgradeCost_ScrollsForLevel4To5,
            <= 9 => ItemUpgradeSettings.ItemUpgradeCost_ScrollsForLevel6To9,
            <= 14 => ItemUpgradeSettings.ItemUpgradeCost_ScrollsForLevel10To14,
            <= 20 => ItemUpgradeSettings.ItemUpgradeCost_ScrollsForLevel15To20,
            <= 29 => ItemUpgradeSettings.ItemUpgradeCost_ScrollsForLevel21To29,
            <= 39 => ItemUpgradeSettings.ItemUpgradeCost_ScrollsForLevel30To40,
            <= 99 => ItemUpgradeSettings.ItemUpgradeCost_ScrollsForLevel40To100,
            <= 149 => ItemUpgradeSettings.ItemUpgradeCost_ScrollsForLevel100To150,
            <= 200 => ItemUpgradeSettings.ItemUpgradeCost_ScrollsForLevel150To200,
            _ => ItemUpgradeSettings.ItemUpgradeCost_ScrollsForLevelAbove200,
        };
        int gold = level switch
        {
            <= 14 => ItemUpgradeSettings.ItemUpgradeCost_CurrencyIncrementPerLevelUpTo14 * level,
            <= 20 => ItemUpgradeSettings.ItemUpgradeCost_CurrencyFlatRate15To20,
            <= 29 => ItemUpgradeSettings.ItemUpgradeCost_CurrencyFlatRate21To29,
            <= 36 => ItemUpgradeSettings.ItemUpgradeCost_CurrencyFlatRate30To36,
            <= 99 => ItemUpgradeSettings.ItemUpgradeCost_CurrencyFlatRate37To100,
            <= 200 => ItemUpgradeSettings.ItemUpgradeCost_CurrencyFlatRate100to200,
            _ => ItemUpgradeSettings.ItemUpgradeCost_CurrencyFlatRateAbove200,
        };
        float multiplier = CostMultiplier(itemType);
        return ((int)(scrolls * multiplier), (int)(gold * multiplier));
    }

    private static float CostMultiplier(ItemGreaterType itemType) => itemType switch
    {
        ItemGreaterType.Weapon => ItemUpgradeSettings.WeaponTypeCostMultiplier,
        ItemGreaterType.Armor => ItemUpgradeSettings.ArmorTypeCostMultiplier,
        ItemGreaterType.Jewelry => ItemUpgradeSettings.JewelryTypeCostMultiplier,
        ItemGreaterType.Trinket => ItemUpgradeSettings.TrinketTypeCostMultiplier,
        ItemGreaterType.Follower => ItemUpgradeSettings.FollowerTypeCostMultiplier,
        ItemGreaterType.Relic => ItemUpgradeSettings.RelicTypeCostMultiplier,
        _ => 1,
    };

    private static List<UpgradeCostDetails> CostList(Dictionary<CurrencyType, int> cost) =>
        [.. cost.Select(entry => new UpgradeCostDetails(entry.Key, entry.Value))];
}

/// <summary>One currency of a price. Lists of these are in display order.</summary>
public struct UpgradeCostDetails(CurrencyType currencyType, long currencyAmount)
{
    public SecureEnum<CurrencyType> currencyType = currencyType;
    public SecureLong currencyAmount = currencyAmount;
}

/// <summary>Not used by the game.</summary>
public sealed class UpgradeScrollGroup
{
    public CurrencyType[] scrollTypes =
    [
        CurrencyType.WeaponUpgradeScroll, CurrencyType.ArmorUpgradeScroll, CurrencyType.JewelryUpgradeScroll,
        CurrencyType.TrinketUpgradeScroll, CurrencyType.FollowerUpgradeScroll,
    ];
}
