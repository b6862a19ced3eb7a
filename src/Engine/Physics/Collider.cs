using System.Numerics;

namespace Engine;

/// <summary>
/// Base class for solid shapes and trigger zones. A collider follows its object's position, rotation and scale; queries always see its current state.
/// </summary>
public abstract class Collider : Component
{
    internal Solid Solid;

    /// <summary>The triangles of a mesh collider, whose <see cref="Solid"/> is only the box around them. Null for other colliders.</summary>
    internal MeshShape? Faces;
    internal MeshPose MeshPose;

    /// <summary>Sequence number, assigned when the collider is first activated. 0 before that.</summary>
    internal long Order;

    /// <summary>Number of times the collider has been activated. Used to discard touches that began before it was last deactivated.</summary>
    internal int ActivationCount;
    internal int Leaf = -1;
    internal bool HasMoved;
    internal Body? Carrier;
    internal RigidPart? Part;

    /// <summary>Whether a moving body has been near this piece of ground since unused pieces were last removed from the solver.</summary>
    internal bool IsGroundUsed;

    /// <summary>Whether the collider reports what is inside it instead of blocking it.</summary>
    public bool IsTrigger
    {
        get;
        set
        {
            field = value;
            ShapeChanged();
        }
    }

    /// <summary>Center of the shape in the object's local space.</summary>
    public Vector3 Center
    {
        get;
        set
        {
            field = value;
            ShapeChanged();
        }
    }

    /// <summary>
    /// Distance in units from the collider at which <c>OverlapSphere</c> and <c>OverlapBox</c> already find it. For objects that look wider than their collider.
    /// </summary>
    [NotAuthored]
    public float Margin
    {
        get;
        set
        {
            field = value;
            ShapeChanged();
        }
    }

    /// <summary>Layers that this collider interacts with in addition to those in <see cref="LayerPairs"/>.</summary>
    public LayerMask AlsoMeets { get; set; }

    /// <summary>Layers that this collider ignores, even if <see cref="LayerPairs"/> or <see cref="AlsoMeets"/> includes them.</summary>
    public LayerMask NeverMeets { get; set; }

    /// <summary>Axis-aligned bounding box in world space.</summary>
    public Bounds Bounds
    {
        get
        {
            Measure();
            return new(Solid.Center, Solid.HalfSize() * 2);
        }
    }

    internal bool IsInScene => Leaf >= 0;

    /// <summary>Distances from the center to the sides of the box in which queries look for the collider.</summary>
    internal Vector3 HalfSizeWithMargin => Solid.HalfSize() + new Vector3(Margin);

    /// <summary>Whether this is a solid mesh that belongs to no body.</summary>
    internal bool IsGround => Faces is not null && Carrier is null && !IsTrigger;

    /// <summary>Schedules an update of the shape. Call it after changing a property that affects the shape.</summary>
    protected void ShapeChanged()
    {
        if (IsInScene)
            Physics.Enqueue(this);
    }

    /// <summary>Updates <see cref="Solid"/> and <see cref="Faces"/> from the object's current position, rotation and scale.</summary>
    internal abstract void Measure();

    /// <summary>Center of the shape in world space.</summary>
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

    /// <summary>Returns whether two colliders touch. Two mesh colliders never do.</summary>
    internal bool Touches(Collider other) =>
        other.Faces is null ? Touches(other.Solid) : Faces is null && other.Touches(Solid);
}

/// <summary>A contact between two solid colliders, as seen by one of them. The normal points away from the other collider.</summary>
public readonly record struct Contact(Collider Other, Vector3 Normal);
