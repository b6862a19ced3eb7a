using System.Numerics;

namespace Game;

/// <summary>
/// A straight bridge between two areas, with a smooth floor, horizontal ends and invisible walls. Its model must be 4 units long and is repeated along the
/// bridge.
/// <code>&lt;Causeway from="-26 3.7 192" to="-95 -20 251" model="StairPiece"/&gt;</code>
/// </summary>
public sealed class Causeway : Component
{
    /// <summary>Length of the model, length of the horizontal floor at each end, and height and thickness of the walls.</summary>
    private const float ModelLength = 4, LandingLength = 7, WallHeight = 7, WallThickness = 1.6f;

    public Vector3 from;
    public Vector3 to;
    public float width = 4.6f;
    public string model = "";

    /// <summary>Color of a line of light along the left side, seen from <see cref="from"/>. If it is transparent, there is no light.</summary>
    public Color light;

    protected override void Created()
    {
        // Copies of an initialized object already have these parts.
        if (Transform.ChildCount > 0)
            return;
        var direction = to - from;
        var rotation = Rotations.Look(direction);
        Block("Floor", Layer.Ground, (from + to) / 2, rotation, new(0, -0.5f, 0), new(width, 1, direction.Length()));
        var level = direction.Flat().Unit();
        foreach (var end in (ReadOnlySpan<Vector3>)[from - level * (LandingLength / 2 - 0.2f), to + level * (LandingLength / 2 - 0.2f)])
            Block("Landing", Layer.Ground, end, Rotations.Look(level), new(0, -0.47f, 0), new(width, 1, LandingLength));
        foreach (int side in (ReadOnlySpan<int>)[-1, 1])
            Block(
                "Wall", Layer.Obstacle, (from + to) / 2, rotation, new(side * (width + WallThickness) / 2, WallHeight / 2 - 1, 0),
                new(WallThickness, WallHeight, direction.Length() + LandingLength));
        int pieces = Math.Max(1, (int)MathF.Round(direction.Length() / ModelLength));
        for (int i = 0; i < pieces && model.Length > 0; i++)
        {
            var thing = SceneObject.Create(model, Transform);
            thing.Transform.SetPose(Vector3.Lerp(from, to, (i + 0.5f) / pieces), rotation);
            thing.Transform.LocalScale = new(1, 1, direction.Length() / pieces / ModelLength);
            var renderer = thing.Add<MeshRenderer>();
            renderer.Model = model;
            renderer.IsStatic = true;
        }
        if (light.A > 0)
            AddLight(Vector3.Transform(new(-width * 0.4f, 0.1f, 0), rotation), pieces);
    }

    private void AddLight(Vector3 offset, int pieces)
    {
        var line = SceneObject.Create("Light", Transform).Add<LineRenderer>();
        for (int i = 0; i <= pieces; i++)
            line.Points.Add(Vector3.Lerp(from, to, i / (float)pieces) + offset);
        line.IsFlat = true;
        line.Width = 0.7f;
        line.Color = light;
        line.EndColor = light;
        line.Tiling = 1 / 9f;
        line.StripeSpeed = 0.5f;
    }

    private void Block(string name, Layer layer, Vector3 position, Quaternion rotation, Vector3 center, Vector3 size)
    {
        var block = SceneObject.Create(name, Transform);
        block.Layer = layer;
        block.Transform.SetPose(position, rotation);
        var box = block.Add<BoxCollider>();
        box.Center = center;
        box.Size = size;
    }
}
