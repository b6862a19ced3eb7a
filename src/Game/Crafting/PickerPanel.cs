namespace Game;

/// <summary>Base class of windows in which the player selects some of their items.</summary>
public abstract class PickerPanel : Component
{
    public GenericPopUpBehaviour popUp = null!;
    public InventoryRenderer inventoryRenderer = null!;
    public Label message = null!;
    public Button clearSelection = null!;
    public Button infoButton = null!;

    /// <summary>Slots for the selected items.</summary>
    protected abstract ItemContainer[] SelectedSlots { get; }

    /// <summary>Initializes the window, and excludes items that can't be selected.</summary>
    protected abstract void SetUpPicker();

    public abstract void OnItemSelected(ItemContainer container);

    public abstract void OnItemUnselected(ItemContainer unselected);

    /// <summary>Updates the message about the next step, and the buttons.</summary>
    protected abstract void UpdateMessage();

    protected abstract void OnClearSelectionClick();

    protected abstract void OnInfoButtonClicked();

    protected override void FirstFrame()
    {
        inventoryRenderer.SetContentType(
            InventoryRenderer.InventoryContentType.Item, InventoryRenderer.InventoryRenderType.Selection, currencies: null, showItemsOverlay: false);
        SetUpPicker();
        inventoryRenderer.OnItemSelected += OnItemSelected;
        inventoryRenderer.OnItemUnselected += OnItemUnselected;
        inventoryRenderer.OnItemChanged += ShowChanges;
        clearSelection.Click.Add(OnClearSelectionClick);
        infoButton.Click.Add(OnInfoButtonClicked);
        ST.AudioManager.PlaySound("ForgeFurnace");
        UpdateMessage();
    }

    private void ShowChanges()
    {
        foreach (var slot in SelectedSlots)
            if (slot.itemData is { } item)
                CraftingTools.Fill(slot, item);
    }

    protected void ShowMessage(string key, Color color, params object[] arguments)
    {
        message.Text = ST.Text(key, arguments);
        message.Color = color;
    }

    /// <summary>Unequips an item from all slots that contain it.</summary>
    protected static void Unequip(QVInventory.QVItemData item)
    {
        var inventory = ST.GameplayManager.player.inventory;
        foreach (var slot in inventory.activeEquipment.Where(entry => entry.Value == item).Select(static entry => entry.Key).ToList())
            inventory.UnequipItem(slot, doUpdates: true);
    }
}
