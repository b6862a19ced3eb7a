using System.Numerics;

namespace Engine;

/// <summary>What System.Numerics lacks, or answers with NaN.</summary>
public static class Vectors
{
    private const float Shortest = 0.00001f;

    /// <summary>The direction with length 1; the zero vector when there is none.</summary>
    public static Vector3 Unit(this Vector3 v)
    {
        float length = v.Length();
        return length > Shortest ? v / length : Vector3.Zero;
    }

    /// <inheritdoc cref="Unit(Vector3)"/>
    public static Vector2 Unit(this Vector2 v)
    {
        float length = v.Length();
        return length > Shortest ? v / length : Vector2.Zero;
    }

    /// <summary>Without its height.</summary>
    public static Vector3 Flat(this Vector3 v) => new(v.X, 0, v.Z);

    public static Vector3 WithX(this Vector3 v, float x) => new(x, v.Y, v.Z);

    public static Vector3 WithY(this Vector3 v, float y) => new(v.X, y, v.Z);

    public static Vector3 WithZ(this Vector3 v, float z) => new(v.X, v.Y, z);

    public static Vector3 ClampLength(this Vector3 v, float longest)
    {
        float squared = v.LengthSquared();
        return squared > longest * longest ? v / MathF.Sqrt(squared) * longest : v;
    }

    /// <summary>The compass heading of a direction in [0, 360): 0 is forward, 90 right.</summary>
    public static float Heading(this Vector3 direction)
    {
        float degrees = MathF.Atan2(direction.X, direction.Z) * Maths.RadiansToDegrees;
        return degrees < 0 ? degrees + 360 : degrees;
    }

    /// <summary>Degrees between two directions in [0, 180]; 0 when one of them has no length.</summary>
    public static float Angle(Vector3 a, Vector3 b)
    {
        float lengths = MathF.Sqrt(a.LengthSquared() * b.LengthSquared());
        return lengths < 1e-15f ? 0 : MathF.Acos(Math.Clamp(Vector3.Dot(a, b) / lengths, -1, 1)) * Maths.RadiansToDegrees;
    }

    /// <summary>Degrees from one direction to another, seen along the axis: to the right is positive around up.</summary>
    public static float SignedAngle(Vector3 from, Vector3 to, Vector3 axis) =>
        Angle(from, to) * (Vector3.Dot(axis, Vector3.Cross(from, to)) < 0 ? -1 : 1);

    /// <inheritdoc cref="SignedAngle(Vector3, Vector3, Vector3)"/>
    public static float SignedAngle(Vector3 from, Vector3 to) => SignedAngle(from, to, Vector3.UnitY);

    /// <summary>Thrown back by a surface.</summary>
    public static Vector3 Reflect(this Vector3 direction, Vector3 normal) => direction - 2 * Vector3.Dot(direction, normal) * normal;

    /// <summary>The part of a vector along another; zero when that has no length.</summary>
    public static Vector3 Along(this Vector3 v, Vector3 direction)
    {
        float squared = direction.LengthSquared();
        return squared < float.Epsilon ? Vector3.Zero : direction * (Vector3.Dot(v, direction) / squared);
    }

    /// <summary>The part of a vector that lies in the plane with this normal.</summary>
    public static Vector3 InPlane(this Vector3 v, Vector3 normal) => v - v.Along(normal);
}
