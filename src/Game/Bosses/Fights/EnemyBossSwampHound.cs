using System.Collections;
using System.Numerics;
using System.Runtime.CompilerServices;
using static Game.RectangularDangerZoneController;

namespace Game;

/// <summary>Runs after the hero, smashes the ground where he stands, and spits at where he is heading.</summary>
public class EnemyBossSwampHound : EnemyBoss
{
    /// <summary>How long the hound chases the hero before it spits, in seconds.</summary>
    private const float timeThresholdBeforeProjectileAttack = 5.0f;

    private const float SpitPause = 5;
    private const float CrushRadius = 4;
    private const float SmashRadius = 10;
    private const float SpitRadius = 3;

    /// <summary>Distance at which a projectile hits the hero before it reaches its destination.</summary>
    private const float SpitTouch = 1.5f;

    /// <summary>Scale of the dust that a step raises.</summary>
    private const float StepSize = 0.4f;

    /// <summary>Used as a pause: the next attack waits until the hound has reached the hero.</summary>
    private const float UntilReady = -1;

    public SceneObject projectilePrefab = null!;
    public SceneObject projectileHitVfx = null!;

    /// <summary>Turns the head toward the hero.</summary>
    public HeadLook? lookAnimator;

    public SceneObject smashVfx = null!;

    /// <summary>Small projectiles into which the hound's projectiles burst while it is berserk.</summary>
    public SceneObject scatterProjectileVfx = null!;

    public List<ParticleSystem> handVfx = [];
    public ParticleSystem? muzzleVfx;

    /// <summary>The hound's fur in each environment of the rift.</summary>
    public OrderedDictionary<EternalRiftLevelEnvironment, Material> EnvironmentMaterials = [];

    [NotAuthored] public bool wasMovingWhenPlayerDied;
    [NotAuthored] public float timePassedBeforeReach;
    [NotAuthored] public bool timePassCheckCooldown;

    private Call cast;

    public bool isCasting => cast.IsWaiting;

    private float projectileCastTime => isBerserk ? 2 : 2.5f;

    private float bigSmashCastTime => isBerserk ? 1.5f : 2;

    private float crushCastTime => isBerserk ? 0.75f : 1.25f;

    private bool IsReady => HasArrived && !isCasting;

    public override IEnumerator Start()
    {
        staggerResistance = 0.5f;
        playIdleAfterStagger = false;
        return base.Start();
    }

    /// <summary>Applies the fur for an environment of the rift, if there is one.</summary>
    public void SetMaterial(EternalRiftLevelEnvironment environment)
    {
        if (EnvironmentMaterials.TryGetValue(environment, out var fur))
            skin.OrNull()?.Wear(fur);
    }

    protected override void OnEngaged()
    {
        MayWalk(true);
        rotationSpeed = 0.5f;
        SetWalk(speed: 10, turning: 25, stopDistance: 6.5f);
        ChangeHero(
            hero =>
            {
                hero.OnDeath += OnPlayerDeath;
                hero.OnRevive += OnPlayerRevive;
            },
            hero =>
            {
                hero.OnDeath -= OnPlayerDeath;
                hero.OnRevive -= OnPlayerRevive;
            });
    }

    protected override void OnUpdate()
    {
        if (!activeTarget.Alive() || IsTargetFallen)
            return;
        if (lookAnimator.Alive() && !lookAnimator.Target.Alive())
        {
            lookAnimator.Target = activeTarget.head;
            lookAnimator.Strength = 100;
        }
        FollowTarget("Idle", isBerserk ? "Sprint" : "Run");
        if (pathfinder is not { CanMove: true, Arrived: false } || timePassCheckCooldown)
            return;
        timePassedBeforeReach += Time.Step;
        if (timePassedBeforeReach <= timeThresholdBeforeProjectileAttack)
            return;
        timePassCheckCooldown = true;
        this.CallAfter(() => timePassCheckCooldown = false, SpitPause);
        PerformProjectileAttack();
        timePassedBeforeReach = 0;
    }

    protected override IEnumerator EngagedNormal() => Hunt(
        (PerformCrush, 1.5f), (PerformProjectileAttack, UntilReady), (BigSmash, 2.5f), (PerformProjectileAttack, UntilReady), (PerformCrush, 3));

    protected override IEnumerator EngagedBerserk() => Hunt(
        (PerformCrush, UntilReady), (PerformCrush, UntilReady), (PerformCrush, 1), (PerformProjectileAttack, UntilReady), (BigSmash, 2),
        (PerformProjectileAttack, UntilReady), (PerformCrush, 3));

    private IEnumerator Hunt(params (Action Attack, float Pause)[] steps)
    {
        yield return WaitIfTargetValid(0, () => IsReady);
        foreach (var (attack, pause) in steps)
        {
            attack();
            yield return pause == UntilReady ? WaitIfTargetValid(0, () => IsReady) : WaitIfTargetValid(pause, condition: null);
        }
        StartEngageRoutine();
    }

    /// <summary>Waits until the boss has a living target and the condition is met, then for a number of seconds. Ends early if the target dies.</summary>
    private IEnumerator WaitIfTargetValid(float seconds, Func<bool>? condition)
    {
        while (!IsTargetValid || condition?.Invoke() == false)
            yield return null;
        for (float passedSeconds = 0; passedSeconds < seconds && IsTargetValid; passedSeconds += Time.Step)
            yield return null;
    }

    /// <summary>Smashes the ground where the hero is now.</summary>
    public void PerformCrush()
    {
        if (!HasArrived || !CanOperate)
            return;
        Stand("Attack1", 0.5f, 0.1f);
        var position = activeTarget!.Transform.Position + new Vector3(0, 0.05f, 0);
        DelayedAction(() => SetPace(1), crushCastTime * 0.75f);
        ShowDangerZoneCircle(position, crushCastTime, initialVal: CrushRadius, finalVal: CrushRadius * 2);
        DelayedAction(() => Smash(position, CrushRadius, 1), crushCastTime);
        DelayedAction(GoOn, crushCastTime + 0.1f);
        PlayHandVfx();
    }

    /// <summary>Smashes the ground around itself.</summary>
    public void BigSmash()
    {
        if (!HasArrived || !CanOperate)
            return;
        // The paws land half a second into the clip.
        Stand("Spawn", 0.1f, 0.5f / bigSmashCastTime);
        ShowDangerZoneCircle(Transform.Position, bigSmashCastTime, initialVal: SmashRadius, finalVal: SmashRadius * 2);
        DelayedAction(() =>
        {
            SetPace(1);
            Smash(Transform.Position, SmashRadius, 3);
        }, bigSmashCastTime);
        DelayedAction(GoOn, bigSmashCastTime + 0.2f);
        PlayHandVfx();
    }

    /// <summary>Spits several times, each time to where the hero is heading.</summary>
    public void PerformProjectileAttack()
    {
        if (isCasting || !CanOperate)
            return;
        Stand("PoisonSpit", 2, 0.5f);
        skin.OrNull()?.Kindle(projectileCastTime * 0.5f);
        int count = isBerserk ? 6 : 4;
        float interval = projectileCastTime / count;
        for (int k = 0; k < count; k++)
            DelayedAction(() => PrepareSpit(interval), k * interval);
        cast = DelayedAction(() =>
        {
            GoOn();
            muzzleVfx.OrNull()?.StopEmitting();
            SetPace(1);
        }, projectileCastTime + 0.1f);
        StopHandVfx();
    }

    private void PrepareSpit(float delay)
    {
        float flight = isBerserk ? 1.5f : 1.75f;
        var hero = activeTarget!;
        var start = Transform.Position + Transform.Forward * 2 + Vector3.UnitY * 1.5f;
        float speed = Vector3.Distance(start, hero.Transform.Position) / flight;
        var end = ST.PredictPosition(hero.rb!, flight, 0.4f).WithY(Transform.Position.Y + 0.1f);
        // The danger zone remains until the projectile has landed, and is full when the projectile reaches a hero who stands there.
        var mark = ShowDangerZoneCircle(end, delay + ProjectileManager.SecondsOfFlight(start, end, speed) + 0.1f, initialVal: 0.2f, finalVal: SpitRadius * 2);
        WarningMark.SetSeconds(mark, delay + ProjectileManager.SecondsOfFlight(start, end, speed, SpitTouch));
        ShowDangerZoneRect(
            Transform.Position, Rotations.Look((end - Transform.Position).Flat()), 0.7f * flight, Vector3.Distance(Transform.Position, end), width: 1.5f,
            alpha: 0.3f, animatedSize: true, animationType: DangerZoneAnimationType.FadeOut);
        DelayedAction(() =>
        {
            muzzleVfx.OrNull()?.Play();
            ST.AudioManager.PlaySound("AlphaHoundSpitCast");
            var order = new ProjectileOrder(
                isGuided: false, projectilePrefab, start, new(this, hero),
                (actors, hit) => TryProjectileHit(actors, hit, SpitRadius, projectileHitVfx, mark, "AlphaHoundSpit"),
                speed, nonGuidedTargetPosition: end, projectileHitRadiusSqr: SpitTouch * SpitTouch);
            if (isBerserk)
            {
                order.scatterCount = 1;
                order.scatterProjectileCount = 2;
                order.scatterStartRadius = 0.25f;
                order.scatterProjectileDistance = 10;
                order.scatterPrefab = scatterProjectileVfx;
                order.scatterSpeed = 1.5f;
            }
            ST.ProjectileManager.AddGuidedProjectile(order);
        }, delay);
    }

    /// <summary>Stops walking and plays a clip, but keeps turning toward the hero.</summary>
    private void Stand(string clip, float turning, float pace)
    {
        rotationSpeed = turning;
        SetPace(pace);
        animator.PlayAnim(clip, isUnInterruptable: true, isForced: true, isCrossFade: true);
        canRotate = true;
        MayWalk(false);
    }

    private void GoOn()
    {
        animator.Flush();
        MayWalk(true);
        // If the hero has died during the attack, stop again.
        if (IsTargetFallen)
            OnPlayerDeath();
    }

    private void Smash(Vector3 position, float radius, float size, [CallerMemberName] string attackName = "")
    {
        ST.GameplayManager.ShowVfx(smashVfx, position, Quaternion.Identity, 3, size);
        ST.AudioManager.PlaySound("StompFootStep");
        if (activeTarget.Alive() && Vector3.Distance(activeTarget.Transform.Position, position) < radius)
            DealDamage(activeTarget, attackName: attackName);
    }

    public void PlayHandVfx() => ToggleHandVfx(true);

    public void StopHandVfx() => ToggleHandVfx(false);

    public void ToggleHandVfx(bool play)
    {
        foreach (var glow in handVfx)
            if (play)
                glow.Play();
            else
                glow.StopEmitting();
    }

    public override void OnAnimationEvent(string eventString)
    {
        base.OnAnimationEvent(eventString);
        if (eventString == "Run" && engaged)
            ShowHeavyStep(smashVfx, Transform.Position + Transform.Forward, StepSize);
    }

    public void OnPlayerDeath()
    {
        if (pathfinder is { CanMove: true })
        {
            wasMovingWhenPlayerDied = true;
            MayWalk(false);
            animator.PlayAnim("Idle", isCrossFade: true);
        }
        ST.ProjectileManager.KillProjectilesCastFrom(this);
    }

    public void OnPlayerRevive()
    {
        if (wasMovingWhenPlayerDied)
            MayWalk(true);
        wasMovingWhenPlayerDied = false;
    }

    protected override void OnBerserk()
    {
        muzzleVfx.OrNull()?.Play();
        SetWalk(speed: 16, turning: 50, stopDistance: 8);
        skin.OrNull()?.ShowGloss(true);
        if (Fur is not { } fur)
            return;
        Tweens.To(fur, () => fur.GetFloat(Material.SpecularSizeId), size => fur.SetFloat(Material.SpecularSizeId, size), 0.85f, 1.5).From(0.5f)
            .Loops(-1, LoopMode.BackAndForth).Link(this);
    }

    private Material? Fur => skin.OrNull()?.Get<Renderer>()?.OwnMaterial(1);

    protected override void OnStaggered()
    {
        StopHandVfx();
        muzzleVfx.OrNull()?.StopEmitting();
    }

    protected override void OnStaggerFinished() => GoOn();

    protected override void OnBossReset()
    {
        if (lookAnimator.Alive())
        {
            lookAnimator.Target = null;
            lookAnimator.Strength = 0;
        }
        skin.OrNull()?.ShowGloss(false);
        SetPace(1);
        muzzleVfx.OrNull()?.StopEmitting();
        StopHandVfx();
        wasMovingWhenPlayerDied = false;
        timePassedBeforeReach = 0;
    }
}
