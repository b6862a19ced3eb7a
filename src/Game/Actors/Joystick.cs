using System.Numerics;

namespace Game;

/// <summary>The ways in which a stick can be pushed.</summary>
public enum AxisOptions
{
    Both = 0,
    Horizontal = 1,
    Vertical = 2,
}

/// <summary>
/// The stick under the player's thumb: a base with a knob that follows the finger. Keys and gamepads push the same knob,
/// but only while a finger could reach it; whoever walks with them needs no picture of it.
/// Whoever presses free ground has the base there until he lets go (<see cref="JoystickGround"/>).
/// </summary>
public partial class Joystick : Component, IPressHandler, IDragHandler, IReleaseHandler, ICancelHandler
{
    /// <summary>The base follows a finger beyond this share of its radius.</summary>
    private const float MoveThreshold = 0.75f;

    private const float FollowSpeed = 25;
    private const float Dim = 0.25f;

    /// <summary>How far the knob travels, as a share of the base's radius.</summary>
    public float handleRange = 1;

    /// <summary>Pushes up to this length do not count.</summary>
    public float deadZone;

    public AxisOptions axisOptions;

    /// <summary>Reads only −1, 0 or 1.</summary>
    public bool snapX;

    /// <inheritdoc cref="snapX"/>
    public bool snapY;

    /// <summary>The round base; it takes the touches.</summary>
    public RectTransform background = null!;

    /// <summary>The knob, on the base.</summary>
    public RectTransform handle = null!;

    /// <summary>Fades the whole stick.</summary>
    public CanvasGroup group = null!;

    /// <summary>Lets the stick take touches.</summary>
    public CanvasGroup groupInteract = null!;

    /// <summary>The arrow that turns to where the stick is pushed.</summary>
    public RectTransform rotationRect = null!;

    [NotAuthored] public Image rotationRectImage = null!;
    [NotAuthored] public RectTransform baseRect = null!;
    [NotAuthored] public Canvas? canvas;

    /// <summary>The camera of a canvas that has one.</summary>
    [NotAuthored] public GameCamera? cam;

    [NotAuthored] public Vector2 input;
    [NotAuthored] public bool isTouching;

    /// <summary>The stick does not react.</summary>
    [NotAuthored] public bool ignored;

    /// <summary>Keys hold it, or did so last; a finger brings its picture back.</summary>
    private bool walksWithKeys;

    /// <summary>The finger that is down. It takes over when the last key is let go.</summary>
    private PointerEvent? pressed;

    /// <summary>Where the base belongs, while a finger has it elsewhere.</summary>
    private Vector2? home;

    public event Action? OnDragging;
    public event Action? OnPointDown;

    public RectTransform backgroundRect => background;

    public float Horizontal => snapX ? SnapFloat(input.X, AxisOptions.Horizontal) : input.X;

    public float Vertical => snapY ? SnapFloat(input.Y, AxisOptions.Vertical) : input.Y;

    public Vector2 Direction => new(Horizontal, Vertical);

    public float HandleRange
    {
        get => handleRange;
        set => handleRange = MathF.Abs(value);
    }

    public float DeadZone
    {
        get => deadZone;
        set => deadZone = MathF.Abs(value);
    }

    public bool SnapX
    {
        get => snapX;
        set => snapX = value;
    }

    public bool SnapY
    {
        get => snapY;
        set => snapY = value;
    }

    public AxisOptions AxisOptions
    {
        get => axisOptions;
        set => axisOptions = value;
    }

    public bool isFloatingJoystick => SaveManager.options.isFloatingJoystick;

    /// <summary>Who runs by keys clicks on whatever he likes, and runs on.</summary>
    private static bool RunsByKeys => Keys.Stick != Vector2.Zero;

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
        bool isPushed = isTouching && walksWithKeys;
        if (push == Vector2.Zero)
        {
            if (isPushed)
            {
                LetGo();
                if (pressed is not null)
                    OnGroundDown(pressed);
            }
            return;
        }
        // A finger that pushes keeps it, one that only rests on it does not.
        if (ignored || !isPushed && (input != Vector2.Zero || !background.IsReachable))
            return;
        if (!isPushed && isTouching)
            LetGo();
        walksWithKeys = true;
        input = push;
        Point(background.Size / 2);
        if (!isPushed)
            Light();
    }

    /// <summary>Free ground is pressed: the base comes there, unless something lies over the stick.</summary>
    internal void OnGroundDown(PointerEvent e)
    {
        if (ignored)
            return;
        pressed = e;
        if (RunsByKeys || !background.IsReachable)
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
        if (RunsByKeys)
            return;
        home ??= background.AnchoredPosition;
        walksWithKeys = false;
        OnDrag(e);
        Light();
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
        Point(radius);
    }

    /// <summary>Lets go of the stick. A finger that leaves takes no keys along.</summary>
    public virtual void OnPointerUp(PointerEvent? e = null)
    {
        pressed = null;
        if (!ignored && (e is null || !walksWithKeys))
            LetGo();
    }

    /// <summary>Holds the push to the unit circle, and small ones to nothing.</summary>
    public virtual void HandleInput(float magnitude, Vector2 normalised, Vector2 radius, GameCamera? cam)
    {
        if (ignored)
            return;
        if (magnitude <= deadZone)
            input = Vector2.Zero;
        else if (magnitude > 1)
            input = normalised;
    }

    /// <summary>Leaves only the axes that count.</summary>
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

    /// <summary>A screen point as an anchored position on the stick's rectangle.</summary>
    public Vector2 ScreenPointToAnchoredPosition(Vector2 screenPosition) =>
        baseRect.FromScreen(screenPosition) - background.AnchorMax * baseRect.Size + baseRect.Pivot * baseRect.Size;

    public void Active(bool active)
    {
        background.Object.Active = active;
        if (!active && isTouching)
            OnPointerUp();
    }

    public void ShowJoystick() => Fade(walksWithKeys ? 0 : 1);

    public void SetInteractable(bool interactable)
    {
        // Only when the stick is switched off: switched on again, it may already be pushed by a lesson that shows how.
        if (!interactable)
            OnPointerUp();
        ignored = !interactable;
        groupInteract.Interactable = groupInteract.BlocksTouches = interactable;
    }

    void IPressHandler.Pressed(PointerEvent e)
    {
        // Who does not see it has pressed the ground.
        if (walksWithKeys)
            OnGroundDown(e);
        else
            OnPointerDown(e);
    }

    void IDragHandler.DragBegan(PointerEvent e) { }

    // After the stick was taken from him the player has to press it again.
    void IDragHandler.Dragged(PointerEvent e)
    {
        if (isTouching && !walksWithKeys)
            OnDrag(e);
    }

    void IDragHandler.DragEnded(PointerEvent e) { }

    void IReleaseHandler.Released(PointerEvent e) => OnPointerUp(e);

    void ICancelHandler.Cancelled(PointerEvent e) => OnPointerUp(e);

    /// <summary>From the raw push to the reading, the knob and the arrow.</summary>
    private void Point(Vector2 radius)
    {
        FormatInput();
        HandleInput(input.Length(), input.Unit(), radius, cam);
        Tweens.Stop(handle);
        handle.AnchoredPosition = input * radius * handleRange;
        rotationRect.LocalEulerAngles = new(0, 0, AngleFromUp());
        OnDragging?.Invoke();
    }

    private void Light()
    {
        isTouching = true;
        FadeArrow(1, 0.35f);
        Fade(walksWithKeys ? 0 : 1);
        OnPointDown?.Invoke();
    }

    private void LetGo()
    {
        input = Vector2.Zero;
        Fade(walksWithKeys ? 0 : Dim);
        isTouching = false;
        if (home is { } place && background.AnchoredPosition != place)
        {
            // It does not fly there: it appears.
            background.AnchoredPosition = place;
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

    /// <summary>Degrees from straight up to the push, to the left positive.</summary>
    private float AngleFromUp() =>
        input.LengthSquared() < 1e-15f ? 0 : MathF.Atan2(-input.X, input.Y) * 180 / MathF.PI;
}
