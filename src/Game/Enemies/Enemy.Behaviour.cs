using System.Collections;
using System.Numerics;

namespace Game;

/// <summary>
/// What it decides in each frame: idle, roam, notice the hero, chase, strike, give up and run home. All distances are squared.
/// Bosses decide for themselves.
/// </summary>
public partial class Enemy
{
    private const float PullRadius = 4;

    /// <summary>After the hero is back, before the enemies go on.</summary>
    private const float WakeDelay = 0.6f;

    private const float TeleportSeconds = 0.2f;

    /// <summary>Squared: nobody but a falling enemy is so fast.</summary>
    private const float FallSpeed = 1000;

    /// <summary>Room that it leaves between itself and the place it walks to.</summary>
    private const float WalkStop = 3.5f;

    private const float RushStop = 3;
    private const float StrollStop = 0.5f;

    /// <summary>Whoever is nearer to the picture's edge than this share of it counts as half hidden.</summary>
    private const float PictureEdge = 0.03f;

    protected override void Frame()
    {
        FixPathfindFall();
        if (!CanOperate || IsBoss)
            return;
        WaitForHero();
        if (!actDelayed)
            Act();
    }

    /// <summary>Everybody stands still while the hero is out of the game.</summary>
    private void WaitForHero()
    {
        var hero = ST.GameplayManager.player;
        bool isAway = hero.Alive() && (hero.disabledByUi || hero.playerReviving || hero.isDead);
        if (isAway && !waitingForPlayerDisabledByUi)
        {
            waitingForPlayerDisabledByUi = actDelayed = true;
            StandBy(true);
            PlayIdle();
        }
        else if (!isAway && waitingForPlayerDisabledByUi)
        {
            waitingForPlayerDisabledByUi = false;
            this.CallAfter(() =>
            {
                // The hero may have been taken out of the game again meanwhile.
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
        HoldBody(nameof(StandBy), isAway);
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
            InCombat(ST.GameplayManager.player, false);
        if (state == EnemyState.Idle && idleTimer >= Rng.Between(4, 8))
        {
            StartMoving(EnemyMovement.Walk, GetRandomPositionWithinSpawnerRange());
            // With the distance at which it stops in a fight it would hardly ever walk outwards, and the pack would gather in one heap.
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
            // It never has to come nearer than a walk leads, however short its range is.
            if (distance < MathF.Max(range * 1.15f, WalkStop * WalkStop) && !IsHidden)
            {
                StopMoving();
                PlayIdle();
            }
            else
                StartMoving(EnemyMovement.Walk, activeTarget.Transform.Position);
        }
        else if (distance <= range && !IsHidden)
        {
            StopMoving();
            AttackTarget();
            // Nobody can strike a hero who is immune: it stands and waits.
            if (!isAttacking)
                PlayIdle();
        }
        else
            StartMoving(EnemyMovement.Run, activeTarget.Transform.Position);
    }

    /// <summary>Nobody strikes from where the player cannot see him: he comes nearer first.</summary>
    private bool IsHidden => GameCamera.World.OrNull() is { } camera && IsSeen(camera, activeTarget!) && !IsSeen(camera, this);

    private static bool IsSeen(GameCamera camera, QVActor actor) =>
        camera.ToViewport(actor.Transform.Position) is { X: > PictureEdge and < 1 - PictureEdge, Y: > PictureEdge and < 1 - PictureEdge, Z: > 0 }
        && !Terrain.Hides(actor.Transform.Position);

    // Noticing.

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
            InCombat(ST.GameplayManager.player, true);
    }

    /// <summary>Joins the fight against somebody. Who already fights keeps his target.</summary>
    /// <param name="alsopullCloseEnemies">Neighbours within 4 units come along.</param>
    public virtual void InCombat(QVActor? damager, bool alsopullCloseEnemies)
    {
        if (state == EnemyState.Combat || !damager.Alive() || !damager.CanBeTargeted)
            return;
        if (alsopullCloseEnemies)
            foreach (var other in ST.GameplayManager.GetEnemiesInArea(Transform.Position, PullRadius, this))
                (other as Enemy)?.InCombat(damager, false);
        activeTarget = damager;
        state = EnemyState.Combat;
    }

    // Giving up.

    /// <summary>Too far from its place, or its target too far from it. The wider the world, the longer its patience.</summary>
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
        isAttacking = isAttackOnCooldown = turningDisabled = isJumping = false;
        RestartAttacks();
        activeTarget = null;
        EndPause();
        StartMoving(EnemyMovement.Rush, homePosition);
        state = EnemyState.Flee;
    }

    /// <summary>Appears near its spawner at once.</summary>
    public void TeleportToHome() => AppearAt(GetRandomPositionWithinSpawnerRange());

    public void AppearAt(Vector3 place)
    {
        if (teleporting)
            return;
        SetAnimatorSpeed(1);
        HoldBody(nameof(AppearAt), true);
        teleporting = true;
        if (pathfinder.Alive())
        {
            pathfinder.Teleport(place + Vector3.UnitY * 0.5f);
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

    private Vector3 GetRandomPositionWithinSpawnerRange() => spawner.OrNull()?.GetPlaceFor(this) ?? homePosition;

    // Moving.

    /// <summary>Idle and dead are seen at once; the other states show themselves by moving.</summary>
    public void SetState(EnemyState newState)
    {
        if (newState == state)
            return;
        switch (newState)
        {
            case EnemyState.Idle:
                // Forced: a rush home must not end as running on the spot. The clip of an attack is gone with it.
                animator.PlayAnim(animationName_Idle, isForced: animator.GetCurrentAnim() != animationName_Idle, isCrossFade: true);
                isAttacking = turningDisabled = isJumping = false;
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
        if (!CanOperate || isMovementPaused || isStationaryUnit || IsBoss || !pathfinder.Alive())
            return;
        switch (movementType)
        {
            case EnemyMovement.Walk:
                (pathfinder.MaxSpeed, pathfinder.TurnSpeed, pathfinder.StopDistance) = (walkSpeed, 300, WalkStop);
                animator.PlayAnim(animationName_Walk, isCrossFade: true);
                break;
            case EnemyMovement.Run:
                (pathfinder.MaxSpeed, pathfinder.TurnSpeed, pathfinder.StopDistance) = (runSpeed, 500, RunStop);
                animator.PlayAnim(animationName_Run, isCrossFade: true);
                break;
            case EnemyMovement.Rush:
                (pathfinder.MaxSpeed, pathfinder.TurnSpeed, pathfinder.StopDistance) = (runSpeed * 3, 1000, RushStop);
                SetAnimatorSpeed(2);
                animator.PlayAnim(animationName_Run, isUnInterruptable: true, isForced: true, isCrossFade: true);
                break;
        }
        pathfinder.Surrounds = movementType == EnemyMovement.Run;
        pathfinder.Destination = destination;
        pathfinder.MayMove = true;
    }

    /// <summary>Where a run ends: near enough for the next attack.</summary>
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

    /// <summary>Stands on the ground, falls on.</summary>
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

    private void Face(Vector3 place)
    {
        var way = (place - Transform.Position).Flat();
        if (way.LengthSquared() < 0.0001f)
            return;
        if (rb.Alive())
            rb.Rotation = Rotations.Look(way);
        else
            Transform.Rotation = Rotations.Look(way);
    }

    /// <summary>A blow stops it for a moment.</summary>
    private void PauseMoving()
    {
        if (pauseRoutine is not { IsOver: false } && Object.ActiveInHierarchy && !getHitDistruptionDisabled)
            pauseRoutine = Run(MovementPaused());
    }

    private IEnumerator MovementPaused()
    {
        if (!isMovementPaused && pathfinder is { MayMove: true } agent && agent.Alive())
        {
            ResetVelocity();
            isMovementPaused = true;
            agent.Standing.Set(nameof(PauseMoving), true);
            yield return EnemyManager.wait_04;
            EndPause();
            // While all enemies wait for the hero it goes on waiting, too.
            if (!actDelayed)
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

    /// <summary>Who falls through the ground is put back on it.</summary>
    private void FixPathfindFall()
    {
        if (!pathfinder.Alive() || !pathfinder.Enabled || !rb.Alive() || rb.IsKinematic || isDead || rb.Velocity.LengthSquared() <= FallSpeed)
            return;
        if (PathService.Active.OrNull()?.Nearest(Transform.Position) is not { } node)
            return;
        rb.Velocity = Vector3.Zero;
        rb.Position = node.Position;
        pathfinder.Teleport(node.Position);
    }

    private bool HasArrived => isStationaryUnit || !pathfinder.Alive() || pathfinder.Arrived;

    private void PlayIdle() => animator.PlayAnim(animationName_Idle, isCrossFade: true);

    /// <summary>What its state looks like on the way.</summary>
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

    /// <summary>Ice holds it still; who thaws goes on at the usual speed.</summary>
    private void SetAnimatorSpeed(float speed)
    {
        if (!isFrozen && animator.animatorComponent.Alive())
            animator.animatorComponent.Speed = speed;
    }
}
