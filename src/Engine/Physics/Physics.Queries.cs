using System.Numerics;

namespace Engine;

/// <summary>What a cast has met.</summary>
/// <param name="Normal">The surface's, towards the side from which it was hit.</param>
/// <param name="Distance">How far the ray or the sphere's middle went.</param>
public readonly record struct Hit(Collider Collider, Vector3 Point, Vector3 Normal, float Distance)
{
    public SceneObject Object => Collider.Object;

    public Layer Layer => Collider.Object.Layer;
}

/// <summary>
/// Questions to the colliders as they stand at this moment. Without a mask all layers count; triggers count unless told otherwise.
/// A cast does not see a collider that it starts in or on.
/// </summary>
public static partial class Physics
{
    private static readonly List<Collider> touched = [];
    private static readonly List<Hit> met = [];

    /// <summary>The nearest collider that a ray meets.</summary>
    public static bool RayCast(
        Vector3 origin, Vector3 direction, out Hit hit, float length = float.PositiveInfinity, LayerMask? mask = null, bool triggers = true) =>
        SphereCast(origin, 0, direction, out hit, length, mask, triggers);

    public static bool RayCast(Vector3 origin, Vector3 direction, float length = float.PositiveInfinity, LayerMask? mask = null, bool triggers = true) =>
        SphereCast(origin, 0, direction, out _, length, mask, triggers);

    /// <summary>All colliders that a ray meets, nearest first, as far as the buffer reaches. Returns their number.</summary>
    public static int RayCastAll(
        Vector3 origin, Vector3 direction, Span<Hit> hits, float length = float.PositiveInfinity, LayerMask? mask = null, bool triggers = true) =>
        SphereCastAll(origin, 0, direction, hits, length, mask, triggers);

    /// <summary>The nearest collider that a moving sphere meets.</summary>
    public static bool SphereCast(
        Vector3 origin, float radius, Vector3 direction, out Hit hit, float length = float.PositiveInfinity, LayerMask? mask = null, bool triggers = true)
    {
        Refresh();
        direction = direction.Unit();
        var nearest = new NearestHit(origin, direction, radius, new(mask ?? LayerMask.All, triggers));
        if (direction != Vector3.Zero && length > 0)
            tree.Ray(origin, direction, radius, length, ref nearest);
        hit = nearest.Hit;
        return hit.Collider is not null;
    }

    /// <summary>All colliders that a moving sphere meets, nearest first, as far as the buffer reaches. Returns their number.</summary>
    public static int SphereCastAll(
        Vector3 origin, float radius, Vector3 direction, Span<Hit> hits, float length = float.PositiveInfinity, LayerMask? mask = null, bool triggers = true)
    {
        Refresh();
        met.Clear();
        direction = direction.Unit();
        var all = new AllHits(origin, direction, radius, new(mask ?? LayerMask.All, triggers));
        if (direction != Vector3.Zero && length > 0)
            tree.Ray(origin, direction, radius, length, ref all);
        met.Sort(static (a, b) => a.Distance != b.Distance ? a.Distance.CompareTo(b.Distance) : a.Collider.Order.CompareTo(b.Collider.Order));
        int count = Math.Min(met.Count, hits.Length);
        for (int i = 0; i < count; i++)
            hits[i] = met[i];
        met.Clear();
        return count;
    }

    /// <summary>The colliders that touch a sphere, in the order in which they were made. Returns their number.</summary>
    public static int OverlapSphere(Vector3 center, float radius, Span<Collider> found, LayerMask? mask = null, bool triggers = true) =>
        Overlap(Solid.Sphere(center, radius), found, mask, triggers);

    /// <summary>The colliders that touch a turned box, in the order in which they were made. Returns their number.</summary>
    /// <param name="halfSize">From the middle to each face.</param>
    public static int OverlapBox(
        Vector3 center, Vector3 halfSize, Span<Collider> found, Quaternion? rotation = null, LayerMask? mask = null, bool triggers = true) =>
        Overlap(Solid.Box(center, Vector3.Abs(halfSize), rotation ?? Quaternion.Identity), found, mask, triggers);

    /// <summary>Does anything touch this sphere?</summary>
    public static bool CheckSphere(Vector3 center, float radius, LayerMask? mask = null, bool triggers = true)
    {
        Refresh();
        var any = new Any(Solid.Sphere(center, radius), new(mask ?? LayerMask.All, triggers));
        tree.Overlap(center - new Vector3(radius), center + new Vector3(radius), ref any);
        return any.Found;
    }

    private static int Overlap(in Solid solid, Span<Collider> found, LayerMask? mask, bool triggers)
    {
        Refresh();
        touched.Clear();
        var reach = solid.Reach();
        var all = new All(solid, new(mask ?? LayerMask.All, triggers));
        tree.Overlap(solid.Center - reach, solid.Center + reach, ref all);
        touched.Sort(static (a, b) => a.Order.CompareTo(b.Order));
        int count = Math.Min(touched.Count, found.Length);
        for (int i = 0; i < count; i++)
            found[i] = touched[i];
        touched.Clear();
        return count;
    }

    /// <summary>Which colliders a question is about.</summary>
    private readonly struct Choice(LayerMask mask, bool triggers)
    {
        public bool Takes(Collider c) => mask.Has(c.Object.Layer) && (triggers || !c.IsTrigger) && c.IsActiveAndEnabled;
    }

    private struct NearestHit(Vector3 origin, Vector3 direction, float radius, Choice choice) : IRayVisitor
    {
        public Hit Hit;

        public float Visit(Collider c, float length)
        {
            if (!choice.Takes(c) || !Meets(c, origin, direction, radius, length, out float distance, out var normal))
                return length;
            if (Hit.Collider is not null && distance == Hit.Distance && c.Order > Hit.Collider.Order)
                return length;
            Hit = new(c, origin + direction * distance - normal * radius, normal, distance);
            return distance;
        }
    }

    private readonly struct AllHits(Vector3 origin, Vector3 direction, float radius, Choice choice) : IRayVisitor
    {
        public float Visit(Collider c, float length)
        {
            if (choice.Takes(c) && Meets(c, origin, direction, radius, length, out float distance, out var normal))
                met.Add(new(c, origin + direction * distance - normal * radius, normal, distance));
            return length;
        }
    }

    private static bool Meets(Collider c, Vector3 origin, Vector3 direction, float radius, float length, out float distance, out Vector3 normal) =>
        radius > 0
            ? c.Sweep(origin, direction, radius, length, out distance, out normal)
            : c.Ray(origin, direction, length, out distance, out normal);

    private readonly struct All(Solid solid, Choice choice) : ITreeVisitor
    {
        public void Visit(Collider c)
        {
            if (choice.Takes(c) && c.Touches(solid))
                touched.Add(c);
        }
    }

    private struct Any(Solid solid, Choice choice) : ITreeVisitor
    {
        public bool Found;

        public void Visit(Collider c) => Found = Found || choice.Takes(c) && c.Touches(solid);
    }
}
