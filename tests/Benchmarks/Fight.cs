using System.Diagnostics;
using Engine;
using Game;

namespace Benchmarks;

/// <summary>The real game without its picture, from the first enemy on: cold code, first wounds, first deaths. No frame may make it stumble.</summary>
internal static class Fight
{
    private const int Loading = 30, Frames = 60 * 30;

    /// <summary>Milliseconds that nobody notices once in a while.</summary>
    private const double Most = 50;

    public static int Run()
    {
        long began = Stopwatch.GetTimestamp();
        Authoring.Register(typeof(RootManager).Assembly);
        Scene.AddNow("EnemyTest");
        for (int i = 0; i < Loading; i++)
            GameLoop.Step(1 / 60.0);
        double loading = Stopwatch.GetElapsedTime(began).TotalMilliseconds;

        var times = new List<double>(Frames);
        long before = GC.GetAllocatedBytesForCurrentThread();
        for (int i = 0; i < Frames; i++)
        {
            long start = Stopwatch.GetTimestamp();
            GameLoop.Step(1 / 60.0);
            times.Add(Stopwatch.GetElapsedTime(start).TotalMilliseconds);
        }
        long allocated = GC.GetAllocatedBytesForCurrentThread() - before;
        times.Sort();
        Console.WriteLine($"the scene stands after {loading:F0} ms");
        Console.WriteLine($"a frame of the fight takes {times[Frames / 2]:F2} ms and {allocated / Frames} bytes, the longest {times[^1]:F0} ms (at most {Most})");
        return times[^1] <= Most ? 0 : 1;
    }
}
