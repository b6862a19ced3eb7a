namespace Game;

/// <summary>Makes things of what the server writes about them.</summary>
internal static class ServerLoot
{
    /// <summary>None when this game does not know the item.</summary>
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
        var made = new QVInventory.QVConsumableItemData(sent.ConsumableType!.Value, (int)sent.ItemId);
        if (sent.ItemCacheContent is not { } cache)
            return made;
        made.itemCacheContent = ItemCacheFactory.CreateItemCacheContent(
            [.. cache.ItemIds.Select(static id => (int)id)], cache.ItemGrade, cache.ItemRefinementQuality, cache.RankRoll,
            (int)cache.UpgradeLevel, (int)cache.MaxItemsCanSelect, null);
        if (cache.ItemsExpiresAfterDays is { } days)
            made.itemCacheContent.itemsExpiresAfterDays = (int)days;
        return made;
    }
}
