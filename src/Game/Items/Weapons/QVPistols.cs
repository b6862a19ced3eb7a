using System.Numerics;

namespace Game;

/// <summary>One of two pistols. Each fires at the enemy that its hand aims at, and at the other targets, too.</summary>
public abstract class QVDualPistol : QVRangedWeapon
{
    public Transform pistolTransform = null!;

    // How it jumps in the hand.
    public float kickbackDuration = 0.05f;
    public float returnDuration = 0.15f;
    public Vector3 kickbackRotation = new(0, 0, -15);

    private Quaternion initialRotation;

    protected abstract float BulletSpeed { get; }

    protected override void Started()
    {
        base.Started();
        initialRotation = pistolTransform.LocalRotation;
    }

    public override void AttackSpecificTarget(QVActor target)
    {
        OnHit(null);
        TriggerKickback();
        PlayShot();
        AddGuidedProjectile(target, BulletSpeed);
        foreach (var other in owner.targeter.activeTargets)
            if (!ReferenceEquals(other, target))
                AddGuidedProjectile(other, BulletSpeed);
    }

    protected abstract void PlayShot();

    private void TriggerKickback()
    {
        Tweens.Stop(pistolTransform);
        pistolTransform.TweenLocalRotation(initialRotation * Rotations.FromEuler(kickbackRotation), kickbackDuration).Ease(Ease.OutQuad);
        pistolTransform.TweenLocalRotation(initialRotation, returnDuration).Delay(kickbackDuration).Ease(Ease.InQuad);
    }
}

public sealed class QVWeaponBronzeDualPistol : QVDualPistol
{
    protected override float BulletSpeed => 32;

    protected override void PlayShot()
    {
        PlaySound("PistolNew", 1, 0.85f, 1);
        PlaySound("ArcherShot", 1, 0.85f, 1);
    }

    protected override void ProjectileOnHit(ProjectileActors actors, Vector3 hitPosition)
    {
        base.ProjectileOnHit(actors, hitPosition);
        this.CallAfter(() => PlaySound("HitType1", 1, 0.85f, 1), 0.1f);
        PlaySound("HitType3", 1, 0.85f, 1);
    }
}

/// <summary>Better ones strike bosses twice; all of them like to set fire.</summary>
public sealed class QVWeaponDoomTwins : QVDualPistol
{
    /// <summary>In percent.</summary>
    public float twinsBurnChance = 20;

    /// <summary>Percent of the owner's damage, against bosses.</summary>
    public float twinsExtraDamage = 125;

    protected override float BulletSpeed => 26;

    protected override void PlayShot() => PlaySound("DoomTwinShoot", 1, 1.25f, 1.5f);

    protected override void ProjectileOnHit(ProjectileActors actors, Vector3 hitPosition)
    {
        base.ProjectileOnHit(actors, hitPosition);
        if (!actors.receiver.Alive() || actors.receiver.isDead)
            return;
        float damage = owner.GetDamage();
        if (itemRank >= ItemRank.Celestial && actors.receiver is Enemy { genericType: EnemyGenericType.BossMob })
        {
            damage += ST.Percent(damage, twinsExtraDamage);
            LabelledHit(actors.receiver, "Doom Twins Boss Extra", ST.Percent(damage, twinsExtraDamage));
        }
        if (Rng.Value * 100 < twinsBurnChance)
            Burn(actors.receiver, damage, 2, 0.49f, DecayingDamageType.Fire);
        PlaySound("HitType3", 1, 0.85f, 1);
    }
}
