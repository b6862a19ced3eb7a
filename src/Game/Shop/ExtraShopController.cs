namespace Game;

/// <summary>Grants the packs of the extra shops and counts their purchases.</summary>
public class ExtraShopController : Component
{
    public Event OnAnyPackPurchased = new();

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

    /// <summary>Returns whether the shop still has a pack that the player can get by watching a video.</summary>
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
        OnAnyPackPurchased.Raise();
    }

    public void GivePackReward(ExtraShopPackItem packItem)
    {
        var rewards = new RewardCollection();
        foreach (var reward in packItem.rewards)
            switch (reward.itemType)
            {
                case ExtraShopRewardItemType.Currency:
                    rewards.Grant(reward.currencyData!.currencyType, reward.currencyData.amount);
                    break;
                case ExtraShopRewardItemType.ConsumableItem when reward.consumableItemData!.consumableType == ConsumableItemType.ProvingGroundsPass:
                    ST.IAPManager.ConsumablePurchaseProvingGroundsPass();
                    break;
                case ExtraShopRewardItemType.ConsumableItem:
                    rewards.Grant(new QVInventory.QVConsumableItemData(reward.consumableItemData!.consumableType, reward.consumableItemData.itemId));
                    break;
                case ExtraShopRewardItemType.Item when CreateItem(reward.itemData!) is { } item:
                    item.isSecured = true;
                    rewards.Grant(item);
                    break;
            }
        ST.UIManager.RewardsClaimed(rewards);
    }

    internal static QVInventory.QVItemData? CreateItem(ExtraShopItemRewardData data) => ContentDatabase.CreateItemData(
        data.itemId, (ItemRank)data.itemRank, data.upgradeLevel, (ItemRefinementQuality)data.refinementQuality, 0, data.rankPower);
}
