using System.Numerics;

namespace Game;

/// <summary>Shows a new maximum of the hero's power by counting up to it from the previous one.</summary>
public class HeroPowerIncreased : Component
{
    private static readonly Vector2 belowCelebration = new(0, -568), belowName = new(0, -120), inHeader = new(0, -54), besideTitle = new(-615, -54);

    public CanvasGroup canvasGroup = null!;
    public Label powerText = null!;

    // Not used by the code.
    public Image? bar;
    public Image? shadow;

    [NotAuthored] public int targetPower;
    [NotAuthored] public int fromPower;
    private Tween powerTween;
    private Call exit;
    private double lastPunch = -0.1;

    /// <summary>Default position, used if nothing else needs the space.</summary>
    [NotAuthored] public Vector2 place;

    public void FadeIn()
    {
        ((RectTransform)Transform).AnchoredPosition = TargetPosition();
        canvasGroup.TweenAlpha(1, 0.4).From(0);
        Transform.TweenScale(1, 0.4).From(new Vector3(1.1f));
    }

    public void UpdateTargetPower(int power, int fromPower)
    {
        powerTween.Stop();
        exit.Cancel();
        Tweens.Stop(canvasGroup);
        targetPower = power;
        this.fromPower = fromPower;
        canvasGroup.TweenAlpha(1, 0.2);
        Show(fromPower);
        powerTween = Tweens.Number(this, fromPower, power, 1.2, value => Show((int)Math.Round(value))).Ease(Ease.OutCubic).OnEnd(() =>
            exit = Calls.After(this, 2, () => canvasGroup.TweenAlpha(0, 0.4).OnEnd(Object.Destroy), realTime: true));
    }

    protected override void Frame()
    {
        var rect = (RectTransform)Transform;
        rect.AnchoredPosition = Vector2.Lerp(rect.AnchoredPosition, TargetPosition(), Math.Min(1, 12 * Time.RealStep));
    }

    private Vector2 TargetPosition()
    {
        var ui = ST.UIManager.OrNull();
        // Stay below the celebration of a new level.
        if (ui is { isCelebrating: true })
            return belowCelebration;
        if (ui?.powerNoticeBelow.OrNull() is { Object.ActiveInHierarchy: true } part)
        {
            if (Canvas.IsWide)
                return besideTitle;
            var within = (RectTransform)Transform.Parent!;
            float bottom = within.FromScreen(part.ToScreen(part.Area.Min)).Y;
            return new(0, bottom - within.Area.Max.Y - ((RectTransform)Transform).Height / 2);
        }
        var hub = ST.GameplayManager.OrNull();
        bool isRegionNameShown = hub?.regionController.OrNull()?.regionNotificationGroup.OrNull() is { Alpha: > 0 };
        // In a wide game window, use the space in the header between the name and the currencies, unless a boss fight or a region's name needs it. The counters
        // of game modes are below the header.
        if (Canvas.IsWide && (ui is { uiHidden: false } || hub?.IsInBossFight() == false && !isRegionNameShown))
            return inHeader;
        return isRegionNameShown ? place + belowName : place;
    }

    private void Show(int value)
    {
        string text = ST.HeroPowerText(value);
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
