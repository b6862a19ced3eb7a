using System.Collections;
using System.Numerics;
using System.Runtime.CompilerServices;

namespace Game;

/// <summary>
/// Base of all bosses: engagement, rotations, berserk, stagger, reset, rewards. A fight brings the rotations and answers the hooks.
/// </summary>
public partial class EnemyBoss : Enemy
{
    /// <summary>Delayed calls of any fight: a stagger and a reset cancel them.</summary>
    protected const int FightCalls = 31312828;

    /// <summary>Id of the tweens that move a boss: a stagger and a reset stop them.</summary>
    protected const string BossTransform = "BossTransform";

    /// <summary>Whoever is so deep under the land has fallen through it, and nobody could end his fight.</summary>
    private const float Lost = 12;

    /// <summary>Whoever has sunk so deep while he slept could not be struck any more.</summary>
    private const float Sunk = 0.5f;

    private const string PathCall = "BossPaths";

    private const float BerserkShare = 0.5f;

    /// <summary>Squared: where a boss that gave up would be gone for good.</summary>
    private const float NeverResets = 1_000_000;
    private const float DegreesPerTurning = 36;

    /// <summary>Size compared with the usual cast bar above a head.</summary>
    private const float CastBarSize = 1.45f;

    public ParticleSystem? berserkVfx;

    /// <summary>The music of the fight comes from its event.</summary>
    public bool isEventBoss;

    public SeasonalEventType seasonalEventType;

    /// <summary>Played after a stagger and a reset.</summary>
    public string defaultAnim = "Idle";

    public string staggerAnim = "Stun";
    public bool playIdleAfterStagger = true;

    /// <summary>Share of a hit that fills the stagger meter.</summary>
    public float staggerResistance = 0.95f;

    public float damageMultiplier = 1;
    public float staggerDecaySpeed = 1.15f;

    /// <summary>Squared, from the place of birth.</summary>
    public float resetDistance = 1800;

    public float defaultRotationSpeed = 15;

    /// <summary>The victory is seen from so many times the usual distance.</summary>
    public float victoryDistance = 1;

    /// <summary>The land thanks for its end.</summary>
    public SceneObject? peaceVfx;

    /// <summary>Armour that it wears only at this place.</summary>
    [NotAuthored] public float localArmor;

    /// <summary>What his bar says instead of his level; 0: that one.</summary>
    [NotAuthored] public int shownLevel;

    /// <summary>Shows on the body what the boss is up to.</summary>
    [NotAuthored] public BossSkin? skin;

    private const string SleepClip = "Sleep";

    /// <summary>Height of who lies, of who stands.</summary>
    private const float LyingShare = 0.6f;

    private BossDisguise? disguise;
    private SceneObject? sleepMark;
    private bool isNearReset;

    [NotAuthored] public float rotationSpeed;
    [NotAuthored] public bool canRotate;
    [NotAuthored] public bool engaged;
    [NotAuthored] public Vector3 birthPosition;
    [NotAuthored] public Quaternion birthRotation;
    [NotAuthored] public bool resetting;

    /// <summary>Marks on the ground that go with a stagger or a reset.</summary>
    [NotAuthored] public List<SceneObject> dangerZones = [];

    /// <summary>Tag of this boss's own delayed calls.</summary>
    [NotAuthored] public string actionAnimTag = "";

    /// <summary>What its attacks have made and a stagger or a reset takes away.</summary>
    [NotAuthored] public List<SceneObject> activeObjectsTiedToBoss = [];

    [NotAuthored] public bool bossDisabledForRaid;
    [NotAuthored] public bool isBerserk;
    [NotAuthored] public Routine? activeEngageRoutine;

    /// <summary>Refuses forced staggers.</summary>
    [NotAuthored] public bool stunImmune;

    /// <summary>Raised by fights when something great begins.</summary>
    [NotAuthored] public Action? OnBigAbility;

    // Hooks for the fights. `OnDeath` hides the enemy's list of listeners of the same name, which everybody outside this class still sees.

    protected new virtual void OnDeath() { }

    /// <summary>Every frame of the fight.</summary>
    protected virtual void OnUpdate() { }

    protected virtual void OnStaggerFinished() { }

    protected virtual void OnEngaged() { }

    protected virtual void OnBossReset() { }

    protected virtual void OnStaggered() { }

    protected virtual void OnBerserk() { }

    /// <summary>The attacks in their order; ends by beginning anew with <see cref="StartEngageRoutine"/>, as <see cref="InTurn"/> does.</summary>
    protected virtual IEnumerator EngagedNormal()
    {
        yield break;
    }

    /// <inheritdoc cref="EngagedNormal"/>
    protected virtual IEnumerator EngagedBerserk()
    {
        yield break;
    }

    /// <summary>Hits cost a shield, not the boss.</summary>
    public virtual bool IsShieldUp => false;

    /// <summary>The next attack has to wait, whatever its pause.</summary>
    protected virtual bool IsBusy => false;

    /// <summary>Squared.</summary>
    public float GetResetDistance() => ST.GameplayManager.Rules.bossReach is { } share ? resetDistance * share : NeverResets;

    /// <summary>Milder attacks.</summary>
    public bool isEasyMode => ST.GameplayManager.ActiveMode?.IsEasy == true;

    public string bossName => EnemyManager.GetEnemyName(type, 1);

    public bool isWorldBoss => spawner.Alive();

    public GameMode ActiveGameMode => ST.GameplayManager.gameMode;

    public float playerLuck => ST.GameplayManager.player.stats.GetActualStatCapped(Stat.Luck);

    public override float OnGetDamage() => stats.GetActualStatCapped(Stat.AllDamage) * damageMultiplier * localBlows;

    public void SetImmune(bool active) => isImmune = active;

    protected override void Created()
    {
        actionAnimTag = Guid.NewGuid().ToString();
        base.Created();
        // Most bosses turn on the spot. A fight that walks lets the agent move.
        if (pathfinder.Alive())
            pathfinder.MayMove = pathfinder.Enabled = false;
        skin = GetInChildren<BossSkin>();
        disguise = Get<BossDisguise>();
    }

    public override IEnumerator Start()
    {
        isSpecialEffectHit = true;
        (canRotate, rotationSpeed, currentStagger) = (false, defaultRotationSpeed, 0);
        Run(base.Start());
        yield return Wait.EndOfFrame;
        (birthPosition, birthRotation) = (Transform.Position, Transform.Rotation);
        // Some are struck, and so in a fight, before they get here.
        if (!engaged)
            Rest();
    }

    protected override void Activated()
    {
        base.Activated();
        if (!engaged)
            Rest();
    }

    /// <summary>Lies or stands there until somebody comes.</summary>
    private void Rest()
    {
        animator.PlayAnim(animationName_Idle, isForced: true);
        skin.OrNull()?.Cool();
        if (ActiveGameMode == GameMode.OpenWorld)
            disguise.OrNull()?.PutOn();
        else if (animationName_Idle == SleepClip && ST.GameplayManager.Rules.bossWaits)
            ShowSleep();
    }

    /// <summary>Nobody shall take it for dead.</summary>
    private void ShowSleep()
    {
        if (sleepMark.Alive())
            return;
        var above = Vector3.UnitY * ((rendererComponent.OrNull()?.RestingBounds.Size.Y ?? 0) * LyingShare);
        if (ST.ContentManager.InstantiatePrefabNonAsync("BossAsleep", Transform.Position + above, Quaternion.Identity, Transform) is not { } mark)
            return;
        sleepMark = mark;
        mark.GetInChildren<WorldLabel>()?.Text = ST.Text("boss_asleep");
    }

    /// <summary>Begins the fight, always against the hero, unless whoever asks stands too far away.</summary>
    public override void InCombat(QVActor? damager, bool alsopullCloseEnemies)
    {
        var hero = ST.GameplayManager.player;
        if (damager.Alive() && IsOutOfReach(damager)
            || engaged || isDisabled || !Object.ActiveInHierarchy || !hero.Alive() || hero.isDead || bossDisabledForRaid)
            return;
        if (pathfinder.Alive())
            pathfinder.Enabled = true;
        engaged = true;
        waitedInVain = 0;
        BeginToEndure(hero);
        StandOnGround();
        base.InCombat(damager, false);
        activeTarget = hero;
        StartEngageRoutine();
        skin.OrNull()?.Calm();
        disguise.OrNull()?.ThrowOff();
        sleepMark.OrNull()?.Destroy();
        OnEngaged();
        SetPace(1);
        ST.GameplayManager.SetBossHealthBar(this);
    }

    /// <summary>Whoever has appeared inside the sleeping boss has pushed it up.</summary>
    private void StandOnGround()
    {
        var place = Transform.Position;
        if (place.Y <= birthPosition.Y || birthRotation == default)
            return;
        Transform.Position = place.WithY(birthPosition.Y);
        if (rb.Alive())
            (rb.Position, rb.Velocity) = (Transform.Position, Vector3.Zero);
    }

    private bool IsOutOfReach(QVActor actor) => Vector3.DistanceSquared(birthPosition, actor.Transform.Position) > GetResetDistance();

    protected override void Frame()
    {
        if (!engaged && !isDead && birthRotation != default && birthPosition.Y - Transform.Position.Y > Sunk)
            GoHome();
        if (bossDisabledForRaid || !engaged || !activeTarget.Alive())
            return;
        DecayStagger();
        GrowTired();
        if (Terrain.HeightAt(Transform.Position) is var land && land - Transform.Position.Y > Lost)
            Transform.Position = Transform.Position.WithY(land);
        bool isWon = activeTarget.isDead && ActiveGameMode == GameMode.OpenWorld;
        if (isWorldBoss && !isWon)
            WarnOfReset();
        TellOfReach();
        if (isWon || IsOutOfReach(activeTarget))
        {
            if (isWorldBoss && activeTarget.isDead)
                CountDefeat();
            ResetBoss(false);
        }
        OnUpdate();
    }

    /// <summary>Who goes a few steps farther ends the fight: he shall know it before.</summary>
    private void WarnOfReset()
    {
        const float near = 0.75f, away = 0.6f;
        bool wasNear = isNearReset;
        isNearReset = Vector3.DistanceSquared(birthPosition, activeTarget!.Transform.Position) > GetResetDistance() * (wasNear ? away : near);
        if (isNearReset && !wasNear)
            Warn(ST.Text("boss_gives_up", bossName));
    }

    protected override void FixedFrame()
    {
        // It stands firm: neither a slope at which its way ends nor whoever runs into it gives it any speed.
        if (rb.Alive())
            rb.Velocity = new(0, MathF.Min(rb.Velocity.Y, 0), 0);
        if (!engaged || !canRotate || !CanOperate || !activeTarget.Alive() || pathfinder.Alive() && pathfinder.MayMove && !pathfinder.Arrived)
            return;
        var way = activeTarget.Transform.Position - Transform.Position;
        if (way == Vector3.Zero)
            return;
        var turn = Quaternion.Lerp(Transform.Rotation, Rotations.Look(way), Math.Clamp(rotationSpeed * Time.FixedStep, 0, 1));
        if (rb.Alive())
            rb.TurnTo(turn);
        Transform.Rotation = turn;
    }

    public override void OnTakeDamage(QVActor? damager, float amount, DamageInfo? damageInfo)
    {
        if (bossDisabledForRaid || (activeTarget.Alive() ? activeTarget.isDead : engaged))
            return;
        base.OnTakeDamage(damager, amount, damageInfo);
        if (!isBerserk && !isStaggered && stats.GetActualStatCapped(Stat.CurrentHp) / stats.GetActualStatCapped(Stat.MaxHp) < BerserkShare)
            TurnBerserk();
        GainStagger(amount);
        LeaveGlobes();
    }

    /// <summary>The other rotation, from its first attack on.</summary>
    public void TurnBerserk()
    {
        StopAllRoutines();
        isBerserk = true;
        berserkVfx.OrNull()?.Play();
        skin.OrNull()?.ShowFury(true);
        skin.OrNull()?.Calm();
        StartEngageRoutine();
        OnBerserk();
    }

    // Rotations.

    /// <summary>The attacks of the present phase from the first on.</summary>
    public void StartEngageRoutine()
    {
        activeEngageRoutine?.Stop();
        activeEngageRoutine = engaged ? Run(isBerserk ? EngagedBerserk() : EngagedNormal()) : null;
    }

    /// <summary>A whole rotation: each attack with the pause after it, and then from the beginning.</summary>
    protected IEnumerator InTurn(params (Action Attack, float Pause)[] steps)
    {
        foreach (var (attack, pause) in steps)
        {
            attack();
            yield return WaitIfTargetValid(pause);
        }
        StartEngageRoutine();
    }

    /// <summary>There is somebody to fight.</summary>
    protected bool IsTargetValid => activeTarget.Alive() && !activeTarget.isDead && activeTarget is not PlayerController { playerReviving: true };

    /// <summary>He lies there, and does not rise yet.</summary>
    protected bool IsTargetFallen => activeTarget is PlayerController { isDead: true, playerReviving: false };

    /// <summary>A pause between attacks. It begins only when there is somebody to fight.</summary>
    protected IEnumerator WaitIfTargetValid(float seconds)
    {
        while (!IsTargetValid || IsBusy)
            yield return null;
        restsUntil = Time.Now + seconds;
        yield return Wait.Seconds(seconds);
    }

    /// <summary>A call that a stagger or a reset cancels.</summary>
    public void DelayedAction(Action? action, float delay) => this.CallAfterStringTag(action, delay, actionAnimTag);

    /// <summary>Something of the boss has landed.</summary>
    public void TryProjectileHit(
        ProjectileActors actors, Vector3 hitPosition, float hitRadius, SceneObject? hitVfx = null, SceneObject? dangerZone = null, string? audioOnHit = null,
        [CallerMemberName] string blow = "")
    {
        if (dangerZone.Alive())
            dangerZone.Destroy();
        if (!CanOperate || !actors.caster.Alive() || !actors.receiver.Alive())
            return;
        if (Vector3.Distance(actors.receiver.Transform.Position, hitPosition) <= hitRadius)
            DealDamage(actors.receiver, blow: blow);
        if (!string.IsNullOrEmpty(audioOnHit))
            ST.AudioManager.PlaySound(audioOnHit);
        if (hitVfx is not null)
            ST.GameplayManager.ShowVfx(hitVfx, hitPosition, hitVfx.Transform.Rotation, 2.5f);
    }

    /// <summary>Sets the speed of its clips.</summary>
    protected void SetPace(float speed)
    {
        if (animator.animatorComponent.Alive())
            animator.animatorComponent.Speed = speed;
    }

    /// <summary>Tells before his feet what he is about to do. The fight ends it.</summary>
    protected GenericCastBar ShowCast(string text, Color color1, Color color2, float seconds, int dots = 0, bool fillWithTime = true)
    {
        var bar = ST.UIManager.CreateCastBar(Transform, new(0, -1, 0), text, color1, color2, seconds, dots: dots, fillWithTime: fillWithTime);
        bar.Transform.LocalScale *= CastBarSize;
        return bar;
    }

    protected static void EndCastBar(ref GenericCastBar? bar)
    {
        if (bar.Alive())
            bar.Object.Destroy();
        bar = null;
    }

    // Bosses that walk.

    /// <summary>How it goes after the hero.</summary>
    /// <param name="turning">Share of a turn that is done within a second; 10 is swift.</param>
    protected void SetWalk(float speed, float turning, float stopDistance)
    {
        if (pathfinder.Alive())
            (pathfinder.MaxSpeed, pathfinder.TurnSpeed, pathfinder.StopDistance) = (speed, turning * DegreesPerTurning, stopDistance);
    }

    protected void MayWalk(bool on)
    {
        if (pathfinder.Alive())
            pathfinder.MayMove = on;
    }

    /// <summary>Lets paths be searched anew around what stands there now, once for all changes of a moment.</summary>
    protected void FindWaysAnew() => this.OnceSoon(PathCall, () => PathService.Active?.Grid?.Scan());

    protected bool HasArrived => pathfinder is { Arrived: true, MayMove: true };

    /// <summary>Upright, towards a place.</summary>
    protected Quaternion GetLookAtRotation(Vector3 pos)
    {
        var way = (pos - Transform.Position).Flat();
        return way == Vector3.Zero ? Transform.Rotation : Rotations.Look(way);
    }

    /// <summary>Turns to a place at once.</summary>
    protected void LookAtPos(Vector3 pos)
    {
        Transform.Rotation = GetLookAtRotation(pos);
        if (rb.Alive())
            rb.Rotation = Transform.Rotation;
    }

    /// <summary>A place on a ring around a point, or on a part of it.</summary>
    /// <param name="halfFovAngle">To either side, in radians.</param>
    /// <param name="baseAngle">Of the middle: atan2 of z and x.</param>
    public static Vector3 GetRandomSpawnPosition(Vector3 point, float halfFovAngle, float baseAngle, float minRange, float maxRange)
    {
        var (sin, cos) = MathF.SinCos(baseAngle + Rng.Between(-halfFovAngle, halfFovAngle));
        return point + new Vector3(cos, 0, sin) * Rng.Between(minRange, maxRange);
    }

    /// <inheritdoc cref="GetRandomSpawnPosition"/>
    /// <param name="fovAngle">The whole part, in degrees.</param>
    public static Vector3 GetRandomSpawnPositionInDirection(Vector3 point, Vector3 direction, float fovAngle, float minRange, float maxRange) =>
        GetRandomSpawnPosition(point, float.DegreesToRadians(fovAngle / 2), MathF.Atan2(direction.Z, direction.X), minRange, maxRange);

    /// <summary>Goes where the hero is, and stands before him. Whom it has struck down it leaves alone.</summary>
    protected void FollowTarget(string stand, string walk)
    {
        if (!pathfinder.Alive())
            return;
        pathfinder.Destination = (IsTargetFallen ? this : activeTarget!).Transform.Position;
        if (pathfinder.MayMove)
            animator.PlayAnim(pathfinder.Arrived ? stand : walk, isCrossFade: true);
    }

    /// <summary>A step that is felt.</summary>
    protected void Tread(SceneObject vfx, Vector3 place, float size = 1)
    {
        ST.GameplayManager.ShowVfx(vfx, place, Transform.Rotation, 2, size);
        ST.AudioManager.PlaySound("StompFootStep");
        ST.CameraManager.TriggerShake(CameraShake.Small);
    }

    /// <summary>Its rings run as soon as they are shown; left there they would run again with every return of the boss.</summary>
    protected void ShowBlast(ParticleSystem? blast)
    {
        if (blast.OrNull()?.Object is not { } shown)
            return;
        shown.Active = true;
        this.CallAfter(() => shown.Active = false, 1.5f);
    }

    /// <summary>Calls to the hero, in red.</summary>
    protected AnimatedNotification? Warn(string text, float seconds = 2.5f) => ST.UIManager.ShowBossCall(text, ST.Bad, seconds);

    /// <summary>Says something.</summary>
    protected void Say(string text, Color color) => ST.UIManager.ShowBossCall($"{bossName}: {text}", color, 3);
}
