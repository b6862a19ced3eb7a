using System.Runtime.InteropServices;

namespace Engine.Desktop;

/// <summary>Checks whether a window with OpenGL can be opened. If it can't, the window library itself would end the program.</summary>
internal static partial class Display
{
    /// <summary>Connection to the desktop on Linux, otherwise 0.</summary>
    public static nint Connection { get; private set; }

    public static bool IsUsable => !OperatingSystem.IsLinux() || HasOpenGl();

    private static bool HasOpenGl()
    {
        try
        {
            nint display = Connection = XOpenDisplay(null);
            if (display == 0)
                return false;
            // Keep the connection open. Some displays reset when their last client disconnects, and opening the window would fail.
            return XQueryExtension(display, "GLX", out _, out _, out _) != 0 && NativeLibrary.TryLoad("libGL.so.1", out _);
        }
        catch (DllNotFoundException)
        {
            return false;
        }
    }

    [LibraryImport("libX11.so.6", StringMarshalling = StringMarshalling.Utf8)]
    private static partial nint XOpenDisplay(string? name);

    [LibraryImport("libX11.so.6", StringMarshalling = StringMarshalling.Utf8)]
    private static partial int XQueryExtension(nint display, string name, out int opcode, out int firstEvent, out int firstError);
}
