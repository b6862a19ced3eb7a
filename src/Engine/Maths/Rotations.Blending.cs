using System.Numerics;

namespace Engine;

public static partial class Rotations
{
    public static Quaternion Yaw(float degrees) => Quaternion.CreateFromAxisAngle(Vector3.UnitY, degrees * Degree);

    /// <summary>The shortest turn that brings one direction onto another; the identity when one has no length.</summary>
    public static Quaternion Between(Vector3 from, Vector3 to)
    {
        (from, to) = (from.Unit(), to.Unit());
        if (from == Vector3.Zero || to == Vector3.Zero)
            return Quaternion.Identity;
        float dot = Vector3.Dot(from, to);
        if (dot > -0.999999f)
            return Quaternion.Normalize(new Quaternion(Vector3.Cross(from, to), 1 + dot));
        // Straight back: any axis across will do.
        var across = Vector3.Cross(MathF.Abs(from.X) < 0.9f ? Vector3.UnitX : Vector3.UnitY, from);
        return Quaternion.CreateFromAxisAngle(Vector3.Normalize(across), MathF.PI);
    }

    /// <summary>Blends along the arc; the part is held to 0..1.</summary>
    public static Quaternion Slerp(Quaternion a, Quaternion b, float part) => Quaternion.Slerp(a, b, Maths.Clamp01(part));

    /// <summary>Degrees between two turns, in [0, 180].</summary>
    public static float Angle(Quaternion a, Quaternion b)
    {
        float dot = MathF.Min(MathF.Abs(Quaternion.Dot(a, b)), 1);
        return dot > 0.999999f ? 0 : MathF.Acos(dot) * 2 / Degree;
    }

    /// <summary>Turns towards another rotation by at most so many degrees.</summary>
    public static Quaternion Towards(Quaternion from, Quaternion to, float mostDegrees)
    {
        float angle = Angle(from, to);
        return angle <= mostDegrees || angle == 0 ? to : Quaternion.Slerp(from, to, mostDegrees / angle);
    }
}
