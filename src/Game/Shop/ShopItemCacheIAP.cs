namespace Game;

/// <summary>Shows an item cache, from which the buyer can choose one item.</summary>
public class ShopItemCacheIAP : ShopProductTile
{
    public ShopCacheType cacheID;
    public RectTransform contentGrid = null!;
    public ItemContainer consumableContainer = null!;
    public Label iapTitle = null!;
    public Label note = null!;

    public string iapId => cacheID switch
    {
        ShopCacheType.UniqueWeapon => ZavikIAPManager.UniqueWeaponCache,
        ShopCacheType.NormalWeapon => ZavikIAPManager.NormalWeaponCache,
        ShopCacheType.UniqueBelt => ZavikIAPManager.UniqueBeltCache,
        ShopCacheType.UniqueRing => ZavikIAPManager.UniqueRingCache,
        _ => throw new ArgumentOutOfRangeException(nameof(cacheID), cacheID, null),
    };

    public override void SetUpShopItemAsIAP()
    {
        if (Show(iapId) is not { } product)
            return;
        var content = GameProgressConfig.ShopSettings.GetItemCacheContent(iapId);
        iapTitle.Text = product.LocalizedTitle;
        note.Text = ST.Text("note_upon_opening_the_cache");
        consumableContainer.SetData(new QVInventory.QVConsumableItemData(ConsumableItemType.ItemCache, 0) { itemCacheContent = content });
        contentGrid.DestroyAllChildren();
        foreach (int id in content.itemIds)
            ItemContainer.AddTo(
                contentGrid, ContentDatabase.CreateItemData(id, content.cacheRank, content.cacheItemLevel, content.cacheQuality, 0, content.cacheRankPower));
        Sell(iapId, keepsCaption: false);
    }
}
