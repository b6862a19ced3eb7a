using System.Numerics;
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using Engine;
using Engine.Desktop;
using Raylib_cs;

namespace Benchmarks;

// Measures the game's own work per rendered frame. The work of the graphics card isn't included. On a computer without one, the driver would do that work on
// the same thread.
internal static unsafe partial class Drawing
{
    /// <summary>Maximum milliseconds of the game's own work per rendered frame.</summary>
    private const double MaxOwnWork = 1.5;
    private const int Seconds = 10, FramesPerSecond = 60;

    /// <summary>Number of frames after which the compiler has optimized all code.</summary>
    private const int WarmUpFrames = 600;

    public static int RunOwnWork(string[] only)
    {
        if (!GameWindow.Open("Benchmark", (540, 960)))
            return 1;
        Raylib.SetTargetFPS(0);
        bool isGood = true;
        foreach (string world in only.Length > 0 ? only : worlds[..4])
            isGood &= MeasureOwnWork(world);
        Console.WriteLine(isGood ? "good" : "TOO MUCH");
        GameWindow.Close();
        return isGood ? 0 : 1;
    }

    private static bool MeasureOwnWork(string world)
    {
        GameLoop.Reset();
        Screen.Resize(540, 960);
        Quality.Level = 2;
        BuildDensest(world);
        using var card = new NoGraphicsCard();
        for (int i = 0; i < WarmUpFrames; i++)
            GameLoop.Step(1.0 / FramesPerSecond, GameWindow.DrawPicture);
        var (calls, triangles) = WorldRenderer.Statistics;
        return Walk("standing", default) & Walk("walking", new(0.6f, 0.8f)) && calls > 0 && triangles > 0;

        bool Walk(string name, Vector2 stick)
        {
            // Other programs on the same core slow this one down, so the fastest second counts.
            var (seconds, longest) = (new List<double>(), 0.0);
            TestInput.HoldStick(stick);
            for (int second = 0; second < Seconds; second++)
            {
                var works = new List<double>(FramesPerSecond);
                for (int i = 0; i < FramesPerSecond; i++)
                    GameLoop.Step(1.0 / FramesPerSecond, () =>
                    {
                        double began = ThreadClock.Worked();
                        GameWindow.DrawPicture();
                        works.Add(ThreadClock.Worked() - began);
                    });
                seconds.Add(Median(works));
                longest = Math.Max(longest, works[^1]);
            }
            TestInput.HoldStick(default);
            double usual = Median(seconds);
            Console.WriteLine($"{world}, {name}: {seconds[0]:F2} ms of the game's own work per picture (at most {MaxOwnWork}), {usual:F2} in an average "
                + $"second, {longest:F1} the longest; {calls} calls, {triangles} triangles");
            return seconds[0] <= MaxOwnWork;
        }
    }

    /// <summary>
    /// Prevents all drawing until it is disposed, by replacing the OpenGL functions that start work on the graphics card with empty ones.
    /// </summary>
    private sealed class NoGraphicsCard : IDisposable
    {
        private readonly List<(nint Address, nint Call)> replaced = [];

        public NoGraphicsCard()
        {
            nint library = NativeLibrary.Load("raylib", typeof(Raylib).Assembly, null);
            Replace("glDrawArrays", (nint)(delegate* unmanaged[Cdecl]<uint, int, int, void>)&DrawArrays);
            Replace("glDrawArraysInstanced", (nint)(delegate* unmanaged[Cdecl]<uint, int, int, int, void>)&DrawArraysInstanced);
            Replace("glDrawElements", (nint)(delegate* unmanaged[Cdecl]<uint, int, uint, void*, void>)&DrawElements);
            Replace("glClear", (nint)(delegate* unmanaged[Cdecl]<uint, void>)&Clear);

            void Replace(string name, nint call)
            {
                nint address = NativeLibrary.GetExport(library, $"glad_{name}");
                replaced.Add((address, *(nint*)address));
                *(nint*)address = call;
            }
        }

        public void Dispose()
        {
            foreach (var (address, call) in replaced)
                *(nint*)address = call;
        }

        [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
        private static void DrawArrays(uint mode, int first, int count)
        {
        }

        [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
        private static void DrawArraysInstanced(uint mode, int first, int count, int instances)
        {
        }

        [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
        private static void DrawElements(uint mode, int count, uint type, void* indices)
        {
        }

        [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
        private static void Clear(uint mask)
        {
        }
    }
}
