using System.Numerics;

namespace Game;

/// <summary>A weapon that shoots. Between the start of the attack and the shot the projectile lies in the hand.</summary>
public partial class QVRangedWeapon : QVWeapon
{
    private const float UsualSpeed = 25;
    private const float HitVfxLife = 2;

    // The projectile in the hand.
    private const float ShownBehind = 0.5f;
    private const float ShownSize = 0.9f;
    private const float GrowthTime = 0.15f;

    /// <summary>Where projectiles start.</summary>
    public Transform projectileInstantiatePoint = null!;

    /// <summary>Also shown in the hand before the shot.</summary>
    public SceneObject? projectilePrefab;

    public ParticleSystem? onFireVfx;
    public SceneObject? onHitVfx;

    /// <summary>The weapon deals its damage another way.</summary>
    public bool onDefaultGuidedAttackDamageDealDisabled;

    // So many hit effects until none has come for some seconds.
    public int hitVfxThrottleMax = 10;
    public float hitVfxThrottleTimer = 0.5f;

    [NotAuthored] public int hitVfxThrottle;
    [NotAuthored] public SceneObject? fakeProjectile;
    [NotAuthored] public Vector3 fakeProjectileScale;

    /// <summary>The order of the last shot.</summary>
    [NotAuthored] public ProjectileOrder cachedProjectileOrder;

    private Action<ProjectileActors, Vector3>? hit;
    private Call throttleReset;

    protected override void Started()
    {
        base.Started();
        if (!dummyItem && projectilePrefab is { } model)
            PutInHand(model);
    }

    public override void PlayIdleAnimation()
    {
        base.PlayIdleAnimation();
        HideProjectile();
    }

    public override void OnAttackStart()
    {
        if (fakeProjectile is not { } shown)
            return;
        Tweens.Stop(shown.Transform);
        shown.Transform.TweenScale(fakeProjectileScale, GrowthTime).From(fakeProjectileScale * 0.1f).Ease(Ease.OutSine);
        shown.Active = true;
    }

    public override void OnHit(AnimationEvent? animationEvent)
    {
        base.OnHit(animationEvent);
        fakeProjectile?.Active = false;
        onFireVfx?.Play();
    }

    public override void OnAttackEnd() { }

    /// <param name="sideArcHeight">Out to the right, or with a negative height to the left.</param>
    /// <param name="sideArcSlytheryFreq">Wobbles a second.</param>
    /// <param name="updateCacheOrder">Talents copy the flight of this shot.</param>
    public void AddGuidedProjectile(
        QVActor target, float travelSpeed = UsualSpeed, float arcHeight = 0, float sideArcHeight = 0, bool isGuided = true, float sideArcSlytheryFreq = 0,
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

    /// <summary>One plain projectile at every target.</summary>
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
        ST.GameplayManager.ShowVfx(onHitVfx, hitPosition, owner.Transform.Rotation, HitVfxLife);
        hitVfxThrottle++;
        throttleReset.Cancel();
        throttleReset = Calls.After(this, hitVfxThrottleTimer, () => hitVfxThrottle = 0);
    }

    private void PutInHand(SceneObject model)
    {
        var point = projectileInstantiatePoint;
        fakeProjectile = model.Instantiate(point.Position, point.Rotation, point);
        var place = fakeProjectile.Transform;
        place.LocalRotation = Quaternion.Identity;
        place.Position -= place.Forward * ShownBehind;
        place.LocalScale *= ShownSize;
        fakeProjectileScale = place.LocalScale;
        fakeProjectile.Active = false;
        fakeProjectile.GetInChildren<TrailRenderer>()?.Object.Destroy();
    }

    private void HideProjectile()
    {
        if (fakeProjectile is not { } shown)
            return;
        Tweens.Stop(shown.Transform);
        shown.Active = false;
    }
}
