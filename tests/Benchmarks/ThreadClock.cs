using System.Diagnostics;
using System.Runtime.InteropServices;

namespace Benchmarks;

internal static partial class ThreadClock
{
    /// <summary>
    /// Returns the processor time of this thread in milliseconds, which doesn't include the time that other programs take. Only works on Linux; other systems
    /// return the real time.
    /// </summary>
    public static double Worked()
    {
        const int threadClock = 3;
        if (!OperatingSystem.IsLinux())
            return Stopwatch.GetTimestamp() * 1000.0 / Stopwatch.Frequency;
        Span<nint> time = stackalloc nint[2];
        _ = ReadClock(threadClock, time);
        return time[0] * 1e3 + time[1] / 1e6;
    }

    [LibraryImport("libc", EntryPoint = "clock_gettime")]
    private static partial int ReadClock(int clock, Span<nint> secondsAndNanoseconds);
}
