using System.Numerics;

namespace Game;

/// <summary>A rifle whose shells explode on impact and also hit enemies near the target.</summary>
public sealed class QVWeaponBronzeRifle : QVRangedWeapon
{
    private const float BurstRadius = 3;

    public override void OnHit(AnimationEvent? animationEvent)
    {
        base.OnHit(animationEvent);
        foreach (var target in owner.targeter.activeTargets)
            AddGuidedProjectile(target, 8, arcHeight: 2);
        PlaySound("Shotgun", volume: 1, lowestPitch: 0.85f, highestPitch: 1);
    }

    protected override void ProjectileOnHit(ProjectileActors actors, Vector3 hitPosition)
    {
        base.ProjectileOnHit(actors, hitPosition);
        foreach (var near in ST.GameplayManager.GetEnemiesInArea(hitPosition, BurstRadius, actors.receiver))
            DealDamage(near);
        this.CallAfter(() => PlaySound("ShortExplosion", volume: 1, lowestPitch: 0.85f, highestPitch: 1), 0.1f);
        this.CallAfter(() => PlaySound("HitType1", volume: 1, lowestPitch: 0.85f, highestPitch: 1), 0.25f);
    }
}

/// <summary>A rifle that fires a beam through all enemies in its path. The bullet is only a visual effect.</summary>
public sealed class QVWeaponCrimsonHavoc : QVRangedWeapon
{
    private const float BeamDamage = 10;
    private const float BeamSeconds = 0.75f;

    public TouchTriggerer beamPrefab = null!;

    protected override void Created() => onDefaultGuidedAttackDamageDealDisabled = true;

    public override void OnHit(AnimationEvent? animationEvent)
    {
        base.OnHit(animationEvent);
        PlaySound("CrimsonHavoc", volume: 1, lowestPitch: 0.9f, highestPitch: 1);
        PlaySound("Havoc1");
        foreach (var target in owner.targeter.activeTargets)
        {
            var beam = beamPrefab.Instantiate(
                projectileInstantiatePoint.Position, Rotations.Look((target.Transform.Position - owner.Transform.Position).Unit()));
            beam.OnTouchTriggered += BeamHit;
            beam.Object.Destroy(BeamSeconds);
            AddGuidedProjectile(target, 99);
        }
    }

    private void BeamHit(QVActor enemy)
    {
        if (!enemy.Alive() || enemy.isDead)
            return;
        float amount = BeamDamage * owner.GetDamage();
        if (itemRank >= ItemRank.Celestial)
            DealDamageOverTime(enemy, amount, 2, 0.325f, DecayingDamageType.Fire);
        onHitVfx?.Instantiate(enemy.center.Position + Vector3.UnitY, Rotations.FromEuler(0, Rng.Between(0, 360), 0)).Destroy(1.15);
        PlaySound("HitType1", volume: 0.7f, lowestPitch: 0.9f, highestPitch: 1);
        DealDamage(enemy, amount);
    }
}
