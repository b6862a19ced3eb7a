using System.Diagnostics;
using Engine;

namespace Benchmarks;

/// <summary>Loads each world of the game without its picture, the way a travelling hero does.</summary>
internal static class Worlds
{
    private static readonly string[] worlds = ["World1", "World2", "World3", "World4"];

    public static int Run()
    {
        Workbench.Open();
        Measure("start", "HeroTest");
        foreach (string world in worlds)
            Measure(world, world);
        return 0;
    }

    /// <summary>Processor time says more than the clock on a machine that has other work.</summary>
    private static void Measure(string name, string scene)
    {
        using var process = Process.GetCurrentProcess();
        long began = Stopwatch.GetTimestamp(), before = GC.GetTotalAllocatedBytes();
        var busy = process.TotalProcessorTime;
        if (!Scene.LoadNow(scene))
            throw new InvalidOperationException($"There is no scene {scene} to be measured.");
        double loading = Stopwatch.GetElapsedTime(began).TotalMilliseconds;
        GameLoop.Step(1 / 60.0);
        double all = Stopwatch.GetElapsedTime(began).TotalMilliseconds;
        process.Refresh();
        Console.WriteLine($"{name,-8} {loading,6:F0} ms, with its first frame {all:F0} ms; {(process.TotalProcessorTime - busy).TotalMilliseconds:F0} ms on "
            + $"all cores, {(GC.GetTotalAllocatedBytes() - before) / 1e6:F0} MB allocated");
    }
}
