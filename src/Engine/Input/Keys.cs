using System.Numerics;

namespace Engine;

public enum Key : byte
{
    None,
    A, B, C, D, E, F, G, H, I, J, K, L, M, N, O, P, Q, R, S, T, U, V, W, X, Y, Z,
    Digit0, Digit1, Digit2, Digit3, Digit4, Digit5, Digit6, Digit7, Digit8, Digit9,
    Left, Right, Up, Down,
    Space, Enter, Escape, Tab, Backspace, Delete, Home, End,
    Shift, Control, Alt,
    F1, F2, F3, F4, F5, F6, F7, F8, F9, F10, F11, F12,
}

/// <summary>
/// State of the keyboard, which doesn't change during a frame.
/// While a text field has the focus, it receives all keys. To all other code, they appear as not pressed.
/// </summary>
public static class Keys
{
    private static readonly bool[] held = new bool[byte.MaxValue];
    private static readonly bool[] pressed = new bool[byte.MaxValue];
    private static readonly bool[] heldBefore = new bool[byte.MaxValue];

    public static bool IsHeld(Key key) => !Captured && held[(int)key];

    /// <summary>Returns whether the key was pressed in this frame.</summary>
    public static bool WasPressed(Key key) => !Captured && pressed[(int)key];

    /// <summary>Returns whether a modifier such as Alt is held, even if it was released in the same frame. Also works in text fields.</summary>
    public static bool IsWith(Key key) => heldBefore[(int)key] || pressed[(int)key];

    /// <summary>Direction of the WASD keys, the arrow keys or a gamepad's stick, with a length of at most 1.</summary>
    public static Vector2 Stick
    {
        get
        {
            if (DeviceInput.Stick != default && !Captured)
                return DeviceInput.Stick;
            var stick = new Vector2(
                Axis(Key.D, Key.Right) - Axis(Key.A, Key.Left),
                Axis(Key.W, Key.Up) - Axis(Key.S, Key.Down));
            return stick.LengthSquared() > 1 ? Vector2.Normalize(stick) : stick;

            static int Axis(Key letter, Key arrow) => IsHeld(letter) || IsHeld(arrow) ? 1 : 0;
        }
    }

    /// <summary>"WASD", or the letters in the same positions on the player's keyboard.</summary>
    public static string StickNames
    {
        get
        {
            const string american = "WASD";
            string own = string.Concat(american.Select(static place => Device.Services?.LetterOn(place)));
            return own.Length == american.Length ? own : american;
        }
    }

    /// <summary>Whether a text field has the focus.</summary>
    public static bool Captured => TextInput.Focused is not null;

    internal static bool FieldWasPressed(Key key) => pressed[(int)key];

    internal static bool FieldIsHeld(Key key) => held[(int)key];

    internal static void BeginFrame(List<(Key Key, bool Down)> changes)
    {
        Array.Clear(pressed);
        held.CopyTo(heldBefore, 0);
        foreach (var (key, down) in changes)
        {
            if (down && !held[(int)key])
                pressed[(int)key] = true;
            held[(int)key] = down;
        }
        // On many keyboards, Alt is held to type special characters. Release it here. Otherwise Enter right after one would count as Alt+Enter.
        if (Captured && Pointer.Typed.Count > 0)
            held[(int)Key.Alt] = heldBefore[(int)Key.Alt] = pressed[(int)Key.Alt] = false;
    }

    internal static void Reset()
    {
        Array.Clear(held);
        Array.Clear(pressed);
        Array.Clear(heldBefore);
    }
}
