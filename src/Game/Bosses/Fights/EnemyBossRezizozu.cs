using System.Collections;
using System.Numerics;
using static Game.RectangularDangerZoneController;

namespace Game;

/// <summary>Stands and casts. Nothing harms her while one of her skeletons lives.</summary>
public partial class EnemyBossRezizozu : EnemyBoss, ISpawnMinion
{
    /// <summary>Seconds behind her shield between two further slither volleys.</summary>
    private const float triggerAttackTime = 5.0f;

    /// <summary>Seconds between the three waves of a slither volley.</summary>
    private const float BetweenWaves = 0.3f;

    private const int RingSize = 12;
    private const float BoltLength = 8;
    private const float ShuttersOpen = 0.06f;

    /// <summary>Height above the ground from which her shots fly.</summary>
    private static readonly Vector3 ShotHeight = new(0, 1.15f, 0);

    public SceneObject slitherProjectileVfx = null!;
    public SceneObject slitherProjectileHitVfx = null!;
    public SceneObject arcaneProjectileVfx = null!;
    public SceneObject arcaneProjectileHitVfx = null!;
    public SceneObject shadowProjectileVfx = null!;
    public SceneObject shadowProjectileHitVfx = null!;

    /// <summary>Where a bolt lands in her fury.</summary>
    public SceneObject shadowProjectileExplodeVfx = null!;

    public ParticleSystem? handVfxSlither, handVfxArcane, handVfxShadow;
    public ParticleSystem? bodyVfxSlither, bodyVfxArcane, bodyVfxShadow;
    public ParticleSystem? shieldVfx;

    /// <summary>Close before her flame while nothing harms her.</summary>
    public Transform? shutters;

    /// <summary>Lamps that stand around her as long as she fights: below "Lamps", each with a "Flame". One is out for each of her skeletons.</summary>
    public SceneObject? lampRing;

    [NotAuthored] public List<Enemy> summonedEnemies = [];
    [NotAuthored] public float timePassedWhileShielded;

    /// <summary>Who appears at each place of a wave.</summary>
    [NotAuthored]
    public List<EnemyType> enemyList =
        [EnemyType.Skeleton, EnemyType.Skeleton, EnemyType.SkeletonGiant, EnemyType.SkeletonGiant, EnemyType.SkeletonMage, EnemyType.SkeletonMage];

    /// <summary>Leads the wave of her fury.</summary>
    [NotAuthored] public EnemyType berserkEnemyType = EnemyType.SkeletonWizard;

    private SceneObject? lamps;
    private int lampsOut;

    public List<EnemyType> MinionType => [EnemyType.Skeleton, EnemyType.SkeletonGiant, EnemyType.SkeletonMage, EnemyType.SkeletonWizard];

    public override IEnumerator Start()
    {
        (resetDistance, staggerResistance, defaultAnim, staggerAnim) = (1100, 0.4f, "Idle", "Stun");
        return base.Start();
    }

    /// <summary>Her clips strike nobody.</summary>
    public override void OnAnimationEvent(string eventString) { }

    protected override void OnEngaged()
    {
        (canRotate, rotationSpeed, lampsOut) = (true, 4, 0);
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

    protected override void OnStaggered()
    {
        canRotate = false;
        RemoveEntities();
    }

    protected override void OnUpdate()
    {
        summonedEnemies.RemoveAll(minion => !minion.Alive());
        isImmune = summonedEnemies.Count > 0;
        ShowShield(isImmune);
        ShowLamps(summonedEnemies.Count);
        if (!isImmune)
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

    /// <summary>Goes on when the pause is over and no skeleton is left.</summary>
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

    /// <summary>Three waves come together from four sides where the hero stands.</summary>
    private void PerformSlitherProjectile()
    {
        if (!CanOperate || !IsTargetValid)
            return;
        BeginCast("Spell_Cast", 0.6f);
        canRotate = true;
        bool isFurious = isBerserk;
        // The first wave is there after so long, the last one twice a wave later.
        const float coming = 1.6f;
        float delay = isFurious ? 0.7f : 1.1f, seconds = isFurious ? delay * 3.5f : delay + coming + 2 * BetweenWaves + 0.1f;
        var mark = ShowDangerZoneCircle(activeTarget!.center.Position, seconds, 2.5f, 6, activeTarget.Transform, isFurious ? seconds : delay, new(0, 0.1f, 0));
        if (!isFurious)
            WarningMark.Tell(mark, delay + coming);
        DelayedAction(isFurious ? SendCreepingSlithers : SendSlithers, delay);
    }

    private void SendSlithers() => SendVolley(false, nameof(SendSlithers));

    /// <summary>Slow ones that follow him, and die half way.</summary>
    private void SendCreepingSlithers() => SendVolley(true, nameof(SendCreepingSlithers));

    private void SendVolley(bool isFurious, string blow)
    {
        EndCast(handVfxSlither, bodyVfxSlither);
        if (!activeTarget.Alive())
            return;
        var middle = activeTarget.center.Position;
        float distance = isFurious ? 12.5f : 10;
        bool hasStruck = false;
        foreach (var side in (ReadOnlySpan<Vector3>)[-Vector3.UnitX, Vector3.UnitX, Vector3.UnitZ, -Vector3.UnitZ])
        {
            var order = new ProjectileOrder(
                isFurious, slitherProjectileVfx, middle + side * distance, new(this, activeTarget), Land,
                isFurious ? 0.9f : 3, nonGuidedTargetPosition: middle, sineFrequency: isFurious ? 1 : 2, sineAmplitude: isFurious ? 0.35f : 0.5f,
                easing: isFurious ? ZavikEase.Linear : ZavikEase.InOutSine, easingMagnitude: isFurious ? 1 : 1.1f, projectileHitRadiusSqr: 1.25f,
                lifeTime: isFurious ? 2.75f : 0);
            ST.ProjectileManager.AddGuidedProjectile(order);
            DelayedAction(() => ST.ProjectileManager.AddGuidedProjectile(order), BetweenWaves);
            DelayedAction(() => ST.ProjectileManager.AddGuidedProjectile(order), 2 * BetweenWaves);
        }

        // Nobody steps aside between two waves: a volley strikes once.
        void Land(ProjectileActors actors, Vector3 place)
        {
            const float radius = 2;
            bool strikes = !hasStruck && actors.receiver.Alive() && Vector3.Distance(actors.receiver.Transform.Position, place) <= radius;
            TryProjectileHit(actors, place, strikes ? radius : 0, slitherProjectileHitVfx, null, "AlphaHoundSpit", blow);
            hasStruck |= strikes;
        }
    }

    /// <summary>A wide ring closes around her; in her fury another one leaves her.</summary>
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
            var way = Turned(Vector3.UnitZ, (i + 0.5f) * 360 / RingSize);
            Launch(middle + way * 5, middle + way * 25);
        }
        DelayedAction(() => EndCast(handVfxArcane, bodyVfxArcane), castTime);

        void Launch(Vector3 start, Vector3 end)
        {
            ShowDangerZoneCircle(start - ShotHeight, castTime, 1, 3);
            Shoot(
                new(false, arcaneProjectileVfx, start, new(this, activeTarget!),
                    (actors, place) => TryProjectileHit(actors, place, 2, arcaneProjectileHitVfx, null, "AlphaHoundSpit"),
                    speed, nonGuidedTargetPosition: end, easing: ZavikEase.InSine, easingMagnitude: 1.25f, projectileHitRadiusSqr: 2.5f),
                castTime);
        }
    }

    /// <summary>Bolts in a fan, where she looks now.</summary>
    private void PerformShadowProjectile()
    {
        if (!CanOperate || !IsTargetValid)
            return;
        BeginCast("Spell_Cast", 0.5f);
        canRotate = false;
        var (bolts, spread, delay, speed, radius) = isBerserk ? (5, 25f, 0.8f, 2f, 3.5f) : (3, 30f, 1.5f, 1.5f, 2f);
        for (int i = 0; i < bolts; i++)
        {
            var way = Turned(Transform.Forward, -spread + i * 2 * spread / (bolts - 1));
            var start = Transform.Position + way * 2 + ShotHeight;
            var end = start + way * BoltLength;
            if (isBerserk)
                ShowDangerZoneCircle(end - ShotHeight, delay, radius, radius * 2);
            ShowDangerZoneRect(start - ShotHeight, Rotations.Look(way), delay, BoltLength, 1.25f, 0.3f, true, animationType: DangerZoneAnimationType.FadeOut);
            Shoot(
                new(false, shadowProjectileVfx, start, new(this, activeTarget!),
                    (actors, place) => TryProjectileHit(
                        actors, place, radius, isBerserk ? shadowProjectileExplodeVfx : shadowProjectileHitVfx, null, "ShadowImpact"),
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
        var (middle, ahead, right) = (Transform.Position, Transform.Forward, Transform.Right);
        List<Vector3> places =
        [
            middle + ahead * 7 - right * 5.25f, middle + ahead * 7 + right * 5.25f, middle + ahead * 7 - right * 3.5f, middle + ahead * 7 + right * 3.5f,
            middle + right * 7, middle - right * 7,
        ];
        if (isBerserk)
            places.Add(middle + ahead * 10.5f);
        for (int i = 0; i < places.Count; i++)
        {
            var place = places[i];
            var minion = i < enemyList.Count ? enemyList[i] : berserkEnemyType;
            ST.ContentManager.InstantiatePrefabNonAsync("EnemyAppearVfx", place + new Vector3(0, 0.15f, 0))?.Destroy(2);
            DelayedAction(() => Summon(minion, place, minionLevel, summonedEnemies), 1);
        }
    }

    /// <summary>Her skeletons fall and her shots vanish.</summary>
    private void RemoveEntities()
    {
        Dismiss(summonedEnemies);
        ST.ProjectileManager.KillProjectilesCastFrom(this);
        isImmune = false;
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

    private void ShowLamps(int dark)
    {
        if (dark == lampsOut || lamps?.Find("Lamps") is not { } ring)
            return;
        lampsOut = dark;
        for (int i = 0; i < ring.Transform.ChildCount; i++)
            ring.Transform.Children[i].Object.Find("Flame")?.Active = i >= dark;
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

    private static Vector3 Turned(Vector3 way, float degrees) =>
        Vector3.Transform(way, Quaternion.CreateFromAxisAngle(Vector3.UnitY, float.DegreesToRadians(degrees)));
}
