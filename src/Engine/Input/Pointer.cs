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

/// <summary>One finger (or the mouse) in this frame.</summary>
public readonly record struct Touch(int Id, Vector2 Position, Vector2 Movement, TouchPhase Phase);

/// <summary>The one pointer: mouse or first touch. Constant for the whole frame.</summary>
public static class Pointer
{
    private static readonly List<Touch> touches = [];
    private static readonly List<char> typed = [];

    /// <summary>Went down in this frame, anywhere, also over the interface.</summary>
    public static bool WasPressed { get; private set; }

    public static bool WasReleased { get; private set; }

    /// <summary>The touch ended without a release: the system took it.</summary>
    public static bool WasCancelled { get; private set; }

    public static bool IsHeld { get; private set; }

    /// <summary>In screen pixels from the bottom left.</summary>
    public static Vector2 Position { get; private set; }

    /// <summary>The last that moved was the mouse, not a finger.</summary>
    public static bool IsMouse { get; private set; }

    /// <summary>Movement since the last frame, in pixels.</summary>
    public static Vector2 Movement { get; private set; }

    /// <summary>Where the last press was.</summary>
    public static Vector2 PressPosition { get; private set; }

    /// <summary>The part of the interface that a touch of this point of the screen would reach.</summary>
    public static SceneObject? PartAt(Vector2 point) => UiEvents.HitTest(point)?.Object;

    /// <summary>Movement of the pointer as an axis: pixels / 20.</summary>
    public static Vector2 Axis => Movement * 0.05f;

    /// <summary>Wheel notches of this frame, up positive.</summary>
    public static Vector2 Wheel { get; private set; }

    public static int TouchCount => touches.Count;

    public static IReadOnlyList<Touch> Touches => touches;

    public static Touch? FirstTouch => touches.Count > 0 ? touches[0] : null;

    /// <summary>Lets a second finger count (the world map's zoom). Else a frame with two touches gives no interface input.</summary>
    public static bool MultiTouch { get; set; }

    public static bool IsPhone { get; set; }

    internal static IReadOnlyList<char> Typed => typed;

    /// <summary>Steps until the devices are read again, this one among them.</summary>
    internal static int StepsLeft { get; set; } = 1;

    internal static void BeginFrame()
    {
        (WasPressed, WasReleased, WasCancelled) = (false, false, false);
        var before = Position;
        for (int i = touches.Count - 1; i >= 0; i--)
            if (touches[i].Phase is TouchPhase.Ended or TouchPhase.Cancelled)
                touches.RemoveAt(i);
            else
                touches[i] = touches[i] with { Movement = default, Phase = TouchPhase.Still };
        if (DeviceInput.Hover is { } hover && touches.Count == 0)
            (Position, IsMouse) = (hover, true);
        bool isOnItsWay = MoveOn();
        if (!isOnItsWay)
            foreach (var (id, position, phase) in DeviceInput.Touches)
                Take(id, position, phase);
        Movement = WasPressed && touches.Count > 0 && touches[0].Movement == default ? default : Position - before;
        IsHeld = touches.Count > 0 && touches[0].Phase is not (TouchPhase.Ended or TouchPhase.Cancelled);
        Wheel = DeviceInput.WheelTurn;
        typed.Clear();
        typed.AddRange(DeviceInput.Typed);
        Keys.BeginFrame(DeviceInput.KeyChanges);
        DeviceInput.Clear(withTouches: !isOnItsWay);
    }

    /// <summary>A finger that is down comes evenly through all steps; what it does then happens in the last.</summary>
    private static bool MoveOn()
    {
        bool any = false;
        foreach (var (id, position, phase) in DeviceInput.Touches)
        {
            int index = touches.FindIndex(t => t.Id == id);
            if (StepsLeft == 1 || phase != TouchPhase.Moved || index < 0)
                break;
            Take(id, Vector2.Lerp(touches[index].Position, position, 1f / StepsLeft), phase);
            any = true;
        }
        return any;
    }

    private static void Take(int id, Vector2 position, TouchPhase phase)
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
            // A touch that began in this frame says so, however far it came since.
            var shown = phase == TouchPhase.Moved && (touch.Phase == TouchPhase.Began || position == touch.Position) ? touch.Phase : phase;
            touches[index] = new(id, position, touch.Movement + position - touch.Position, shown);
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
        typed.Clear();
        DeviceInput.Clear();
        DeviceInput.Stick = default;
        Keys.Reset();
        Screen.Reset();
        (WasPressed, WasReleased, WasCancelled, IsHeld, MultiTouch, IsPhone, IsMouse) = (false, false, false, false, false, false, false);
        (Position, Movement, PressPosition, Wheel) = (default, default, default, default);
    }
}
