namespace Engine;

/// <summary>Easing functions. They determine where a tween is fast and where it is slow.</summary>
public enum Ease : byte
{
    /// <summary>Same as <see cref="OutQuad"/>. Sequences use <see cref="Linear"/> if no easing is set.</summary>
    Default,
    Linear,
    InSine,
    OutSine,
    InOutSine,
    InQuad,
    OutQuad,
    InOutQuad,
    InCubic,
    OutCubic,
    InOutCubic,
    InQuart,
    OutQuart,
    InOutQuart,
    InQuint,
    OutQuint,
    InOutQuint,
    InExpo,
    OutExpo,
    InOutExpo,
    InBack,
    OutBack,
    InOutBack,
    OutBounce,
}

public static class Eases
{
    /// <summary>Default overshoot of the back easings, which swing beyond the start or end value.</summary>
    public const float Overshoot = 1.70158f;

    /// <param name="t">Elapsed share of the duration, from 0 to 1.</param>
    /// <returns>Share of the change: 0 at the start, 1 at the end. The back easings also return values outside this range.</returns>
    public static float At(this Ease ease, float t, float overshoot = Overshoot) => (float)At(ease, (double)t, overshoot);

    internal static double At(Ease ease, double t, double overshoot) => ease switch
    {
        Ease.Linear => t,
        Ease.InSine => 1 - Math.Cos(t * Math.PI / 2),
        Ease.OutSine => Math.Sin(t * Math.PI / 2),
        Ease.InOutSine => (1 - Math.Cos(t * Math.PI)) / 2,
        Ease.InQuad => t * t,
        Ease.Default or Ease.OutQuad => t * (2 - t),
        Ease.InCubic => t * t * t,
        Ease.InQuart => t * t * t * t,
        Ease.InQuint => t * t * t * t * t,
        Ease.InExpo => t <= 0 ? 0 : Math.Pow(2, 10 * (t - 1)),
        Ease.InBack => t * t * ((overshoot + 1) * t - overshoot),
        Ease.OutCubic => Out(Ease.InCubic, t, overshoot),
        Ease.OutQuart => Out(Ease.InQuart, t, overshoot),
        Ease.OutQuint => Out(Ease.InQuint, t, overshoot),
        Ease.OutExpo => Out(Ease.InExpo, t, overshoot),
        Ease.OutBack => Out(Ease.InBack, t, overshoot),
        Ease.InOutQuad => InOut(Ease.InQuad, t, overshoot),
        Ease.InOutCubic => InOut(Ease.InCubic, t, overshoot),
        Ease.InOutQuart => InOut(Ease.InQuart, t, overshoot),
        Ease.InOutQuint => InOut(Ease.InQuint, t, overshoot),
        Ease.InOutExpo => InOut(Ease.InExpo, t, overshoot),
        Ease.InOutBack => InOut(Ease.InBack, t, overshoot * 1.525),
        Ease.OutBounce => Bounce(t),
        _ => t,
    };

    private static double Out(Ease into, double t, double overshoot) => 1 - At(into, 1 - t, overshoot);

    private static double InOut(Ease into, double t, double overshoot) =>
        t < 0.5 ? At(into, t * 2, overshoot) / 2 : 1 - At(into, 2 - t * 2, overshoot) / 2;

    private static double Bounce(double t)
    {
        var (fall, floor) = t switch
        {
            < 1 / 2.75 => (t, 0),
            < 2 / 2.75 => (t - 1.5 / 2.75, 0.75),
            < 2.5 / 2.75 => (t - 2.25 / 2.75, 0.9375),
            _ => (t - 2.625 / 2.75, 0.984375),
        };
        return 7.5625 * fall * fall + floor;
    }
}
