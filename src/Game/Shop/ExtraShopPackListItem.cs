namespace Game;

/// <summary>Shows a pack of an extra shop: its rewards, remaining purchases and price.</summary>
public class ExtraShopPackListItem : Component
{
    private const int SlotsPerRow = 4;
    private const float RowHeight = 222, ExtraRowHeight = 122, TallButtonHeight = 200;

    /// <summary>Width and height of a reward slot, and the smaller size that is used if the rewards need several rows.</summary>
    private const float SlotSize = 138, SmallSlotSize = 116;

    public Label titleText = null!;
    public Label purchaseLimitText = null!;
    public SceneObject dealContainer = null!;
    public Label dealText = null!;
    public Image headerColorImage = null!;
    public Color HeaderFreeColor, HeaderGemColor, HeaderPaidColor;
    public SceneObject redDotImage = null!;
    public RectTransform rewardContainer = null!;
    public GenericButton button = null!;

    [NotAuthored] public ExtraShopPackItem? bindItem;
    private readonly List<ItemContainer> rewardItemContainers = [];
    private ExtraShopType shopType;

    public void SetUp(ExtraShopPackItem bindPackItem, ExtraShopType setShopType)
    {
        if (bindItem is not null)
        {
            Log.Error("BindPackItem is already set. Please call UpdateSelf() instead.");
            return;
        }
        bindItem = bindPackItem;
        shopType = setShopType;
        UpdateSelf();
    }

    public void UpdateSelf()
    {
        if (bindItem is not { } pack)
        {
            Log.Error("BindPackItem is not set. Please call SetUp() before updating.");
            return;
        }
        string period = !pack.isResetting ? "one_time_offer" : pack.limitResetType switch
        {
            ResetType.IntervalInDailyMidnight => "daily",
            ResetType.IntervalInWeeklyMidnight => "weekly",
            ResetType.IntervalInMonthlyMidnight => "monthly",
            var other => throw new ArgumentOutOfRangeException(nameof(bindItem), other, null),
        };
        titleText.Text = ST.Text(pack.purchaseType == ExtraShopPackPurchaseType.Ads ? "free" : "discount_pack")
            + (pack.isLimited ? $" ({ST.Text(period)})" : "");
        ShowRewards(pack);
        string deal = pack.dealPermanent ? ST.Text("permanent")
            : pack.dealGoodValue ? ST.Text("good_value").Replace('\n', ' ')
            : pack.dealPercent > 0 ? $"-{pack.dealPercent}%"
            : "";
        dealContainer.Active = deal.Length > 0;
        dealText.Text = deal;

        button.ResetToDefault();
        int remaining = pack is { isLimited: true, limit: >= 1 } ? ExtraShopController.GetRemaining(pack) : -1;
        purchaseLimitText.Text = remaining < 0 || remaining == 0 && !pack.isResetting ? ""
            : remaining == 0 ? ST.Text(period)
            : ST.Text("purchase_limit_x", remaining, pack.limit);
        headerColorImage.Color = pack.purchaseType switch
        {
            ExtraShopPackPurchaseType.Ads => HeaderFreeColor,
            ExtraShopPackPurchaseType.Gems => HeaderGemColor,
            _ => HeaderPaidColor,
        };
        redDotImage.Active = pack.purchaseType == ExtraShopPackPurchaseType.Ads && remaining != 0;
        bool isLevelTooLow = ST.GameplayManager.playerLevelController.playerLevel < pack.requiredLevel;
        if (remaining == 0 || isLevelTooLow)
        {
            button.SetButtonInteractivity(false);
            button.SetButtonTitle(
                isLevelTooLow ? ST.Text("unlock_at_level_x", pack.requiredLevel)
                : pack.isResetting ? ST.Text(
                    "refresh_in",
                    ST.FormatSeconds(ST.SaveManager.playerProgressData.GetTimeRemainingAsSeconds(pack.limitType), includeWeek: false, includeSeconds: false))
                : ST.Text("sold_out"));
            // Packs that will never be available again move to the end of the list.
            if (!pack.isResetting && remaining == 0)
                Transform.SetAsLastSibling();
            return;
        }
        Sell(pack);
    }

    private void Sell(ExtraShopPackItem pack)
    {
        if (pack.purchaseType == ExtraShopPackPurchaseType.IAP)
        {
            var packs = ST.GameplayManager.extraShopController.GetExtraShopData(shopType)!.extraShopPackItems;
            button.SetButtonIAP(pack.iapProductId, order: new(shopType, season: null, packs.IndexOf(pack)));
            return;
        }
        if (pack.purchaseType == ExtraShopPackPurchaseType.Gems)
        {
            button.SetCurrencySpender(CurrencyType.Gem, pack.gemCost, firstLine: null, sideBySide: true);
            button.isStillWorthIt = () => !pack.isLimited || ExtraShopController.GetRemaining(pack) > 0;
        }
        else
        {
            button.SetButtonTitle(ST.Text("free"));
            button.SetRewarded(pack.adPlacementId);
        }
        button.WhenPaid(() => Complete(pack));
    }

    private void Complete(ExtraShopPackItem pack)
    {
        ST.GameplayManager.extraShopController.PurchasedPackItem(pack, shopType);
        if (this.Alive())
            UpdateSelf();
    }

    private void ShowRewards(ExtraShopPackItem pack)
    {
        for (int i = rewardItemContainers.Count; i < pack.rewards.Count; i++)
            rewardItemContainers.Add(ItemContainer.AddTo(rewardContainer));
        for (int i = 0; i < rewardItemContainers.Count; i++)
        {
            var slot = rewardItemContainers[i];
            slot.Object.Active = i < pack.rewards.Count;
            if (!slot.Object.Active)
                continue;
            slot.opensOnOverlay = true;
            switch (pack.rewards[i])
            {
                case { currencyData: { } currency }: slot.SetData(currency.currencyType, currency.amount); break;
                case { consumableItemData: { } consumable }:
                    slot.SetData(new QVInventory.QVConsumableItemData(consumable.consumableType, consumable.itemId));
                    break;
                case { itemData: { } item } when ExtraShopController.CreateItem(item) is { } created: slot.SetData(created); break;
            }
            if (pack.rewards[i].itemData is null)
                slot.CompactModeQuantity(iconScale: 0.72f, iconY: 0, quantityFontSize: 26, TutorialTargetType.RectTransformSSOverlay);
        }
        int extraRows = Math.Max(0, (pack.rewards.Count - 1) / SlotsPerRow);
        ((RectTransform)Transform).Height = RowHeight + extraRows * ExtraRowHeight;
        if (extraRows == 0)
            return;
        ((RectTransform)button.Transform).Height = TallButtonHeight;
        var grid = rewardContainer.Object.Get<GridGroup>()!;
        (grid.CellSize, grid.Spacing) = (new(SmallSlotSize), new(SlotSize + grid.Spacing.X - SmallSlotSize, ExtraRowHeight - SmallSlotSize));
    }
}
