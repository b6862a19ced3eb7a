namespace Game;

// The slots of the bag and the stash.
public partial class HeroTab
{
    private readonly HashSet<QVInventory.QVItemData> shown = [], owned = [];
    private ItemContainer? slotTemplate;

    private ItemContainer SlotTemplate =>
        slotTemplate ??= Templates.Get(ST.ContentManager.itemPresentationData.itemContainerPrefab.Key)!.Get<ItemContainer>()!;

    /// <summary>Recreates all slots of the bag.</summary>
    public void SetUpInventory()
    {
        inventoryGrid.Transform.DestroyAllChildren();
        inventoryOnUi.Clear();
        foreach (var item in Inventory.GetInventory())
            AddToBag(item);
    }

    public void UpdateInventory()
    {
        var items = Inventory.GetInventory();
        shown.Clear();
        owned.Clear();
        foreach (var slot in inventoryOnUi)
            shown.Add(slot.itemData!);
        foreach (var item in items)
        {
            owned.Add(item);
            if (!shown.Contains(item))
                AddToBag(item);
        }
        for (int i = inventoryOnUi.Count - 1; i >= 0; i--)
        {
            var slot = inventoryOnUi[i];
            var item = slot.itemData!;
            if (owned.Contains(item))
            {
                slot.Object.Active = IsInBag(item);
                slot.SetData(item);
                slot.CheckNewItemStatus();
                continue;
            }
            slot.Object.Destroy();
            inventoryOnUi.RemoveAt(i);
        }
        OrderInventory(inventoryOnUi, ignoreAnimation: true);
        UpdateCapacityIndicator();
        DoInventoryAdjustmentsRelatedToViewState();
    }

    /// <summary>Updates the bag when the selection for forging or refining has changed.</summary>
    public void UpdateInventoryExternal() => UpdateInventory();

    /// <summary>Moves an item between the bag and the stash. Check whether there is space before calling this.</summary>
    public void MoveItem(QVInventory.QVItemData itemData)
    {
        // Items in the stash can't be equipped.
        if (Inventory.SlotOf(itemData) is { } slot)
            Inventory.UnequipItem(slot, doUpdates: true);
        itemData.isStashed = !itemData.isStashed;
        UpdateContents();
        ST.SaveManager.SavePlayerProgressData();
    }

    /// <summary>Salvages an item, unless this isn't allowed.</summary>
    /// <param name="doWeaponCheck">Whether to keep the hero's last weapon.</param>
    public void SalvageItem(QVInventory.QVItemData itemData, bool updateBadges, bool doWeaponCheck)
    {
        if (!Salvage.Take(itemData, doWeaponCheck))
            return;
        int index = inventoryOnUi.FindLastIndex(slot => slot.itemData == itemData);
        if (index >= 0)
        {
            inventoryOnUi[index].Object.Destroy();
            inventoryOnUi.RemoveAt(index);
        }
        if (!updateBadges)
            return;
        UpdateEquipmentSlotBadges();
        UpdateCapacityIndicator();
        ST.UIManager.footer.OrNull()?.UpdateFooterBadges();
    }

    private static bool IsInBag(QVInventory.QVItemData item) => !item.isEquipped && !item.isStashed;

    private void AddToBag(QVInventory.QVItemData item)
    {
        var slot = SlotTemplate.Instantiate(inventoryGrid.Transform);
        slot.SetData(item);
        slot.Object.Active = IsInBag(item);
        inventoryOnUi.Add(slot);
    }

    private void DoInventoryAdjustmentsRelatedToViewState()
    {
        if (IsHideTestAndTimedItemsState())
            foreach (var slot in inventoryOnUi)
            {
                slot.Object.Active = CanBeCrafted(slot.itemData!);
                if (!slot.Object.Active)
                    continue;
                slot.RemoveOnClick();
                if (currentState == ViewState.Forge)
                    slot.button.Click.Add(() => forging.OrNull()?.ItemSelected(slot, coolDownCheck: true));
                else
                    slot.button.Click.Add(() => refining.OrNull()?.ItemSelected(slot));
            }
        else if (currentState == ViewState.Stash)
            UpdateStash();
        ApplyFilter();
    }

    /// <summary>Returns whether the item can be forged and refined.</summary>
    private static bool CanBeCrafted(QVInventory.QVItemData item) => !item.isTestItem && !item.isTimedItem;

    private void UpdateStash()
    {
        foreach (var slot in inventoryOnUi)
            slot.Object.Active = !slot.itemData!.isStashed;
        UpdateCapacityIndicatorStash();
        shown.Clear();
        foreach (var slot in itemContainersInStash)
            shown.Add(slot.itemData!);
        foreach (var item in Inventory.GetInventory())
        {
            if (!item.isStashed || shown.Contains(item))
                continue;
            var slot = SlotTemplate.Instantiate(stashGrid.Transform);
            slot.SetData(item);
            itemContainersInStash.Add(slot);
        }
        for (int i = itemContainersInStash.Count - 1; i >= 0; i--)
        {
            var slot = itemContainersInStash[i];
            if (slot.itemData!.isStashed && owned.Contains(slot.itemData))
            {
                slot.Object.Active = true;
                slot.SetData(slot.itemData);
                continue;
            }
            slot.Object.Destroy();
            itemContainersInStash.RemoveAt(i);
        }
        OrderInventory(itemContainersInStash, ignoreAnimation: true);
        stashEmpty.Active = itemContainersInStash.Count == 0;
    }

    public void UpdateCapacityIndicator() => ShowCapacity(inventoryCapacityText, Inventory.GetItemCountInBag(), Inventory.inventorySlots);

    public void UpdateCapacityIndicatorStash() => ShowCapacity(stashCapacityText, Inventory.GetItemCountInStash(), Inventory.stashSlots);

    private static void ShowCapacity(Label label, int count, int slots) =>
        label.Text = count >= slots ? $"<color=red>{count} / {slots}</color>" : $"{count} / {slots}";

    public void CheckConsumablesRedBadge() =>
        redConsumables.Active = Inventory.GetConsumableInventory()?.Exists(static consumable => consumable.IsOfUse()) == true;

    public void UpdateConsumablesInventory()
    {
        CheckConsumablesRedBadge();
        if (currentFilter != InventoryFilter.Consumables)
            return;
        consumableInventoryOnUi.Clear();
        consumablesGrid.Transform.DestroyAllChildren();
        foreach (var consumable in Inventory.GetConsumableInventory() ?? [])
        {
            var slot = SlotTemplate.Instantiate(consumablesGrid.Transform);
            slot.SetData(consumable);
            consumableInventoryOnUi.Add(slot);
        }
        bagEmpty.Active = consumableInventoryOnUi.Count == 0;
    }

    /// <summary>Shows a finger that points to the consumables if the player has a new mount, or an item cache before hero level 50.</summary>
    public void ShouldShowConsumableFinger() =>
        consumableButtonFinger.Active = currentFilter != InventoryFilter.Consumables && currentState == ViewState.Inventory
            && Inventory.GetConsumableInventory()?.Exists(static consumable => consumable.consumableType switch
            {
                ConsumableItemType.Mount => consumable.IsOfUse(),
                ConsumableItemType.ItemCache => ST.GameplayManager.playerLevelController.playerLevel < 50,
                _ => false,
            }) == true;
}
