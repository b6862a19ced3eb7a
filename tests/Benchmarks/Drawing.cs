using System.Diagnostics;
using System.Numerics;
using Engine;
using Engine.Desktop;
using Raylib_cs;

namespace Benchmarks;

/// <summary>
/// The worst arena as a picture: what the engine needs to draw it, against the same triangles in the same passes through bare raylib calls,
/// with everything of a pass baked into one mesh beforehand.
/// </summary>
internal static unsafe class Drawing
{
    private const int WarmUp = 90, Rounds = 15, Frames = 6;
    private const double Most = 1.5;
    private static readonly string[] scenery = ["Pine", "Rock", "Bush", "Crate", "Tree"];
    private static readonly string[] creatures = ["Wolf", "Skeleton", "Spider"];

    public static int Run()
    {
        if (!GameWindow.Open("Benchmark"))
            return 1;
        Raylib.SetTargetFPS(0);
        Quality.Level = 2;
        GameLoop.Reset();
        Screen.Resize(540, 960);
        var camera = Build();
        for (int i = 0; i < WarmUp; i++)
            Frame(camera);
        var (calls, triangles) = WorldRenderer.Load;
        var bare = new BarePicture(() => WorldRenderer.Draw(camera, Engine.Screen.Size));

        long before = GC.GetAllocatedBytesForCurrentThread();
        for (int i = 0; i < Frames; i++)
            WorldRenderer.Draw(camera, Engine.Screen.Size);
        double allocated = (double)(GC.GetAllocatedBytesForCurrentThread() - before) / Frames;

        // In turns, so that a busy machine slows both alike. The simulation is not what is measured here.
        var engineTimes = new List<double>();
        var bareTimes = new List<double>();
        for (int round = 0; round < Rounds; round++)
        {
            engineTimes.Add(Time(() => Picture(() => WorldRenderer.Draw(camera, Engine.Screen.Size))));
            bareTimes.Add(Time(() => Picture(bare.Draw)));
        }
        if (Environment.GetEnvironmentVariable("BENCHMARK_PICTURES") is { } folder)
        {
            Picture(() => WorldRenderer.Draw(camera, Engine.Screen.Size));
            GameWindow.SavePicture(Path.Combine(folder, "engine.png"));
            Picture(bare.Draw);
            GameWindow.SavePicture(Path.Combine(folder, "bare.png"));
        }
        double engineTime = Median(engineTimes), bareTime = Median(bareTimes), ratio = engineTime / bareTime;
        Console.WriteLine($"{Crowd.Tiles} static things, {Crowd.Enemies} animated enemies; {triangles} triangles in {calls} calls, bare {bare.Triangles} in {bare.Calls}");
        Console.WriteLine($"bare raylib calls  {bareTime:F2} ms");
        Console.WriteLine($"engine's picture   {engineTime:F2} ms, {ratio:F2} times as much (at most {Most})");
        Console.WriteLine($"allocated a frame  {allocated:F0} bytes (none)");
        bool isGood = ratio <= Most && allocated < 1 && Math.Abs(bare.Triangles - triangles) <= triangles / 100;
        Console.WriteLine(isGood ? "good" : "TOO MUCH");
        GameWindow.Close();
        return isGood ? 0 : 1;
    }

    private static GameCamera Build()
    {
        SceneObject.Create("Look").Add<SceneLook>();
        var sun = SceneObject.Create("Sun");
        sun.Transform.EulerAngles = new(46, 38, 0);
        sun.Add<Sun>();
        for (int i = 0; i < Crowd.Tiles; i++)
        {
            var thing = SceneObject.Create("Thing");
            // Room in the middle for the crowd.
            thing.Transform.Position = new((i % 60 - 30) * 2.1f + i % 7 * 0.2f, 0, (i / 60 - 30) * 2.1f);
            thing.Transform.LocalScale = new(0.5f);
            thing.Add<MeshRenderer>().Model = scenery[i % scenery.Length];
        }
        for (int i = 0; i < Crowd.Enemies; i++)
        {
            var enemy = SceneObject.Create("Enemy");
            enemy.Transform.Position = new(i % 15 * 1.1f - 8, 0, i / 15 * 1.6f - 8);
            enemy.Transform.EulerAngles = new(0, i * 37, 0);
            var skeleton = enemy.Add<Skeleton>();
            skeleton.ModelKey = creatures[i % creatures.Length];
            enemy.Add<SkinnedRenderer>();
            enemy.Add<Animator>().Plan = skeleton.Model!.Plan;
            enemy.Get<Animator>()!.PlayAtRandomTime("Run");
        }
        var camera = SceneObject.Create("Camera").Add<GameCamera>();
        camera.Transform.SetPose(new(11, 16, -11), Rotations.FromEuler(45, -45, 0));
        camera.Focus = 21;
        return camera;
    }

    private static void Frame(GameCamera camera) =>
        GameLoop.Step(1 / 60.0, () => Picture(() => WorldRenderer.Draw(camera, Engine.Screen.Size)));

    private static void Picture(Action draw)
    {
        Raylib.BeginDrawing();
        Raylib.ClearBackground(Raylib_cs.Color.Black);
        draw();
        Raylib.EndDrawing();
    }

    private static double Time(Action picture)
    {
        long start = Stopwatch.GetTimestamp();
        for (int i = 0; i < Frames; i++)
            picture();
        // Reading a pixel waits until everything is drawn.
        Raylib.MemFree(Rlgl.ReadScreenPixels(1, 1));
        return Stopwatch.GetElapsedTime(start).TotalMilliseconds / Frames;
    }

    private static double Median(List<double> values)
    {
        values.Sort();
        return values[values.Count / 2];
    }
}
