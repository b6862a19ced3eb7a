using System.Numerics;

namespace Game;

/// <summary>Directions in which a joystick can be moved.</summary>
public enum AxisOptions
{
    Both = 0,
    Horizontal = 1,
    Vertical = 2,
}

/// <summary>
/// The joystick on the screen: a base, and a knob that follows the pointer. Keys and gamepads can move the same knob while nothing covers the joystick, which
/// then becomes invisible. A press on free ground moves the base there until the pointer is released (<see cref="JoystickGround"/>).
/// </summary>
public class Joystick : Component, IPressHandler, IDragHandler, IReleaseHandler, ICancelHandler
{
    /// <summary>Distance from the center beyond which the base of a floating joystick follows the pointer, as a fraction of half the base's diagonal.</summary>
    private const float MoveThreshold = 0.75f;

    private const float FollowSpeed = 25;

    /// <summary>Opacity while the joystick isn't used.</summary>
    private const float IdleAlpha = 0.25f;

    /// <summary>
    /// Maximum distance between the knob and the center. In templates, 1 means half the base's radius; at run time, it means the whole radius.
    /// </summary>
    public float handleRange = 1;

    /// <summary>Length (0 to 1) up to which input is ignored.</summary>
    public float deadZone;

    public AxisOptions axisOptions;

    /// <summary>Whether the horizontal axis only returns −1, 0 or 1.</summary>
    public bool snapX;

    /// <summary>Whether the vertical axis only returns −1, 0 or 1.</summary>
    public bool snapY;

    /// <summary>The round base. It receives the pointer events.</summary>
    public RectTransform background = null!;

    /// <summary>The knob on the base.</summary>
    public RectTransform handle = null!;

    /// <summary>Controls the opacity of the whole joystick.</summary>
    public CanvasGroup group = null!;

    /// <summary>Controls whether the joystick receives pointer events.</summary>
    public CanvasGroup groupInteract = null!;

    /// <summary>The arrow that shows the direction of the input.</summary>
    public RectTransform rotationRect = null!;

    [NotAuthored] public Image rotationRectImage = null!;
    [NotAuthored] public RectTransform baseRect = null!;
    [NotAuthored] public Canvas? canvas;

    /// <summary>The canvas's camera, or null if it doesn't use one.</summary>
    [NotAuthored] public GameCamera? cam;

    [NotAuthored] public Vector2 input;
    [NotAuthored] public bool isTouching;

    /// <summary>Whether the joystick ignores all input.</summary>
    [NotAuthored] public bool ignored;

    /// <summary>Whether the joystick was last moved by keys or a gamepad. It is invisible until the pointer uses it again.</summary>
    private bool wasMovedByKeys;

    /// <summary>The press that hasn't been released yet, or null. It takes over the joystick when the last key is released.</summary>
    private PointerEvent? pressed;

    /// <summary>Position to which the base returns when the pointer is released, or null if the pointer doesn't hold it.</summary>
    private Vector2? home;

    public Event OnDragging = new();
    public Event OnPointDown = new();

    /// <summary>Not used by the game.</summary>
    public RectTransform backgroundRect => background;

    public float Horizontal => snapX ? SnapFloat(input.X, AxisOptions.Horizontal) : input.X;

    public float Vertical => snapY ? SnapFloat(input.Y, AxisOptions.Vertical) : input.Y;

    public Vector2 Direction => new(Horizontal, Vertical);

    /// <summary>Not used by the game.</summary>
    public float HandleRange
    {
        get => handleRange;
        set => handleRange = MathF.Abs(value);
    }

    /// <summary>Not used by the game.</summary>
    public float DeadZone
    {
        get => deadZone;
        set => deadZone = MathF.Abs(value);
    }

    /// <summary>Not used by the game.</summary>
    public bool SnapX
    {
        get => snapX;
        set => snapX = value;
    }

    /// <summary>Not used by the game.</summary>
    public bool SnapY
    {
        get => snapY;
        set => snapY = value;
    }

    /// <summary>Not used by the game.</summary>
    public AxisOptions AxisOptions
    {
        get => axisOptions;
        set => axisOptions = value;
    }

    public bool isFloatingJoystick => SaveManager.options.isFloatingJoystick;

    /// <summary>Whether the hero is steered by keyboard. Mouse clicks then don't interrupt his movement.</summary>
    private static bool IsSteeredByKeys => Keys.Stick != Vector2.Zero;

    protected override void Created()
    {
        rotationRectImage = rotationRect.Object.Get<Image>()!;
        handleRange = MathF.Abs(handleRange * 0.5f);
        deadZone = MathF.Abs(deadZone);
        baseRect = (RectTransform)Transform;
        canvas = GetInParents<Canvas>();
        if (canvas is null)
            Log.Error("The Joystick is not placed inside a canvas");
        cam = canvas?.Kind == CanvasKind.Camera ? GameCamera.Interface : null;
        background.Pivot = new(0.5f);
        handle.AnchorMin = handle.AnchorMax = handle.Pivot = new(0.5f);
        handle.AnchoredPosition = Vector2.Zero;
    }

    protected override void Frame()
    {
        var push = Keys.Stick;
        bool isPushed = isTouching && wasMovedByKeys;
        if (push == Vector2.Zero)
        {
            if (isPushed)
            {
                Release();
                if (pressed is not null)
                    OnGroundDown(pressed);
            }
            return;
        }
        // While a pointer moves the joystick, keys have no effect. A pointer that only rests on it doesn't block them.
        if (ignored || !isPushed && (input != Vector2.Zero || !background.IsReachable))
            return;
        if (!isPushed && isTouching)
            Release();
        wasMovedByKeys = true;
        input = push;
        ApplyInput(background.Size / 2);
        if (!isPushed)
            BeginTouch();
    }

    /// <summary>Handles a press on free ground. Moves the base there, unless something covers the joystick or the hero is steered by keyboard.</summary>
    internal void OnGroundDown(PointerEvent e)
    {
        if (ignored)
            return;
        pressed = e;
        if (IsSteeredByKeys || !background.IsReachable)
            return;
        home ??= background.AnchoredPosition;
        background.AnchoredPosition = ScreenPointToAnchoredPosition(e.PressPosition);
        OnPointerDown(e);
    }

    public virtual void OnPointerDown(PointerEvent e)
    {
        if (ignored)
            return;
        pressed = e;
        if (IsSteeredByKeys)
            return;
        home ??= background.AnchoredPosition;
        wasMovedByKeys = false;
        OnDrag(e);
        BeginTouch();
    }

    public virtual void OnDrag(PointerEvent e)
    {
        if (ignored || canvas is null)
            return;
        float factor = canvas.PixelFactor;
        var radius = background.Size / 2;
        var delta = e.Position - canvas.ToScreen(background.Position);
        if (isFloatingJoystick)
        {
            float distance = delta.Length() / factor, limit = radius.Length() * MoveThreshold;
            if (distance > limit)
            {
                var goal = background.Position + new Vector3(delta.Unit() * ((distance - limit) * factor), 0);
                background.Position = Vector3.Lerp(background.Position, goal, Math.Clamp(Time.Step * FollowSpeed, 0, 1));
                delta = e.Position - canvas.ToScreen(background.Position);
            }
        }
        input = delta / (radius * factor);
        ApplyInput(radius);
    }

    /// <summary>Releases the joystick. If keys moved it last, releasing the pointer has no effect.</summary>
    public virtual void OnPointerUp(PointerEvent? e = null)
    {
        pressed = null;
        if (!ignored && (e is null || !wasMovedByKeys))
            Release();
    }

    /// <summary>Limits the input to a length of 1, and sets it to 0 within the dead zone.</summary>
    public virtual void HandleInput(float magnitude, Vector2 normalised, Vector2 radius, GameCamera? cam)
    {
        if (ignored)
            return;
        if (magnitude <= deadZone)
            input = Vector2.Zero;
        else if (magnitude > 1)
            input = normalised;
    }

    /// <summary>Sets the input to 0 on an axis that isn't used.</summary>
    public void FormatInput()
    {
        if (ignored)
            return;
        if (axisOptions == AxisOptions.Horizontal)
            input.Y = 0;
        else if (axisOptions == AxisOptions.Vertical)
            input.X = 0;
    }

    public float SnapFloat(float value, AxisOptions snapAxis)
    {
        if (ignored || value == 0)
            return 0;
        if (axisOptions == AxisOptions.Both)
        {
            float fromUp = MathF.Abs(AngleFromUp());
            bool isFlat = snapAxis switch
            {
                AxisOptions.Horizontal => fromUp is < 22.5f or > 157.5f,
                AxisOptions.Vertical => fromUp is > 67.5f and < 112.5f,
                _ => false,
            };
            if (snapAxis == AxisOptions.Both)
                return value;
            if (isFlat)
                return 0;
        }
        return MathF.Sign(value);
    }

    /// <summary>Converts a screen position to an anchored position for the base.</summary>
    public Vector2 ScreenPointToAnchoredPosition(Vector2 screenPosition) =>
        baseRect.FromScreen(screenPosition) - background.AnchorMax * baseRect.Size + baseRect.Pivot * baseRect.Size;

    public void Active(bool active)
    {
        background.Object.Active = active;
        if (!active && isTouching)
            OnPointerUp();
    }

    public void ShowJoystick() => Fade(wasMovedByKeys ? 0 : 1);

    public void SetInteractable(bool interactable)
    {
        // Only release the joystick when it is disabled. When it is enabled again, a tutorial that demonstrates it may already be moving it.
        if (!interactable)
            OnPointerUp();
        ignored = !interactable;
        groupInteract.Interactable = groupInteract.BlocksTouches = interactable;
    }

    void IPressHandler.Pressed(PointerEvent e)
    {
        // The player can't see the joystick, so they have pressed the ground.
        if (wasMovedByKeys)
            OnGroundDown(e);
        else
            OnPointerDown(e);
    }

    void IDragHandler.DragBegan(PointerEvent e) { }

    // Ignores drags after other code has released the joystick. The player must press it again.
    void IDragHandler.Dragged(PointerEvent e)
    {
        if (isTouching && !wasMovedByKeys)
            OnDrag(e);
    }

    void IDragHandler.DragEnded(PointerEvent e) { }

    void IReleaseHandler.Released(PointerEvent e) => OnPointerUp(e);

    void ICancelHandler.Cancelled(PointerEvent e) => OnPointerUp(e);

    /// <summary>Applies the input: limits it, and moves the knob and the arrow.</summary>
    private void ApplyInput(Vector2 radius)
    {
        FormatInput();
        HandleInput(input.Length(), input.Unit(), radius, cam);
        Tweens.Stop(handle);
        handle.AnchoredPosition = input * radius * handleRange;
        rotationRect.LocalEulerAngles = new(0, 0, AngleFromUp());
        OnDragging.Raise();
    }

    private void BeginTouch()
    {
        isTouching = true;
        FadeArrow(1, 0.35f);
        Fade(wasMovedByKeys ? 0 : 1);
        OnPointDown.Raise();
    }

    private void Release()
    {
        input = Vector2.Zero;
        Fade(wasMovedByKeys ? 0 : IdleAlpha);
        isTouching = false;
        if (home is { } position && background.AnchoredPosition != position)
        {
            // Hide the base, so that it doesn't visibly move back but fades in at its original position.
            background.AnchoredPosition = position;
            group.Alpha = 0;
        }
        home = null;
        Tweens.Stop(handle);
        handle.TweenAnchored(Vector2.Zero, 0.25f).Ease(Ease.OutSine);
        rotationRect.LocalRotation = Quaternion.Identity;
        FadeArrow(0, 0.25f);
    }

    private void Fade(float alpha)
    {
        Tweens.Stop(group);
        group.TweenAlpha(alpha, 0.35f);
    }

    private void FadeArrow(float alpha, float seconds)
    {
        Tweens.Stop(rotationRectImage);
        rotationRectImage.TweenAlpha(alpha, seconds);
    }

    /// <summary>Angle in degrees between "up" and the direction of the input. Positive to the left.</summary>
    private float AngleFromUp() =>
        input.LengthSquared() < 1e-15f ? 0 : MathF.Atan2(-input.X, input.Y) * 180 / MathF.PI;
}
