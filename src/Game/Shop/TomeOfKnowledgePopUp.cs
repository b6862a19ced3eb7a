namespace Game;

/// <summary>Exchanges gold for blank pages, and blank pages for tomes of knowledge.</summary>
public class TomeOfKnowledgePopUp : Component
{
    private const int PagesPerDay = 15, PagesPerTome = 100, GoldPerPage = 10_000_000;

    public ShopVendorItemContainer pagesToTomes = null!;
    public ShopVendorItemContainer goldToPages = null!;
    public VendorSliderController sliderController = null!;

    private readonly List<ShopVendorController.VendorShopItem> items = [];

    protected override void FirstFrame()
    {
        SetUpVendorItems();
        ST.CurrencyManager.OnCurrencyChange += CurrencyChanged;
        this.WhenDayBegins(UpdateItemAffordStates);
    }

    private void CurrencyChanged(CurrencyType currency, long before, long now) => UpdateItemAffordStates();

    public void SetUpVendorItems()
    {
        items.Add(new()
        {
            itemContainer = pagesToTomes,
            currency = CurrencyType.TomeOfKnowledge,
            amount = 1,
            cost = CurrencyType.BlankPage,
            costAmount = PagesPerTome,
        });
        items.Add(new()
        {
            itemContainer = goldToPages,
            currency = CurrencyType.BlankPage,
            amount = 1,
            cost = CurrencyType.Gold,
            costAmount = GoldPerPage,
            limit = LimitedUseageContent.DailyBlankPagesBuy,
        });
        foreach (var offer in items)
            offer.itemContainer.ShowCurrency(offer.currency, offer.amount);
        UpdateItemAffordStates();
    }

    public void UpdateItemAffordStates()
    {
        ST.SaveManager.playerProgressData.AddOrUpdateLimit(
            LimitedUseageContent.DailyBlankPagesBuy, PagesPerDay, ResetType.IntervalInDailyMidnight, 0, 1);
        foreach (var offer in items)
        {
            offer.itemContainer.Show(offer, () => sliderController.Instantiate(Transform).SetUpSlider(offer, offer.Remaining));
            offer.itemContainer.itemName.Text = ST.CurrencyManager.GetCurrencyName(offer.currency, 1)
                + (offer.Remaining < 0 ? "" : offer.Remaining == 0 ? $"\n{ST.Text("sold_out")}" : $"\n{ST.Text("daily_remaining")} {offer.Remaining}");
        }
    }
}
