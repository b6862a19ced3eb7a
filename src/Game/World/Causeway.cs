using System.Numerics;

namespace Game;

/// <summary>
/// A straight way through the air from the edge of one land to that of another: a smooth floor with level ends,
/// walls that nobody sees, and a model, 4 long, laid along it.
/// <code>&lt;Causeway from="-26 3.7 192" to="-95 -20 251" model="StairPiece"/&gt;</code>
/// </summary>
public sealed class Causeway : Component
{
    /// <summary>Length of the model; how far the level ends reach onto the land, and how high and thick the walls are.</summary>
    private const float Piece = 4, Landing = 7, WallHeight = 7, WallThick = 1.6f;

    public Vector3 from;
    public Vector3 to;
    public float width = 4.6f;
    public string model = "";

    /// <summary>Runs down its left side; without a colour there is none.</summary>
    public Color light;

    protected override void Created()
    {
        // A copy of a live one has its parts already.
        if (Transform.ChildCount > 0)
            return;
        var way = to - from;
        var turn = Rotations.Look(way);
        Block("Floor", Layer.Ground, (from + to) / 2, turn, new(0, -0.5f, 0), new(width, 1, way.Length()));
        var level = way.Flat().Unit();
        foreach (var end in (ReadOnlySpan<Vector3>)[from - level * (Landing / 2 - 0.2f), to + level * (Landing / 2 - 0.2f)])
            Block("Landing", Layer.Ground, end, Rotations.Look(level), new(0, -0.47f, 0), new(width, 1, Landing));
        foreach (int side in (ReadOnlySpan<int>)[-1, 1])
            Block(
                "Wall", Layer.Obstacle, (from + to) / 2, turn, new(side * (width + WallThick) / 2, WallHeight / 2 - 1, 0),
                new(WallThick, WallHeight, way.Length() + Landing));
        int pieces = Math.Max(1, (int)MathF.Round(way.Length() / Piece));
        for (int i = 0; i < pieces && model.Length > 0; i++)
        {
            var thing = SceneObject.Create(model, Transform);
            thing.Transform.SetPose(Vector3.Lerp(from, to, (i + 0.5f) / pieces), turn);
            thing.Transform.LocalScale = new(1, 1, way.Length() / pieces / Piece);
            var renderer = thing.Add<MeshRenderer>();
            (renderer.Model, renderer.IsStatic) = (model, true);
        }
        if (light.A > 0)
            AddLight(Vector3.Transform(new(-width * 0.4f, 0.1f, 0), turn), pieces);
    }

    private void AddLight(Vector3 aside, int pieces)
    {
        var line = SceneObject.Create("Light", Transform).Add<LineRenderer>();
        for (int i = 0; i <= pieces; i++)
            line.Points.Add(Vector3.Lerp(from, to, i / (float)pieces) + aside);
        (line.IsFlat, line.Width, line.Color, line.EndColor, line.Tiling, line.StripeSpeed) = (true, 0.7f, light, light, 1 / 9f, 0.5f);
    }

    private void Block(string name, Layer layer, Vector3 place, Quaternion turn, Vector3 center, Vector3 size)
    {
        var block = SceneObject.Create(name, Transform);
        block.Layer = layer;
        block.Transform.SetPose(place, turn);
        var box = block.Add<BoxCollider>();
        (box.Center, box.Size) = (center, size);
    }
}
