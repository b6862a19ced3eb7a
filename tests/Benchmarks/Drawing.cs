using System.Diagnostics;
using System.Numerics;
using Engine;
using Engine.Desktop;
using Raylib_cs;

namespace Benchmarks;

/// <summary>
/// Measures how long the engine needs to draw demanding scenes, compared with the time that raylib needs for the same triangles (see
/// <see cref="BarePicture"/>).
/// </summary>
internal static unsafe partial class Drawing
{
    private const int WarmUp = 90, Rounds = 15, Frames = 6;
    private const double MaxRatio = 1.5;
    private static readonly string[] scenery = ["Pine", "Rock", "Bush", "Crate", "Tree"];
    private static readonly string[] creatures = ["Wolf", "Skeleton", "Spider"];

    /// <summary>Scenes that place a hero in each of the worlds.</summary>
    private static readonly string[] worlds = ["Homelands", "March", "Dominion", "Winterlands", Labyrinth];
    private const string Labyrinth = "Labyrinth";

    /// <param name="only">Worlds in which the place with the most triangles is measured. If empty, all scenes are measured.</param>
    public static int Run(string[] only)
    {
        if (!GameWindow.Open("Benchmark", (540, 960)))
            return 1;
        Raylib.SetTargetFPS(0);
        Quality.Level = 2;
        bool isGood = only.Length > 0 || Measure($"{Crowd.Tiles} static things, {Crowd.Enemies} animated enemies", BuildCrowd)
            & Measure("the first world at its brook", BuildWorld);
        foreach (string world in only.Length > 0 ? only : worlds)
            isGood &= world == Labyrinth
                ? Measure("the labyrinth between its walls", BuildLabyrinth)
                : Measure($"the densest place of {world}", () => BuildDensest(world));
        Console.WriteLine(isGood ? "good" : "TOO MUCH");
        GameWindow.Close();
        return isGood ? 0 : 1;
    }

    /// <summary>Measures the rendering of the first world at each graphics quality, in a portrait window and in a landscape one.</summary>
    public static int RunLevels()
    {
        if (!GameWindow.Open("Benchmark", (540, 960)))
            return 1;
        Raylib.SetTargetFPS(0);
        GameLoop.Reset();
        Screen.Resize(540, 960);
        BuildWorld();
        foreach (var (width, height) in new[] { (540, 960), (1366, 700) })
        {
            Raylib.SetWindowSize(width, height);
            Raylib.PollInputEvents();
            Screen.Resize(width, height);
            var times = new List<double>[4];
            for (int round = 0; round < Rounds / 2; round++)
                for (int quality = 0; quality < times.Length; quality++)
                {
                    Game.SaveManager.options.quality = quality;
                    Game.UIManager.ApplyOptions();
                    if (round == 0)
                        GameWindow.Draw();
                    (times[quality] ??= []).Add(Time(GameWindow.Draw));
                    if (round == 0 && Environment.GetEnvironmentVariable("BENCHMARK_PICTURES") is { } folder)
                        GameWindow.SavePicture(Path.Combine(folder, $"quality{quality}-{width}.png"));
                }
            Console.WriteLine($"{width} x {height}: {string.Join(", ", times.Select((each, quality) => $"quality {quality} {Median(each):F1} ms"))}");
        }
        GameWindow.Close();
        return 0;
    }

    private static bool Measure(string name, Func<GameCamera> build)
    {
        GameLoop.Reset();
        Screen.Resize(540, 960);
        var camera = build();
        for (int i = 0; i < WarmUp; i++)
        {
            DrawWorld();
            // The images above NPCs are painted gradually, a few per frame.
            Painter.EndFrame();
        }
        var (calls, triangles) = WorldRenderer.Statistics;
        var bare = new BarePicture(DrawWorld);

        long before = GC.GetAllocatedBytesForCurrentThread();
        for (int i = 0; i < Frames; i++)
            DrawWorld();
        double allocated = (double)(GC.GetAllocatedBytesForCurrentThread() - before) / Frames;

        // Measure both alternately, so that other programs slow them down equally. The simulation isn't included.
        var engineTimes = new List<double>();
        var bareTimes = new List<double>();
        for (int round = 0; round < Rounds; round++)
        {
            engineTimes.Add(Time(() => Picture(DrawWorld)));
            bareTimes.Add(Time(() => Picture(bare.Draw)));
        }
        if (Environment.GetEnvironmentVariable("BENCHMARK_PICTURES") is { } folder)
        {
            Picture(DrawWorld);
            GameWindow.SavePicture(Path.Combine(folder, $"{build.Method.Name}.png"));
            Picture(bare.Draw);
            GameWindow.SavePicture(Path.Combine(folder, $"{build.Method.Name}.bare.png"));
        }
        double engineTime = Median(engineTimes), bareTime = Median(bareTimes), ratio = engineTime / bareTime;
        Console.WriteLine($"{name}: {triangles} triangles in {calls} calls, bare {bare.Triangles} in {bare.Calls}");
        Console.WriteLine($"  bare raylib calls  {bareTime:F2} ms");
        Console.WriteLine($"  engine's picture   {engineTime:F2} ms, {ratio:F2} times as much (at most {MaxRatio})");
        Console.WriteLine($"  allocated a frame  {allocated:F0} bytes (none)");
        return ratio <= MaxRatio && allocated < 1 && Math.Abs(bare.Triangles - triangles) <= triangles / 100;

        void DrawWorld() => WorldRenderer.Draw(camera, Engine.Screen.Size);
    }

    /// <summary>Shows a place with water, trees and a bridge from the angle of the hero's camera.</summary>
    private static GameCamera BuildWorld()
    {
        Workbench.Open();
        Scene.AddNow("QuestTest");
        for (int i = 0; i < WarmUp; i++)
            GameLoop.Step(1 / 60.0);
        var camera = SceneObject.Create("Camera").Add<GameCamera>();
        camera.Transform.SetPose(new(106 + 13.8f, 15.5f, 16 - 13.8f), Rotations.FromEuler(34, -45, 0));
        camera.FieldOfView = 46;
        camera.Focus = 24;
        return camera;
    }

    /// <summary>Moves the hero to the place where his camera shows the most triangles. Compares only a few places with dense vegetation.</summary>
    private static GameCamera BuildDensest(string world)
    {
        const int candidates = 3;
        const float minSpacing = 60;
        Workbench.Open();
        Scene.AddNow(world);
        Step();
        var squares = Vegetation.Active.SelectMany(static growth => growth.Sown)
            .Select(static square => (square.Middle, Triangles: square.Plants.Sum(static plant => TrianglesOf(plant.Model)))).ToList();
        var positions = new List<Vector2>();
        foreach (var (middle, _) in squares.OrderByDescending(square => TrianglesFrom(square.Middle)))
            if (positions.Count < candidates && positions.TrueForAll(position => Vector2.Distance(position, middle) > minSpacing))
                positions.Add(middle);
        StandAt(positions.MaxBy(position =>
        {
            StandAt(position);
            WorldRenderer.Draw(GameCamera.World!, Engine.Screen.Size);
            return WorldRenderer.Statistics.Triangles;
        }));
        return GameCamera.World!;

        int TrianglesFrom(Vector2 position) => squares.Where(other => IsSeen(other.Middle - position)).Sum(static other => other.Triangles);

        static int TrianglesOf(string model) => RestingMeshes.Get(model)?.Positions.Length / 3 ?? 0;

        // The hero's camera always looks northwest.
        static bool IsSeen(Vector2 offset)
        {
            float forward = (offset.Y - offset.X) * 0.7071f, sideways = MathF.Abs(offset.X + offset.Y) * 0.7071f;
            return forward is > -15 and < 75 && sideways < 14 + 0.4f * forward;
        }

        static void StandAt(Vector2 position)
        {
            Scene.FindFirst<TestGround>()!.StandAt(position);
            Step();
        }

        static void Step()
        {
            for (int i = 0; i < WarmUp; i++)
                GameLoop.Step(1 / 60.0);
        }
    }

    private static GameCamera BuildLabyrinth()
    {
        Workbench.Open();
        Scene.AddNow("LabyrinthTest");
        TestInput.Wait(1);
        var ground = Scene.FindFirst<LabyrinthGround>()!;
        ground.Seed(7);
        ground.Enter(1);
        TestInput.WaitUntil(static () => Scene.Find("ReadyButton") is not null, 60);
        ground.GoToPit(0);
        TestInput.Wait(3);
        return GameCamera.World!;
    }

    private static GameCamera BuildCrowd()
    {
        SceneObject.Create("Look").Add<SceneLook>();
        var sun = SceneObject.Create("Sun");
        sun.Transform.EulerAngles = new(46, 38, 0);
        sun.Add<Sun>();
        for (int i = 0; i < Crowd.Tiles; i++)
        {
            var thing = SceneObject.Create("Thing");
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
        GameLoop.Step(1 / 60.0);
        return camera;
    }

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
