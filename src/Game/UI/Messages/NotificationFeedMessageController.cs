using System.Numerics;

namespace Game;

/// <summary>A row of the notification feed.</summary>
public class NotificationFeedMessageController : Component
{
    public Image image = null!;
    public RectTransform rectTransform = null!;
    public CanvasGroup canvasGroup = null!;
    public Label tmp = null!;

    /// <summary>Total of the gains that the row shows.</summary>
    [NotAuthored] public long currencyAmount;

    /// <summary>Currency that the player has gained. <see cref="CurrencyType.None"/> if the row shows another text.</summary>
    [NotAuthored] public CurrencyType type;

    /// <summary>Not used by the game.</summary>
    public CurrencyType GetCurrencyType() => type;

    public void SetCurrency(CurrencyType type, long amount)
    {
        this.type = type;
        currencyAmount = amount;
        UpdateText();
    }

    public void AddCurrencyAmount(long amount)
    {
        currencyAmount += amount;
        UpdateText();
    }

    public void UpdateText()
    {
        if (type == CurrencyType.None)
            return;
        var currencies = ST.CurrencyManager;
        string color = ST.ColorToHex(ST.ContentManager.GetItemGradePresentationData(currencies.GetCurrencyData(type).grade).color);
        string name = currencies.GetCurrencyName(type, unchecked((int)currencyAmount));
        tmp.Text = ST.Text("gained_x", $"{ST.FormatNumber(currencyAmount)} <color={color}>{name}</color>");
        UpdateSize();
    }

    /// <summary>Makes the row as high as its text.</summary>
    public void UpdateSize()
    {
        float height = tmp.PreferredHeight;
        if (MathF.Abs(height - tmp.Rect.Height) <= 0.01f)
            return;
        tmp.Rect.Height = height;
        rectTransform.Height = height;
    }

    public void SetRightSide()
    {
        tmp.Align = TextAlign.Right;
        image.Rect.AnchoredPosition += new Vector2(350, 0);
    }
}
