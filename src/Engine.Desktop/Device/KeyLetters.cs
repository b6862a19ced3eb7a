using System.Runtime.InteropServices;
using Raylib_cs;

namespace Engine.Desktop;

/// <summary>
/// The window library names a key by what stands in its place on an American keyboard. Here the system itself is asked what the player's own
/// has there.
/// </summary>
internal static partial class KeyLetters
{
    /// <summary>What an American one has, by the keys' numbers.</summary>
    private const string Places = "  1234567890-=  QWERTYUIOP[]  ASDFGHJKL;'` \\ZXCVBNM,./";

    /// <summary>As a capital. Nothing where nobody knows, or where another alphabet stands: such keyboards have both.</summary>
    public static char? On(KeyboardKey key)
    {
        int number = Places.IndexOf((char)key);
        uint sign = number <= 0 ? 0
            : OperatingSystem.IsWindows() ? MapVirtualKey(MapVirtualKey((uint)number, NumberToKey), KeyToSign)
            : Display.Connection != 0 ? AskDesktop(number)
            : 0;
        return sign is > ' ' and <= 0xFF ? char.ToUpperInvariant((char)sign) : null;
    }

    // Linux

    private const uint Keyboard = 0x100, KindsAndSigns = 3;

    private static uint AskDesktop(int number)
    {
        // It begins with the one of several layouts that is in use.
        Span<byte> state = stackalloc byte[32];
        XkbGetState(Display.Connection, Keyboard, ref state[0]);
        nint map = XkbGetMap(Display.Connection, KindsAndSigns, Keyboard);
        if (map == 0)
            return 0;
        XkbTranslateKeyCode(map, (byte)(number + 8), (uint)state[0] << 13, out _, out nuint sign);
        XkbFreeKeyboard(map, 0, 1);
        return (uint)sign;
    }

    [LibraryImport("libX11.so.6")]
    private static partial int XkbGetState(nint display, uint device, ref byte state);

    [LibraryImport("libX11.so.6")]
    private static partial nint XkbGetMap(nint display, uint parts, uint device);

    [LibraryImport("libX11.so.6")]
    private static partial int XkbTranslateKeyCode(nint map, byte code, uint modifiers, out uint unused, out nuint sign);

    [LibraryImport("libX11.so.6")]
    private static partial void XkbFreeKeyboard(nint map, uint parts, int all);

    // Windows

    private const uint NumberToKey = 1, KeyToSign = 2;

    [LibraryImport("user32.dll", EntryPoint = "MapVirtualKeyW")]
    private static partial uint MapVirtualKey(uint what, uint way);
}
