namespace Engine;

/// <summary>
/// Belongs on effects of the hero. In a crowded fight, the effects of its object and of all children fade after a moment, so that they don't hide the enemies.
/// </summary>
public sealed class StepsBack : Component
{
    /// <summary>Opacity that remains in the densest crowd.</summary>
    private const float MinOpacity = 0.3f;

    /// <summary>Duration of the fade in seconds.</summary>
    private const float FadeSeconds = 0.3f;

    /// <summary>Seconds until the effect starts to fade, which should be after the hit.</summary>
    public float after = 0.35f;

    private double activatedAt;

    protected override void Activated() => activatedAt = Time.Now;

    /// <summary>Returns a factor for the opacity of an effect.</summary>
    internal static float OpacityOf(Component effect)
    {
        if (CameraRig.Crowding <= 0)
            return 1;
        for (var owner = effect.Transform; owner is not null; owner = owner.Parent)
            if (owner.Get<StepsBack>() is { } own)
                return float.Lerp(1, MinOpacity, CameraRig.Crowding * Maths.Clamp01((float)(Time.Now - own.activatedAt - own.after) / FadeSeconds));
        return 1;
    }
}
