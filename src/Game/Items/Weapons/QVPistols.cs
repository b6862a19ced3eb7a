using System.Numerics;

namespace Game;

/// <summary>Base class of dual pistols. Each pistol fires at the enemy that its hand aims at, and at all other targets.</summary>
public abstract class QVDualPistol : QVRangedWeapon
{
    public Transform pistolTransform = null!;

    // Recoil: duration of the kickback and of the return in seconds, and rotation in degrees.
    public float kickbackDuration = 0.05f;
    public float returnDuration = 0.15f;
    public Vector3 kickbackRotation = new(0, 0, -15);

    private Quaternion initialRotation;

    protected abstract float BulletSpeed { get; }

    protected override void FirstFrame()
    {
        base.FirstFrame();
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
        PlaySound("PistolNew", volume: 1, lowestPitch: 0.85f, highestPitch: 1);
        PlaySound("ArcherShot", volume: 1, lowestPitch: 0.85f, highestPitch: 1);
    }

    protected override void ProjectileOnHit(ProjectileActors actors, Vector3 hitPosition)
    {
        base.ProjectileOnHit(actors, hitPosition);
        this.CallAfter(() => PlaySound("HitType1", volume: 1, lowestPitch: 0.85f, highestPitch: 1), 0.1f);
        PlaySound("HitType3", volume: 1, lowestPitch: 0.85f, highestPitch: 1);
    }
}

/// <summary>Pistols that can burn their target. At rank Celestial and above, they hit bosses a second time.</summary>
public sealed class QVWeaponDoomTwins : QVDualPistol
{
    /// <summary>Chance of each hit to burn the target, in percent.</summary>
    public float twinsBurnChance = 20;

    /// <summary>Against bosses, raises the damage of the burn by this percentage. The second hit deals the same percentage of the raised damage.</summary>
    public float twinsExtraDamage = 125;

    protected override float BulletSpeed => 26;

    protected override void PlayShot() => PlaySound("DoomTwinShoot", volume: 1, lowestPitch: 1.25f, highestPitch: 1.5f);

    protected override void ProjectileOnHit(ProjectileActors actors, Vector3 hitPosition)
    {
        base.ProjectileOnHit(actors, hitPosition);
        if (!actors.receiver.Alive() || actors.receiver.isDead)
            return;
        float damage = owner.GetDamage();
        if (itemRank >= ItemRank.Celestial && actors.receiver is Enemy { IsBoss: true })
        {
            damage += ST.Percent(damage, twinsExtraDamage);
            LabeledHit(actors.receiver, "Doom Twins Boss Extra", ST.Percent(damage, twinsExtraDamage));
        }
        if (Rng.Percent(twinsBurnChance))
            DealDamageOverTime(actors.receiver, damage, 2, 0.49f, DecayingDamageType.Fire);
        PlaySound("HitType3", volume: 1, lowestPitch: 0.85f, highestPitch: 1);
    }
}
