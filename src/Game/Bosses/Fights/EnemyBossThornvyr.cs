using System.Collections;
using System.Numerics;
using System.Runtime.CompilerServices;
using static Game.RectangularDangerZoneController;

namespace Game;

/// <summary>
/// A flower bud that follows the hero on its roots. The boss attacks with logs, seeds, pollen, ivy and trees. Twice, he raises a shield that the hero can only
/// break by solving a riddle.
/// </summary>
public partial class EnemyBossThornvyr : EnemyBoss, ISpawnMinion
{
    /// <summary>Number of living minions at which the boss stops summoning more.</summary>
    private const int maxEnemyToSummon = 7;

    private const float Pause = 3;
    private const float LogCastTime = 1, LogSeconds = 8, LogDistance = 18;
    private const float BlastRadius = 3;
    private const float SeedSeconds = 5;
    private const float CloudSeconds = 10, CloudApart = 5;
    private const int MaxDraws = 30;
    private const float IvyCastTime = 2, IvySeconds = 6;

    /// <summary>Factor for the damage of ivy and pollen.</summary>
    private const float WeakHitFactor = 0.5f;

    /// <summary>Height above the ground at which the objects of the boss's attacks appear.</summary>
    private const float Lift = 0.1f;

    public SceneObject smashVfx = null!;

    /// <summary>Shown at the boss's hands when he throws something.</summary>
    public List<ParticleSystem> handMuzzleVfx = [];

    public ParticleSystem? poisonIvySpawner, groundCastVfx;

    /// <summary>A seed that has taken root. It grows and glows more and more until it bursts.</summary>
    public SceneObject seedPrefab = null!;

    /// <summary>A seed in flight.</summary>
    public SceneObject seedProjectileVfx = null!;

    public SceneObject seedProjectileHitVfx = null!;
    public SceneObject seedExplosionVfx = null!;
    public TouchTriggerer rollingLogPrefab = null!;
    public FlamethrowerController pollenCloudPrefab = null!;
    public SceneObject pollenProjectileVfx = null!;
    public SceneObject pollenProjectileHitVfx = null!;
    public TouchTriggerer poisonIvyPrefab = null!;
    public SceneObject poisonIvyHitVfx = null!;

    /// <summary>Types of minions that the boss summons, one after another.</summary>
    public List<EnemyType> enemyList = [EnemyType.Treant, EnemyType.Stump];

    /// <summary>Additional type that the boss summons while he is berserk, but only one at a time.</summary>
    public EnemyType berserkEnemyType = EnemyType.AncientEnt;

    [NotAuthored] public List<SceneObject> activeSeeds = [];
    [NotAuthored] public List<FlamethrowerController> activePollenClouds = [];
    [NotAuthored] public List<TouchTriggerer> activePoisonIvies = [];
    [NotAuthored] public List<Enemy> summonedEnemies = [];

    /// <summary>Raised every frame during the fight while the hero is alive.</summary>
    public Event OnUpdateTick = new();

    /// <summary>Raised when the boss has arrived at his birth position, where he raises the shield.</summary>
    public Event OnReachedDestination = new();

    public List<EnemyType> MinionType => [EnemyType.Treant, EnemyType.Stump, EnemyType.AncientEnt];

    /// <summary>Whether the boss has no living target.</summary>
    public bool targetNotValid => !IsTargetValid;

    protected override bool IsThreatening => base.IsThreatening || activePoisonIvies.Exists(static ivy => ivy.Alive());

    private ProjectileActors Actors => new(this, activeTarget!);

    private float Ground => activeTarget!.Transform.Position.Y + Lift;

    public override IEnumerator Start()
    {
        staggerResistance = 0;
        staggerDecaySpeed = 1.25f;
        resetDistance = 1000;
        return base.Start();
    }

    protected override void OnEngaged()
    {
        GoOn();
        DefaultSpeeds();
        ST.AudioManager.PlaySound("ThornvyrEngaged");
    }

    public void DefaultSpeeds()
    {
        rotationSpeed = 2;
        SetWalk(speed: 1.5f, turning: 5, stopDistance: 5);
        SetPace(1);
    }

    protected override void OnUpdate()
    {
        if (!activeTarget.Alive())
            return;
        ControlMovement();
        if (activeTarget.isDead)
            return;
        CheckForShield();
        OnUpdateTick.Raise();
    }

    public void ControlMovement()
    {
        if (!shieldTriggered)
        {
            FollowTarget("Idle", "Walk");
            return;
        }
        if (shieldActive || !pathfinder.Alive())
            return;
        animator.PlayAnim("Walk", isCrossFade: true);
        if (!pathfinder.Arrived)
            return;
        LookAtPos(activeTarget!.Transform.Position);
        OnReachedDestination.Raise();
    }

    /// <summary>Allows the boss to walk and turn between attacks.</summary>
    private void GoOn()
    {
        MayWalk(true);
        canRotate = true;
    }

    private void Stand()
    {
        MayWalk(false);
        canRotate = false;
    }

    /// <summary>Runs the attacks. Their order is the same when the boss is berserk, but they are stronger.</summary>
    protected override IEnumerator EngagedNormal()
    {
        yield return WaitIfTargetValid(1);
        PerformRollingLogs();
        yield return WaitIfTargetValid(Pause);
        if (summonedEnemies.Count < maxEnemyToSummon)
        {
            SummonEnemyWave();
            yield return WaitIfTargetValid(Pause);
        }
        foreach (var attack in (Action[])[PerformSeedAttack, PerformPoisonousPollen, PerformSeedAttack, PerformPoisonIvy])
        {
            attack();
            yield return WaitIfTargetValid(Pause);
        }
        StartEngageRoutine();
    }

    protected override IEnumerator EngagedBerserk() => EngagedNormal();

    public override void OnAnimationEvent(string eventString)
    {
        base.OnAnimationEvent(eventString);
        if (!engaged)
            return;
        if (eventString == "Walk")
            ShowHeavyStep(smashVfx, Transform.Position);
        if (shieldTriggered || !activeTarget.Alive())
            return;
        switch (eventString)
        {
            case "Jump":
                ShowHeavyStep(smashVfx, Transform.Position);
                break;
            case "SeedThrow":
                SeedAttack();
                break;
            case "PoisonousPollen":
                PoisonousPollenAttack();
                break;
            case "PoisonIvy":
                ThrowPoisonIvy();
                break;
        }
    }

    /// <summary>Sends logs in four directions. When the boss is berserk, projectiles fly between them.</summary>
    public void PerformRollingLogs()
    {
        Stand();
        SetPace(1);
        animator.PlayAnim("Jump", isForced: true);
        groundCastVfx.OrNull()?.Play();
        foreach (var direction in (ReadOnlySpan<Vector3>)[Transform.Forward, -Transform.Forward, Transform.Right, -Transform.Right])
        {
            var (side, start) = (direction, (Transform.Position + direction * 2).WithY(Ground));
            ShowDangerZoneRect(
                start, Rotations.Look(side), LogCastTime, height: 10, width: 3, animatedSize: true, snapTo: Transform, snapOffset: new(0, 0.3f, 0),
                animationType: DangerZoneAnimationType.FadeOut);
            DelayedAction(() => RollLog(start, side), LogCastTime);
        }
        DelayedAction(
            () =>
            {
                ST.CameraManager.TriggerShake(CameraShake.Large);
                ST.AudioManager.PlaySound("ThornvyrRollingLogs");
                ST.AudioManager.PlaySound("StompFootStep");
                ST.GameplayManager.ShowVfx(smashVfx, Transform.Position, Transform.Rotation, 2, 1.6f);
                if (isBerserk)
                    SendShockwave();
            },
            LogCastTime);
        DelayedAction(GoOn, 2);
    }

    private void RollLog(Vector3 start, Vector3 direction)
    {
        var log = rollingLogPrefab.Object.Instantiate(start, Rotations.Look(direction));
        activeObjectsTiedToBoss.Add(log);
        log.Transform.TweenScale(log.Transform.LocalScale, 0.75).From(0);
        log.Transform.TweenPosition(start + direction * LogDistance, LogSeconds).Ease(Ease.Linear);
        log.Destroy(LogSeconds);
        log.Find("Roll")?.Transform.TweenScale(0, 0.3).Delay(LogSeconds - 0.3);
        log.Get<TouchTriggerer>()!.OnTouchTriggered += actor => DamageHero(actor, 1);
    }

    /// <summary>Damages the hero if he or one of his followers has touched an attack.</summary>
    private void DamageHero(QVActor actor, float share, [CallerMemberName] string attackName = "")
    {
        if (this.Alive() && actor.team == CharacterTeam.Player)
            DealDamage(activeTarget, GetDamage() * share, attackName: attackName);
    }

    private void SendShockwave()
    {
        for (int i = 0; i < 8; i++)
        {
            var direction = Vector3.UnitZ.RotateVector(45 * i);
            var start = Transform.Position + direction * 5;
            ShowDangerZoneCircle(start, duration: 1, initialVal: 1, finalVal: 3);
            start.Y += 1.15f;
            DelayedAction(
                () => ST.ProjectileManager.AddGuidedProjectile(new(
                    isGuided: false, seedProjectileVfx, start, Actors,
                    (actors, position) => TryProjectileHit(actors, position, 2, seedProjectileHitVfx, dangerZone: null, "AlphaHoundSpit"),
                    1.75f, sideArcHeight: 10, nonGuidedTargetPosition: start + direction * 20, projectileHitRadiusSqr: 2.5f)),
                1);
        }
    }

    /// <summary>Throws a seed that takes root where it lands, and later bursts.</summary>
    public void PerformSeedAttack() => Spit("ThrowSeed");

    private void Spit(string clip)
    {
        Stand();
        animator.PlayAnim(clip, isSpammable: true, isForced: true);
        skin.OrNull()?.Kindle(0.7);
        if (handMuzzleVfx.Count > 0)
            handMuzzleVfx[0].Play();
    }

    public void SeedAttack() => Lob(
        seedProjectileVfx, ST.PredictPosition(activeTarget!.rb!, 1, 0.5f), (actors, position, mark) =>
        {
            TryProjectileHit(actors, position, BlastRadius, seedProjectileHitVfx, mark, "ThornvyrThrowSeed");
            if (!isDead && activeTarget is { isDead: false })
                GrowSeed(position.WithY(Ground));
        });

    private void Lob(SceneObject shot, Vector3 position, Action<ProjectileActors, Vector3, SceneObject?> land)
    {
        const float speed = 5;
        var muzzle = projectileSpawnPoints[0].Position;
        float flight = ProjectileManager.SecondsOfFlight(muzzle, position, speed);
        // Show the danger zone until the projectile has landed.
        var mark = ShowDangerZoneCircle(position, MathF.Max(3, flight + 0.1f), initialVal: BlastRadius * 2, finalVal: BlastRadius * 2);
        LookAtPos(position);
        DelayedAction(GoOn, 0.5f);
        WarningMark.SetSeconds(mark, flight);
        ST.ProjectileManager.AddGuidedProjectile(new(
            isGuided: false, shot, muzzle, Actors, (actors, hit) => land(actors, hit, mark), speed, arcHeight: 8, nonGuidedTargetPosition: position));
    }

    private void GrowSeed(Vector3 position)
    {
        var seed = seedPrefab.Instantiate(position, Quaternion.Identity);
        activeSeeds.Add(seed);
        seed.Transform.TweenScale(1, SeedSeconds).From(0.5f).Ease(Ease.InQuad);
        var ripe = seed.GetInChildren<MeshRenderer>()!.OwnMaterial();
        ripe.SetInt("_SpecularEnabled", 1);
        ripe.TweenFloat("_FlatSpecularSize", 1, SeedSeconds).From(0).Ease(Ease.InQuad).Link(seed);
        var mark = ShowDangerZoneCircle(position, SeedSeconds, initialVal: 0.25f, finalVal: BlastRadius * 2);
        DelayedAction(
            () =>
            {
                if (!seed.Alive())
                    return;
                ST.AudioManager.PlaySound("ThornvyrSeedExplode");
                ST.GameplayManager.ShowVfx(seedExplosionVfx, position, Quaternion.Identity, 2);
                TryProjectileHit(Actors, position, BlastRadius, hitVfx: null, mark);
                Tweens.Stop(seed.Transform);
                Tweens.Stop(ripe);
                seed.Transform.TweenScale(0, 0.15).Delay(0.15).Ease(Ease.OutBack).OnEnd(() => seed.Destroy());
            },
            SeedSeconds);
    }

    /// <summary>Throws pollen that grows into a cloud on the ground.</summary>
    public void PerformPoisonousPollen() => Spit("PoisonousPollen");

    public void PoisonousPollenAttack() => Lob(
        pollenProjectileVfx, PositionForCloud(), (actors, position, mark) =>
        {
            if (shieldTriggered)
                return;
            TryProjectileHit(actors, position, BlastRadius, pollenProjectileHitVfx, mark, "ThornvyrPoisonPollen");
            GrowCloud(position);
        });

    /// <summary>Returns a random position around the hero, but not behind him as seen from the boss. Avoids other clouds if possible.</summary>
    private Vector3 PositionForCloud()
    {
        var hero = activeTarget!.Transform.Position;
        var direction = (Transform.Position - hero).Unit();
        var clouds = activePollenClouds.ConvertAll(cloud => cloud.Object);
        Vector3 position;
        int draws = 0;
        do
            position = GetRandomSpawnPosition(hero, float.DegreesToRadians(120), MathF.Atan2(direction.Z, direction.X), 1, 7).WithY(Ground);
        while (IsTooCloseToOthers(position, clouds, CloudApart) && ++draws < MaxDraws);
        return position;
    }

    public static bool IsTooCloseToOthers(Vector3 spawnPos, List<SceneObject>? others, float explosionRadius) =>
        others?.Exists(other => other.Alive() && Vector3.Distance(other.Transform.Position, spawnPos) < explosionRadius) == true;

    private void GrowCloud(Vector3 position)
    {
        var cloud = pollenCloudPrefab.Object.Instantiate(position, Quaternion.Identity).Get<FlamethrowerController>()!;
        activePollenClouds.Add(cloud);
        cloud.triggerInterval = 1;
        cloud.Transform.TweenScale(2, CloudSeconds).Ease(Ease.InQuad);
        ShowDangerZoneCircle(position, CloudSeconds, initialVal: 5, finalVal: 10);
        cloud.OnTriggersStay += Choke;
        DelayedAction(
            () =>
            {
                if (!cloud.Alive())
                    return;
                activePollenClouds.Remove(cloud);
                cloud.disabled = true;
                cloud.OnTriggersStay -= Choke;
                Tweens.Stop(cloud.Transform);
                cloud.Transform.TweenScale(0, 0.25).OnEnd(() => cloud.Object.Destroy());
            },
            CloudSeconds);
    }

    private void Choke(Collider collider, FlamethrowerController cloud)
    {
        if (collider.Object.IsHero() && activeTarget.Alive())
            activeTarget.TakeDamage(GetDamage() * WeakHitFactor);
    }

    /// <summary>Grows rays of thorns that stay for a while.</summary>
    public void PerformPoisonIvy()
    {
        Stand();
        ShowCasting(true);
        animator.PlayAnim("Cast", isForced: true);
        skin.OrNull()?.Kindle(1);
        DelayedAction(ThrowPoisonIvy, 1);
        DelayedAction(
            () =>
            {
                GoOn();
                ShowCasting(false);
            },
            2.5f);
    }

    private void ShowCasting(bool on)
    {
        foreach (var vfx in (ParticleSystem?[])[poisonIvySpawner, groundCastVfx, .. handMuzzleVfx])
            if (vfx.Alive())
                if (on)
                    vfx.Play();
                else
                    vfx.StopEmitting();
    }

    public void ThrowPoisonIvy()
    {
        ST.AudioManager.PlaySound("ThornvyrPoisonIvy");
        int rays = isBerserk ? 5 : 3;
        for (int i = 0; i < rays; i++)
        {
            var direction = Vector3.UnitZ.RotateVector(360f / rays * i);
            var start = Transform.Position + direction * 2;
            ShowDangerZoneRect(
                start, Rotations.Look(direction), IvyCastTime, height: 10, width: 2, animatedSize: true, animationType: DangerZoneAnimationType.FadeOut);
            DelayedAction(() => GrowIvy(start, direction), IvyCastTime);
        }
    }

    private void GrowIvy(Vector3 start, Vector3 direction)
    {
        var ivy = poisonIvyPrefab.Object.Instantiate(start, Rotations.Look(direction)).Get<TouchTriggerer>()!;
        activePoisonIvies.Add(ivy);
        ivy.Transform.TweenScale(2, 2).From(0).Ease(Ease.OutBack);
        ivy.OnTouchTriggered += actor =>
        {
            if (actor.team == CharacterTeam.Player)
                ST.GameplayManager.ShowVfx(poisonIvyHitVfx, actor.Transform.Position, Quaternion.Identity, 1);
            DamageHero(actor, WeakHitFactor);
        };
        DelayedAction(
            () =>
            {
                if (!ivy.Alive())
                    return;
                Tweens.Stop(ivy.Transform);
                ivy.Transform.TweenPosition(ivy.Transform.Position - 2 * Vector3.UnitY, 1);
                ivy.Object.Destroy(1);
            },
            IvySeconds);
    }

    /// <summary>Summons trees that fight for the boss.</summary>
    public void SummonEnemyWave()
    {
        Stand();
        DelayedAction(GoOn, 1.5f);
        animator.PlayAnim("Cast", isSpammable: true, isForced: true);
        foreach (var vfx in handMuzzleVfx)
            vfx.Play();
        groundCastVfx.OrNull()?.Play();
        ST.AudioManager.PlaySound("ThornvyrCastEnemies");
        LookAtPos(activeTarget!.Transform.Position);
        var (middle, forward, right) = (Transform.Position, Transform.Forward, Transform.Right);
        List<Vector3> positions =
            [middle + forward * 10 - right * 7.5f, middle + forward * 10 - right * 5, middle + forward * 10 + right * 7.5f, middle + forward * 10 + right * 5];
        if (isBerserk)
        {
            positions.AddRange([middle + right * 10, middle - right * 10, middle + forward * 15]);
            if (!enemyList.Contains(berserkEnemyType) && !summonedEnemies.Exists(minion => minion.type == berserkEnemyType))
                enemyList.Add(berserkEnemyType);
        }
        float minionLevel = level * (isBerserk ? 1 : 0.9f);
        for (int i = 0; i < positions.Count; i++)
        {
            var (index, position) = (i, positions[i]);
            ST.ContentManager.InstantiatePrefabNonAsync("EnemyAppearVfx", position + new Vector3(0, 0.15f, 0))?.Destroy(2);
            DelayedAction(
                () =>
                {
                    var minion = enemyList[index % enemyList.Count];
                    if (minion == berserkEnemyType)
                        enemyList.Remove(minion);
                    Summon(minion, position, minionLevel, summonedEnemies);
                },
                1);
        }
    }

    public void ResetSeedAttack() => activeSeeds.DestroyAll();

    public void ResetPoisonousPollen() => Shrink(activePollenClouds);

    public void ResetSummonEnemyWave()
    {
        KillAll(summonedEnemies);
        enemyList.Remove(berserkEnemyType);
    }

    public void ResetPoisonIvy()
    {
        Shrink(activePoisonIvies);
        ShowCasting(false);
    }

    public void ResetAllAttacks()
    {
        ResetSeedAttack();
        ResetPoisonousPollen();
        ResetSummonEnemyWave();
        ResetPoisonIvy();
    }

    protected override void OnStaggered() => ResetAllAttacks();

    protected override void OnStaggerFinished()
    {
        GoOn();
        DefaultSpeeds();
    }

    protected override void OnBossReset()
    {
        OnUpdateTick.Clear();
        shieldLevel = 0;
        ResetShield();
        ResetAllAttacks();
    }

    protected override void Destroyed()
    {
        base.Destroyed();
        if (GameLoop.IsEnding)
            return;
        ResetShield();
        activeSeeds.DestroyAll();
        activePollenClouds.DestroyAll();
        activePoisonIvies.DestroyAll();
    }

    protected override void OnDeath() => ST.AudioManager.PlaySound("TreeFall");
}
