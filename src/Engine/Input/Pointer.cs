using System.Numerics;

namespace Engine;

public enum TouchPhase : byte
{
    Began,
    Moved,
    Still,
    Ended,
    Cancelled,
}

/// <summary>A finger or the mouse in the current frame.</summary>
public readonly record struct Touch(int Id, Vector2 Position, Vector2 Movement, TouchPhase Phase);

/// <summary>The main pointer: the mouse or the first finger. Its state doesn't change during a frame.</summary>
public static class Pointer
{
    private static readonly List<Touch> touches = [];
    private static readonly List<char> typed = [];

    /// <summary>
    /// Whether the pointer was pressed in this frame, on the UI or anywhere else. Excludes the second click of a double click if it doesn't count.
    /// </summary>
    public static bool WasPressed { get; internal set; }

    public static bool WasReleased { get; private set; }

    /// <summary>Whether the system canceled the press in this frame.</summary>
    public static bool WasCancelled { get; private set; }

    public static bool IsHeld { get; private set; }

    /// <summary>Position in screen pixels from the bottom left.</summary>
    public static Vector2 Position { get; private set; }

    /// <summary>Whether the pointer was last moved with the mouse, not with a finger.</summary>
    public static bool IsMouse { get; private set; }

    /// <summary>Movement since the last frame in screen pixels.</summary>
    public static Vector2 Movement { get; private set; }

    /// <summary>Position of the last press in screen pixels.</summary>
    public static Vector2 PressPosition { get; private set; }

    /// <summary>Returns the UI element that a click at a screen position would reach, or null if there is none.</summary>
    public static SceneObject? PartAt(Vector2 point) => UiEvents.HitTest(point)?.Object;

    /// <summary>Movement since the last frame, in units of 20 pixels.</summary>
    public static Vector2 Axis => Movement * 0.05f;

    /// <summary>Movement of the mouse wheel in this frame, in notches. Positive values are up.</summary>
    public static Vector2 Wheel { get; private set; }

    public static int TouchCount => touches.Count;

    public static IReadOnlyList<Touch> Touches => touches;

    public static Touch? FirstTouch => touches.Count > 0 ? touches[0] : null;

    /// <summary>
    /// Whether a second finger is allowed, for example to zoom the world map. If not, the UI ignores presses and drags while two fingers touch the screen.
    /// </summary>
    public static bool MultiTouch { get; set; }

    public static bool IsPhone { get; set; }

    internal static IReadOnlyList<char> Typed => typed;

    /// <summary>Number of frames until the devices are read again, including the current one.</summary>
    internal static int StepsLeft { get; set; } = 1;

    internal static void BeginFrame()
    {
        WasPressed = false;
        WasReleased = false;
        WasCancelled = false;
        var before = Position;
        for (int i = touches.Count - 1; i >= 0; i--)
            if (touches[i].Phase is TouchPhase.Ended or TouchPhase.Cancelled)
                touches.RemoveAt(i);
            else
                touches[i] = touches[i] with { Movement = default, Phase = TouchPhase.Still };
        if (DeviceInput.Hover is { } hover && touches.Count == 0)
        {
            Position = hover;
            IsMouse = true;
        }
        bool isMovingOn = SpreadMovements();
        if (!isMovingOn)
            foreach (var (id, position, phase) in DeviceInput.Touches)
                ApplyChange(id, position, phase);
        Movement = WasPressed && touches.Count > 0 && touches[0].Movement == default ? default : Position - before;
        IsHeld = touches.Count > 0 && touches[0].Phase is not (TouchPhase.Ended or TouchPhase.Cancelled);
        Wheel = DeviceInput.WheelTurn;
        typed.Clear();
        typed.AddRange(DeviceInput.Typed);
        Keys.BeginFrame(DeviceInput.KeyChanges);
        DeviceInput.Clear(withTouches: !isMovingOn);
    }

    /// <summary>
    /// Spreads movements evenly over the frames until the devices are read again. A press or release after a movement waits for the last of these frames.
    /// Returns whether anything was moved.
    /// </summary>
    private static bool SpreadMovements()
    {
        bool any = false;
        foreach (var (id, position, phase) in DeviceInput.Touches)
        {
            int index = touches.FindIndex(t => t.Id == id);
            if (StepsLeft == 1 || phase != TouchPhase.Moved || index < 0)
                break;
            ApplyChange(id, Vector2.Lerp(touches[index].Position, position, 1f / StepsLeft), phase);
            any = true;
        }
        return any;
    }

    private static void ApplyChange(int id, Vector2 position, TouchPhase phase)
    {
        int index = touches.FindIndex(t => t.Id == id);
        IsMouse &= id == 0;
        if (phase == TouchPhase.Began)
        {
            if (index >= 0)
                touches.RemoveAt(index);
            touches.Add(new(id, position, default, phase));
            index = touches.Count - 1;
        }
        else if (index < 0)
            return;
        else
        {
            var touch = touches[index];
            if (phase == TouchPhase.Cancelled || float.IsNaN(position.X))
                position = touch.Position;
            // If the press began in this frame, keep that phase even if the pointer has moved since.
            var newPhase = phase == TouchPhase.Moved && (touch.Phase == TouchPhase.Began || position == touch.Position) ? touch.Phase : phase;
            touches[index] = new(id, position, touch.Movement + position - touch.Position, newPhase);
        }
        if (index != 0)
            return;
        Position = position;
        if (phase == TouchPhase.Began)
        {
            WasPressed = true;
            PressPosition = position;
        }
        WasReleased |= phase == TouchPhase.Ended;
        WasCancelled |= phase == TouchPhase.Cancelled;
    }

    internal static void Reset()
    {
        touches.Clear();
        DeviceInput.Clear();
        DeviceInput.Stick = default;
        Keys.Reset();
        Screen.Reset();
        MultiTouch = false;
        IsPhone = false;
        IsMouse = false;
        Position = default;
    }
}
