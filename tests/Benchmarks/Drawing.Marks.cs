using System.Numerics;
using Engine;
using Engine.Desktop;
using Raylib_cs;

namespace Benchmarks;

// What it costs that warnings on the ground are seen over everything.
internal static partial class Drawing
{
    private const double MostForMarks = 1.06;

    /// <summary>More than any boss lays out at once: circles, strips, shots.</summary>
    private const int Marks = 24, Strips = 6, Shots = 40;

    public static int RunMarks()
    {
        if (!GameWindow.Open("Benchmark", (540, 960)))
            return 1;
        Raylib.SetTargetFPS(0);
        Quality.Level = 2;
        GameLoop.Reset();
        Screen.Resize(540, 960);
        var camera = BuildWorld();
        var middle = new Vector3(106, 0, 16);
        List<GroundShape> marks = [], shots = [];
        for (int i = 0; i < Marks + Strips + Shots; i++)
        {
            var (sin, cos) = MathF.SinCos(i * 2.4f);
            var place = middle + new Vector3(cos, 0, sin) * (1.2f * MathF.Sqrt(i));
            var made = Templates.Get(i < Marks ? "DangerZoneCircle" : i < Marks + Strips ? "DangerZoneRectangle" : "FoeShotRing")!
                .Instantiate(place with { Y = Terrain.HeightAt(place) });
            made.Active = true;
            made.Transform.LocalScale = new(i < Marks ? 6 : i < Marks + Strips ? 4 : 1);
            (i < Marks + Strips ? marks : shots).AddRange(made.GetAllInChildren<GroundShape>());
        }
        float over = marks[0].Over;
        List<double> plain = [], warning = [];
        for (int round = 0; round < Rounds * 2; round++)
        {
            Show(0);
            plain.Add(Time(Draw));
            Show(over);
            warning.Add(Time(Draw));
        }
        double before = Median(plain), now = Median(warning);
        Console.WriteLine($"{Marks} circles, {Strips} strips: {before:F2} ms a picture as plain marks, {now:F2} over everything and with {Shots} shots, "
            + $"{now / before:F2} times as much (at most {MostForMarks})");
        GameWindow.Close();
        return now / before <= MostForMarks ? 0 : 1;

        void Draw() => Picture(() => WorldRenderer.Draw(camera, Screen.Size));

        void Show(float height)
        {
            marks.ForEach(mark => mark.Over = height);
            shots.ForEach(shot => shot.Enabled = height > 0);
        }
    }
}
