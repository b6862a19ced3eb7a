namespace Game;

// Filtering and sorting items.
public partial class HeroTab
{
    public enum InventoryFilter
    {
        All = 0,
        Weapons = 1,
        Armors = 2,
        Jewelry = 3,
        Pets = 4,
        Trinkets = 5,
        Consumables = 6,
        Equipped = 7,
        Relics = 8,
    }

    /// <summary>Sort orders for items.</summary>
    public enum InventoryOrder
    {
        OrderByRank = 0,
        OrderByType = 1,
        OrderByLevel = 2,
        OrderBySecure = 3,
        OrderByRankPower = 4,
        OrderBySetType = 5,
        OrderByRefine = 6,
    }

    private (InventoryFilter Filter, GenericButton Button)[] Filters() =>
    [
        (InventoryFilter.All, filterButtons.all), (InventoryFilter.Weapons, filterButtons.weapons), (InventoryFilter.Equipped, filterButtons.equipped),
        (InventoryFilter.Armors, filterButtons.armors), (InventoryFilter.Jewelry, filterButtons.jewelry), (InventoryFilter.Pets, filterButtons.pets),
        (InventoryFilter.Trinkets, filterButtons.trinkets), (InventoryFilter.Consumables, filterButtons.consumables),
        (InventoryFilter.Relics, filterButtons.relics),
    ];

    /// <summary>Shows or hides the item filters and the sort button. They are hidden while the refining view shows materials.</summary>
    internal void ShowItemFilters(bool show)
    {
        foreach (var (filter, button) in Filters())
            if (filter is not (InventoryFilter.Consumables or InventoryFilter.Relics))
                button.SetButtonVisibility(show);
        buttons.buttonOrder.SetButtonVisibility(show);
    }

    public void FilterButtonClicked(InventoryFilter filterIndex)
    {
        foreach (var (_, button) in Filters())
            button.SetButtonGenericType(ButtonGenericTypes.Default);
        ST.AudioManager.PlaySound("ClickSound", isForced: true);
        UpdateFilter(filterIndex);
    }

    /// <summary>Activates a filter, or turns it off if it is already active.</summary>
    public void UpdateFilter(InventoryFilter newFilter)
    {
        currentFilter = newFilter == currentFilter ? InventoryFilter.All : newFilter;
        if (currentFilter == InventoryFilter.Consumables)
            UpdateConsumablesInventory();
        ApplyFilter();
    }

    public void ApplyFilter()
    {
        ShouldShowConsumableFinger();
        Array.Find(Filters(), entry => entry.Filter == currentFilter).Button.SetButtonGenericType(ButtonGenericTypes.Neutral);
        bool showsConsumables = currentFilter == InventoryFilter.Consumables;
        inventoryGrid.Object.Active = !showsConsumables;
        consumablesGrid.Object.Active = showsConsumables;
        if (showsConsumables)
            return;
        foreach (var slot in inventoryOnUi)
            slot.Object.Active = IsListed(slot.itemData!) && Matches(slot.itemData!, currentFilter);
        bagEmpty.Active = refining.OrNull()?.viewingMaterials != true && !inventoryOnUi.Exists(static slot => slot.Object.Active);
        if (currentState == ViewState.Stash)
            foreach (var slot in itemContainersInStash)
                slot.Object.Active = slot.itemData!.isStashed && Matches(slot.itemData, currentFilter);
    }

    /// <summary>Returns whether the current view lists the item, regardless of the filter.</summary>
    private bool IsListed(QVInventory.QVItemData item) => currentState switch
    {
        ViewState.Inventory => IsInBag(item),
        ViewState.Stash => !item.isStashed,
        ViewState.Forge => CanBeCrafted(item),
        ViewState.Refining => refining.OrNull()?.viewingMaterials != true && CanBeCrafted(item) && item.itemType != ItemGreaterType.Relic,
        _ => true,
    };

    internal static bool Matches(QVInventory.QVItemData item, InventoryFilter filter) => filter switch
    {
        InventoryFilter.Weapons => item.itemType == ItemGreaterType.Weapon,
        InventoryFilter.Armors => item.itemType == ItemGreaterType.Armor,
        InventoryFilter.Jewelry => item.itemType == ItemGreaterType.Jewelry,
        InventoryFilter.Pets => item.itemType == ItemGreaterType.Follower,
        InventoryFilter.Trinkets => item.itemType == ItemGreaterType.Trinket,
        InventoryFilter.Relics => item.itemType == ItemGreaterType.Relic,
        InventoryFilter.Equipped => item.isEquipped,
        InventoryFilter.Consumables => false,
        _ => true,
    };

    /// <summary>Selects the next sort order and rotates the icon of its button.</summary>
    internal static void ChooseNextOrder(Transform icon)
    {
        var options = SaveManager.options;
        options.inventoryOrder = (InventoryOrder)(((int)options.KnownOrder + 1) % Enum.GetValues<InventoryOrder>().Length);
        Tweens.Stop(icon);
        // Reset the rotation first. Otherwise a click during the animation would leave the icon at an angle.
        icon.LocalRotation = System.Numerics.Quaternion.Identity;
        icon.TweenLocalRotation(new(0, 0, 180), 0.75, TurnMode.Added).Ease(Ease.OutBack);
    }

    public void OnOrderButtonClicked()
    {
        ChooseNextOrder(orderByIcon.Transform);
        OrderInventory(inventoryOnUi, ignoreAnimation: false);
        if (currentState == ViewState.Stash)
            OrderInventory(itemContainersInStash, ignoreAnimation: false);
        ST.SaveManager.SaveOptions();
    }

    public void OrderInventory(List<ItemContainer> orderList, bool ignoreAnimation) => SortSlots(orderList, orderByText, ignoreAnimation);

    /// <summary>Sorts the slots in their grid in the order that the player has chosen, and shows this order. Doesn't change the list.</summary>
    internal static void SortSlots(List<ItemContainer> slots, Label orderText, bool ignoreAnimation)
    {
        var order = SaveManager.options.KnownOrder;
        orderText.Text = ST.Text($"order_by_{order}");
        if (!ignoreAnimation)
            ST.AudioManager.PlaySound("OrderInventory");
        int animated = 0;
        var sorted = Sorted(slots, static slot => slot.itemData!, order);
        for (int i = 0; i < sorted.Length; i++)
        {
            var slot = sorted[i].Transform;
            // Animate only visible slots. A slot remembers its scale when it is first shown, so it must have its normal size then.
            if (!ignoreAnimation && sorted[i].Object.Active)
            {
                Tweens.Stop(slot);
                slot.TweenScale(1, 0.35).From(0).Delay(animated++ * 0.015).Ease(Ease.OutBack);
            }
            slot.SiblingIndex = i;
        }
    }

    /// <summary>Returns the elements in descending order. Equal elements keep their order.</summary>
    internal static T[] Sorted<T>(List<T> elements, Func<T, QVInventory.QVItemData> itemOf, InventoryOrder order) =>
        [.. elements.OrderByDescending(element => KeyOf(itemOf(element), order), Comparer<float[]>.Create(static (a, b) => a.AsSpan().SequenceCompareTo(b)))];

    /// <summary>Returns the values by which an item is sorted, most important first.</summary>
    private static float[] KeyOf(QVInventory.QVItemData item, InventoryOrder order)
    {
        int rank = (int)item.itemGrade.Value, type = (int)item.itemType.Value, level = item.upgradeLevel, id = item.itemId;
        switch (order)
        {
            case InventoryOrder.OrderByType:
                return [type, rank, level, id];
            case InventoryOrder.OrderByLevel:
                return [level, rank, type, id];
            case InventoryOrder.OrderBySecure:
                return [item.isSecured ? 1 : 0, rank, level, type, id];
            case InventoryOrder.OrderByRankPower:
                return [item.rankRoll, rank, type, id];
            case InventoryOrder.OrderByRefine:
                return [(int)item.itemRefinementQuality.Value, rank, type, id];
            case InventoryOrder.OrderBySetType:
                // Armor comes first, sorted by set, then by rank, then from head to feet.
                bool isArmor = item.itemType == ItemGreaterType.Armor;
                int slotOrder = ST.ContentManager.GetItemData(id)?.itemSlot switch
                {
                    EquipmentSlot.Head => 7,
                    EquipmentSlot.Shoulder => 6,
                    EquipmentSlot.Chest => 5,
                    EquipmentSlot.Gloves => 4,
                    EquipmentSlot.Pants => 3,
                    EquipmentSlot.Boots => 2,
                    EquipmentSlot.Back => 1,
                    _ => 8,
                };
                return [isArmor ? 1 : 0, (int)ST.ContentManager.GetSetType(id), rank, slotOrder, item.rankRoll, level, id];
            default:
                return [rank, level, type, id];
        }
    }
}
