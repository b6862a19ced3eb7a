namespace Game;

/// <summary>Converts items sent by the server.</summary>
internal static class ServerLoot
{
    /// <summary>Returns the item, or null if this version of the game doesn't know it.</summary>
    public static QVInventory.QVItemData? ToItem(ItemData data)
    {
        var item = ContentDatabase.CreateItemData(
            (int)data.ItemId, data.ItemGrade, (int)data.UpgradeLevel, data.ItemRefinementQuality, 0, data.RankRoll, data.IsTest, data.IsSpecial);
        if (item is not null && data.ExpirationDate is { } end)
            item.expirationDate = end;
        return item;
    }

    public static QVInventory.QVConsumableItemData ToConsumable(ItemData data)
    {
        var consumable = new QVInventory.QVConsumableItemData(data.ConsumableType!.Value, (int)data.ItemId);
        if (data.ItemCacheContent is not { } cache)
            return consumable;
        consumable.itemCacheContent = ItemCacheFactory.CreateItemCacheContent(
            [.. cache.ItemIds.Select(static id => (int)id)], cache.ItemGrade, cache.ItemRefinementQuality, cache.RankRoll,
            (int)cache.UpgradeLevel, (int)cache.MaxItemsCanSelect, itemsExpiresAfterDays: null);
        if (cache.ItemsExpiresAfterDays is { } days)
            consumable.itemCacheContent.itemsExpiresAfterDays = (int)days;
        return consumable;
    }
}
