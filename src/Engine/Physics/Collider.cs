using System.Numerics;

namespace Engine;

/// <summary>A solid shape or a trigger zone.</summary>
public abstract partial class Collider : Component
{
    public bool IsTrigger { get; set; }

    public Vector3 Center { get; set; }
}

/// <summary>A touch of two solid colliders, as one of them sees it.</summary>
public readonly record struct Contact(Collider Other, Vector3 Point, Vector3 Normal);
