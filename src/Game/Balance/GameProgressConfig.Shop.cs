namespace Game;

public static partial class GameProgressConfig
{
    public static partial class ShopSettings
    {
        /// <summary>Price in gems of changing the hero's appearance.</summary>
        public const int CustomizationTicketPrice = 5_000;

        /// <summary>Amount of gold that is sold on the first page of the shop.</summary>
        public const int PurseOfGoldAmount = 25_000;

        /// <summary>Amounts of gold that the shop sells for gems. The buyer gets the bonus on top.</summary>
        public static readonly (int Gold, int BonusPercent, float IconScale)[] GoldOffers =
        [
            (100_000, 0, 1), (500_000, 5, 1.15f), (1_000_000, 10, 1.25f), (5_000_000, 15, 1.25f), (25_000_000, 20, 1.25f), (50_000_000, 25, 1.25f),
        ];

        public static readonly ItemCacheContent UniqueBeltCache = UniqueCache([92, 93, 94]);
        public static readonly ItemCacheContent UniqueRingCache = UniqueCache([105, 106, 107, 108, 109]);
        public static readonly ItemCacheContent UniqueWeaponCache = UniqueCache([75, 76, 81, 82, 83, 84, 85, 86, 103]);

        public static readonly ItemCacheContent NormalWeaponCache = ItemCacheFactory.CreateItemCacheContent(
            [6, 7, 1, 2, 3, 8, 9, 77, 102], ItemRank.Ascended, ItemRefinementQuality.Normal, cacheRankPower: 1.7f, cacheItemLevel: 60, maxItemsCanSelect: 1,
            itemsExpiresAfterDays: null);

        /// <summary>Returns a shared object. Copy it before giving it to the player.</summary>
        public static ItemCacheContent GetItemCacheContent(string CacheID) => CacheID switch
        {
            "unique_belt_cache" => UniqueBeltCache,
            "unique_ring_cache" => UniqueRingCache,
            "unique_weapon_cache" => UniqueWeaponCache,
            "normal_weapon_cache" => NormalWeaponCache,
            _ => throw new ArgumentException($"CacheID {CacheID} not found."),
        };

        private static ItemCacheContent UniqueCache(List<int> items) =>
            ItemCacheFactory.CreateItemCacheContent(
                items, ItemRank.Divine, ItemRefinementQuality.Normal, cacheRankPower: 1.7f, cacheItemLevel: 80, maxItemsCanSelect: 1,
                itemsExpiresAfterDays: null);

        public static class StorageExpansion
        {
            public const float incrementalCostMultiplier = 2;
            public const int maxExpansionCostCap = 30_000;
            public const int baseInventoryExpansionCost = 750;
            public const int baseStashExpansionCost = 500;
            public const int baseLoadoutExpansionCost = 1_500;
            public const int perInventoryExpansionAmount = 5;
            public const int perStashExpansionAmount = 5;
            public const int perLoadoutExpansionAmount = 1;
            public const int maxInventoryExpansion = 10;
            public const int maxStashExpansion = 10;
            public const int maxLoadoutExpansion = 5;
        }
    }
}

/// <summary>A reward on a reward track: an amount of a currency, or a random item of a certain rank.</summary>
public sealed class GenericTrackReward
{
    public TrackRewardType rewardType;
    public ItemRank itemRank;
    public CurrencyType currencyType;
    public int amount;

    public GenericTrackReward(ItemRank itemRank)
    {
        rewardType = TrackRewardType.RandomItem;
        this.itemRank = itemRank;
    }

    public GenericTrackReward(CurrencyType currencyType, int amount)
    {
        rewardType = TrackRewardType.Currency;
        this.currencyType = currencyType;
        this.amount = amount;
    }
}
