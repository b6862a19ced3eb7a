using System.Numerics;

namespace Engine;

/// <summary>What a cast has met.</summary>
/// <param name="Normal">The surface's, towards the side from which it was hit.</param>
/// <param name="Distance">How far the ray or the sphere's middle went.</param>
public readonly record struct Hit(Collider Collider, Vector3 Point, Vector3 Normal, float Distance)
{
    public SceneObject Object => Collider.Object;

    public Transform Transform => Collider.Transform;

    public Layer Layer => Collider.Object.Layer;

    public string Tag => Collider.Object.Tag;
}

/// <summary>
/// Questions to the colliders as they stand at this moment. Without a mask all layers count; triggers count unless told otherwise.
/// A cast does not see a collider that it starts in or on.
/// </summary>
public static partial class Physics
{
    /// <summary>Pull on every body that uses gravity, in units per second squared.</summary>
    public static Vector3 Gravity { get; set; } = new(0, -9.81f, 0);

    /// <summary>The nearest collider that a ray meets.</summary>
    public static bool RayCast(Vector3 origin, Vector3 direction, out Hit hit, float length = float.PositiveInfinity, LayerMask? mask = null, bool triggers = true)
    {
        hit = default;
        return false;
    }

    public static bool RayCast(Vector3 origin, Vector3 direction, float length = float.PositiveInfinity, LayerMask? mask = null, bool triggers = true) =>
        RayCast(origin, direction, out _, length, mask, triggers);

    /// <summary>All colliders that a ray meets, nearest first, as far as the buffer reaches. Returns their number.</summary>
    public static int RayCastAll(Vector3 origin, Vector3 direction, Span<Hit> hits, float length = float.PositiveInfinity, LayerMask? mask = null, bool triggers = true) => 0;

    /// <summary>The nearest collider that a moving sphere meets.</summary>
    public static bool SphereCast(Vector3 origin, float radius, Vector3 direction, out Hit hit, float length = float.PositiveInfinity, LayerMask? mask = null, bool triggers = true)
    {
        hit = default;
        return false;
    }

    public static bool SphereCast(Vector3 origin, float radius, Vector3 direction, float length = float.PositiveInfinity, LayerMask? mask = null, bool triggers = true) =>
        SphereCast(origin, radius, direction, out _, length, mask, triggers);

    /// <summary>All colliders that a moving sphere meets, nearest first. Returns their number.</summary>
    public static int SphereCastAll(Vector3 origin, float radius, Vector3 direction, Span<Hit> hits, float length = float.PositiveInfinity, LayerMask? mask = null, bool triggers = true) => 0;

    /// <summary>The colliders that touch a sphere, in the order in which they were made. Returns their number.</summary>
    public static int OverlapSphere(Vector3 center, float radius, Span<Collider> found, LayerMask? mask = null, bool triggers = true) => 0;

    /// <summary>The colliders that touch a turned box, in the order in which they were made. Returns their number.</summary>
    /// <param name="halfSize">From the middle to each face.</param>
    public static int OverlapBox(Vector3 center, Vector3 halfSize, Span<Collider> found, Quaternion? rotation = null, LayerMask? mask = null, bool triggers = true) => 0;

    /// <summary>Does anything touch this sphere?</summary>
    public static bool CheckSphere(Vector3 center, float radius, LayerMask? mask = null, bool triggers = true) => false;
}
