namespace Game;

// The hero's equipment and stats, and the windows with more details.
public partial class HeroTab
{
    public void UpdateItemSlots()
    {
        foreach (var (equipmentSlot, slot) in equipmentSlotsOnUi)
        {
            slot.isEquipmentSlot = true;
            if (Inventory.activeEquipment.GetValueOrDefault(equipmentSlot) is { } item)
                slot.SetData(item);
            else
                slot.SetEmpty(equipmentSlot);
        }
    }

    public void UpdateEquipmentSlotBadges()
    {
        foreach (var slot in equipmentSlotsOnUi.Values)
            slot.ShouldShowRedBadge();
    }

    public void OnPlayerItemChange(EquipmentSlot slot, QVInventory.QVItemData itemData) =>
        equipmentSlotsOnUi[slot].ItemChangedEffect(0.15f, changeSibling: true);

    /// <summary>Updates the displayed hero power and health. Calls within the same frame are combined.</summary>
    public void UpdatePlayerInfo()
    {
        this.OnceSoon(() => charMainStats.Text = $"<sprite name=\"heroPower\"> {ST.GameplayManager.GetCachedAttackPowerText()}"
            + $"    <sprite index=3> {ST.FormatNumber(MathF.Round(Player.stats.GetActualStatCapped(Stat.MaxHp)), ignoreDecimalsBelow1k: true)}");
    }

    public void OnHeroPowerChange(int before, int after) => UpdatePlayerInfo();

    public void OnStatChange(Stat type, float before, float after)
    {
        if (type == Stat.MaxHp && before != after)
            UpdatePlayerInfo();
    }

    /// <summary>Shows the loadout button if the main menu offers loadouts.</summary>
    public void UpdateLoadoutButton()
    {
        bool isOpen = currentState == ViewState.Inventory && ST.UIManager.MainMenuView.OrNull()?.IsRequirementsMetForButton(MenuButtonType.Loadout) == true;
        loadoutButton.Object.Active = isOpen;
        loadoutButton.Click.Clear();
        if (isOpen)
            loadoutButton.Click.Add(ST.UIManager.OpenLoadoutPanel);
    }

    /// <summary>Opens the vendor who exchanges materials: for refining if the refining view is open, otherwise for forging.</summary>
    public void OpenExchangeMaterialsVendor() => ST.UIManager.OpenVendorWindow(
        currentState == ViewState.Refining ? VendorType.RefiningMaterialExchange : VendorType.ForgingMaterialExchange).Forget();

    public void OnCharStatsButtonClicked() => ST.UIManager.OpenCharStatsWindow();

    public void OnResourcesButtonClicked() => ST.UIManager.OpenResourcesWindow();

    public void OnHeroPowerPopUpClicked()
    {
        var account = ST.SaveManager.playerAccountData;
        ST.UIManager.OpenHeroPowerPopUp(account.lastHeroPower, account.maxHeroPower);
    }
}
