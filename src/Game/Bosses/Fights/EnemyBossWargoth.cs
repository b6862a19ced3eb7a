using System.Collections;
using System.Numerics;
using System.Runtime.CompilerServices;
using static Game.RectangularDangerZoneController;

namespace Game;

/// <summary>An empty suit of armor around a black sun. He spits at where the hero is heading, splits the ground, sends out orbs and drops rocks.</summary>
public partial class EnemyBossWargoth : EnemyBoss
{
    public enum Direction
    {
        Left,
        Right,
    }

    private const float ProjectileRadius = 3;
    private const float OrbRadius = 4;
    private const float OrbReached = 0.1f;

    /// <summary>Assumed speed of the boss's projectiles in units per second, used to predict where they meet the hero.</summary>
    private const float LeadSpeed = 20;

    private const float SlowTurning = 2;
    private const float Staring = 100, Glancing = 25;

    // Fractions (0 to 1) of the boss's damage: for a shockwave, for an orb, and for each time that a puddle or a void rock burns the hero.
    private const float ShockwaveShare = 0.35f, OrbShare = 0.5f, BurnShare = 0.35f;

    /// <summary>How long a shockwave deals damage, and how long it stays visible, in seconds.</summary>
    private const float ShockwaveHitSeconds = 0.1f, ShockwaveSeconds = 2.35f;

    public float voidBreathMinProjectileSpeed = 1.5f;
    public float voidBreathMaxProjectileSpeed = 3.85f;
    public float voidBreathDistForMaxSpeed = 25;
    public float shockwaveDuration = 0.15f;
    public int voidDischargeCountPerWave = 6;
    public float voidDischargeRange = 20;

    /// <summary>Degrees between the two waves of orbs while the boss is berserk.</summary>
    public float berserkRotationOffset = 30;

    public float voidDischargeMoveSpeed = 3;

    /// <summary>Shown when the boss slams the ground.</summary>
    public SceneObject groundSlamVfx = null!;

    public SceneObject voidBreathProjectileVfx = null!;
    public SceneObject voidBreathProjectileHitVfx = null!;

    /// <summary>Remains on the ground for a while where the boss's spit has landed.</summary>
    public SceneObject voidBreathGroundVfx = null!;

    public ParticleSystem? voidBreathMuzzleVfx;

    /// <summary>Turns the boss's head, a black sun, toward the hero.</summary>
    public HeadLook? lookAnimator;

    /// <summary>The shockwave. Its box collider determines the length and width of the danger zone.</summary>
    public TouchTriggerer shockwaveVfx = null!;

    public TouchTriggerer voidDischargeVfx = null!;

    [NotAuthored] public List<TouchTriggerer> activeTriggerers = [];
    [NotAuthored] public List<TouchTriggerer> activeVoidDischarges = [];
    [NotAuthored] public Routine? activeAttackRoutine;

    /// <summary>Width and length of the shockwave.</summary>
    [NotAuthored] public Vector2 shockwaveArea;

    /// <summary>Raised every frame during the fight.</summary>
    public Event OnUpdateTick = new();

    public bool performingAttack => activeAttackRoutine is { IsOver: false };

    protected override bool IsThreatening => performingAttack || activeVoidDischarges.Count > 0 || base.IsThreatening;

    private float voidBreathCastDuration => isBerserk ? 0.5f : 1;

    private float shockwaveCastDuration => isBerserk ? 1.5f : 2;

    public override IEnumerator Start()
    {
        staggerResistance = 0.6f;
        staggerDecaySpeed = 1.5f;
        defaultRotationSpeed = 2;
        var box = shockwaveVfx.Get<BoxCollider>()!;
        shockwaveArea = new(box.Size.X, box.Size.Z);
        return base.Start();
    }

    protected override void OnEngaged()
    {
        ST.AudioManager.PlaySound("WargothEngaged");
        Stare(Glancing);
    }

    private void Stare(float strength)
    {
        if (lookAnimator.Alive())
        {
            lookAnimator.Target = activeTarget.OrNull()?.centerTransform;
            lookAnimator.Strength = strength;
        }
    }

    protected override void OnUpdate()
    {
        OnUpdateTick.Raise();
        UseNearbyBallista();
        CheckForVoidShield();
    }

    protected override IEnumerator EngagedNormal() => Rotation(
        PerformVoidBreath, PerformVoidBreath, CutLeft, CutRight, PerformVoidBreath, PerformVoidBreath, PerformVoidDischarge, CutRight, CutLeft, PerformRampage);

    /// <summary>Runs the attacks of the berserk phase. The attacks start again without waiting for the last one to end.</summary>
    protected override IEnumerator EngagedBerserk() => Rotation(
        PerformVoidBreath, PerformVoidBreath, PerformVoidDischarge, CutLeft, CutLeft, PerformVoidDischarge, CutRight, CutLeft, PerformRampage, CutLeft);

    private IEnumerator Rotation(params Action[] attacks)
    {
        yield return Wait.EndOfFrame;
        for (int i = 0; i < attacks.Length; i++)
        {
            attacks[i]();
            if (isBerserk && i == attacks.Length - 1)
                break;
            while (performingAttack || !activeTarget.Alive() || activeTarget.isDead || isDisabled)
                yield return null;
            // Wait one frame between attacks, so that the boss can raise his shield.
            yield return null;
        }
        StartEngageRoutine();
    }

    private void CutLeft() => PerformShockwave(Direction.Left);

    private void CutRight() => PerformShockwave(Direction.Right);

    private void Begin(Func<IEnumerator> attack)
    {
        if (CanOperate && activeTarget.Alive() && !performingAttack)
            activeAttackRoutine = Run(attack());
    }

    public void OnAttackFinish() => animator.PlayAnim(defaultAnim, isForced: true, isCrossFade: true);

    public void OnAttackStopped(string cause)
    {
        activeAttackRoutine?.Stop();
        ST.ProjectileManager.OrNull()?.KillProjectilesCastFrom(this);
        ClearDangerZones();
    }

    public static List<Vector3> GetSpawnPositionsAroundPointInDirection(
        Vector3 point, int count, Vector3 direction, float fovAngle, float minRange, float maxRange) =>
        [.. Enumerable.Range(0, count).Select(_ => GetRandomSpawnPositionInDirection(point, direction, fovAngle, minRange, maxRange))];

    /// <summary>Returns random positions in front of the boss, within 60 degrees to either side.</summary>
    public List<Vector3> GetRandomSpawnPositionsAroundSelf(int count, float minRange, float maxRange) =>
        GetSpawnPositionsAroundPointInDirection(Transform.Position, count, Transform.Forward, 120, minRange, maxRange);

    /// <summary>Spits at where the hero is heading.</summary>
    public void PerformVoidBreath() => Begin(VoidBreath);

    private IEnumerator VoidBreath()
    {
        rotationSpeed = SlowTurning;
        canRotate = true;
        Stare(Staring);
        animator.PlayAnim("VoidBreath", isForced: true, isCrossFade: true);
        skin.OrNull()?.Kindle(voidBreathCastDuration + 0.25);
        int shots = isBerserk ? 3 : 1;
        yield return Wait.Seconds(voidBreathCastDuration);
        for (int i = 0; i < shots; i++)
        {
            animator.PlayAnim("VoidBreath_1", isSpammable: true, isForced: true);
            yield return Wait.Seconds(0.25f);
            Spit();
            yield return Wait.Seconds(0.5f);
        }
        Stare(Glancing);
        rotationSpeed = defaultRotationSpeed;
        OnAttackFinish();
    }

    private void Spit()
    {
        if (!activeTarget.Alive())
            return;
        voidBreathMuzzleVfx.OrNull()?.Play();
        var aim = GetPredictedPosition().WithY(activeTarget.Transform.Position.Y);
        float speed = voidBreathMinProjectileSpeed
            + Vector3.Distance(Transform.Position, aim) / voidBreathDistForMaxSpeed * (voidBreathMaxProjectileSpeed - voidBreathMinProjectileSpeed);
        TryLaunchProjectile(projectileSpawnPoints[0].Position, aim, speed, voidBreathProjectileVfx, voidBreathProjectileHitVfx, SetVoidBreathGroundTrap);
    }

    /// <summary>Returns the position where the hero will probably be when a projectile reaches him.</summary>
    public Vector3 GetPredictedPosition()
    {
        var position = activeTarget!.Transform.Position;
        return position + (activeTarget.rb.OrNull()?.Velocity ?? Vector3.Zero) * (Vector3.Distance(Transform.Position, position) / LeadSpeed);
    }

    public void SetVoidBreathGroundTrap(Vector3 pos)
    {
        if (!isDead)
            voidBreathGroundVfx.Instantiate(pos, Quaternion.Identity).Destroy(4);
    }

    /// <summary>Lobs a projectile at a position and shows a danger zone there.</summary>
    public void TryLaunchProjectile(
        Vector3 from, Vector3 targetPos, float travelSpeed, SceneObject projectileVfx, SceneObject? projectileHitVfx, Action<Vector3>? onHit = null)
    {
        // Show the danger zone until the projectile has landed.
        float flight = ProjectileManager.SecondsOfFlight(from, targetPos, travelSpeed);
        var mark = ShowDangerZoneCircle(targetPos, MathF.Max(2, flight), initialVal: 1, finalVal: ProjectileRadius * 2);
        WarningMark.SetSeconds(mark, ProjectileManager.SecondsOfFlight(from, targetPos, travelSpeed, touch: 1));
        ST.AudioManager.PlaySound("WargothProjectileSpawn");
        ST.ProjectileManager.AddGuidedProjectile(new(
            isGuided: false, projectileVfx, from, new(this, activeTarget!),
            (actors, position) =>
            {
                TryHit(actors.receiver, position, ProjectileRadius, projectileHitVfx, dangerZone: mark);
                onHit?.Invoke(position);
            },
            travelSpeed, arcHeight: 1.5f, nonGuidedTargetPosition: targetPos, easing: ZavikEase.OutQuad));
    }

    /// <summary>Deals damage to the target if it is close enough to the point of impact, and shows the hit effects.</summary>
    /// <param name="damage">Damage of the attack, or a negative number for his normal damage.</param>
    public void TryHit(
        QVActor? target, Vector3 hitPosition, float distance, SceneObject? projectileHitVfx = null, float damage = -1, SceneObject? dangerZone = null,
        [CallerMemberName] string attackName = "")
    {
        if (dangerZone.Alive())
            dangerZone.Destroy();
        if (!CanOperate || !target.Alive())
            return;
        if (Vector3.Distance(target.Transform.Position, hitPosition) <= distance)
            DealDamage(target, damage, attackName: attackName);
        if (projectileHitVfx is null)
            return;
        ST.AudioManager.PlaySound("WargothProjectileHit");
        ST.GameplayManager.ShowVfx(projectileHitVfx, hitPosition, Quaternion.Identity, 2.5f);
    }

    /// <summary>Splits the ground in front of the boss.</summary>
    public void PerformShockwave(Direction dir) => Begin(() => Shockwave(dir));

    private IEnumerator Shockwave(Direction dir)
    {
        canRotate = true;
        Stare(Staring);
        animator.PlayAnim($"AttackSlowMo_{dir}", isForced: true);
        skin.OrNull()?.Kindle(shockwaveCastDuration);
        var direction = (activeTarget!.Transform.Position - Transform.Position).Unit();
        var look = direction == Vector3.Zero ? Transform.Rotation : Rotations.Look(direction);
        SetRectDangerZone(Transform.Position, look, shockwaveCastDuration, shockwaveArea.Y, shockwaveArea.X);
        yield return Wait.Seconds(shockwaveCastDuration);
        canRotate = false;
        var wave = shockwaveVfx.Object.Instantiate(Transform.Position, look).Get<TouchTriggerer>()!;
        activeTriggerers.Add(wave);
        wave.Object.Destroy(ShockwaveSeconds);
        LookAtPos(Transform.Position + direction * shockwaveArea.Y);
        Stare(Glancing);
        rotationSpeed = defaultRotationSpeed;
        animator.PlayAnim($"Shockwave_{dir}", isForced: true);
        ST.AudioManager.PlaySound("WargothShockwave");
        ST.CameraManager.TriggerShake(CameraShake.Medium);
        wave.disableAfterTrigger = true;
        wave.OnTouchTriggered += OnShockwaveTouch;
        wave.CallAfter(() => wave.isDisabled = true, ShockwaveHitSeconds);
        yield return Wait.Seconds(shockwaveDuration);
        wave.OnTouchTriggered -= OnShockwaveTouch;
        yield return Wait.Seconds(0.2f);
        OnAttackFinish();
    }

    /// <summary>Shows a danger zone that moves with the boss, but keeps its direction.</summary>
    private void SetRectDangerZone(Vector3 position, Quaternion direction, float duration, float height, float width) => ShowDangerZoneRect(
        position, direction, duration, height, width, animatedSize: true, snapTo: Transform,
        snapOffset: new(0, 0.25f, 0), animationType: DangerZoneAnimationType.FadeOut);

    public void OnShockwaveTouch(QVActor actor)
    {
        if (actor.Object.IsHero())
            DealDamage(actor, GetDamage() * ShockwaveShare);
    }

    /// <summary>Sends orbs in all directions.</summary>
    public void PerformVoidDischarge() => Begin(VoidDischarge);

    private IEnumerator VoidDischarge()
    {
        animator.PlayAnim("VoidDischargeCast", isForced: true, isCrossFade: true);
        skin.OrNull()?.Kindle(2);
        yield return Wait.Seconds(1);
        animator.PlayAnim("VoidDischarge", isForced: true, isCrossFade: true);
        yield return Wait.Seconds(1);
        animator.PlayAnim(defaultAnim, isCrossFade: true);
        SlamGround();
        var forward = Transform.Forward;
        SendWave(forward);
        yield return Wait.Seconds(0.5f);
        if (isBerserk)
        {
            SendWave(forward.RotateVector(berserkRotationOffset));
            yield return Wait.Seconds(1);
        }
        OnAttackFinish();
    }

    private void SlamGround()
    {
        ST.GameplayManager.ShowVfx(groundSlamVfx, Transform.Position, Quaternion.Identity, 2.5f);
        ST.AudioManager.PlaySound("WargothHitGround");
        ST.CameraManager.TriggerShake(CameraShake.Medium);
    }

    private void SendWave(Vector3 forward)
    {
        for (int i = 0; i < voidDischargeCountPerWave; i++)
            SendVoidDischarge(Transform.Position, forward, i, voidDischargeCountPerWave);
    }

    public void SendVoidDischarge(Vector3 spawnPos, Vector3 initialDir, int index, int totalCount)
    {
        if (!activeTarget.Alive())
            return;
        var start = spawnPos.WithY(activeTarget.Transform.Position.Y);
        var end = start + initialDir.RotateVector(360f / totalCount * index) * voidDischargeRange;
        var orb = voidDischargeVfx.Object.Instantiate(start, voidDischargeVfx.Transform.Rotation).Get<TouchTriggerer>()!;
        orb.disableAfterTrigger = true;
        orb.OnTouchTriggeredWithSelf += OnVoidDischargeTouchTriggered;
        activeVoidDischarges.Add(orb);
        OnUpdateTick += Fly;

        void Fly()
        {
            if (orb.Alive() && orb.Object.Active)
            {
                var position = orb.Transform.Position;
                var rest = end - position;
                orb.Transform.Position = position + rest.ClampLength(voidDischargeMoveSpeed * Time.Step);
                if (Vector3.Distance(orb.Transform.Position, end) > OrbReached)
                    return;
                TryHit(
                    activeTarget, end, OrbRadius, voidBreathProjectileHitVfx, GetDamage() * OrbShare, attackName: nameof(OnVoidDischargeTouchTriggered));
            }
            OnUpdateTick -= Fly;
            activeVoidDischarges.Remove(orb);
            if (orb.Alive())
                orb.Object.Destroy();
        }
    }

    public void OnVoidDischargeTouchTriggered(QVActor actor, TouchTriggerer orb)
    {
        if (!CanOperate || actor.team != CharacterTeam.Player)
            return;
        ST.AudioManager.PlaySound("WargothProjectileHit");
        orb.OnTouchTriggeredWithSelf -= OnVoidDischargeTouchTriggered;
        ST.GameplayManager.ShowVfx(voidBreathProjectileHitVfx, orb.Transform.Position, Quaternion.Identity, 2.5f);
        DealDamage(actor, GetDamage() * OrbShare, triggerEvent: false);
        orb.Object.Active = false;
    }

    protected override void OnBerserk()
    {
        skin.OrNull()?.ShowGloss(true);
        OnAttackStopped("Berserk");
    }

    protected override void OnBossReset()
    {
        immunity.Set(this, false);
        skin.OrNull()?.ShowGloss(false);
        ClearArena();
        HolyRockBuff(false);
        OnUpdateTick.Clear();
        voidShieldCurrentLevel = 0;
        ResetVoidShield();
    }

    /// <summary>Removes everything that the boss's attacks have left in the arena. A stagger doesn't remove it.</summary>
    private void ClearArena()
    {
        Shrink(activeEntities);
        voidRockTriggers.Clear();
        activeTriggerers.DestroyAll();
        Shrink(activeHolyRocks.ConvertAll(rock => rock.Transform));
        activeHolyRocks.Clear();
        buffApplyingHolyRocks.Clear();
        activeVoidDischarges.DestroyAll();
    }

    protected override void Destroyed()
    {
        base.Destroyed();
        ClearArena();
        ballistaTriggerers.DestroyAll();
    }

    protected override void OnDeath() => ST.AudioManager.PlaySound("WargothDead");
}
