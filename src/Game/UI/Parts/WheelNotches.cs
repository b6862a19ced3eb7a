namespace Game;

/// <summary>
/// Converts mouse wheel movements into whole steps. Touchpads and some mice report a step in many small parts.
/// After a pause, the first part already counts as a step. From then on, each complete step counts.
/// </summary>
public struct WheelNotches
{
    private const double PauseSeconds = 0.2;
    private const float Tolerance = 0.01f;
    private float turned;
    private double last;

    /// <summary>Adds a movement of the wheel. Returns the step to take: -1, 0 or 1.</summary>
    public int Turn(float by)
    {
        if (Time.RealNow - last > PauseSeconds || by * turned < 0)
            turned = 0;
        last = Time.RealNow;
        float before = turned;
        turned += by;
        return Count(turned) > Count(before) ? Math.Sign(by) : 0;

        static float Count(float notches) => MathF.Ceiling(MathF.Abs(notches) - Tolerance);
    }
}
