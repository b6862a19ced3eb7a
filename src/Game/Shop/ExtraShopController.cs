namespace Game;

/// <summary>Grants the packs of the extra shops and counts their purchases.</summary>
public partial class ExtraShopController : Component
{
    public event Action? OnAnyPackPurchased;

    private static PlayerProgressData Progress => ST.SaveManager.playerProgressData;

    public ExtraShop? GetExtraShopData(ExtraShopType? shopId)
    {
        if (shopId is not { } type)
            return null;
        var shop = Data.All<ExtraShop>().FirstOrDefault(shop => shop.shopId == type);
        if (shop is null)
            Log.Error($"ExtraShopController: No ExtraShop data found for shopId {type}");
        return shop;
    }

    /// <summary>Returns whether the shop has a pack left that only costs watching a video.</summary>
    public bool AnyFreePacksAvailableForClaim(ExtraShopType shopType) => GetExtraShopData(shopType)?.extraShopPackItems
        .Any(static pack => pack.purchaseType == ExtraShopPackPurchaseType.Ads && (!pack.isLimited || GetRemaining(pack) > 0)) == true;

    /// <summary>Returns how many more times a limited pack can be bought. If its limit resets, only purchases of the current period count.</summary>
    public static int GetRemaining(ExtraShopPackItem pack)
    {
        if (!pack.isResetting)
            return Math.Max(0, pack.limit - Progress.nonResettingLimitedUsageData.GetValueOrDefault(pack.limitType));
        Progress.AddOrUpdateLimit(pack.limitType, pack.limit, pack.limitResetType, 0, pack.limitResetType == ResetType.IntervalInDailyMidnight ? 1 : 7);
        return Progress.GetRemainingLimit(pack.limitType);
    }

    /// <summary>Grants a pack and counts the purchase. Call this after the player has paid or watched the video.</summary>
    public void PurchasedPackItem(ExtraShopPackItem bindItem, ExtraShopType shopType)
    {
        if (bindItem.isLimited)
        {
            if (GetRemaining(bindItem) < 1)
            {
                Log.Error($"Pack item {bindItem.limitType} has reached its limit and cannot be purchased again.");
                return;
            }
            if (bindItem.isResetting)
                Progress.UseLimit(bindItem.limitType);
            else
                Progress.nonResettingLimitedUsageData[bindItem.limitType] = Progress.nonResettingLimitedUsageData.GetValueOrDefault(bindItem.limitType) + 1;
        }
        GivePackReward(bindItem);
        if (bindItem.purchaseType == ExtraShopPackPurchaseType.IAP)
        {
            var purchases = ST.SaveManager.playerAccountData.extraShopPurchases;
            if (!purchases.TryGetValue(shopType, out var counts))
                purchases[shopType] = counts = [];
            counts[bindItem.iapProductId] = counts.GetValueOrDefault(bindItem.iapProductId) + 1;
        }
        OnAnyPackPurchased?.Invoke();
        ST.SaveManager.ForcedRemoteAndLocalSave();
    }

    public void GivePackReward(ExtraShopPackItem packItem)
    {
        var inventory = ST.GameplayManager.player.inventory;
        List<CurrencyReward> currencies = [];
        List<ItemReward> items = [];
        List<QVInventory.QVConsumableItemData> consumables = [];
        foreach (var reward in packItem.rewards)
            switch (reward.itemType)
            {
                case ExtraShopRewardItemType.Currency:
                    var currency = reward.currencyData!;
                    ST.CurrencyManager.AddAmount(currency.currencyType, currency.amount);
                    currencies.Add(new() { currencyType = currency.currencyType, currencyAmount = currency.amount });
                    break;
                case ExtraShopRewardItemType.ConsumableItem when reward.consumableItemData!.consumableType == ConsumableItemType.ProvingGroundsPass:
                    ST.IAPManager.ConsumablePurchaseProvingGroundsPass();
                    break;
                case ExtraShopRewardItemType.ConsumableItem:
                    QVInventory.QVConsumableItemData consumable = new(reward.consumableItemData!.consumableType, reward.consumableItemData.itemId);
                    inventory.AddConsumableItemToInventory(consumable);
                    consumables.Add(consumable);
                    break;
                case ExtraShopRewardItemType.Item when CreateItem(reward.itemData!) is { } item:
                    item.isSecured = true;
                    inventory.AddItemToInventory(item, false);
                    items.Add(ItemReward.Of(item));
                    break;
            }
        ST.UIManager.RewardsClaimed(new()
        {
            currencyRewards = currencies.Count > 0 ? [.. currencies] : null,
            itemRewards = items.Count > 0 ? [.. items] : null,
            consumableItems = consumables.Count > 0 ? consumables : null,
        });
    }

    internal static QVInventory.QVItemData? CreateItem(ExtraShopItemRewardData data) => ContentDatabase.CreateItemData(
        data.itemId, (ItemRank)data.itemRank, data.upgradeLevel, (ItemRefinementQuality)data.refinementQuality, 0, data.rankPower);
}
