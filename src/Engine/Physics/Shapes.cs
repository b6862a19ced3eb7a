using System.Numerics;

namespace Engine;

/// <summary>A ball. Of an uneven scale it takes the largest part.</summary>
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
}

public enum Axis
{
    X,
    Y,
    Z,
}

/// <summary>A pill.</summary>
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

    /// <summary>From end to end, both caps included.</summary>
    public float Height
    {
        get;
        set
        {
            field = value;
            ShapeChanged();
        }
    } = 2;

    /// <summary>The direction in which it is long.</summary>
    public Axis Axis
    {
        get;
        set
        {
            field = value;
            ShapeChanged();
        }
    } = Axis.Y;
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
}

/// <summary>The tightest convex shape around some points, or around a mesh.</summary>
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
}

/// <summary>The triangles of a mesh, solid from their front only. For what does not move by forces.</summary>
public sealed class MeshCollider : Collider
{
    /// <summary>Three corners a triangle; the front is the side of cross(b − a, c − a).</summary>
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
}
