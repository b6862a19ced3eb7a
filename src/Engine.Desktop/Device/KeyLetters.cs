using System.Runtime.InteropServices;
using Raylib_cs;

namespace Engine.Desktop;

/// <summary>
/// Finds the letters on the player's keyboard. The window library names every key as on an American keyboard, so this class asks the
/// operating system.
/// </summary>
internal static partial class KeyLetters
{
    /// <summary>Characters of an American keyboard, by scan code.</summary>
    private const string AmericanKeys = "  1234567890-=  QWERTYUIOP[]  ASDFGHJKL;'` \\ZXCVBNM,./";

    /// <summary>
    /// Returns the character on a key, in upper case, or null if it is unknown or not Latin. In that case, assume the American layout:
    /// keyboards for other alphabets use it for their Latin letters.
    /// </summary>
    public static char? On(KeyboardKey key)
    {
        int number = AmericanKeys.IndexOf((char)key);
        uint character = number <= 0 ? 0
            : OperatingSystem.IsWindows() ? MapVirtualKey(MapVirtualKey((uint)number, NumberToKey), KeyToCharacter)
            : Display.Connection != 0 ? AskDesktop(number)
            : 0;
        return character is > ' ' and <= 0xFF ? char.ToUpperInvariant((char)character) : null;
    }

    private const uint Keyboard = 0x100, KindsAndCharacters = 3;

    private static uint AskDesktop(int number)
    {
        // The state begins with the number of the active keyboard layout.
        Span<byte> state = stackalloc byte[32];
        XkbGetState(Display.Connection, Keyboard, ref state[0]);
        nint map = XkbGetMap(Display.Connection, KindsAndCharacters, Keyboard);
        if (map == 0)
            return 0;
        XkbTranslateKeyCode(map, (byte)(number + 8), (uint)state[0] << 13, out _, out nuint character);
        XkbFreeKeyboard(map, 0, 1);
        return (uint)character;
    }

    [LibraryImport("libX11.so.6")]
    private static partial int XkbGetState(nint display, uint device, ref byte state);

    [LibraryImport("libX11.so.6")]
    private static partial nint XkbGetMap(nint display, uint parts, uint device);

    [LibraryImport("libX11.so.6")]
    private static partial int XkbTranslateKeyCode(nint map, byte code, uint modifiers, out uint unused, out nuint character);

    [LibraryImport("libX11.so.6")]
    private static partial void XkbFreeKeyboard(nint map, uint parts, int all);

    private const uint NumberToKey = 1, KeyToCharacter = 2;

    [LibraryImport("user32.dll", EntryPoint = "MapVirtualKeyW")]
    private static partial uint MapVirtualKey(uint what, uint way);
}
