using System.Numerics;

namespace Game;

/// <summary>A speech bubble next to its target. It stays within the game window and disappears after a few seconds. Runs on real time.</summary>
public class BubbleNotificationController : Component
{
    /// <summary>Distance from the edge of the game window to a bubble that has been pushed back inside.</summary>
    private const float Gap = 4;

    public Label text = null!;
    public Image bg = null!;
    public RectTransform bubbleRectTransform = null!;
    public CanvasGroup canvasGroup = null!;

    // Set these fields before calling Pop, except `canUpdate` and `lastPosition`.
    [NotAuthored] public Vector3 offset;
    [NotAuthored] public Transform? targetRect;

    /// <summary>The canvas that contains the bubble.</summary>
    [NotAuthored] public RectTransform? calculationRect;
    [NotAuthored] public int bubbleRectSizeY = 150;
    [NotAuthored] public bool canUpdate = true;

    /// <summary>Whether the bubble follows its target and disappears when the target is hidden or destroyed.</summary>
    [NotAuthored] public bool attachToTarget;
    [NotAuthored] public Transform? attachToTargetTransform;

    /// <summary>Minimum number of seconds until the bubble starts to fade out.</summary>
    [NotAuthored] public float duration = 1.5f;

    /// <summary>
    /// How long it takes to read the text, in seconds. The bubble only stays that long if the player doesn't click and its target remains visible.
    /// </summary>
    [NotAuthored] public float readingSeconds;

    [NotAuthored] public TutorialTargetType targetType;
    [NotAuthored] public Vector2 lastPosition;

    private float age;
    private bool isRead, isFading;

    /// <summary>Shows the bubble.</summary>
    public void Pop()
    {
        canUpdate = true;
        UpdateBubbleSize();
        SetPosition();
        KeepWithinTheScreen();
        canvasGroup.TweenAlpha(1, 0.25).From(0).RealTime();
        bubbleRectTransform.TweenScale(1, 0.5).From(new Vector3(1.5f)).Ease(Ease.OutBack).RealTime();
        text.TweenText(text.Text, 0.25).Delay(0.075).RealTime();
    }

    /// <summary>Not used by the game: returns the anchored position that moves a rectangle's pivot to a point on the screen.</summary>
    public static Vector2 RelativeAnchoredPosition(Vector3 from, RectTransform to) =>
        to.FromScreen(new(from.X, from.Y)) + to.AnchoredPosition;

    protected override void Frame()
    {
        // A press in the first frame belongs to the click that has opened the bubble.
        isRead |= age > 0 && Pointer.WasPressed || targetRect.OrNull()?.Object.ActiveInHierarchy != true;
        age += Time.RealStep;
        if (!isFading && age >= (isRead ? duration : MathF.Max(duration, readingSeconds)))
            FadeOut();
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

    private void FadeOut()
    {
        isFading = true;
        bubbleRectTransform.TweenScale(0.75f, 0.2).RealTime();
        canvasGroup.TweenAlpha(0, 0.21).RealTime().OnEnd(Object.Destroy);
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
