using System.Numerics;

namespace Engine;

/// <summary>
/// What the devices report between two frames: the window writes it, tests write it, the next frame reads it once.
/// Points are in screen pixels from the bottom left.
/// </summary>
public static class DeviceInput
{
    internal static readonly List<(int Id, Vector2 Position, TouchPhase Phase)> Touches = [];
    internal static readonly List<(Key Key, bool Down)> KeyChanges = [];
    internal static readonly List<char> Typed = [];
    internal static Vector2 WheelTurn;
    internal static Vector2? Hover;

    /// <summary>A gamepad's stick; stays as it was set. Length at most 1.</summary>
    public static Vector2 Stick { get; set; }

    /// <summary>A finger, or the mouse button with id 0, goes down.</summary>
    public static void Press(Vector2 position, int id = 0) => Touches.Add((id, position, TouchPhase.Began));

    public static void Move(Vector2 position, int id = 0)
    {
        if (id == 0)
            Hover = position;
        Touches.Add((id, position, TouchPhase.Moved));
    }

    public static void Release(Vector2 position, int id = 0) => Touches.Add((id, position, TouchPhase.Ended));

    /// <summary>A finger goes up where it was last.</summary>
    public static void Lift(int id = 0) => Touches.Add((id, new(float.NaN), TouchPhase.Ended));

    /// <summary>The system took the touch away: no click follows.</summary>
    public static void Cancel(int id = 0) => Touches.Add((id, default, TouchPhase.Cancelled));

    /// <summary>Wheel notches, up positive.</summary>
    public static void Wheel(float turn) => WheelTurn += new Vector2(0, turn);

    public static void Wheel(Vector2 turn) => WheelTurn += turn;

    public static void KeyDown(Key key) => KeyChanges.Add((key, true));

    public static void KeyUp(Key key) => KeyChanges.Add((key, false));

    /// <summary>A character as the keyboard layout gives it, for text fields. Control and a letter come as the control character: A as 1.</summary>
    public static void Type(char character) => Typed.Add(character);

    internal static void Clear(bool withTouches = true)
    {
        if (withTouches)
            Touches.Clear();
        KeyChanges.Clear();
        Typed.Clear();
        WheelTurn = default;
        Hover = null;
    }
}
