namespace Game;

/// <summary>Shows a pack of a seasonal event. The player gets it for watching a video, for gems, or for real money.</summary>
public class SeasonalEventDiscountPackContainer : SeasonalEventTile
{
    public GenericButton button = null!;
    public Label purchaseLimitText = null!;
    public Label dealText = null!;
    public Label titleText = null!;
    public Image headerColorImage = null!;
    public Image redDotImage = null!;
    public SceneObject dealContainer = null!;

    /// <summary>Not used by the code.</summary>
    public Transform rewardContainer = null!;

    /// <summary>Slots for the rewards. If the pack has more rewards than slots, the remaining ones are granted, but not shown.</summary>
    public ItemContainer[] rewardItemContainers = [];
    public Color HeaderFreeColor, HeaderPaidColor, HeaderGemColor;

    [NotAuthored] public SeasonalEventPackItem? bindedSeasonalEventPackItem;

    protected override void UpdateSelf()
    {
        if (bindedSeasonalEventPackItem is { } pack)
            SetUp(pack, bindedEventType, bindedItemIndex);
    }

    public void SetUp(SeasonalEventPackItem pack, SeasonalEventType eventType, int itemIndex)
    {
        bindedSeasonalEventPackItem = pack;
        bindedEventType = eventType;
        bindedItemIndex = itemIndex;
        titleText.Text = ST.Text(pack.purchaseType == SeasonalEventPackPurchaseType.Ads ? "free" : "discount_pack");
        for (int i = 0; i < rewardItemContainers.Length; i++)
        {
            rewardItemContainers[i].Object.Active = i < pack.rewards.Count;
            if (i < pack.rewards.Count)
                rewardItemContainers[i].SetData(pack.rewards.GetAt(i).Key, pack.rewards.GetAt(i).Value);
        }
        dealContainer.Active = pack.dealPercent > 0;
        dealText.Text = $"-{pack.dealPercent}%";
        redDotImage.Object.Active = false;
        button.ResetToDefault();
        switch (pack.purchaseType)
        {
            case SeasonalEventPackPurchaseType.Gems: SellForGems(pack); break;
            case SeasonalEventPackPurchaseType.Ads: GiveForVideo(pack); break;
            case SeasonalEventPackPurchaseType.IAP: SellForMoney(pack); break;
            default: throw new ArgumentOutOfRangeException(nameof(pack), pack.purchaseType, null);
        }
    }

    private void SellForGems(SeasonalEventPackItem pack)
    {
        headerColorImage.Color = HeaderGemColor;
        if (pack.limit < 0)
            purchaseLimitText.Text = ST.Text("no_limit");
        else if (!ShowRemaining(pack))
            return;
        var (type, id) = (bindedEventType, bindedItemIndex);
        button.SetCurrencySpender(CurrencyType.Gem, pack.gemCost, "", sideBySide: true);
        button.isStillWorthIt = () => Events.IsEventActive(type) && (pack.limit < 0 || Events.GetRemainingPackPurchaseLimit(type, id) > 0);
        button.WhenPaid(Complete);
    }

    private void GiveForVideo(SeasonalEventPackItem pack)
    {
        headerColorImage.Color = HeaderFreeColor;
        int remaining = SeasonalEventsController.RemainingToday(pack.limitType, pack.limit);
        purchaseLimitText.Text = ST.Text("daily_purchase_limit_x", remaining, pack.limit);
        if (remaining < 1)
        {
            var timeLeft = ST.GameplayManager.resetController.GetTimeRemaining(GameResetType.Daily);
            button.SetButtonTitle(ST.Text("refresh_in", ST.FormatSeconds((int)timeLeft.TotalSeconds, includeSeconds: false)));
            button.SetButtonInteractivity(false);
            return;
        }
        redDotImage.Object.Active = true;
        button.SetButtonTitle(ST.Text("free"));
        button.SetRewarded("seasonal_event_discount_pack");
        button.WhenPaid(Complete);
    }

    private void SellForMoney(SeasonalEventPackItem pack)
    {
        headerColorImage.Color = HeaderPaidColor;
        if (ShowRemaining(pack))
            button.SetButtonIAP(pack.iapProductId, order: new(shop: null, bindedEventType, bindedItemIndex));
    }

    /// <summary>Returns whether the pack can still be bought, and shows how many times. A pack that is sold out moves to the end of the list.</summary>
    private bool ShowRemaining(SeasonalEventPackItem pack)
    {
        int remaining = Events.GetRemainingPackPurchaseLimit(bindedEventType, bindedItemIndex);
        purchaseLimitText.Text = ST.Text("purchase_limit_x", remaining, pack.limit);
        if (remaining >= 1)
            return true;
        button.SetButtonTitle(ST.Text("sold_out"));
        button.SetButtonInteractivity(false);
        Transform.SetAsLastSibling();
        return false;
    }

    private void Complete() => Events.PurchasedEventPackItem(bindedEventType, bindedItemIndex);
}
