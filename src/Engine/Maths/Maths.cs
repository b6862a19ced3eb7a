using System.Numerics;

namespace Engine;

/// <summary>Common functions for numbers and vectors: interpolation, angles and smoothing.</summary>
public static class Maths
{
    public const float DegreesToRadians = MathF.PI / 180;
    public const float RadiansToDegrees = 180 / MathF.PI;

    /// <summary>Returns whether two numbers differ by less than a millionth of the larger one, or are both almost 0.</summary>
    public static bool NearlyEqual(float a, float b) =>
        MathF.Abs(a - b) < MathF.Max(1e-6f * MathF.Max(MathF.Abs(a), MathF.Abs(b)), 8 * float.Epsilon);

    public static float Clamp01(float value) => Math.Clamp(value, 0, 1);

    /// <summary>Interpolates between two values. <paramref name="share"/> is clamped to the range from 0 (first value) to 1 (second value).</summary>
    public static float Lerp(float a, float b, float share) => a + (b - a) * Clamp01(share);

    public static Vector3 Lerp(Vector3 a, Vector3 b, float share) => a + (b - a) * Clamp01(share);

    public static float MoveTowards(float from, float to, float maxChange) =>
        MathF.Abs(to - from) <= maxChange ? to : from + MathF.Sign(to - from) * maxChange;

    /// <summary>Wraps a value into the range from 0 to <paramref name="length"/>. Also works for negative values.</summary>
    public static float Repeat(float value, float length) => Math.Clamp(value - MathF.Floor(value / length) * length, 0, length);

    /// <summary>Returns the shortest rotation from one heading to another in degrees, from -180 to 180.</summary>
    public static float AngleBetween(float from, float to)
    {
        float angle = Repeat(to - from, 360);
        return angle > 180 ? angle - 360 : angle;
    }

    /// <summary>
    /// Moves toward a target like a critically damped spring, without overshooting.
    /// Keep <paramref name="velocity"/> between calls. <paramref name="time"/> is roughly the number of seconds until the target is reached.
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
