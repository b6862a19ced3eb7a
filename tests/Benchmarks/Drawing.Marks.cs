using System.Numerics;
using Engine;
using Engine.Desktop;
using Raylib_cs;

namespace Benchmarks;

// Measures how much longer it takes to draw danger zones on top of everything else.
internal static partial class Drawing
{
    private const double MaxRatioForZones = 1.06;

    /// <summary>Numbers of round and rectangular danger zones, and of projectiles. No boss creates as many at once.</summary>
    private const int Circles = 24, Strips = 6, Shots = 40;

    public static int RunDangerZones()
    {
        if (!GameWindow.Open("Benchmark", (540, 960)))
            return 1;
        Raylib.SetTargetFPS(0);
        Quality.Level = 2;
        GameLoop.Reset();
        Screen.Resize(540, 960);
        var camera = BuildWorld();
        var center = new Vector3(106, 0, 16);
        List<GroundShape> zones = [], shots = [];
        for (int i = 0; i < Circles + Strips + Shots; i++)
        {
            var (sin, cos) = MathF.SinCos(i * 2.4f);
            var position = center + new Vector3(cos, 0, sin) * (1.2f * MathF.Sqrt(i));
            var created = Templates.Get(i < Circles ? "DangerZoneCircle" : i < Circles + Strips ? "DangerZoneRectangle" : "FoeShotRing")!
                .Instantiate(position with { Y = Terrain.HeightAt(position) });
            created.Active = true;
            created.Transform.LocalScale = new(i < Circles ? 6 : i < Circles + Strips ? 4 : 1);
            (i < Circles + Strips ? zones : shots).AddRange(created.GetAllInChildren<GroundShape>());
        }
        float over = zones[0].Over;
        List<double> plain = [], warning = [];
        for (int round = 0; round < Rounds * 2; round++)
        {
            Show(0);
            plain.Add(Time(Draw));
            Show(over);
            warning.Add(Time(Draw));
        }
        double before = Median(plain), now = Median(warning);
        Console.WriteLine($"{Circles} circles, {Strips} strips: {before:F2} ms per picture on the ground, {now:F2} on top of everything with {Shots} shots, "
            + $"{now / before:F2} times as much (at most {MaxRatioForZones})");
        GameWindow.Close();
        return now / before <= MaxRatioForZones ? 0 : 1;

        void Draw() => Picture(() => WorldRenderer.Draw(camera, Screen.Size));

        void Show(float height)
        {
            zones.ForEach(zone => zone.Over = height);
            shots.ForEach(shot => shot.Enabled = height > 0);
        }
    }
}
