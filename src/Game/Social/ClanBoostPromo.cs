namespace Game;

/// <summary>Tells of the guild's boost and leads to the shop.</summary>
public partial class ClanBoostPromo : Component
{
    public GenericPopUpBehaviour genericPopUp = null!;
    public Button moreDetailsButton = null!;

    protected override void Created() => moreDetailsButton.Click.Add(MoreDetailsButtonOnClick);

    public void MoreDetailsButtonOnClick()
    {
        genericPopUp.Close();
        ST.UIManager.RedirectToOffers();
        ST.UIManager.ShopTab.OrNull()?.ShowProduct(ZavikIAPManager.ClanBoostTokenID);
    }
}
