namespace Game;

/// <summary>Shows how much hero power comes from one source.</summary>
public class HeroPowerContainer : Component
{
    private const float EmptyAlpha = 0.35f;
    public Image icon = null!;
    public Image sliderFill = null!;
    public Label heroPower = null!;
    public Label title = null!;
    public CanvasGroup canvasGroup = null!;
    public Color lowColor = Color.White;
    public Color midColor = Color.White;
    public Color highColor = Color.White;

    public void SetUp(Sprite? setIcon, long currentValue, int maxValue, string setTitle)
    {
        canvasGroup.Alpha = currentValue == 0 ? EmptyAlpha : 1;
        icon.Sprite = setIcon;
        heroPower.Text = ST.HeroPowerText(currentValue);
        title.Text = setTitle;
        float share = maxValue < 1 ? 0 : (float)currentValue / maxValue;
        sliderFill.FillAmount = share;
        sliderFill.Color = ColorAt(share);
    }

    internal Color ColorAt(float share) =>
        share <= 0.5f ? Color.Lerp(lowColor, midColor, Maths.Clamp01(2 * share)) : Color.Lerp(midColor, highColor, Maths.Clamp01(2 * (share - 0.5f)));
}
