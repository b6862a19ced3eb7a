using System.Numerics;

namespace Engine;

/// <summary>
/// How things of a kind lie in their pictures. A model names its pose (<c>pose="Helmet"</c>); a pose with the name of a thing goes before that,
/// and may put a picture together from several models.
/// </summary>
[DataFolder("poses")]
public sealed class PicturePose : DataAsset
{
    /// <summary>Degrees by which the whole is seen from above, looks to the viewer's left and leans to the left.</summary>
    public Vector3 turn = new(10, 28, 0);

    public PosedPart[] parts = [new()];

    /// <summary>Where the parts of a picture go, before it is fitted into its frame.</summary>
    /// <param name="key">The model of all parts that name none.</param>
    internal List<PlacedModel> Place(string key)
    {
        var placed = new List<PlacedModel>();
        foreach (var part in parts)
            if (Models.Get(part.model ?? key) is { Surfaces.Count: > 0 } model)
                placed.Add(new(model, part.Place(model) * Turned(turn), part.side));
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

/// <summary>A model in a picture, or the left or right half of one.</summary>
public sealed class PosedPart
{
    /// <summary>Longer things are squashed to this many times their breadth: staffs stay readable.</summary>
    private const float Longest = 2.6f;

    /// <summary>None: the thing that is painted.</summary>
    public string? model;

    /// <summary>The half of a pair, by the wearer's hands.</summary>
    public PictureSide side;

    /// <summary>Stands on its end with the flat side to the viewer, whatever way it is held.</summary>
    public bool upright;

    public bool mirrored;

    /// <summary>As for the whole.</summary>
    public Vector3 turn;

    /// <summary>To the viewer's right, up and nearer.</summary>
    public Vector3 move;

    public float size = 1;

    internal Matrix4x4 Place(ModelData model)
    {
        // A model faces the viewer, so its right is on the left.
        var place = upright ? Upright(model.Bounds) : Matrix4x4.CreateScale(-1, 1, 1);
        if (mirrored)
            place *= Matrix4x4.CreateScale(-1, 1, 1);
        return place * PicturePose.Turned(turn) * Matrix4x4.CreateScale(size) * Matrix4x4.CreateTranslation(move);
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
        float squash = MathF.Min(1, Longest * bounds.Size[breadth] / bounds.Size[length]);
        var rows = new Vector3[3];
        (rows[length], rows[breadth], rows[depth]) = (Vector3.UnitY * squash, Vector3.UnitX, -Vector3.UnitZ);
        // Left and right must not change places.
        if (Vector3.Dot(Vector3.Cross(rows[0], rows[1]), rows[2]) > 0)
            rows[breadth] = -rows[breadth];
        return Matrix4x4.CreateTranslation(-bounds.Center) * new Matrix4x4(
            rows[0].X, rows[0].Y, rows[0].Z, 0,
            rows[1].X, rows[1].Y, rows[1].Z, 0,
            rows[2].X, rows[2].Y, rows[2].Z, 0,
            0, 0, 0, 1);
    }
}

/// <summary>A model in the space of a picture: x to the right, y up, z to the viewer.</summary>
internal readonly record struct PlacedModel(ModelData Model, Matrix4x4 Place, PictureSide Side);
