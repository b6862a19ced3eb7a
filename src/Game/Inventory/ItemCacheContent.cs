namespace Game;

/// <summary>An item cache, as stored in the save. The player can choose some of its items.</summary>
public class ItemCacheContent
{
    public List<int> itemIds = [];
    public ItemRank cacheRank;
    public ItemRefinementQuality cacheQuality;

    /// <summary>Rank power of all items. If it is negative, each item gets a random one.</summary>
    public SecureFloat cacheRankPower;

    public SecureInt cacheItemLevel;
    public SecureInt maxItemsCanSelect;

    /// <summary>Days until the chosen items expire, or null if they never do.</summary>
    public int? itemsExpiresAfterDays;
}

public static class ItemCacheFactory
{
    /// <summary>Creates an item cache. It uses the given list directly, not a copy.</summary>
    public static ItemCacheContent CreateItemCacheContent(
        List<int> itemIds, ItemRank cacheRank, ItemRefinementQuality cacheQuality, SecureFloat cacheRankPower, SecureInt cacheItemLevel,
        SecureInt maxItemsCanSelect, int? itemsExpiresAfterDays) => new()
        {
            itemIds = itemIds,
            cacheRank = cacheRank,
            cacheQuality = cacheQuality,
            cacheRankPower = cacheRankPower,
            cacheItemLevel = cacheItemLevel,
            maxItemsCanSelect = maxItemsCanSelect,
            itemsExpiresAfterDays = itemsExpiresAfterDays,
        };

    /// <summary>Copies an item cache. The copy uses the same list of item IDs.</summary>
    public static ItemCacheContent DuplicateItemCacheContent(ItemCacheContent source) => CreateItemCacheContent(
        source.itemIds, source.cacheRank, source.cacheQuality, source.cacheRankPower, source.cacheItemLevel, source.maxItemsCanSelect,
        source.itemsExpiresAfterDays);
}
