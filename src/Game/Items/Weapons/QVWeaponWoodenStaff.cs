using System.Numerics;

namespace Game;

public sealed class QVWeaponWoodenStaff : QVRangedWeapon
{
    public override void OnHit(AnimationEvent? animationEvent)
    {
        base.OnHit(animationEvent);
        PlaySound("FireMagicCast", volume: 1, lowestPitch: 0.85f, highestPitch: 1);
        // Each fireball takes a slightly different path.
        foreach (var target in owner.targeter.activeTargets)
            AddGuidedProjectile(
                target, Rng.Between(4, 5), Rng.Between(1, 3), Rng.Between(-3, 3), sideArcSlytheryFreq: Rng.Between(-1.5f, 1.5f),
                sideArcSlytheryAmp: Rng.Between(-0.85f, 0.85f), ease: ZavikEase.InQuad);
    }

    protected override void ProjectileOnHit(ProjectileActors actors, Vector3 hitPosition)
    {
        base.ProjectileOnHit(actors, hitPosition);
        PlaySound("FireMagicHit", volume: 1, lowestPitch: 0.85f, highestPitch: 1);
    }
}
