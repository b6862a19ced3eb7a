using System.Numerics;

namespace Engine;

/// <summary>A solid shape or a trigger zone. It follows its object's place, turn and scale; casts see it as it stands now.</summary>
public abstract partial class Collider : Component
{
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

    /// <summary>The body that moves this collider: on its own object or the nearest above.</summary>
    public Body? Body => GetInParents<Body>();

    /// <summary>Says that the shape must be measured anew.</summary>
    protected void ShapeChanged() { }
}

/// <summary>A touch of two solid colliders, as one of them sees it. The normal points away from the other.</summary>
public readonly record struct Contact(Collider Other, Vector3 Point, Vector3 Normal);
