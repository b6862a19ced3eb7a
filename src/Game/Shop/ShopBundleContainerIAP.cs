using System.Globalization;

namespace Game;

/// <summary>Shows a bundle of items and currencies, which eligible players can buy once.</summary>
public class ShopBundleContainerIAP : ShopProductTile
{
    public BundleType bundleID;
    public RectTransform rewardGrid = null!;
    public Label iapPriceBeforeDeal = null!;
    public Label iapTitle = null!;

    public string iapId => bundleID switch
    {
        BundleType.WarriorsLegacy => ZavikIAPManager.WarriorsLegacyBundleId,
        BundleType.HuntersLegacy => ZavikIAPManager.HuntersLegacyBundleId,
        BundleType.WarriorsAscendance => ZavikIAPManager.WarriorsAscendanceBundleId,
        BundleType.HuntersAscendance => ZavikIAPManager.HuntersAscendanceBundleId,
        BundleType.KnightsDivine => ZavikIAPManager.KnightsDivineBundleId,
        BundleType.HuntersDivine => ZavikIAPManager.HuntersDivineBundleId,
        BundleType.WarriorsDivine => ZavikIAPManager.WarriorsDivineBundleId,
        _ => throw new ArgumentOutOfRangeException(nameof(bundleID), bundleID, null),
    };

    public int ItemLevel => GameProgressConfig.ShopSettings.Bundles.GetBundleDefinition(iapId)!.starterPackItemLevel;

    /// <summary>Returns twice the product's price, formatted like the store's price text if possible.</summary>
    private static string Doubled(StoreProduct product)
    {
        string price = product.LocalizedPrice.ToString(CultureInfo.InvariantCulture),
            doubled = (product.LocalizedPrice * 2).ToString(CultureInfo.InvariantCulture);
        return product.LocalizedPriceText?.Contains(price) == true ? product.LocalizedPriceText.Replace(price, doubled) : doubled;
    }

    public override void SetUpShopItemAsIAP()
    {
        var save = ST.SaveManager;
        bool isOffered = !IsBought(iapId) && (save.playerAccountData.shopData.IsEligibleForShopBundle(iapId) || save.playerAccountData.IsTestAccount());
        if (Show(iapId, isOffered) is not { } product)
            return;
        iapTitle.Text = product.LocalizedTitle;
        iapPriceBeforeDeal.Text = $"<s>{Doubled(product)}</s>";
        if (rewardGrid.Children.Count == 0)
        {
            var bundle = GameProgressConfig.ShopSettings.Bundles.GetBundleDefinition(iapId)!;
            foreach (int id in bundle.itemsIds)
                ItemContainer.AddTo(rewardGrid, ContentDatabase.CreateItemData(
                    id, bundle.starterPackItemRank, bundle.starterPackItemLevel, bundle.starterPackItemRefinement, 0, bundle.starterPackItemRollProc));
            foreach (var (currency, amount) in bundle.currencies)
            {
                var slot = ItemContainer.AddTo(rewardGrid);
                slot.SetData(currency, amount);
                slot.SetQuantityScale(1.5f);
            }
        }
        Sell(iapId, keepsCaption: false);
    }
}
