using System.Runtime.InteropServices;

namespace Engine.Desktop;

/// <summary>
/// Detects released keys that the window library misses. On Linux the desktop takes over the keyboard while it is locked, shows a menu or
/// takes a screenshot. The library isn't told about keys that are released in the meantime, and the hero would keep walking. This class
/// asks the operating system instead.
/// </summary>
internal static partial class LostKeys
{
    /// <summary>Whether a pressed key has ever been reported. Some connections never report any.</summary>
    private static bool reportsKeys;

    /// <summary>Returns whether no key is pressed. Returns false if that is unknown.</summary>
    public static bool AreAllUp()
    {
        if (Display.Connection == 0)
            return false;
        Span<byte> keys = stackalloc byte[32];
        XQueryKeymap(Display.Connection, ref keys[0]);
        bool isAnyDown = keys.ContainsAnyExcept((byte)0);
        reportsKeys |= isAnyDown;
        return reportsKeys && !isAnyDown;
    }

    [LibraryImport("libX11.so.6")]
    private static partial int XQueryKeymap(nint display, ref byte keys);
}
