using System.Collections;
using System.Numerics;

namespace Game;

// Twice, the boss raises a shield that breaks when two ballistas have hit it. If it isn't broken in time, it explodes and kills the hero.
public partial class EnemyBossWargoth
{
    private const int ballistaCount = 4;

    /// <summary>Number of layers of the shield. Each bolt removes one.</summary>
    private const int voidShieldCount = 2;

    /// <summary>Duration of the first shield in seconds. The second one lasts a second less.</summary>
    private const float voidShieldDuration = 10;

    /// <summary>Tag of the delayed explosion. A stagger or a reset cancels it.</summary>
    private const int voidShieldExplodeActionTag = FightCalls;

    private const float FirstShieldHealth = 66, SecondShieldHealth = 33;
    private const float BallistaDistance = 11;
    private const float PullSeconds = 1.25f, SquaredPullDistance = 6.5f;
    private const float BoltSeconds = 0.4f;
    private const float LayerScale = 1.25f;
    private const float DeadlyDamage = 10_000_000_000;

    public TouchTriggerer ballistaPrefab = null!;

    /// <summary>The layers of the shield on the boss's body.</summary>
    public List<SceneObject> voidShieldVfx = [];

    public ParticleSystem? voidShieldExplosionVfx, voidShieldBreakVfx;
    public SceneObject voidShieldProjectile = null!;
    public SceneObject voidShieldLargeProjectile = null!;
    public FlamethrowerController voidShieldLargeProjectilePuddleVfx = null!;
    public float voidShieldExplosionRange = 70;
    public float voidShieldExplosionWarningDuration = 0.5f;
    public int voidShieldExplosionProjectileCount = 6;
    public float voidShieldRockDangerZoneDur = 1.5f;

    /// <summary>Number of shields raised or skipped. If the boss starts the fight wounded, as in a raid, he skips those that are already due.</summary>
    [NotAuthored] public int voidShieldCurrentLevel;

    [NotAuthored] public bool voidShieldInitialCheckDone;

    /// <summary>Whether the shield is up, or ended less than a second ago.</summary>
    [NotAuthored] public bool voidShieldTriggered;

    /// <summary>Whether the shield is exploding and can no longer be broken.</summary>
    [NotAuthored] public bool voidShieldExplosionTriggered;

    [NotAuthored] public bool voidShieldBroken;
    [NotAuthored] public int voidShieldCurrentShootCount;
    [NotAuthored] public List<TouchTriggerer> ballistaTriggerers = new(ballistaCount);
    [NotAuthored] public GenericCastBar? voidShieldCastBar;

    /// <summary>Raises the shield if the boss's health is low enough. Only happens between attacks.</summary>
    private void CheckForVoidShield()
    {
        if (performingAttack || !activeTarget.Alive())
            return;
        float health = CurrentHealthPercent;
        // Don't raise a shield while the boss is dying.
        if (health <= 0)
            return;
        if (!voidShieldInitialCheckDone)
        {
            voidShieldInitialCheckDone = true;
            voidShieldCurrentLevel = health <= SecondShieldHealth ? 2 : health <= FirstShieldHealth ? 1 : 0;
        }
        if (health > (voidShieldCurrentLevel switch { 0 => FirstShieldHealth, 1 => SecondShieldHealth, _ => -1 }))
            return;
        // While `voidShieldTriggered` is set, the next shield is skipped. Ending the stagger as well would leave the boss standing still.
        if (isStaggered && !voidShieldTriggered)
        {
            // Don't call `EndStagger`, because the boss should continue to take increased damage.
            isStaggered = false;
            currentStagger = 0;
            ShowStagger(false);
        }
        TriggerVoidShield();
    }

    public void TriggerVoidShield()
    {
        if (!voidShieldTriggered)
            RaiseVoidShield(voidShieldDuration - voidShieldCurrentLevel);
        voidShieldCurrentLevel++;
    }

    private void RaiseVoidShield(float seconds)
    {
        const float lastChanceSeconds = 0.2f;
        voidShieldTriggered = true;
        OnAttackStopped("Void Shield");
        StopAllRoutines();
        SetPace(1);
        animator.PlayAnim("VoidShieldCast", isForced: true, isCrossFade: true);
        Stare(Staring);
        voidShieldCurrentShootCount = 0;
        immunity.Set(this, true);
        ToggleVoidShields(true);
        ST.AudioManager.PlaySound("VoidShieldSpawn");
        ST.AudioManager.PlaySound("WargothShieldCast");
        SetCircleDangerZone(
            Transform.Position, seconds + lastChanceSeconds + voidShieldExplosionWarningDuration, initialVal: 5, finalVal: voidShieldExplosionRange);
        voidShieldCastBar = ShowCast(ST.Text("boss_line_casting"), new(1, 0.5f, 0), new(1, 0.75f, 0), seconds, voidShieldCount);
        Warn($"{ST.Text("boss_line_danger")} {ST.Text("wargoth_line_1")}");
        ST.CameraManager.ShowAround(BallistaDistance, seconds);
        var positions = GetBallistaSpawnPositions(ballistaCount, Transform.Position, BallistaDistance).ConvertAll(FindReachable);
        Run(SpawnVoidShieldRocks(seconds));
        positions.Shuffle();
        for (int i = 0; i < positions.Count; i++)
        {
            var position = positions[i];
            this.CallAfter(
                () =>
                {
                    if (CanOperate)
                        CreateBallista(position);
                },
                i * 0.4f, FightCalls);
        }
        this.CallAfter(TriggerVoidShieldExplosion, seconds + lastChanceSeconds, voidShieldExplodeActionTag);
    }

    public void ToggleVoidShields(bool on)
    {
        foreach (var layer in voidShieldVfx)
            ShowLayer(layer, on);
    }

    private static void ShowLayer(SceneObject layer, bool on)
    {
        Tweens.Stop(layer.Transform);
        layer.Transform.TweenScale(on ? LayerScale : 0, 0.25);
    }

    /// <summary>Returns positions on a half circle in front of the boss, starting at his right side.</summary>
    public List<Vector3> GetBallistaSpawnPositions(int count, Vector3 point, float radius) =>
    [
        .. Enumerable.Range(0, count).Select(i =>
        {
            var (sin, cos) = MathF.SinCos(i * MathF.PI / count);
            return point + (Transform.Right * cos + Transform.Forward * sin) * radius;
        }),
    ];

    /// <summary>
    /// Returns a position that the hero can reach: the given one, the one on the boss's other side, or the closest walkable one. Otherwise ballistas could be
    /// in the water when the boss stands at the edge of an island.
    /// </summary>
    private Vector3 FindReachable(Vector3 position)
    {
        var across = Transform.Position * 2 - position;
        return CanBeReached(position) ? position : CanBeReached(across) ? across : PathService.Active!.Nearest(position)!.Position;
    }

    private bool CanBeReached(Vector3 position)
    {
        const float maxDistance = 1.5f;
        return PathService.Active is not { } paths || paths.Nearest(Transform.Position) is not { } here
            || paths.Nearest(position) is { } node && node.Area == here.Area && Vector3.Distance(node.Position.Flat(), position.Flat()) < maxDistance;
    }

    public void CreateBallista(Vector3 position)
    {
        ST.AudioManager.PlaySound("BallistaAppear");
        Puff(position, 1.5f);
        var ballistaPosition = position.WithY(Transform.Position.Y + 0.025f);
        var ballista = ballistaPrefab.Object.Instantiate(ballistaPosition, Rotations.Look((Transform.Position - ballistaPosition).Flat()))
            .Get<TouchTriggerer>()!;
        ballista.disableAfterTrigger = false;
        ballista.OnTouchTriggeredWithSelf += OnBallistaTriggerEnter;
        ballistaTriggerers.Add(ballista);
    }

    private static void Puff(Vector3 position, float seconds) => ST.Puff(position, 0.9f, seconds);

    public void OnBallistaTriggerEnter(QVActor actor, TouchTriggerer ballista)
    {
        if (voidShieldExplosionTriggered || voidShieldBroken || actor is not PlayerController)
            return;
        ST.AudioManager.PlaySound("BallistaPull");
        ST.UIManager.RadialProgress(
            PullSeconds, 0, ballista.Get<WargothBallistaReferences>()!.interactPosition.Transform.Position,
            () => BallistaShoot(ballista), actor.Transform, scale: 2,
            iconKey: "Arrow", distanceCheck: SquaredPullDistance);
    }

    /// <summary>
    /// Lets the hero use a ballista if he is already next to it. Otherwise he would have to step away and approach it again after an interruption.
    /// </summary>
    private void UseNearbyBallista()
    {
        const float reachSquared = 5.5f;
        if (ballistaTriggerers.Count == 0 || ST.Hero is not { CanOperate: true } hero || ST.UIManager.activeRadialProgress.Alive())
            return;
        foreach (var ballista in ballistaTriggerers)
            if (ballista.Alive() && !ballista.isDisabled
                && Vector3.DistanceSquared(ballista.Transform.Position.Flat(), hero.Transform.Position.Flat()) < reachSquared)
            {
                OnBallistaTriggerEnter(hero, ballista);
                return;
            }
    }

    public void BallistaShoot(TouchTriggerer ballista)
    {
        if (!ballista.Alive() || voidShieldExplosionTriggered || voidShieldBroken)
            return;
        ST.AudioManager.PlaySound("BallistaShoot");
        var parts = ballista.Get<WargothBallistaReferences>()!;
        ballista.GetInChildren<Animator>()!.Play("Shoot");
        parts.firePoof.OrNull()?.Play();
        ballista.isDisabled = true;
        parts.HideHints();
        var layer = voidShieldVfx[voidShieldCurrentShootCount++];
        voidShieldBroken = voidShieldCurrentShootCount == voidShieldCount;
        if (voidShieldBroken)
            foreach (var other in ballistaTriggerers)
                if (!ReferenceEquals(other, ballista))
                    BallistaDie(other);
        int shots = voidShieldCurrentShootCount;
        parts.projectilePart.OrNull()?.Transform.TweenPosition(centerTransform.Position, BoltSeconds).Ease(Ease.Linear);
        this.CallAfter(
            () =>
            {
                if (parts.projectilePart.Alive())
                    parts.projectilePart.Active = false;
                if (voidShieldExplosionTriggered || !engaged)
                    return;
                voidShieldCastBar.OrNull()?.FadeOutDots(shots);
                ST.AudioManager.PlaySound("BallistaHit");
                animator.PlayAnim("GetHit", isForced: true);
                ShowLayer(layer, false);
                if (shots == voidShieldCount)
                    VoidShieldBroken();
            },
            BoltSeconds);
        this.CallAfter(() => BallistaDie(ballista), 1);
    }

    /// <summary>Makes a ballista collapse. Does nothing if it is already collapsing.</summary>
    public void BallistaDie(TouchTriggerer ballista)
    {
        const string collapseAnimation = "Death";
        if (!ballista.Alive() || ballista.GetInChildren<Animator>() is not { } body || body.CurrentState().Name == collapseAnimation)
            return;
        ballista.isDisabled = true;
        ballista.Get<WargothBallistaReferences>()!.HideHints();
        body.Play(collapseAnimation);
        var position = ballista.Transform.Position;
        ballista.CallAfter(() => Puff(position, 1), 1.5f);
        ballista.Object.Destroy(1.75f);
        ST.AudioManager.PlaySound("CrateBreak");
    }

    /// <summary>Drops rocks while the hero runs from one ballista to the next.</summary>
    private IEnumerator SpawnVoidShieldRocks(float seconds)
    {
        // Check the time instead of `voidShieldExplosionTriggered`, which may already be reset after the waits in this loop.
        double end = Time.Now + seconds;
        while (Time.Now < end && !voidShieldBroken)
        {
            if (!activeTarget.Alive() || activeTarget.isDead)
            {
                yield return null;
                continue;
            }
            var position = Rng.Value > 0.1f
                ? GetRandomSpawnPositionInDirection(Transform.Position, Transform.Forward, fovAngle: 120, minRange: 5, maxRange: 15)
                : activeTarget.Transform.Position;
            SetCircleDangerZone(position, voidShieldRockDangerZoneDur + FallSeconds, initialVal: rockDangerArea * 0.5f, finalVal: rockDangerArea);
            yield return Wait.Seconds(voidShieldRockDangerZoneDur);
            CreateNormalRock(position);
            yield return Wait.Seconds(1);
        }
    }

    public void VoidShieldBroken()
    {
        if (voidShieldExplosionTriggered)
            return;
        this.StopCall(voidShieldExplodeActionTag);
        voidShieldBreakVfx.OrNull()?.Play();
        ST.AudioManager.PlaySound("WargothVoidShieldBroke1");
        ST.AudioManager.PlaySound("WargothVoidShieldBroke2");
        currentStagger = 1;
        Staggered();
        ResetVoidShield();
    }

    public void TriggerVoidShieldExplosion()
    {
        if (voidShieldBroken)
            return;
        this.CallAfter(VoidShieldExplode, voidShieldExplosionWarningDuration);
        ShowBlast(voidShieldExplosionVfx);
        ST.AudioManager.PlaySound("WargothVoidShieldExplode");
        ST.CameraManager.TriggerShake(CameraShake.Large);
        voidShieldExplosionTriggered = true;
        foreach (var ballista in ballistaTriggerers)
            if (ballista.Alive())
                ballista.Get<WargothBallistaReferences>()!.HideHints();
    }

    public void VoidShieldExplode()
    {
        if (!engaged)
            return;
        ToggleVoidShields(false);
        if (Vector3.Distance(ST.GameplayManager.player.Transform.Position, Transform.Position) <= voidShieldExplosionRange)
            DealDamage(activeTarget, DeadlyDamage);
        ShootVoidShieldProjectiles();
        animator.PlayAnim(defaultAnim, isForced: true);
        StartEngageRoutine();
        ResetVoidShield();
    }

    /// <summary>Fires projectiles after the explosion. After the second shield, half of them are large and leave puddles.</summary>
    public void ShootVoidShieldProjectiles()
    {
        if (!CanOperate || !activeTarget.Alive())
            return;
        int smallCount = voidShieldExplosionProjectileCount / (voidShieldCurrentLevel > 1 ? 2 : 1);
        var positions = GetRandomSpawnPositionsAroundSelf(voidShieldExplosionProjectileCount, 3, voidShieldExplosionRange * 0.5f);
        for (int i = 0; i < positions.Count; i++)
        {
            bool isSmall = i < smallCount;
            var position = Rng.Value < (isSmall ? 0.1f : 0.25f) ? GetPredictedPosition() : positions[i];
            TryLaunchProjectile(
                Transform.Position, position, voidBreathMaxProjectileSpeed, isSmall ? voidShieldProjectile : voidShieldLargeProjectile,
                voidBreathProjectileHitVfx, isSmall ? null : SetVoidShieldProjectilePuddle);
        }
    }

    public void SetVoidShieldProjectilePuddle(Vector3 pos)
    {
        if (!CanOperate || !activeTarget.Alive())
            return;
        var puddle = voidShieldLargeProjectilePuddleVfx.Object.Instantiate(pos.WithY(activeTarget.Transform.Position.Y), Quaternion.Identity)
            .Get<FlamethrowerController>()!;
        puddle.Transform.LocalScale *= 1.4f;
        puddle.triggerInterval = 0.3f;
        float burn = GetDamage() * BurnShare;
        puddle.OnTriggersStay += Burn;
        puddle.CallAfter(() => puddle.OnTriggersStay -= Burn, 3);
        puddle.Object.Destroy(4);

        void Burn(Collider collider, FlamethrowerController area)
        {
            if (collider.Object.IsHero())
                collider.Get<QVActor>()?.TakeDamage(burn);
        }
    }

    public void ResetVoidShield()
    {
        voidShieldCurrentShootCount = 0;
        immunity.Set(this, false);
        ToggleVoidShields(false);
        voidShieldCastBar.OrNull()?.Object.Destroy();
        foreach (var ballista in ballistaTriggerers)
            BallistaDie(ballista);
        ballistaTriggerers.Clear();
        Stare(Glancing);
        this.CallAfter(() => voidShieldTriggered = voidShieldExplosionTriggered = voidShieldBroken = false, 1);
    }
}
