using System.Numerics;

namespace Engine;

/// <summary>A solid shape or a trigger zone. It follows its object's place, turn and scale; casts see it as it stands now.</summary>
public abstract class Collider : Component
{
    internal Solid Solid;

    /// <summary>Only for meshes: then <see cref="Solid"/> is the box around it.</summary>
    internal MeshShape? Faces;
    internal MeshPose MeshPose;

    /// <summary>Place in the order of creation; 0 before the collider first stood in the scene.</summary>
    internal long Order;

    /// <summary>Counts how often it was switched on: touches from before a pause are forgotten.</summary>
    internal int Entry;
    internal int Leaf = -1;
    internal bool HasStirred;
    internal Body? Carrier;
    internal RigidPart? Part;

    /// <summary>Since the last look at all bodies one of them was near.</summary>
    internal bool IsGroundUsed;

    /// <summary>Reports who is inside and stops nobody.</summary>
    public bool IsTrigger
    {
        get;
        set
        {
            field = value;
            ShapeChanged();
        }
    }

    /// <summary>The middle of the shape in the object's own space.</summary>
    public Vector3 Center
    {
        get;
        set
        {
            field = value;
            ShapeChanged();
        }
    }

    /// <summary>Layers that this collider meets beyond the table of pairs.</summary>
    public LayerMask AlsoMeets { get; set; }

    /// <summary>Layers that this collider passes through in spite of the table of pairs.</summary>
    public LayerMask NeverMeets { get; set; }

    /// <summary>The upright box around the shape in the world.</summary>
    public Bounds Bounds
    {
        get
        {
            Measure();
            return new(Solid.Center, Solid.Reach() * 2);
        }
    }

    internal bool IsInScene => Leaf >= 0;

    /// <summary>Faces that belong to no body.</summary>
    internal bool IsGround => Faces is not null && Carrier is null && !IsTrigger;

    /// <summary>Says that the shape must be measured anew.</summary>
    protected void ShapeChanged()
    {
        if (IsInScene)
            Physics.Enqueue(this);
    }

    /// <summary>Writes the shape as it stands in the world now.</summary>
    internal abstract void Measure();

    /// <summary>The place in the world of the shape's middle.</summary>
    internal Vector3 WorldCenter => Transform.Point(Center);

    protected sealed override void Activated() => Physics.Admit(this);

    protected sealed override void Deactivated() => Physics.Dismiss(this);

    internal bool Meets(Collider other)
    {
        Layer own = Object.Layer, others = other.Object.Layer;
        if (NeverMeets.Has(others) || other.NeverMeets.Has(own))
            return false;
        return LayerPairs.Meet(own, others) || AlsoMeets.Has(others) || other.AlsoMeets.Has(own);
    }

    internal bool Ray(Vector3 origin, Vector3 direction, float length, out float distance, out Vector3 normal) =>
        Faces is null
            ? Solid.Ray(origin, direction, length, out distance, out normal)
            : Faces.Ray(MeshPose, origin, direction, length, out distance, out normal);

    internal bool Sweep(Vector3 origin, Vector3 direction, float radius, float length, out float distance, out Vector3 normal) =>
        Faces is null
            ? Solid.Sweep(origin, direction, radius, length, out distance, out normal)
            : Faces.Sweep(MeshPose, origin, direction, radius, length, out distance, out normal);

    internal bool Touches(in Solid solid) => Faces is null ? Solid.Touches(solid) : Faces.Touches(MeshPose, solid);

    /// <summary>Two meshes never touch.</summary>
    internal bool Touches(Collider other) =>
        other.Faces is null ? Touches(other.Solid) : Faces is null && other.Touches(Solid);
}

/// <summary>A touch of two solid colliders, as one of them sees it. The normal points away from the other.</summary>
public readonly record struct Contact(Collider Other, Vector3 Point, Vector3 Normal);
