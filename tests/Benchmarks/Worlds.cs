using System.Diagnostics;
using Engine;

namespace Benchmarks;

/// <summary>Loads each world of the game without its picture, the way a travelling hero does.</summary>
internal static class Worlds
{
    private static readonly string[] worlds = ["World1", "World2", "World3", "World4"];

    public static int Run()
    {
        Authoring.Register(typeof(Game.RootManager).Assembly);
        Measure("start", static () => Scene.LoadNow("HeroTest"));
        foreach (string world in worlds)
            Measure(world, () => Scene.LoadNow(world));
        return 0;
    }

    /// <summary>Processor time says more than the clock on a machine that has other work.</summary>
    private static void Measure(string name, Action load)
    {
        using var process = Process.GetCurrentProcess();
        long began = Stopwatch.GetTimestamp(), before = GC.GetTotalAllocatedBytes();
        var busy = process.TotalProcessorTime;
        load();
        double loading = Stopwatch.GetElapsedTime(began).TotalMilliseconds;
        GameLoop.Step(1 / 60.0);
        double all = Stopwatch.GetElapsedTime(began).TotalMilliseconds;
        process.Refresh();
        Console.WriteLine($"{name,-8} {loading,6:F0} ms, with its first frame {all:F0} ms; {(process.TotalProcessorTime - busy).TotalMilliseconds:F0} ms on all cores, {(GC.GetTotalAllocatedBytes() - before) / 1e6:F0} MB allocated");
    }
}
