using System.Runtime.InteropServices;

namespace Engine.Desktop;

/// <summary>Memory that is needed no longer goes back to the system, which else happens late or never.</summary>
internal static partial class MemoryTrimmer
{
    /// <summary>Larger blocks lie apart from the others, so that each goes back as soon as it is freed.</summary>
    private const int LargeBlock = 1 << 20;

    /// <summary>What every picture needs again stays.</summary>
    private const int Kept = 64 << 20;

    private const double SecondsBetween = 60;

    private static double nextSearch = SecondsBetween;

    /// <summary>The C library of most Linux systems keeps whatever it had once, and ever larger blocks among it.</summary>
    public static void Prepare() => InLibrary(static () =>
    {
        const int TrimThreshold = -1, MappedThreshold = -3;
        return SetOption(TrimThreshold, Kept) + SetOption(MappedThreshold, LargeBlock);
    });

    /// <summary>Takes a while: for moments when the picture stands still anyway.</summary>
    public static void GiveBack()
    {
        GC.Collect(2, GCCollectionMode.Aggressive, blocking: true, compacting: true);
        InLibrary(static () => Trim(0));
    }

    /// <summary>On another core, while the game goes on: what a fight has used for a while only would pile up for many minutes.</summary>
    public static void FindNowAndThen(double now)
    {
        if (now < nextSearch)
            return;
        nextSearch = now + SecondsBetween;
        GC.Collect(2, GCCollectionMode.Forced, blocking: false);
        // Where the processor draws, a shader that is compiled leaves many gaps.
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
            // Another library, which has its own ways.
        }
    }

    [LibraryImport("libc.so.6", EntryPoint = "mallopt")]
    private static partial int SetOption(int option, int value);

    [LibraryImport("libc.so.6", EntryPoint = "malloc_trim")]
    private static partial int Trim(nuint kept);
}
