using System.Runtime.InteropServices;

namespace Engine.Desktop;

/// <summary>
/// On Linux the desktop takes the keyboard for itself while it is locked, shows a menu or photographs the screen. The window library never
/// hears of keys that are let go meanwhile, and the hero would walk on for ever. Here the system itself is asked.
/// </summary>
internal static partial class LostKeys
{
    /// <summary>Some connections are never told of any key.</summary>
    private static bool isTold;

    /// <summary>No key of the keyboard is down. False where nobody knows.</summary>
    public static bool AreAllUp()
    {
        if (Display.Connection == 0)
            return false;
        Span<byte> keys = stackalloc byte[32];
        XQueryKeymap(Display.Connection, ref keys[0]);
        bool isAnyDown = keys.ContainsAnyExcept((byte)0);
        isTold |= isAnyDown;
        return isTold && !isAnyDown;
    }

    [LibraryImport("libX11.so.6")]
    private static partial int XQueryKeymap(nint display, ref byte keys);
}
