using System.Numerics;

namespace Engine;

internal enum VolumeKind
{
    None,
    Limb,
    Ball,
    Box,
    Shell,
}

/// <summary>A simplified shape, used to calculate how close a point on a neighboring shape is.</summary>
internal sealed class ShapeVolume(VolumeKind kind)
{
    private readonly Vector3 from, to, radii;
    private readonly float fromRadius, toRadius, reach, scale = 1;
    private readonly Vector2[] profile = [];
    private readonly Matrix4x4 toOwn;
    private readonly Vector3 middle;

    /// <param name="matrix">
    /// Transforms the shape's own space to the space of the mesh. In their own space, balls, boxes and shells are upright and centered at 0.
    /// </param>
    private ShapeVolume(VolumeKind kind, Matrix4x4 matrix, Vector3 ownMiddle, float ownReach) : this(kind)
    {
        scale = MathF.Cbrt(MathF.Abs(matrix.GetDeterminant()));
        Matrix4x4.Invert(matrix, out toOwn);
        middle = Vector3.Transform(ownMiddle, matrix);
        reach = ownReach * MathF.Max(Vector3.TransformNormal(Vector3.UnitX, matrix).Length(),
            MathF.Max(Vector3.TransformNormal(Vector3.UnitY, matrix).Length(), Vector3.TransformNormal(Vector3.UnitZ, matrix).Length()));
    }

    private ShapeVolume(Vector3 from, Vector3 to, float fromRadius, float toRadius, Matrix4x4 matrix)
        : this(VolumeKind.Limb, matrix, (from + to) / 2, (to - from).Length() / 2 + MathF.Max(fromRadius, toRadius))
    {
        this.from = from;
        this.to = to;
        this.fromRadius = fromRadius;
        this.toRadius = toRadius;
    }

    private ShapeVolume(VolumeKind kind, Vector3 radii, Matrix4x4 matrix) : this(kind, matrix, Vector3.Zero, radii.Length()) => this.radii = radii;

    private ShapeVolume(Vector2[] profile, Matrix4x4 matrix) : this(VolumeKind.Shell, matrix, Vector3.Zero, profile.Max(p => p.Length())) =>
        this.profile = profile;

    public VolumeKind Kind => kind;

    public static ShapeVolume Limb(Vector3 from, Vector3 to, float fromRadius, float toRadius, Matrix4x4 matrix) => new(from, to, fromRadius, toRadius, matrix);

    public static ShapeVolume Ball(Vector3 center, Vector3 radii, Quaternion rotation, Matrix4x4 matrix) =>
        new(VolumeKind.Ball, radii, Own(center, rotation) * matrix);

    public static ShapeVolume Box(Vector3 center, Vector3 half, Quaternion rotation, Matrix4x4 matrix) =>
        new(VolumeKind.Box, half, Own(center, rotation) * matrix);

    public static ShapeVolume Shell(Vector3 center, ReadOnlySpan<Vector2> profile, Quaternion rotation, Matrix4x4 matrix) =>
        new(profile.ToArray(), Own(center, rotation) * matrix);

    private static Matrix4x4 Own(Vector3 center, Quaternion rotation) => Matrix4x4.CreateFromQuaternion(rotation) * Matrix4x4.CreateTranslation(center);

    public bool MayTouch(Vector3 at, float within) => kind != VolumeKind.None && Vector3.DistanceSquared(at, middle) < (reach + within) * (reach + within);

    /// <summary>
    /// Returns the approximate distance from a point to the surface. It is only accurate near the surface, and negative inside a limb or ball.
    /// </summary>
    public float Distance(Vector3 at)
    {
        at = Vector3.Transform(at, toOwn);
        return scale * kind switch
        {
            VolumeKind.Limb => ToLimb(at),
            VolumeKind.Ball => ToBall(at),
            VolumeKind.Box => Vector3.Max(Vector3.Abs(at) - radii, Vector3.Zero).Length(),
            _ => ToShell(new(MathF.Sqrt(at.X * at.X + at.Z * at.Z), at.Y)),
        };
    }

    private float ToLimb(Vector3 at)
    {
        var axis = to - from;
        float progress = Math.Clamp(Vector3.Dot(at - from, axis) / axis.LengthSquared(), 0, 1);
        return (at - from - axis * progress).Length() - float.Lerp(fromRadius, toRadius, progress);
    }

    private float ToBall(Vector3 at)
    {
        float distance = (at / radii).Length();
        return distance < 0.01f ? -1 : at.Length() * (1 - 1 / distance);
    }

    private float ToShell(Vector2 at)
    {
        float nearest = float.MaxValue;
        for (int i = 0; i < profile.Length - 1; i++)
        {
            var edge = profile[i + 1] - profile[i];
            float progress = Math.Clamp(Vector2.Dot(at - profile[i], edge) / MathF.Max(edge.LengthSquared(), 1e-8f), 0, 1);
            nearest = MathF.Min(nearest, Vector2.DistanceSquared(at, profile[i] + edge * progress));
        }
        return MathF.Sqrt(nearest);
    }
}
