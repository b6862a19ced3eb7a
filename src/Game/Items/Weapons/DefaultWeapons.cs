using System.Numerics;

namespace Game;

// Minimal weapons of each kind. Copy one of them to create a new weapon.

public sealed class DefaultWeaponScriptTemplate : QVWeapon;

public sealed class DefaultMeleeScriptTemplate : QVMeleeWeapon
{
    public override void OnHit(AnimationEvent? animationEvent)
    {
        base.OnHit(animationEvent);
        var position = owner.Transform.Position + Vector3.UnitY;
        Slash(position + owner.Transform.Forward * 0.5f, Quaternion.Identity, 1.25f);
        Sweep(position + owner.Transform.Forward, 4);
    }
}

public sealed class DefaultRangedScriptTemplate : QVRangedWeapon
{
    public override void OnHit(AnimationEvent? animationEvent)
    {
        base.OnHit(animationEvent);
        DefaultRangedAttack();
    }
}

public sealed class DefaultDualPistolScriptTemplate : QVRangedWeapon
{
    private const float BulletSpeed = 40;

    public override void AttackSpecificTarget(QVActor target)
    {
        OnHit(null);
        AddGuidedProjectile(target, BulletSpeed);
        foreach (var other in owner.targeter.activeTargets)
            if (!ReferenceEquals(other, target))
                AddGuidedProjectile(other, BulletSpeed);
    }
}
