using System.Diagnostics;
using Engine;

namespace Benchmarks;

/// <summary>Measures how long each world takes to load when the hero travels there, without drawing.</summary>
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

    /// <summary>Also prints the processor time, because other programs affect it less than the real time.</summary>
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
