using System.Diagnostics;
using Engine;
using Engine.Desktop;

namespace Benchmarks;

/// <summary>
/// Switches between the first world and another scene, and checks that the memory doesn't grow. Everything that only the previous scene used must be
/// freed, including on the graphics card.
/// </summary>
internal static class Scenes
{
    private const int Changes = 20, Frames = 30;

    /// <summary>Number of changes during which the memory may grow permanently, for example for models, sounds and texts.</summary>
    private const int WarmUpChanges = 4;

    private const double MaxGrowth = 1.05;

    public static int Run()
    {
        if (!GameWindow.Open("Benchmark", (540, 960)))
            return 1;
        Workbench.Open();
        var sizes = new List<double>();
        for (int change = 0; change < Changes; change++)
        {
            long began = Stopwatch.GetTimestamp();
            string scene = change % 2 == 0 ? "QuestTest" : "HeroTest";
            if (!Scene.LoadNow(scene))
                throw new InvalidOperationException($"There is no scene {scene} to be measured.");
            // The first frame loads the world itself.
            GameLoop.Step(1 / 60.0);
            double loading = Stopwatch.GetElapsedTime(began).TotalMilliseconds;
            for (int i = 0; i < Frames; i++)
                GameLoop.Step(1 / 60.0, GameWindow.Draw);
            GC.Collect();
            GC.WaitForPendingFinalizers();
            using var process = Process.GetCurrentProcess();
            sizes.Add(process.PrivateMemorySize64 / 1e6);
            Console.WriteLine(
                $"{Scene.ActiveKey,-10} {loading,5:F0} ms  {sizes[^1]:F0} MB, {GpuMesh.All.Count} meshes, {GC.GetTotalMemory(false) / 1e6:F0} MB managed");
        }
        double growth = sizes[^2] / sizes[WarmUpChanges];
        Console.WriteLine($"the first world takes {growth:F3} times as much memory after {Changes} changes (at most {MaxGrowth})");
        GameWindow.Close();
        return growth <= MaxGrowth ? 0 : 1;
    }
}
