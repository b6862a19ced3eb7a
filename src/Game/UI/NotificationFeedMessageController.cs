using System.Numerics;

namespace Game;

/// <summary>A row of the notification feed.</summary>
public partial class NotificationFeedMessageController : Component
{
    public Image image = null!;
    public RectTransform rectTransform = null!;
    public CanvasGroup canvasGroup = null!;
    public Label tmp = null!;

    /// <summary>All gains that this row stands for.</summary>
    [NotAuthored] public long currencyAmount;

    /// <summary>None for a row of text.</summary>
    [NotAuthored] public CurrencyType type;

    public CurrencyType GetCurrencyType() => type;

    public void SetCurrency(CurrencyType type, long amount)
    {
        (this.type, currencyAmount) = (type, amount);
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
        var wallet = ST.CurrencyManager;
        string color = ST.ColorToHex(ST.ContentManager.GetItemGradePresentationData(wallet.GetCurrencyData(type).grade).color);
        string name = wallet.GetCurrencyName(type, unchecked((int)currencyAmount));
        tmp.Text = ST.Text("gained_x", $"{ST.FormatNumber(currencyAmount)} <color={color}>{name}</color>");
        UpdateSize();
    }

    /// <summary>As high as the text needs.</summary>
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
