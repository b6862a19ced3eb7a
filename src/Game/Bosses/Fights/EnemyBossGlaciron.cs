using System.Collections;
using System.Numerics;
using static Game.RectangularDangerZoneController;

namespace Game;

/// <summary>Drops ice on the hero and rolls after him. If the boss isn't lured into enough of his own rocks, he catches and throws the hero.</summary>
public class EnemyBossGlaciron : EnemyBoss
{
    private const int rows = 6, columns = 6;
    private const float baseDmgMultiplier = 1.3f;
    private const float TouchShare = 0.75f;
    private const float DeadlyDamage = 1_000_000_000;

    /// <summary>Squared radius within which falling ice deals damage.</summary>
    private const float SquaredFallRadius = 12.5f;

    private const float SqueezeWarning = 3.5f;
    private const float RollSeconds = 8;

    /// <summary>How long a rock stops the boss, in seconds. This gives the hero time to get behind the next one.</summary>
    private const float StopSeconds = 1.4f;

    /// <summary>Distance between the rocks that rise for a roll, and their minimum distance from the hero.</summary>
    private const float RollRockSpacing = 7, RollRockDistance = 3;

    private const float HoldSeconds = 3;
    private const string HeldClip = "Dizzy";
    private const int HeldLayer = 7;

    /// <summary>A rock that hurts the hero on contact and can be broken.</summary>
    public FlamethrowerController glacironIceRock = null!;

    /// <summary>Icy ground that a broken rock leaves behind.</summary>
    public FlamethrowerController glacironIceField = null!;

    public SceneObject glacironIceRockBreakVfx = null!;
    public SceneObject iceFallVfx = null!;

    /// <summary>Shown where the boss holds the hero.</summary>
    public ParticleSystem handVfx = null!;

    public SceneObject smashVfx = null!;
    public SceneObject iceRockHitVfx = null!;

    [NotAuthored] public bool gotUp;

    [NotAuthored] public List<FlamethrowerController> rocks = [];

    /// <summary>Rocks that have risen for the current roll and disappear after it.</summary>
    private readonly List<FlamethrowerController> rollRocks = [];

    [NotAuthored] public List<FlamethrowerController> iceFields = [];
    [NotAuthored] public GenericCastBar? squeezeBar;
    [NotAuthored] public float timePassedBeforeSqueeze;
    [NotAuthored] public bool performingSqueeze;

    /// <summary>Number of rocks broken since the boss started to roll.</summary>
    [NotAuthored] public int squeezeBreakCounter;

    [NotAuthored] public int targetBreakCountSnapped;

    /// <summary>Whether the boss is holding the hero.</summary>
    [NotAuthored] public bool playerSqueezing;

    [NotAuthored] public bool snappedBossToPlayer;
    [NotAuthored] public float timePassedWhileRolling;
    [NotAuthored] public Vector3 grabbedPlayerPos;

    private Call iceFall;
    private Action? releaseHero;

    /// <summary>The text that tells the player how to stop him.</summary>
    private AnimatedNotification? stopHint;

    /// <summary>Shorter than usual, because the boss's ice soon covers a small arena completely.</summary>
    protected override float FirstFightSeconds => 42;

    /// <summary>Whether ice is about to fall.</summary>
    public bool busy => iceFall.IsWaiting;

    private static bool IsInWorld => ST.GameplayManager.gameMode == GameMode.OpenWorld;

    private float everyBreakIncreasePercent => isBerserk ? 90 : 45;

    private float spacing => ActiveGameMode is GameMode.OpenWorld or GameMode.ClanRaid ? 9.5f : 10.5f;

    private Vector3 RockCenter => Transform.Position + Transform.Forward * (IsInWorld ? 15 : 6);

    private float iceFieldFinalScale => IsInWorld ? 1.45f : 0.9f;

    private float squeezeTimeThreshold => IsInWorld ? 9 : 22;

    private int targetBreakCountBefore => isBerserk ? 3 : ActiveGameMode == GameMode.ClanRaid ? 1 : 2;

    private float iceFallCastTime => isBerserk ? 1.75f : 2.5f;

    protected override bool IsBusy => busy || performingSqueeze;

    protected override SceneObject RunStepVfx => smashVfx;

    protected override bool IsThreatening => !gotUp || base.IsThreatening;

    protected override void Created()
    {
        base.Created();
        stunImmune = true;
    }

    public override IEnumerator Start()
    {
        resetDistance = 3700;
        staggerResistance = 0;
        damageMultiplier = baseDmgMultiplier;
        playIdleAfterStagger = false;
        return base.Start();
    }

    private void DefaultSpeeds()
    {
        rotationSpeed = 1;
        SetWalk(speed: 4.5f, turning: 9, stopDistance: 3);
        SetPace(1);
    }

    protected override void OnEngaged()
    {
        timePassedWhileRolling = 0;
        timePassedBeforeSqueeze = 0;
        playerSqueezing = false;
        stunImmune = true;
        damageMultiplier = baseDmgMultiplier;
        DefaultSpeeds();
        ST.AudioManager.PlaySound("GlacironStart");
        animator.PlayAnim("GetUp", isUnInterruptable: true, isForced: true);
        StopAllRoutines();
        DelayedAction(() =>
        {
            StopAllRoutines();
            animator.PlayAnim("Rampage", isUnInterruptable: true, isForced: true);
            ST.AudioManager.PlaySound("GlacironAbility");
            SpawnRocks();
            DelayedAction(() =>
            {
                ST.GameplayManager.ShowVfx(smashVfx, Transform.Position + Transform.Forward * 1.5f, Transform.Rotation, 2, 2);
                ST.AudioManager.PlaySound("StompFootStep");
                ST.CameraManager.TriggerShake(CameraShake.Small);
            }, 0.85f);
            DelayedAction(() =>
            {
                animator.Flush();
                MayWalk(true);
                gotUp = true;
                stunImmune = false;
                StartEngageRoutine();
            }, 2);
        }, 2.7f);
    }

    public void SpawnRocks() => RaiseRocks(RockCenter, spacing, isForRoll: false);

    /// <summary>Raises rocks that can stop the boss's roll. Needed because the fight may have moved away from the other rocks, or they may be broken.</summary>
    private void SpawnRollRocks() => RaiseRocks(Transform.Position, RollRockSpacing, isForRoll: true);

    private void RaiseRocks(Vector3 middle, float spacing, bool isForRoll)
    {
        var first = middle + new Vector3(-2.5f * spacing, 0, 2.5f * spacing);
        for (int row = 0; row < rows; row++)
            for (int column = 0; column < columns; column++)
            {
                var position = first + new Vector3(column * spacing, 0, -row * spacing);
                if (IsFree(position) && !(isForRoll && IsTaken(position)))
                    DelayedAction(() => RaiseRock(position, isForRoll), (column + columns * row) * 0.01f);
            }
    }

    private bool IsTaken(Vector3 position) => Vector3.Distance(activeTarget!.Transform.Position, position) < RollRockDistance
        || rocks.Exists(rock => rock.Alive() && Vector3.Distance(rock.Transform.Position, position) < RollRockSpacing * 0.85f);

    /// <summary>Returns whether there is ground at the height of a position, and no obstacle.</summary>
    private static bool IsFree(Vector3 position)
    {
        const float maxStepHeight = 2;
        Span<Hit> hits = new Hit[16];
        int count = Physics.SphereCastAll(
            position + Vector3.UnitY * 50, 3, -Vector3.UnitY, hits, 100, LayerMask.Of(Layer.Ground, Layer.Climbable, Layer.Obstacle));
        bool isGround = false;
        foreach (var hit in hits[..count])
        {
            if (hit.Layer == Layer.Obstacle)
                return false;
            isGround |= MathF.Abs(hit.Point.Y - position.Y) < maxStepHeight;
        }
        return isGround;
    }

    private void RaiseRock(Vector3 position, bool isForRoll)
    {
        if (isForRoll)
            SetGoodZone(position, seconds: 0.75f, initialVal: 4, finalVal: 7);
        else
            ShowDangerZoneCircle(position, duration: 0.75f, initialVal: 4, finalVal: 7);
        DelayedAction(() =>
        {
            // Don't raise a rock for a roll that has ended in the meantime.
            if (isForRoll && !performingSqueeze)
                return;
            var rock = glacironIceRock.Object.Instantiate(position, Rotations.FromEuler(0, Rng.Between(0f, 360), 0)).Get<FlamethrowerController>()!;
            rock.Transform.LocalScale *= Rng.Between(0.95f, 1.15f);
            rocks.Add(rock);
            if (isForRoll)
                rollRocks.Add(rock);
            rock.Transform.TweenY(position.Y, 0.35).From(position.Y - 15).Ease(Ease.OutBack);
            rock.triggerInterval = 0.5f;
            rock.OnTriggersStay += PlayerTouchingIceRock;
            Mark(rock, performingSqueeze);
        }, 0.85f);
    }

    public void PlayerTouchingIceRock(Collider collider, FlamethrowerController area)
    {
        // While the boss rolls, the rocks are harmless, because the hero has to hide behind them.
        if (playerSqueezing || performingSqueeze && rocks.Contains(area) || collider.Get<QVActor>() is not { } actor || ReferenceEquals(actor, this))
            return;
        DealDamage(actor, GetDamage() * TouchShare);
        ST.GameplayManager.ShowVfx(iceRockHitVfx, collider.Transform.Position + Vector3.UnitY, Quaternion.Identity, 1.5f);
    }

    /// <summary>Breaks the first rock that is close enough to a position.</summary>
    /// <param name="distance">Squared distance within which a rock breaks.</param>
    public void CheckRockBreak(Vector3 pos, float distance)
    {
        for (int i = rocks.Count - 1; i >= 0; i--)
        {
            if (!rocks[i].Alive())
                rocks.RemoveAt(i);
            else if (Vector3.DistanceSquared(rocks[i].Transform.Position, pos) < distance)
            {
                BreakRock(rocks[i]);
                return;
            }
        }
    }

    public void BreakRock(FlamethrowerController? rock)
    {
        if (!rock.Alive())
            return;
        var position = rock.Transform.Position;
        rocks.Remove(rock);
        rock.OnTriggersStay -= PlayerTouchingIceRock;
        rock.Object.Destroy();
        ST.GameplayManager.ShowVfx(glacironIceRockBreakVfx, position, Quaternion.Identity, 2.5f);
        damageMultiplier += baseDmgMultiplier * everyBreakIncreasePercent / 100;
        if (!stopHint.Alive())
            Say(ST.Text("glaciron_line_1", everyBreakIncreasePercent), Color.White);
        ST.AudioManager.PlaySound("GlacironIceBreak");
        var field = glacironIceField.Object.Instantiate(position, Quaternion.Identity).Get<FlamethrowerController>()!;
        iceFields.Add(field);
        field.Transform.TweenScale(iceFieldFinalScale, 7).Ease(Ease.Linear);
        field.triggerInterval = isBerserk ? 0.5f : 0.75f;
        field.OnTriggersStay += PlayerTouchingIceRock;
        squeezeBreakCounter++;
        if (performingSqueeze && timePassedWhileRolling > SqueezeWarning)
            StartRolling(StopSeconds);
    }

    public void ClearBoxes()
    {
        Shrink(rocks);
        Shrink(iceFields);
    }

    public void IceFall()
    {
        if (busy || !CanOperate)
            return;
        float seconds = iceFallCastTime;
        MayWalk(false);
        canRotate = false;
        ST.AudioManager.PlaySound("GlacironAbility");
        SetPace(0.2f);
        animator.PlayAnim("JumpHitGround", isUnInterruptable: true, isForced: true);
        skin.OrNull()?.Kindle(seconds);
        DelayedAction(() =>
        {
            SetPace(1);
            ST.AudioManager.PlaySound("GlacironAbility");
        }, seconds * 0.75f);
        iceFall = DelayedAction(() =>
        {
            animator.Flush();
            MayWalk(true);
            canRotate = true;
        }, seconds + 0.5f);
        Drop(Vector3.Zero, seconds);
        if (!isBerserk)
            return;
        Drop(Vector3.UnitX * spacing, seconds);
        Drop(-Vector3.UnitX * spacing, seconds);
        Drop(Vector3.UnitZ * spacing, seconds);
        Drop(-Vector3.UnitZ * spacing, seconds);
    }

    /// <summary>Drops ice. The danger zone follows the hero until shortly before the impact.</summary>
    private void Drop(Vector3 offset, float seconds)
    {
        const float fallSeconds = 0.25f;
        var hero = activeTarget!.Transform;
        var position = hero.Position + offset;
        var mark = ShowDangerZoneCircle(position, seconds + fallSeconds, initialVal: 4, finalVal: 7, hero, seconds * 0.75f, -offset);
        DelayedAction(() =>
        {
            if (mark.Alive())
                position = mark.Transform.Position;
            ST.AudioManager.PlaySound("GlacironIceFall");
        }, seconds * 0.75f);
        DelayedAction(() =>
        {
            ST.GameplayManager.ShowVfx(iceFallVfx, position, Quaternion.Identity, 3);
            DelayedAction(() =>
            {
                CheckRockBreak(position, SquaredFallRadius * 1.5f);
                if (activeTarget.Alive() && !activeTarget.isDead && Vector3.DistanceSquared(activeTarget.Transform.Position, position) < SquaredFallRadius)
                    DealDamage(activeTarget);
            }, fallSeconds);
        }, seconds);
    }

    protected override IEnumerator EngagedNormal()
    {
        yield return WaitIfTargetValid(1);
        IceFall();
        yield return WaitIfTargetValid(2.55f);
        StartEngageRoutine();
    }

    protected override IEnumerator EngagedBerserk()
    {
        yield return WaitIfTargetValid(4);
        for (int i = 0; i < 3; i++)
        {
            IceFall();
            yield return WaitIfTargetValid(1.8f);
        }
        StartEngageRoutine();
    }

    protected override void OnUpdate()
    {
        if (!gotUp)
            return;
        if (!IsTargetValid)
        {
            if (performingSqueeze)
                SqueezeCancel();
            else if (activeTarget.Alive() && !isStaggered)
                FollowTarget("IdleCombat", "Run");
            return;
        }
        if (!playerSqueezing)
            CheckRockBreak(Transform.Position, performingSqueeze ? 14 : 7);
        if (performingSqueeze)
            Roll(activeTarget!);
        if (isStaggered)
            return;
        if (performingSqueeze)
            pathfinder.OrNull()?.Destination = activeTarget!.Transform.Position;
        else
        {
            FollowTarget("IdleCombat", "Run");
            timePassedBeforeSqueeze += Time.Step;
            if (timePassedBeforeSqueeze <= squeezeTimeThreshold || busy)
                return;
            ForceCancelAllActions();
            PerformSqueeze();
            timePassedBeforeSqueeze = 0;
        }
    }

    public void PerformSqueeze()
    {
        stunImmune = performingSqueeze = true;
        snappedBossToPlayer = false;
        targetBreakCountSnapped = targetBreakCountBefore;
        squeezeBreakCounter = 0;
        animator.Flush();
        animator.PlayAnim("RollStart", isUnInterruptable: true, isForced: true);
        canRotate = true;
        StartRolling(SqueezeWarning);
        squeezeBar = ShowCast(ST.Text("boss_line_danger"), new(0, 0.8f, 1), new(0, 0.6f, 1), 0, dots: targetBreakCountSnapped, fillWithTime: false);
        stopHint = Warn(ST.Text("glaciron_line_3", targetBreakCountSnapped));
        MarkRocks(true);
        SpawnRollRocks();
    }

    /// <summary>Makes the boss turn toward the hero and then roll, slowly at first.</summary>
    /// <param name="seconds">Seconds until he rolls.</param>
    private void StartRolling(float seconds)
    {
        timePassedWhileRolling = SqueezeWarning - seconds;
        MayWalk(false);
        rotationSpeed = 30;
        SetPace(0.5f);
        ShowDangerZoneRect(
            Transform.Position, Transform.Rotation, seconds, height: 50, width: 4, alpha: 0.3f, animatedSize: true, snapTo: Transform, matchRotation: true,
            snapOffset: new(0, 0.3f, 0),
            animationType: DangerZoneAnimationType.FadeOut);
        DelayedAction(() =>
        {
            // The roll may have been canceled because the hero has died.
            if (!performingSqueeze)
                return;
            SetPace(1);
            MayWalk(true);
            SetWalk(speed: 10, turning: 4, stopDistance: 3);
            rotationSpeed = 4;
        }, seconds);
    }

    /// <summary>Shows or hides the signs on the rocks that can stop the boss. Hiding them also removes the rocks that have only risen for the roll.</summary>
    private void MarkRocks(bool on)
    {
        if (!on)
        {
            rocks.RemoveAll(rollRocks.Contains);
            Shrink(rollRocks);
        }
        foreach (var rock in rocks)
            if (rock.Alive())
                Mark(rock, on);
    }

    private static void Mark(FlamethrowerController rock, bool on) => rock.Object.FindDeep("Saves")?.Active = on;

    private void Roll(QVActor hero)
    {
        // Once enough rocks are broken, the boss can't catch the hero anymore.
        if (HasArrived && !playerSqueezing && squeezeBreakCounter < targetBreakCountSnapped)
        {
            LookAtPos(hero.Transform.Position);
            SqueezeReached();
        }
        if (playerSqueezing)
        {
            hero.Transform.Position = hero.rb!.Position = handVfx.Transform.Position - new Vector3(0, 1.5f, 0);
            // Other code, such as the hero's weapon, may have changed the clip.
            if (hero.animator.GetCurrentAnim() != HeldClip)
                hero.animator.PlayAnim(HeldClip, isUnInterruptable: true, isForced: true, layer: HeldLayer);
        }
        if (squeezeBreakCounter < targetBreakCountSnapped)
        {
            squeezeBar.OrNull()?.FadeOutDots(squeezeBreakCounter);
            squeezeBar.OrNull()?.UpdateFill(squeezeBreakCounter / (float)targetBreakCountSnapped);
        }
        else if (!playerSqueezing)
        {
            SqueezeHitWall();
            return;
        }
        timePassedWhileRolling += Time.Step;
        if (timePassedWhileRolling > 4 && pathfinder.Alive())
            pathfinder.MaxSpeed += 6 * Time.Step;
        if (timePassedWhileRolling <= RollSeconds || snappedBossToPlayer)
            return;
        snappedBossToPlayer = true;
        SqueezeReached();
    }

    public void SqueezeReached()
    {
        if (playerSqueezing || !activeTarget.Alive() || activeTarget.isDead)
            return;
        grabbedPlayerPos = activeTarget.Transform.Position;
        MayWalk(false);
        canRotate = false;
        SetPace(1);
        animator.PlayAnim("SqueezeStart", isUnInterruptable: true, isForced: true);
        playerSqueezing = true;
        handVfx.Play();
        RemoveBar();
        releaseHero = ChangeHero(
            hero =>
            {
                hero.Disable(this, true);
                hero.HoldBody(this, true);
            },
            hero =>
            {
                playerSqueezing = false;
                hero.Transform.Position = hero.rb!.Position = grabbedPlayerPos;
                hero.HoldBody(this, false);
                hero.Disable(this, false);
                hero.animator.ResetLayerWeights();
                hero.animator.Flush();
            });
        Say(ST.Text("glaciron_line_2"), Color.Red);
        DelayedAction(() =>
        {
            animator.PlayAnim("Throw", isUnInterruptable: true, isForced: true);
            DelayedAction(ThrowPlayer, 0.7f);
        }, HoldSeconds);
    }

    private void ThrowPlayer()
    {
        if (!activeTarget.Alive() || activeTarget.isDead)
            return;
        grabbedPlayerPos = Transform.Position;
        releaseHero?.Invoke();
        snappedBossToPlayer = true;
        ST.GameplayManager.ShowVfx(smashVfx, activeTarget.Transform.Position, Transform.Rotation, 3);
        EndSqueeze();
        DealDamage(activeTarget, DeadlyDamage, ignoreArmor: true);
    }

    /// <summary>Staggers the boss after he has rolled into enough rocks.</summary>
    public void SqueezeHitWall()
    {
        stunImmune = false;
        ST.GameplayManager.ShowVfx(smashVfx, Transform.Position, Transform.Rotation, 2, 2);
        ST.GameplayManager.player.EnableResImmunity();
        currentStagger = 1;
        Staggered();
    }

    public void SqueezeCancel()
    {
        releaseHero?.Invoke();
        RemoveBar();
        EndSqueeze();
    }

    /// <summary>Ends the roll and continues with the other attacks.</summary>
    private void EndSqueeze()
    {
        handVfx.StopEmitting();
        stunImmune = performingSqueeze = false;
        MarkRocks(false);
        MayWalk(true);
        DefaultSpeeds();
        animator.Flush();
        StartEngageRoutine();
    }

    public void RemoveBar() => squeezeBar.OrNull()?.Object.Destroy();

    protected override void OnStaggered()
    {
        timePassedBeforeSqueeze = 0;
        performingSqueeze = false;
        MarkRocks(false);
        DefaultSpeeds();
    }

    protected override void OnStaggerFinished()
    {
        performingSqueeze = stunImmune = false;
        MayWalk(true);
        DefaultSpeeds();
        animator.Flush();
    }

    protected override void OnBerserk() => timePassedBeforeSqueeze = 0;

    protected override void OnBossReset()
    {
        handVfx.StopEmitting();
        ClearBoxes();
        timePassedBeforeSqueeze = 0;
        timePassedWhileRolling = 0;
        performingSqueeze = gotUp = false;
        stunImmune = true;
        SetPace(1);
    }

    protected override void Destroyed()
    {
        base.Destroyed();
        ClearBoxes();
    }

    protected override void OnDeath() => ST.AudioManager.PlaySound("ZozivodaAbility");
}
