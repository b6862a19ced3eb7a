namespace Game;

/// <summary>
/// Counts whole steps of a wheel. A touchpad sends a notch in many small parts, and a slow wheel tells some systems a tenth for each:
/// after a rest the first part counts, and then each further notch.
/// </summary>
public struct WheelNotches
{
    private const double Rest = 0.2;
    private const float Rounding = 0.01f;
    private float turned;
    private double last;

    /// <summary>-1, 0 or 1.</summary>
    public int Turn(float by)
    {
        if (Time.RealNow - last > Rest || by * turned < 0)
            turned = 0;
        last = Time.RealNow;
        float before = turned;
        turned += by;
        return Count(turned) > Count(before) ? Math.Sign(by) : 0;

        static float Count(float notches) => MathF.Ceiling(MathF.Abs(notches) - Rounding);
    }
}
