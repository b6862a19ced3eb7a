namespace Game;

/// <summary>The window for extraction, which resets a relic to the lowest rank and refunds the materials for its ranks.</summary>
public class RelicReset : PickerPanel
{
    public ItemContainer selectedRelic = null!;
    public GenericButton extractButton = null!;

    protected override ItemContainer[] SelectedSlots => [selectedRelic];

    private static long Cost => RelicSettings.relicForgingResetCost;

    private static string CostText => CraftingTools.Line(CurrencyType.Gem, Cost);

    protected override void SetUpPicker()
    {
        selectedRelic.SetEmpty(null);
        inventoryRenderer.BanTypes(
            Enum.GetValues<ItemGreaterType>().Where(static type => type != ItemGreaterType.Relic),
            Enum.GetValues<HeroTab.InventoryFilter>().Where(static filter => filter != HeroTab.InventoryFilter.Relics));
    }

    public override void OnItemSelected(ItemContainer container)
    {
        if (selectedRelic.itemData is { } before)
            inventoryRenderer.UnSelectItemContainer(before, ignoreEvent: true);
        CraftingTools.Fill(selectedRelic, container.itemData);
        UpdateMessage();
    }

    public override void OnItemUnselected(ItemContainer unselected)
    {
        if (selectedRelic.itemData != unselected.itemData)
            return;
        CraftingTools.Fill(selectedRelic, item: null);
        UpdateMessage();
    }

    protected override void OnClearSelectionClick()
    {
        if (selectedRelic.itemData is { } relic)
            inventoryRenderer.UnSelectItemContainer(relic, ignoreEvent: false);
    }

    protected override void UpdateMessage()
    {
        var relic = selectedRelic.itemData;
        clearSelection.Object.Active = relic is not null;
        extractButton.ClearOnClick();
        extractButton.SetButtonVisibility(false);
        if (relic is null)
        {
            ShowMessage("extract_select_relic", Color.White);
            return;
        }
        ST.AudioManager.PlaySound("ForgeAddItem");
        if (relic.itemGrade.Value == ItemRank.Basic)
            ShowMessage("extract_relic_at_basic", ST.Bad);
        else if (!ST.CurrencyManager.CanAffordCurrency(CurrencyType.Gem, Cost))
            ShowMessage("extract_relic_cost", ST.Bad, $"{ST.FormatNumber(Cost)} <sprite name=\"{ST.CurrencyManager.GetCurrencyTag(CurrencyType.Gem)}\">");
        else
        {
            ShowMessage("extract_relic_ready", ST.Good);
            ST.AudioManager.PlaySound("RefiningLuckBoost");
            extractButton.SetButtonTitle($"{ST.Text("extract")} {CostText}");
            extractButton.SetButtonVisibility(true);
            extractButton.PlainAdd(PerformExtract);
        }
    }

    protected override void OnInfoButtonClicked() => ST.UIManager.Explain("extract_relic", "extract_relic_info", 500);

    public void PerformExtract()
    {
        if (selectedRelic.itemData is not { } relic)
            return;
        string refund = "";
        int count = 0;
        foreach (var (currency, amount) in GameProgressConfig.GetSalvageReturn(relic).ForgingMaterialReward)
            refund += $"<sprite name=\"{ST.CurrencyManager.GetCurrencyTag(currency)}\"> x {ST.FormatNumber(amount)}{(++count % 3 == 0 ? "\n" : " ")}";
        CraftingTools.Confirm(
            $"{ST.Text("extract_relic_confirmation", CostText)}<br><br>{ST.Text("you_will_receive")}<br>{refund}", 600,
            CurrencyType.Gem, Cost, () => ConfirmTransfusion(relic));
    }

    private void ConfirmTransfusion(QVInventory.QVItemData relic)
    {
        Unequip(relic);
        foreach (var (currency, amount) in GameProgressConfig.GetSalvageReturn(relic).ForgingMaterialReward)
            ST.CurrencyManager.AddAmount(currency, amount);
        relic.itemGrade = ItemRank.Basic;
        ST.SaveManager.ForcedRemoteAndLocalSave();
        relic.ItemDataUpdated();
        // The player has paid, so the relic is reset even if the window has been closed. The rest is only display.
        if (!this.Alive())
            return;
        CraftingTools.Fill(selectedRelic, relic);
        CraftingTools.Celebrate();
        ShowMessage("success", ST.Good);
        extractButton.SetButtonVisibility(false);
    }
}
