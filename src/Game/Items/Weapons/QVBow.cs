using System.Numerics;

namespace Game;

/// <summary>Base class of bows. The bow has its own animation, so that the string moves with the owner's arm.</summary>
public abstract class QVBow : QVRangedWeapon
{
    /// <summary>Has the states "bow-draw", "bow-release" and "bow-empty".</summary>
    public Animator bowAnimator = null!;

    public override void OnAttackStart()
    {
        base.OnAttackStart();
        bowAnimator.Play("bow-draw");
    }

    public override void OnAttackEnd() => bowAnimator.Play("bow-empty");

    public override void PlayIdleAnimation()
    {
        base.PlayIdleAnimation();
        // The last enemy may have died while the bow was being drawn.
        if (bowAnimator.CurrentState().Name == "bow-draw")
            bowAnimator.Play("bow-empty");
    }

    public override void OnHit(AnimationEvent? animationEvent)
    {
        base.OnHit(animationEvent);
        bowAnimator.Play("bow-release");
    }
}

public sealed class QVWeaponWoodenBow : QVBow
{
    public override void OnHit(AnimationEvent? animationEvent)
    {
        base.OnHit(animationEvent);
        PlaySound("ArcherShot");
        foreach (var target in owner.targeter.activeTargets)
            AddGuidedProjectile(target, 10, arcHeight: 2, ease: ZavikEase.OutQuad);
    }

    protected override void ProjectileOnHit(ProjectileActors actors, Vector3 hitPosition)
    {
        base.ProjectileOnHit(actors, hitPosition);
        PlaySound("HitType2");
    }
}

/// <summary>A bow that fires pairs of projectiles, which snake toward their target. At rank Celestial1 and above, they can poison it.</summary>
public sealed class QVWeaponSlithersting : QVBow
{
    /// <summary>Chance of each hit to poison the target, in percent.</summary>
    private const float PoisonChance = 35;

    private const float PoisonDamage = 9;
    private const float SecondPairDelay = 0.2f;

    public override void OnAttackStart()
    {
        base.OnAttackStart();
        PlaySound("Swing1", volume: 1, lowestPitch: 0.85f, highestPitch: 1);
    }

    public override void OnHit(AnimationEvent? animationEvent)
    {
        base.OnHit(animationEvent);
        PlaySound("Crossbow", volume: 1, lowestPitch: 0.85f, highestPitch: 1);
        foreach (var target in owner.targeter.activeTargets)
        {
            SendPair(target);
            this.CallAfter(() => SendPair(target), SecondPairDelay);
        }
    }

    protected override void ProjectileOnHit(ProjectileActors actors, Vector3 hitPosition)
    {
        if (!actors.receiver.Alive())
            return;
        base.ProjectileOnHit(actors, hitPosition);
        this.CallAfter(() => PlaySound("HitType1", volume: 1, lowestPitch: 0.85f, highestPitch: 1), 0.1f);
        PlaySound("HitType2", volume: 1, lowestPitch: 0.85f, highestPitch: 1);
        if (itemRank >= ItemRank.Celestial1 && Rng.Percent(PoisonChance))
            DealDamageOverTime(actors.receiver, PoisonDamage * owner.GetDamage(), 2, 0.49f, DecayingDamageType.Poison);
    }

    private void SendPair(QVActor target)
    {
        if (!target.Alive())
            return;
        foreach (int side in (ReadOnlySpan<int>)[1, -1])
            AddGuidedProjectile(target, 4.5f, sideArcHeight: side, sideArcSlytheryFreq: 2.75f, sideArcSlytheryAmp: side);
    }
}
