namespace Game;

/// <summary>The window with the details of a consumable. The player can use it there.</summary>
public class ConsumableItemPopUp : PanelWindow
{
    private const int RefreshCall = 337756442;
    private const float PlainHeight = 540, MountHeight = 1205;
    private const int MaxMountLevel = 200;
    private const int PassDays = 30;

    private static readonly Color LineColor = new(1, 0.775f, 0.6f);

    public RectTransform window = null!;

    // These images have the color of the item's rank.
    public Image titleBg = null!;
    public Image rankBg = null!;
    public Image glowBg = null!;

    public ItemContainer viewingItemContainer = null!;
    public Label titleName = null!;
    public Label itemRank = null!;
    public Label descriptionText = null!;
    public Label useButtonText = null!;

    // These parts are only shown for mounts.
    public RectTransform statLinesContainer = null!;

    /// <summary>Not used by the code.</summary>
    public RectTransform statContainerRect = null!;
    public RectTransform statRect = null!;
    public StatLineController statLinePrefab = null!;
    public SceneObject statLineSeperatorPrefab = null!;

    public GenericButton useButton = null!;
    public Button? sellButton;

    [NotAuthored] public QVInventory.QVConsumableItemData? consumableItemData;

    /// <summary>Whether the consumable can't be used, because the player no longer has it.</summary>
    [NotAuthored] public bool readOnly;

    private float titleHeight;

    private static UIManager UI => ST.UIManager;

    protected override Pace Motion => Pace.Quick;

    protected override string? CloseSound => null;

    protected override string? TouchSound => "ItemPopUpClose";

    protected override void Created()
    {
        base.Created();
        titleHeight = titleName.Rect.AnchoredPosition.Y;
    }

    protected override void Activated() => ST.GameServerManager.OrNull()?.OnGuildBoostSuccess.While(this, OnGuildBoostSuccess);

    public void SetData(QVInventory.QVConsumableItemData data)
    {
        consumableItemData = data;
        AddStatDetails();
        UpdateContent();
    }

    protected override void Opening() => useButton.SetButtonOnClick(_ => UseConsumable());

    protected override void Grow()
    {
        ST.AudioManager.PlaySound("ItemPopUp");
        groupRect.Squash(0.05f, 0.074);
    }

    /// <summary>Refreshes the window, even while the game is paused. Calls within the same frame are combined.</summary>
    public void UpdateContent()
    {
        this.StopCall(RefreshCall);
        if (consumableItemData is null)
        {
            Log.Error("Item data is null for this popup");
            return;
        }
        this.CallAfter(Fill, 0, RefreshCall);
    }

    private void Fill()
    {
        if (isDone || consumableItemData is not { } data)
            return;
        var content = ST.ContentManager;
        var look = content.GetConsumableItemPresentation(data);
        var color = content.GetItemGradePresentationData(look.itemRank).color;
        viewingItemContainer.SetData(data);
        viewingItemContainer.RemoveOnClick();
        titleName.Text = look.name;
        descriptionText.Text = look.description;
        titleBg.Color = color.Brightness(0.9f);
        glowBg.Color = color;
        rankBg.Color = color.Brightness(1.1f);
        switch (data.consumableType)
        {
            case ConsumableItemType.Mount:
                useButtonText.Text = ST.Text("claim");
                break;
            case ConsumableItemType.Costume:
                titleName.Text += $" - {ST.Text("costume_voucher")}";
                useButtonText.Text = ST.Text("unlock");
                break;
            case ConsumableItemType.ItemCache:
                useButtonText.Text = ST.Text("open");
                break;
            default:
                useButtonText.Text = ST.Text("use");
                break;
        }
        bool isMount = data.consumableType == ConsumableItemType.Mount;
        rankBg.Object.Active = statRect.Object.Active = isMount;
        itemRank.Text = isMount ? content.GetItemRankName(look.itemRank) : "";
        window.Height = isMount ? MountHeight : PlainHeight;
        titleName.Rect.AnchoredPosition = titleName.Rect.AnchoredPosition with { Y = titleHeight - (isMount ? 0 : 10) };
    }

    public void AddStatDetails()
    {
        if (consumableItemData is not { consumableType: ConsumableItemType.Mount } data)
            return;
        var content = ST.ContentManager;
        var mount = content.GetMountData((MountType)data.itemId.Value);
        AddLine(ST.Text("level_x", 1), best: null);
        AddLine($"{ST.Text("Stat_MovementSpeed")}: <color=green>+{mount.speed}%</color> ({ST.Text("while_riding")})", best: null);
        statLineSeperatorPrefab.Instantiate(statLinesContainer).Active = true;
        foreach (var (rank, bonus) in mount.ItemRankBonus)
        {
            string sign = $"<sprite index={content.GetItemGradePresentationData(rank).iconIndex}>";
            if (bonus.isStatBonus)
                AddLine($"{sign} {ContentDatabase.GetFormattedStatBonusText(bonus.stat, bonus.bonus, includeIcon: false)}",
                    $"({ST.Text("max")}: {GameProgressConfig.MountSettings.GetMountStatBonus(bonus.bonus, MaxMountLevel):0.##})");
            if (!string.IsNullOrEmpty(bonus.specialBonusDescriptionKey))
                AddLine($"{sign} {ST.GetLocalizedString(LocalizationTable.SpecialItemDescriptions, bonus.specialBonusDescriptionKey)}", best: null);
        }
    }

    private void AddLine(string text, string? best)
    {
        var line = statLinePrefab.Instantiate(statLinesContainer);
        line.Object.Active = true;
        line.mainLine.Text = text;
        line.mainLine.Color = LineColor;
        if (line.rollLine is not { } roll)
            return;
        roll.Object.Active = best is not null;
        roll.Text = best ?? "";
    }

    public void UseConsumable()
    {
        if (isDone || readOnly || consumableItemData is not { } data)
            return;
        int id = data.itemId;
        var store = ST.IAPManager;
        switch (data.consumableType)
        {
            case ConsumableItemType.Customization:
                UseCustomization();
                break;
            case ConsumableItemType.HeroPass:
                if (store.ConsumablePurchaseHeroPass(HeroPassType.HeroPass, PassDays))
                    ConsumeIt();
                break;
            case ConsumableItemType.HeroPassPlus:
                if (store.ConsumablePurchaseHeroPass(HeroPassType.HeroPassPlus, PassDays))
                    ConsumeIt();
                break;
            case ConsumableItemType.NoAds:
                if (store.ConsumableNoAdsPurchased())
                    ConsumeIt();
                break;
            case ConsumableItemType.Mount:
                if (store.ConsumablePurchaseMount((MountType)id))
                    ConsumeIt();
                break;
            case ConsumableItemType.Costume:
                if (store.ConsumablePurchaseCostume((Protocol.Costumes)id))
                    ConsumeIt();
                break;
            case ConsumableItemType.TradeSkillPass when !ProfessionController.AnySkillLearnt():
                UI.Explain("error", "trade_skill_pass_error", 350);
                break;
            case ConsumableItemType.TradeSkillPass:
                store.ConsumablePurchaseTradeSkillPass();
                ConsumeIt();
                UI.OpenProfessionsPanel();
                break;
            case ConsumableItemType.ProvingGroundsPass:
                if (store.ConsumablePurchaseProvingGroundsPass())
                    ConsumeIt();
                break;
            case ConsumableItemType.ClanBoost when id is 1 or 2:
                ST.GameplayManager.guildController.AskForBoost(data, isWaiting => group.Interactable = !isWaiting && !isDone);
                break;
            case ConsumableItemType.ItemCache when data.itemCacheContent is { } cache:
                group.Interactable = false;
                UI.OpenItemCache(cache, ConsumeIt, () => group.Interactable = true);
                break;
        }
    }

    private void UseCustomization()
    {
        var hub = ST.GameplayManager;
        if (hub.gameMode != GameMode.OpenWorld || hub.gameState != GameState.InGame)
        {
            UI.Explain("error", "customization_error", 350);
            return;
        }
        group.Interactable = false;
        UI.ShowGenericPopUpForced(
            ST.Text("confirmation"), ST.Text("customization_ticket_confirmation_desc"),
            [
                new(ST.Text("cancel"), ButtonGenericTypes.Negative),
                new(ST.Text("use"), ButtonGenericTypes.Positive, Use) { NeedsClick = true },
            ],
            450).OnClose += () => group.Interactable = !isDone;

        void Use()
        {
            hub.StartCustomization(consumableItemData);
            if (this.Alive())
                Close();
        }
    }

    public void ConsumeIt()
    {
        ST.GameplayManager.player.inventory.ConsumableUsed(consumableItemData!);
        if (this.Alive())
            Close();
    }

    public void OnGuildBoostSuccess(GuildBoostSuccessData data)
    {
        if (consumableItemData?.consumableType == ConsumableItemType.ClanBoost)
            Close();
    }

    protected override void Closing()
    {
        Tweens.Stop(viewingItemContainer.Transform);
        Tweens.Stop(glowBg);
    }

    public void SetReadOnly()
    {
        readOnly = true;
        useButton.SetButtonInteractivity(false);
        useButton.SetButtonVisibility(false);
        sellButton?.Object.Active = false;
        viewingItemContainer.ReadOnly();
    }

    protected override void Frame()
    {
        if (!isDone && !readOnly && consumableItemData is { } data
            && ST.GameplayManager.player.inventory.GetConsumableInventory()?.Contains(data) != true)
            SetReadOnly();
    }
}
