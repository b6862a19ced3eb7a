using System.Numerics;

namespace Game;

/// <summary>A small turret that shoots at its owner's targets. The code that creates the turret sets its damage, and also removes the turret again.</summary>
public sealed class TuTurretController : Component
{
    // `attackRange` is squared.
    private const float attackCooldown = 0.31f, attackRange = 400, BulletSpeed = 11;
    private const float SplashRadius = 3, HitVfxSeconds = 1.5f;
    private const float Size = 1.2f, AimHeight = 0.25f, TurnPace = 12.5f, TiltPace = 25;
    private const float Recoil = 0.25f, MinTilt = -90, MaxTilt = 50;

    /// <summary>The part that turns left and right.</summary>
    public Transform horizontalRotate = null!;

    /// <summary>The part that tilts the barrel.</summary>
    public Transform verticalRotate = null!;

    public Transform muzzleForward = null!;

    /// <summary>The part that recoils with each shot.</summary>
    public Transform fireAnimatingTransform = null!;

    public SceneObject bulletPrefab = null!;
    public SceneObject bulletPrefabAoe = null!;
    public ParticleSystem muzzleVfx = null!;
    public SceneObject hitvfx = null!;
    public SceneObject hitvfxAoe = null!;

    /// <summary>The item that is shown as the source of the damage.</summary>
    [NotAuthored] public QVItem? ownerItem;

    [NotAuthored] public QVHumanoidActor? owner;

    /// <summary>Damage of a bullet as a percentage of the owner's damage.</summary>
    [NotAuthored] public float percentDamage;

    /// <summary>Whether bullets also hit enemies around their target.</summary>
    [NotAuthored] public bool isAoeDamage;

    /// <summary>Damage to the enemies around the target, as a percentage of the bullet's damage.</summary>
    [NotAuthored] public float eternalDamagePercent;

    [NotAuthored] public QVActor? enemy;

    private readonly List<QVActor> candidates = [];
    private bool attackOnCooldown;
    private bool isActive;

    protected override void FirstFrame() =>
        Transform.TweenScaleY(Size, Rng.Between(0.4f, 0.8f)).From(0).Ease(Ease.OutBounce).OnEnd(() => isActive = true);

    protected override void Frame()
    {
        if (!isActive)
            return;
        ChooseTarget();
        if (enemy is not { } target || owner is not { } shooter)
            return;
        Aim(target.center.Position + Vector3.UnitY * AimHeight);
        if (!attackOnCooldown)
            Fire(shooter, target);
    }

    private void ChooseTarget()
    {
        if (!owner.Alive() || owner.IsDead || !owner.targeter.Alive())
        {
            enemy = null;
            return;
        }
        var targets = owner.targeter.activeTargets;
        if (enemy is not null && IsInRange(enemy) && targets.Contains(enemy))
            return;
        candidates.Clear();
        foreach (var target in targets)
            if (IsInRange(target))
                candidates.Add(target);
        enemy = candidates.Count > 0 ? Rng.Pick(candidates) : null;
    }

    private bool IsInRange(QVActor target) => target.Alive() && !target.IsDead && target.CanBeTargeted && target.center.Alive()
        && Vector3.DistanceSquared(target.center.Position, Transform.Position) <= attackRange;

    private void Aim(Vector3 point)
    {
        var rotation = horizontalRotate.EulerAngles;
        Approach(horizontalRotate, rotation with { Y = LookFrom(horizontalRotate).Y }, TurnPace);
        var tilt = verticalRotate.EulerAngles;
        float pitch = LookFrom(verticalRotate).X;
        Approach(verticalRotate, tilt with { X = Math.Clamp(pitch > 180 ? pitch - 360 : pitch, MinTilt, MaxTilt) }, TiltPace);

        Vector3 LookFrom(Transform part) => Rotations.ToEuler(Rotations.Look(point - part.Position));

        static void Approach(Transform part, Vector3 angles, float pace) =>
            part.Rotation = Quaternion.Slerp(part.Rotation, Rotations.FromEuler(angles), Math.Clamp(Time.Step * pace, 0, 1));
    }

    private void Fire(QVActor shooter, QVActor target)
    {
        attackOnCooldown = true;
        this.CallAfter(() => attackOnCooldown = false, attackCooldown);
        ST.ProjectileManager.AddGuidedProjectile(
            new(isGuided: true, isAoeDamage ? bulletPrefabAoe : bulletPrefab, muzzleForward.Position, new(shooter, target), ProjectileOnHit,
                travelSpeed: BulletSpeed));
        Tweens.Finish(fireAnimatingTransform);
        fireAnimatingTransform.TweenLocalZ(-Recoil, 0.05).Relative().OnEnd(() => fireAnimatingTransform.TweenLocalZ(0, 0.15).Ease(Ease.OutSine));
        muzzleVfx.Play();
    }

    private void ProjectileOnHit(ProjectileActors actors, Vector3 hitPosition)
    {
        var (shooter, hitActor) = actors;
        if (!hitActor.Alive() || !shooter.Alive())
            return;
        float damage = ST.Percent(shooter.GetDamage(), percentDamage);
        string? source = ownerItem?.damageSourceTag;
        shooter.DealDamage(hitActor, damage, damageSource: source);
        ST.GameplayManager.ShowVfx(isAoeDamage ? hitvfxAoe : hitvfx, hitPosition, Quaternion.Identity, HitVfxSeconds);
        if (!isAoeDamage)
            return;
        foreach (var other in ST.GameplayManager.GetEnemiesInArea(hitPosition, SplashRadius, except: hitActor))
            shooter.DealDamage(other, ST.Percent(damage, eternalDamagePercent), damageSource: source);
    }
}
