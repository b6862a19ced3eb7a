using System.Collections;
using System.Numerics;
using static Game.RectangularDangerZoneController;

namespace Game;

/// <summary>This boss casts spells without moving. She can't be hurt while any of her skeletons is alive.</summary>
public class EnemyBossRezizozu : EnemyBoss, ISpawnMinion
{
    /// <summary>Seconds between slither volleys while the boss's shield is up.</summary>
    private const float triggerAttackTime = 5.0f;

    /// <summary>Seconds between the three waves of a slither volley.</summary>
    private const float BetweenWaves = 0.3f;

    private const int RingSize = 12;
    private const float BoltLength = 8;
    private const float ShuttersOpen = 0.06f;

    /// <summary>Height above the ground at which the boss's projectiles fly.</summary>
    private static readonly Vector3 ShotHeight = new(0, 1.15f, 0);

    public SceneObject slitherProjectileVfx = null!;
    public SceneObject slitherProjectileHitVfx = null!;
    public SceneObject arcaneProjectileVfx = null!;
    public SceneObject arcaneProjectileHitVfx = null!;
    public SceneObject shadowProjectileVfx = null!;
    public SceneObject shadowProjectileHitVfx = null!;

    /// <summary>Shown where a bolt lands while the boss is berserk.</summary>
    public SceneObject shadowProjectileExplodeVfx = null!;

    public ParticleSystem? handVfxSlither, handVfxArcane, handVfxShadow;
    public ParticleSystem? bodyVfxSlither, bodyVfxArcane, bodyVfxShadow;
    public ParticleSystem? shieldVfx;

    /// <summary>Closed in front of the boss's flame while she can't be hurt.</summary>
    public Transform? shutters;

    /// <summary>
    /// Lamps that surround the boss during the fight. One of them goes out for each living skeleton. Must contain an object "Lamps" whose children each have a
    /// "Flame".
    /// </summary>
    public SceneObject? lampRing;

    [NotAuthored] public List<Enemy> summonedEnemies = [];
    [NotAuthored] public float timePassedWhileShielded;

    /// <summary>Type of the enemy at each position of a wave.</summary>
    [NotAuthored]
    public List<EnemyType> enemyList =
        [EnemyType.Skeleton, EnemyType.Skeleton, EnemyType.SkeletonGiant, EnemyType.SkeletonGiant, EnemyType.SkeletonMage, EnemyType.SkeletonMage];

    /// <summary>Additional enemy in each wave while she is berserk.</summary>
    [NotAuthored] public EnemyType berserkEnemyType = EnemyType.SkeletonWizard;

    private SceneObject? lamps;
    private int lampsOut;

    public List<EnemyType> MinionType => [EnemyType.Skeleton, EnemyType.SkeletonGiant, EnemyType.SkeletonMage, EnemyType.SkeletonWizard];

    public override IEnumerator Start()
    {
        resetDistance = 1100;
        staggerResistance = 0.4f;
        return base.Start();
    }

    /// <summary>Ignores animation events, because the boss's clips don't control her attacks.</summary>
    public override void OnAnimationEvent(string eventString) { }

    protected override void OnEngaged()
    {
        canRotate = true;
        rotationSpeed = 4;
        lampsOut = 0;
        lamps = lampRing?.Instantiate(birthPosition, Quaternion.Identity);
    }

    protected override void OnStaggerFinished() => canRotate = true;

    protected override void OnBossReset()
    {
        RemoveEntities();
        RemoveLamps();
    }

    protected override void Destroyed()
    {
        base.Destroyed();
        RemoveLamps();
    }

    protected override void OnStaggered() => RemoveEntities();

    protected override void OnUpdate()
    {
        summonedEnemies.RemoveAll(minion => !minion.Alive());
        bool isShielded = summonedEnemies.Count > 0;
        immunity.Set(this, isShielded);
        ShowShield(isShielded);
        ShowLamps(summonedEnemies.Count);
        if (!isShielded)
            return;
        timePassedWhileShielded += Time.Step;
        if (timePassedWhileShielded < triggerAttackTime)
            return;
        timePassedWhileShielded = 0;
        PerformSlitherProjectile();
    }

    protected override IEnumerator EngagedNormal() => Cast(
        (PerformSlitherProjectile, 2.5f), (PerformSlitherProjectile, 2.5f), (PerformSlitherProjectile, 2.75f), (PerformArcaneProjectile, 2.75f),
        (PerformShadowProjectile, 3.75f), (SummonEnemyWave, 3.25f));

    protected override IEnumerator EngagedBerserk() => Cast(
        (PerformSlitherProjectile, 2.75f), (PerformArcaneProjectile, 3.25f), (PerformShadowProjectile, 3.25f), (PerformShadowProjectile, 3.25f),
        (SummonEnemyWave, 3.25f));

    /// <summary>Casts spells one after another. The next spell has to wait until all of the boss's skeletons are dead.</summary>
    private IEnumerator Cast(params (Action Spell, float Pause)[] steps)
    {
        yield return Pause(2.5f);
        foreach (var (spell, pause) in steps)
        {
            spell();
            yield return Pause(pause);
        }
        StartEngageRoutine();

        IEnumerator Pause(float seconds) => ST.WaitForSecondsUntilCondition(seconds, () => isImmune || !IsTargetValid);
    }

    /// <summary>Sends three waves of projectiles from four sides to the hero's position.</summary>
    private void PerformSlitherProjectile()
    {
        if (!CanOperate || !IsTargetValid)
            return;
        BeginCast("Spell_Cast", 0.6f);
        canRotate = true;
        bool isCreeping = isBerserk;
        // Seconds until the first wave arrives. The last one arrives two intervals later.
        const float flightSeconds = 1.6f;
        float delay = isCreeping ? 0.7f : 1.1f, seconds = isCreeping ? delay * 3.5f : delay + flightSeconds + 2 * BetweenWaves + 0.1f;
        var mark = ShowDangerZoneCircle(
            activeTarget!.center.Position, seconds, initialVal: 2.5f, finalVal: 6, activeTarget.Transform, isCreeping ? seconds : delay, new(0, 0.1f, 0));
        if (!isCreeping)
            WarningMark.SetSeconds(mark, delay + flightSeconds);
        DelayedAction(isCreeping ? SendCreepingSlithers : SendSlithers, delay);
    }

    private void SendSlithers() => SendVolley(isCreeping: false, nameof(SendSlithers));

    /// <summary>Sends slow projectiles that follow the hero, but disappear halfway.</summary>
    private void SendCreepingSlithers() => SendVolley(isCreeping: true, nameof(SendCreepingSlithers));

    private void SendVolley(bool isCreeping, string attackName)
    {
        EndCast(handVfxSlither, bodyVfxSlither);
        if (!activeTarget.Alive())
            return;
        var middle = activeTarget.center.Position;
        float distance = isCreeping ? 12.5f : 10;
        bool hasHit = false;
        foreach (var side in (ReadOnlySpan<Vector3>)[-Vector3.UnitX, Vector3.UnitX, Vector3.UnitZ, -Vector3.UnitZ])
        {
            var order = new ProjectileOrder(
                isCreeping, slitherProjectileVfx, middle + side * distance, new(this, activeTarget), Land,
                isCreeping ? 0.9f : 3, nonGuidedTargetPosition: middle, sineFrequency: isCreeping ? 1 : 2, sineAmplitude: isCreeping ? 0.35f : 0.5f,
                easing: isCreeping ? ZavikEase.Linear : ZavikEase.InOutSine, easingMagnitude: isCreeping ? 1 : 1.1f, projectileHitRadiusSqr: 1.25f,
                lifeTime: isCreeping ? 2.75f : 0);
            ST.ProjectileManager.AddGuidedProjectile(order);
            DelayedAction(() => ST.ProjectileManager.AddGuidedProjectile(order), BetweenWaves);
            DelayedAction(() => ST.ProjectileManager.AddGuidedProjectile(order), 2 * BetweenWaves);
        }

        // Each volley hits only once, because nobody could dodge between its waves.
        void Land(ProjectileActors actors, Vector3 position)
        {
            const float radius = 2;
            bool isHit = !hasHit && actors.receiver.Alive() && Vector3.Distance(actors.receiver.Transform.Position, position) <= radius;
            TryProjectileHit(actors, position, isHit ? radius : 0, slitherProjectileHitVfx, dangerZone: null, "AlphaHoundSpit", attackName);
            hasHit |= isHit;
        }
    }

    /// <summary>Sends a ring of orbs toward the boss herself. When she is berserk, a second ring flies outward.</summary>
    private void PerformArcaneProjectile()
    {
        if (!CanOperate || !IsTargetValid)
            return;
        BeginCast("Spell_Cast", 0.4f);
        canRotate = true;
        float castTime = isBerserk ? 1.2f : 1.7f, speed = isBerserk ? 2.25f : 1.75f;
        var middle = Transform.Position + ShotHeight;
        for (int i = 0; i < RingSize; i++)
        {
            Launch(middle + Turned(Vector3.UnitZ, i * 360f / RingSize) * 20, middle);
            if (!isBerserk)
                continue;
            var direction = Turned(Vector3.UnitZ, (i + 0.5f) * 360 / RingSize);
            Launch(middle + direction * 5, middle + direction * 25);
        }
        DelayedAction(() => EndCast(handVfxArcane, bodyVfxArcane), castTime);

        void Launch(Vector3 start, Vector3 end)
        {
            ShowDangerZoneCircle(start - ShotHeight, castTime, initialVal: 1, finalVal: 3);
            Shoot(
                new(isGuided: false, arcaneProjectileVfx, start, new(this, activeTarget!),
                    (actors, position) => TryProjectileHit(actors, position, 2, arcaneProjectileHitVfx, dangerZone: null, "AlphaHoundSpit"),
                    speed, nonGuidedTargetPosition: end, easing: ZavikEase.InSine, easingMagnitude: 1.25f, projectileHitRadiusSqr: 2.5f),
                castTime);
        }
    }

    /// <summary>Fires a fan of bolts in the direction the boss is facing.</summary>
    private void PerformShadowProjectile()
    {
        if (!CanOperate || !IsTargetValid)
            return;
        BeginCast("Spell_Cast", 0.5f);
        canRotate = false;
        var (bolts, spread, delay, speed, radius) = isBerserk ? (5, 25f, 0.8f, 2f, 3.5f) : (3, 30f, 1.5f, 1.5f, 2f);
        for (int i = 0; i < bolts; i++)
        {
            var direction = Turned(Transform.Forward, -spread + i * 2 * spread / (bolts - 1));
            var start = Transform.Position + direction * 2 + ShotHeight;
            var end = start + direction * BoltLength;
            if (isBerserk)
                ShowDangerZoneCircle(end - ShotHeight, delay, initialVal: radius, finalVal: radius * 2);
            ShowDangerZoneRect(
                start - ShotHeight, Rotations.Look(direction), delay, BoltLength, width: 1.25f, alpha: 0.3f, animatedSize: true,
                animationType: DangerZoneAnimationType.FadeOut);
            Shoot(
                new(isGuided: false, shadowProjectileVfx, start, new(this, activeTarget!),
                    (actors, position) => TryProjectileHit(
                        actors, position, radius, isBerserk ? shadowProjectileExplodeVfx : shadowProjectileHitVfx, dangerZone: null, "ShadowImpact"),
                    speed, nonGuidedTargetPosition: end, easing: ZavikEase.OutSine, easingMagnitude: 1.5f, projectileHitRadiusSqr: 2),
                delay);
        }
        DelayedAction(
            () =>
            {
                canRotate = true;
                EndCast(handVfxShadow, bodyVfxShadow);
            },
            delay);
    }

    private void SummonEnemyWave()
    {
        if (!CanOperate || !IsTargetValid)
            return;
        BeginCast("Attack01", 1);
        float minionLevel = level * (isBerserk ? 1 : 0.9f);
        var (middle, forward, right) = (Transform.Position, Transform.Forward, Transform.Right);
        List<Vector3> positions =
        [
            middle + forward * 7 - right * 5.25f, middle + forward * 7 + right * 5.25f,
            middle + forward * 7 - right * 3.5f, middle + forward * 7 + right * 3.5f,
            middle + right * 7, middle - right * 7,
        ];
        if (isBerserk)
            positions.Add(middle + forward * 10.5f);
        for (int i = 0; i < positions.Count; i++)
        {
            var position = positions[i];
            var minion = i < enemyList.Count ? enemyList[i] : berserkEnemyType;
            ST.ContentManager.InstantiatePrefabNonAsync("EnemyAppearVfx", position + new Vector3(0, 0.15f, 0))?.Destroy(2);
            DelayedAction(() => Summon(minion, position, minionLevel, summonedEnemies), 1);
        }
    }

    /// <summary>Kills the boss's skeletons and ends her immunity.</summary>
    private void RemoveEntities()
    {
        KillAll(summonedEnemies);
        immunity.Set(this, false);
        timePassedWhileShielded = 0;
        ShowShield(false);
    }

    private void ShowShield(bool show)
    {
        if (!shieldVfx.Alive() || shieldVfx.IsPlaying == show)
            return;
        if (show)
            shieldVfx.Play();
        else
            shieldVfx.StopEmitting();
        shutters.OrNull()?.TweenScaleY(show ? 1 : ShuttersOpen, 0.25);
    }

    private void ShowLamps(int unlitCount)
    {
        if (unlitCount == lampsOut || lamps?.Find("Lamps") is not { } ring)
            return;
        lampsOut = unlitCount;
        for (int i = 0; i < ring.Transform.ChildCount; i++)
            ring.Transform.Children[i].Object.Find("Flame")?.Active = i >= unlitCount;
    }

    private void RemoveLamps()
    {
        if (lamps.Alive())
            lamps.Destroy();
        lamps = null;
    }

    private void BeginCast(string clip, float pace)
    {
        SetPace(pace);
        animator.PlayAnim(clip, isSpammable: true, isForced: true, isCrossFade: true);
    }

    private void EndCast(ParticleSystem? hands, ParticleSystem? body)
    {
        animator.Flush();
        animator.PlayAnim("Idle", isCrossFade: true);
        SetPace(1);
        hands.OrNull()?.Play();
        body.OrNull()?.Play();
    }

    private void Shoot(ProjectileOrder order, float delay) => DelayedAction(() => ST.ProjectileManager.AddGuidedProjectile(order), delay);

    private static Vector3 Turned(Vector3 direction, float degrees) =>
        Vector3.Transform(direction, Quaternion.CreateFromAxisAngle(Vector3.UnitY, float.DegreesToRadians(degrees)));
}
