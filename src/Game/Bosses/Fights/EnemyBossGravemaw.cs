using System.Collections;
using System.Numerics;
using static Game.RectangularDangerZoneController;

namespace Game;

/// <summary>Parts of the body that disappear together.</summary>
[Authored]
public sealed class SceneObjectList
{
    public List<SceneObject> objects = [];
}

/// <summary>
/// A vault on legs. He attacks with rings of stones, a lobbed projectile that bursts, and a bolt that changes direction to chase the hero. Twice, he raises a
/// shield that has to be broken in time.
/// </summary>
public class EnemyBossGravemaw : EnemyBoss
{
    private const int absorbShieldTriggerPercentage_1 = 66, absorbShieldTriggerPercentage_2 = 33;
    private const float absorbShieldDuration = 14;
    private const float absorbShieldExplosionWarningDuration = 0.5f;
    private const float projectileCastDuration = 0.75f;
    private const float projectileTravelDuration = 0.9f;
    private const float projectileHitRadius = 7;
    private const float stompProjectileRange = 15;
    private const int stompProjectileCountPerWave = 10;
    private const float stompBerserkRotationOffset = 30;
    private const int seekingProjectileJumpCount = 3;
    private const float seekingProjectileCastDuration = 1.5f;
    private const float seekingProjectileSpeed = 15;
    private const float seekingProjectileExplosionRadius = 4;
    private const int seekingProjectileExplosionProjectileCount = 5;
    private const float DeadlyDamage = 9_999_999;
    private const float StrongBlow = 1.25f;

    public SceneObject footStepVfx = null!;
    public SceneObject orbitPrefab = null!;

    /// <summary>The shield on the boss's body.</summary>
    public SceneObject absorbShieldVfx = null!;

    public ParticleSystem? absorbShieldExplode;
    public ParticleSystem? absorbShieldBreak;

    /// <summary>Parts of the boss's body that he loses with each broken shield.</summary>
    public List<SceneObjectList> disableOnAbsorbShield = [];

    public List<SceneObjectList> disableOnAbsorbPositions = [];
    public float absorbShieldHealthCap = 100_000_000_000_000;
    public SceneObject projectilePrefab = null!;
    public SceneObject projectileScatterPrefab = null!;
    public SceneObject projectileExplosionPrefab = null!;
    public SceneObject projectileHitVfx = null!;
    public SceneObject stompProjectilePrefab = null!;
    public SceneObject stompGroundHitVfx = null!;
    public SceneObject seekingProjectilePrefab = null!;
    public SceneObject seekingProjectileScatterPrefab = null!;
    public SceneObject seekingProjectileExplosionPrefab = null!;

    [NotAuthored] public Routine? activeAttackRoutine;
    [NotAuthored] public bool absorbShieldActive;

    /// <summary>Number of shields raised or skipped. If the boss starts the fight wounded, as in a raid, he skips those that are already due.</summary>
    [NotAuthored] public int absorbShieldCurrentLevel;

    /// <summary>Whether the shield is exploding and can no longer be broken.</summary>
    [NotAuthored] public bool absorbShieldExplosionTriggered;

    [NotAuthored] public float absorbShieldMaxHealth;
    [NotAuthored] public float absorbShieldCurrentHealth;
    [NotAuthored] public GenericCastBar? absorbShieldCastBar;
    [NotAuthored] public List<SceneObject> activeSeekingProjectiles = [];
    [NotAuthored] public bool shieldInitialCheckDone;

    /// <summary>Raised every frame during the fight, except while the boss has a shield or the hero is dead.</summary>
    public Event OnUpdateTick = new();

    public bool performingAttack => activeAttackRoutine is { IsOver: false };

    public override bool IsShieldUp => absorbShieldActive;

    protected override bool IsThreatening => performingAttack || base.IsThreatening;

    private bool CanAttack => CanOperate && activeTarget.Alive() && !performingAttack && !absorbShieldActive;

    private float absorbShieldHealthPercentage => isEasyMode ? 0.10f : 0.15f;

    private int projectileScatterCount => isBerserk ? 4 : 3;

    private ProjectileActors Actors => new(this, activeTarget!);

    public override IEnumerator Start()
    {
        staggerResistance = 0;
        staggerDecaySpeed = 1.25f;
        resetDistance = 900;
        return base.Start();
    }

    protected override void OnEngaged()
    {
        canRotate = true;
        MayWalk(true);
        ST.AudioManager.PlaySound("GravemawEngaged");
        AddOrbits();
        DefaultSpeeds();
    }

    private void DefaultSpeeds()
    {
        rotationSpeed = 2;
        SetWalk(speed: 3, turning: 5, stopDistance: 5);
    }

    public void AddOrbits()
    {
        AddGuards(orbitPrefab, 2, 6, speed: 2.75f, share: 1.25f);
        if (isBerserk)
            AddGuards(orbitPrefab, 2, 9, speed: 4.125f, firstAngle: 180, share: 1.55f);
    }

    /// <summary>Runs the attacks. Their order is the same when the boss is berserk, but they are stronger.</summary>
    protected override IEnumerator EngagedNormal()
    {
        foreach (var attack in (Action[])[PerformStomp, PerformProjectileAttack, PerformSeekingProjectile])
        {
            yield return WaitIfTargetValid(1);
            attack();
            while (performingAttack)
                yield return null;
        }
        yield return WaitIfTargetValid(1);
        StartEngageRoutine();
    }

    protected override IEnumerator EngagedBerserk() => EngagedNormal();

    private void Begin(Func<IEnumerator> attack)
    {
        if (!CanAttack)
            return;
        MayWalk(false);
        activeAttackRoutine = Run(attack());
    }

    public void OnAttackFinish()
    {
        animator.Flush();
        MayWalk(true);
        canRotate = true;
    }

    public void OnAttackStopped(string cause)
    {
        activeAttackRoutine?.Stop();
        ST.ProjectileManager.OrNull()?.KillProjectilesCastFrom(this);
        OnUpdateTick.Clear();
        activeSeekingProjectiles.DestroyAll();
    }

    /// <summary>Sends out a ring of stones. When the boss is berserk, a second ring follows, which fills the gaps of the first.</summary>
    public void PerformStomp() => Begin(Stomp);

    private IEnumerator Stomp()
    {
        canRotate = false;
        var forward = Transform.Forward;
        skin.OrNull()?.Kindle(1.4);
        SendWave(forward, forward, 1.5f, 1.425f);
        yield return Wait.Seconds(1.125f);
        animator.PlayAnim("Stomp", isUnInterruptable: true, isForced: true, isCrossFade: true);
        yield return Wait.Seconds(0.3f);
        ST.AudioManager.PlaySound("WargothHitGround");
        ST.GameplayManager.ShowVfx(
            stompGroundHitVfx, Transform.Position + Transform.Forward * 4.6f + Transform.Right * 0.15f + Vector3.UnitY * 0.1f, Quaternion.Identity, 2.5f, 2);
        ST.CameraManager.TriggerShake(CameraShake.Medium, overridePrevious: true);
        yield return Wait.Seconds(0.5f);
        if (isBerserk)
        {
            SendWave(forward, forward.RotateVector(stompBerserkRotationOffset), 0.375f, 0.375f);
            yield return Wait.Seconds(0.5f);
        }
        OnAttackFinish();
    }

    private void SendWave(Vector3 warningDirection, Vector3 flightDirection, float warning, float delay)
    {
        for (int i = 0; i < stompProjectileCountPerWave; i++)
        {
            int index = i;
            ShowDangerZoneCircle(
                Transform.Position + warningDirection.RotateVector(360f / stompProjectileCountPerWave * i) * 4, warning, initialVal: 1, finalVal: 2);
            DelayedAction(() => SendStompProjectile(Transform.Position, flightDirection, index, stompProjectileCountPerWave), delay);
        }
    }

    public void SendStompProjectile(Vector3 position, Vector3 direction, int index, int totalCount)
    {
        if (!activeTarget.Alive())
            return;
        var start = position.WithY(activeTarget.Transform.Position.Y);
        ST.ProjectileManager.AddGuidedProjectile(new(
            isGuided: false, stompProjectilePrefab, start, Actors, (actors, hit) => TryProjectileHit(actors, hit, 2, projectileHitVfx), 4,
            nonGuidedTargetPosition: start + direction.RotateVector(360f / totalCount * index) * stompProjectileRange, projectileHitRadiusSqr: 2));
    }

    /// <summary>Throws a projectile to where the hero is heading. It bursts there.</summary>
    public void PerformProjectileAttack() => Begin(Lob);

    private IEnumerator Lob()
    {
        const float landingSeconds = projectileCastDuration + projectileTravelDuration, swingSeconds = 0.3f;
        var hero = activeTarget!;
        var start = Transform.Position;
        float speed = Math.Clamp(Vector3.Distance(start, hero.Transform.Position) / projectileTravelDuration, 3.5f, 7);
        animator.PlayAnim("ProjectileAttackCast", isForced: true, isCrossFade: true);
        skin.OrNull()?.Kindle(projectileCastDuration);
        var end = ST.PredictPosition(hero.rb!, landingSeconds, 0.35f).WithY(start.Y + 0.1f);
        // The danger zone lasts longer for a distant target, because the projectile needs longer to reach it.
        var mark = ShowDangerZoneCircle(
            end, projectileCastDuration + swingSeconds + ProjectileManager.SecondsOfFlight(start, end, speed), initialVal: 1, finalVal: projectileHitRadius);
        yield return Wait.Seconds(projectileCastDuration);
        animator.PlayAnim("Attack_Left", isUnInterruptable: true, isForced: true);
        yield return Wait.Seconds(swingSeconds);
        ST.AudioManager.PlaySound("GravemawProjectileAttack");
        ST.ProjectileManager.AddGuidedProjectile(new(
            isGuided: false, projectilePrefab, start, new(this, hero),
            (actors, hit) => TryProjectileHit(actors, hit, projectileHitRadius / 2, projectileExplosionPrefab, mark),
            speed, arcHeight: 5, nonGuidedTargetPosition: end, easing: ZavikEase.InOutSine, scatterCount: isBerserk ? 2 : 1,
            scatterProjectileCount: projectileScatterCount, scatterStartRadius: 0.5f, scatterProjectileDistance: 10, scatterPrefab: projectileScatterPrefab,
            scatterSpeed: 0.3f * speed));
        OnAttackFinish();
    }

    /// <summary>Sends a bolt at the hero that changes direction twice. Each time, it aims at his current position.</summary>
    public void PerformSeekingProjectile() => Begin(Seek);

    private IEnumerator Seek()
    {
        const float swingSeconds = 0.3f;
        Vector3? last = null;
        for (int i = 0; i < seekingProjectileJumpCount; i++)
        {
            animator.PlayAnim("SeekingProjectileCast", isForced: true, isCrossFade: true);
            var hero = activeTarget!.Transform;
            var end = hero.Position + new Vector3(0, 1.15f, 0);
            var start = (last ?? projectileSpawnPoints[0].Position).WithY(end.Y);
            float length = Vector3.Distance(start, end), seconds = length / seekingProjectileSpeed;
            ShowDangerZoneRect(
                start.WithY(hero.Position.Y), length > 0.01f ? Rotations.Look(end - start) : Transform.Rotation,
                seekingProjectileCastDuration, length, width: 2, alpha: 0.3f, animatedSize: true,
                animationType: DangerZoneAnimationType.FadeOut);
            // Warns of the explosion at the end of the bolt's path.
            ShowDangerZoneCircle(
                end.WithY(hero.Position.Y), seekingProjectileCastDuration + (i == 0 ? swingSeconds : 0) + seconds, initialVal: 0.2f,
                finalVal: seekingProjectileExplosionRadius * 2);
            skin.OrNull()?.Kindle(seekingProjectileCastDuration);
            yield return Wait.Seconds(seekingProjectileCastDuration);
            if (i == 0)
            {
                animator.PlayAnim("Attack_Left", isUnInterruptable: true, isForced: true, isCrossFade: true);
                yield return Wait.Seconds(swingSeconds);
                ST.AudioManager.PlaySound("GravemawSeekingProjectile");
            }
            ST.AudioManager.PlaySound("GravemawSeekingProjectileMove");
            float height = hero.Position.Y + 1.5f;
            activeSeekingProjectiles.Add(SendSeekingProjectile(start.WithY(height), end.WithY(height), seconds, i == seekingProjectileJumpCount - 1));
            last = end;
            yield return Wait.Seconds(seconds);
        }
        OnAttackFinish();
    }

    public SceneObject SendSeekingProjectile(Vector3 spawnPos, Vector3 targetPos, float travelDuration, bool lastOne)
    {
        var bolt = seekingProjectilePrefab.Instantiate(spawnPos, Quaternion.Identity);
        var touch = bolt.Get<TouchTriggerer>();
        if (touch is not null)
            touch.OnTouchTriggered += Touch;
        float elapsed = 0;
        OnUpdateTick += Fly;
        return bolt;

        void Fly()
        {
            if (!bolt.Alive() || !bolt.Active)
            {
                activeSeekingProjectiles.Remove(bolt);
                OnUpdateTick -= Fly;
                if (bolt.Alive())
                    bolt.Destroy();
                return;
            }
            elapsed += Time.Step;
            float t = travelDuration > 0 ? Math.Clamp(elapsed / travelDuration, 0, 1) : 1;
            bolt.Transform.Position = Vector3.Lerp(spawnPos, targetPos, Math.Clamp(ST.ApplyEasing(ZavikEase.OutSine, t), 0, 1));
            if (t < 1)
                return;
            OnUpdateTick -= Fly;
            if (touch is not null)
                touch.OnTouchTriggered -= Touch;
            Burst(bolt, targetPos, lastOne);
        }

        void Touch(QVActor actor)
        {
            if (!CanOperate || actor.team != CharacterTeam.Player)
                return;
            ST.GameplayManager.ShowVfx(projectileHitVfx, actor.Transform.Position, Quaternion.Identity, 2);
            DealDamage(actor, GetDamage() * StrongBlow, triggerEvent: false);
        }
    }

    private void Burst(SceneObject bolt, Vector3 position, bool lastOne)
    {
        activeSeekingProjectiles.Remove(bolt);
        bolt.Destroy(lastOne && CanOperate ? 0 : 1.5);
        if (!CanOperate || !activeTarget.Alive())
            return;
        ST.GameplayManager.ShowVfx(seekingProjectileExplosionPrefab, position.WithY(position.Y - 1.4f), Quaternion.Identity, 2);
        if (Vector3.Distance(activeTarget.Transform.Position, position) < seekingProjectileExplosionRadius)
            DealDamage(activeTarget, GetDamage() * StrongBlow);
        if (!isBerserk)
            return;
        for (int i = 0; i < seekingProjectileExplosionProjectileCount; i++)
            ST.ProjectileManager.AddGuidedProjectile(new(
                isGuided: false, seekingProjectileScatterPrefab, position, Actors, (actors, hit) => TryProjectileHit(actors, hit, 4, projectileHitVfx), 15,
                nonGuidedTargetPosition: position + Vector3.UnitZ.RotateVector(144 * i) * 7.5f, projectileHitRadiusSqr: 16));
    }

    protected override void OnUpdate()
    {
        if (!activeTarget.Alive() || absorbShieldActive)
            return;
        if (!isStaggered)
            FollowTarget("Idle", "Walk");
        if (activeTarget.isDead)
            return;
        OnUpdateTick.Raise();
        CheckForAbsorbShield();
    }

    public void CheckForAbsorbShield()
    {
        float health = CurrentHealthPercent;
        if (health <= 0)
            return;
        if (!shieldInitialCheckDone)
        {
            shieldInitialCheckDone = true;
            absorbShieldCurrentLevel = health <= absorbShieldTriggerPercentage_2 ? 2 : health <= absorbShieldTriggerPercentage_1 ? 1 : 0;
        }
        if (health > absorbShieldTriggerPercentage_1
            || absorbShieldCurrentLevel > 0 && (absorbShieldCurrentLevel > 1 || health > absorbShieldTriggerPercentage_2))
            return;
        if (isStaggered)
            EndStagger();
        OnAttackStopped("Absorb Shield Triggered");
        ForceCancelAllActions();
        TriggerAbsorbShield();
    }

    public void TriggerAbsorbShield()
    {
        if (absorbShieldActive)
            return;
        canRotate = false;
        MayWalk(false);
        // Prevent staggers, which would cancel the explosion without removing the shield.
        absorbShieldActive = stunImmune = true;
        absorbShieldCurrentLevel++;
        animator.PlayAnim("AbsorbShieldCast", isUnInterruptable: true, isForced: true);
        ST.AudioManager.PlaySound("GravemawShieldAppear");
        // Reduce the shield's health by the percentage of damage that the boss's local armor absorbs. Otherwise there wouldn't be enough time to break the
        // shield.
        absorbShieldMaxHealth = absorbShieldCurrentHealth =
            ProcessArmor(Math.Clamp(stats.GetActualStatCapped(Stat.MaxHp) * absorbShieldHealthPercentage, 1, absorbShieldHealthCap), 0, localArmor);
        actualDamageTakenPrevented = true;
        OnGetHitProvidesDamage += OnAbsorbShieldDamage;
        SetupAbsorbShieldVisuals();
        DelayedAction(TriggerAbsorbShieldExplosion, absorbShieldDuration + absorbShieldExplosionWarningDuration);
    }

    public void SetupAbsorbShieldVisuals()
    {
        ToggleAbsorbShieldVfx(true);
        skin.OrNull()?.Kindle(absorbShieldDuration);
        // Show the danger zone until the explosion deals its damage.
        ShowDangerZoneCircle(Transform.Position, absorbShieldDuration + 2 * absorbShieldExplosionWarningDuration, initialVal: 1, finalVal: 70);
        absorbShieldCastBar = ShowCast(ST.Text("gravemaw_line_1"), new(1, 0.5f, 0), new(1, 0.75f, 0), absorbShieldDuration, fillWithTime: false);
        absorbShieldCastBar.UpdateFill(1);
        absorbShieldCastBar.CountDown(absorbShieldDuration + absorbShieldExplosionWarningDuration);
        Warn(ST.Text("gravemaw_line_2"));
    }

    public void ToggleAbsorbShieldVfx(bool visible)
    {
        Tweens.Stop(absorbShieldVfx.Transform);
        absorbShieldVfx.Transform.TweenScale(visible ? 1 : 0, 0.25);
    }

    public void OnAbsorbShieldDamage(float damage)
    {
        absorbShieldCurrentHealth -= damage;
        absorbShieldCastBar.OrNull()?.UpdateFill(Math.Max(0, absorbShieldCurrentHealth / absorbShieldMaxHealth));
        if (absorbShieldCurrentHealth > 0 || absorbShieldExplosionTriggered)
            return;
        animator.PlayAnim("AbsorbShieldBreak", isUnInterruptable: true, isForced: true);
        ST.AudioManager.PlaySound("GravemawShieldBreak");
        AbsorbShieldBreak();
    }

    public void AbsorbShieldBreak()
    {
        if (absorbShieldExplosionTriggered)
            return;
        absorbShieldBreak.OrNull()?.Play();
        foreach (var part in disableOnAbsorbShield[absorbShieldCurrentLevel - 1].objects)
            part.Active = false;
        foreach (var place in disableOnAbsorbPositions[absorbShieldCurrentLevel - 1].objects)
            ST.Puff(place.Transform.Position, 0.5f);
        currentStagger = 1;
        Staggered();
        ResetAbsorbShield();
    }

    public void TriggerAbsorbShieldExplosion()
    {
        absorbShieldExplosionTriggered = true;
        ShowBlast(absorbShieldExplode);
        DelayedAction(AbsorbShieldExplosion, absorbShieldExplosionWarningDuration);
        ST.CameraManager.TriggerShake(CameraShake.Large, overridePrevious: true);
        ST.AudioManager.PlaySound("GravemawShieldExplode");
    }

    public void AbsorbShieldExplosion()
    {
        DealDamage(activeTarget, DeadlyDamage, ignoreArmor: true);
        ResetAbsorbShield();
        canRotate = false;
        MayWalk(false);
        animator.PlayAnim(defaultAnim, isForced: true);
        StartEngageRoutine();
    }

    public void ResetAbsorbShield()
    {
        ToggleAbsorbShieldVfx(false);
        absorbShieldCastBar.OrNull()?.Object.Destroy();
        // In guild raids, the boss's health must never decrease, with or without a shield.
        if (absorbShieldActive && ActiveGameMode != GameMode.ClanRaid)
            actualDamageTakenPrevented = false;
        absorbShieldActive = stunImmune = absorbShieldExplosionTriggered = false;
        OnGetHitProvidesDamage -= OnAbsorbShieldDamage;
        staggerResistance = 0;
    }

    /// <summary>Not used by the game.</summary>
    public bool IsAbsorbShieldActive() => absorbShieldActive;

    protected override void OnStaggered() => OnAttackStopped("Staggered");

    protected override void OnStaggerFinished()
    {
        canRotate = true;
        MayWalk(true);
    }

    protected override void OnBerserk()
    {
        if (!absorbShieldActive)
        {
            animator.Flush();
            canRotate = true;
            MayWalk(true);
            this.StopCall(actionAnimTag);
            ClearDangerZones();
        }
        OnAttackStopped("Berserk");
        ST.ProjectileManager.KillOrbitsCastFrom(this);
        DelayedAction(AddOrbits, 1);
    }

    protected override void OnBossReset()
    {
        OnAttackStopped("Boss Reset");
        ST.ProjectileManager.OrNull()?.KillOrbitsCastFrom(this);
        absorbShieldCurrentLevel = 0;
        ResetAbsorbShield();
        if (stats.GetActualStatCapped(Stat.CurrentHp) > 0)
            foreach (var part in disableOnAbsorbShield.SelectMany(list => list.objects))
                part.Active = true;
    }

    protected override void Destroyed()
    {
        base.Destroyed();
        activeSeekingProjectiles.DestroyAll();
    }

    public override void OnAnimationEvent(string eventString)
    {
        base.OnAnimationEvent(eventString);
        if (eventString == "Walk" && engaged)
            ShowHeavyStep(footStepVfx, Transform.Position);
    }

    protected override void OnDeath() => ST.AudioManager.PlaySound("GravemawDeath");
}
