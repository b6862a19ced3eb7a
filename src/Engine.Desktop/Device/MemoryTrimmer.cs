using System.Runtime.InteropServices;

namespace Engine.Desktop;

/// <summary>Returns unused memory to the operating system, which otherwise happens late or never.</summary>
internal static partial class MemoryTrimmer
{
    /// <summary>Size in bytes from which blocks are allocated separately, so that each is returned as soon as it is freed.</summary>
    private const int LargeBlock = 1 << 20;

    /// <summary>Number of free bytes to keep, because every frame needs them again.</summary>
    private const int KeptBytes = 64 << 20;

    private const double SecondsBetween = 60;

    private static double nextSearch = SecondsBetween;

    /// <summary>
    /// Limits how much free memory the C library keeps. On most Linux systems it would keep everything, including larger and larger blocks.
    /// </summary>
    public static void Prepare() => InLibrary(static () =>
    {
        const int trimThreshold = -1, mappedThreshold = -3;
        return SetOption(trimThreshold, KeptBytes) + SetOption(mappedThreshold, LargeBlock);
    });

    /// <summary>Frees all unused memory. This interrupts the game, so call it only while the loading screen is visible.</summary>
    public static void GiveBack()
    {
        GC.Collect(2, GCCollectionMode.Aggressive, blocking: true, compacting: true);
        InLibrary(static () => Trim(0));
    }

    /// <summary>
    /// Frees unused memory once a minute, on another thread. Otherwise memory that was needed only for a short time during a fight would
    /// pile up for many minutes.
    /// </summary>
    public static void TrimRegularly(double now)
    {
        if (now < nextSearch)
            return;
        nextSearch = now + SecondsBetween;
        GC.Collect(2, GCCollectionMode.Forced, blocking: false);
        // Trim everything, because with software rendering every compiled shader leaves many gaps in memory.
        Task.Run(static () => InLibrary(static () => Trim(0))).Forget();
    }

    private static void InLibrary(Func<int> call)
    {
        if (!OperatingSystem.IsLinux())
            return;
        try
        {
            call();
        }
        catch (Exception e) when (e is EntryPointNotFoundException or DllNotFoundException)
        {
            // The system uses a different C library, which manages its memory differently.
        }
    }

    [LibraryImport("libc.so.6", EntryPoint = "mallopt")]
    private static partial int SetOption(int option, int value);

    [LibraryImport("libc.so.6", EntryPoint = "malloc_trim")]
    private static partial int Trim(nuint kept);
}
