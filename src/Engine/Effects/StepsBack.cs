namespace Engine;

/// <summary>
/// Belongs on effects of the hero. If several enemies are near, the effects of its object and of all children fade after a moment, so that they don't hide the
/// enemies and their attacks. Large pieces are faint from the beginning.
/// </summary>
public sealed class StepsBack : Component
{
    /// <summary>Opacity that remains if many enemies are near.</summary>
    private const float MinOpacity = 0.3f;

    /// <summary>Duration of the fade in seconds.</summary>
    private const float FadeSeconds = 0.3f;

    /// <summary>Radius in units above which a piece is large.</summary>
    private const float LargeRadius = 2.5f;

    /// <summary>How far (0 to 1) the fade of a large piece has progressed when the piece appears.</summary>
    private const float FadeOfLarge = 0.75f;

    /// <summary>Seconds until the effect starts to fade, which should be after the hit.</summary>
    public float after = 0.35f;

    private double activatedAt;

    protected override void Activated() => activatedAt = Time.Now;

    /// <summary>Returns a factor for the opacity of an effect.</summary>
    /// <param name="radius">Radius in units of the area or object that hides what is behind it, or 0 for lines, rings and particles.</param>
    internal static float OpacityOf(Component effect, float radius = 0)
    {
        if (CameraRig.Danger <= 0)
            return 1;
        for (var owner = effect.Transform; owner is not null; owner = owner.Parent)
            if (owner.Get<StepsBack>() is { } own)
            {
                bool isLarge = radius > LargeRadius;
                // Small objects hide little, so they only fade in a crowd.
                float strength = effect is MeshRenderer && !isLarge ? CameraRig.Crowding : CameraRig.Danger;
                float fade = Maths.Clamp01((float)(Time.Now - own.activatedAt - own.after) / FadeSeconds);
                return float.Lerp(1, MinOpacity, strength * MathF.Max(fade, isLarge ? FadeOfLarge : 0));
            }
        return 1;
    }
}
