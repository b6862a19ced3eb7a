using System.Numerics;
using Raylib_cs;

namespace Engine.Desktop;

/// <summary>Hands mouse, touches, keys and wheel to the engine. Call it once before each frame.</summary>
public static class DeviceReader
{
    private static readonly (KeyboardKey Device, Key Key)[] keys = MakeKeys();
    private static readonly List<int> down = [];
    private static readonly List<int> seen = [];

    /// <summary>A click that was made up for ends one frame after its press: else what it opens would take it for a press beside itself, and close.</summary>
    private static bool isShortClick;
    private static Vector2 lastMouse = new(float.NaN);

    /// <summary>Where it was when the devices were read last, whatever the game was told.</summary>
    private static Vector2 mouseBefore;

    /// <summary>1.5 where the desktop shows everything at 150 %. macOS counts in such larger pixels itself.</summary>
    internal static float DisplayScale => OperatingSystem.IsMacOS() ? 1 : MathF.Max(1, Raylib.GetWindowScaleDPI().X);

    public static void Read()
    {
        Screen.Scale = DisplayScale;
        // Some systems give a minimised window no size.
        if (!Raylib.IsWindowMinimized())
            Screen.Resize(Raylib.GetRenderWidth(), Raylib.GetRenderHeight());
        if (Raylib.GetTouchPointCount() > 0 && !Raylib.IsMouseButtonDown(MouseButton.Left))
            ReadTouches();
        else
            ReadMouse();
        var wheel = Raylib.GetMouseWheelMoveV();
        if (wheel != default)
            DeviceInput.Wheel(wheel);
        bool? areUp = null;
        foreach (var (device, key) in keys)
            if (Raylib.IsKeyReleased(device))
                DeviceInput.KeyUp(key);
            else if (!Raylib.IsKeyDown(device))
                continue;
            // One whose release was lost only repeats itself when it is pressed again.
            else if (Raylib.IsKeyPressed(device) || Raylib.IsKeyPressedRepeat(device))
                DeviceInput.KeyDown(key);
            else if (areUp ??= LostKeys.AreAllUp())
                DeviceInput.KeyUp(key);
        // With Alt it is a letter of its own on some keyboards.
        bool isCommand = IsDown(Key.Control) && !IsDown(Key.Alt);
        // What went down and up again since the last frame shows only here.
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

    private static bool IsDown(Key wanted)
    {
        foreach (var (device, key) in keys)
            if (key == wanted && Raylib.IsKeyDown(device))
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
        bool isMadeUpFor = wasMissed && Raylib.IsCursorOnScreen() && !isPressed && !Raylib.IsMouseButtonDown(MouseButton.Left);
        if (!isMadeUpFor && !isShortClick && mouse != lastMouse)
            DeviceInput.Move(lastMouse = mouse);
        if (isShortClick)
            DeviceInput.Release(lastMouse);
        // What was missed was meant where the mouse has been, not where it is by now.
        if (isMadeUpFor)
            DeviceInput.Press(lastMouse = mouseBefore);
        (isShortClick, mouseBefore) = (isMadeUpFor, mouse);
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
            // Id 0 is the mouse's.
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
        // Copying and pasting go by another key there.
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
