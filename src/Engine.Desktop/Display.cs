using System.Runtime.InteropServices;

namespace Engine.Desktop;

/// <summary>Looks whether a window with OpenGL can be opened at all: the window library itself ends the program when it cannot.</summary>
internal static partial class Display
{
    /// <summary>To the desktop of Linux; else 0.</summary>
    public static nint Connection { get; private set; }

    public static bool IsUsable => !OperatingSystem.IsLinux() || HasOpenGl();

    private static bool HasOpenGl()
    {
        try
        {
            nint display = Connection = XOpenDisplay(null);
            if (display == 0)
                return false;
            // The connection stays: some displays begin anew when their last visitor leaves, and the window would meet none.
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
