namespace Game;

/// <summary>Converts items sent by the server.</summary>
internal static class ServerLoot
{
    /// <summary>Returns the item, or null if this version of the game doesn't know it.</summary>
    public static QVInventory.QVItemData? ToItem(ItemData sent)
    {
        var item = ContentDatabase.CreateItemData(
            (int)sent.ItemId, sent.ItemGrade, (int)sent.UpgradeLevel, sent.ItemRefinementQuality, 0, sent.RankRoll, sent.IsTest, sent.IsSpecial);
        if (item is not null && sent.ExpirationDate is { } end)
            item.expirationDate = end;
        return item;
    }

    public static QVInventory.QVConsumableItemData ToConsumable(ItemData sent)
    {
        var consumable = new QVInventory.QVConsumableItemData(sent.ConsumableType!.Value, (int)sent.ItemId);
        if (sent.ItemCacheContent is not { } cache)
            return consumable;
        consumable.itemCacheContent = ItemCacheFactory.CreateItemCacheContent(
            [.. cache.ItemIds.Select(static id => (int)id)], cache.ItemGrade, cache.ItemRefinementQuality, cache.RankRoll,
            (int)cache.UpgradeLevel, (int)cache.MaxItemsCanSelect, itemsExpiresAfterDays: null);
        if (cache.ItemsExpiresAfterDays is { } days)
            consumable.itemCacheContent.itemsExpiresAfterDays = (int)days;
        return consumable;
    }
}
