namespace Game;

/// <summary>The wallet: it alone changes amounts.</summary>
public partial class CurrencyManager : Component
{
    protected override void Created() => RootManager.currencyManager = this;

    /// <summary>Currency, old and new amount.</summary>
    public event Action<CurrencyType, long, long>? OnCurrencyChange;

    public bool CanAffordCurrency(CurrencyType type, long value) => type == CurrencyType.None || GetAmount(type) >= value;

    /// <summary>Never below 0.</summary>
    [NotBuilt]
    public void RemoveAmount(CurrencyType type, long amountToRemove) => OnCurrencyChange?.Invoke(type, 0, 0);

    [NotBuilt]
    public bool IsCurrencyCapped(CurrencyType type)
    {
        NotBuilt.Report();
        return false;
    }

    [NotBuilt]
    public CurrencyDatabase.GameCurrency GetCurrencyData(CurrencyType type)
    {
        NotBuilt.Report();
        return new();
    }

    [NotBuilt]
    public Sprite? GetCurrencyIcon(CurrencyType type)
    {
        NotBuilt.Report();
        return null;
    }

    /// <summary>Name of the currency's picture inside texts.</summary>
    [NotBuilt]
    public string GetCurrencyTag(CurrencyType type)
    {
        NotBuilt.Report();
        return type.ToString();
    }

    [NotBuilt]
    public string GetCurrencyName(CurrencyType type, int amount)
    {
        NotBuilt.Report();
        return type.ToString();
    }

    [NotBuilt]
    public string GetCurrencyDesc(CurrencyType type)
    {
        NotBuilt.Report();
        return type.ToString();
    }

    [NotBuilt]
    public long GetAmount(CurrencyType type)
    {
        NotBuilt.Report();
        return 0;
    }
}
