using System.Runtime.InteropServices;

namespace Engine.Desktop;

/// <summary>Connects the game to the console it was started from. On Windows, the game starts without a console.</summary>
public static partial class SystemConsole
{
    private const int ParentProcess = -1;

    /// <summary>Connects to the console, if there is one. Call this before anything is written.</summary>
    public static void Join()
    {
        if (OperatingSystem.IsWindows())
            AttachConsole(ParentProcess);
    }

    [LibraryImport("kernel32.dll")]
    private static partial int AttachConsole(int process);
}
