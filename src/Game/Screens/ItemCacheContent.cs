namespace Game;

/// <summary>A reward from which the player chooses items, as the save keeps it.</summary>
public class ItemCacheContent
{
    public List<int> itemIds = [];
    public ItemRank cacheRank;
    public ItemRefinementQuality cacheQuality;

    /// <summary>The rank roll of every item; below 0 each item rolls its own.</summary>
    public SecureFloat cacheRankPower;

    public SecureInt cacheItemLevel;
    public SecureInt maxItemsCanSelect;

    /// <summary>Null for items that stay.</summary>
    public int? itemsExpiresAfterDays;
}

public static class ItemCacheFactory
{
    /// <summary>The record holds the given list itself.</summary>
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

    /// <summary>A record of its own that shares the list of ids.</summary>
    public static ItemCacheContent DuplicateItemCacheContent(ItemCacheContent source) => CreateItemCacheContent(
        source.itemIds, source.cacheRank, source.cacheQuality, source.cacheRankPower, source.cacheItemLevel, source.maxItemsCanSelect,
        source.itemsExpiresAfterDays);
}
