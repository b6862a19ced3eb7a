using static Game.GameProgressConfig;

namespace Game;

// All products of the store, by id. The prices are set in the store.
public partial class ZavikIAPManager
{
    public const string WeeklyPremiumID = "weekly_premium";
    public const string MonthlyPremiumID = "monthly_premium";
    public const string GrowthFundID = "growth_fund";
    public const string RemoveAdsID = "remove_ads";
    public const string ClanBoostTokenID = "clan_boost_token";
    public const string TradeSkillPassTokenID = "trade_skill_pass_token";
    public const string HeroPassProductId = "hero_pass";
    public const string HeroPassPlusProductId = "hero_pass_plus";

    public const string UniqueRingCache = "unique_ring_cache";
    public const string UniqueBeltCache = "unique_belt_cache";
    public const string UniqueWeaponCache = "unique_weapon_cache";
    public const string NormalWeaponCache = "normal_weapon_cache";

    public const string HuntersLegacyBundleId = "bundle_starterpack_ranged";
    public const string WarriorsLegacyBundleId = "bundle_starterpack_melee";
    public const string HuntersAscendanceBundleId = "bundle_ascendancepack_ranged";
    public const string WarriorsAscendanceBundleId = "bundle_ascendancepack_melee";
    public const string HuntersDivineBundleId = "bundle_divinepack_ranged";
    public const string WarriorsDivineBundleId = "bundle_divinepack_melee";
    public const string KnightsDivineBundleId = "bundle_divinepack_knight";

    /// <summary>The number in an id can differ from the number of gems that the player gets.</summary>
    public static readonly IReadOnlyDictionary<string, ConsumableIapProductDefinition> GemPacks = ById<ConsumableIapProductDefinition>(
        new("gempack_1500", CurrencyType.Gem, 2_250),
        new("gempack_5000", CurrencyType.Gem, 7_500),
        new("gempack_12000", CurrencyType.Gem, 18_000),
        new("gempack_27500", CurrencyType.Gem, 42_000),
        new("gempack_70000", CurrencyType.Gem, 100_000),
        new("gempack_150000", CurrencyType.Gem, 225_000),
        new("gempack_750000", CurrencyType.Gem, 750_000),
        new("gempack_1500000", CurrencyType.Gem, 1_500_000));

    public static readonly IReadOnlyDictionary<string, ConsumableIapProductDefinition> OtherConsumables = ById<ConsumableIapProductDefinition>(
        new("tome_of_knowledge_1", CurrencyType.TomeOfKnowledge, 1),
        new("tome_of_knowledge_5", CurrencyType.TomeOfKnowledge, 5),
        new("tome_of_knowledge_10", CurrencyType.TomeOfKnowledge, 10),
        new("broken_relic_1", CurrencyType.BrokenRelic, 1),
        new("broken_relic_3", CurrencyType.BrokenRelic, 3),
        new("augment_stone_3", CurrencyType.AugmentStone, 3),
        new("augment_stone_6", CurrencyType.AugmentStone, 6),
        new("augment_stone_15", CurrencyType.AugmentStone, 15),
        new("transfusion_core_2", CurrencyType.TransfusionCore, 2),
        new("transfusion_core_6", CurrencyType.TransfusionCore, 6),
        new("transfusion_core_16", CurrencyType.TransfusionCore, 16),
        new("pet_charm_1", CurrencyType.PetCharm, 1),
        new("pet_charm_5", CurrencyType.PetCharm, 5));

    /// <summary>Pets that a player can buy only once.</summary>
    public static readonly IReadOnlyDictionary<string, PetIapProductDefinition> Pets = ById<PetIapProductDefinition>(
        new("pet_pingu", 65, ItemRank.Epic),
        new("pet_mrmittens", 64, ItemRank.Epic));

    /// <summary>Pets that a player can buy any number of times.</summary>
    public static readonly IReadOnlyDictionary<string, PetIapProductDefinition> ConsumablePets = ById<PetIapProductDefinition>(
        new("cpet_pingu", 65, ItemRank.Epic),
        new("cpet_mrmittens", 64, ItemRank.Epic),
        new("cpet_lumie", 68, ItemRank.Epic),
        new("cpet_nebby", 69, ItemRank.Epic),
        new("cpet_capn_squawk", 70, ItemRank.Epic),
        new("cpet_lil_chains", 71, ItemRank.Epic),
        new("cpet_alpha", 72, ItemRank.Epic),
        new("cpet_warden", 74, ItemRank.Epic),
        new("cpet_heliblast", 73, ItemRank.Epic),
        new("cpet_braveheart", 87, ItemRank.Epic),
        new("cpet_baron", 104, ItemRank.Epic));

    public static readonly IReadOnlyDictionary<string, CostumeIapProductDefinition> CostumeDefinitions = ById<CostumeIapProductDefinition>(
        new("costume_angel", Costumes.Angel),
        new("costume_panda", Costumes.Panda),
        new("costume_devil", Costumes.Devil),
        new("costume_santa", Costumes.Santa));

    public static readonly IReadOnlyDictionary<string, MountIapProductDefinition> Mounts = ById<MountIapProductDefinition>(
        new("mount_armored_tiger", MountType.ArmoredTiger),
        new("mount_elderhorn", MountType.Elderhorn),
        new("mount_razorspine", MountType.Razorspine),
        new("mount_voidtusk", MountType.Voidtusk),
        new("mount_bone_raptor", MountType.BoneRaptor),
        new("mount_nibblenose", MountType.Nibblenose));

    public static readonly IReadOnlyDictionary<string, ShopSettings.Bundles.BundleDefinition> Bundles =
        LookUp(id => ShopSettings.Bundles.GetBundleDefinition(id)!,
            HuntersLegacyBundleId, WarriorsLegacyBundleId, HuntersAscendanceBundleId, WarriorsAscendanceBundleId, HuntersDivineBundleId,
            WarriorsDivineBundleId, KnightsDivineBundleId);

    public static readonly IReadOnlyDictionary<string, ItemCacheContent> ItemCaches =
        LookUp(ShopSettings.GetItemCacheContent, UniqueWeaponCache, NormalWeaponCache, UniqueBeltCache, UniqueRingCache);

    /// <summary>Products that only define a price. What the player gets for it is stored in a <see cref="PackOrder"/>.</summary>
    public static readonly IReadOnlyList<string> DiscountPacks =
    [
        "discount_pack_1", "discount_pack_5", "discount_pack_10", "discount_pack_20", "discount_pack_50", "discount_pack_100", "discount_pack_150",
        "discount_pack_250",
    ];

    private interface IProduct
    {
        string id { get; }
    }

    public sealed record ConsumableIapProductDefinition(string id, CurrencyType currencyType, int currencyAmount) : IProduct;

    public sealed record PetIapProductDefinition(string id, int itemId, ItemRank itemRank) : IProduct;

    public sealed record CostumeIapProductDefinition(string id, Costumes costumeId) : IProduct;

    public sealed record MountIapProductDefinition(string id, MountType mount) : IProduct;

    /// <summary>Returns the number of gems in a gem pack, or -1 if the product isn't one.</summary>
    public static int GetGemPackRewardAmount(string id) => GemPacks.GetValueOrDefault(id)?.currencyAmount ?? -1;

    public static ConsumableIapProductDefinition? GetOtherConsumableData(string id) => OtherConsumables.GetValueOrDefault(id);

    /// <summary>Returns the id of the product that unlocks a mount, or null if there is none.</summary>
    public static string? GetMountProductID(MountType mount) => Mounts.Values.FirstOrDefault(product => product.mount == mount)?.id;

    /// <summary>Returns all products to register with the store.</summary>
    private static List<(string Id, StoreProductType Type)> Catalogue() =>
    [
        .. Of(StoreProductType.Subscription, [HeroPassProductId, HeroPassPlusProductId]),
        .. Of(StoreProductType.Consumable, GemPacks.Keys),
        .. Of(StoreProductType.NonConsumable, Pets.Keys),
        .. Of(StoreProductType.Consumable, ConsumablePets.Keys),
        .. Of(StoreProductType.NonConsumable, CostumeDefinitions.Keys),
        .. Of(StoreProductType.Consumable, [.. Bundles.Keys, .. ItemCaches.Keys, .. Mounts.Keys, .. OtherConsumables.Keys, .. DiscountPacks]),
        .. Of(StoreProductType.Consumable, [WeeklyPremiumID, MonthlyPremiumID, GrowthFundID, RemoveAdsID, ClanBoostTokenID, TradeSkillPassTokenID]),
    ];

    private static IEnumerable<(string, StoreProductType)> Of(StoreProductType type, IEnumerable<string> ids) => ids.Select(id => (id, type));

    private static OrderedDictionary<string, T> ById<T>(params T[] products) where T : IProduct => Index(products.Select(product => (product.id, product)));

    private static OrderedDictionary<string, T> LookUp<T>(Func<string, T> definition, params string[] ids) => Index(ids.Select(id => (id, definition(id))));

    private static OrderedDictionary<string, T> Index<T>(IEnumerable<(string Id, T Product)> products)
    {
        var index = new OrderedDictionary<string, T>();
        foreach (var (id, product) in products)
            index.Add(id, product);
        return index;
    }
}
