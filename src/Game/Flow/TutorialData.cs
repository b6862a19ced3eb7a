using System.Numerics;

namespace Game;

/// <summary>One step: what it points at, what it says, and what ends it.</summary>
/// <param name="focusAreaSize">Of the cut-out; for rectangles of the interface it is added to their own size.</param>
/// <param name="anchorPosOffset">Moves cut-out, text and finger off the target.</param>
/// <param name="clickOnOutsideSkips">A tap beside the cut-out ends the step.</param>
/// <param name="clickOnFocusSkips">A press inside the cut-out ends the step.</param>
/// <param name="blockRaycastThroughCutout">What lies under the cut-out cannot be touched.</param>
/// <param name="delayBeforeNextStep">Seconds between what ends the step and its end.</param>
/// <param name="dimMax">Opacity of the dark around the cut-out.</param>
/// <param name="completeOnStartInstead">The whole tutorial counts as done as soon as this step starts.</param>
/// <param name="completeOnExternalAction">The step ends when the game reports what it waits for.</param>
/// <param name="fingerAlpha">0 hides the finger.</param>
public sealed class TutorialData(
    Transform? target, TutorialTargetType targetType, string tutorialText, Vector2 focusAreaSize, Vector2 anchorPosOffset,
    bool clickOnOutsideSkips, bool clickOnFocusSkips, bool blockRaycastThroughCutout,
    TextPlacement textPlacement = TextPlacement.Below, float textWidth = 700, Action? onStart = null, Action? onComplete = null,
    float delayBeforeNextStep = 0, float dimMax = 0.98f, bool completeOnStartInstead = false, bool completeOnExternalAction = false, float fingerAlpha = 1)
{
    public Transform? target = target;
    public readonly TutorialTargetType targetType = targetType;
    public readonly string tutorialText = tutorialText;
    public Vector2 focusAreaSize = focusAreaSize;
    public Vector2 anchorPosOffset = anchorPosOffset;
    public readonly bool clickOnOutsideSkips = clickOnOutsideSkips;
    public readonly bool clickOnFocusSkips = clickOnFocusSkips;
    public readonly bool blockRaycastThroughCutout = blockRaycastThroughCutout;
    public readonly TextPlacement textPlacement = textPlacement;
    public readonly float textWidth = textWidth;
    public readonly Action? onStart = onStart;
    public readonly Action? onComplete = onComplete;
    public readonly float delayBeforeNextStep = delayBeforeNextStep;
    public readonly float dimMax = dimMax;
    public readonly bool completeOnStartInstead = completeOnStartInstead;
    public readonly bool completeOnExternalAction = completeOnExternalAction;
    public readonly float fingerAlpha = fingerAlpha;

    /// <param name="end">Says in a word what the three answers to taps say.</param>
    public TutorialData(
        Transform? target, TutorialTargetType targetType, string tutorialText, Vector2 focusAreaSize, Vector2 anchorPosOffset, StepEnd end,
        TextPlacement textPlacement = TextPlacement.Below, float textWidth = 700, Action? onStart = null, Action? onComplete = null,
        float delayBeforeNextStep = 0, bool completeOnStartInstead = false, bool completeOnExternalAction = false, float fingerAlpha = 1)
        : this(
            target, targetType, tutorialText, focusAreaSize, anchorPosOffset, clickOnOutsideSkips: end is StepEnd.Tap or StepEnd.TapThrough,
            clickOnFocusSkips: end is not StepEnd.Deed, blockRaycastThroughCutout: end is StepEnd.Tap, textPlacement, textWidth, onStart, onComplete,
            delayBeforeNextStep, completeOnStartInstead: completeOnStartInstead, completeOnExternalAction: completeOnExternalAction || end is StepEnd.Deed,
            fingerAlpha: fingerAlpha)
    {
    }

    /// <summary>Finds a target that is made later, or replaced while the step runs.</summary>
    public Func<Transform?>? targetTrackerForNullPrevention;

    /// <summary>Its start shows the target: nobody need wait for it.</summary>
    public bool bringsTarget;

    /// <summary>The target is a group: whoever presses one of its buttons means that.</summary>
    public bool holdsButtons;

    /// <summary>How far one sees beyond the cut-out: left, top, right, bottom.</summary>
    public Vector4 light = targetType == TutorialTargetType.TransformWorld ? new(34, 60, 34, 34) : new(8);

    public Vector2 lastPosition;
    private Vector2 lastSize;

    private static RectTransform Space => ST.TutorialManager.calculationRect;

    /// <summary>It was there, and nothing will bring it back.</summary>
    internal bool IsTargetGone => target is not null && !target.Alive() && targetTrackerForNullPrevention is null;

    /// <summary>Its target does something when touched. Elsewhere any tap goes on.</summary>
    internal bool WantsTouch => !blockRaycastThroughCutout && !(clickOnOutsideSkips && targetType == TutorialTargetType.TransformWorld);

    internal Transform? FindTarget()
    {
        if (!target.Alive() && targetTrackerForNullPrevention is { } find)
            target = find();
        return target.OrNull();
    }

    /// <summary>Where the target stands on the sheet of the tutorials; its last place while there is none.</summary>
    public Vector2 GetPosition()
    {
        if (FindTarget() is not { } target)
            return lastPosition;
        // Offsets count from a rectangle's pivot; without one the middle is meant, wherever the pivot is.
        var place = target is RectTransform rect && anchorPosOffset == Vector2.Zero ? rect.Point(new(rect.Area.Center, 0)) : target.Position;
        return lastPosition = targetType switch
        {
            TutorialTargetType.TransformWorld => FromWorld(place),
            TutorialTargetType.RectTransformSSCamera => RelativeAnchoredPosition(OnScreen(place), Space),
            _ => Space.FromScreen(OnScreen(place)),
        };
    }

    /// <summary>Size of the cut-out. Rectangles count as large as they look, whatever the scale of their own sheet.</summary>
    public Vector2 GetSize()
    {
        if (targetType == TutorialTargetType.TransformWorld)
            return focusAreaSize;
        if (target.Alive() && target is RectTransform rect)
            lastSize = rect.Size * new Vector2(rect.Scale.X, rect.Scale.Y) / new Vector2(Space.Scale.X, Space.Scale.Y);
        return focusAreaSize + lastSize;
    }

    internal static Vector2 FromWorld(Vector3 point) => RelativeAnchoredPosition(OnScreen(ST.CameraManager.mainCamera.ToScreen(point)), Space);

    public static Vector2 RelativeAnchoredPosition(Vector2 from, RectTransform to) => to.FromScreen(from) + to.AnchoredPosition;

    private static Vector2 OnScreen(Vector3 point) => new(point.X, point.Y);
}
