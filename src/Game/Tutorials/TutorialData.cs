using System.Numerics;

namespace Game;

/// <summary>A step of a tutorial: its target, its text, and what ends it.</summary>
/// <param name="focusAreaSize">Size of the cut-out. For UI elements, it is added to the size of the target.</param>
/// <param name="anchorPosOffset">Offset of the cut-out, the text and the finger from the target.</param>
/// <param name="clickOnOutsideSkips">Whether a click outside the cut-out ends the step.</param>
/// <param name="clickOnFocusSkips">Whether a press inside the cut-out ends the step.</param>
/// <param name="blockRaycastThroughCutout">Whether the elements under the cut-out can't be clicked.</param>
/// <param name="delayBeforeNextStep">Seconds between the action that ends the step and the next step.</param>
/// <param name="dimMax">Opacity of the darkness around the cut-out.</param>
/// <param name="completeOnStartInstead">Whether the whole tutorial counts as completed as soon as this step starts.</param>
/// <param name="completeOnExternalAction">Whether the step ends when <see cref="TutorialManager.OnExternalActionTriggered"/> is called.</param>
/// <param name="fingerAlpha">Opacity of the finger. 0 hides it.</param>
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

    /// <param name="end">What ends the step. Replaces the separate parameters for clicks.</param>
    public TutorialData(
        Transform? target, TutorialTargetType targetType, string tutorialText, Vector2 focusAreaSize, Vector2 anchorPosOffset, StepEnd end,
        TextPlacement textPlacement = TextPlacement.Below, float textWidth = 700, Action? onStart = null, Action? onComplete = null,
        float delayBeforeNextStep = 0, bool completeOnStartInstead = false, bool completeOnExternalAction = false, float fingerAlpha = 1)
        : this(
            target, targetType, tutorialText, focusAreaSize, anchorPosOffset, clickOnOutsideSkips: end is StepEnd.Tap or StepEnd.TapThrough,
            clickOnFocusSkips: end is not StepEnd.Action, blockRaycastThroughCutout: end is StepEnd.Tap, textPlacement, textWidth, onStart, onComplete,
            delayBeforeNextStep, completeOnStartInstead: completeOnStartInstead, completeOnExternalAction: completeOnExternalAction || end is StepEnd.Action,
            fingerAlpha: fingerAlpha)
    {
    }

    /// <summary>Finds the target if it is created later or replaced during the step.</summary>
    public Func<Transform?>? targetTrackerForNullPrevention;

    /// <summary>Whether the step makes its target appear when it starts. The tutorial then doesn't wait until the target is visible.</summary>
    public bool bringsTarget;

    /// <summary>Factor for the camera's field of view during the step. Values below 1 zoom in.</summary>
    public float zoom = 1;

    /// <summary>
    /// Makes the camera move to the target and then back to the hero. Seconds from the start of the step, and from its end. Null if the camera doesn't move.
    /// </summary>
    public (float There, float Back)? pan;

    /// <summary>Whether the target contains several buttons. Clicking any of them counts as clicking the target.</summary>
    public bool holdsButtons;

    /// <summary>How far the bright area extends beyond the cut-out: left, top, right, bottom.</summary>
    public Vector4 light = targetType == TutorialTargetType.TransformWorld ? new(34, 60, 34, 34) : new(8);

    public Vector2 lastPosition;
    private Vector2 lastSize;

    private static RectTransform Space => ST.TutorialManager.calculationRect;

    /// <summary>Whether the target has been destroyed and nothing can find a new one.</summary>
    internal bool IsTargetGone => target is not null && !target.Alive() && targetTrackerForNullPrevention is null;

    /// <summary>Whether the player should click the target itself, instead of clicking anywhere.</summary>
    internal bool WantsClick => !blockRaycastThroughCutout && !(clickOnOutsideSkips && targetType == TutorialTargetType.TransformWorld);

    /// <summary>Whether the note invites the player to click anywhere.</summary>
    internal bool ShowsContinueSign => clickOnOutsideSkips && !WantsClick;

    internal Transform? FindTarget()
    {
        if (!target.Alive() && targetTrackerForNullPrevention is { } find)
            target = find();
        return target.OrNull();
    }

    /// <summary>Returns the position of the target on the tutorial canvas, or its last position if there is no target.</summary>
    public Vector2 GetPosition()
    {
        if (FindTarget() is not { } target)
            return lastPosition;
        // An offset is measured from the rectangle's pivot. Without an offset, the center is used, wherever the pivot is.
        var position = target is RectTransform rect && anchorPosOffset == Vector2.Zero ? rect.Point(new(rect.Area.Center, 0)) : target.Position;
        return lastPosition = targetType switch
        {
            TutorialTargetType.TransformWorld => FromWorld(position),
            TutorialTargetType.RectTransformSSCamera => RelativeAnchoredPosition(DropZ(position), Space),
            _ => Space.FromScreen(DropZ(position)),
        };
    }

    /// <summary>Returns the size of the cut-out. For UI elements, this is their size on the screen, regardless of the scale of their canvas.</summary>
    public Vector2 GetSize()
    {
        if (targetType == TutorialTargetType.TransformWorld)
            return focusAreaSize;
        if (target.Alive() && target is RectTransform rect)
            lastSize = rect.Size * new Vector2(rect.Scale.X, rect.Scale.Y) / new Vector2(Space.Scale.X, Space.Scale.Y);
        return focusAreaSize + lastSize;
    }

    internal static Vector2 FromWorld(Vector3 point) => RelativeAnchoredPosition(DropZ(ST.CameraManager.mainCamera.ToScreen(point)), Space);

    public static Vector2 RelativeAnchoredPosition(Vector2 from, RectTransform to) => to.FromScreen(from) + to.AnchoredPosition;

    private static Vector2 DropZ(Vector3 point) => new(point.X, point.Y);
}
