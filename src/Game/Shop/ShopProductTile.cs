namespace Game;

/// <summary>A product of the store. Whatever is true of it is asked anew at every look.</summary>
public abstract partial class ShopProductTile : ShopTile
{
    public abstract void SetUpShopItemAsIAP();

    public void TryUpdateIAPStatus() => SetUpShopItemAsIAP();

    protected override void Created() => SetUpShopItemAsIAP();

    protected static bool IsBought(string id) => ZavikIAPManager.IsPurchased(id) || ZavikIAPManager.IsProductPurchased(id);

    /// <summary>Hidden when the store doesn't know it, and until it answers.</summary>
    protected StoreProduct? Show(string? id, bool isShown = true)
    {
        var product = isShown && id is not null && ZavikIAPManager.IsInitialized ? ZavikIAPManager.GetProduct(id) : null;
        Object.Active = product is not null;
        return product;
    }

    protected void Sell(string id, bool keepsCaption)
    {
        button.SetButtonIAP(id, keepsCaption);
        button.PlainAdd(ClickEffect);
    }
}
