namespace Game;

/// <summary>A window that works on items which the player picks from his own.</summary>
public abstract partial class PickerPanel : Component
{
    public GenericPopUpBehaviour popUp = null!;
    public InventoryRenderer inventoryRenderer = null!;
    public Label message = null!;
    public Button clearSelection = null!;
    public Button infoButton = null!;

    /// <summary>Before the first choice; bans what it can't work on.</summary>
    protected abstract void SetUpPicker();

    public abstract void OnItemSelected(ItemContainer selected);

    public abstract void OnItemUnselected(ItemContainer unselected);

    /// <summary>Says what comes next, and shows what can be done.</summary>
    protected abstract void UpdateMessage();

    protected abstract void OnClearSelectionClick();

    protected abstract void OnInfoButtonClicked();

    protected override void Started()
    {
        inventoryRenderer.SetContentType(InventoryRenderer.InventoryContentType.Item, InventoryRenderer.InventoryRenderType.Selection, null, false);
        SetUpPicker();
        inventoryRenderer.OnItemSelected += OnItemSelected;
        inventoryRenderer.OnItemUnselected += OnItemUnselected;
        clearSelection.Click.Add(OnClearSelectionClick);
        infoButton.Click.Add(OnInfoButtonClicked);
        ST.AudioManager.PlaySound("ForgeFurnace");
        UpdateMessage();
    }

    protected override void Deactivated()
    {
        inventoryRenderer.OnItemSelected -= OnItemSelected;
        inventoryRenderer.OnItemUnselected -= OnItemUnselected;
    }

    protected void Say(string key, Color color, params object[] arguments)
    {
        message.Text = ST.Text(key, arguments);
        message.Color = color;
    }

    /// <summary>Takes it off the hero, wherever he wears it.</summary>
    protected static void Unequip(QVInventory.QVItemData item)
    {
        var inventory = ST.GameplayManager.player.inventory;
        foreach (var slot in inventory.activeEquipment.Where(worn => worn.Value == item).Select(static worn => worn.Key).ToList())
            inventory.UnequipItem(slot, true);
    }
}
