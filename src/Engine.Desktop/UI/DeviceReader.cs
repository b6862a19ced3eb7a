using System.Numerics;
using Raylib_cs;

namespace Engine.Desktop;

/// <summary>Passes mouse, touch, keyboard and wheel input to the engine. Call <see cref="Read"/> once before each frame.</summary>
public static class DeviceReader
{
    private static readonly (KeyboardKey Device, Key Key)[] keys = MakeKeys();
    private static readonly List<int> down = [];
    private static readonly List<int> seen = [];

    /// <summary>
    /// Whether the current press replaces a missed click. It is released one frame later. Otherwise a window that it opens would treat the
    /// release as a click outside, and close.
    /// </summary>
    private static bool isShortClick;
    private static Vector2 lastMouse = new(float.NaN);

    /// <summary>Position of the mouse when the devices were last read, even if the game wasn't told about it.</summary>
    private static Vector2 mouseBefore;

    /// <summary>Scale of the desktop, for example 1.5 for 150%. Always 1 on macOS, where the pixels are already scaled.</summary>
    internal static float DisplayScale => OperatingSystem.IsMacOS() ? 1 : MathF.Max(1, Raylib.GetWindowScaleDPI().X);

    public static void Read()
    {
        Screen.Scale = DisplayScale;
        // Some systems report no size for a minimized window.
        if (!Raylib.IsWindowMinimized())
            Screen.Resize(Raylib.GetRenderWidth(), Raylib.GetRenderHeight());
        if (Raylib.GetTouchPointCount() > 0 && !Raylib.IsMouseButtonDown(MouseButton.Left))
            ReadTouches();
        else
            ReadMouse();
        var wheel = Raylib.GetMouseWheelMoveV();
        if (wheel != default)
            DeviceInput.Wheel(wheel);
        bool? areAllUp = null;
        foreach (var (device, key) in keys)
            if (Raylib.IsKeyReleased(device))
                DeviceInput.KeyUp(key);
            else if (!Raylib.IsKeyDown(device))
                continue;
            // If the release of a key was missed, pressing it again is only reported as a repetition.
            else if (Raylib.IsKeyPressed(device) || Raylib.IsKeyPressedRepeat(device))
                DeviceInput.KeyDown(key);
            else if (areAllUp ??= LostKeys.AreAllUp())
                DeviceInput.KeyUp(key);
        // On some keyboards, Control and Alt together type a letter.
        bool isCommand = IsDown(Key.Control) && !IsDown(Key.Alt);
        // Keys that were pressed and released since the last frame are reported only here.
        for (int tapped = Raylib.GetKeyPressed(); tapped > 0; tapped = Raylib.GetKeyPressed())
        {
            var key = Array.Find(keys, pair => pair.Device == (KeyboardKey)tapped).Key;
            if (key != Key.None && !Raylib.IsKeyDown((KeyboardKey)tapped))
            {
                DeviceInput.KeyDown(key);
                DeviceInput.KeyUp(key);
                isCommand |= key == Key.Control;
            }
            if (isCommand && (KeyLetters.On((KeyboardKey)tapped) ?? (char)tapped) is >= 'A' and <= 'Z' and var letter)
                DeviceInput.Type((char)(letter - '@'));
        }
        for (int typed = Raylib.GetCharPressed(); typed > 0; typed = Raylib.GetCharPressed())
            foreach (char c in char.ConvertFromUtf32(typed))
                DeviceInput.Type(c);
    }

    private static bool IsDown(Key target)
    {
        foreach (var (device, key) in keys)
            if (key == target && Raylib.IsKeyDown(device))
                return true;
        return false;
    }

    private static void ReadMouse()
    {
        foreach (int id in down)
            DeviceInput.Cancel(id);
        down.Clear();
        var mouse = Flip(Raylib.GetMousePosition());
        bool isPressed = Raylib.IsMouseButtonPressed(MouseButton.Left), wasMissed = MissedClicks.Missed(isPressed);
        bool replacesMissed = wasMissed && Raylib.IsCursorOnScreen() && !isPressed && !Raylib.IsMouseButtonDown(MouseButton.Left);
        if (!replacesMissed && !isShortClick && mouse != lastMouse)
            DeviceInput.Move(lastMouse = mouse);
        if (isShortClick)
            DeviceInput.Release(lastMouse);
        // Use the mouse's previous position, because the missed click happened before the mouse moved on.
        if (replacesMissed)
            DeviceInput.Press(lastMouse = mouseBefore);
        isShortClick = replacesMissed;
        mouseBefore = mouse;
        if (isPressed)
            DeviceInput.Press(mouse);
        if (Raylib.IsMouseButtonReleased(MouseButton.Left))
            DeviceInput.Release(mouse);
    }

    private static void ReadTouches()
    {
        seen.Clear();
        for (int i = 0; i < Raylib.GetTouchPointCount(); i++)
        {
            // Add 1, because id 0 is the mouse.
            int id = Raylib.GetTouchPointId(i) + 1;
            var at = Flip(Raylib.GetTouchPosition(i));
            seen.Add(id);
            if (down.Contains(id))
                DeviceInput.Move(at, id);
            else
            {
                down.Add(id);
                DeviceInput.Press(at, id);
            }
        }
        for (int i = down.Count - 1; i >= 0; i--)
            if (!seen.Contains(down[i]))
            {
                DeviceInput.Lift(down[i]);
                down.RemoveAt(i);
            }
    }

    private static Vector2 Flip(Vector2 point)
    {
        var scale = Screen.Size / new Vector2(Math.Max(1, Raylib.GetScreenWidth()), Math.Max(1, Raylib.GetScreenHeight()));
        return new(point.X * scale.X, Screen.Height - point.Y * scale.Y);
    }

    private static (KeyboardKey, Key)[] MakeKeys()
    {
        var found = new List<(KeyboardKey, Key)>
        {
            (KeyboardKey.LeftShift, Key.Shift), (KeyboardKey.RightShift, Key.Shift),
            (KeyboardKey.LeftControl, Key.Control), (KeyboardKey.RightControl, Key.Control),
            (KeyboardKey.LeftAlt, Key.Alt), (KeyboardKey.RightAlt, Key.Alt), (KeyboardKey.KpEnter, Key.Enter),
        };
        // On macOS, the Command key is used for copying and pasting.
        if (OperatingSystem.IsMacOS())
            found.AddRange([(KeyboardKey.LeftSuper, Key.Control), (KeyboardKey.RightSuper, Key.Control)]);
        for (var key = Key.Digit0; key <= Key.Digit9; key++)
            found.Add((KeyboardKey.Zero + (key - Key.Digit0), key));
        foreach (var key in Enum.GetValues<Key>())
            if (Enum.TryParse<KeyboardKey>(key.ToString(), out var device) && device != KeyboardKey.Null)
                found.Add((device, key));
        return [.. found];
    }
}
