using System.Runtime.InteropServices;

namespace Engine.Desktop;

/// <summary>
/// Detects clicks that the window library misses. It reads the state of the mouse button only once per frame, so it doesn't notice a button that is pressed and
/// released in between, which is common on touchpads. This class asks the operating system how many times the button was pressed.
/// </summary>
internal static partial class MissedClicks
{
    private static readonly nint display = OperatingSystem.IsLinux() ? Connect() : 0;

    /// <summary>Number of presses that the window library hasn't reported yet.</summary>
    private static int unreported;

    /// <summary>Returns whether a press was missed. Call this once per frame.</summary>
    /// <param name="isPressed">Whether the window library reports a press.</param>
    public static bool Missed(bool isPressed)
    {
        // A press that has just happened may still be reported in the next frame.
        int missed = unreported - (isPressed ? 1 : 0), fresh = CountPresses();
        unreported = Math.Max(0, fresh + Math.Min(0, missed));
        return missed > 0;
    }

    private static int CountPresses()
    {
        // If the player has swapped the mouse buttons, the right one counts.
        if (OperatingSystem.IsWindows())
            return GetAsyncKeyState(GetSystemMetrics(ButtonsAreSwapped) == 0 ? 1 : 2) & 1;
        int count = 0;
        while (display != 0 && XPending(display) > 0)
        {
            XNextEvent(display, out var e);
            if (!XGetEventData(display, ref e))
                continue;
            // 56 is the offset of the button's number in the event's data.
            if (e.Kind == RawPress && IsFirstButton(Marshal.ReadInt32(e.Data, 56)))
                count++;
            XFreeEventData(display, ref e);
        }
        return count;
    }

    // On Linux, a separate connection to the display receives every press of a mouse button.

    private const int RawPress = 15;

    private static bool IsFirstButton(int number)
    {
        Span<byte> meanings = stackalloc byte[byte.MaxValue];
        return number <= XGetPointerMapping(display, ref meanings[0], meanings.Length) && meanings[number - 1] == 1;
    }

    private static nint Connect()
    {
        try
        {
            nint opened = XOpenDisplay(0);
            int major = 2, minor = 2;
            if (opened == 0 || !XQueryExtension(opened, "XInputExtension", out _, out _, out _) || XIQueryVersion(opened, ref major, ref minor) != 0)
                return 0;
            nint bits = Marshal.AllocHGlobal(4);
            Marshal.WriteInt32(bits, 1 << RawPress);
            const int allMasters = 1;
            var mask = new EventMask { Device = allMasters, Length = 4, Bits = bits };
            XISelectEvents(opened, XDefaultRootWindow(opened), ref mask, 1);
            Marshal.FreeHGlobal(bits);
            return opened;
        }
        catch (Exception e) when (e is DllNotFoundException or EntryPointNotFoundException)
        {
            return 0;
        }
    }

    [StructLayout(LayoutKind.Sequential)]
    private struct EventMask
    {
        public int Device, Length;
        public nint Bits;
    }

    [StructLayout(LayoutKind.Explicit, Size = 192)]
    private struct Event
    {
        [FieldOffset(36)] public int Kind;
        [FieldOffset(48)] public nint Data;
    }

    [LibraryImport("libX11.so.6")]
    private static partial nint XOpenDisplay(nint name);

    [LibraryImport("libX11.so.6")]
    private static partial nint XDefaultRootWindow(nint display);

    [LibraryImport("libX11.so.6", StringMarshalling = StringMarshalling.Utf8)]
    [return: MarshalAs(UnmanagedType.Bool)]
    private static partial bool XQueryExtension(nint display, string name, out int opcode, out int firstEvent, out int firstError);

    [LibraryImport("libX11.so.6")]
    private static partial int XPending(nint display);

    [LibraryImport("libX11.so.6")]
    private static partial int XNextEvent(nint display, out Event e);

    [LibraryImport("libX11.so.6")]
    [return: MarshalAs(UnmanagedType.Bool)]
    private static partial bool XGetEventData(nint display, ref Event e);

    [LibraryImport("libX11.so.6")]
    private static partial void XFreeEventData(nint display, ref Event e);

    [LibraryImport("libX11.so.6")]
    private static partial int XGetPointerMapping(nint display, ref byte meanings, int count);

    [LibraryImport("libXi.so.6")]
    private static partial int XIQueryVersion(nint display, ref int major, ref int minor);

    [LibraryImport("libXi.so.6")]
    private static partial int XISelectEvents(nint display, nint window, ref EventMask masks, int count);

    // On Windows, the lowest bit of the result tells whether the button has been pressed since the last call.

    [LibraryImport("user32.dll")]
    private static partial short GetAsyncKeyState(int key);

    private const int ButtonsAreSwapped = 23;

    [LibraryImport("user32.dll")]
    private static partial int GetSystemMetrics(int what);
}
