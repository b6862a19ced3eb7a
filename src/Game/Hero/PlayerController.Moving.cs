using System.Numerics;

namespace Game;

// Movement on foot: direction, speed, and contact with the ground.
public partial class PlayerController
{
    /// <summary>Rotation of the joystick's direction in degrees. It makes "up" the direction in which the camera looks.</summary>
    private const float JoystickAngle = -45;

    /// <summary>Length of the joystick's input up to which the joystick counts as released.</summary>
    private const float MinJoystickInput = 0.005f;
    private const float TurnSpeed = 20;
    private const float AimSpeed = 15;
    private const float AimDistance = 3.5f;
    private const float AimHeight = 2;

    /// <summary>Maximum angle in degrees that a rider turns his waist.</summary>
    private const float MaxWaistAngle = 100;

    /// <summary>Height below which the hero has fallen out of the world.</summary>
    private const float WorldBottom = -65;

    // Limits for the ground that the hero can walk on: units that he can step up and down, and the slope in degrees. Stairs are within these limits, but walls
    // and ledges aren't.
    private const float MaxStepUp = 0.4f;
    private const float MaxStepDown = 0.5f;
    internal const float MaxGroundSlope = 50;

    /// <summary>
    /// Steepest lake bed, in degrees, that a swimmer can cross. With the normal limit, he could get stuck in front of the shore until he freezes.
    /// </summary>
    private const float MaxBedSlope = 60;

    /// <summary>How much thinner than the hero's body the casts in front of him are, in units. A cast ignores what it already touches at its start.</summary>
    private const float CastMargin = 0.05f;

    private static readonly LayerMask groundMask = LayerMask.Of(Layer.Climbable, Layer.Ground);

    /// <summary>Whether the hero's feet rest on something, even if it is only the edge of a step.</summary>
    private bool hasFooting;

    private bool IsOnFoot => currentState == Standing || currentState == Running || currentState == Rolling;

    /// <summary>Whether the joystick is being moved. While the hero can't be moved by input, only the horizontal axis counts.</summary>
    public bool isJoystickMoving =>
        MathF.Abs(joystick.Horizontal) > MinJoystickInput || MathF.Abs(joystick.Vertical) > MinJoystickInput && !cantMoveByInput;

    /// <summary>Whether the player is moving the joystick. This can be true even while something else moves the hero.</summary>
    public bool isSteered => joystick.isTouching && joystick.Direction.LengthSquared() > MinJoystickInput * MinJoystickInput;

    /// <summary>Direction of the joystick in the world, in degrees around the vertical axis.</summary>
    private float InputHeading => MathF.Atan2(joystick.Horizontal, joystick.Vertical) * 180 / MathF.PI + JoystickAngle;

    public Vector3 InputDirection
    {
        get
        {
            float heading = InputHeading * MathF.PI / 180;
            return new(MathF.Sin(heading), 0, MathF.Cos(heading));
        }
    }

    /// <summary>Returns the hero's speed on the ground in units per second. In water he is slower.</summary>
    public float MovementSpeed()
    {
        float speed = playerBaseMovementSpeed * (1 + 0.65f * stats.GetActualStatCapped(Stat.MovementSpeed) / 100);
        return currentState == Swimming || currentState == Jumping && Jumping.isDiving ? speed * 0.8f : speed;
    }

    public override float OnGetDefaultMovementSpeed() => MovementSpeed();

    /// <summary>Moves the hero in the direction of the joystick. Called by the movement states every physics step.</summary>
    public void CanMove()
    {
        if (canMoveDisabled)
            return;
        FreezeUnderWindows();
        if (!CanOperate)
            return;
        if (remainStationary)
        {
            rb.Velocity = Vector3.Zero;
            return;
        }
        if (!isSteered)
        {
            aimController.OrNull()?.centerTargeter.Position = AheadOf(Transform.Forward);
            // In the air and during a roll, the hero keeps moving after the joystick has been released.
            if (currentState == Jumping || currentState == Rolling)
                rb.Velocity = AvoidDeadlyEdges(rb.Velocity);
            return;
        }

        var direction = InputDirection;
        bool facesInput = targeter.OrNull() is not { activeTargets.Count: > 0 } || activeJumpStyle == JumpStyle.Dive;
        var toTargets = facesInput ? direction : (ST.GetTargetsCenterPoint(targeter.activeTargets) - Transform.Position).Flat();
        if (isUsingMountAnimations)
        {
            TurnTowards(direction);
            AimFromSaddle(facesInput ? AheadOf(Transform.Forward) : Transform.Position + toTargets + toTargets.Unit() * 1.5f);
        }
        else if (!rotationBeingChangedExternally)
            TurnTowards(toTargets);

        var velocity = direction * MovementSpeed();
        velocity.Y = rb.Velocity.Y;
        if (isGrounded && currentState != Jumping)
            velocity.Y -= Math.Clamp(MovementSpeed() / 2.25f, 2, 10);
        else if (activeJumpStyle is JumpStyle.Free or JumpStyle.None)
            velocity.Y -= 0.4f;
        OnMove.Raise();
        if (!isGrounded && !launchedInAir)
            velocity.Y = Math.Clamp(velocity.Y, -100, 5);
        rb.Velocity = AvoidDeadlyEdges(SlideAlongBosses(SlideAlongSteepSlopes(velocity)));
        if (!isUsingMountAnimations)
            BlendRun(facesInput);
    }

    /// <summary>Makes the legs run forward, backward or sideways, because the hero may be facing his targets instead of his direction.</summary>
    private void BlendRun(bool facesInput)
    {
        if (!charTypeReferences.Alive())
            return;
        var direction = facesInput && !Professions.PerformingAction ? Vector3.UnitZ : Transform.InverseDirection(rb.Velocity).Unit();
        var body = charTypeReferences.animatorComponent;
        body.SetFloat("X", direction.X);
        body.SetFloat("Z", direction.Z);
        // There are separate clips for running backward. While he runs sideways, keep the current ones. Otherwise his legs would turn around again and again.
        // When he has just jumped, the animator still plays the run, but the jump is already pending.
        if (currentState == Running && body.CurrentState().Name is "Running" or "RunningBack" && MathF.Abs(direction.Z) > 0.2f)
            body.SetTrigger(direction.Z > 0 ? "Running" : "RunningBack");
    }

    /// <summary>Freezes the hero in the middle of his movement while a window covers the game.</summary>
    private void FreezeUnderWindows()
    {
        if (!disabledByUi || animator.animatorComponent is not { Speed: not 0 } body || !body.Alive())
            return;
        CancelAttacks();
        body.Speed = 0;
        velocityCache = rb.Velocity;
        HoldBody(coveredByUi, true);
    }

    /// <summary>
    /// Releases the hero when no window covers the game anymore. This doesn't wait for joystick input, because he may have to defend himself.
    /// </summary>
    private void ResumeAfterWindows()
    {
        if (disabledByUi || animator.animatorComponent is not { Speed: not 1 } body || !body.Alive())
            return;
        body.Speed = 1;
        HoldBody(coveredByUi, false);
        if (!rb.IsKinematic)
            rb.Velocity = velocityCache;
    }

    private void CancelAttacks()
    {
        foreach (var weapon in activeWeapons)
            weapon.CancelAndStopAttack();
    }

    private void TurnTowards(Vector3 direction) =>
        rb.TurnTo(Quaternion.Slerp(rb.Rotation, Rotations.Look(direction), Math.Clamp(Time.FixedStep * TurnSpeed, 0, 1)));

    private Vector3 AheadOf(Vector3 direction) => Transform.Position + (direction * AimDistance).Flat() + Vector3.UnitY * AimHeight;

    /// <summary>Turns the rider's waist toward his enemies, while the mount runs in the direction of the joystick.</summary>
    private void AimFromSaddle(Vector3 point)
    {
        if (!aimController.Alive())
            return;
        var aim = aimController.centerTargeter;
        if (activeWeapons.Count > 0 && activeWeaponType == QVWeaponType.WoodenBow)
        {
            aimController.rig?.Weight = 0;
            return;
        }
        point.Y = Transform.Position.Y + AimHeight;
        bool isGathering = Professions.PerformingAction;
        bool isTurnedExternally = rotationBeingChangedExternally && !isGathering;
        if (isTurnedExternally)
            aim.Position = AheadOf(Transform.Forward);
        if (isTurnedExternally || !rotationBeingChangedExternally)
        {
            aimController.rig?.Weight = isTurnedExternally ? 0 : 1;
            aimController.waistIK?.Weight = isTurnedExternally ? 0 : 1;
        }
        if (!rotationBeingChangedExternally)
        {
            var toPoint = (point - Transform.Position).Flat();
            float angle = Vectors.SignedAngle(Transform.Forward, toPoint);
            if (MathF.Abs(angle) > MaxWaistAngle)
                point = Transform.Position + Transform.Forward.RotateVector(angle < 0 ? -MaxWaistAngle : MaxWaistAngle).Flat() * (toPoint.Length() * 1.5f)
                    + Vector3.UnitY * AimHeight;
        }
        if (isGathering && Professions.activeProfessionInteractable is { } node && node.Alive())
            point = node.Transform.Position.WithY(Transform.Position.Y + AimHeight);
        if (!isTurnedExternally)
            aim.Position = Maths.Lerp(aim.Position, point, Time.FixedStep * AimSpeed);
    }

    private void FallPrevention()
    {
        if (Transform.Position.Y >= WorldBottom)
            return;
        // A dead hero stays where he is until he is revived.
        if (isDead)
        {
            HoldBody(Revival, true);
            return;
        }
        HoldBody(this, true);
        Teleport(ST.GameplayManager.ActiveMode?.Checkpoint ?? Vector3.Zero, isWithHeroicLanding: true);
    }

    /// <summary>
    /// Stops the hero when the joystick is released or a window covers the game. Jumps must be excluded, because `isGrounded` is still set when they begin.
    /// </summary>
    private void BrakeChar()
    {
        if ((!isSteered || disabledByUi) && isGrounded && currentState != Rolling && currentState != Jumping && !rb.IsKinematic)
            rb.Velocity = Vector3.Zero;
    }

    /// <summary>
    /// Keeps the hero's feet on the ground. On bumps, stairs and slopes, he moves up or down to the height of the ground below his next position, at a speed
    /// limited by <see cref="stickToGroundForce"/>. Where the ground ends, he leaves it horizontally.
    /// </summary>
    private void StickToGround()
    {
        isGrounded &= !launchedInAirWaiting;
        hasFooting = false;
        if (!isGrounded || isDisabled || disabledByTutorial || disabledByUi || rb.IsKinematic
            || !IsOnFoot && !(currentState == Swimming && !Swimming.isSnapped))
            return;
        var velocity = rb.Velocity;
        var next = Transform.Position + velocity.Flat() * Time.FixedStep;
        if (FindGround(next) is not { } ground)
        {
            rb.Velocity = velocity.WithY(MathF.Max(velocity.Y, 0));
            return;
        }
        hasFooting = true;
        float maxSpeed = stickToGroundForce * Time.FixedStep;
        float verticalSpeed = Math.Clamp((ground.Height - Transform.Position.Y) / Time.FixedStep, -maxSpeed, maxSpeed);
        // At a drop, let the hero step off horizontally. Otherwise he would roll over the edge. The speed isn't 0, because the solver applies gravity in two
        // steps. If the hero stood on the edge, he would slowly rise.
        if (verticalSpeed < 0 && !Physics.RayCast(Above(next), -Vector3.UnitY, MaxStepUp + MaxStepDown, groundMask, triggers: false))
            verticalSpeed = Physics.Gravity.Y * Time.FixedStep / 4;
        rb.Velocity = velocity.WithY(verticalSpeed);
        rb.RideOn(ground.Floor);
        rb.Accelerate(-Physics.Gravity);
    }

    /// <summary>
    /// Returns the height that the hero's feet would have at a position, and the point and collider that they would touch. Returns null if there is no ground
    /// within the height of a step.
    /// </summary>
    private (float Height, Vector3 Point, Collider Floor)? FindGround(Vector3 position)
    {
        var from = Above(position) + Vector3.UnitY * Radius;
        return Physics.SphereCast(from, Radius, -Vector3.UnitY, out var hit, MaxStepUp + MaxStepDown, groundMask, triggers: false)
            ? (from.Y - Radius - hit.Distance, hit.Point, hit.Collider)
            : null;
    }

    /// <summary>
    /// Makes slopes that are too steep stop the hero like walls, on the ground and in the air. Otherwise his speed would carry him up the slope.
    /// </summary>
    private Vector3 SlideAlongSteepSlopes(Vector3 velocity) =>
        RunsInto(velocity.Flat(), Radius + CastMargin, groundMask, out var hit)
        && SlopeOf(hit.Normal) > (currentState == Swimming ? MaxBedSlope : MaxGroundSlope) && !IsStep(hit.Point, velocity.Flat().Unit())
            ? SlideAlong(velocity, hit)
            : velocity;

    /// <summary>
    /// Makes the hero slide along bosses instead of pushing them. Otherwise a player could push a boss so far that he gives up the fight and heals.
    /// </summary>
    private Vector3 SlideAlongBosses(Vector3 velocity)
    {
        // Bosses are widest above the ground, so the hero's shoulders touch them first.
        const float shoulderHeight = 1.5f;
        return isGrounded && RunsInto(velocity.Flat(), shoulderHeight, GameplayManager.enemyLayerMask, out var hit)
            && hit.Collider.GetInParents<EnemyBoss>() is not null
                ? SlideAlong(velocity, hit)
                : velocity;
    }

    /// <summary>Returns whether the hero runs into something in the next physics step. `height`: distance above his feet at which this is checked.</summary>
    private bool RunsInto(Vector3 velocity, float height, LayerMask mask, out Hit hit) =>
        Physics.SphereCast(
            Transform.Position + Vector3.UnitY * height, Radius - CastMargin, velocity, out hit, velocity.Length() * Time.FixedStep + CastMargin * 2, mask,
            triggers: false);

    /// <summary>Removes the part of the velocity that leads into an obstacle.</summary>
    private static Vector3 SlideAlong(Vector3 velocity, Hit hit)
    {
        var wall = hit.Normal.Flat().Unit();
        return velocity - wall * MathF.Min(0, Vector3.Dot(velocity, wall));
    }

    /// <summary>Returns whether the hero can step up onto the obstacle that he runs into at a point.</summary>
    private bool IsStep(Vector3 point, Vector3 direction) =>
        Physics.RayCast(
            Above(Transform.Position + (point - Transform.Position).Flat() + direction * 0.05f), -Vector3.UnitY,
            out var top, MaxStepUp, groundMask, triggers: false)
        && top.Point.Y > point.Y - 0.01f && !(SlopeOf(top.Normal) > MaxGroundSlope);

    /// <summary>Returns a position raised by the height that the hero can step up.</summary>
    private static Vector3 Above(Vector3 position) => position + Vector3.UnitY * MaxStepUp;

    private float Radius => (col as CapsuleCollider)?.Radius ?? 0.3f;
}
