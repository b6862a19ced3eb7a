using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using Raylib_cs;

namespace Engine.Desktop;

/// <summary>Checks whether a window with OpenGL can be opened. If it can't, the window library itself would end the program.</summary>
internal static partial class Display
{
    /// <summary>
    /// Beginnings of the messages with which the window library says that it can't open a window: because it can't start, or because OpenGL,
    /// the required version of it or a suitable pixel format is missing.
    /// </summary>
    private static readonly string[] fatalMessages = ["GLFW: Failed to ", "GLFW: Error: 65542 ", "GLFW: Error: 65543 ", "GLFW: Error: 65545 "];

    private const string NoOpenGl = "The game window couldn't be opened. The game needs a desktop with OpenGL 3.3.";

    /// <summary>Connection to the desktop on Linux, otherwise 0.</summary>
    public static nint Connection { get; private set; }

    /// <summary>Returns what prevents the window from opening, or null if nothing is known to.</summary>
    public static string? FindProblem()
    {
        if (!NativeLibrary.TryLoad(Raylib.NativeLibName, typeof(Raylib).Assembly, null, out _))
            return "The game's window library can't be loaded. It needs Windows 10, macOS 15, or Linux with an x64 processor and glibc 2.35 (or later versions).";
        if (!OperatingSystem.IsLinux())
            return null;
        // Keep the connection open. Some displays reset when their last client disconnects, and opening the window would fail.
        if (!NativeLibrary.TryLoad("libX11.so.6", out _) || (Connection = XOpenDisplay(null)) == 0)
            return "The game window couldn't be opened, because there is no X11 desktop. On a Wayland desktop, please install XWayland.";
        return XQueryExtension(Connection, "GLX", out _, out _, out _) != 0 && NativeLibrary.TryLoad("libGL.so.1", out _) ? null : NoOpenGl;
    }

    /// <summary>
    /// Receives the messages of the window library while it opens the window. Ends the program if that fails, because the library would
    /// continue without a window, and crash.
    /// </summary>
    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    public static unsafe void QuitIfWindowFails(int level, sbyte* format, sbyte* arguments)
    {
        string message = Logging.GetLogMessage((nint)format, (nint)arguments);
        Log.Warning(message);
        if (level != (int)TraceLogLevel.Fatal && !fatalMessages.Any(start => message.StartsWith(start, StringComparison.Ordinal)))
            return;
        Report(NoOpenGl);
        Environment.Exit(1);
    }

    /// <summary>Tells the player why the window can't be opened.</summary>
    public static void Report(string reason)
    {
        Log.Error(reason);
        // On Windows, the game starts without a console.
        if (OperatingSystem.IsWindows())
            MessageBoxW(0, reason, title: null, 0);
    }

    [LibraryImport("user32.dll", StringMarshalling = StringMarshalling.Utf16)]
    private static partial int MessageBoxW(nint owner, string text, string? title, uint type);

    [LibraryImport("libX11.so.6", StringMarshalling = StringMarshalling.Utf8)]
    private static partial nint XOpenDisplay(string? name);

    [LibraryImport("libX11.so.6", StringMarshalling = StringMarshalling.Utf8)]
    private static partial int XQueryExtension(nint display, string name, out int opcode, out int firstEvent, out int firstError);
}
