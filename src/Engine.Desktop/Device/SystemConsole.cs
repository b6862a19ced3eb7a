using System.Runtime.InteropServices;

namespace Engine.Desktop;

/// <summary>Windows opens no console beside the game. Started from one, the game writes there all the same.</summary>
public static partial class SystemConsole
{
    private const int OfParent = -1;

    /// <summary>Call it before anything is written.</summary>
    public static void Join()
    {
        if (OperatingSystem.IsWindows())
            AttachConsole(OfParent);
    }

    [LibraryImport("kernel32.dll")]
    private static partial int AttachConsole(int process);
}
