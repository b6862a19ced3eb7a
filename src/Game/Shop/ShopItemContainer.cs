namespace Game;

/// <summary>Shows an offer that costs an in-game currency.</summary>
public class ShopItemContainer : ShopTile
{
    public Label title = null!;
    public SceneObject deal = null!;
    public Label dealText = null!;

    /// <summary>Shown while the offer is sold out, or for a moment after a free claim.</summary>
    public SceneObject overlay = null!;
    public Label overlayTitleText = null!;
    public Label overlayCenterText = null!;
    public Label timesCanBeBoughtText = null!;
    public ItemContainer itemContainer = null!;
    public Image bg = null!;
    public Sprite? iconSpriteOverride;

    /// <summary>Background for free offers.</summary>
    public Sprite? freeBg;

    [NotAuthored] public ShopTab.DailyGood? assignedGood;
    private Sprite? defaultBg;

    /// <summary>Sells a currency for gems. The buyer gets <paramref name="dealAmount"/> percent more, at the same price.</summary>
    public void SetUpShopItem(CurrencyType currencyType, int amount, bool showDeal, int dealAmount, float iconScale)
    {
        ShowDeal(showDeal, dealAmount);
        int granted = amount + (dealAmount >= 1 ? (int)ST.Percent(amount, dealAmount) : 0);
        ShowContent(currencyType, granted);
        if (iconSpriteOverride is { } icon)
            itemContainer.OverrideIcon(icon, iconScale);
        Sell(CurrencyType.Gem, GameProgressConfig.ShopSettings.CurrencyConverter.GenericConversion(CurrencyType.Gold, CurrencyType.Gem, amount),
            () => ST.UIManager.RewardsClaimed(new RewardCollection().Grant(currencyType, granted)));
    }

    public void SetUpShopItem(
        QVInventory.QVConsumableItemData consumableItemData, CurrencyType priceType, int priceAmount, bool showDeal, int dealAmount, float iconScale)
    {
        ShowDeal(showDeal, dealAmount);
        itemContainer.SetData(consumableItemData);
        ShowName(ST.ContentManager.GetConsumableItemPresentation(consumableItemData).name);
        if (iconSpriteOverride is { } icon)
            itemContainer.OverrideIcon(icon, iconScale);
        Sell(priceType, priceAmount, () => ST.UIManager.RewardsClaimed(
            new RewardCollection().Grant(new QVInventory.QVConsumableItemData(consumableItemData.consumableType, consumableItemData.itemId))));
    }

    /// <summary>Shows one of the daily offers.</summary>
    public void SetUpShopItem(ShopTab.DailyGood dailyGood)
    {
        assignedGood = dailyGood;
        button.ResetToDefault();
        button.SetButtonVisibility(true);
        // Only call the item good value if its level is at least half the hero's level.
        deal.Active = dailyGood.itemData is { } good && good.upgradeLevel * 2 >= ST.GameplayManager.playerLevelController.playerLevel;
        if (dailyGood.itemData is { } item)
        {
            dealText.Text = ST.Text("good_value");
            itemContainer.SetData(item);
            ShowName(ContentDatabase.GetItemTypeName(item.itemType));
        }
        else
            ShowContent(dailyGood.rewardCurrencyType, dailyGood.rewardAmount);

        bool isFree = dailyGood.freeClaimLeft >= 1, isSoldOut = !isFree && dailyGood.isClaimed;
        timesCanBeBoughtText.Object.Active = !isFree && !isSoldOut;
        timesCanBeBoughtText.Text = $"{dailyGood.canBeBoughtLeft}/{dailyGood.canBeBoughtMax}";
        defaultBg ??= bg.Sprite;
        bg.Sprite = isFree && freeBg is not null ? freeBg : defaultBg;
        button.SetButtonGenericType(isFree ? ButtonGenericTypes.Yellow : ButtonGenericTypes.Positive);
        if (isFree)
        {
            button.SetButtonTitle($"({dailyGood.freeClaimLeft}) {ST.Text("free")}");
            button.SetRewarded("ShopDailyGoodFree");
        }
        else if (isSoldOut)
        {
            button.SetButtonVisibility(false);
            (overlayTitleText.Text, overlayCenterText.Text) = ("", ST.Text("sold_out"));
            overlay.Active = true;
            return;
        }
        else
        {
            button.SetCurrencySpender(dailyGood.costCurrencyType, dailyGood.GetPrice(), firstLine: null);
            button.isStillWorthIt = () => !dailyGood.isClaimed;
        }
        button.WhenPaid(() =>
        {
            ST.UIManager.RewardsClaimed(dailyGood.Take());
            SetUpShopItem(dailyGood);
        });
        button.PlainAdd(ClickEffect);
    }

    protected override void Frame()
    {
        if (assignedGood is not { restockInitialized: true } good || good.freeClaimLeft <= 0)
            return;
        int seconds = (int)(good.lastClaimed.AddSeconds(1) - ZavikTimeManager.ServerTime).TotalSeconds;
        good.restockInitialized = overlay.Active = seconds >= 1;
        (overlayTitleText.Text, overlayCenterText.Text) = (ST.Text("refreshing"), ST.FormatSeconds(seconds, includeWeek: false, includeSeconds: true));
    }

    private void ShowDeal(bool isShown, int percent)
    {
        deal.Active = isShown;
        dealText.Text = $"+{percent}%";
    }

    private void ShowContent(CurrencyType currency, int amount)
    {
        itemContainer.SetData(currency, amount);
        itemContainer.HideType();
        ShowName(ST.CurrencyManager.GetCurrencyName(currency, 1));
    }

    private void ShowName(string name)
    {
        title.Text = name;
        itemContainer.HideBadges();
    }

    private void Sell(CurrencyType currency, long price, Action onPaid)
    {
        button.ResetToDefault();
        button.SetButtonVisibility(true);
        button.SetCurrencySpender(currency, price, firstLine: null);
        button.WhenPaid(onPaid);
        button.PlainAdd(ClickEffect);
    }
}
