using System.Numerics;

namespace Game;

/// <summary>
/// The refining view of the hero page. Tries to improve the refinement quality of an item with a catalyst. An optional luck shard increases the chance.
/// </summary>
public class RefiningController : Component
{
    private const float AttemptSeconds = 2.16f;

    public Color successGreenBgColor, successGreenBorderColor, successGreenTextColor, failRedBgColor, failRedBorderColor, failRedTextColor;
    public Image bgImage = null!;
    public Image arrowImage = null!;
    public Image selectedItemShadow = null!;
    public Image materialShadow = null!;
    public Image boostShadow = null!;

    // The banner with the result.
    public RectTransform resultRect = null!;
    public Image resultBgImage = null!;
    public Image resultBorderImage = null!;
    public Label resultText = null!;
    public UiSparks refineVFX = null!;

    /// <summary>Tinted with the color of the item's rank.</summary>
    public UiSparks refiningBehindVfx = null!;

    // Rotating these containers by 180° moves the sparks from the slots of the catalyst and the luck shard to the center.
    public RectTransform refiningMaterialVfxRotatingContainer = null!;
    public RectTransform refiningLuckShardVfxRotatingContainer = null!;
    public UiSparks refiningMaterialVfx = null!;
    public UiSparks refiningLuckShardVfx = null!;

    public GenericButton refineButton = null!;
    public Button cancelItemButton = null!;
    public Button cancelMaterialButton = null!;
    public Button cancelChanceBoostButton = null!;
    public Button backViewButton = null!;
    public Button resourcesViewButton = null!;
    public Button helpButton = null!;

    public ItemContainer selectedItemContainer = null!;
    public ItemContainer refiningMaterialContainer = null!;
    public ItemContainer chanceBoostContainer = null!;

    /// <summary>Preview of the refined item.</summary>
    public ItemContainer resultItemContainer = null!;

    public Label requirementsText = null!;
    public Label currenciesText = null!;
    public Label materialViewText = null!;

    private readonly List<ItemContainer> resourceItemsOnUi = [];
    private readonly Dictionary<ItemContainer, Vector2> slotPositions = [];
    private bool refiningInProgress;

    /// <summary>Whether the bag shows catalysts and luck shards instead of items.</summary>
    [NotAuthored] public bool viewingMaterials;

    /// <summary>The item that has just been refined. Null once stats and windows have been updated, which happens after the animation.</summary>
    private QVInventory.QVItemData? justRefined;
    private float checkRedBadgeTimer;

    private static HeroTab? Tab => ST.UIManager.HeroTab;

    private QVInventory.QVItemData? Item => selectedItemContainer.itemData;

    private static List<UpgradeCostDetails> BaseCost(QVInventory.QVItemData item) =>
        GameProgressConfig.GetRefineCostForItemRefinement(item.itemRefinementQuality.Value + 1, item.itemType);

    private static bool IsMaxed(QVInventory.QVItemData item) => item.itemRefinementQuality >= ItemRefinementQuality.Exceptional;

    private float Chance => GameProgressConfig.GetRefineChanceForItemRefinement(
        Item!.itemRefinementQuality, refiningMaterialContainer.currencyData, chanceBoostContainer.currencyData);

    /// <summary>Returns the price of an attempt, including the catalyst and the luck shard in the slots.</summary>
    private List<UpgradeCostDetails> FullCost()
    {
        var cost = new List<UpgradeCostDetails>(BaseCost(Item!));
        foreach (var slot in (ReadOnlySpan<ItemContainer>)[refiningMaterialContainer, chanceBoostContainer])
            if (slot.currencyData != CurrencyType.None)
                cost.Add(new(slot.currencyData, 1));
        return cost;
    }

    protected override void Created()
    {
        refineButton.SetButtonOnClick(OnRefineButtonClicked);
        cancelItemButton.Click.Add(OnCancelItemButtonClicked);
        cancelMaterialButton.Click.Add(() => Empty(refiningMaterialContainer, cancelMaterialButton));
        cancelChanceBoostButton.Click.Add(() => Empty(chanceBoostContainer, cancelChanceBoostButton));
        backViewButton.Click.Add(() =>
        {
            SetInventoryViewForMaterials(false);
            EmptySlots();
        });
        resourcesViewButton.Click.Add(MaterialSelectionMode);
        helpButton.Click.Add(static () => ST.UIManager.Explain("item_refining_help_title", "item_refining_help_desc", 850));
        resultRect.Object.Active = refineVFX.Object.Active = refiningMaterialVfx.Object.Active = refiningLuckShardVfx.Object.Active = false;
        foreach (var slot in (ReadOnlySpan<ItemContainer>)[selectedItemContainer, resultItemContainer, refiningMaterialContainer, chanceBoostContainer])
            slotPositions[slot] = RectOf(slot).AnchoredPosition;
    }

    protected override void Activated()
    {
        ST.CurrencyManager.OnCurrencyChange.While(this, CurrencyChanged);
        ST.Hero?.inventory.OnItemRemoved.While(this, ItemRemoved);
        ST.GameplayManager.OnItemChanged.While(this, ItemChanged);
        UpdateOwnedCurrencies();
        bgImage.Transform.TweenScale(1, 0.65).From(new Vector3(1.25f));
        selectedItemContainer.SetEmpty(null);
        SlideIn(selectedItemContainer, 150, 0.65, Ease.OutQuad, selectedItemShadow);
        ShowSlots(false);
        refineButton.Object.Active = cancelItemButton.Object.Active = false;
        requirementsText.Text = ST.Text("select_item_refine");
    }

    protected override void Deactivated()
    {
        OnCancelItemButtonClicked();
        ApplyRefinedQuality();
    }

    private void ItemRemoved(QVInventory.QVItemData item)
    {
        if (item == Item)
            OnCancelItemButtonClicked();
    }

    public void ItemSelected(ItemContainer itemContainer)
    {
        if (refiningInProgress || itemContainer.itemData is not { itemType.Value: not ItemGreaterType.Relic } item)
            return;
        refineButton.Object.Active = false;
        CraftingTools.Place(selectedItemContainer, item);
        cancelItemButton.Object.Active = true;
        Show(item);
        ST.AudioManager.PlaySound("ForgeAddItem");
        selectedItemContainer.Transform.TweenScale(1, 0.4).From(new Vector3(0.9f)).Ease(Ease.OutBack);
    }

    private void Show(QVInventory.QVItemData item)
    {
        foreach (var slot in Tab?.inventoryOnUi ?? [])
            slot.SelectedForInteraction(slot.itemData == item);
        resultItemContainer.Object.Active = refiningBehindVfx.Object.Active = !IsMaxed(item);
        if (IsMaxed(item))
        {
            SetInventoryViewForMaterials(false);
            return;
        }
        resultItemContainer.SetData(CraftingTools.Preview(item, qualitySteps: 1));
        resultItemContainer.HideBadges();
        SlideIn(resultItemContainer, -50, 0.5, Ease.OutQuad);
        // Reset the scale, because the animation of a successful attempt may still be enlarging the slot.
        resultItemContainer.Transform.TweenScale(1, 0.225).Ease(Ease.OutBack);
        CraftingTools.SetParticleColor(refiningBehindVfx, CraftingTools.ColorOf(item.itemGrade));
        MaterialSelectionMode();
    }

    private void ItemChanged(QVInventory.QVItemData item)
    {
        if (item != Item)
            return;
        selectedItemContainer.SetData(item, ignoreJewelSockets: true);
        selectedItemContainer.HideBadges();
        Show(item);
    }

    private void OnCancelItemButtonClicked()
    {
        if (Item is null || refiningInProgress && Object.ActiveInHierarchy)
            return;
        refiningInProgress = false;
        CraftingTools.Place(selectedItemContainer, item: null);
        ST.AudioManager.OrNull()?.PlaySound("ForgeRemoveItem");
        selectedItemContainer.Transform.TweenScale(0.9f, 0.35);
        cancelItemButton.Object.Active = false;
        SetInventoryViewForMaterials(false);
        EmptySlots();
        ShowSlots(false);
        foreach (var slot in Tab?.inventoryOnUi ?? [])
            slot.SelectedForInteraction(false);
    }

    private void ShowSlots(bool isShown)
    {
        refiningMaterialContainer.Object.Active = chanceBoostContainer.Object.Active = isShown;
        resultItemContainer.Object.Active &= isShown;
        refiningBehindVfx.Object.Active &= isShown;
        materialShadow.Object.Active = boostShadow.Object.Active = isShown;
        cancelMaterialButton.Object.Active = cancelChanceBoostButton.Object.Active = false;
        if (!isShown)
            return;
        SlideIn(refiningMaterialContainer, 50, 0.5, Ease.OutBack, materialShadow);
        SlideIn(chanceBoostContainer, 50, 0.5, Ease.OutBack, boostShadow);
    }

    private static RectTransform RectOf(ItemContainer slot) => (RectTransform)slot.Transform;

    private void SlideIn(ItemContainer slot, float startOffset, double seconds, Ease ease, Image? shadow = null)
    {
        Tweens.Stop(RectOf(slot));
        RectOf(slot).TweenAnchored(slotPositions[slot], seconds).From(slotPositions[slot] + new Vector2(0, startOffset)).Ease(ease);
        shadow?.TweenAlpha(1, 0.75).From(0);
    }

    private void MaterialSelectionMode()
    {
        if (!refiningMaterialContainer.Object.Active)
        {
            ShowSlots(true);
            EmptySlots();
        }
        SetInventoryViewForMaterials(true);
    }

    /// <summary>Shows suitable catalysts and luck shards in the bag, or the items again.</summary>
    private void SetInventoryViewForMaterials(bool active)
    {
        bool isChange = viewingMaterials != active;
        viewingMaterials = active;
        resourceItemsOnUi.DestroyAll();
        materialViewText.Text = "";
        if (Tab is not { } tab)
            return;
        tab.ShowItemFilters(!active);
        if (!active)
        {
            if (isChange)
                tab.UpdateInventoryExternal();
            return;
        }
        tab.ApplyFilter();
        bool hasCatalyst = false;
        foreach (var currency in GameProgressConfig.GetAppropriateResourcesForItem(Item!.itemRefinementQuality, onlyCatalysts: false))
        {
            long owned = ST.CurrencyManager.GetAmount(currency);
            if (owned < 1)
                continue;
            var material = ItemContainer.AddTo(tab.inventoryGrid.Transform);
            material.SetData(currency, owned);
            material.RemoveOnClick();
            material.button.Click.Add(() => MaterialSelected(material));
            resourceItemsOnUi.Add(material);
            hasCatalyst |= !IsShard(currency);
        }
        materialViewText.Text = ST.Text(hasCatalyst ? "available_resources_refinement" : "no_catalyst_refinement");
        MarkSelectedMaterials();
    }

    private static bool IsShard(CurrencyType currency) =>
        currency is CurrencyType.LesserLuckShard or CurrencyType.GreaterLuckShard or CurrencyType.UltimateLuckShard;

    public void MaterialSelected(ItemContainer itemContainer)
    {
        var currency = itemContainer.currencyData;
        if (refiningInProgress || Item is not { } item
            || !GameProgressConfig.GetAppropriateResourcesForItem(item.itemRefinementQuality, onlyCatalysts: false).Contains(currency))
            return;
        var (slot, cancel) = IsShard(currency) ? (chanceBoostContainer, cancelChanceBoostButton) : (refiningMaterialContainer, cancelMaterialButton);
        slot.SetData(currency, 1);
        cancel.Object.Active = true;
        slot.Transform.TweenScale(1, 0.5).From(new Vector3(0.8f)).Ease(Ease.OutBack);
        ST.AudioManager.PlaySound(IsShard(currency) ? "RefiningLuckBoost" : "RefiningMaterial");
        MarkSelectedMaterials();
    }

    private void MarkSelectedMaterials()
    {
        foreach (var material in resourceItemsOnUi)
            material.SelectedForInteraction(
                material.currencyData.Value == refiningMaterialContainer.currencyData || material.currencyData.Value == chanceBoostContainer.currencyData);
    }

    private void Empty(ItemContainer slot, Button cancel)
    {
        slot.SetEmptyFor(Sprite.Icon(slot == chanceBoostContainer ? "Clover" : "FlaskRoundBottom"));
        cancel.Object.Active = false;
        MarkSelectedMaterials();
    }

    private void EmptySlots()
    {
        Empty(refiningMaterialContainer, cancelMaterialButton);
        Empty(chanceBoostContainer, cancelChanceBoostButton);
    }

    protected override void Frame()
    {
        string text = Describe(out bool canRefine);
        if (requirementsText.Text != text)
            requirementsText.Text = text;
        refineButton.Object.Active = canRefine;
        // Keep the arrow during an attempt. Otherwise it would disappear immediately if the item reaches the best quality, and reveal the result.
        arrowImage.Object.Active = refiningInProgress || Item is { } item && !IsMaxed(item);
        resourcesViewButton.Object.Active = arrowImage.Object.Active && !viewingMaterials && !refiningInProgress;
        backViewButton.Object.Active = arrowImage.Object.Active && viewingMaterials && !refiningInProgress;
        if ((checkRedBadgeTimer += Time.Step) < 0.5f || viewingMaterials)
            return;
        checkRedBadgeTimer = 0;
        foreach (var slot in Tab?.inventoryOnUi ?? [])
        {
            slot.HideBadges();
            if (slot.itemData is { } owned)
                slot.OverrideRedBadge(!IsMaxed(owned) && GameProgressConfig.CanAffordCostDetails(BaseCost(owned))
                    && GameProgressConfig.GetAppropriateResourcesForItem(owned.itemRefinementQuality, onlyCatalysts: true)
                        .Exists(c => ST.CurrencyManager.GetAmount(c) > 0));
        }
    }

    private string Describe(out bool canRefine)
    {
        canRefine = false;
        if (refiningInProgress)
            return ST.Text("refine_in_progress");
        if (Item is not { } item)
            return ST.Text("select_item_refine");
        if (IsMaxed(item))
            return ST.Text("already_max_refine");
        if (refiningMaterialContainer.currencyData == CurrencyType.None)
            return ST.Text("select_catalyst");
        canRefine = GameProgressConfig.CanAffordCostDetails(FullCost());
        var quality = item.itemRefinementQuality.Value;
        return $"{ST.ContentManager.GetRefinementName(quality, includeRomanNumeral: true)} -> "
            + $"{ST.ContentManager.GetRefinementName(quality + 1, includeRomanNumeral: true)}\n"
            + $"{ChanceLine}\n<size=5> </size>\n{string.Concat(BaseCost(item).Select(CraftingTools.Describe))}";
    }

    private string ChanceLine => string.Create(TextCulture.Current,
        $"<size=36>{ST.Text("refine_chance_to_succeed")}: <color={CraftingTools.ChanceColor(Chance)}>{Chance}%</color></size>");

    private void UpdateOwnedCurrencies()
    {
        CurrencyType[] catalysts =
        [
            CurrencyType.PowerCore, CurrencyType.WeakCatalyst, CurrencyType.NormalCatalyst, CurrencyType.SuperiorCatalyst, CurrencyType.ExceptionalCatalyst
        ];
        CurrencyType[] shards = [CurrencyType.LesserLuckShard, CurrencyType.GreaterLuckShard, CurrencyType.UltimateLuckShard];
        currenciesText.Text = string.Concat(catalysts.Select(CraftingTools.Owned)) + "\n" + string.Concat(shards.Select(CraftingTools.Owned));
    }

    private void CurrencyChanged(CurrencyType type, long before, long after) => this.OnceSoon(Refresh);

    private void Refresh()
    {
        if (refiningInProgress)
            return;
        UpdateOwnedCurrencies();
        if (viewingMaterials && Item is not null)
            SetInventoryViewForMaterials(true);
        selectedItemContainer.HideBadges();
    }

    private void OnRefineButtonClicked(bool success)
    {
        if (!success || refiningInProgress || Item is null)
            return;
        if (!SaveManager.options.confirmationOnRefinement)
        {
            Accepted();
            return;
        }
        string total = string.Join("  ", FullCost().Select(c => CraftingTools.Line(c.currencyType, c.currencyAmount)));
        ST.UIManager.ShowGenericPopUp(
            ST.Text("refine_confirmation_title"), $"{ST.Text("refine_confirmation_desc")}\n{ChanceLine}\n\n{ST.Text("total_cost")}: {total}",
            [
                new(ST.Text("cancel"), ButtonGenericTypes.Negative),
                new(ST.Text("refine_button"), ButtonGenericTypes.Positive, Accepted) { NeedsClick = true },
            ], 500);
    }

    /// <summary>Charges the player and applies the result immediately. The animation only shows it.</summary>
    private void Accepted()
    {
        if (refiningInProgress || Item is not { } item || IsMaxed(item) || refiningMaterialContainer.currencyData == CurrencyType.None)
            return;
        if (!ST.CurrencyManager.TryPay(FullCost()))
        {
            ST.UIManager.BubbleNotification(refineButton.Transform, ST.Text("cant_afford"));
            return;
        }
        bool isSuccess = Rng.Percent(Chance);
        refiningInProgress = true;
        if (isSuccess)
        {
            item.itemRefinementQuality = item.itemRefinementQuality.Value + 1;
            justRefined = item;
            ST.SaveManager.playerProgressData.ProgressStatistics(Statistics.ItemRefined, 1);
        }
        ST.GameplayManager.OnItemRefineEvent(isSuccess);
        ST.SaveManager.ForcedRemoteAndLocalSave();
        ST.AudioManager.PlaySound("RefiningStart");
        cancelItemButton.Object.Active = cancelMaterialButton.Object.Active = cancelChanceBoostButton.Object.Active = false;
        Shake();
        ST.UIManager.CreateRayCastBlocker().Destroy(4);
        this.CallAfter(() => ShowResult(isSuccess), AttemptSeconds);
    }

    private void ApplyRefinedQuality()
    {
        if (justRefined is not { } item || !ST.GameplayManager.Alive())
            return;
        justRefined = null;
        item.ItemDataUpdated();
    }

    private void Shake()
    {
        const double buildSeconds = 2.25, snapSeconds = 0.225;
        selectedItemContainer.Transform.TweenShakePosition(new(8), 3);
        resultItemContainer.Transform.TweenScale(1.2f, buildSeconds).Ease(Ease.InQuad)
            .OnEnd(() => resultItemContainer.Transform.TweenScale(1, snapSeconds).Ease(Ease.OutBack));
        refiningBehindVfx.Clear();
        Whirl(300, 1.575).From(20).OnEnd(() => Whirl(20, 0.675));
        Pour(refiningMaterialContainer, 60, refiningMaterialVfxRotatingContainer, refiningMaterialVfx, 180);
        Pour(chanceBoostContainer, -60, refiningLuckShardVfxRotatingContainer, refiningLuckShardVfx, -180);

        Tween Whirl(float speed, double seconds) =>
            Tweens.To(refiningBehindVfx, () => refiningBehindVfx.Scatter, now => refiningBehindVfx.Scatter = now, speed, seconds);

        void Pour(ItemContainer slot, float distance, RectTransform arm, UiSparks sparks, float angle)
        {
            if (slot.currencyData == CurrencyType.None)
                return;
            float position = slotPositions[slot].X;
            RectOf(slot).TweenAnchoredX(position + distance, buildSeconds).From(position).Ease(Ease.InQuad).OnEnd(
                () => RectOf(slot).TweenAnchoredX(position, snapSeconds).Ease(Ease.OutBack, 5));
            CraftingTools.SetParticleColor(sparks, CraftingTools.ColorOf(ST.CurrencyManager.GetCurrencyData(slot.currencyData).grade));
            sparks.Object.Active = sparks.Emitting = true;
            arm.LocalRotation = Quaternion.Identity;
            arm.TweenLocalRotation(new(0, 0, angle), 1.9125, TurnMode.Added).Ease(Ease.OutSine).OnEnd(() => sparks.Emitting = false);
        }
    }

    private void ShowResult(bool isSuccess)
    {
        refiningInProgress = false;
        CraftingTools.SetParticleColor(refineVFX, isSuccess ? Color.Green : Color.Red);
        refineVFX.Object.Active = false;
        refineVFX.Object.Active = true;
        cancelItemButton.Object.Active = Item is not null;
        EmptySlots();
        Refresh();
        resultRect.Object.Active = true;
        resultRect.TweenSize(resultRect.Size with { Y = 120 }, 0.15).From(resultRect.Size with { Y = 0 }).Ease(Ease.OutBack);
        resultBgImage.TweenColor(isSuccess ? successGreenBgColor : failRedBgColor, 0.15).From(Color.White);
        resultBorderImage.TweenColor(isSuccess ? successGreenBorderColor : failRedBorderColor, 0.15).From(Color.White);
        resultText.TweenColor(isSuccess ? successGreenTextColor : failRedTextColor, 0.15).From(Color.White);
        resultText.TweenText(ST.Text(isSuccess ? "refinement_successful" : "refinement_failed"), 0.75);
        this.CallAfter(() => resultRect.TweenSize(resultRect.Size with { Y = 0 }, 0.5).OnEnd(() => resultRect.Object.Active = false), 1.25f);
        ST.AudioManager.PlaySound(isSuccess ? "RefiningSuccess" : "RefiningFail");
        ApplyRefinedQuality();
    }
}
