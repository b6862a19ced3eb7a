namespace Game;

/// <summary>Shows an offer in a vendor's window.</summary>
public class ShopVendorItemContainer : Component
{
    public Label itemName = null!;
    public ItemContainer itemContainer = null!;
    public GenericButton buyButton = null!;

    public void ShowCurrency(CurrencyType currency, int amount)
    {
        itemContainer.SetData(currency, amount);
        itemContainer.HideType();
        itemContainer.RemoveOnClick();
        itemContainer.button.Click.Add(() =>
            ST.UIManager.BubbleNotification(Transform, ST.CurrencyManager.GetExplanation(currency), offset: new(0, 25, 0)));
    }

    /// <summary>Shows the offer's name and price, or why it isn't available.</summary>
    public void Show(ShopVendorController.VendorShopItem offer, Action buy)
    {
        itemName.Text = offer switch
        {
            { tempItemData: { } item } => ContentDatabase.GetItemName(item.itemId),
            { tempConsumableItemData: { } consumable } => ST.ContentManager.GetConsumableItemPresentation(consumable).name,
            _ => ST.CurrencyManager.GetCurrencyName(offer.currency, 1) + " x" + ST.FormatNumber(offer.amount)
                + (offer.limit is null ? "" : $"\n{ST.Text("daily_remaining")} {offer.Remaining}"),
        };
        bool isSoldOut = offer.Remaining == 0, canBuy = !offer.isLocked && !isSoldOut && offer.CanPay;
        string caption = offer.isLocked ? $"<size=30>{ST.Text("clan_level")} {offer.unlockLevel}</size>" : isSoldOut ? ST.Text("sold_out") : offer.Price;
        buyButton.SetButtonTitle(canBuy ? caption : $"<color=red>{caption}</color>");
        buyButton.SetButtonInteractivity(canBuy);
        buyButton.ClearOnClick();
        if (canBuy)
            buyButton.PlainAdd(buy);
        buyButton.button.Refused.Clear();
        if (!offer.isLocked && !isSoldOut)
            buyButton.button.ExplainLock(() => GenericButton.MissingCostsText([new(offer.cost, offer.costAmount)]));
    }
}
