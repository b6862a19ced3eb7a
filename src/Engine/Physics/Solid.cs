using System.Numerics;
using Jitter2.Collision;
using Jitter2.LinearMath;

namespace Engine;

/// <summary>
/// Any convex shape: a box with rounded edges, or the convex hull of some points. A sphere is a point with rounding, a capsule a line with rounding.
/// </summary>
internal struct Solid : ISupportMappable
{
    /// <summary>Distance below which shapes count as touching. Allows for rounding errors far from the origin.</summary>
    public const float Touching = 0.0002f;

    public Vector3 Center;

    // Unit vectors along the axes of the box.
    public Vector3 X, Y, Z;

    /// <summary>Half the size of the box along its axes, without the rounding.</summary>
    public Vector3 HalfExtents;
    public float Radius;

    /// <summary>Points of a convex hull, relative to the center and along the axes. Null for other shapes.</summary>
    public Vector3[]? Points;

    public static Solid Sphere(Vector3 center, float radius) =>
        new() { Center = center, X = Vector3.UnitX, Y = Vector3.UnitY, Z = Vector3.UnitZ, Radius = radius };

    public static Solid Box(Vector3 center, Vector3 half, Quaternion rotation)
    {
        var box = new Solid { Center = center, HalfExtents = half };
        box.Turn(rotation);
        return box;
    }

    public readonly bool IsPlainBox => Points is null && Radius == 0;

    public void Turn(Quaternion rotation)
    {
        X = Vector3.Transform(Vector3.UnitX, rotation);
        Y = Vector3.Transform(Vector3.UnitY, rotation);
        Z = Vector3.Transform(Vector3.UnitZ, rotation);
    }

    /// <summary>Returns the shape in the local space of the given position and rotation.</summary>
    public readonly Solid RelativeTo(Vector3 position, Quaternion rotation)
    {
        var back = Quaternion.Conjugate(rotation);
        var result = this;
        result.Center = Vector3.Transform(Center - position, back);
        result.X = Vector3.Transform(X, back);
        result.Y = Vector3.Transform(Y, back);
        result.Z = Vector3.Transform(Z, back);
        return result;
    }

    public readonly bool IsNearly(in Solid other) =>
        ReferenceEquals(Points, other.Points) && MathF.Abs(Radius - other.Radius) < 0.0001f
        && Vector3.DistanceSquared(Center, other.Center) < 1e-7f && Vector3.DistanceSquared(HalfExtents, other.HalfExtents) < 1e-8f
        && Vector3.DistanceSquared(X, other.X) < 1e-6f && Vector3.DistanceSquared(Y, other.Y) < 1e-6f;

    /// <summary>Returns the distances from the center to the sides of the axis-aligned box around the shape.</summary>
    public readonly Vector3 HalfSize()
    {
        if (Points is null)
            return Vector3.Abs(X) * HalfExtents.X + Vector3.Abs(Y) * HalfExtents.Y + Vector3.Abs(Z) * HalfExtents.Z + new Vector3(Radius);
        var halfSize = Vector3.Zero;
        foreach (var point in Points)
            halfSize = Vector3.Max(halfSize, Vector3.Abs(X * point.X + Y * point.Y + Z * point.Z));
        return halfSize;
    }

    /// <summary>Returns the farthest point of the shape in a direction, relative to the center.</summary>
    public readonly Vector3 Support(Vector3 direction)
    {
        float x = Vector3.Dot(direction, X), y = Vector3.Dot(direction, Y), z = Vector3.Dot(direction, Z);
        if (Points is null)
        {
            var corner = X * MathF.CopySign(HalfExtents.X, x) + Y * MathF.CopySign(HalfExtents.Y, y) + Z * MathF.CopySign(HalfExtents.Z, z);
            if (Radius == 0)
                return corner;
            float length = direction.Length();
            return length > 0 ? corner + direction * (Radius / length) : corner;
        }
        var local = new Vector3(x, y, z);
        var best = Points[0];
        float maxDistance = Vector3.Dot(best, local);
        for (int i = 1; i < Points.Length; i++)
            if (Vector3.Dot(Points[i], local) is var along && along > maxDistance)
            {
                best = Points[i];
                maxDistance = along;
            }
        return X * best.X + Y * best.Y + Z * best.Z;
    }

    readonly void ISupportMappable.SupportMap(in JVector direction, out JVector result) => result = Support(direction);

    readonly void ISupportMappable.GetCenter(out JVector point) => point = default;

    /// <summary>Returns the point of the core (the shape without its rounding) that is nearest to a position outside it.</summary>
    public readonly Vector3 NearestOfCore(Vector3 position)
    {
        var from = position - Center;
        if (Points is not null)
        {
            var dot = new PointSupport();
            bool apart = NarrowPhase.Distance(
                this, dot, JQuaternion.Identity, JQuaternion.Identity, JVector.Zero, (JVector)from, out var mine, out _, out _, out _);
            return apart ? Center + (Vector3)mine : position;
        }
        return Center
            + X * Math.Clamp(Vector3.Dot(from, X), -HalfExtents.X, HalfExtents.X)
            + Y * Math.Clamp(Vector3.Dot(from, Y), -HalfExtents.Y, HalfExtents.Y)
            + Z * Math.Clamp(Vector3.Dot(from, Z), -HalfExtents.Z, HalfExtents.Z);
    }

    /// <summary>
    /// Finds the distance at which a ray enters the shape. The direction must have length 1. Returns false if the ray misses the shape, or starts in or on it.
    /// </summary>
    public readonly bool Ray(Vector3 origin, Vector3 direction, float length, out float distance, out Vector3 normal) =>
        IsPlainBox ? BoxRay(origin, direction, length, out distance, out normal) : Sweep(origin, direction, 0, length, out distance, out normal);

    /// <summary>
    /// Finds the distance at which a moving sphere touches the shape. Each iteration advances to the plane that separates the two, so it never goes too far.
    /// </summary>
    public readonly bool Sweep(Vector3 origin, Vector3 direction, float radius, float length, out float distance, out Vector3 normal)
    {
        distance = 0;
        normal = default;
        float totalRadius = radius + Radius;
        for (int i = 0; i < 40; i++)
        {
            var position = origin + direction * distance;
            var away = position - NearestOfCore(position);
            float centerDistance = away.Length(), gap = centerDistance - totalRadius;
            if (gap <= Touching)
            {
                if (i == 0)
                    return false;
                // The loop ends slightly in front of the shape, so add the remaining gap.
                distance = MathF.Min(distance + MathF.Max(gap, 0) / MathF.Max(-Vector3.Dot(direction, normal), 0.01f), length);
                if (centerDistance > 0.001f)
                    normal = away / centerDistance;
                return true;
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

    private readonly bool BoxRay(Vector3 origin, Vector3 direction, float length, out float distance, out Vector3 normal)
    {
        distance = 0;
        normal = default;
        var from = origin - Center;
        var start = new Vector3(Vector3.Dot(from, X), Vector3.Dot(from, Y), Vector3.Dot(from, Z));
        var outside = Vector3.Abs(start) - HalfExtents;
        if (outside.X <= Touching && outside.Y <= Touching && outside.Z <= Touching)
            return false;
        var heading = new Vector3(Vector3.Dot(direction, X), Vector3.Dot(direction, Y), Vector3.Dot(direction, Z));
        float enter = float.NegativeInfinity, leave = length;
        int side = 0;
        for (int i = 0; i < 3; i++)
        {
            if (MathF.Abs(heading[i]) < 1e-8f)
            {
                if (outside[i] > 0)
                    return false;
                continue;
            }
            float near = (-MathF.CopySign(HalfExtents[i], heading[i]) - start[i]) / heading[i];
            float far = (MathF.CopySign(HalfExtents[i], heading[i]) - start[i]) / heading[i];
            if (near > enter)
            {
                enter = near;
                side = i;
            }
            leave = MathF.Min(leave, far);
        }
        if (enter > leave || enter < 0)
            return false;
        distance = enter;
        normal = (side == 0 ? X : side == 1 ? Y : Z) * -MathF.Sign(heading[side]);
        return true;
    }

    public readonly bool Touches(in Solid other)
    {
        // For a sphere, comparing its center with the nearest point is enough.
        if (other.Points is null && other.HalfExtents == Vector3.Zero)
            return IsWithin(other.Center, other.Radius);
        if (Points is null && HalfExtents == Vector3.Zero)
            return other.IsWithin(Center, Radius);
        return NarrowPhase.Overlap(this, other, JQuaternion.Identity, JQuaternion.Identity, JVector.Zero, (JVector)(other.Center - Center));
    }

    /// <summary>Returns whether a position is no farther from the shape than a given distance.</summary>
    public readonly bool IsWithin(Vector3 position, float distance)
    {
        float totalDistance = distance + Radius;
        return Vector3.DistanceSquared(NearestOfCore(position), position) <= totalDistance * totalDistance;
    }

    private readonly struct PointSupport : ISupportMappable
    {
        public void SupportMap(in JVector direction, out JVector result) => result = default;

        public void GetCenter(out JVector point) => point = default;
    }
}
