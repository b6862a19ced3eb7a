using System.Numerics;

namespace Game;

/// <summary>A weapon that shoots. The projectile is shown in the owner's hand from the start of the attack until the shot.</summary>
public class QVRangedWeapon : QVWeapon
{
    private const float DefaultSpeed = 25;
    private const float HitVfxSeconds = 2;

    // Offset, scale and growth duration of the projectile shown in the hand.
    private const float HeldOffset = 0.5f;
    private const float HeldScale = 0.9f;
    private const float GrowthSeconds = 0.15f;

    /// <summary>The point at which projectiles start.</summary>
    public Transform projectileInstantiatePoint = null!;

    /// <summary>Template of the projectile, which is also shown in the hand before the shot.</summary>
    public SceneObject? projectilePrefab;

    public ParticleSystem? onFireVfx;
    public SceneObject? onHitVfx;

    /// <summary>Whether hits of the projectile deal no damage. Used by weapons that deal their damage in another way.</summary>
    public bool onDefaultGuidedAttackDamageDealDisabled;

    // Maximum number of hit effects in quick succession, and seconds after the last one until more can be shown.
    public int hitVfxThrottleMax = 10;
    public float hitVfxThrottleTimer = 0.5f;

    [NotAuthored] public int hitVfxThrottle;
    [NotAuthored] public SceneObject? fakeProjectile;
    [NotAuthored] public Vector3 fakeProjectileScale;

    /// <summary>The last shot. Projectiles of talents copy its path.</summary>
    [NotAuthored] public ProjectileOrder cachedProjectileOrder;

    private Action<ProjectileActors, Vector3>? hit;
    private Call throttleReset;

    protected override void FirstFrame()
    {
        base.FirstFrame();
        if (!dummyItem && projectilePrefab is { } model)
            CreateHeldProjectile(model);
    }

    public override void PlayIdleAnimation()
    {
        base.PlayIdleAnimation();
        HideProjectile();
    }

    public override void OnAttackStart()
    {
        if (fakeProjectile is not { } projectile)
            return;
        Tweens.Stop(projectile.Transform);
        projectile.Transform.TweenScale(fakeProjectileScale, GrowthSeconds).From(fakeProjectileScale * 0.1f).Ease(Ease.OutSine);
        projectile.Active = true;
    }

    public override void OnHit(AnimationEvent? animationEvent)
    {
        base.OnHit(animationEvent);
        fakeProjectile?.Active = false;
        onFireVfx?.Play();
    }

    public override void OnAttackEnd() { }

    /// <summary>Fires a projectile at a target.</summary>
    /// <param name="sideArcHeight">How far the path curves to the right, or to the left if negative.</param>
    /// <param name="sideArcSlytheryFreq">Sideways oscillations per second.</param>
    /// <param name="updateCacheOrder">Whether projectiles of talents copy the path of this shot.</param>
    public void AddGuidedProjectile(
        QVActor target, float travelSpeed = DefaultSpeed, float arcHeight = 0, float sideArcHeight = 0, bool isGuided = true, float sideArcSlytheryFreq = 0,
        float sideArcSlytheryAmp = 0, ZavikEase ease = ZavikEase.Linear, float easeMagnitude = 1, bool updateCacheOrder = true)
    {
        var order = new ProjectileOrder(
            isGuided, projectilePrefab, projectileInstantiatePoint.Position, new(owner, target), hit ??= ProjectileOnHit, travelSpeed, arcHeight,
            sideArcHeight, sineFrequency: sideArcSlytheryFreq, sineAmplitude: sideArcSlytheryAmp, easing: ease, easingMagnitude: easeMagnitude,
            ricochet: (int)owner.stats.GetActualStatCapped(Stat.RangedAttackRicochet));
        if (updateCacheOrder)
            cachedProjectileOrder = order;
        ST.ProjectileManager.AddGuidedProjectile(order);
    }

    /// <summary>Not used by the game: fires a projectile straight at each target.</summary>
    public void DefaultRangedAttack()
    {
        foreach (var target in owner.targeter.activeTargets)
            AddGuidedProjectile(target);
    }

    protected virtual void ProjectileOnHit(ProjectileActors actors, Vector3 hitPosition)
    {
        if (!actors.receiver.Alive())
            return;
        if (!onDefaultGuidedAttackDamageDealDisabled)
            DealDamage(actors.receiver);
        if (onHitVfx is null || hitVfxThrottle >= hitVfxThrottleMax)
            return;
        ST.GameplayManager.ShowVfx(onHitVfx, hitPosition, owner.Transform.Rotation, HitVfxSeconds);
        hitVfxThrottle++;
        throttleReset.Cancel();
        throttleReset = Calls.After(this, hitVfxThrottleTimer, () => hitVfxThrottle = 0);
    }

    private void CreateHeldProjectile(SceneObject model)
    {
        var point = projectileInstantiatePoint;
        fakeProjectile = model.Instantiate(point.Position, point.Rotation, point);
        var place = fakeProjectile.Transform;
        place.LocalRotation = Quaternion.Identity;
        place.Position -= place.Forward * HeldOffset;
        place.LocalScale *= HeldScale;
        fakeProjectileScale = place.LocalScale;
        fakeProjectile.Active = false;
        fakeProjectile.GetInChildren<TrailRenderer>()?.Object.Destroy();
    }

    private void HideProjectile()
    {
        if (fakeProjectile is not { } projectile)
            return;
        Tweens.Stop(projectile.Transform);
        projectile.Active = false;
    }
}
