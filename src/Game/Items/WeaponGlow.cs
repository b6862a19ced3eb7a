using System.Numerics;

namespace Game;

/// <summary>The light around a weapon of a high rank: the better, the stronger. Its colours come from the rank, so that the weapon keeps its own.</summary>
public sealed class WeaponGlow : Component
{
    private const float Strongest = 0.55f;

    /// <summary>Where on a weapon the light sits, from its middle towards the tip.</summary>
    private const float TowardsTip = 0.2f;

    public SpriteRenderer halo = null!;
    public ParticleSystem stars = null!;

    /// <summary>Puts the light of its rank on a weapon, in place of an older one; plain ones have none.</summary>
    public static void PutOn(Renderer weapon, ItemRank rank)
    {
        weapon.GetInChildren<WeaponGlow>()?.Object.DestroyNow();
        if (StrengthOf(rank) is not (> 0 and var strength) || Templates.Get("WeaponGlow")?.Instantiate(weapon.Transform).Get<WeaponGlow>() is not { } glow)
            return;
        var bounds = weapon.LocalBounds;
        var color = ST.ContentManager.GetItemGradePresentationData(rank).color;
        glow.Transform.LocalPosition = bounds.Center + new Vector3(0, 0, bounds.Size.Z * TowardsTip);
        glow.halo.Color = color.WithAlpha(Strongest * strength);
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
