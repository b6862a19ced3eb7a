namespace Game;

/// <summary>Explains the guild boost. Its button leads to the boost in the shop.</summary>
public class ClanBoostPromo : Component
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
