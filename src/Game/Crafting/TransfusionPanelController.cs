namespace Game;

/// <summary>The transfusion window. Two items of the same type exchange their rank, upgrade level and refinement quality.</summary>
public class TransfusionPanelController : PickerPanel
{
    public ItemContainer itemA = null!;
    public ItemContainer itemB = null!;
    public Label coreCount = null!;
    public GenericButton transfuseButton = null!;
    public Button buyTransfuseCoreButton = null!;
    public Image arrowLeft = null!;
    public Image arrowRight = null!;
    public UiSparks vfx = null!;

    private bool isPointless;

    protected override ItemContainer[] SelectedSlots => [itemA, itemB];

    protected override void SetUpPicker()
    {
        inventoryRenderer.BanTypes([ItemGreaterType.Relic], [HeroTab.InventoryFilter.Relics]);
        ST.CurrencyManager.OnCurrencyChange += CurrencyChanged;
        buyTransfuseCoreButton.Click.Add(() =>
        {
            popUp.Close();
            ST.UIManager.RedirectToStorageExpansion();
        });
        vfx.Object.Active = false;
        itemA.SetEmpty(null);
        itemB.SetEmpty(null);
        UpdateCoreCountText();
    }

    private void CurrencyChanged(CurrencyType currency, long before, long now)
    {
        if (currency == CurrencyType.TransfusionCore)
            UpdateCoreCountText();
    }

    public void UpdateCoreCountText() =>
        coreCount.Text = CraftingTools.Line(CurrencyType.TransfusionCore, ST.CurrencyManager.GetAmount(CurrencyType.TransfusionCore));

    public bool CheckIfPlayerHasCores() => ST.CurrencyManager.CanAffordCurrency(CurrencyType.TransfusionCore, 1);

    public ItemGreaterType? GetCurrentSelectedType() => (itemA.itemData ?? itemB.itemData)?.itemType.Value;

    public bool AreItemsCompatible(ItemGreaterType type) => GetCurrentSelectedType() is not { } current || current == type;

    public override void OnItemSelected(ItemContainer container)
    {
        var item = container.itemData!;
        if (!AreItemsCompatible(item.itemType))
        {
            ST.UIManager.ShowError(ST.Text("transfusion_error"));
            inventoryRenderer.UnSelectItemContainer(item, ignoreEvent: true);
            return;
        }
        var slot = itemA.itemData is null ? itemA : itemB;
        if (slot.itemData is { } before)
            inventoryRenderer.UnSelectItemContainer(before, ignoreEvent: true);
        CraftingTools.Fill(slot, item);
        Changed();
    }

    public override void OnItemUnselected(ItemContainer unselected)
    {
        foreach (var slot in SelectedSlots)
            if (slot.itemData == unselected.itemData)
            {
                CraftingTools.Fill(slot, item: null);
                break;
            }
        Changed();
    }

    protected override void OnClearSelectionClick()
    {
        foreach (var slot in SelectedSlots)
            if (slot.itemData is { } item)
            {
                inventoryRenderer.UnSelectItemContainer(item, ignoreEvent: true);
                CraftingTools.Fill(slot, item: null);
            }
        Changed();
    }

    private void Changed()
    {
        UpdateInventoryFilter();
        UpdateMessage();
    }

    public void UpdateInventoryFilter()
    {
        if (GetCurrentSelectedType() is { } type)
            inventoryRenderer.ChangeFilter(type);
        else
            inventoryRenderer.ChangeFilter(HeroTab.InventoryFilter.All);
    }

    protected override void UpdateMessage()
    {
        bool hasFirst = itemA.itemData is not null, hasSecond = itemB.itemData is not null;
        isPointless = AreAlike;
        bool isReady = hasFirst && hasSecond && !isPointless && CheckIfPlayerHasCores();
        clearSelection.Object.Active = hasFirst || hasSecond;
        transfuseButton.ClearOnClick();
        transfuseButton.SetButtonVisibility(isReady);
        arrowRight.Object.Active = hasFirst;
        arrowLeft.Object.Active = hasSecond;
        foreach (var arrow in (ReadOnlySpan<Image>)[arrowLeft, arrowRight])
        {
            Tweens.Stop(arrow);
            arrow.Color = Color.White;
            if (isReady)
                arrow.TweenColor(ST.Good, 0.5).Loops(-1, LoopMode.BackAndForth);
        }
        if (hasFirst || hasSecond)
            ST.AudioManager.PlaySound("ForgeAddItem");
        if (!hasFirst && !hasSecond)
            ShowMessage("transfusion_select_item", Color.White);
        else if (!hasFirst || !hasSecond)
            ShowMessage("transfusion_select_second_item", Color.White);
        else if (isPointless)
            ShowMessage("transfusion_alike", ST.Bad);
        else if (!isReady)
            ShowMessage("transfusion_cant_afford", ST.Bad);
        else
        {
            ShowMessage("transfusion_ready", ST.Good);
            ST.AudioManager.PlaySound("RefiningLuckBoost");
            transfuseButton.SetButtonTitle($"{ST.Text("transfuse")} {CraftingTools.Line(CurrencyType.TransfusionCore, 1)}");
            transfuseButton.PlainAdd(PerformTransfusion);
        }
    }

    /// <summary>Whether the exchange would change nothing.</summary>
    private bool AreAlike => itemA.itemData is { } a && itemB.itemData is { } b
        && (a.itemGrade.Value, a.upgradeLevel.Value, a.itemRefinementQuality.Value) == (b.itemGrade.Value, b.upgradeLevel.Value, b.itemRefinementQuality.Value);

    // Check every frame, because the player can open the selected items and upgrade them while this window is shown.
    protected override void Frame()
    {
        if (isPointless != AreAlike)
            UpdateMessage();
    }

    protected override void OnInfoButtonClicked() => ST.UIManager.Explain("transfusion", "transfusion_help", 700);

    public void PerformTransfusion()
    {
        if (itemA.itemData is { } a && itemB.itemData is { } b)
            CraftingTools.Confirm(ST.Text("transfusion_confirmation"), 310, CurrencyType.TransfusionCore, 1, () => ConfirmTransfusion(a, b));
    }

    private void ConfirmTransfusion(QVInventory.QVItemData a, QVInventory.QVItemData b)
    {
        foreach (var item in (ReadOnlySpan<QVInventory.QVItemData>)[a, b])
        {
            foreach (var jewel in item.jewels?.ToList() ?? [])
                ST.SaveManager.playerProgressData.jewelsData.UnequipJewel(new() { rank = jewel.rank, family = jewel.family }, item);
            item.jewels = null;
        }
        (a.itemGrade, b.itemGrade) = (b.itemGrade, a.itemGrade);
        (a.upgradeLevel, b.upgradeLevel) = (b.upgradeLevel, a.upgradeLevel);
        (a.itemRefinementQuality, b.itemRefinementQuality) = (b.itemRefinementQuality, a.itemRefinementQuality);
        foreach (var item in (ReadOnlySpan<QVInventory.QVItemData>)[a, b])
        {
            item.ItemDataUpdated();
            Unequip(item);
        }
        ST.SaveManager.ForcedRemoteAndLocalSave();
        // The player has paid, so the exchange takes place even if the window has been closed. The rest is only display.
        if (!this.Alive())
            return;
        CraftingTools.Fill(itemA, a);
        CraftingTools.Fill(itemB, b);
        vfx.Object.Active = false;
        vfx.Object.Active = true;
        CraftingTools.Celebrate();
        ShowMessage("transfusion_success", ST.Good);
        transfuseButton.SetButtonVisibility(false);
    }
}
