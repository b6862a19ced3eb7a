namespace Game;

// The tab with currencies.
public partial class InventoryRenderer
{
    public enum CurrencyViewType
    {
        Stacked = 0,

        /// <summary>One slot for each unit, up to a maximum.</summary>
        Separated = 1,
    }

    public sealed record CurrencyViewData(CurrencyType currencyType, CurrencyViewType viewType, int separatedAmount = 1);

    private readonly Dictionary<CurrencyType, GenericButton> currencyFiltersButtons = [];
    private List<CurrencyViewData> currencyTypes = [];
    private CurrencyType currentFilterCurrency;

    private CurrencyViewData? ViewOf(CurrencyType currency) => currencyTypes.Find(view => view.currencyType == currency);

    private long AmountOn(CurrencyType currency) =>
        ViewOf(currency)?.viewType == CurrencyViewType.Separated ? 1 : ST.CurrencyManager.GetAmount(currency);

    private void CurrencyChanged(CurrencyType currency, long before, long now)
    {
        if (contentType == InventoryContentType.Currency && ViewOf(currency) is not null)
            UpdateExternal();
    }

    private void AddCurrencyFilters()
    {
        if (currencyTypes.Count == 0)
            return;
        Add(CurrencyType.None, ST.Text("all"), ButtonGenericTypes.Neutral);
        foreach (var view in currencyTypes)
            Add(view.currencyType, "", ButtonGenericTypes.Default);

        void Add(CurrencyType currency, string title, ButtonGenericTypes style)
        {
            var button = filterButtonPrefab.Instantiate(filterButtonsParent);
            button.SetButtonTitle(title);
            button.SetButtonGenericType(style);
            var icon = button.Object.Find("Image")!.Get<Image>()!;
            icon.Object.Active = currency != CurrencyType.None;
            if (icon.Object.Active)
                icon.Sprite = ST.CurrencyManager.GetCurrencyData(currency).icon;
            button.button.Click.Add(() => FilterButtonClicked(currency));
            currencyFiltersButtons[currency] = button;
        }
    }

    private void FilterButtonClicked(CurrencyType currency)
    {
        if (currency == currentFilterCurrency)
            return;
        currencyFiltersButtons[currentFilterCurrency].SetButtonGenericType(ButtonGenericTypes.Default);
        currencyFiltersButtons[currency].SetButtonGenericType(ButtonGenericTypes.Neutral);
        currentFilterCurrency = currency;
        foreach (var slot in _inventoryOnUiCurrency)
            slot.Object.Active = IsShown(slot.currencyData.Value);
        UpdateEmptyText();
    }

    private bool IsShown(CurrencyType currency) => currentFilterCurrency == CurrencyType.None || currentFilterCurrency == currency;

    private void UpdateInventoryForCurrency()
    {
        foreach (var view in currencyTypes)
        {
            var slots = _inventoryOnUiCurrency.FindAll(slot => slot.currencyData.Value == view.currencyType);
            long count = Math.Min(ST.CurrencyManager.GetAmount(view.currencyType), view.viewType == CurrencyViewType.Separated ? view.separatedAmount : 1);
            for (int i = slots.Count; i < count; i++)
            {
                var slot = AddSlot();
                slot.SetData(view.currencyType, AmountOn(view.currencyType));
                slot.Object.Active = IsShown(view.currencyType);
            }
            for (int i = 0; i < slots.Count - count; i++)
            {
                UnSelectItemContainer(slots[i], ignoreEvent: false);
                _inventoryOnUiCurrency.Remove(slots[i]);
                slots[i].Object.Destroy();
            }
        }
    }

    /// <summary>Selects a slot with this currency. Does nothing if all of them are selected.</summary>
    public void TrySelectContainer(CurrencyType currency)
    {
        if (_inventoryOnUiCurrency.Find(slot => slot.currencyData.Value == currency && !selectedContainers.Contains(slot)) is { } slot)
            Select(selectedContainers, slot, slot);
    }

    /// <summary>Deselects a slot. If the currency is stacked, another slot with the same currency can be passed instead.</summary>
    public void UnSelectItemContainer(ItemContainer slot, bool ignoreEvent)
    {
        if (!selectedContainers.Contains(slot))
        {
            if (ViewOf(slot.currencyData) is not { viewType: CurrencyViewType.Stacked }
                || _inventoryOnUiCurrency.Find(other => other.currencyData.Value == slot.currencyData.Value) is not { } stacked)
                return;
            slot = stacked;
        }
        selectedContainers.Remove(slot);
        slot.SelectedForInteraction(false);
        if (!ignoreEvent)
            OnItemUnselected.Raise(slot);
    }
}
