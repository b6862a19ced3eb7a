using System.Numerics;

namespace Game;

/// <summary>A speech bubble beside its target; it stays inside the screen and goes by itself. Runs on real time.</summary>
public partial class BubbleNotificationController : Component
{
    /// <summary>Between a bubble that has been pushed back and the screen's edge.</summary>
    private const float Gap = 4;

    public Label text = null!;
    public Image bg = null!;
    public RectTransform bubbleRectTransform = null!;
    public CanvasGroup canvasGroup = null!;

    // Set by the creator.
    [NotAuthored] public Vector3 offset;
    [NotAuthored] public Transform? targetRect;

    /// <summary>The canvas that the bubble lives on.</summary>
    [NotAuthored] public RectTransform? calculationRect;
    [NotAuthored] public int bubbleRectSizeY = 150;
    [NotAuthored] public bool canUpdate = true;

    /// <summary>Follows its target, and goes with it.</summary>
    [NotAuthored] public bool attachToTarget;
    [NotAuthored] public Transform? attachToTargetTransform;

    /// <summary>Seconds between the entrance and the exit.</summary>
    [NotAuthored] public float duration = 1.5f;
    [NotAuthored] public TutorialTargetType targetType;
    [NotAuthored] public Vector2 lastPosition;

    /// <summary>Shows the bubble once everything is set.</summary>
    public void Pop()
    {
        canUpdate = true;
        UpdateBubbleSize();
        SetPosition();
        KeepWithinTheScreen();
        canvasGroup.TweenAlpha(1, 0.25).From(0).RealTime();
        bubbleRectTransform.TweenScale(1, 0.5).From(new Vector3(1.5f)).Ease(Ease.OutBack).RealTime();
        text.TweenText(text.Text, 0.25).Delay(0.075).RealTime();
        this.CallAfter(
            () =>
            {
                bubbleRectTransform.TweenScale(0.75f, 0.2).RealTime();
                canvasGroup.TweenAlpha(0, 0.21).RealTime().OnEnd(Object.Destroy);
            },
            duration, isTimeScaleDependent: false);
    }

    /// <summary>A point of the world in another rectangle's parent.</summary>
    public static Vector2 RelativeAnchoredPosition(Vector3 from, RectTransform to) =>
        to.FromScreen(new(from.X, from.Y)) + to.AnchoredPosition;

    protected override void Frame()
    {
        if (!canUpdate)
            return;
        if (attachToTarget)
        {
            if (attachToTargetTransform.OrNull()?.Object.ActiveInHierarchy != true)
            {
                Object.Destroy();
                return;
            }
            SetPosition();
        }
        KeepWithinTheScreen();
        UpdateBubbleSize();
    }

    private void SetPosition()
    {
        if (!targetRect.Alive())
            return;
        switch (targetType)
        {
            case TutorialTargetType.RectTransformSSOverlay when calculationRect is not null:
                lastPosition = calculationRect.FromScreen(new(targetRect.Position.X, targetRect.Position.Y));
                bubbleRectTransform.AnchoredPosition = new(lastPosition.X, lastPosition.Y + offset.Y);
                break;
            case TutorialTargetType.RectTransformSSCamera:
                bubbleRectTransform.Position = targetRect.Position;
                break;
        }
    }

    private void KeepWithinTheScreen() => ST.UIManager.OrNull()?.KeepWithinScreen(bubbleRectTransform, Gap);

    private void UpdateBubbleSize() => bubbleRectTransform.Size = new(text.PreferredWidth + 150, bubbleRectSizeY);
}
