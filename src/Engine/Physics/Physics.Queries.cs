using System.Numerics;

namespace Engine;

/// <summary>Result of a cast.</summary>
/// <param name="Normal">Surface normal at the point that was hit. Points away from the collider.</param>
/// <param name="Distance">Distance that the ray or the center of the sphere has traveled.</param>
public readonly record struct Hit(Collider Collider, Vector3 Point, Vector3 Normal, float Distance)
{
    public SceneObject Object => Collider.Object;

    public Layer Layer => Collider.Object.Layer;
}

public static partial class Physics
{
    private static readonly List<Collider> touched = [];
    private static readonly List<Hit> met = [];

    /// <summary>Finds the nearest collider that a ray hits. Returns whether there is one.</summary>
    public static bool RayCast(
        Vector3 origin, Vector3 direction, out Hit hit, float length = float.PositiveInfinity, LayerMask? mask = null, bool triggers = true) =>
        SphereCast(origin, 0, direction, out hit, length, mask, triggers);

    public static bool RayCast(Vector3 origin, Vector3 direction, float length = float.PositiveInfinity, LayerMask? mask = null, bool triggers = true) =>
        SphereCast(origin, 0, direction, out _, length, mask, triggers);

    /// <summary>Finds the colliders that a ray hits, nearest first, up to the size of the buffer. Returns their number.</summary>
    public static int RayCastAll(
        Vector3 origin, Vector3 direction, Span<Hit> hits, float length = float.PositiveInfinity, LayerMask? mask = null, bool triggers = true) =>
        SphereCastAll(origin, 0, direction, hits, length, mask, triggers);

    /// <summary>Finds the nearest collider that a moving sphere hits. Returns whether there is one.</summary>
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

    /// <summary>Finds the colliders that a moving sphere hits, nearest first, up to the size of the buffer. Returns their number.</summary>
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

    /// <summary>Finds the colliders that touch a sphere, oldest first, up to the size of the buffer. Returns their number.</summary>
    public static int OverlapSphere(Vector3 center, float radius, Span<Collider> found, LayerMask? mask = null, bool triggers = true) =>
        Overlap(Solid.Sphere(center, radius), found, mask, triggers);

    /// <summary>Finds the colliders that touch a rotated box, oldest first, up to the size of the buffer. Returns their number.</summary>
    /// <param name="halfSize">Distances from the center to the faces.</param>
    public static int OverlapBox(
        Vector3 center, Vector3 halfSize, Span<Collider> found, Quaternion? rotation = null, LayerMask? mask = null, bool triggers = true) =>
        Overlap(Solid.Box(center, Vector3.Abs(halfSize), rotation ?? Quaternion.Identity), found, mask, triggers);

    /// <summary>Returns whether any collider touches a sphere.</summary>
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
        var halfSize = solid.HalfSize();
        var all = new All(solid, new(mask ?? LayerMask.All, triggers));
        tree.Overlap(solid.Center - halfSize, solid.Center + halfSize, ref all);
        touched.Sort(static (a, b) => a.Order.CompareTo(b.Order));
        int count = Math.Min(touched.Count, found.Length);
        for (int i = 0; i < count; i++)
            found[i] = touched[i];
        touched.Clear();
        return count;
    }

    /// <summary>Decides which colliders a query includes.</summary>
    private readonly struct QueryFilter(LayerMask mask, bool triggers)
    {
        public bool Includes(Collider c) => mask.Has(c.Object.Layer) && (triggers || !c.IsTrigger) && c.IsActiveAndEnabled;
    }

    private struct NearestHit(Vector3 origin, Vector3 direction, float radius, QueryFilter filter) : IRayVisitor
    {
        public Hit Hit;

        public float Visit(Collider c, float length)
        {
            if (!filter.Includes(c) || !Meets(c, origin, direction, radius, length, out float distance, out var normal))
                return length;
            if (Hit.Collider is not null && distance == Hit.Distance && c.Order > Hit.Collider.Order)
                return length;
            Hit = new(c, origin + direction * distance - normal * radius, normal, distance);
            return distance;
        }
    }

    private readonly struct AllHits(Vector3 origin, Vector3 direction, float radius, QueryFilter filter) : IRayVisitor
    {
        public float Visit(Collider c, float length)
        {
            if (filter.Includes(c) && Meets(c, origin, direction, radius, length, out float distance, out var normal))
                met.Add(new(c, origin + direction * distance - normal * radius, normal, distance));
            return length;
        }
    }

    private static bool Meets(Collider c, Vector3 origin, Vector3 direction, float radius, float length, out float distance, out Vector3 normal) =>
        radius > 0
            ? c.Sweep(origin, direction, radius, length, out distance, out normal)
            : c.Ray(origin, direction, length, out distance, out normal);

    private readonly struct All(Solid solid, QueryFilter filter) : ITreeVisitor
    {
        public void Visit(Collider c)
        {
            if (filter.Includes(c) && c.Touches(solid with { Radius = solid.Radius + c.Margin }))
                touched.Add(c);
        }
    }

    private struct Any(Solid solid, QueryFilter filter) : ITreeVisitor
    {
        public bool Found;

        public void Visit(Collider c) => Found = Found || filter.Includes(c) && c.Touches(solid);
    }
}
