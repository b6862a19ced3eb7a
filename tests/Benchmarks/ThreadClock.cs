using System.Diagnostics;
using System.Runtime.InteropServices;

namespace Benchmarks;

internal static partial class ThreadClock
{
    /// <summary>Milliseconds that this thread has worked: what other programs take does not count. Elsewhere the clock must do.</summary>
    public static double Worked()
    {
        const int ofThread = 3;
        if (!OperatingSystem.IsLinux())
            return Stopwatch.GetTimestamp() * 1000.0 / Stopwatch.Frequency;
        Span<nint> time = stackalloc nint[2];
        _ = ReadClock(ofThread, time);
        return time[0] * 1e3 + time[1] / 1e6;
    }

    [LibraryImport("libc", EntryPoint = "clock_gettime")]
    private static partial int ReadClock(int clock, Span<nint> secondsAndNanoseconds);
}
