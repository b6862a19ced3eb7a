using System.Collections;

namespace Game;

/// <summary>Every currency that the player owns.</summary>
public partial class ResourcesWindow : Component
{
    public RectTransform groupRect = null!;
    public CanvasGroup group = null!;
    public Image bg = null!;
    public Image glowBg = null!;
    public RectTransform resourceContainer = null!;
    public StatLineController currencyLinePrefab = null!;
    public Button closeButton = null!;
    public Button bgButton = null!;

    /// <summary>Of amounts below their cap.</summary>
    public Color defaultColor = new(1, 0.775f, 0.6f);

    [NotAuthored] public bool isDone;

    protected override void Created() => group.Object.Active = false;

    protected override void Started() => Run(Open());

    private IEnumerator Open()
    {
        bg.TweenAlpha(0.95f, 0.2).From(0);
        UpdateContent();
        yield return Wait.Seconds(0.1);

        ST.AudioManager.PlaySound("ItemPopUp");
        group.Object.Active = true;
        group.TweenAlpha(1, 0.25).From(0);
        groupRect.Squash(0.05f, 0.074, false);
        yield return Wait.Seconds(0.3);

        bgButton.Click.Add(CloseByTouch);
        closeButton.Click.Add(CloseByTouch);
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
        var wallet = ST.CurrencyManager;
        foreach (var currency in currencies)
        {
            long amount = wallet.GetAmount(currency);
            if (amount <= 0)
                continue;
            var cell = currencyLinePrefab.Instantiate(resourceContainer);
            cell.mainLine.Text = $"<size=47><sprite name=\"{wallet.GetCurrencyTag(currency)}\"></size><br>{ST.FormatNumber(amount)}";
            cell.mainLine.Color = amount < wallet.GetCurrencyCap(currency) ? defaultColor : new(1, 0, 0);
            cell.button!.Object.Active = cell.button.Interactable = true;
            cell.button.Click.Add(() =>
            {
                ST.AudioManager.PlaySound("ButtonPositive");
                ST.UIManager.BubbleNotification(
                    cell.mainLine.Transform, $"{wallet.GetCurrencyName(currency, 1)}, {wallet.GetCurrencyDesc(currency)}",
                    targetType: TutorialTargetType.RectTransformSSOverlay, offset: new(0, 30, 0));
            });
        }
    }

    private void CloseByTouch()
    {
        if (isDone)
            return;
        ST.AudioManager.PlaySound("ButtonNegative");
        Close();
    }

    public void Close()
    {
        if (isDone)
            return;
        isDone = true;
        Tweens.Stop(glowBg);
        WindowMotion.Close(bg, group, groupRect, scale: 0.925f, seconds: 0.15);
        Object.Destroy(0.21);
    }
}
