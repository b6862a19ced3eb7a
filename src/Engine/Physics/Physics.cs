namespace Engine;

/// <summary>Colliders, bodies, casts and reports of touch.</summary>
public static partial class Physics
{
    /// <summary>One step of <see cref="Time.FixedStep"/>, then the contact and trigger reports.</summary>
    internal static void Step() { }

    /// <summary>Shows interpolated bodies between their last two steps.</summary>
    internal static void Interpolate(float part) { }

    internal static void Reset() { }
}
