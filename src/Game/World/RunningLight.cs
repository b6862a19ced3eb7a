using System.Numerics;

namespace Game;

/// <summary>Light that runs in a gutter: beside a road of the terrain, or through places of the world.</summary>
public sealed class RunningLight : Component
{
    private const float Step = 2, Lift = 0.06f;

    /// <summary>The name of a way of the terrain.</summary>
    public string road = "";

    /// <summary>From the middle of that way, to its left.</summary>
    public float aside = 2.7f;

    /// <summary>A line of its own instead.</summary>
    public Vector3[] through = [];

    public float width = 0.7f;

    /// <summary>At the last point; below 0 it is the same all along.</summary>
    public float endWidth = -1;
    public Color color = Color.Parse("#ffb648");

    /// <summary>The stone below it.</summary>
    public Color bed = Color.Parse("#3a2c28").WithAlpha(0.85f);

    protected override void Started()
    {
        var points = through.Length > 0 ? through.ToList() : Beside(Terrain.RoadOf(road));
        Band("Bed", points, 0, 2.1f, bed);
        var light = Band("Light", points, 0.02f, 1, color);
        (light.Tiling, light.StripeSpeed) = (1 / 9f, 0.5f);
    }

    private LineRenderer Band(string name, List<Vector3> points, float lift, float share, Color color)
    {
        var line = SceneObject.Create(name, Transform).Add<LineRenderer>();
        foreach (var point in points)
            line.Points.Add(point + new Vector3(0, lift, 0));
        (line.IsFlat, line.Width, line.Color, line.EndColor) = (true, width * share, color, color);
        line.EndWidth = endWidth < 0 ? -1 : endWidth * share;
        return line;
    }

    private List<Vector3> Beside(Vector2[] corners)
    {
        var points = new List<Vector3>();
        for (int i = 1; i < corners.Length; i++)
        {
            Vector2 from = corners[i - 1], to = corners[i], along = Vector2.Normalize(to - from), left = new Vector2(-along.Y, along.X) * aside;
            int steps = Math.Max(1, (int)(Vector2.Distance(from, to) / Step));
            for (int k = 0; k <= steps; k++)
            {
                var at = Vector2.Lerp(from, to, k / (float)steps) + left;
                var place = new Vector3(at.X, 0, at.Y);
                points.Add(place.WithY(Terrain.HeightAt(place) + Lift));
            }
        }
        return points;
    }
}
