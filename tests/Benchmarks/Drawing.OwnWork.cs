using System.Numerics;
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using Engine;
using Engine.Desktop;
using Raylib_cs;

namespace Benchmarks;

// What the game itself has to do for a picture: all but the graphics card's part, which a driver without a card would do on the same thread.
internal static unsafe partial class Drawing
{
    private const double MostOwnWork = 1.5;
    private const int Seconds = 10, FramesASecond = 60;

    /// <summary>Frames after which the code is compiled as well as it ever will be.</summary>
    private const int UntilCompiled = 600;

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
        using var card = new NoCard();
        for (int i = 0; i < UntilCompiled; i++)
            GameLoop.Step(1.0 / FramesASecond, GameWindow.DrawPicture);
        var (calls, triangles) = WorldRenderer.Load;
        return Walk("standing", default) & Walk("walking", new(0.6f, 0.8f)) && calls > 0 && triangles > 0;

        bool Walk(string name, Vector2 stick)
        {
            // Other programs on the same core slow this one down, too: the quietest second tells what it costs.
            var (seconds, longest) = (new List<double>(), 0.0);
            TestInput.HoldStick(stick);
            for (int second = 0; second < Seconds; second++)
            {
                var works = new List<double>(FramesASecond);
                for (int i = 0; i < FramesASecond; i++)
                    GameLoop.Step(1.0 / FramesASecond, () =>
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
            Console.WriteLine($"{world}, {name}: {seconds[0]:F2} ms of the game's own work for a picture (at most {MostOwnWork}), {usual:F2} as busy as the "
                + $"machine is, {longest:F1} the longest; {calls} calls, {triangles} triangles");
            return seconds[0] <= MostOwnWork;
        }
    }

    /// <summary>As long as it lives, nothing is painted: the calls that tell the card to do so end before the driver.</summary>
    private sealed class NoCard : IDisposable
    {
        private readonly List<(nint Place, nint Call)> replaced = [];

        public NoCard()
        {
            nint library = NativeLibrary.Load("raylib", typeof(Raylib).Assembly, null);
            Replace("glDrawArrays", (nint)(delegate* unmanaged[Cdecl]<uint, int, int, void>)&DrawArrays);
            Replace("glDrawArraysInstanced", (nint)(delegate* unmanaged[Cdecl]<uint, int, int, int, void>)&DrawArraysInstanced);
            Replace("glDrawElements", (nint)(delegate* unmanaged[Cdecl]<uint, int, uint, void*, void>)&DrawElements);
            Replace("glClear", (nint)(delegate* unmanaged[Cdecl]<uint, void>)&Clear);

            void Replace(string name, nint call)
            {
                nint place = NativeLibrary.GetExport(library, $"glad_{name}");
                replaced.Add((place, *(nint*)place));
                *(nint*)place = call;
            }
        }

        public void Dispose()
        {
            foreach (var (place, call) in replaced)
                *(nint*)place = call;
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
