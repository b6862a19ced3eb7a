using System.Numerics;

namespace Engine;

/// <summary>Everyday arithmetic in single precision: blending, angles, smoothing.</summary>
public static class Maths
{
    public const float DegreesToRadians = MathF.PI / 180;
    public const float RadiansToDegrees = 180 / MathF.PI;

    /// <summary>Differ by less than a millionth of the larger one (or by next to nothing).</summary>
    public static bool NearlyEqual(float a, float b) =>
        MathF.Abs(a - b) < MathF.Max(1e-6f * MathF.Max(MathF.Abs(a), MathF.Abs(b)), 8 * float.Epsilon);

    public static float Clamp01(float value) => Math.Clamp(value, 0, 1);

    /// <summary>From a (part 0) to b (part 1); the part is held to 0..1.</summary>
    public static float Lerp(float a, float b, float part) => a + (b - a) * Clamp01(part);

    public static Vector3 Lerp(Vector3 a, Vector3 b, float part) => a + (b - a) * Clamp01(part);

    public static float MoveTowards(float from, float to, float most) =>
        MathF.Abs(to - from) <= most ? to : from + MathF.Sign(to - from) * most;

    /// <summary>The remainder in [0, length), also of negative values.</summary>
    public static float Repeat(float value, float length) => Math.Clamp(value - MathF.Floor(value / length) * length, 0, length);

    /// <summary>The shortest turn from one heading to another, in (−180, 180].</summary>
    public static float AngleBetween(float from, float to)
    {
        float turn = Repeat(to - from, 360);
        return turn > 180 ? turn - 360 : turn;
    }

    /// <summary>
    /// Follows a goal like a critically damped spring that never overshoots.
    /// The velocity is the caller's to keep between calls; <paramref name="time"/> is about the time it takes.
    /// </summary>
    public static Vector3 Smooth(Vector3 from, Vector3 to, ref Vector3 velocity, float time, float step, float maxSpeed = float.PositiveInfinity)
    {
        if (step <= 0)
            return from;
        time = MathF.Max(0.0001f, time);
        float omega = 2 / time;
        float x = omega * step;
        float decay = 1 / (1 + x + 0.48f * x * x + 0.235f * x * x * x);
        var away = from - to;
        if (float.IsFinite(maxSpeed))
            away = away.ClampLength(maxSpeed * time);
        var goal = from - away;
        var pull = (velocity + omega * away) * step;
        velocity = (velocity - omega * pull) * decay;
        var result = goal + (away + pull) * decay;
        if (Vector3.Dot(to - from, result - to) > 0)
        {
            velocity = Vector3.Zero;
            return to;
        }
        return result;
    }
}
