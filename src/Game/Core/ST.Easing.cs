namespace Game;

public static partial class ST
{
    /// <summary>Applies an easing curve to a value from 0 to 1. The magnitude multiplies sine curves and makes the other curves steeper.</summary>
    public static float ApplyEasing(ZavikEase easingType, float time, float magnitude = 1) => easingType switch
    {
        ZavikEase.InSine => (1 - MathF.Cos(time * MathF.PI / 2)) * magnitude,
        ZavikEase.OutSine => MathF.Sin(time * MathF.PI / 2) * magnitude,
        ZavikEase.InOutSine => (MathF.Cos(time * MathF.PI) - 1) * -0.5f * magnitude,
        ZavikEase.InQuad => MathF.Pow(time, 2 * magnitude),
        ZavikEase.OutQuad => 1 - MathF.Pow(1 - time, 2 * magnitude),
        ZavikEase.InOutQuad => time < 0.5f ? 2 * MathF.Pow(time, 2 * magnitude) : 1 - 0.5f * MathF.Pow(2 - 2 * time, 2 * magnitude),
        _ => time,
    };
}
