using System.Collections;
using System.Numerics;

namespace Game;

/// <summary>A vendor's window. Shows the offers, and the player's currencies for them.</summary>
public class ShopVendorController : Window
{
    public CanvasGroup groupRect = null!;
    public Button bgButton = null!;
    public RectTransform window = null!;
    public Label title = null!;
    public Label playerCurrency = null!;
    public RectTransform itemGrid = null!;
    public ShopVendorItemContainer shopVendorItemContainerPrefab = null!;
    public SceneObject shopVendorItemContainerEmptyPrefab = null!;
    public VendorSliderController sliderController = null!;

    /// <summary>Backgrounds for the offers. Only vendors with a fixed number of slots show them.</summary>
    public List<SceneObject> emptySlotBgs = [];
    public RectTransform emptySlots = null!;
    public Button? brokenRelicInfoButton;
    public Button? brokenRelicGetMoreButton;

    [NotAuthored] public readonly List<VendorShopItem> items = [];
    private readonly List<CurrencyType> bindCurrencies = [];
    private readonly List<SceneObject> gaps = [];
    private bool closeOnPurchase;
    private float? fixedHeight;

    public Label Title => title;

    protected override CanvasGroup Content => groupRect;

    protected override Button OutsideButton => bgButton;

    protected override string CloseSound => "ButtonNegative";

    /// <summary>An offer of a currency, an item or a consumable.</summary>
    public class VendorShopItem
    {
        public ShopVendorItemContainer itemContainer = null!;
        public CurrencyType currency;
        public int amount;
        public CurrencyType cost;
        public int costAmount;
        public LimitedUseageContent? limit;

        /// <summary>Required guild level, or -1 if there is none.</summary>
        public int unlockLevel = -1;
        public int currentLevelForUnlock;
        public QVInventory.QVItemData? tempItemData;
        public QVInventory.QVConsumableItemData? tempConsumableItemData;

        public bool isLocked => unlockLevel >= 0 && currentLevelForUnlock < unlockLevel;

        /// <summary>Number of remaining purchases, or -1 if there is no limit.</summary>
        public int Remaining => limit is { } counter ? ST.SaveManager.playerProgressData.GetRemainingLimit(counter) : -1;

        public bool CanPay => ST.CurrencyManager.CanAffordCurrency(cost, costAmount);

        public string Price => CraftingTools.Line(cost, costAmount);
    }

    protected override void Created()
    {
        groupRect.Alpha = 0;
        ST.CurrencyManager.OnCurrencyChange += CurrencyChanged;
        // At midnight, sold-out offers become available again, even while the window is open.
        this.WhenDayBegins(UpdateItemAffordStates);
        Run(Show());
    }

    protected override IEnumerator Appear()
    {
        float x = window.AnchoredPosition.X;
        window.AnchoredPosition -= new Vector2(135, 0);
        groupRect.TweenAlpha(1, 0.2).From(0);
        ST.AudioManager.PlaySound("ButtonPositive");
        yield return Wait.Seconds(0.1);
        ST.AudioManager.PlaySound("ItemPopUp");
        Tweens.To(window, () => window.AnchoredPosition.X, at => window.AnchoredPosition = new(at, window.AnchoredPosition.Y), x, 0.4).Ease(Ease.OutBack);
        yield return Wait.Seconds(0.25);
    }

    protected override float Disappear()
    {
        groupRect.TweenAlpha(0, 0.25);
        return 0.25f;
    }

    /// <summary>
    /// Fits the window to its offers, unless <see cref="SetPosAndHeight"/> has set a height. Wide game windows show more offers per row and may need
    /// less.
    /// </summary>
    protected override void Frame()
    {
        const float borderHeight = 216, minMargin = 330;
        // Wide game windows show four columns. There, only keep gaps at the end of a row: others would look like missing offers.
        foreach (var gap in gaps)
            gap.Active = !Canvas.IsWide || gap.Transform.SiblingIndex % 4 == 3;
        float neededHeight = borderHeight + MathF.Max(itemGrid.Height, emptySlots.Height);
        float height = MathF.Min(
            fixedHeight is { } given && !(Canvas.IsWide && neededHeight < given) ? given : neededHeight,
            ((RectTransform)groupRect.Transform).Height - minMargin);
        if (MathF.Abs(window.Height - height) > 0.5f)
            window.Height = height;
    }

    private void CurrencyChanged(CurrencyType currency, long before, long now)
    {
        UpdateItemAffordStates();
        if (bindCurrencies.Contains(currency))
            UpdatePlayerCurrency();
    }

    public void SetPlayerCurrency(params CurrencyType[] currency)
    {
        bindCurrencies.AddRange(currency);
        UpdatePlayerCurrency();
    }

    private void UpdatePlayerCurrency() =>
        playerCurrency.Text = string.Join(
            "    ", bindCurrencies.Select(static currency => CraftingTools.Line(currency, ST.CurrencyManager.GetAmount(currency))));

    public void AddItem(
        CurrencyType currency, int amount, CurrencyType cost, int costAmount, LimitedUseageContent? limit = null,
        int unlockLevel = -1, int currentLevelForUnlock = -1)
    {
        var row = Add(new()
        {
            currency = currency,
            amount = amount,
            cost = cost,
            costAmount = costAmount,
            limit = limit,
            unlockLevel = unlockLevel,
            currentLevelForUnlock = currentLevelForUnlock,
        });
        row.ShowCurrency(currency, amount);
        UpdateItemAffordStates();
    }

    public void AddItem(QVInventory.QVItemData tempItemData, CurrencyType cost, int costAmount, bool randomRankPower)
    {
        // The power is random and only decided when the item is bought, so the offer must not show one.
        if (randomRankPower)
            tempItemData.rankRoll = -1;
        var row = Add(new() { tempItemData = tempItemData, cost = cost, costAmount = costAmount });
        row.itemContainer.SetData(tempItemData);
        row.itemContainer.opensOnOverlay = true;
        row.itemContainer.HideRankPowerBar();
        UpdateItemAffordStates();
    }

    public void AddItem(QVInventory.QVConsumableItemData consumableItemData, CurrencyType cost, int costAmount)
    {
        var row = Add(new() { tempConsumableItemData = consumableItemData, cost = cost, costAmount = costAmount });
        row.itemContainer.SetData(consumableItemData);
        UpdateItemAffordStates();
    }

    /// <summary>Fills the current row with gaps, so that the next offer starts a new one.</summary>
    public void AddEmptyItem()
    {
        while (itemGrid.Children.Count % 2 != 0)
            gaps.Add(shopVendorItemContainerEmptyPrefab.Instantiate(itemGrid));
    }

    private ShopVendorItemContainer Add(VendorShopItem offer)
    {
        offer.itemContainer = shopVendorItemContainerPrefab.Instantiate(itemGrid);
        items.Add(offer);
        return offer.itemContainer;
    }

    private void UpdateItemAffordStates()
    {
        foreach (var offer in items)
            offer.itemContainer.Show(offer, () => Buy(offer));
    }

    private static string NameOf(VendorShopItem offer) => offer.tempItemData is { } item
        ? ContentDatabase.GetItemName(item.itemId)
        : ST.ContentManager.GetConsumableItemPresentation(offer.tempConsumableItemData!).name;

    private void Buy(VendorShopItem offer)
    {
        if (offer.tempItemData is null && offer.tempConsumableItemData is null)
            sliderController.Instantiate(Transform).SetUpSlider(offer, offer.Remaining);
        else
            CraftingTools.Confirm(
                ST.Text("are_you_sure_purchase", $"<color=green>{NameOf(offer)}</color>", offer.Price), 350,
                offer.cost, offer.costAmount, () => Complete(offer));
    }

    private void Complete(VendorShopItem offer)
    {
        if (offer.limit is { } counter)
            ST.SaveManager.playerProgressData.UseLimit(counter);
        ST.GameplayManager.hapticController.OrNull()?.Haptic();
        ST.AudioManager.PlaySound("ItemBought");
        if (offer.tempItemData is { } data)
        {
            var item = ContentDatabase.CreateItemData(data.itemId, data.itemGrade, data.upgradeLevel, data.itemRefinementQuality, 600)!;
            ST.UIManager.RewardsClaimed(new RewardCollection().Grant(item));
            if (closeOnPurchase && this.Alive())
                Close();
            return;
        }
        var kind = offer.tempConsumableItemData!;
        QVInventory.QVConsumableItemData consumable = new(kind.consumableType, kind.itemId)
        {
            itemCacheContent = kind.itemCacheContent is { } cache ? ItemCacheFactory.DuplicateItemCacheContent(cache) : null,
        };
        ST.UIManager.RewardsClaimed(new RewardCollection().Grant(consumable));
        if (this.Alive())
            Close();
    }

    public void SetCloseOnPurchase(bool close) => closeOnPurchase = close;

    public void ShowSlotsHideRest(int count)
    {
        foreach (var (i, slot) in emptySlotBgs.Index())
            slot.Active = i < count;
    }

    public void SetPosAndHeight(int anchorPosY, int height)
    {
        window.AnchoredPosition = new(window.AnchoredPosition.X, anchorPosY);
        fixedHeight = window.Height = height;
    }

    public void SetForBrokenRelicVendor()
    {
        // In a wide game window, the six slots form two full rows.
        window.Get<WideLayout>()!.Resize(new(1540, 1160));
        if (brokenRelicInfoButton is { } info)
        {
            info.Object.Active = true;
            info.Click.Add(static () => ST.UIManager.Explain("relics", "relic_info", 800));
        }
        if (brokenRelicGetMoreButton is { } more)
        {
            more.Object.Active = true;
            more.Click.Add(() =>
            {
                ST.UIManager.TriggerCloseBottomPopUps();
                ST.UIManager.RedirectToOthers();
                Close();
            });
        }
    }
}
