namespace Game;

/// <summary>Makes a point light flicker like a fire.</summary>
public class FlickingLight : Component
{
    public float minIntensity = 0.25f;
    public float maxIntensity = 1.15f;
    public float flickerDuration = 0.2f;
    private PointLight fireLight = null!;
    private float from, to, progress = 1;

    protected override void FirstFrame() => fireLight = Object.Get<PointLight>()!;

    // No tween, because there are many such lights and each tween would allocate memory.
    protected override void Frame()
    {
        if (progress >= 1)
        {
            from = fireLight.Intensity;
            to = Rng.Between(minIntensity, maxIntensity);
            progress = 0;
        }
        progress = MathF.Min(1, progress + Time.Step / MathF.Max(flickerDuration, 0.001f));
        fireLight.Intensity = float.Lerp(from, to, 1 - (1 - progress) * (1 - progress));
    }
}
