using System.Numerics;

namespace Game;

/// <summary>Light that runs along the ground in a gutter, next to a path of the terrain or along its own line.</summary>
public sealed class RunningLight : Component
{
    private const float PieceLength = 4, HeightAboveGround = 0.1f;

    /// <summary>Name of the terrain path to follow.</summary>
    public string road = "";

    /// <summary>Distance to the left of the path or line. Negative for the right side.</summary>
    public float aside = 2.7f;

    /// <summary>Points (x and z) of a line, if the light doesn't follow a path.</summary>
    public Vector2[] through = [];

    public float width = 0.85f;

    /// <summary>Width at the last point, or a negative number for the same width everywhere.</summary>
    public float endWidth = -1;
    public Color color = Color.Parse("#ffb648");

    /// <summary>Model of the gutter, which must be 4 units long. Empty for light without a gutter.</summary>
    public string gutter = "GutterPiece";

    // The gutter must exist before the terrain adds plants, which keep clear of it.
    protected override void Created()
    {
        var points = Beside(through.Length > 0 ? through : Terrain.RoadOf(road));
        var line = Object.Add<LineRenderer>();
        line.Points.AddRange(points);
        line.IsFlat = true;
        line.Width = width;
        line.EndWidth = endWidth;
        line.Color = color;
        line.EndColor = color;
        line.Tiling = 1 / 9f;
        line.StripeSpeed = 0.5f;
        for (int i = 1; i < points.Count && gutter.Length > 0; i++)
            Lay(points[i - 1], points[i]);
    }

    private void Lay(Vector3 from, Vector3 to)
    {
        var stone = SceneObject.Create(gutter, Transform);
        stone.Transform.SetPose((from + to) / 2 - new Vector3(0, HeightAboveGround, 0), Rotations.Look(to - from));
        stone.Transform.LocalScale = new(1, 1, Vector3.Distance(from, to) / PieceLength);
        var renderer = stone.Add<MeshRenderer>();
        renderer.Model = gutter;
        renderer.IsStatic = true;
        renderer.CastsShadow = false;
    }

    private List<Vector3> Beside(Vector2[] corners)
    {
        var points = new List<Vector3>();
        for (int i = 0; i < corners.Length; i++)
        {
            var next = corners[i] + Left(corners, i) * aside;
            int steps = i == 0 ? 1 : Math.Max(1, (int)(Vector2.Distance(corners[i - 1], corners[i]) / PieceLength));
            var from = i == 0 ? next : new Vector2(points[^1].X, points[^1].Z);
            for (int k = 1; k <= steps; k++)
            {
                var at = Vector2.Lerp(from, next, k / (float)steps);
                var position = new Vector3(at.X, 0, at.Y);
                points.Add(position.WithY(Terrain.HeightAt(position) + HeightAboveGround));
            }
        }
        return points;
    }

    /// <summary>Returns the direction to the left at a point. It is longer at corners, so that the light stays parallel to the path.</summary>
    private static Vector2 Left(Vector2[] corners, int i)
    {
        var before = Side(corners[Math.Max(i - 1, 0)], corners[Math.Max(i, 1)]);
        var after = Side(corners[Math.Min(i, corners.Length - 2)], corners[Math.Min(i + 1, corners.Length - 1)]);
        return (before + after) / MathF.Max(1 + Vector2.Dot(before, after), 0.5f);

        static Vector2 Side(Vector2 from, Vector2 to) => Vector2.Normalize(new Vector2(from.Y - to.Y, to.X - from.X));
    }
}
