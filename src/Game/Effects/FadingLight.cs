namespace Game;

/// <summary>Makes the light on its object flash and fade.</summary>
public sealed class FadingLight : TimedEffect
{
    public float seconds = 0.4f;

    private PointLight lamp = null!;
    private float intensity;

    protected override void Created()
    {
        lamp = Get<PointLight>()!;
        intensity = lamp.Intensity;
    }

    protected override void Show() => lamp.Intensity = Age < 0 ? 0 : intensity * MathF.Max(0, 1 - Age / seconds);
}
