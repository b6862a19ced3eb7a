namespace Game;

/// <summary>The rules of jewels: prices, chances, sockets, power, names.</summary>
public static class JewelFeatureSettings
{
    public const int BasePowerPerJewelStar = 100;
    public const int BasePowerPerJewelLevel = 1;

    /// <summary>The share of its power that an owned jewel gives, in a socket or not.</summary>
    public const float GlobalHeroPowerRatio = 0.1f;

    /// <summary>The most eternal jewels that count among worn items.</summary>
    public const int maxUniqueJewels = 2;

    /// <summary>For a carved jewel that is already owned.</summary>
    public const int jewelFragmentRewardPerJewel = 1;

    /// <summary>In raw gemstones.</summary>
    public const int costPerCarving = 120;

    /// <summary>The hundredth carving without an eternal jewel gives one.</summary>
    public const int guaranteedPerfectJewelPerCarving = 100;

    public const int maxMultipleCarvings = 25;
    public const int levelUpCostToStarUpMultiplier = 10;
    public const int maxStar = 5;
    public const int maxJewelLevel = 100;
    public const ItemRank minRarityForJewelSocket = ItemRank.Eternal;

    /// <summary>In the order of the roll.</summary>
    public static readonly OrderedDictionary<ItemRank, float> jewelDropChances = new()
    {
        [ItemRank.Rare] = 0.40f,
        [ItemRank.Epic] = 0.30f,
        [ItemRank.Divine] = 0.25f,
        [ItemRank.Celestial] = 0.04f,
        [ItemRank.Eternal] = 0.01f,
    };

    public static readonly Random rng = new();

    /// <summary>One price of a level; each star raises it.</summary>
    public readonly record struct JewelLevelUpCostType(CurrencyType costType, long baseCost, long perStarIncrement = 0);

    public static readonly OrderedDictionary<ItemRank, List<JewelLevelUpCostType>> levelUpCostsByRank = new()
    {
        [ItemRank.Rare] = LevelUp((100_000, 100_000), (10, 10), (75, 75)),
        [ItemRank.Epic] = LevelUp((200_000, 100_000), (20, 10), (150, 100)),
        [ItemRank.Divine] = LevelUp((300_000, 100_000), (30, 10), (225, 150)),
        [ItemRank.Celestial] = LevelUp((500_000, 100_000), (50, 10), (325, 175)),
        [ItemRank.Eternal] = LevelUp((1_000_000, 1_000_000), (100, 100), (750, 750)),
    };

    /// <summary>By rank and the star that is bought.</summary>
    public static readonly OrderedDictionary<ItemRank, OrderedDictionary<int, List<JewelLevelUpCostType>>> fragmentCostForStar = new()
    {
        [ItemRank.Rare] = StarUp(CurrencyType.ChippedJewelFragment, 10, 40, 75, 115, 160),
        [ItemRank.Epic] = StarUp(CurrencyType.FlawedJewelFragment, 10, 30, 55, 85, 120),
        [ItemRank.Divine] = StarUp(CurrencyType.NormalJewelFragment, 10, 25, 45, 70, 100),
        [ItemRank.Celestial] = StarUp(CurrencyType.FlawlessJewelFragment, 3, 5, 7, 10, 20),
        [ItemRank.Eternal] = StarUp(CurrencyType.PerfectJewelFragment, 1, 2, 4, 6, 8),
    };

    /// <summary>The ranks at which a slot's items get another socket. Other slots have none.</summary>
    public static readonly OrderedDictionary<EquipmentSlot, List<ItemRank>> jewelSlotsByEquipmentSlot = new()
    {
        [EquipmentSlot.Weapon] = [ItemRank.Eternal],
        [EquipmentSlot.Head] = [ItemRank.Eternal],
        [EquipmentSlot.Shoulder] = [ItemRank.Eternal],
        [EquipmentSlot.Chest] = [ItemRank.Eternal],
        [EquipmentSlot.Back] = [ItemRank.Eternal],
        [EquipmentSlot.Gloves] = [ItemRank.Eternal],
        [EquipmentSlot.Pants] = [ItemRank.Eternal],
        [EquipmentSlot.Boots] = [ItemRank.Eternal],
        [EquipmentSlot.Jewelry1] = [ItemRank.Eternal],
        [EquipmentSlot.Jewelry2] = [ItemRank.Eternal],
        [EquipmentSlot.Necklace] = [ItemRank.Eternal],
    };

    public static readonly List<JewelFamily> redFamilies =
    [
        JewelFamily.Sunstone, JewelFamily.Bloodstone, JewelFamily.Cinnabar, JewelFamily.Spinel, JewelFamily.Carnelian, JewelFamily.Ruby, JewelFamily.Garnet,
    ];

    public static readonly List<JewelFamily> greenFamilies = [JewelFamily.Emerald, JewelFamily.Jade];
    public static readonly List<JewelFamily> yellowFamilies = [JewelFamily.Topaz];

    private static JewelsData Jewels => ST.SaveManager.playerProgressData.jewelsData;

    private static JewelsController Controller => ST.GameplayManager.jewelsController;

    // Power.

    /// <summary>What a socketed jewel adds to the hero's power.</summary>
    public static int CalculateHeroPowerForJewel(JewelProgress? jp)
    {
        if (jp is null)
            return 0;
        int sum = Math.Max(jp.level, 0) * BasePowerPerJewelLevel + Math.Max(jp.star, 0) * BasePowerPerJewelStar + 100;
        float factor = TierNumber(jp.rank) switch { 1 => 1, 2 => 1.2f, 3 => 1.5f, 4 => 2, _ => 3 };
        return (int)Math.Round((double)(factor * sum));
    }

    /// <summary>What every owned jewel adds.</summary>
    public static int CalculateGlobalHeroPowerForJewel(JewelProgress? jp) => (int)Math.Round((double)(CalculateHeroPowerForJewel(jp) * GlobalHeroPowerRatio));

    /// <summary>With any of its stars, reached or not.</summary>
    public static bool DoesJewelAffectStat(ItemRank rank, JewelFamily family, Stat targetStat) =>
        Controller.GetJewelDefinition(rank, family) is { } definition
        && (definition.globalStatBonus == targetStat
            || definition.starBenefits.Values.Any(benefit => benefit.benefitType == StarBenefitType.StatBoost && benefit.statType == targetStat));

    /// <summary>A value that is given for the highest level.</summary>
    public static float AtLevel(float valueAtMaxLevel, int level) => valueAtMaxLevel * (level / (float)maxJewelLevel);

    // Carving.

    /// <summary>Rolls jewels, and counts the way to the next certain eternal one. Nothing is unlocked or saved yet.</summary>
    public static List<JewelIdentification> GetDroppedJewels(int newAttempts)
    {
        var dropped = new List<JewelIdentification>();
        for (int attempt = 0; attempt < newAttempts; attempt++)
        {
            var rank = ++Jewels.guaranteedCarvingCounter >= guaranteedPerfectJewelPerCarving ? ItemRank.Eternal : RollRank(rng.NextDouble());
            if (rank == ItemRank.Eternal)
                Jewels.guaranteedCarvingCounter = 0;
            dropped.Add(new() { rank = rank, family = Controller.GetRandomAvailableJewel(rank) });
        }
        return dropped;
    }

    private static ItemRank RollRank(double roll)
    {
        double sum = 0;
        foreach (var (rank, chance) in jewelDropChances)
            if ((sum += chance) >= roll)
                return rank;
        return ItemRank.Eternal;
    }

    public static OrderedDictionary<ItemRank, float> GetJewelDropChances() => jewelDropChances;

    /// <summary>The fragments that a jewel of the rank becomes when it is already owned.</summary>
    public static CurrencyType GetRewardTypeForJewelRank(ItemRank receivedJewelRank) => receivedJewelRank switch
    {
        ItemRank.Rare => CurrencyType.ChippedJewelFragment,
        ItemRank.Epic => CurrencyType.FlawedJewelFragment,
        ItemRank.Divine => CurrencyType.NormalJewelFragment,
        ItemRank.Celestial => CurrencyType.FlawlessJewelFragment,
        ItemRank.Eternal => CurrencyType.PerfectJewelFragment,
        _ => throw new ArgumentOutOfRangeException(nameof(receivedJewelRank), receivedJewelRank, null),
    };

    // Growing.

    public static int GetLevelCapForJewelStar(int star) => star is >= -1 and < maxStar ? 20 * (star + 1) : maxJewelLevel;

    /// <summary>The price of one level, in the order in which it is shown and paid.</summary>
    public static OrderedDictionary<CurrencyType, long>? GetLevelUpCost(ItemRank rank, int star)
    {
        if (levelUpCostsByRank.GetValueOrDefault(rank) is not { Count: > 0 } costs)
        {
            Log.Error($"[JewelFeatureSettings] No level up costs defined for jewel rank {rank}");
            return null;
        }
        return new(costs.Select(cost => KeyValuePair.Create(cost.costType, cost.baseCost + star * cost.perStarIncrement)));
    }

    /// <summary>The price of the next star: fragments, and ten levels' worth of everything else.</summary>
    public static OrderedDictionary<CurrencyType, long> GetStarUpCost(ItemRank rank, int star)
    {
        var price = new OrderedDictionary<CurrencyType, long>();
        foreach (var cost in fragmentCostForStar[rank][Math.Clamp(star + 1, 0, maxStar)])
            price[cost.costType] = cost.baseCost;
        foreach (var (currency, amount) in GetLevelUpCost(rank, star) ?? [])
            price[currency] = price.GetValueOrDefault(currency) + amount * levelUpCostToStarUpMultiplier;
        return price;
    }

    // Sockets.

    public static bool CanHaveSocket(ItemRank rank) => rank >= minRarityForJewelSocket;

    /// <summary>The lowest first; none for slots without sockets.</summary>
    public static IReadOnlyList<ItemRank>? GetSocketUnlockRanks(EquipmentSlot slot) =>
        jewelSlotsByEquipmentSlot.TryGetValue(slot, out var unlocks) ? [.. unlocks.Order()] : null;

    public static int GetSocketCountForEquipment(EquipmentSlot slot, ItemRank rank) =>
        CanHaveSocket(rank) && jewelSlotsByEquipmentSlot.TryGetValue(slot, out var unlocks) ? unlocks.Count(unlock => unlock <= rank) : 0;

    /// <summary>The sockets of an owned item.</summary>
    public static int GetSocketCount(QVInventory.QVItemData item) =>
        GetSocketCountForEquipment(ST.ContentManager.GetAppropriateSlot(item.itemId), item.itemGrade);

    // Names and colours.

    public static string GetJewelTierName(ItemRank rank) => Words($"jewel_tier_{TierNumber(rank)}_name");

    public static string GetShortTierName(ItemRank rank) => Words("tier_x", TierNumber(rank));

    public static string GetJewelName(JewelFamily jewelFamily) => Words("jewel_name_" + jewelFamily.ToString().ToLowerInvariant());

    /// <summary>Tier and name.</summary>
    public static string GetJewelFullName(ItemRank rank, JewelFamily jewelFamily) =>
        Words("jewel_name_presentation", GetJewelTierName(rank), GetJewelName(jewelFamily));

    public static Color GetJewelTierColor(ItemRank rank) => ST.ContentManager.GetItemGradePresentationData(rank).color;

    // The filters of the collection.

    public static ItemRank MapTierFilterToItemRank(JewelsPanel.JewelsSubFilter tierFilter) => tierFilter switch
    {
        JewelsPanel.JewelsSubFilter.Tier5 => ItemRank.Eternal,
        JewelsPanel.JewelsSubFilter.Tier4 => ItemRank.Celestial,
        JewelsPanel.JewelsSubFilter.Tier3 => ItemRank.Divine,
        JewelsPanel.JewelsSubFilter.Tier2 => ItemRank.Epic,
        JewelsPanel.JewelsSubFilter.Tier1 => ItemRank.Rare,
        _ => throw new ArgumentOutOfRangeException(nameof(tierFilter), tierFilter, null),
    };

    public static List<JewelFamily> MapColorFilterToJewelFamily(JewelsPanel.JewelsMainFilter colorFilter) => colorFilter switch
    {
        JewelsPanel.JewelsMainFilter.Red => redFamilies,
        JewelsPanel.JewelsMainFilter.Green => greenFamilies,
        JewelsPanel.JewelsMainFilter.Yellow => yellowFamilies,
        _ => throw new ArgumentOutOfRangeException(nameof(colorFilter), colorFilter, null),
    };

    // Red dots.

    /// <summary>Something can be carved or claimed for nothing.</summary>
    public static bool AnyRedDotAvailable() => AnyCarveAvailable() || AnyFreeClaimAvailable();

    public static bool AnyCarveAvailable() => ST.CurrencyManager.GetAmount(CurrencyType.RawGemstone) >= costPerCarving;

    public static bool AnyFreeClaimAvailable() => ST.GameplayManager.extraShopController.AnyFreePacksAvailableForClaim(ExtraShopType.JewelsShop);

    private static string Words(string key, params ReadOnlySpan<object?> arguments) => ST.GetLocalizedString(LocalizationTable.Jewels, key, arguments);

    private static int TierNumber(ItemRank rank) => rank switch
    {
        ItemRank.Rare => 1,
        ItemRank.Epic => 2,
        ItemRank.Divine => 3,
        ItemRank.Celestial => 4,
        ItemRank.Eternal => 5,
        _ => throw new ArgumentOutOfRangeException(nameof(rank), rank, null),
    };

    private static List<JewelLevelUpCostType> LevelUp((long Base, long PerStar) gold, (long Base, long PerStar) dust, (long Base, long PerStar) cores) =>
    [
        new(CurrencyType.Gold, gold.Base, gold.PerStar), new(CurrencyType.JewelDust, dust.Base, dust.PerStar),
        new(CurrencyType.PowerCore, cores.Base, cores.PerStar),
    ];

    private static OrderedDictionary<int, List<JewelLevelUpCostType>> StarUp(CurrencyType fragment, params long[] amounts) =>
        new(amounts.Select((amount, i) => KeyValuePair.Create(i + 1, new List<JewelLevelUpCostType> { new(fragment, amount) })));
}
