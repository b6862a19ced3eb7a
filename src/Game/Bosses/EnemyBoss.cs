using System.Collections;
using System.Numerics;
using System.Runtime.CompilerServices;

namespace Game;

/// <summary>
/// Base class of all bosses. It handles the start of a fight, the berserk phase, staggers, resets and rewards. Subclasses define the attacks and override
/// hooks.
/// </summary>
public partial class EnemyBoss : Enemy
{
    /// <summary>Tag of delayed calls that belong to the fight. A stagger or a reset cancels them.</summary>
    protected const int FightCalls = 31312828;

    /// <summary>Id of tweens that move a boss. A stagger or a reset stops them.</summary>
    protected const string BossTransform = "BossTransform";

    /// <summary>
    /// Depth below the terrain at which a boss is moved back up during a fight. Otherwise the hero couldn't reach a boss that has fallen through the ground.
    /// </summary>
    private const float FallDepth = 12;

    /// <summary>Depth below its birth position at which a boss that isn't fighting is moved back. Otherwise the hero could no longer hit it.</summary>
    private const float SinkDepth = 0.5f;

    private const float BerserkShare = 0.5f;

    /// <summary>Squared reset distance in game modes where bosses never give up.</summary>
    private const float NeverResets = 1_000_000;
    private const float DegreesPerTenthTurn = 36;

    /// <summary>Scale of a boss's cast bar compared to normal ones.</summary>
    private const float CastBarSize = 1.45f;

    public ParticleSystem? berserkVfx;

    /// <summary>Whether the fight has the music of a seasonal event.</summary>
    public bool isEventBoss;

    public SeasonalEventType seasonalEventType;

    /// <summary>Clip that is played after a stagger and after a reset.</summary>
    public string defaultAnim = "Idle";

    public string staggerAnim = "Stun";
    public bool playIdleAfterStagger = true;

    /// <summary>Factor for how much hits fill the stagger meter. At 0, hits can't stagger the boss.</summary>
    public float staggerResistance = 0.95f;

    public float damageMultiplier = 1;
    public float staggerDecaySpeed = 1.15f;

    /// <summary>Squared distance from its birth position at which the boss gives up.</summary>
    public float resetDistance = 1800;

    public float defaultRotationSpeed = 15;

    /// <summary>Factor for the distance of the camera in the victory scene.</summary>
    public float victoryDistance = 1;

    /// <summary>Shown around the boss when it has died.</summary>
    public SceneObject? peaceVfx;

    /// <summary>Additional armor, set by the boss's world or game mode.</summary>
    [NotAuthored] public float localArmor;

    /// <summary>Level that the health bar shows, or 0 for the boss's own level.</summary>
    [NotAuthored] public int shownLevel;

    /// <summary>Shows the boss's state on its body. Null if its model doesn't support this.</summary>
    [NotAuthored] public BossSkin? skin;

    private const string SleepClip = "Sleep";

    /// <summary>Height of a sleeping boss as a fraction of its standing height.</summary>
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

    /// <summary>Tag of the delayed calls made by <see cref="DelayedAction"/>.</summary>
    [NotAuthored] public string actionAnimTag = "";

    /// <summary>Objects created by attacks. A stagger or a reset removes them.</summary>
    [NotAuthored] public List<SceneObject> activeObjectsTiedToBoss = [];

    [NotAuthored] public bool bossDisabledForRaid;
    [NotAuthored] public bool isBerserk;
    [NotAuthored] public Routine? activeEngageRoutine;

    /// <summary>Whether forced staggers have no effect.</summary>
    [NotAuthored] public bool stunImmune;

    /// <summary>Raised when the boss starts one of its most powerful abilities.</summary>
    public Event OnBigAbility = new();

    // Hooks for subclasses. `OnDeath` hides the enemy's event of the same name, which other classes can still use.

    protected new virtual void OnDeath() { }

    /// <summary>Called every frame during the fight.</summary>
    protected virtual void OnUpdate() { }

    protected virtual void OnStaggerFinished() { }

    protected virtual void OnEngaged() { }

    protected virtual void OnBossReset() { }

    protected virtual void OnStaggered() { }

    protected virtual void OnBerserk() { }

    /// <summary>Runs the attacks one after another. Must end with <see cref="StartEngageRoutine"/> to start again, as <see cref="InTurn"/> does.</summary>
    protected virtual IEnumerator EngagedNormal()
    {
        yield break;
    }

    /// <inheritdoc cref="EngagedNormal"/>
    protected virtual IEnumerator EngagedBerserk()
    {
        yield break;
    }

    /// <summary>Whether hits damage a shield instead of the boss.</summary>
    public virtual bool IsShieldUp => false;

    /// <summary>Whether the boss is busy with an attack. The pause before the next one only starts when this is false.</summary>
    protected virtual bool IsBusy => false;

    /// <summary>Visual effect of each step while the boss runs, or null if his steps don't shake the ground.</summary>
    protected virtual SceneObject? RunStepVfx => null;

    /// <summary>Returns the squared distance from the birth position at which the boss gives up in the current game mode.</summary>
    public float GetResetDistance() => ST.GameplayManager.Rules.bossReach is { } share ? resetDistance * share : NeverResets;

    /// <summary>Whether the current game mode makes the fight easier.</summary>
    public bool isEasyMode => ST.GameplayManager.ActiveMode?.IsEasy == true;

    public string bossName => EnemyManager.GetEnemyName(type, 1);

    public bool isWorldBoss => spawner.Alive();

    public GameMode ActiveGameMode => ST.GameplayManager.gameMode;

    public float playerLuck => ST.GameplayManager.player.stats.GetActualStatCapped(Stat.Luck);

    public override float OnGetDamage() => stats.GetActualStatCapped(Stat.AllDamage) * damageMultiplier * localDamage;

    public void SetImmune(bool active) => immunity.Set(this, active);

    protected override void Created()
    {
        actionAnimTag = Guid.NewGuid().ToString();
        base.Created();
        // Most bosses only turn in place. Subclasses that walk call `MayWalk`.
        if (pathfinder.Alive())
            pathfinder.MayMove = pathfinder.Enabled = false;
        skin = GetInChildren<BossSkin>();
        disguise = Get<BossDisguise>();
        // Otherwise a boss would still be in a pose of the last fight when it returns after a reset.
        if (GetInChildren<Animator>() is { } body)
        {
            body.StartState = animationName_Idle;
            body.RestartsWhenShown = true;
        }
    }

    public override IEnumerator Start()
    {
        isSpecialEffectHit = true;
        canRotate = false;
        rotationSpeed = defaultRotationSpeed;
        currentStagger = 0;
        Run(base.Start());
        yield return Wait.EndOfFrame;
        (birthPosition, birthRotation) = (Transform.Position, Transform.Rotation);
        // The fight may already have started.
        if (!engaged)
            Rest();
    }

    protected override void Activated()
    {
        base.Activated();
        if (!engaged)
            Rest();
        if (hasLeft)
            ShowSmoke();
        hasLeft = false;
    }

    /// <summary>Shows the boss asleep or standing idle until the fight starts.</summary>
    private void Rest()
    {
        animator.PlayAnim(animationName_Idle, isForced: true);
        skin.OrNull()?.Cool();
        if (ActiveGameMode == GameMode.OpenWorld)
            disguise.OrNull()?.PutOn();
        else if (animationName_Idle == SleepClip && ST.GameplayManager.Rules.bossWaits)
            ShowSleep();
    }

    /// <summary>Shows that the boss is asleep. Otherwise players would think it was dead.</summary>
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

    /// <summary>Starts the fight against the hero, even if a follower has hit the boss. Does nothing if <paramref name="damager"/> is too far away.</summary>
    public override void InCombat(QVActor? damager, bool alsopullCloseEnemies)
    {
        var hero = ST.GameplayManager.player;
        if (damager.Alive() && IsOutOfReach(damager)
            || engaged || isDisabled || !Object.ActiveInHierarchy || !hero.Alive() || hero.isDead || bossDisabledForRaid)
            return;
        if (pathfinder.Alive())
            pathfinder.Enabled = true;
        engaged = true;
        outOfRangeSeconds = 0;
        StartEndurance(hero);
        StandOnGround();
        base.InCombat(damager, alsopullCloseEnemies: false);
        // Otherwise, if the hero is immune at the moment, a boss that has just spawned would go back to sleep during the fight.
        state = EnemyState.Combat;
        activeTarget = hero;
        // Visible until the boss's first movement. Otherwise it would sleep until then.
        if (animationName_Idle == SleepClip)
            animator.PlayAnim(animationName_Spawn, isForced: true, isCrossFade: true);
        StartEngageRoutine();
        skin.OrNull()?.Calm();
        disguise.OrNull()?.ThrowOff();
        sleepMark.OrNull()?.Destroy();
        OnEngaged();
        SetPace(1);
        ST.GameplayManager.SetBossHealthBar(this);
    }

    /// <summary>Moves the boss back to the ground if a hero who appeared inside it has pushed it up.</summary>
    private void StandOnGround()
    {
        var position = Transform.Position;
        if (position.Y <= birthPosition.Y || birthRotation == default)
            return;
        Transform.Position = position.WithY(birthPosition.Y);
        if (rb.Alive())
        {
            rb.Position = Transform.Position;
            rb.Velocity = Vector3.Zero;
        }
    }

    private bool IsOutOfReach(QVActor actor) => Vector3.DistanceSquared(birthPosition, actor.Transform.Position) > GetResetDistance();

    protected override void Frame()
    {
        if (!engaged && !isDead && birthRotation != default && birthPosition.Y - Transform.Position.Y > SinkDepth)
            GoHome();
        if (bossDisabledForRaid || !engaged || !activeTarget.Alive())
            return;
        DecayStagger();
        UpdateEndurance();
        if (Terrain.HeightAt(Transform.Position) is var land && land - Transform.Position.Y > FallDepth)
            Transform.Position = Transform.Position.WithY(land);
        bool isWon = activeTarget.isDead && ActiveGameMode == GameMode.OpenWorld;
        if (isWorldBoss && !isWon)
            WarnOfReset();
        ShowRangeHint();
        if (isWon || IsOutOfReach(activeTarget))
        {
            if (isWorldBoss && activeTarget.isDead)
                CountDefeat();
            ResetBoss(dead: false);
        }
        OnUpdate();
    }

    /// <summary>Warns the hero when he is about to leave the area of the fight.</summary>
    private void WarnOfReset()
    {
        const float warnShare = 0.75f, endShare = 0.6f;
        bool wasNear = isNearReset;
        isNearReset = Vector3.DistanceSquared(birthPosition, activeTarget!.Transform.Position) > GetResetDistance() * (wasNear ? endShare : warnShare);
        if (isNearReset && !wasNear)
            Warn(ST.Text("boss_gives_up", bossName));
    }

    protected override void FixedFrame()
    {
        // Bosses don't slide down slopes, and other actors can't push them.
        if (rb.Alive())
            rb.Velocity = new(0, MathF.Min(rb.Velocity.Y, 0), 0);
        if (!engaged || !canRotate || !CanOperate || !activeTarget.Alive() || pathfinder.Alive() && pathfinder.CanMove && !pathfinder.Arrived)
            return;
        var direction = activeTarget.Transform.Position - Transform.Position;
        if (direction == Vector3.Zero)
            return;
        var rotation = Quaternion.Lerp(Transform.Rotation, Rotations.Look(direction), Math.Clamp(rotationSpeed * Time.FixedStep, 0, 1));
        if (rb.Alive())
            rb.TurnTo(rotation);
        Transform.Rotation = rotation;
    }

    public override void OnTakeDamage(QVActor? damager, float amount, DamageInfo? damageInfo)
    {
        if (bossDisabledForRaid || (activeTarget.Alive() ? activeTarget.isDead : engaged))
            return;
        base.OnTakeDamage(damager, amount, damageInfo);
        if (!isBerserk && !isStaggered && stats.GetActualStatCapped(Stat.CurrentHp) / stats.GetActualStatCapped(Stat.MaxHp) < BerserkShare)
            TurnBerserk();
        GainStagger(amount);
        DropGlobes();
    }

    /// <summary>Starts the berserk phase with the first attack of its rotation.</summary>
    public void TurnBerserk()
    {
        StopAllRoutines();
        isBerserk = true;
        berserkVfx.OrNull()?.Play();
        skin.OrNull()?.ShowBerserk(true);
        skin.OrNull()?.Calm();
        StartEngageRoutine();
        OnBerserk();
    }

    /// <summary>Starts the attacks of the current phase from the first one.</summary>
    public void StartEngageRoutine()
    {
        activeEngageRoutine?.Stop();
        activeEngageRoutine = engaged ? Run(isBerserk ? EngagedBerserk() : EngagedNormal()) : null;
    }

    /// <summary>Runs the given attacks, each followed by its pause, and then starts again. Skips an attack if the boss can't act or has no target.</summary>
    protected IEnumerator InTurn(params (Action Attack, float Pause)[] steps)
    {
        foreach (var (attack, pause) in steps)
        {
            if (CanOperate && activeTarget.Alive())
                attack();
            yield return WaitIfTargetValid(pause);
        }
        StartEngageRoutine();
    }

    /// <summary>Whether the boss has a living target that isn't being revived.</summary>
    protected bool IsTargetValid => activeTarget.Alive() && !activeTarget.isDead && activeTarget is not PlayerController { playerReviving: true };

    /// <summary>Whether the hero is dead and not being revived.</summary>
    protected bool IsTargetFallen => activeTarget is PlayerController { isDead: true, playerReviving: false };

    /// <summary>Waits between attacks. The time only starts when the boss has a living target and isn't busy.</summary>
    protected IEnumerator WaitIfTargetValid(float seconds)
    {
        while (!IsTargetValid || IsBusy)
            yield return null;
        pauseEnd = Time.Now + seconds;
        yield return Wait.Seconds(seconds);
    }

    /// <summary>Runs an action after a delay, unless a stagger or a reset cancels it.</summary>
    public Call DelayedAction(Action? action, float delay) => Calls.After(this, delay, action, id: actionAnimTag);

    /// <summary>Deals damage to the receiver if it is close enough to the point of impact, and shows the hit effects.</summary>
    /// <param name="dangerZone">Danger zone to remove, or null.</param>
    /// <param name="attackName">Name of the attack, which selects the advice for a defeated player. By default the calling method.</param>
    public void TryProjectileHit(
        ProjectileActors actors, Vector3 hitPosition, float hitRadius, SceneObject? hitVfx = null, SceneObject? dangerZone = null, string? audioOnHit = null,
        [CallerMemberName] string attackName = "")
    {
        if (dangerZone.Alive())
            dangerZone.Destroy();
        if (!CanOperate || !actors.caster.Alive() || !actors.receiver.Alive())
            return;
        if (Vector3.Distance(actors.receiver.Transform.Position, hitPosition) <= hitRadius)
            DealDamage(actors.receiver, attackName: attackName);
        if (!string.IsNullOrEmpty(audioOnHit))
            ST.AudioManager.PlaySound(audioOnHit);
        if (hitVfx is not null)
            ST.GameplayManager.ShowVfx(hitVfx, hitPosition, hitVfx.Transform.Rotation, 2.5f);
    }

    /// <summary>Sets the speed of the boss's animation.</summary>
    protected void SetPace(float speed)
    {
        if (animator.animatorComponent.Alive())
            animator.animatorComponent.Speed = speed;
    }

    /// <summary>Shows a cast bar in front of the boss's feet. A stagger or a reset removes it.</summary>
    protected GenericCastBar ShowCast(string text, Color color1, Color color2, float seconds, int dots = 0, bool fillWithTime = true)
    {
        var bar = ST.UIManager.CreateCastBar(Transform, new(0, -1, 0), text, color1, color2, seconds, dots: dots, fillWithTime: fillWithTime);
        bar.Transform.LocalScale *= CastBarSize;
        activeObjectsTiedToBoss.Add(bar.Object);
        return bar;
    }

    /// <summary>Sets how the boss follows the hero.</summary>
    /// <param name="turning">Rotation speed in tenths of a full turn per second.</param>
    protected void SetWalk(float speed, float turning, float stopDistance)
    {
        if (pathfinder.Alive())
        {
            pathfinder.MaxSpeed = speed;
            pathfinder.TurnSpeed = turning * DegreesPerTenthTurn;
            pathfinder.StopDistance = stopDistance;
        }
    }

    protected void MayWalk(bool on)
    {
        if (pathfinder.Alive())
            pathfinder.MayMove = on;
    }

    /// <summary>Updates the path grid after obstacles have changed. Calls within the same frame are combined.</summary>
    protected void UpdatePaths() => this.OnceSoon(() => PathService.Active?.Grid?.Scan());

    protected bool HasArrived => pathfinder is { Arrived: true, CanMove: true };

    /// <summary>Returns the upright rotation toward a position.</summary>
    protected Quaternion GetLookAtRotation(Vector3 pos)
    {
        var direction = (pos - Transform.Position).Flat();
        return direction == Vector3.Zero ? Transform.Rotation : Rotations.Look(direction);
    }

    /// <summary>Turns the boss toward a position immediately.</summary>
    protected void LookAtPos(Vector3 pos)
    {
        Transform.Rotation = GetLookAtRotation(pos);
        if (rb.Alive())
            rb.Rotation = Transform.Rotation;
    }

    /// <summary>Returns a random position in a ring around a point, or in a sector of the ring.</summary>
    /// <param name="halfFovAngle">Half the angle of the sector, in radians.</param>
    /// <param name="baseAngle">Direction of the sector's center: atan2 of z and x.</param>
    public static Vector3 GetRandomSpawnPosition(Vector3 point, float halfFovAngle, float baseAngle, float minRange, float maxRange)
    {
        var (sin, cos) = MathF.SinCos(baseAngle + Rng.Between(-halfFovAngle, halfFovAngle));
        return point + new Vector3(cos, 0, sin) * Rng.Between(minRange, maxRange);
    }

    /// <inheritdoc cref="GetRandomSpawnPosition"/>
    /// <param name="fovAngle">Full angle of the sector, in degrees.</param>
    public static Vector3 GetRandomSpawnPositionInDirection(Vector3 point, Vector3 direction, float fovAngle, float minRange, float maxRange) =>
        GetRandomSpawnPosition(point, float.DegreesToRadians(fovAngle / 2), MathF.Atan2(direction.Z, direction.X), minRange, maxRange);

    /// <summary>Walks to the target and plays the matching clip. If the hero is dead, the boss stays where it is.</summary>
    /// <param name="stand">Clip for standing.</param>
    /// <param name="walk">Clip for walking.</param>
    protected void FollowTarget(string stand, string walk)
    {
        if (!pathfinder.Alive())
            return;
        pathfinder.Destination = (IsTargetFallen ? this : activeTarget!).Transform.Position;
        // A boss that has stopped for an attack would otherwise walk in place until the attack plays a clip.
        if (pathfinder.CanMove || animator.GetCurrentAnim() == walk)
            animator.PlayAnim(pathfinder.CanMove && !pathfinder.Arrived ? walk : stand, isCrossFade: true);
    }

    public override void OnAnimationEvent(string eventString)
    {
        base.OnAnimationEvent(eventString);
        if (eventString == "Run" && engaged && RunStepVfx is { } vfx)
            ShowHeavyStep(vfx, Transform.Position);
    }

    /// <summary>Shows the effects of a heavy step.</summary>
    protected void ShowHeavyStep(SceneObject vfx, Vector3 position, float size = 1)
    {
        ST.GameplayManager.ShowVfx(vfx, position, Transform.Rotation, 2, size);
        ST.AudioManager.PlaySound("StompFootStep");
        ST.CameraManager.TriggerShake(CameraShake.Small);
    }

    /// <summary>Activates an effect, which makes it play, and deactivates it afterward. Otherwise it would play again each time the boss appears.</summary>
    protected void ShowBlast(ParticleSystem? blast)
    {
        if (blast.OrNull()?.Object is not { } effect)
            return;
        effect.Active = true;
        this.CallAfter(() => effect.Active = false, 1.5f);
    }

    /// <summary>Shows a red warning to the player.</summary>
    protected AnimatedNotification? Warn(string text, float seconds = 2.5f) => ST.UIManager.ShowBossCall(text, ST.Bad, seconds);

    /// <summary>Shows something that the boss says.</summary>
    protected void Say(string text, Color color) => ST.UIManager.ShowBossCall($"{bossName}: {text}", color, 3);
}
