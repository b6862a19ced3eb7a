using System.Numerics;

namespace Game;

/// <summary>Counts from the old best hero power to the new one.</summary>
public partial class HeroPowerIncreased : Component
{
    private static readonly Vector2 belowCelebration = new(0, -568), belowName = new(0, -120), inHeader = new(0, -54), besideTitle = new(-615, -54);

    public CanvasGroup canvasGroup = null!;
    public Label powerText = null!;
    public Image? bar;
    public Image? shadow;
    [NotAuthored] public int targetPower;
    [NotAuthored] public int fromPower;
    private Tween powerTween;
    private Tween fadeOutTween;
    private Call exit;
    private double lastPunch = -0.1;

    /// <summary>Where it stands when nobody else needs the place.</summary>
    [NotAuthored] public Vector2 place;

    public void FadeIn()
    {
        ((RectTransform)Transform).AnchoredPosition = Goal();
        canvasGroup.TweenAlpha(1, 0.4).From(0);
        Transform.TweenScale(1, 0.4).From(new Vector3(1.1f));
    }

    public void UpdateTargetPower(int power, int fromPower)
    {
        powerTween.Stop();
        fadeOutTween.Stop();
        exit.Cancel();
        Tweens.Stop(canvasGroup);
        (targetPower, this.fromPower) = (power, fromPower);
        canvasGroup.TweenAlpha(1, 0.2);
        Show(fromPower);
        powerTween = Tweens.Number(this, fromPower, power, 1.2, value => Show((int)Math.Round(value))).Ease(Ease.OutCubic).OnEnd(() =>
            exit = Calls.After(this, 2, () => fadeOutTween = canvasGroup.TweenAlpha(0, 0.4).OnEnd(Object.Destroy), realTime: true));
    }

    protected override void Frame()
    {
        var rect = (RectTransform)Transform;
        rect.AnchoredPosition = Vector2.Lerp(rect.AnchoredPosition, Goal(), Math.Min(1, 12 * Time.RealStep));
    }

    private Vector2 Goal()
    {
        var ui = ST.UIManager.OrNull();
        // A new level is what made him stronger: it is celebrated above.
        if (ui is { isCelebrating: true })
            return belowCelebration;
        if (ui?.powerNoticeBelow.OrNull() is { Object.ActiveInHierarchy: true } part)
        {
            if (Canvas.IsWide)
                return besideTitle;
            var within = (RectTransform)Transform.Parent!;
            float foot = within.FromScreen(part.ToScreen(part.Area.Min)).Y;
            return new(0, foot - within.Area.Max.Y - ((RectTransform)Transform).Height / 2);
        }
        var hub = ST.GameplayManager.OrNull();
        bool isNamed = hub?.regionController.OrNull()?.regionNotificationGroup.OrNull() is { Alpha: > 0 };
        // A wide window has room between name and purse, unless the world has something to say there. What a mode counts stands below.
        if (Canvas.IsWide && (ui is { uiHidden: false } || hub?.IsInBossFight() == false && !isNamed))
            return inHeader;
        return isNamed ? place + belowName : place;
    }

    private void Show(int value)
    {
        string text = $"<sprite name=heroPower> {value:N0}";
        fromPower = value;
        if (powerText.Text == text)
            return;
        powerText.Text = text;
        if (Time.RealNow - lastPunch < 0.1)
            return;
        lastPunch = Time.RealNow;
        Tweens.Stop(powerText.Transform);
        powerText.Transform.TweenScale(0.85f, 0.1).From(new Vector3(0.9f));
    }
}
