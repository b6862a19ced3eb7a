using System.Numerics;

namespace Engine;

/// <summary>Vector functions that System.Numerics doesn't have, or that return NaN there.</summary>
public static class Vectors
{
    private const float MinLength = 0.00001f;

    /// <summary>Returns the vector scaled to a length of 1, or the zero vector if it has almost no length.</summary>
    public static Vector3 Unit(this Vector3 v)
    {
        float length = v.Length();
        return length > MinLength ? v / length : Vector3.Zero;
    }

    /// <inheritdoc cref="Unit(Vector3)"/>
    public static Vector2 Unit(this Vector2 v)
    {
        float length = v.Length();
        return length > MinLength ? v / length : Vector2.Zero;
    }

    /// <summary>Returns the vector without its vertical part.</summary>
    public static Vector3 Flat(this Vector3 v) => new(v.X, 0, v.Z);

    public static Vector3 WithX(this Vector3 v, float x) => new(x, v.Y, v.Z);

    public static Vector3 WithY(this Vector3 v, float y) => new(v.X, y, v.Z);

    public static Vector3 WithZ(this Vector3 v, float z) => new(v.X, v.Y, z);

    public static Vector3 ClampLength(this Vector3 v, float maxLength)
    {
        float squared = v.LengthSquared();
        return squared > maxLength * maxLength ? v / MathF.Sqrt(squared) * maxLength : v;
    }

    /// <summary>Returns the heading of a direction in degrees, from 0 to 360: 0 is along the z axis, 90 along the x axis.</summary>
    public static float Heading(this Vector3 direction)
    {
        float degrees = MathF.Atan2(direction.X, direction.Z) * Maths.RadiansToDegrees;
        return degrees < 0 ? degrees + 360 : degrees;
    }

    /// <summary>Returns the angle between two directions in degrees, from 0 to 180. If one of them has no length, returns 0.</summary>
    public static float Angle(Vector3 a, Vector3 b)
    {
        float lengths = MathF.Sqrt(a.LengthSquared() * b.LengthSquared());
        return lengths < 1e-15f ? 0 : MathF.Acos(Math.Clamp(Vector3.Dot(a, b) / lengths, -1, 1)) * Maths.RadiansToDegrees;
    }

    /// <summary>Returns the angle from one direction to another in degrees. If the axis points up, angles to the right are positive.</summary>
    public static float SignedAngle(Vector3 from, Vector3 to, Vector3 axis) =>
        Angle(from, to) * (Vector3.Dot(axis, Vector3.Cross(from, to)) < 0 ? -1 : 1);

    /// <inheritdoc cref="SignedAngle(Vector3, Vector3, Vector3)"/>
    public static float SignedAngle(Vector3 from, Vector3 to) => SignedAngle(from, to, Vector3.UnitY);

    /// <summary>Returns the direction in which a surface with this normal reflects the given one.</summary>
    public static Vector3 Reflect(this Vector3 direction, Vector3 normal) => direction - 2 * Vector3.Dot(direction, normal) * normal;

    /// <summary>Returns the part of a vector that points along a direction, or zero if the direction has no length.</summary>
    public static Vector3 Along(this Vector3 v, Vector3 direction)
    {
        float squared = direction.LengthSquared();
        return squared < float.Epsilon ? Vector3.Zero : direction * (Vector3.Dot(v, direction) / squared);
    }

    /// <summary>Returns the part of a vector that lies in the plane with this normal.</summary>
    public static Vector3 InPlane(this Vector3 v, Vector3 normal) => v - v.Along(normal);
}
