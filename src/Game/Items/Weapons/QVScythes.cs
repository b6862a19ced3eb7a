using System.Numerics;

namespace Game;

/// <summary>Base class of scythes. A scythe grows during an attack and returns to its normal size afterwards.</summary>
public abstract class QVScythe : QVMeleeWeapon
{
    private static readonly Vector3 normalScale = new(1, 1, 1.15f);

    [NotAuthored] public int attackCounter = 1;

    private Transform Blade => rendererComponent!.Transform;

    protected override void FirstFrame()
    {
        base.FirstFrame();
        if (dummyItem || !((QVItem)this).owner.Alive())
            return;
        owner.OnDeath += ResetScythe;
        owner.OnClimb += ResetScythe;
        owner.OnWeaponHolster += ResetScythe;
    }

    public override void OnAttackStart()
    {
        base.OnAttackStart();
        attackCounter = 1;
        Tweens.Stop(Blade);
        // For the attack, the edge must point in the other direction.
        Blade.LocalEulerAngles = new(0, 0, 180);
        Blade.TweenScale(new Vector3(2, 2, 2.3f), 0.5 * GetCooldown());
    }

    /// <summary>Called when an attack has ended or was interrupted.</summary>
    public override void PlayIdleAnimation()
    {
        base.PlayIdleAnimation();
        ResetScythe();
    }

    public override void OnHit(AnimationEvent? animationEvent)
    {
        base.OnHit(animationEvent);
        PlaySound("ScytheSwing", volume: 0.9f, lowestPitch: 0.5f, highestPitch: 0.75f);
        Vector3 forward = owner.Forward, position = OwnerPosition + Vector3.UnitY;
        var rotation = Rotations.Look(forward);
        if (attackCounter % 2 == 1)
            Blade.TweenScale(normalScale, 0.3 * GetCooldown());
        else
            rotation *= Rotations.FromEuler(0, 0, 180);
        Slash(position + forward * 0.25f, rotation, 1.25f);
        if (Sweep(position + forward, SweepRadius(1)))
            PlaySound("ScytheHit");
        attackCounter++;
    }

    private void ResetScythe()
    {
        if (!Blade.Alive())
            return;
        Tweens.Stop(Blade);
        Blade.LocalRotation = Quaternion.Identity;
        Blade.LocalScale = normalScale;
    }
}

public sealed class QVWeaponIronScythe : QVScythe;
