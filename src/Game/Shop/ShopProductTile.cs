namespace Game;

/// <summary>Base class for tiles that sell a product of the store.</summary>
public abstract class ShopProductTile : ShopTile
{
    public abstract void SetUpShopItemAsIAP();

    public void TryUpdateIAPStatus() => SetUpShopItemAsIAP();

    protected override void Created() => SetUpShopItemAsIAP();

    protected static bool IsBought(string id) => ZavikIAPManager.IsPurchased(id) || ZavikIAPManager.IsProductPurchased(id);

    /// <summary>Shows the tile if the store offers the product, and hides it otherwise. Returns the product, or null if the tile is hidden.</summary>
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
