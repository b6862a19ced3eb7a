using System.Numerics;

namespace Engine;

/// <summary>
/// Input reported since the last frame. The game window or a test writes it, and the next frame reads it.
/// Positions are in screen pixels from the bottom left.
/// </summary>
public static class DeviceInput
{
    internal static readonly List<(int Id, Vector2 Position, TouchPhase Phase)> Touches = [];
    internal static readonly List<(Key Key, bool Down)> KeyChanges = [];
    internal static readonly List<char> Typed = [];
    internal static Vector2 WheelTurn;
    internal static Vector2? Hover;

    /// <summary>Position of a gamepad's stick, with a length of at most 1. It stays until it is changed.</summary>
    public static Vector2 Stick { get; set; }

    /// <summary>Reports that a finger touched the screen or, with id 0, that the mouse button was pressed.</summary>
    public static void Press(Vector2 position, int id = 0) => Touches.Add((id, position, TouchPhase.Began));

    public static void Move(Vector2 position, int id = 0)
    {
        if (id == 0)
            Hover = position;
        Touches.Add((id, position, TouchPhase.Moved));
    }

    public static void Release(Vector2 position, int id = 0) => Touches.Add((id, position, TouchPhase.Ended));

    /// <summary>Reports that a finger was lifted at its last position.</summary>
    public static void Lift(int id = 0) => Touches.Add((id, new(float.NaN), TouchPhase.Ended));

    /// <summary>Reports that the system canceled a press. No click follows.</summary>
    public static void Cancel(int id = 0) => Touches.Add((id, default, TouchPhase.Cancelled));

    /// <summary>Reports a movement of the mouse wheel in notches. Positive values are up.</summary>
    public static void Wheel(float notches) => WheelTurn += new Vector2(0, notches);

    public static void Wheel(Vector2 notches) => WheelTurn += notches;

    public static void KeyDown(Key key) => KeyChanges.Add((key, true));

    public static void KeyUp(Key key) => KeyChanges.Add((key, false));

    /// <summary>
    /// Reports a typed character for text fields, according to the keyboard layout. Ctrl+A arrives as character 1, Ctrl+B as 2, and so on.
    /// </summary>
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
