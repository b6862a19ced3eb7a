using System.Numerics;

namespace Engine;

/// <summary>
/// Data for the pose of models in their images. A model refers to its pose by name (<c>pose="Helmet"</c>). A pose with the key of the image takes precedence,
/// and can combine several models.
/// </summary>
[DataFolder("poses")]
public sealed class PicturePose : DataAsset
{
    /// <summary>Rotation in degrees: how far the models are seen from above, turned to the viewer's left, and tilted to the left.</summary>
    public Vector3 turn = new(10, 28, 0);

    public PosedPart[] parts = [new()];

    /// <summary>Returns the position of each part before the image is scaled to fit.</summary>
    /// <param name="key">Name of the model for all parts that don't have one.</param>
    internal List<PlacedModel> Place(string key)
    {
        var placed = new List<PlacedModel>();
        foreach (var part in parts)
            if (Models.Get(part.model ?? key) is { Surfaces.Count: > 0 } model)
                placed.Add(new(model, part.GetMatrix(model) * Turned(turn), part.side));
        return placed;
    }

    internal static Matrix4x4 Turned(Vector3 degrees)
    {
        var angles = degrees * (MathF.PI / 180);
        return Matrix4x4.CreateRotationZ(angles.Z) * Matrix4x4.CreateRotationY(-angles.Y) * Matrix4x4.CreateRotationX(angles.X);
    }
}

public enum PictureSide : byte
{
    Both,
    Left,
    Right,
}

/// <summary>A model in an image. Can also be one half of a model, such as one of two boots.</summary>
public sealed class PosedPart
{
    /// <summary>Maximum ratio of length to width. Longer objects, such as staffs, are shortened so that they stay recognizable.</summary>
    private const float MaxRatio = 2.6f;

    /// <summary>Name of the model, or null to use the model that the image belongs to.</summary>
    public string? model;

    /// <summary>The half of a pair to show, from the wearer's point of view.</summary>
    public PictureSide side;

    /// <summary>Whether to show the object upright with its flat side to the viewer, regardless of how it is held.</summary>
    public bool upright;

    public bool mirrored;

    /// <summary>Rotation in degrees, as in <see cref="PicturePose.turn"/>.</summary>
    public Vector3 turn;

    /// <summary>Offset to the viewer's right, up, and toward the viewer.</summary>
    public Vector3 move;

    public float size = 1;

    internal Matrix4x4 GetMatrix(ModelData model)
    {
        // A model faces the viewer, so its right side is on the left.
        var matrix = upright ? Upright(model.Bounds) : Matrix4x4.CreateScale(-1, 1, 1);
        if (mirrored)
            matrix *= Matrix4x4.CreateScale(-1, 1, 1);
        return matrix * PicturePose.Turned(turn) * Matrix4x4.CreateScale(size) * Matrix4x4.CreateTranslation(move);
    }

    private static Matrix4x4 Upright(Bounds bounds)
    {
        int length = 0, depth = 0;
        for (int axis = 1; axis < 3; axis++)
        {
            if (bounds.Size[axis] > bounds.Size[length])
                length = axis;
            if (bounds.Size[axis] <= bounds.Size[depth])
                depth = axis;
        }
        int breadth = 3 - length - depth;
        if (length == depth)
            return Matrix4x4.CreateScale(-1, 1, 1);
        float squash = MathF.Min(1, MaxRatio * bounds.Size[breadth] / bounds.Size[length]);
        var rows = new Vector3[3];
        (rows[length], rows[breadth], rows[depth]) = (Vector3.UnitY * squash, Vector3.UnitX, -Vector3.UnitZ);
        // Flip this axis if the image would be mirrored.
        if (Vector3.Dot(Vector3.Cross(rows[0], rows[1]), rows[2]) > 0)
            rows[breadth] = -rows[breadth];
        return Matrix4x4.CreateTranslation(-bounds.Center) * new Matrix4x4(
            rows[0].X, rows[0].Y, rows[0].Z, 0,
            rows[1].X, rows[1].Y, rows[1].Z, 0,
            rows[2].X, rows[2].Y, rows[2].Z, 0,
            0, 0, 0, 1);
    }
}

/// <summary>A model in the space of an image: x points right, y up, and z toward the viewer.</summary>
internal readonly record struct PlacedModel(ModelData Model, Matrix4x4 Matrix, PictureSide Side);
