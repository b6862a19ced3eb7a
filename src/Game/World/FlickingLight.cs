namespace Game;

/// <summary>A light that burns, and does not only shine.</summary>
public partial class FlickingLight : Component
{
    public float minIntensity = 0.25f;
    public float maxIntensity = 1.15f;
    public float flickerDuration = 0.2f;
    private PointLight fireLight = null!;
    private float from, to, part = 1;

    protected override void Started() => fireLight = Object.Get<PointLight>()!;

    /// <summary>Many burn at once, so this takes no memory as a tween would.</summary>
    protected override void Frame()
    {
        if (part >= 1)
            (from, to, part) = (fireLight.Intensity, Rng.Between(minIntensity, maxIntensity), 0);
        part = MathF.Min(1, part + Time.Step / MathF.Max(flickerDuration, 0.001f));
        fireLight.Intensity = float.Lerp(from, to, 1 - (1 - part) * (1 - part));
    }
}
