using System.Globalization;
using System.Numerics;

namespace Game;

/// <summary>
/// The augmentation window. Rolls the rank power of an item again. Augment stones and a luck shard raise the range of possible results, and a
/// protection sigil prevents a result below the current value.
/// </summary>
public class AugmentationController : PlainWindow
{
    private const string RollTag = "AugmentationRoll";
    private const double RollSeconds = 4;

    public CanvasGroup group = null!;
    public InventoryRenderer inventoryRenderer = null!;
    public ItemContainer selectedItemContainer = null!;
    public List<ItemContainer> augmentStoneContainers = [];

    /// <summary>A bar next to each stone slot. Filled if the slot contains a stone.</summary>
    public List<Slider> augmentStoneVisualSliders = [];
    public ItemContainer luckShardContainer = null!;
    public ItemContainer protectionSigilContainer = null!;

    /// <summary>Shows the range of the next roll.</summary>
    public SceneObject sliderRangeGroup = null!;
    public Slider sliderRangeMin = null!;
    public Slider sliderRangeMax = null!;
    public Slider sliderRangeSecure = null!;
    public Label sliderRangeMinText = null!;
    public Label sliderRangeMaxText = null!;
    public Label sliderRangeSecureText = null!;
    public Slider sliderRangeRolling = null!;

    public Label descriptionText = null!;
    public SceneObject rollInProgressGroup = null!;
    public Label rollInProgressText = null!;
    public Label newRollValueText = null!;
    public Label newRollDifferenceText = null!;
    public Label resultText = null!;
    public SceneObject tapToSkip = null!;
    public SceneObject currencyContainerGroup = null!;

    public GenericButton augmentButton = null!;
    public Button continueButton = null!;
    public Button skipListener = null!;
    public Button clearSelection = null!;
    public Button autoFillMaterialsButton = null!;
    public UiSparks upVfx = null!;
    public UiSparks downVfx = null!;
    public UiSparks bigVfx = null!;

    [NotAuthored] public QVInventory.QVItemData? selectedItemData;

    private readonly ItemContainer?[] pickedStones = new ItemContainer?[3];
    private readonly Dictionary<ItemContainer, Vector3> slotPositions = [];
    private AugmentationRollState? roll;
    private bool containersAnimated;
    private Call refresh;

    /// <summary>A roll, whose result is determined before the animation starts. The rank powers are fractions (0 to 1) of the possible range.</summary>
    private sealed record AugmentationRollState(float currentSelectedRankNormalized, float minRange, float maxRange, float newRankPower, bool isProtected)
    {
        public bool isReported;
        public float lastTickRollValue;
        public float TickRollThreshold = 0.01f;

        public float difference => newRankPower - currentSelectedRankNormalized;
    }

    private int Stones => augmentStoneContainers.Count(IsFilled);

    private IEnumerable<ItemContainer> Materials => [.. augmentStoneContainers, luckShardContainer, protectionSigilContainer];

    private bool CanAugment => selectedItemData is { rankRoll: < 2 };

    private static bool IsFilled(ItemContainer slot) => slot.currencyData != CurrencyType.None;

    protected override CanvasGroup Content => group;

    protected override double Settle => 0.4;

    protected override (float Seconds, float Size) Exit => (0.4f, 1);

    protected override string CloseSound => "ButtonNegative";

    public long GetGoldCost() => AugmentationSettings.GetGoldCost(selectedItemData?.itemType.Value ?? ItemGreaterType.Weapon);

    /// <summary>Returns the price of a roll: gold, and the materials in the slots.</summary>
    private List<UpgradeCostDetails> FullCost() =>
    [
        new(CurrencyType.Gold, GetGoldCost()),
        .. Materials.Where(IsFilled).CountBy(static slot => slot.currencyData.Value).Select(static kind => new UpgradeCostDetails(kind.Key, kind.Value)),
    ];

    protected override void Created()
    {
        group.TweenAlpha(1, Settle).From(0);
        clearSelection.Click.Add(ClearSelection);
        continueButton.Click.Add(ContinueButtonClicked);
        skipListener.Click.Add(OnSkipButtonClicked);
        autoFillMaterialsButton.Click.Add(AutoFillOnClick);
        sliderRangeMin.Changed.Add(value => sliderRangeMinText.Text = Percent(value));
        sliderRangeMax.Changed.Add(value => sliderRangeMaxText.Text = Percent(value));
        sliderRangeRolling.Changed.Add(OnTick);
        foreach (var part in (ReadOnlySpan<SceneObject>)[rollInProgressGroup, tapToSkip, continueButton.Object, skipListener.Object,
            autoFillMaterialsButton.Object, sliderRangeRolling.Object, upVfx.Object, downVfx.Object, bigVfx.Object])
            part.Active = false;
    }

    protected override void Activated() => ST.AudioManager.PauseAll();

    protected override void Deactivated()
    {
        ST.AudioManager.OrNull()?.UnpauseAll();
        ReportRoll();
    }

    protected override void FirstFrame()
    {
        base.FirstFrame();
        foreach (var slot in Materials)
        {
            slotPositions[slot] = slot.Transform.LocalPosition;
            slot.SetEmpty(null);
        }
        inventoryRenderer.SetContentType(
            InventoryRenderer.InventoryContentType.Item, InventoryRenderer.InventoryRenderType.Selection,
            [
                new(CurrencyType.AugmentStone, InventoryRenderer.CurrencyViewType.Separated, augmentStoneContainers.Count),
                new(CurrencyType.ProtectionSigil, InventoryRenderer.CurrencyViewType.Stacked),
                new(CurrencyType.UltimateLuckShard, InventoryRenderer.CurrencyViewType.Stacked),
            ],
            showItemsOverlay: true);
        Play("ForgeFurnace");
        inventoryRenderer.OnItemSelected += OnItemSelected;
        inventoryRenderer.OnItemUnselected += OnItemUnselected;
        inventoryRenderer.OnTabChanged += TabChanged;
        inventoryRenderer.OnItemChanged += ShowChanges;
        CraftingTools.Fill(selectedItemContainer, item: null);
        UpdateSelections();
    }

    private void ShowChanges()
    {
        CraftingTools.Fill(selectedItemContainer, selectedItemData);
        // An upgrade may have cost gold that the player needs here.
        UpdateSelections();
    }

    private void TabChanged(InventoryRenderer.InventoryContentType tab) =>
        autoFillMaterialsButton.Object.Active = tab == InventoryRenderer.InventoryContentType.Currency;

    public void OnItemSelected(ItemContainer container)
    {
        if (container.itemData is { } item)
        {
            if (selectedItemData is { } before)
                inventoryRenderer.UnSelectItemContainer(before, ignoreEvent: true);
            selectedItemData = item;
            CraftingTools.Fill(selectedItemContainer, item);
            Play("ForgeAddItem");
            if (CanAugment)
                inventoryRenderer.ShowCurrencyTab();
        }
        else
            switch (container.currencyData.Value)
            {
                case CurrencyType.UltimateLuckShard:
                    Play("RefiningLuckBoost");
                    ShowMaterial(luckShardContainer, container);
                    break;
                case CurrencyType.ProtectionSigil:
                    Play("ForgeFurnace");
                    ShowMaterial(protectionSigilContainer, container);
                    break;
                case CurrencyType.AugmentStone:
                    Play("RefiningMaterial");
                    int index = augmentStoneContainers.FindIndex(slot => !IsFilled(slot));
                    if (index < 0)
                        inventoryRenderer.UnSelectItemContainer(pickedStones[index = pickedStones.Length - 1]!, ignoreEvent: true);
                    pickedStones[index] = container;
                    ShowMaterial(augmentStoneContainers[index], container);
                    break;
                default:
                    inventoryRenderer.UnSelectItemContainer(container, ignoreEvent: true);
                    return;
            }
        UpdateSelections();
    }

    public void OnItemUnselected(ItemContainer unselected)
    {
        if (unselected.itemData is { } item)
        {
            if (item != selectedItemData)
                return;
            selectedItemData = null;
            CraftingTools.Fill(selectedItemContainer, item: null);
        }
        else if (unselected.currencyData.Value == CurrencyType.UltimateLuckShard)
            luckShardContainer.SetEmpty(null);
        else if (unselected.currencyData.Value == CurrencyType.ProtectionSigil)
            protectionSigilContainer.SetEmpty(null);
        else if (augmentStoneContainers.FindLastIndex(IsFilled) is >= 0 and var last)
        {
            // All stones are the same. Always empty the last slot, so that there are no gaps.
            int index = Array.IndexOf(pickedStones, unselected);
            if (index >= 0)
                pickedStones[index] = pickedStones[last];
            pickedStones[last] = null;
            augmentStoneContainers[last].SetEmpty(null);
        }
        Play("ForgeRemoveItem");
        UpdateSelections();
    }

    private static void ShowMaterial(ItemContainer slot, ItemContainer container)
    {
        slot.SetData(container.currencyData, 1);
        slot.RemoveSubscriptions();
    }

    public void AutoFillOnClick()
    {
        for (int missing = augmentStoneContainers.Count - Stones; missing > 0; missing--)
            inventoryRenderer.TrySelectContainer(CurrencyType.AugmentStone);
        if (!IsFilled(luckShardContainer))
            inventoryRenderer.TrySelectContainer(CurrencyType.UltimateLuckShard);
        if (!IsFilled(protectionSigilContainer))
            inventoryRenderer.TrySelectContainer(CurrencyType.ProtectionSigil);
    }

    public void ClearSelection()
    {
        Play("ForgeRemoveItem");
        if (selectedItemData is { } item)
            inventoryRenderer.UnSelectItemContainer(item, ignoreEvent: true);
        selectedItemData = null;
        CraftingTools.Fill(selectedItemContainer, item: null);
        foreach (var container in inventoryRenderer.selectedContainers.ToList())
            inventoryRenderer.UnSelectItemContainer(container, ignoreEvent: true);
        Array.Clear(pickedStones);
        foreach (var slot in Materials)
            slot.SetEmpty(null);
        inventoryRenderer.ShowItemTab();
        UpdateSelections();
    }

    /// <summary>Updates the window. Calls within the same frame are combined.</summary>
    public void UpdateSelections()
    {
        refresh = this.OnceSoon(() =>
        {
            for (int i = 0; i < augmentStoneVisualSliders.Count; i++)
                augmentStoneVisualSliders[i].TweenValue(IsFilled(augmentStoneContainers[i]) ? 1 : 0, 0.25);
            UpdateVisibilitiesAndAnims();
            UpdateSliders();
            UpdateText();
            UpdateAugmentButton();
        });
    }

    private void ShowGauges(bool show)
    {
        sliderRangeGroup.Active = show;
        foreach (var gauge in augmentStoneVisualSliders)
            gauge.Object.Active = show;
    }

    private void UpdateVisibilitiesAndAnims()
    {
        ShowGauges(CanAugment);
        foreach (var slot in Materials)
        {
            slot.Object.Active = CanAugment;
            if (CanAugment && !containersAnimated)
                slot.Transform.TweenLocalPosition(slotPositions[slot], 0.5).From(selectedItemContainer.Transform.LocalPosition).Ease(Ease.OutBack);
        }
        containersAnimated = CanAugment;
        clearSelection.Object.Active = selectedItemData is not null || Materials.Any(IsFilled);
    }

    private void UpdateSliders()
    {
        sliderRangeSecure.Object.Active = CanAugment && IsFilled(protectionSigilContainer);
        if (!CanAugment)
        {
            sliderRangeMin.Value = sliderRangeMax.Value = 0;
            return;
        }
        float now = AugmentationSettings.Normalize(selectedItemData!.rankRoll);
        sliderRangeSecure.Value = now;
        sliderRangeSecureText.Text = Percent(now);
        var (min, max) = AugmentationSettings.GetRange(now, Stones, IsFilled(luckShardContainer));
        sliderRangeMin.TweenValue(min, 1);
        sliderRangeMax.TweenValue(max, 1);
    }

    private void UpdateText()
    {
        var (key, color) = selectedItemData is null ? ("augmentation_select_item", Color.White)
            : !CanAugment ? ("augmentation_max_rank_power", Color.White)
            : Stones == 0 ? ("augmentation_no_stones", Color.White)
            : !ST.CurrencyManager.CanAffordCurrency(CurrencyType.Gold, GetGoldCost()) ? ("augmentation_not_enough_gold", ST.Bad)
            : Stones < augmentStoneContainers.Count ? ("augmentation_additional_resources_needed", Color.White)
            : !IsFilled(luckShardContainer) ? ("augmentation_add_luck_shard", Color.White)
            : !IsFilled(protectionSigilContainer) ? ("augmentation_add_protection_sigil", Color.White)
            : ("augmentation_ready", ST.Good);
        Tweens.Stop(descriptionText);
        Tweens.Stop(descriptionText.Transform);
        descriptionText.Color = color;
        descriptionText.Transform.TweenScale(1, 0.25).From(1.05f);
        descriptionText.TweenText(ST.Text(key), 0.3).OnEnd(() => descriptionText.TweenAlpha(0.2f, 0.4).Loops(-1, LoopMode.BackAndForth));
    }

    private void UpdateAugmentButton()
    {
        bool wasShown = augmentButton.Object.Active, isShown = CanAugment && Stones > 0;
        augmentButton.ClearOnClick();
        augmentButton.SetButtonVisibility(isShown);
        if (!isShown)
            return;
        if (!wasShown)
            augmentButton.Transform.TweenScale(1, 0.4).From(0.5f);
        bool isAffordable = ST.CurrencyManager.CanAffordCurrency(CurrencyType.Gold, GetGoldCost());
        augmentButton.SetButtonTitle(
            $"<color={(isAffordable ? "white" : "red")}>{ST.Text("augment")}  {CraftingTools.Line(CurrencyType.Gold, GetGoldCost())}</color>");
        augmentButton.SetButtonInteractivity(isAffordable);
        if (isAffordable)
            augmentButton.PlainAdd(OnAugmentButtonClicked);
    }

    public void OnAugmentButtonClicked()
    {
        if (!SaveManager.options.confirmationOnAugmentation)
        {
            RollConfirmed();
            return;
        }
        string text = ST.Text("augmentation_confirmation", string.Join("  ", FullCost().Select(GenericButton.CostText)));
        float height = 350;
        int missing = augmentStoneContainers.Count - Stones;
        if (missing > 0 || !IsFilled(luckShardContainer) || !IsFilled(protectionSigilContainer))
        {
            text += $"<size=33>\n\n<color=yellow>{ST.Text("tips_help")}:</color>";
            height = 415;
            if (missing > 0)
                Tip("augmentation_add_more_stones", missing);
            if (!IsFilled(luckShardContainer))
                Tip("augmentation_add_luck_shard");
            if (!IsFilled(protectionSigilContainer))
                Tip("augmentation_add_protection_sigil");
            text += "</size>";
        }
        string yes = $"{ST.Text("yes")}   {CraftingTools.Line(CurrencyType.Gold, GetGoldCost())}";
        ST.UIManager.ShowGenericPopUpForced(
            ST.Text("confirmation"), text,
            [new(ST.Text("no"), ButtonGenericTypes.Negative), new(yes, ButtonGenericTypes.Positive, RollConfirmed) { NeedsClick = true }], height);

        void Tip(string key, params object[] arguments)
        {
            text += "\n" + ST.Text(key, arguments);
            height += 50;
        }
    }

    /// <summary>Charges the player, determines the result and saves it immediately. The animation only shows it.</summary>
    public void RollConfirmed()
    {
        if (selectedItemData is not { } item)
        {
            ST.UIManager.ShowError(ST.Text("augmentation_no_item"));
            return;
        }
        // Hide the inventory before charging the player. Otherwise it would empty the material slots, which are still needed for the animation.
        if (this.Alive())
            ShowInventory(false);
        if (!ST.CurrencyManager.TryPay(FullCost()))
        {
            if (this.Alive())
                ContinueButtonClicked();
            ST.UIManager.ShowError(ST.Text("augmentation_no_materials"));
            return;
        }
        int stones = Stones;
        bool hasShard = IsFilled(luckShardContainer), hasSigil = IsFilled(protectionSigilContainer);
        float before = AugmentationSettings.Normalize(item.rankRoll);
        float result = AugmentationSettings.Roll(before, stones, hasShard);
        var (min, max) = AugmentationSettings.GetRange(before, stones, hasShard);
        roll = new(before, Math.Clamp(min, 0, 1), Math.Clamp(max, 0, 1), result, hasSigil);
        if (result >= before || !hasSigil)
            item.rankRoll = AugmentationSettings.ToRankRoll(result);
        ST.SaveManager.ForcedRemoteAndLocalSave();
        if (this.Alive())
            ShowRoll(result);
        else
            ReportRoll();
    }

    /// <summary>Updates statistics and windows after a roll. Called when the result is shown, or when the window closes earlier.</summary>
    private void ReportRoll()
    {
        if (roll is not { isReported: false } state || !ST.SaveManager.Alive())
            return;
        state.isReported = true;
        if (state.difference != 0)
            ST.SaveManager.playerProgressData.ProgressStatistics(state.difference > 0 ? Statistics.ItemAugmentedUp : Statistics.ItemAugmentedDown, 1);
        selectedItemData!.ItemDataUpdated();
    }

    private void ShowRoll(float result)
    {
        Play("RefiningStart");
        refresh.Cancel();
        augmentButton.SetButtonVisibility(false);
        var blocker = ST.UIManager.CreateRayCastBlocker();
        ST.GameplayManager.CallAfter(blocker.Destroy, 0.2f, isTimeScaleDependent: false);
        this.CallAfter(() => tapToSkip.Active = skipListener.Object.Active = true, 0.2f);
        newRollDifferenceText.Text = "";
        resultText.Text = "";
        rollInProgressText.Text = ST.Text("augmentation_rolling");
        rollInProgressText.TweenAlpha(0.25f, 0.3).From(1).Loops(-1, LoopMode.BackAndForth);
        ShowGauges(false);
        sliderRangeRolling.SetSilently(0);
        sliderRangeRolling.TweenValue(result, RollSeconds).Ease(Ease.OutSine);
        foreach (var slot in Materials)
        {
            slot.Object.Active = IsFilled(slot);
            if (slot.Object.Active)
                slot.Transform.TweenLocalPosition(selectedItemContainer.Transform.LocalPosition, 2).Ease(Ease.OutSine);
        }
        selectedItemContainer.Transform.TweenScale(1.5f, RollSeconds);
        selectedItemContainer.Transform.TweenShakePosition(new(8, 8, 0), RollSeconds, 20);
        this.CallAfterStringTag(ShowResult, 4.1f, RollTag);
        Play("TickRoll");
        ST.GameplayManager.hapticController.OrNull()?.Haptic();
    }

    /// <summary>Shows the inventory, or hides it and shows the roll instead.</summary>
    private void ShowInventory(bool isShown)
    {
        inventoryRenderer.Object.Active = currencyContainerGroup.Active = descriptionText.Object.Active = closeButton!.Object.Active = isShown;
        rollInProgressGroup.Active = sliderRangeRolling.Object.Active = !isShown;
        clearSelection.Object.Active = autoFillMaterialsButton.Object.Active = continueButton.Object.Active = false;
    }

    /// <summary>Shows the rising value during the roll and plays ticking sounds, which become less frequent and higher.</summary>
    private void OnTick(float value)
    {
        newRollValueText.Text = OneDigit(value);
        if (roll is not { } state)
            return;
        // Show large gains before the roll has finished.
        if (value - state.currentSelectedRankNormalized is var gain && gain >= state.minRange)
            ShowDifference(gain);
        if (Math.Abs(value - state.lastTickRollValue) < state.TickRollThreshold)
            return;
        float range = state.maxRange - state.currentSelectedRankNormalized;
        float share = range == 0 ? 0 : Math.Clamp((value - state.currentSelectedRankNormalized) / range, 0, 1);
        ST.GameplayManager.hapticController.OrNull()?.Haptic();
        ST.AudioManager.PlaySound("TickRoll", volumeScale: 1, doPitch: 0.6f + 1.2f * share, isForced: true);
        state.lastTickRollValue = value;
        state.TickRollThreshold += 0.001f;
    }

    private void ShowDifference(float difference)
    {
        newRollDifferenceText.Text = difference == 0 ? "" : (difference > 0 ? "+" : "") + OneDigit(difference);
        newRollDifferenceText.Color = difference switch { > 0 => ST.Good, < 0 => ST.Bad, _ => Color.White };
    }

    private void ShowResult()
    {
        var state = roll!;
        Tweens.Stop(rollInProgressText);
        rollInProgressText.Text = "";
        tapToSkip.Active = skipListener.Object.Active = false;
        continueButton.Object.Active = true;
        ShowDifference(state.difference);
        if (state.difference < 0)
        {
            downVfx.Object.Active = true;
            Play("RefiningFail");
        }
        else if (state.difference > 0)
        {
            upVfx.Object.Active = true;
            Play("RefiningSuccess");
            if (state.newRankPower >= 0.95f * state.maxRange)
            {
                bigVfx.Object.Active = true;
                Play("ERTemporaryLevelUp");
            }
        }
        resultText.Text = $"{ST.Text("augmentation_result_completed")}<size=35><br><br>"
            + ST.Text(state.difference >= 0 ? "augmentation_result_success" : "augmentation_result_lower_power")
            + (state.difference < 0 && state.isProtected
                ? "<br><br>" + ST.Text("augmentation_result_protection_sigil_restore", $"({OneDigit(state.currentSelectedRankNormalized)})")
                : "");
        ReportRoll();
        CraftingTools.Fill(selectedItemContainer, selectedItemData);
    }

    public void OnSkipButtonClicked()
    {
        this.ForceCompleteCall(RollTag);
        Tweens.Finish(sliderRangeRolling);
        Tweens.Finish(selectedItemContainer.Transform);
        foreach (var slot in Materials)
            Tweens.Finish(slot.Transform);
    }

    public void ContinueButtonClicked()
    {
        var item = selectedItemData;
        ClearSelection();
        ShowInventory(true);
        upVfx.Object.Active = downVfx.Object.Active = bigVfx.Object.Active = false;
        foreach (var (slot, position) in slotPositions)
            slot.Transform.LocalPosition = position;
        selectedItemContainer.Transform.LocalScale = Vector3.One;
        if (item is not null)
            inventoryRenderer.SelectItemContainer(item);
    }

    public void RedirectToShopResources() => Leave(static () => ST.UIManager.RedirectToOthers());

    public void RedirectToGold() => Leave(static () => ST.UIManager.RedirectToGold());

    private void Leave(Action redirect)
    {
        ST.GameplayManager.CallAfter(redirect, 0.15f);
        Close();
        ST.UIManager.TriggerCloseBottomPopUps();
    }

    // This window pauses all other sounds, so its own sounds must be forced.
    private static void Play(string sound) => ST.AudioManager.PlaySound(sound, isForced: true);

    private static string Percent(float share) => ST.FormatNumber(share * 100) + "%";

    private static string OneDigit(float share) => (share * 100).ToString("0.0", CultureInfo.CurrentCulture) + "%";
}
