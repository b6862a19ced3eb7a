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
    private const int Circles = 24, Rectangles = 6, Projectiles = 40;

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
        List<GroundShape> zones = [], projectiles = [];
        for (int i = 0; i < Circles + Rectangles + Projectiles; i++)
        {
            var (sin, cos) = MathF.SinCos(i * 2.4f);
            var position = center + new Vector3(cos, 0, sin) * (1.2f * MathF.Sqrt(i));
            var created = Templates.Get(i < Circles ? "DangerZoneCircle" : i < Circles + Rectangles ? "DangerZoneRectangle" : "FoeShotRing")!
                .Instantiate(position with { Y = Terrain.HeightAt(position) });
            created.Active = true;
            created.Transform.LocalScale = new(i < Circles ? 6 : i < Circles + Rectangles ? 4 : 1);
            (i < Circles + Rectangles ? zones : projectiles).AddRange(created.GetAllInChildren<GroundShape>());
        }
        float over = zones[0].Over;
        List<double> onGround = [], onTop = [];
        for (int round = 0; round < Rounds * 2; round++)
        {
            Show(0);
            onGround.Add(Time(Draw));
            Show(over);
            onTop.Add(Time(Draw));
        }
        double groundTime = Median(onGround), topTime = Median(onTop);
        Console.WriteLine($"{Circles} circles, {Rectangles} rectangles: {groundTime:F2} ms per picture on the ground, {topTime:F2} on top of everything with "
            + $"{Projectiles} projectiles, {topTime / groundTime:F2} times as much (at most {MaxRatioForZones})");
        GameWindow.Close();
        return topTime / groundTime <= MaxRatioForZones ? 0 : 1;

        void Draw() => Picture(() => WorldRenderer.Draw(camera, Screen.Size));

        void Show(float height)
        {
            zones.ForEach(zone => zone.Over = height);
            projectiles.ForEach(projectile => projectile.Enabled = height > 0);
        }
    }
}
