using System.Numerics;

namespace Engine;

public static partial class Rotations
{
    public static Quaternion Yaw(float degrees) => Quaternion.CreateFromAxisAngle(Vector3.UnitY, degrees * Degree);

    /// <summary>Returns the shortest rotation from one direction to another, or the identity if one of them has no length.</summary>
    public static Quaternion Between(Vector3 from, Vector3 to)
    {
        (from, to) = (from.Unit(), to.Unit());
        if (from == Vector3.Zero || to == Vector3.Zero)
            return Quaternion.Identity;
        float dot = Vector3.Dot(from, to);
        if (dot > -0.999999f)
            return Quaternion.Normalize(new Quaternion(Vector3.Cross(from, to), 1 + dot));
        // The directions are opposite, so any perpendicular axis works.
        var axis = Vector3.Cross(MathF.Abs(from.X) < 0.9f ? Vector3.UnitX : Vector3.UnitY, from);
        return Quaternion.CreateFromAxisAngle(Vector3.Normalize(axis), MathF.PI);
    }

    /// <summary>Interpolates between two rotations. <paramref name="share"/> is clamped to the range from 0 to 1.</summary>
    public static Quaternion Slerp(Quaternion a, Quaternion b, float share) => Quaternion.Slerp(a, b, Maths.Clamp01(share));

    /// <summary>Returns the angle between two rotations in degrees, from 0 to 180.</summary>
    public static float Angle(Quaternion a, Quaternion b)
    {
        float dot = MathF.Min(MathF.Abs(Quaternion.Dot(a, b)), 1);
        return dot > 0.999999f ? 0 : MathF.Acos(dot) * 2 / Degree;
    }

    /// <summary>Rotates toward another rotation, but not by more than a number of degrees.</summary>
    public static Quaternion Towards(Quaternion from, Quaternion to, float maxDegrees)
    {
        float angle = Angle(from, to);
        return angle <= maxDegrees || angle == 0 ? to : Quaternion.Slerp(from, to, maxDegrees / angle);
    }
}
