namespace Game;

/// <summary>Shows an offer in the event's shop. It costs one of the event's currencies.</summary>
public class SeasonalEventShopItemContainer : SeasonalEventTile
{
    public Image slicedBg = null!;
    public Image glowBg = null!;

    /// <summary>Shown if the offer is only available during events.</summary>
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
        bindedSeasonalEventShopItem = item;
        bindedEventType = eventType;
        bindedItemIndex = shopItemKey;
        int remaining = Events.GetRemainingShopPurchaseLimit(eventType, shopItemKey);
        limitText.Text = ST.Text("purchase_limit_x", remaining, item.limit);
        itemContainer.SetData(item.reward, setOpenOverlay: true, hideQuantityText: false);
        var (rank, name, isOfEvent) = Describe(item.reward);
        title.Text = name;
        limitedTimeContainer.Active = isOfEvent ?? item.markLimitedIndicator;
        var presentation = ST.ContentManager.GetItemGradePresentationData(rank);
        glowBg.Color = presentation.color.Brightness(1.5f);
        slicedBg.Sprite = presentation.slotBgSliced;

        button.ClearOnClick();
        button.RemoveCurrencySpender();
        bool isAvailable = remaining >= 1;
        costBg.Active = isAvailable;
        button.SetButtonVisibility(isAvailable);
        costText.Object.Active = isAvailable;
        completedMark.Active = !isAvailable;
        if (!isAvailable)
            return;
        string cost = $"<sprite name=\"{ST.CurrencyManager.GetCurrencyTag(item.costCurrencyType)}\"> {item.costAmount}";
        bool isAffordable = ST.CurrencyManager.CanAffordCurrency(item.costCurrencyType, item.costAmount);
        costText.Text = cost;
        costText.Color = isAffordable ? Color.White : Theme.Current.Color("red");
        button.SetButtonOnClick(_ =>
        {
            if (GenericButton.MissingCostsText([new(item.costCurrencyType, item.costAmount)]) is { } lack)
                ST.UIManager.BubbleNotification(button.Transform, lack, 2);
            else
                Confirm(item, cost);
        });
    }

    /// <summary>
    /// Returns the reward's rank and name, and whether it's only available during events. The last value is null for anything but mounts and costumes.
    /// </summary>
    private static (ItemRank Rank, string Name, bool? IsOfEvent) Describe(SeasonalEventReward reward)
    {
        switch (reward.itemType)
        {
            case SeasonalEventRewardItemType.Item:
                return ((ItemRank)reward.itemData.itemRank, ContentDatabase.GetItemName(reward.itemData.itemId), null);
            case SeasonalEventRewardItemType.ConsumableItem:
                var (type, id) = (reward.consumableItemData.consumableType, reward.consumableItemData.itemId);
                var presentation = ST.ContentManager.GetConsumableItemPresentation(new(type, id));
                return (presentation.itemRank, presentation.name, type switch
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
