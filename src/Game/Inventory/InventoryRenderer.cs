using static Game.HeroTab;

namespace Game;

/// <summary>Lets the player select items and currencies in other windows, such as those for crafting.</summary>
public partial class InventoryRenderer : Component
{
    public enum InventoryContentType
    {
        Item = 0,
        Currency = 1,
    }

    public enum InventoryRenderType
    {
        /// <summary>A click opens the item's details.</summary>
        ViewItem = 0,

        /// <summary>A click selects the item or deselects it.</summary>
        Selection = 1,
    }

    private const string RenderTag = "UpdateRenderType";

    public GenericButton filterButtonPrefab = null!;
    public RectTransform filterButtonsParent = null!;
    public GridGroup inventoryGridItems = null!;
    public GridGroup inventoryGridResources = null!;
    public SceneObject emptyLine = null!;

    /// <summary>The button of each filter.</summary>
    public OrderedDictionary<InventoryFilter, GenericButton> filterButtons = [];

    public GenericButton orderButton = null!;
    public GenericButton changeContentButton = null!;
    public Image orderByIcon = null!;
    public Label orderByText = null!;

    [NotAuthored] public readonly List<QVInventory.QVItemData> selectedItems = [];
    [NotAuthored] public readonly List<ItemContainer> selectedContainers = [];

    private readonly List<ItemContainer> _inventoryOnUiItems = [], _inventoryOnUiCurrency = [];
    private readonly HashSet<ItemGreaterType> bannedItemGreaterTypes = [];
    private readonly HashSet<InventoryFilter> bannedFilters = [];
    private InventoryFilter currentFilter;
    private InventoryRenderType renderType;
    private InventoryContentType contentType;
    private bool isSetUp, inventoryItemsSetUp, showItemsOverlay;

    public Event<InventoryContentType> OnTabChanged = new();
    public Event<ItemContainer> OnItemSelected = new();
    public Event<ItemContainer> OnItemUnselected = new();

    /// <summary>Raised when an item has changed and the list has been updated. The player can change selected items as well.</summary>
    public Event OnItemChanged = new();

    public GridGroup inventoryGrid => contentType == InventoryContentType.Item ? inventoryGridItems : inventoryGridResources;

    public List<ItemContainer> inventoryOnUi => contentType == InventoryContentType.Item ? _inventoryOnUiItems : _inventoryOnUiCurrency;

    private static QVInventory Inventory => ST.GameplayManager.player.inventory;

    /// <summary>Initializes the component. Only the first call does anything.</summary>
    /// <param name="currencies">The currencies on the second tab, or null to hide that tab.</param>
    public void SetContentType(InventoryContentType content, InventoryRenderType render, List<CurrencyViewData>? currencies, bool showItemsOverlay)
    {
        if (isSetUp)
            return;
        renderType = render;
        contentType = content;
        this.showItemsOverlay = showItemsOverlay;
        currencyTypes = currencies ?? [];
        changeContentButton.Object.Active = currencies is not null;
        orderButton.button.Click.Add(OnOrderButtonClicked);
        changeContentButton.button.Click.Add(OnChangeContentButtonClicked);
        foreach (var (filter, button) in filterButtons)
            button.button.Click.Add(() => FilterButtonClicked(filter));
        AddCurrencyFilters();
        filterButtons[InventoryFilter.All].SetButtonGenericType(ButtonGenericTypes.Neutral);
        isSetUp = true;
        Subscribe();
        ShowTab();
    }

    protected override void Activated()
    {
        if (!isSetUp)
            return;
        UpdateExternal();
        Subscribe();
    }

    private void Subscribe()
    {
        ST.GameplayManager.OnItemSalvaged.While(this, UpdateExternal);
        ST.GameplayManager.OnItemChanged.While(this, ItemChanged);
        Inventory.OnItemRemoved.While(this, ItemRemoved);
        ST.ContentManager.OnItemExpired.While(this, ItemExpired);
        ST.CurrencyManager.OnCurrencyChange.While(this, CurrencyChanged);
    }

    private void ItemChanged(QVInventory.QVItemData item)
    {
        UpdateExternal();
        OnItemChanged.Raise();
    }

    private void ItemExpired(QVInventory.QVItemData item) => UpdateExternal();

    /// <summary>Deselects the item, even while the tab with currencies is open.</summary>
    private void ItemRemoved(QVInventory.QVItemData item) => UnSelectItemContainer(item, ignoreEvent: false);

    public void ShowItemTab() => Show(InventoryContentType.Item);

    public void ShowCurrencyTab() => Show(InventoryContentType.Currency);

    private void OnChangeContentButtonClicked() =>
        Show(contentType == InventoryContentType.Item ? InventoryContentType.Currency : InventoryContentType.Item);

    private void Show(InventoryContentType tab)
    {
        contentType = tab;
        if (!isSetUp)
            return;
        ShowTab();
        OnTabChanged.Raise(tab);
    }

    private void ShowTab()
    {
        bool showsItems = contentType == InventoryContentType.Item;
        changeContentButton.SetButtonTitle(ST.Text(showsItems ? "resources" : "items"));
        changeContentButton.SetButtonGenericType(showsItems ? ButtonGenericTypes.Yellow : ButtonGenericTypes.Negative);
        inventoryGridItems.Object.Active = orderButton.Object.Active = showsItems;
        inventoryGridResources.Object.Active = !showsItems;
        foreach (var button in currencyFiltersButtons.Values)
            button.Object.Active = !showsItems;
        UpdateExternal();
    }

    /// <summary>Updates the slots of the current tab after the player's items or currencies have changed.</summary>
    public void UpdateExternal()
    {
        if (!isSetUp)
            return;
        if (contentType == InventoryContentType.Item)
            UpdateInventoryForItems();
        else
            UpdateInventoryForCurrency();
        ApplyFilter();
        this.StopCall(RenderTag);
        this.CallAfterStringTag(() => inventoryOnUi.ForEach(Render), 0, RenderTag, isTimeScaleDependent: false);
    }

    private void UpdateInventoryForItems()
    {
        var owned = Inventory.GetInventory().Where(static item => !item.isTestItem && !item.isTimedItem).ToHashSet();
        for (int i = _inventoryOnUiItems.Count - 1; i >= 0; i--)
        {
            var slot = _inventoryOnUiItems[i];
            // Items that remain in the set afterward don't have a slot yet.
            if (owned.Remove(slot.itemData!))
                continue;
            UnSelectItemContainer(slot.itemData!, ignoreEvent: false);
            _inventoryOnUiItems.RemoveAt(i);
            slot.Object.Destroy();
        }
        foreach (var item in owned)
        {
            var slot = AddSlot();
            slot.SetData(item);
            slot.opensOnOverlay = showItemsOverlay;
        }
        if (inventoryItemsSetUp)
            _inventoryOnUiItems.ForEach(static slot => slot.CheckNewItemStatus());
        inventoryItemsSetUp = true;
        OrderInventory(ignoreAnimation: true);
    }

    private ItemContainer AddSlot()
    {
        var slot = ItemContainer.AddTo(inventoryGrid.Transform);
        inventoryOnUi.Add(slot);
        return slot;
    }

    private void Render(ItemContainer slot)
    {
        bool isSelected;
        if (slot.itemData is { } item)
        {
            slot.SetData(item);
            isSelected = selectedItems.Contains(item);
        }
        else
        {
            if (ST.CurrencyManager.GetAmount(slot.currencyData) < 1)
                return;
            slot.SetData(slot.currencyData, AmountOn(slot.currencyData));
            isSelected = selectedContainers.Contains(slot);
        }
        slot.HideBadges();
        if (renderType != InventoryRenderType.Selection)
            return;
        slot.RemoveSubscriptions();
        slot.RemoveOnClick();
        slot.button.Click.Add(() => OnItemClicked(slot));
        slot.button.IsToggle = true;
        slot.SelectedForInteraction(isSelected);
    }

    // Any number of slots can be selected. The window that contains this component must limit the selection.

    private void OnItemClicked(ItemContainer slot)
    {
        if (slot.itemData is { } item)
            Toggle(selectedItems, item, slot);
        else if (ST.CurrencyManager.GetAmount(slot.currencyData) >= 1)
            Toggle(selectedContainers, slot, slot);
    }

    private void Toggle<T>(List<T> selection, T element, ItemContainer slot)
    {
        if (selection.Remove(element))
        {
            slot.SelectedForInteraction(false);
            OnItemUnselected.Raise(slot);
            return;
        }
        Select(selection, element, slot);
    }

    private void Select<T>(List<T> selection, T element, ItemContainer slot)
    {
        selection.Add(element);
        slot.SelectedForInteraction(true);
        OnItemSelected.Raise(slot);
    }

    public void SelectItemContainer(QVInventory.QVItemData item)
    {
        if (!selectedItems.Contains(item) && _inventoryOnUiItems.Find(slot => slot.itemData == item) is { } slot)
            Select(selectedItems, item, slot);
    }

    public void UnSelectItemContainer(QVInventory.QVItemData item, bool ignoreEvent)
    {
        if (!selectedItems.Contains(item) || _inventoryOnUiItems.Find(slot => slot.itemData == item) is not { } slot)
            return;
        selectedItems.Remove(item);
        slot.SelectedForInteraction(false);
        if (!ignoreEvent)
            OnItemUnselected.Raise(slot);
    }

    public void ChangeFilter(ItemGreaterType itemType) => FilterButtonClicked(itemType switch
    {
        ItemGreaterType.Weapon => InventoryFilter.Weapons,
        ItemGreaterType.Armor => InventoryFilter.Armors,
        ItemGreaterType.Jewelry => InventoryFilter.Jewelry,
        ItemGreaterType.Trinket => InventoryFilter.Trinkets,
        ItemGreaterType.Follower => InventoryFilter.Pets,
        ItemGreaterType.Resource => InventoryFilter.Consumables,
        ItemGreaterType.Relic => InventoryFilter.Relics,
        _ => throw new ArgumentOutOfRangeException(nameof(itemType), itemType, null),
    });

    public void ChangeFilter(InventoryFilter filter) => FilterButtonClicked(filter);

    public void BanTypes(IEnumerable<ItemGreaterType> types, IEnumerable<InventoryFilter> filters)
    {
        bannedItemGreaterTypes.UnionWith(types);
        bannedFilters.UnionWith(filters);
        ApplyFilter();
    }

    private void FilterButtonClicked(InventoryFilter filter)
    {
        if (filter == currentFilter)
            return;
        ST.AudioManager.PlaySound("ClickSound", isForced: true);
        Mark(currentFilter, ButtonGenericTypes.Default);
        Mark(currentFilter = filter, ButtonGenericTypes.Neutral);
        ApplyFilter();

        void Mark(InventoryFilter marked, ButtonGenericTypes style)
        {
            if (filterButtons.TryGetValue(marked, out var button))
                button.SetButtonGenericType(style);
        }
    }

    private void ApplyFilter()
    {
        foreach (var slot in _inventoryOnUiItems)
            slot.Object.Active = IsShown(slot.itemData!);
        foreach (var (filter, button) in filterButtons)
            button.Object.Active = contentType == InventoryContentType.Item && !bannedFilters.Contains(filter);
        if (bannedFilters.Contains(currentFilter))
            FilterButtonClicked(InventoryFilter.All);
        UpdateEmptyText();
    }

    private void UpdateEmptyText() => emptyLine.Active = !inventoryOnUi.Exists(static slot => slot.Object.Active);

    private bool IsShown(QVInventory.QVItemData item) => !bannedItemGreaterTypes.Contains(item.itemType) && Matches(item, currentFilter);

    private void OnOrderButtonClicked()
    {
        ChooseNextOrder(orderByIcon.Transform);
        OrderInventory(ignoreAnimation: false);
        ST.SaveManager.SaveOptions();
    }

    private void OrderInventory(bool ignoreAnimation) => SortSlots(_inventoryOnUiItems, orderByText, ignoreAnimation);
}
