using System.Numerics;

namespace Engine;

/// <summary>A sphere. If the object's scale is uneven, its largest component determines the size.</summary>
public sealed class SphereCollider : Collider
{
    public float Radius
    {
        get;
        set
        {
            field = value;
            ShapeChanged();
        }
    } = 0.5f;

    internal override void Measure()
    {
        var scale = Vector3.Abs(Transform.Scale);
        Solid = Solid.Sphere(WorldCenter, MathF.Abs(Radius) * MathF.Max(scale.X, MathF.Max(scale.Y, scale.Z)));
    }
}

public enum Axis
{
    X,
    Y,
    Z,
}

/// <summary>A cylinder with rounded ends.</summary>
public sealed class CapsuleCollider : Collider
{
    public float Radius
    {
        get;
        set
        {
            field = value;
            ShapeChanged();
        }
    } = 0.5f;

    /// <summary>Total length, including both rounded ends.</summary>
    public float Height
    {
        get;
        set
        {
            field = value;
            ShapeChanged();
        }
    } = 2;

    /// <summary>The local axis along which the capsule extends.</summary>
    public Axis Axis
    {
        get;
        set
        {
            field = value;
            ShapeChanged();
        }
    } = Axis.Y;

    internal override void Measure()
    {
        var scale = Vector3.Abs(Transform.Scale);
        int axis = (int)Axis;
        float radius = MathF.Abs(Radius) * MathF.Max(scale[(axis + 1) % 3], scale[(axis + 2) % 3]);
        var half = Vector3.Zero;
        half[axis] = MathF.Max(0, MathF.Abs(Height) * scale[axis] / 2 - radius);
        Solid = Solid.Box(WorldCenter, half, Transform.Rotation);
        Solid.Radius = radius;
    }
}

public sealed class BoxCollider : Collider
{
    /// <summary>Full edge lengths.</summary>
    public Vector3 Size
    {
        get;
        set
        {
            field = value;
            ShapeChanged();
        }
    } = Vector3.One;

    internal override void Measure() =>
        Solid = Solid.Box(WorldCenter, Vector3.Abs(Size * Transform.Scale) / 2, Transform.Rotation);
}

/// <summary>The convex hull of <see cref="Points"/> or, if there are none, of <see cref="Mesh"/>.</summary>
public sealed class HullCollider : Collider
{
    public Vector3[] Points
    {
        get;
        set
        {
            field = value;
            ShapeChanged();
        }
    } = [];

    public Mesh? Mesh
    {
        get;
        set
        {
            field = value;
            ShapeChanged();
        }
    }

    private Vector3[]? measured;
    private Vector3[] scaled = [];
    private Vector3 measuredScale, middle;

    internal override void Measure()
    {
        var points = Points.Length > 0 ? Points : Mesh?.Positions ?? [];
        var scale = Transform.Scale;
        if (!ReferenceEquals(points, measured) || scale != measuredScale)
        {
            measured = points;
            measuredScale = scale;
            Vector3 min = new(float.MaxValue), max = new(float.MinValue);
            foreach (var point in points)
                (min, max) = (Vector3.Min(min, point * scale), Vector3.Max(max, point * scale));
            middle = points.Length > 0 ? (min + max) / 2 : Vector3.Zero;
            // Remove duplicates, because flat-shaded meshes contain most points several times.
            scaled = points.Length > 0 ? [.. points.Select(p => p * scale - middle).Distinct()] : [Vector3.Zero];
        }
        Solid = Solid.Box(Transform.Position + Vector3.Transform(Center * scale + middle, Transform.Rotation), Vector3.Zero, Transform.Rotation);
        Solid.Points = scaled;
    }
}

/// <summary>
/// The triangles of a mesh, solid only from the front. Meant for objects without a <see cref="Body"/>: a body uses the box around the mesh instead.
/// </summary>
public sealed class MeshCollider : Collider
{
    /// <summary>Three corners per triangle. The front is the side that cross(b − a, c − a) points to. If empty, <see cref="Mesh"/> is used.</summary>
    public Vector3[] Triangles
    {
        get;
        set
        {
            field = value;
            ShapeChanged();
        }
    } = [];

    public Mesh? Mesh
    {
        get;
        set
        {
            field = value;
            ShapeChanged();
        }
    }

    internal override void Measure()
    {
        var scale = Transform.Scale;
        for (int i = 0; i < 3; i++)
            if (scale[i] == 0)
                scale[i] = 0.0001f;
        Faces = Triangles.Length > 0 || Mesh is null ? MeshShape.Of(Triangles) : MeshShape.Of(Mesh);
        MeshPose = new()
        {
            Position = Transform.Position + Vector3.Transform(Center * scale, Transform.Rotation),
            Rotation = Transform.Rotation,
            Scale = scale,
        };
        var half = Vector3.Abs((Faces.Max - Faces.Min) / 2 * scale);
        Solid = Solid.Box(MeshPose.ToWorld((Faces.Min + Faces.Max) / 2), half, Transform.Rotation);
    }
}
