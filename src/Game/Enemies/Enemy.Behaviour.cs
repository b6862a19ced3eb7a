using System.Collections;
using System.Numerics;

namespace Game;

// What enemies decide every frame: to roam, notice the hero, chase, attack, give up or return home. Distances are squared unless stated otherwise. Bosses make
// their own decisions.
public partial class Enemy
{
    private const float PullRadius = 4;

    /// <summary>Seconds between the moment when the hero can act again and the enemies' next action.</summary>
    private const float WakeDelay = 0.6f;

    private const float TeleportSeconds = 0.2f;

    /// <summary>Squared speed above which an enemy must be falling through the ground.</summary>
    private const float SquaredFallSpeed = 1000;

    /// <summary>Distance from the destination at which a walking enemy stops.</summary>
    private const float WalkStop = 3.5f;

    private const float RushStop = 3;
    private const float StrollStop = 0.5f;

    /// <summary>Width of the screen's edge, as a fraction of the screen. Actors within it don't count as visible.</summary>
    private const float ScreenEdge = 0.03f;

    protected override void Frame()
    {
        FixPathfindFall();
        ShowWindUp();
        if (!CanOperate || IsBoss)
            return;
        WaitForHero();
        if (!actDelayed)
            Act();
    }

    /// <summary>Pauses the enemy while the hero is dead, being revived or disabled by a window.</summary>
    private void WaitForHero()
    {
        var hero = ST.GameplayManager.player;
        bool isAway = hero.Alive() && (hero.disabledByUi || hero.playerReviving || hero.isDead);
        if (isAway)
        {
            if (!waitingForPlayerDisabledByUi)
            {
                waitingForPlayerDisabledByUi = actDelayed = true;
                StandBy(true);
            }
            // In every frame, because an attack that has already started can't be interrupted.
            if (state != EnemyState.Spawning)
                PlayIdle();
        }
        else if (waitingForPlayerDisabledByUi)
        {
            waitingForPlayerDisabledByUi = false;
            this.CallAfter(() =>
            {
                // Keep waiting if the hero has become unavailable again.
                if (isDead || waitingForPlayerDisabledByUi)
                    return;
                StandBy(false);
                PlayMovement();
                actDelayed = false;
            }, WakeDelay);
        }
    }

    private void StandBy(bool isAway)
    {
        pathfinder.OrNull()?.Standing.Set(nameof(StandBy), isAway);
        // Don't hold an enemy that has been thrown into the air. Otherwise it would hang there.
        HoldBody(nameof(StandBy), isAway && StandsOnGround);
    }

    private void Act()
    {
        if (state == EnemyState.Spawning || teleporting || disablingKnockback)
            return;
        switch (state)
        {
            case EnemyState.Idle:
                idleTimer += Time.Step;
                break;
            case EnemyState.Roaming:
                roamTimer += Time.Step;
                break;
            case EnemyState.Flee:
                fleeTimer += Time.Step;
                break;
        }
        if (state != EnemyState.Flee && (AwayFromHome() || activeTarget is PlayerController { playerReviving: true }))
            ReturnToSpawner();
        switch (state)
        {
            case EnemyState.Flee:
                Flee();
                break;
            case EnemyState.Combat:
                Fight();
                break;
            default:
                Loiter();
                break;
        }
    }

    private void Loiter()
    {
        if (ST.GameplayManager.Rules.enemiesHunt)
            InCombat(ST.GameplayManager.player, alsopullCloseEnemies: false);
        // An enemy that has been stopped by a hit ignores `StartMoving`, and would then walk in place.
        if (state == EnemyState.Idle && idleTimer >= Rng.Between(4, 8) && !isMovementPaused)
        {
            StartMoving(EnemyMovement.Walk, GetRandomPositionWithinSpawnerRange());
            // Use a smaller stop distance than in fights. Otherwise enemies would hardly ever walk outward, and the pack would gather in the middle.
            if (pathfinder.Alive())
                pathfinder.StopDistance = StrollStop;
            state = EnemyState.Roaming;
            idleTimer = 0;
        }
        else if (state == EnemyState.Roaming && (HasArrived || roamTimer >= Rng.Between(10, 15)))
        {
            StopMoving();
            SetState(EnemyState.Idle);
            roamTimer = 0;
        }
        else
            CheckForAggro();
    }

    private void Flee()
    {
        if (!HasArrived)
        {
            if (fleeTimer >= maxFleeTimer)
                TeleportToHome();
            return;
        }
        SetAnimatorSpeed(1);
        StopMoving();
        SetState(EnemyState.Idle);
        fleeTimer = 0;
    }

    private void Fight()
    {
        if (isAttacking)
        {
            if (!isAttackOnCooldown && activeTarget.Alive())
                TurnTo(activeTarget.Transform);
            ResetVelocity();
            return;
        }
        if (!activeTarget.Alive())
        {
            StopMoving();
            SetState(EnemyState.Idle);
            return;
        }
        float range = GetAttackRange(), distance = Vector3.DistanceSquared(Transform.Position, activeTarget.Transform.Position);
        if (isAttackOnCooldown)
        {
            // Enemies never walk closer to their target than `WalkStop`, even if their attack range is shorter.
            if (distance < MathF.Max(range * 1.15f, WalkStop * WalkStop) && !IsHidden)
            {
                StopMoving();
                PlayIdle();
            }
            else
                StartMoving(EnemyMovement.Walk, activeTarget.Transform.Position);
        }
        else if ((distance <= range || pathfinder is { IsWaiting: true } && distance <= SquaredStrikeReach) && !IsHidden)
        {
            StopMoving();
            AttackTarget();
            // The attack didn't start, for example because the hero can't be targeted.
            if (!isAttacking)
                PlayIdle();
        }
        else
            StartMoving(EnemyMovement.Run, activeTarget.Transform.Position);
    }

    /// <summary>Whether the player can see the target, but not this enemy. The enemy then comes closer before it attacks.</summary>
    private bool IsHidden => GameCamera.World.OrNull() is { } camera && IsSeen(camera, activeTarget!) && !IsSeen(camera, this);

    private static bool IsSeen(GameCamera camera, QVActor actor) =>
        camera.ToViewport(actor.Transform.Position) is { X: > ScreenEdge and < 1 - ScreenEdge, Y: > ScreenEdge and < 1 - ScreenEdge, Z: > 0 }
        && !Terrain.Hides(actor.Transform.Position);

    private void CheckForAggro()
    {
        if (state == EnemyState.Combat)
            return;
        if (state is EnemyState.Dead or EnemyState.Flee || isDisabled)
        {
            aggroRoutine?.Stop();
            aggroRoutine = null;
            return;
        }
        if (aggroRoutine is null && SeesHero())
            aggroRoutine = Run(Notice());
    }

    private bool SeesHero()
    {
        var hero = ST.GameplayManager.player;
        return hero.Alive() && Vector3.DistanceSquared(hero.Transform.Position, Transform.Position) < aggroRange;
    }

    private IEnumerator Notice()
    {
        yield return EnemyManager.wait_125;
        aggroRoutine = null;
        if (state != EnemyState.Combat && SeesHero())
            InCombat(ST.GameplayManager.player, alsopullCloseEnemies: true);
    }

    /// <summary>Starts to fight an actor, unless the enemy is already in combat or the actor can't be targeted.</summary>
    /// <param name="alsopullCloseEnemies">Whether enemies within 4 units join the fight.</param>
    public virtual void InCombat(QVActor? damager, bool alsopullCloseEnemies)
    {
        if (state == EnemyState.Combat || !damager.Alive() || !damager.CanBeTargeted)
            return;
        if (alsopullCloseEnemies)
            // The distance between two enemies doesn't include their visible bodies.
            foreach (var other in ST.GameplayManager.GetEnemiesInArea(Transform.Position, PullRadius - col.Margin, this))
                (other as Enemy)?.InCombat(damager, alsopullCloseEnemies: false);
        activeTarget = damager;
        state = EnemyState.Combat;
    }

    /// <summary>Returns whether the enemy is too far from its home or from its target. In later worlds, both distances are greater.</summary>
    private bool AwayFromHome()
    {
        if (!spawner.Alive() && !ST.GameplayManager.Rules.enemiesHaveHome)
            return false;
        var (fromHome, fromTarget) = ST.GameplayManager.GetWorldLevel() switch
        {
            < 2 => (10, 6),
            2 => (15, 9),
            _ => (20, 12),
        };
        return Vector3.DistanceSquared(homePosition, Transform.Position) > fromHome * aggroRange
            || activeTarget.Alive() && Vector3.DistanceSquared(Transform.Position, activeTarget.Transform.Position) > fromTarget * aggroRange;
    }

    private void ReturnToSpawner()
    {
        if (!spawner.Alive() && !ST.GameplayManager.Rules.enemiesHaveHome || state == EnemyState.Flee)
            return;
        AbortAttack();
        isAttackOnCooldown = false;
        RestartAttacks();
        activeTarget = null;
        EndPause();
        StartMoving(EnemyMovement.Rush, homePosition);
        state = EnemyState.Flee;
    }

    /// <summary>Teleports the enemy to a random position near its spawner, or to its home position if it has no spawner.</summary>
    public void TeleportToHome() => AppearAt(GetRandomPositionWithinSpawnerRange());

    public void AppearAt(Vector3 position)
    {
        if (teleporting)
            return;
        SetAnimatorSpeed(1);
        HoldBody(nameof(AppearAt), true);
        teleporting = true;
        if (pathfinder.Alive())
        {
            // Rooted enemies would stay in the air, because physics never moves them.
            pathfinder.Teleport(isStationaryUnit ? position : position + Vector3.UnitY * 0.5f);
            pathfinder.Enabled = false;
        }
        StopMoving();
        SetState(EnemyState.Idle);
        fleeTimer = 0;
        this.CallAfter(() =>
        {
            teleporting = false;
            HoldBody(nameof(AppearAt), false);
            if (isDead)
                return;
            if (pathfinder.Alive() && baseSpeed > 0)
                pathfinder.Enabled = true;
            StopMoving();
        }, TeleportSeconds);
    }

    private Vector3 GetRandomPositionWithinSpawnerRange() => spawner.OrNull()?.GetPositionFor(this) ?? homePosition;

    /// <summary>Changes the state. Entering `Idle` or `Dead` also plays its animation.</summary>
    public void SetState(EnemyState newState)
    {
        if (newState == state)
            return;
        switch (newState)
        {
            case EnemyState.Idle:
                // Force the idle animation. Otherwise an enemy that has rushed home would keep running in place. This also interrupts the animation of an
                // attack, so the attack ends.
                animator.PlayAnim(animationName_Idle, isForced: animator.GetCurrentAnim() != animationName_Idle, isCrossFade: true);
                AbortAttack();
                ResetVelocity();
                break;
            case EnemyState.Dead:
                animator.PlayAnim(animationName_Die, isUnInterruptable: true, isForced: true);
                ResetVelocity();
                break;
            case EnemyState.Roaming or EnemyState.Combat or EnemyState.Flee:
                break;
            default:
                throw new ArgumentOutOfRangeException(nameof(newState), newState, null);
        }
        state = newState;
    }

    public void StartMoving(EnemyMovement movementType, Vector3 destination)
    {
        if (!CanOperate || isMovementPaused || IsBoss || !pathfinder.Alive())
            return;
        if (isStationaryUnit)
        {
            // Otherwise the enemy would stay in the last pose of its attack.
            PlayIdle();
            return;
        }
        pathfinder.Surrounds = state == EnemyState.Combat && movementType != EnemyMovement.Rush;
        switch (movementType)
        {
            case EnemyMovement.Walk:
                pathfinder.MaxSpeed = walkSpeed;
                pathfinder.TurnSpeed = 300;
                pathfinder.StopDistance = WalkStop;
                PlaySteps(animationName_Walk, walkSpeed);
                break;
            case EnemyMovement.Run:
                pathfinder.MaxSpeed = runSpeed;
                pathfinder.TurnSpeed = 500;
                pathfinder.StopDistance = RunStop;
                PlaySteps(animationName_Run, runSpeed);
                break;
            case EnemyMovement.Rush:
                pathfinder.MaxSpeed = runSpeed * 3;
                pathfinder.TurnSpeed = 1000;
                pathfinder.StopDistance = RushStop;
                SetAnimatorSpeed(2);
                animator.PlayAnim(animationName_Run, isUnInterruptable: true, isForced: true, isCrossFade: true);
                break;
        }
        pathfinder.Destination = destination;
        pathfinder.MayMove = true;
    }

    /// <summary>Plays a movement clip, or the idle clip while the enemy waits behind others.</summary>
    private void PlaySteps(string clip, float speed)
    {
        if (pathfinder!.IsWaiting)
        {
            PlayIdle();
            return;
        }
        animator.PlayAnim(clip, isCrossFade: true);
        animator.animatorComponent.OrNull()?.FitSteps(clip, speed);
    }

    /// <summary>Distance from the target at which a run ends. It is short enough for the next attack.</summary>
    private float RunStop => MathF.Sqrt(MathF.Min(stats.GetActualStatCapped(Stat.AttackRange), GetAttackRange() * 0.8f));

    public void StopMoving()
    {
        if (IsBoss)
            return;
        if (Object.ActiveInHierarchy && pathfinder.Alive() && pathfinder.Enabled)
        {
            pathfinder.MayMove = false;
            pathfinder.Destination = Transform.Position;
        }
        ResetVelocity();
    }

    /// <summary>Stops horizontal movement. A falling enemy keeps falling.</summary>
    public void ResetVelocity()
    {
        if (rb.Alive() && !rb.IsKinematic)
            rb.Velocity = new(0, rb.Velocity.Y, 0);
    }

    public void TurnTo(Transform target)
    {
        if (CanOperate && rb.Alive() && !turningDisabled && !isJumping && !isStationaryUnit && !IsBoss)
            Face(target.Position);
    }

    private void Face(Vector3 position)
    {
        var direction = (position - Transform.Position).Flat();
        if (direction.LengthSquared() < 0.0001f)
            return;
        if (rb.Alive())
            rb.Rotation = Rotations.Look(direction);
        else
            Transform.Rotation = Rotations.Look(direction);
    }

    /// <summary>Stops the enemy briefly after a hit.</summary>
    private void PauseMoving()
    {
        if (pauseRoutine is not { IsOver: false } && Object.ActiveInHierarchy && !getHitDistruptionDisabled)
            pauseRoutine = Run(MovementPaused());
    }

    private IEnumerator MovementPaused()
    {
        if (!isMovementPaused && pathfinder is { CanMove: true } agent && agent.Alive())
        {
            ResetVelocity();
            isMovementPaused = true;
            agent.Standing.Set(nameof(PauseMoving), true);
            yield return EnemyManager.wait_04;
            EndPause();
            // Keep the idle clip if enemies are waiting for the hero, and the pose if the enemy is frozen.
            if (!actDelayed && !isFrozen)
                PlayMovement();
        }
        pauseRoutine = null;
    }

    private void EndPause()
    {
        pauseRoutine?.Stop();
        pauseRoutine = null;
        isMovementPaused = false;
        pathfinder.OrNull()?.Standing.Set(nameof(PauseMoving), false);
    }

    /// <summary>Puts an enemy that has fallen through the ground back on it.</summary>
    private void FixPathfindFall()
    {
        if (!pathfinder.Alive() || !pathfinder.Enabled || !rb.Alive() || rb.IsKinematic || isDead || rb.Velocity.LengthSquared() <= SquaredFallSpeed)
            return;
        if (PathService.Active.OrNull()?.Nearest(Transform.Position) is not { } node)
            return;
        rb.Velocity = Vector3.Zero;
        rb.Position = node.Position;
        pathfinder.Teleport(node.Position);
    }

    private bool HasArrived => isStationaryUnit || !pathfinder.Alive() || pathfinder.Arrived;

    /// <summary>Plays the idle clip. An enemy that has just been hit recoils first.</summary>
    private void PlayIdle()
    {
        bool isRecoiling = animator.animatorComponent.OrNull()?.CurrentState() is { NormalizedTime: < 1 } current && current.Name == animationName_GetHit;
        if (!isRecoiling)
            animator.PlayAnim(animationName_Idle, isCrossFade: true);
    }

    /// <summary>Plays the movement clip for the current state.</summary>
    private void PlayMovement()
    {
        string? clip = state switch
        {
            EnemyState.Idle => animationName_Idle,
            EnemyState.Roaming => animationName_Walk,
            EnemyState.Combat or EnemyState.Flee => isStationaryUnit ? animationName_Idle : animationName_Run,
            _ => null,
        };
        if (clip is not null)
            animator.PlayAnim(clip, isCrossFade: true);
    }

    /// <summary>Sets the speed of the animation. Ignored while the enemy is frozen; thawing resets the speed to normal.</summary>
    private void SetAnimatorSpeed(float speed)
    {
        if (!isFrozen && animator.animatorComponent.Alive())
            animator.animatorComponent.Speed = speed;
    }
}
