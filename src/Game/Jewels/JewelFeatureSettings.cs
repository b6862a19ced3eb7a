namespace Game;

/// <summary>Rules for jewels: carving, upgrades, sockets and hero power.</summary>
public static class JewelFeatureSettings
{
    public const int BasePowerPerJewelStar = 100;
    public const int BasePowerPerJewelLevel = 1;

    /// <summary>Fraction (0 to 1) of a jewel's hero power that counts as soon as the player owns it, even if it isn't in an item.</summary>
    public const float GlobalHeroPowerRatio = 0.1f;

    /// <summary>Maximum number of eternal jewels in equipped items.</summary>
    public const int maxUniqueJewels = 2;

    /// <summary>Number of fragments that the player gets instead of a carved jewel they already own.</summary>
    public const int jewelFragmentRewardPerJewel = 1;

    /// <summary>Raw gemstones needed for one carving.</summary>
    public const int costPerCarving = 120;

    /// <summary>The player is guaranteed an eternal jewel within this many carvings.</summary>
    public const int guaranteedPerfectJewelPerCarving = 100;

    public const int maxMultipleCarvings = 25;
    public const int levelUpCostToStarUpMultiplier = 10;
    public const int maxStar = 5;
    public const int maxJewelLevel = 100;
    public const ItemRank minRarityForJewelSocket = ItemRank.Eternal;

    /// <summary>Probability (0 to 1) of each tier when a jewel is carved.</summary>
    public static readonly OrderedDictionary<ItemRank, float> jewelDropChances = new()
    {
        [ItemRank.Rare] = 0.40f,
        [ItemRank.Epic] = 0.30f,
        [ItemRank.Divine] = 0.25f,
        [ItemRank.Celestial] = 0.04f,
        [ItemRank.Eternal] = 0.01f,
    };

    public static readonly Random rng = new();

    /// <summary>
    /// Price of an upgrade in one currency: <paramref name="baseCost"/>, plus <paramref name="perStarIncrement"/> for each star that the jewel has.
    /// </summary>
    public readonly record struct JewelLevelUpCostType(CurrencyType costType, long baseCost, long perStarIncrement = 0);

    public static readonly OrderedDictionary<ItemRank, List<JewelLevelUpCostType>> levelUpCostsByRank = new()
    {
        [ItemRank.Rare] = LevelUp((100_000, 100_000), (10, 10), (75, 75)),
        [ItemRank.Epic] = LevelUp((200_000, 100_000), (20, 10), (150, 100)),
        [ItemRank.Divine] = LevelUp((300_000, 100_000), (30, 10), (225, 150)),
        [ItemRank.Celestial] = LevelUp((500_000, 100_000), (50, 10), (325, 175)),
        [ItemRank.Eternal] = LevelUp((1_000_000, 1_000_000), (100, 100), (750, 750)),
    };

    /// <summary>Price of each star in fragments, by the tier of the jewel.</summary>
    public static readonly OrderedDictionary<ItemRank, OrderedDictionary<int, List<JewelLevelUpCostType>>> fragmentCostForStar = new()
    {
        [ItemRank.Rare] = StarUp(CurrencyType.ChippedJewelFragment, 10, 40, 75, 115, 160),
        [ItemRank.Epic] = StarUp(CurrencyType.FlawedJewelFragment, 10, 30, 55, 85, 120),
        [ItemRank.Divine] = StarUp(CurrencyType.NormalJewelFragment, 10, 25, 45, 70, 100),
        [ItemRank.Celestial] = StarUp(CurrencyType.FlawlessJewelFragment, 3, 5, 7, 10, 20),
        [ItemRank.Eternal] = StarUp(CurrencyType.PerfectJewelFragment, 1, 2, 4, 6, 8),
    };

    /// <summary>Item ranks at which the items of a slot get another socket. Slots that aren't listed never have sockets.</summary>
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

    /// <summary>Returns the hero power that a jewel gives while it is in an equipped item.</summary>
    public static int CalculateHeroPowerForJewel(JewelProgress? jp)
    {
        if (jp is null)
            return 0;
        int sum = Math.Max(jp.level, 0) * BasePowerPerJewelLevel + Math.Max(jp.star, 0) * BasePowerPerJewelStar + 100;
        float factor = TierNumber(jp.rank) switch { 1 => 1, 2 => 1.2f, 3 => 1.5f, 4 => 2, _ => 3 };
        return (int)Math.Round((double)(factor * sum));
    }

    /// <summary>Returns the hero power that a jewel gives as soon as the player owns it.</summary>
    public static int CalculateGlobalHeroPowerForJewel(JewelProgress? jp) => (int)Math.Round((double)(CalculateHeroPowerForJewel(jp) * GlobalHeroPowerRatio));

    /// <summary>Returns whether a jewel increases a stat. Bonuses of stars that the jewel doesn't have yet also count.</summary>
    public static bool DoesJewelAffectStat(ItemRank rank, JewelFamily family, Stat targetStat) =>
        Controller.GetJewelDefinition(rank, family) is { } definition
        && (definition.globalStatBonus == targetStat
            || definition.starBenefits.Values.Any(benefit => benefit.benefitType == StarBenefitType.StatBoost && benefit.statType == targetStat));

    /// <summary>Converts a value at the maximum level to the value at another level.</summary>
    public static float AtLevel(float valueAtMaxLevel, int level) => valueAtMaxLevel * (level / (float)maxJewelLevel);

    /// <summary>
    /// Draws random jewels and updates the counter for the guaranteed eternal jewel. After calling this, unlock the jewels and save the game.
    /// </summary>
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

    /// <summary>Returns the kind of fragment that the player gets instead of a jewel they already own.</summary>
    public static CurrencyType GetRewardTypeForJewelRank(ItemRank receivedJewelRank) => receivedJewelRank switch
    {
        ItemRank.Rare => CurrencyType.ChippedJewelFragment,
        ItemRank.Epic => CurrencyType.FlawedJewelFragment,
        ItemRank.Divine => CurrencyType.NormalJewelFragment,
        ItemRank.Celestial => CurrencyType.FlawlessJewelFragment,
        ItemRank.Eternal => CurrencyType.PerfectJewelFragment,
        _ => throw new ArgumentOutOfRangeException(nameof(receivedJewelRank), receivedJewelRank, null),
    };

    public static int GetLevelCapForJewelStar(int star) => star is >= -1 and < maxStar ? 20 * (star + 1) : maxJewelLevel;

    /// <summary>Returns the price of the next level, with the currencies in display order. If the tier has no prices, logs an error and returns null.</summary>
    public static OrderedDictionary<CurrencyType, long>? GetLevelUpCost(ItemRank rank, int star)
    {
        if (levelUpCostsByRank.GetValueOrDefault(rank) is not { Count: > 0 } costs)
        {
            Log.Error($"[JewelFeatureSettings] No level up costs defined for jewel rank {rank}");
            return null;
        }
        return new(costs.Select(cost => KeyValuePair.Create(cost.costType, cost.baseCost + star * cost.perStarIncrement)));
    }

    /// <summary>Returns the price of the next star: fragments, and ten times the price of a level.</summary>
    public static OrderedDictionary<CurrencyType, long> GetStarUpCost(ItemRank rank, int star)
    {
        var price = new OrderedDictionary<CurrencyType, long>();
        foreach (var cost in fragmentCostForStar[rank][Math.Clamp(star + 1, 0, maxStar)])
            price[cost.costType] = cost.baseCost;
        foreach (var (currency, amount) in GetLevelUpCost(rank, star) ?? [])
            price[currency] = price.GetValueOrDefault(currency) + amount * levelUpCostToStarUpMultiplier;
        return price;
    }

    public static bool CanHaveSocket(ItemRank rank) => rank >= minRarityForJewelSocket;

    /// <summary>Returns the item ranks at which the items of a slot get another socket, in ascending order, or null if they never do.</summary>
    public static IReadOnlyList<ItemRank>? GetSocketUnlockRanks(EquipmentSlot slot) =>
        jewelSlotsByEquipmentSlot.TryGetValue(slot, out var unlocks) ? [.. unlocks.Order()] : null;

    public static int GetSocketCountForEquipment(EquipmentSlot slot, ItemRank rank) =>
        CanHaveSocket(rank) && jewelSlotsByEquipmentSlot.TryGetValue(slot, out var unlocks) ? unlocks.Count(unlock => unlock <= rank) : 0;

    public static int GetSocketCount(QVInventory.QVItemData item) =>
        GetSocketCountForEquipment(ST.ContentManager.GetAppropriateSlot(item.itemId), item.itemGrade);

    public static string GetJewelTierName(ItemRank rank) => JewelsText($"jewel_tier_{TierNumber(rank)}_name");

    public static string GetShortTierName(ItemRank rank) => JewelsText("tier_x", TierNumber(rank));

    public static string GetJewelName(JewelFamily jewelFamily) => JewelsText("jewel_name_" + jewelFamily.ToString().ToLowerInvariant());

    /// <summary>Returns the tier and the name of a jewel, such as "Flawless Ruby".</summary>
    public static string GetJewelFullName(ItemRank rank, JewelFamily jewelFamily) =>
        JewelsText("jewel_name_presentation", GetJewelTierName(rank), GetJewelName(jewelFamily));

    public static Color GetJewelTierColor(ItemRank rank) => ST.ContentManager.GetItemGradePresentationData(rank).color;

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

    /// <summary>Returns whether the player can afford a carving or claim a free pack.</summary>
    public static bool AnyRedDotAvailable() => AnyCarveAvailable() || AnyFreeClaimAvailable();

    public static bool AnyCarveAvailable() => ST.CurrencyManager.GetAmount(CurrencyType.RawGemstone) >= costPerCarving;

    public static bool AnyFreeClaimAvailable() => ST.GameplayManager.extraShopController.AnyFreePacksAvailableForClaim(ExtraShopType.JewelsShop);

    private static string JewelsText(string key, params ReadOnlySpan<object?> arguments) => ST.GetLocalizedString(LocalizationTable.Jewels, key, arguments);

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
