using System.Numerics;
using System.Runtime.CompilerServices;
using Jitter2.Collision;
using Jitter2.LinearMath;

namespace Engine;

/// <summary>The triangles of a mesh. Shared by all colliders that use the mesh. The bounding volume hierarchy is built for the first query.</summary>
internal sealed class MeshShape
{
    private const int LeafSize = 4;
    private static readonly ConditionalWeakTable<object, MeshShape> cache = [];

    private readonly Mesh? mesh;
    private Node[]? tree;

    /// <summary>Triangle indices in the order of the leaves.</summary>
    private int[] order = [];

    private struct Node
    {
        public Vector3 Min, Max;
        public int First, Count;
        public int Right;
    }

    private MeshShape(Vector3[] corners)
    {
        Corners = corners;
        if (corners.Length == 0)
            return;
        (Min, Max) = (corners[0], corners[0]);
        foreach (var corner in corners)
            (Min, Max) = (Vector3.Min(Min, corner), Vector3.Max(Max, corner));
    }

    private MeshShape(Mesh mesh)
    {
        // The stored bounds are rounded. Without the margin, rays could pass between two adjacent meshes.
        const float margin = 0.001f;
        this.mesh = mesh;
        Min = mesh.Bounds.Min - new Vector3(margin);
        Max = mesh.Bounds.Max + new Vector3(margin);
    }

    public static MeshShape Of(Vector3[] corners) => cache.GetValue(corners, static key => new((Vector3[])key));

    public static MeshShape Of(Mesh mesh) => mesh.IsMadeAnew ? cache.GetValue(mesh, static key => new((Mesh)key)) : Of(mesh.Positions);

    public Vector3[] Corners => field ??= mesh!.Positions;

    public Vector3 Min { get; }

    public Vector3 Max { get; }

    private Node[] Sort()
    {
        order = new int[Corners.Length / 3];
        for (int i = 0; i < order.Length; i++)
            order[i] = i;
        var nodes = new List<Node>(order.Length);
        if (order.Length > 0)
            Build(nodes, 0, order.Length, new float[order.Length]);
        return [.. nodes];
    }

    [MethodImpl(MethodImplOptions.AggressiveOptimization)]
    private int Build(List<Node> nodes, int first, int count, float[] middles)
    {
        int index = nodes.Count;
        var corners = Corners;
        Vector3 min = new(float.MaxValue), max = new(float.MinValue);
        for (int i = first; i < first + count; i++)
            for (int corner = 0; corner < 3; corner++)
                (min, max) = (Vector3.Min(min, corners[order[i] * 3 + corner]), Vector3.Max(max, corners[order[i] * 3 + corner]));
        var node = new Node { Min = min, Max = max, First = first, Count = count };
        nodes.Add(node);
        if (count <= LeafSize)
            return index;
        var size = max - min;
        int axis = size.X >= size.Y && size.X >= size.Z ? 0 : size.Y >= size.Z ? 1 : 2;
        for (int i = first; i < first + count; i++)
            middles[i] = Middle(order[i], axis);
        middles.AsSpan(first, count).Sort(order.AsSpan(first, count));
        Build(nodes, first, count / 2, middles);
        node.Count = 0;
        node.Right = Build(nodes, first + count / 2, count - count / 2, middles);
        nodes[index] = node;
        return index;
    }

    private float Middle(int triangle, int axis) =>
        Corners[triangle * 3][axis] + Corners[triangle * 3 + 1][axis] + Corners[triangle * 3 + 2][axis];

    /// <summary>Adds all triangles that touch a box, and possibly others nearby.</summary>
    private void Find(Vector3 min, Vector3 max, List<int> found)
    {
        var nodes = tree ??= Sort();
        if (nodes.Length == 0)
            return;
        Span<int> open = stackalloc int[64];
        int count = 1;
        open[0] = 0;
        while (count > 0)
        {
            int index = open[--count];
            ref readonly var node = ref nodes[index];
            if (node.Min.X > max.X || node.Min.Y > max.Y || node.Min.Z > max.Z || node.Max.X < min.X || node.Max.Y < min.Y || node.Max.Z < min.Z)
                continue;
            if (node.Count == 0)
            {
                open[count++] = node.Right;
                open[count++] = index + 1;
            }
            else
                for (int i = 0; i < node.Count; i++)
                    found.Add(order[node.First + i]);
        }
    }

    private static readonly List<int> candidates = [];

    /// <summary>
    /// Finds the nearest triangle that a ray hits. The ray is transformed to the mesh's local space without normalizing its direction, so distances remain in
    /// world units.
    /// </summary>
    public bool Ray(in MeshPose pose, Vector3 origin, Vector3 direction, float length, out float distance, out Vector3 normal)
    {
        distance = length;
        normal = default;
        var nodes = tree ??= Sort();
        if (nodes.Length == 0)
            return false;
        Vector3 start = pose.ToLocal(origin), heading = pose.DirectionToLocal(direction);
        var inverse = Vector3.One / heading;
        bool hit = false;
        var corners = Corners;
        Span<int> open = stackalloc int[64];
        int count = 1;
        open[0] = 0;
        while (count > 0)
        {
            int index = open[--count];
            ref readonly var node = ref nodes[index];
            if (!BoxMath.RayMeets(node.Min - new Vector3(0.0001f), node.Max + new Vector3(0.0001f), start, inverse, distance))
                continue;
            if (node.Count == 0)
            {
                open[count++] = node.Right;
                open[count++] = index + 1;
                continue;
            }
            for (int i = 0; i < node.Count; i++)
            {
                int triangle = order[node.First + i] * 3;
                if (TriangleRay(corners[triangle], corners[triangle + 1], corners[triangle + 2], start, heading, pose.IsMirrored, out float at, out var front)
                    && at > Solid.Touching && at <= distance)
                {
                    hit = true;
                    distance = at;
                    normal = front;
                }
            }
        }
        if (hit)
            normal = pose.NormalToWorld(normal);
        return hit;
    }

    private static bool TriangleRay(Vector3 a, Vector3 b, Vector3 c, Vector3 origin, Vector3 direction, bool mirrored, out float distance, out Vector3 normal)
    {
        // Without this tolerance, a ray that hits the edge between two triangles could miss both.
        const float tolerance = 0.00001f;
        distance = 0;
        Vector3 ab = b - a, ac = c - a;
        normal = Vector3.Cross(ab, ac);
        float approach = -Vector3.Dot(direction, normal);
        if (mirrored)
            normal = -normal;
        if (mirrored ? approach >= 0 : approach <= 0)
            return false;
        var from = origin - a;
        distance = Vector3.Dot(from, Vector3.Cross(ab, ac)) / approach;
        if (distance < 0)
            return false;
        var across = Vector3.Cross(from, direction);
        float v = Vector3.Dot(ac, across) / approach, w = -Vector3.Dot(ab, across) / approach;
        return v >= -tolerance && w >= -tolerance && v + w <= 1 + tolerance;
    }

    public bool Sweep(in MeshPose pose, Vector3 origin, Vector3 direction, float radius, float length, out float distance, out Vector3 normal)
    {
        distance = length;
        normal = default;
        // Stop at the far end of the mesh, because the length may be infinite.
        var (middle, halfSize) = pose.Bounds(this);
        float maxDistance = MathF.Min(length, Vector3.Distance(middle, origin) + halfSize.Length() + radius);
        var end = origin + direction * maxDistance;
        FindWorld(pose, Vector3.Min(origin, end) - new Vector3(radius), Vector3.Max(origin, end) + new Vector3(radius));
        bool hit = false;
        foreach (int triangle in candidates)
        {
            var face = pose.Triangle(Corners, triangle);
            var front = face.Normal;
            if (Vector3.Dot(front, direction) >= 0 || Vector3.Dot(origin - face.A, front) < 0)
                continue;
            if (face.Sweep(origin, direction, radius, distance, out float at, out var away))
            {
                hit = true;
                distance = at;
                normal = away;
            }
        }
        return hit;
    }

    public bool Touches(in MeshPose pose, in Solid solid)
    {
        var halfSize = solid.HalfSize();
        FindWorld(pose, solid.Center - halfSize, solid.Center + halfSize);
        foreach (int triangle in candidates)
        {
            var face = pose.Triangle(Corners, triangle);
            if (solid.Points is null && solid.HalfExtents == Vector3.Zero
                ? Vector3.DistanceSquared(face.Nearest(solid.Center), solid.Center) <= solid.Radius * solid.Radius
                : NarrowPhase.Overlap(solid, face, JQuaternion.Identity, JQuaternion.Identity, (JVector)solid.Center, JVector.Zero))
                return true;
        }
        return false;
    }

    private void FindWorld(in MeshPose pose, Vector3 min, Vector3 max)
    {
        candidates.Clear();
        Vector3 localMin = new(float.MaxValue), localMax = new(float.MinValue);
        for (int i = 0; i < 8; i++)
        {
            var corner = pose.ToLocal(new((i & 1) == 0 ? min.X : max.X, (i & 2) == 0 ? min.Y : max.Y, (i & 4) == 0 ? min.Z : max.Z));
            (localMin, localMax) = (Vector3.Min(localMin, corner), Vector3.Max(localMax, corner));
        }
        Find(localMin, localMax, candidates);
    }
}

/// <summary>Position, rotation and scale of a mesh in the world.</summary>
internal struct MeshPose
{
    public Vector3 Position, Scale;
    public Quaternion Rotation;

    /// <summary>Whether an odd number of axes has a negative scale, which swaps the front and the back of every triangle.</summary>
    public readonly bool IsMirrored => Scale.X * Scale.Y * Scale.Z < 0;

    public readonly Vector3 ToWorld(Vector3 local) => Position + Vector3.Transform(local * Scale, Rotation);

    public readonly Vector3 ToLocal(Vector3 world) => DirectionToLocal(world - Position);

    public readonly Vector3 DirectionToLocal(Vector3 world) => Vector3.Transform(world, Quaternion.Conjugate(Rotation)) / Scale;

    public readonly Vector3 NormalToWorld(Vector3 local) => Vector3.Transform(local / Scale, Rotation).Unit();

    public readonly (Vector3 Middle, Vector3 HalfSize) Bounds(MeshShape shape)
    {
        var half = Vector3.Abs((shape.Max - shape.Min) / 2 * Scale);
        return (ToWorld((shape.Min + shape.Max) / 2), Solid.Box(default, half, Rotation).HalfSize());
    }

    public readonly Triangle Triangle(Vector3[] corners, int index)
    {
        Vector3 a = ToWorld(corners[index * 3]), b = ToWorld(corners[index * 3 + 1]), c = ToWorld(corners[index * 3 + 2]);
        return IsMirrored ? new(a, c, b) : new(a, b, c);
    }
}

internal readonly struct Triangle(Vector3 a, Vector3 b, Vector3 c) : ISupportMappable
{
    public Vector3 A => a;

    public Vector3 Normal => Vector3.Cross(b - a, c - a);

    public void SupportMap(in JVector direction, out JVector result)
    {
        var d = (Vector3)direction;
        float atA = Vector3.Dot(d, a), atB = Vector3.Dot(d, b), atC = Vector3.Dot(d, c);
        result = atA >= atB && atA >= atC ? a : atB >= atC ? b : c;
    }

    public void GetCenter(out JVector point) => point = (a + b + c) / 3;

    public bool Sweep(Vector3 origin, Vector3 direction, float radius, float length, out float distance, out Vector3 normal)
    {
        distance = 0;
        normal = default;
        for (int i = 0; i < 40; i++)
        {
            var position = origin + direction * distance;
            var away = position - Nearest(position);
            float centerDistance = away.Length(), gap = centerDistance - radius;
            if (gap <= Solid.Touching)
            {
                return i > 0;
            }
            normal = away / centerDistance;
            float closing = -Vector3.Dot(direction, normal);
            if (closing <= 0.00001f)
                return false;
            distance += gap / closing;
            if (distance > length)
                return false;
        }
        return false;
    }

    public Vector3 Nearest(Vector3 p)
    {
        Vector3 ab = b - a, ac = c - a, ap = p - a;
        float d1 = Vector3.Dot(ab, ap), d2 = Vector3.Dot(ac, ap);
        if (d1 <= 0 && d2 <= 0)
            return a;
        var bp = p - b;
        float d3 = Vector3.Dot(ab, bp), d4 = Vector3.Dot(ac, bp);
        if (d3 >= 0 && d4 <= d3)
            return b;
        float vc = d1 * d4 - d3 * d2;
        if (vc <= 0 && d1 >= 0 && d3 <= 0)
            return a + ab * (d1 / (d1 - d3));
        var cp = p - c;
        float d5 = Vector3.Dot(ab, cp), d6 = Vector3.Dot(ac, cp);
        if (d6 >= 0 && d5 <= d6)
            return c;
        float vb = d5 * d2 - d1 * d6;
        if (vb <= 0 && d2 >= 0 && d6 <= 0)
            return a + ac * (d2 / (d2 - d6));
        float va = d3 * d6 - d5 * d4;
        if (va <= 0 && d4 - d3 >= 0 && d5 - d6 >= 0)
            return b + (c - b) * ((d4 - d3) / (d4 - d3 + (d5 - d6)));
        float inverseSum = 1 / (va + vb + vc);
        return a + ab * (vb * inverseSum) + ac * (vc * inverseSum);
    }
}
