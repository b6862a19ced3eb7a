namespace Game;

/// <summary>The window that lists the player's currencies and materials.</summary>
public class ResourcesWindow : PanelWindow
{
    public Image glowBg = null!;
    public RectTransform resourceContainer = null!;
    public StatLineController currencyLinePrefab = null!;

    /// <summary>Color of amounts that are below the currency's cap.</summary>
    public Color defaultColor = new(1, 0.775f, 0.6f);

    protected override Pace Motion => Pace.Quick;

    protected override string? CloseSound => null;

    protected override string? TouchSound => "ButtonNegative";

    protected override void Opening() => UpdateContent();

    protected override void Grow()
    {
        ST.AudioManager.PlaySound("ItemPopUp");
        groupRect.Squash(0.05f, 0.074);
    }

    public void UpdateContent()
    {
        AddCurrency(CurrencyManager.mainCurrencies);
        AddCurrency(CurrencyManager.scrollTypes);
        AddCurrency(CurrencyManager.forgingCurrencies);
        AddCurrency(CurrencyManager.refinementCurrencies);
    }

    private void AddCurrency(CurrencyType[] currencies)
    {
        var currencyManager = ST.CurrencyManager;
        foreach (var currency in currencies)
        {
            long amount = currencyManager.GetAmount(currency);
            if (amount <= 0)
                continue;
            var cell = currencyLinePrefab.Instantiate(resourceContainer);
            cell.mainLine.Text = $"<size=47><sprite name=\"{currencyManager.GetCurrencyTag(currency)}\"></size><br>{ST.FormatNumber(amount)}";
            cell.mainLine.Color = currencyManager.IsCurrencyCapped(currency) ? Color.Red : defaultColor;
            cell.button!.Object.Active = cell.button.Interactable = true;
            cell.button.Click.Add(() => ST.UIManager.BubbleNotification(
                cell.mainLine.Transform, currencyManager.GetExplanation(currency), offset: new(0, 30, 0)));
        }
    }

    protected override void Closing() => Tweens.Stop(glowBg);
}
