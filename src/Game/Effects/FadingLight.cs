namespace Game;

/// <summary>Lets the lamp beside it flare up and go out.</summary>
public sealed class FadingLight : Component
{
    public float seconds = 0.4f;

    private PointLight lamp = null!;
    private float intensity, age;

    protected override void Created()
    {
        lamp = Get<PointLight>()!;
        intensity = lamp.Intensity;
    }

    protected override void Activated() => (age, lamp.Intensity) = (0, intensity);

    protected override void Frame()
    {
        age += Time.Step;
        lamp.Intensity = intensity * MathF.Max(0, 1 - age / seconds);
    }
}
