namespace Game;

/// <summary>What an event sells. It is up to date whenever the event's window is.</summary>
public abstract partial class SeasonalEventTile : Component
{
    [NotAuthored] public SeasonalEventType bindedEventType;
    [NotAuthored] public int bindedItemIndex;

    protected static SeasonalEventsController Events => ST.GameplayManager.seasonalEventsController;

    protected override void Activated()
    {
        Events.OnAnyPanelUpdatePing += UpdateSelf;
        UpdateSelf();
    }

    protected override void Deactivated() => Events.OrNull()?.OnAnyPanelUpdatePing -= UpdateSelf;

    protected abstract void UpdateSelf();
}

/// <summary>An offer of an event's shop, paid with the event's own coin.</summary>
public partial class SeasonalEventShopItemContainer : SeasonalEventTile
{
    public Image slicedBg = null!;
    public Image glowBg = null!;

    /// <summary>Tells that the thing comes with the event only.</summary>
    public SceneObject limitedTimeContainer = null!;
    public SceneObject completedMark = null!;
    public ItemContainer itemContainer = null!;
    public Label limitText = null!;
    public Label title = null!;
    public Label costText = null!;
    public GenericButton button = null!;
    public SceneObject costBg = null!;

    [NotAuthored] public SeasonalEventShopItem? bindedSeasonalEventShopItem;

    protected override void UpdateSelf()
    {
        if (bindedSeasonalEventShopItem is { } item)
            SetUp(item, bindedEventType, bindedItemIndex);
    }

    public void SetUp(SeasonalEventShopItem item, SeasonalEventType eventType, int shopItemKey)
    {
        (bindedSeasonalEventShopItem, bindedEventType, bindedItemIndex) = (item, eventType, shopItemKey);
        int left = Events.GetRemainingShopPurchaseLimit(eventType, shopItemKey);
        limitText.Text = ST.Text("purchase_limit_x", left, item.limit);
        itemContainer.SetData(item.reward, true, false);
        itemContainer.HideBadges();
        var (rank, name, isOfEvent) = Describe(item.reward);
        title.Text = name;
        limitedTimeContainer.Active = isOfEvent ?? item.markLimitedIndicator;
        var look = ST.ContentManager.GetItemGradePresentationData(rank);
        glowBg.Color = look.color.Brightness(1.5f);
        slicedBg.Sprite = look.slotBgSliced;

        button.ClearOnClick();
        button.RemoveCurrencySpender();
        bool isLeft = left >= 1;
        costBg.Active = isLeft;
        button.SetButtonVisibility(isLeft);
        costText.Object.Active = isLeft;
        completedMark.Active = !isLeft;
        if (!isLeft)
            return;
        string cost = $"<sprite name=\"{ST.CurrencyManager.GetCurrencyTag(item.costCurrencyType)}\"> {item.costAmount}";
        bool isAffordable = ST.CurrencyManager.CanAffordCurrency(item.costCurrencyType, item.costAmount);
        costText.Text = cost;
        costText.Color = isAffordable ? Color.White : Theme.Current.Color("red");
        button.SetButtonOnClick(_ =>
        {
            if (GenericButton.WhatLacksFor([new(item.costCurrencyType, item.costAmount)]) is { } lack)
                ST.UIManager.BubbleNotification(button.Transform, lack, 2, targetType: TutorialTargetType.RectTransformSSOverlay);
            else
                Confirm(item, cost);
        });
    }

    /// <summary>Rank and name; mounts and costumes know themselves whether they belong to an event.</summary>
    private static (ItemRank Rank, string Name, bool? IsOfEvent) Describe(SeasonalEventReward reward)
    {
        switch (reward.itemType)
        {
            case SeasonalEventRewardItemType.Item:
                return ((ItemRank)reward.itemData.itemRank, ContentDatabase.GetItemName(reward.itemData.itemId), null);
            case SeasonalEventRewardItemType.ConsumableItem:
                var (type, id) = (reward.consumableItemData.consumableType, reward.consumableItemData.itemId);
                var look = ST.ContentManager.GetConsumableItemPresentation(new(type, id));
                return (look.itemRank, look.name, type switch
                {
                    ConsumableItemType.Mount => ST.ContentManager.GetMountData((MountType)id).acquisitionType == AcquisitionType.Event,
                    ConsumableItemType.Costume => ST.ContentManager.costumesDatabase.GetCostumeData((Costumes)id).source == ItemSource.Event,
                    _ => null,
                });
            default:
                var currency = reward.currencyData.currencyType;
                return (ST.CurrencyManager.GetCurrencyData(currency).grade, ST.CurrencyManager.GetCurrencyName(currency, 1), null);
        }
    }

    private void Confirm(SeasonalEventShopItem item, string cost)
    {
        var (type, id) = (bindedEventType, bindedItemIndex);
        ST.UIManager.ShowGenericPopUpForced(
            ST.Text("confirmation"), ST.Text("are_you_sure_purchase", $"<color=green>{title.Text}</color>", cost),
            [
                new(ST.Text("no"), ButtonGenericTypes.Negative),
                new(ST.Text("yes") + "  ", ButtonGenericTypes.Positive, () => Events.PurchasedEventShopItem(type, id),
                    currencyType: item.costCurrencyType, currencyAmount: item.costAmount, isCurrencySpender: true,
                    isStillWorthIt: () => Events.GetRemainingShopPurchaseLimit(type, id) > 0),
            ]);
    }
}

/// <summary>A pack of an event, for a video, for gems or for money.</summary>
public partial class SeasonalEventDiscountPackContainer : SeasonalEventTile
{
    public GenericButton button = null!;
    public Label purchaseLimitText = null!;
    public Label dealText = null!;
    public Label titleText = null!;
    public Image headerColorImage = null!;
    public Image redDotImage = null!;
    public SceneObject dealContainer = null!;
    public Transform rewardContainer = null!;

    /// <summary>What finds no slot is given, but not shown.</summary>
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
        (bindedSeasonalEventPackItem, bindedEventType, bindedItemIndex) = (pack, eventType, itemIndex);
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
        else if (!IsLeft(pack))
            return;
        var (type, id) = (bindedEventType, bindedItemIndex);
        button.SetCurrencySpender(CurrencyType.Gem, pack.gemCost, "", sideBySide: true);
        button.isStillWorthIt = () => Events.IsEventActive(type) && (pack.limit < 0 || Events.GetRemainingPackPurchaseLimit(type, id) > 0);
        button.SetButtonOnClick(Complete);
    }

    private void GiveForVideo(SeasonalEventPackItem pack)
    {
        headerColorImage.Color = HeaderFreeColor;
        int left = SeasonalEventsController.LeftToday(pack.limitType, pack.limit);
        purchaseLimitText.Text = ST.Text("daily_purchase_limit_x", left, pack.limit);
        if (left < 1)
        {
            var rest = ST.GameplayManager.resetController.GetTimeRemaining(GameResetType.Daily);
            button.SetButtonTitle(ST.Text("refresh_in", ST.FormatSeconds((int)rest.TotalSeconds, includeSeconds: false)));
            button.SetButtonInteractivity(false);
            return;
        }
        redDotImage.Object.Active = true;
        button.SetButtonTitle(ST.Text("free"));
        button.SetRewarded("seasonal_event_discount_pack");
        button.SetButtonOnClick(Complete);
    }

    private void SellForMoney(SeasonalEventPackItem pack)
    {
        headerColorImage.Color = HeaderPaidColor;
        if (IsLeft(pack))
            button.SetButtonIAP(pack.iapProductId, order: new(null, bindedEventType, bindedItemIndex));
    }

    /// <summary>What is sold out makes room.</summary>
    private bool IsLeft(SeasonalEventPackItem pack)
    {
        int left = Events.GetRemainingPackPurchaseLimit(bindedEventType, bindedItemIndex);
        purchaseLimitText.Text = ST.Text("purchase_limit_x", left, pack.limit);
        if (left >= 1)
            return true;
        button.SetButtonTitle(ST.Text("sold_out"));
        button.SetButtonInteractivity(false);
        Transform.SetAsLastSibling();
        return false;
    }

    private void Complete(bool isPaid)
    {
        if (isPaid)
            Events.PurchasedEventPackItem(bindedEventType, bindedItemIndex);
    }
}
