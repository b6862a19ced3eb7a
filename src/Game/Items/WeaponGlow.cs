using System.Numerics;

namespace Game;

/// <summary>The glow around weapons of high rank, in the color of the rank. The higher the rank, the stronger the glow.</summary>
public sealed class WeaponGlow : Component
{
    private const float MaxAlpha = 0.55f;

    /// <summary>Distance of the glow from the weapon's center toward its tip, as a fraction of the weapon's length.</summary>
    private const float OffsetToTip = 0.2f;

    public SpriteRenderer halo = null!;
    public ParticleSystem stars = null!;

    /// <summary>Adds the glow of a rank to a weapon and removes the previous one. Low ranks have no glow.</summary>
    public static void Apply(Renderer weapon, ItemRank rank)
    {
        weapon.GetInChildren<WeaponGlow>()?.Object.DestroyNow();
        if (StrengthOf(rank) is not (> 0 and var strength) || Templates.Get("WeaponGlow")?.Instantiate(weapon.Transform).Get<WeaponGlow>() is not { } glow)
            return;
        var bounds = weapon.LocalBounds;
        var color = ST.ContentManager.GetItemGradePresentationData(rank).color;
        glow.Transform.LocalPosition = bounds.Center + new Vector3(0, 0, bounds.Size.Z * OffsetToTip);
        glow.halo.Color = color.WithAlpha(MaxAlpha * strength);
        glow.halo.Size *= Math.Clamp(bounds.Size.Z, 0.8f, 1.2f);
        glow.stars.Color = color;
        glow.stars.Box = glow.stars.Box with { Z = bounds.Size.Z * 0.5f };
    }

    private static float StrengthOf(ItemRank rank) => rank switch
    {
        >= ItemRank.Eternal => 0.95f,
        >= ItemRank.Celestial => 0.75f,
        >= ItemRank.Divine => 0.6f,
        >= ItemRank.Ascended => 0.45f,
        >= ItemRank.Epic => 0.3f,
        _ => 0,
    };
}
