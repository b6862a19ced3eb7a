using System.Numerics;

namespace Game;

/// <summary>Something built to hurt the hero. A <see cref="TrapController"/> fires it.</summary>
public abstract partial class WorldTrap : Component
{
    private const float HitRadiusSquared = 2;
    private const float HitLife = 2;

    /// <summary>Of his full health; 0 kills.</summary>
    public float damagePercent;

    protected static PlayerController? Hero => ST.Hero;

    /// <summary>Fires once.</summary>
    public abstract void Executed();

    /// <summary>For content: fires once.</summary>
    public void Execute() => Executed();

    protected void Hurt(PlayerController hero)
    {
        if (damagePercent > 0)
            hero.TakeDamage(damagePercent / 100 * hero.stats.GetActualStatCapped(Stat.MaxHp), ignoreArmor: true);
        else
            hero.EnvironmentalDeath("Trap");
    }

    /// <summary>Where a shot of the trap ends.</summary>
    public void TrapOnHit(ProjectileActors projectileActors, Vector3 vector3, SceneObject? hitPrefab)
    {
        if (!ST.GameplayManager.IsInGame())
            return;
        if (projectileActors.receiver is PlayerController { isDead: false } hero && Vector3.DistanceSquared(hero.center.Position, vector3) < HitRadiusSquared)
            Hurt(hero);
        ShowHit(hitPrefab, vector3);
    }

    protected static void ShowHit(SceneObject? hit, Vector3 place)
    {
        if (hit.Alive())
            ST.GameplayManager.ShowVfx(hit, place, Quaternion.Identity, HitLife);
    }
}

/// <summary>Spikes that wobble as a warning and then shoot up.</summary>
public partial class SpikeTrap : WorldTrap
{
    private const float Peek = 0.2f;
    private const float Up = 1;
    private const float Down = -0.2f;
    private const int Wobbles = 6;
    public SceneObject? spikeHitPrefab;
    public Transform spikesTransform = null!;

    /// <summary>How far they reach, squared.</summary>
    public float radiusSqr = 6.25f;

    /// <summary>The spikes are up.</summary>
    [NotAuthored] public bool activated;

    /// <summary>Each thrust hurts once.</summary>
    [NotAuthored] public bool hitOnce;

    public override void Executed()
    {
        activated = false;
        Tweens.Stop(spikesTransform);
        spikesTransform.TweenLocalY(Peek, 0.175).Loops(Wobbles, LoopMode.BackAndForth).OnEnd(Thrust);
    }

    private void Thrust()
    {
        activated = true;
        ST.AudioManager.PlaySoundFrom("SpikeTrap", Transform.Position);
        spikesTransform.TweenLocalY(Up, 0.125)
            .Ease(Ease.OutBack)
            .OnEnd(() => spikesTransform.TweenLocalY(Down, 0.1).Delay(0.4).OnEnd(() => activated = hitOnce = false));
    }

    protected override void Frame()
    {
        if (!activated || hitOnce || Hero is not { isDead: false } hero || Vector3.DistanceSquared(hero.Transform.Position, Transform.Position) >= radiusSqr)
            return;
        hitOnce = true;
        Hurt(hero);
        ShowHit(spikeHitPrefab, hero.center.Position);
    }
}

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
