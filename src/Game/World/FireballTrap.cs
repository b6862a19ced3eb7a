namespace Game;

/// <summary>A barrel that shoots straight ahead.</summary>
public partial class FireballTrap : WorldTrap
{
    private const float Recoil = -0.3f;
    private const float Rest = 0.22f;
    public SceneObject fireballPrefab = null!;
    public SceneObject? fireballHitPrefab;

    /// <summary>Recoils.</summary>
    public Transform cannonTransform = null!;
    public Transform muzzleTransform = null!;
    public ParticleSystem? muzzleVfx;
    public float speed = 6;

    /// <summary>How far it shoots.</summary>
    public float distance = 15;

    [NotAuthored] public ProjectileOrder cachedProjectileOrder;

    protected override void Started() => cachedProjectileOrder = new(
        false, fireballPrefab, default, default, (actors, hit) => TrapOnHit(actors, hit, fireballHitPrefab), speed, easing: ZavikEase.OutSine);

    public override void Executed()
    {
        if (Hero is not { } hero)
            return;
        // A gate that turns takes its traps along.
        var order = cachedProjectileOrder;
        (order.actors, order.projectileSpawnPosition) = (new(hero, hero), muzzleTransform.Position);
        order.nonGuidedTargetPosition = muzzleTransform.Position + Transform.Forward * distance;
        muzzleVfx.OrNull()?.Play();
        ST.AudioManager.PlaySoundFrom("FireballTrap", Transform.Position);
        Tweens.Stop(cannonTransform);
        cannonTransform.TweenLocalZ(Rest, 0.5).From(Recoil).Ease(Ease.OutBounce);
        ST.ProjectileManager.AddGuidedProjectile(order);
    }
}
