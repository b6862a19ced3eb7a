namespace Game;

/// <summary>A cannon that shoots fireballs straight ahead.</summary>
public class FireballTrap : WorldTrap
{
    private const float RecoilZ = -0.3f;
    private const float RestZ = 0.22f;
    public SceneObject fireballPrefab = null!;
    public SceneObject? fireballHitPrefab;

    /// <summary>The part that recoils.</summary>
    public Transform cannonTransform = null!;
    public Transform muzzleTransform = null!;
    public ParticleSystem? muzzleVfx;
    public float speed = 6;

    /// <summary>Range of the fireballs.</summary>
    public float distance = 15;

    [NotAuthored] public ProjectileOrder cachedProjectileOrder;

    protected override void FirstFrame() => cachedProjectileOrder = new(
        isGuided: false, fireballPrefab, default, default, (actors, hit) => TrapOnHit(actors, hit, fireballHitPrefab), speed, easing: ZavikEase.OutSine);

    public override void Executed()
    {
        if (Hero is not { } hero)
            return;
        // Set the position for each shot, because the trap can be part of a rotating gate.
        var order = cachedProjectileOrder;
        (order.actors, order.projectileSpawnPosition) = (new(hero, hero), muzzleTransform.Position);
        order.nonGuidedTargetPosition = muzzleTransform.Position + Transform.Forward * distance;
        muzzleVfx.OrNull()?.Play();
        ST.AudioManager.PlaySoundFrom("FireballTrap", Transform.Position);
        Tweens.Stop(cannonTransform);
        cannonTransform.TweenLocalZ(RestZ, 0.5).From(RecoilZ).Ease(Ease.OutBounce);
        ST.ProjectileManager.AddGuidedProjectile(order);
    }
}
