using System.Numerics;

namespace Game;

/// <summary>Grows while it is swung, and returns to rest whenever the hero stops fighting.</summary>
public abstract class QVScythe : QVMeleeWeapon
{
    private static readonly Vector3 rest = new(1, 1, 1.15f);

    private bool listens;

    [NotAuthored] public int attackCounter = 1;

    private Transform Blade => rendererComponent!.Transform;

    protected override void Started()
    {
        base.Started();
        if (dummyItem || !((QVItem)this).owner.Alive())
            return;
        listens = true;
        owner.OnDeath += ResetScythe;
        owner.OnClimb += ResetScythe;
        owner.OnWeaponHolster += ResetScythe;
    }

    protected override void Destroyed()
    {
        base.Destroyed();
        if (!listens)
            return;
        owner.OnDeath -= ResetScythe;
        owner.OnClimb -= ResetScythe;
        owner.OnWeaponHolster -= ResetScythe;
    }

    public override void OnAttackStart()
    {
        base.OnAttackStart();
        attackCounter = 1;
        Tweens.Stop(Blade);
        // The edge looks the other way.
        Blade.LocalEulerAngles = new(0, 0, 180);
        Blade.TweenScale(new Vector3(2, 2, 2.3f), 0.5 * GetCooldown());
    }

    /// <summary>After a blow, and after whatever has cut one short.</summary>
    public override void PlayIdleAnimation()
    {
        base.PlayIdleAnimation();
        ResetScythe();
    }

    public override void OnHit(AnimationEvent? animationEvent)
    {
        base.OnHit(animationEvent);
        PlaySound("ScytheSwing", 0.9f, 0.5f, 0.75f);
        Vector3 forward = owner.Forward, place = OwnerPlace + Vector3.UnitY;
        var turn = Rotations.Look(forward);
        if (attackCounter % 2 == 1)
            Blade.TweenScale(rest, 0.3 * GetCooldown());
        else
            turn *= Rotations.FromEuler(0, 0, 180);
        Slash(place + forward * 0.25f, turn, 1.25f);
        if (Sweep(place + forward, SweepRadius(1)))
            PlaySound("ScytheHit");
        attackCounter++;
    }

    private void ResetScythe()
    {
        if (!Blade.Alive())
            return;
        Tweens.Stop(Blade);
        (Blade.LocalRotation, Blade.LocalScale) = (Quaternion.Identity, rest);
    }
}

public sealed class QVWeaponIronScythe : QVScythe;
