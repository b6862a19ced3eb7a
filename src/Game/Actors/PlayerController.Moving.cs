using System.Numerics;

namespace Game;

// From the stick to the ground: direction, speed, facing.
public partial class PlayerController
{
    /// <summary>Up on the stick is where the camera looks.</summary>
    private const float StickTurn = -45;

    private const float StickTremble = 0.005f;
    private const float TurnSpeed = 20;
    private const float AimSpeed = 15;
    private const float AimAhead = 3.5f;
    private const float AimHeight = 2;

    /// <summary>A rider turns his waist no further than this.</summary>
    private const float FarthestWaist = 100;

    /// <summary>Below this height there is nothing any more.</summary>
    private const float WorldBottom = -65;

    // What counts as ground underfoot: up and down stairs at a run, but neither up walls nor down ledges.
    private const float HighestStep = 0.4f;
    private const float DeepestStep = 0.5f;
    private const float SteepestGround = 50;

    /// <summary>Steepest bed of a lake for a swimmer: with the usual limit a crease could hold him before the shore until he freezes.</summary>
    private const float SteepestBed = 60;

    /// <summary>By how much casts ahead of him are slimmer than he is: none sees what it begins in.</summary>
    private const float SkinGap = 0.05f;

    private static readonly LayerMask groundMask = LayerMask.Of(Layer.Climbable, Layer.Ground);

    /// <summary>His soles rest on something, if only on the edge of a stair.</summary>
    private bool hasFooting;

    private bool IsOnFoot => currentState == Standing || currentState == Running || currentState == Rolling;

    /// <summary>While the stick's input is locked only its horizontal axis counts.</summary>
    public bool isJoystickMoving =>
        MathF.Abs(joystick.Horizontal) > StickTremble || MathF.Abs(joystick.Vertical) > StickTremble && !cantMoveByInput;

    /// <summary>The player holds the stick and pushes it anywhere, whoever moves the hero now.</summary>
    public bool isSteered => joystick.isTouching && joystick.Direction.LengthSquared() > StickTremble * StickTremble;

    /// <summary>Where the stick points to in the world, in degrees around the up axis.</summary>
    private float InputHeading => MathF.Atan2(joystick.Horizontal, joystick.Vertical) * 180 / MathF.PI + StickTurn;

    public Vector3 InputDirection
    {
        get
        {
            float heading = InputHeading * MathF.PI / 180;
            return new(MathF.Sin(heading), 0, MathF.Cos(heading));
        }
    }

    /// <summary>Units per second on the ground.</summary>
    public float MovementSpeed()
    {
        float speed = playerBaseMovementSpeed * (1 + 0.65f * stats.GetActualStatCapped(Stat.MovementSpeed) / 100);
        return currentState == Swimming || currentState == Jumping && Jumping.isDiving ? speed * 0.8f : speed;
    }

    public override float OnGetDefaultMovementSpeed() => MovementSpeed();

    /// <summary>Moves the hero as the stick says; states call it in their fixed steps.</summary>
    public void CanMove()
    {
        if (canMoveDisabled)
            return;
        FreezeUnderScreens();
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
            // Whoever lets go in the air still flies on, and rolls.
            if (currentState == Jumping || currentState == Rolling)
                rb.Velocity = HeedBrinks(rb.Velocity);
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
        OnMove?.Invoke();
        if (!isGrounded && !launchedInAir)
            velocity.Y = Math.Clamp(velocity.Y, -100, 5);
        rb.Velocity = HeedBrinks(SlideAlongBosses(SlideAlongSteeps(velocity)));
        if (!isUsingMountAnimations)
            BlendRun(facesInput);
    }

    /// <summary>The legs run ahead, back or sideways, as the body is turned against its way.</summary>
    private void BlendRun(bool facesInput)
    {
        if (!charTypeReferences.Alive())
            return;
        var way = facesInput && !Professions.PerformingAction ? Vector3.UnitZ : Transform.InverseDirection(rb.Velocity).Unit();
        charTypeReferences.animatorComponent.SetFloat("X", way.X);
        charTypeReferences.animatorComponent.SetFloat("Z", way.Z);
    }

    /// <summary>A screen that covers the game stops the hero in the middle of his step.</summary>
    private void FreezeUnderScreens()
    {
        if (!disabledByUi || animator.animatorComponent is not { Speed: not 0 } body || !body.Alive())
            return;
        CancelAttacks();
        body.Speed = 0;
        velocityCache = rb.Velocity;
        HoldBody(coveredByUi, true);
    }

    /// <summary>Once nothing covers him he goes on, also if nobody holds the stick any more: he has to defend himself.</summary>
    private void GoOnAfterScreens()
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

    private Vector3 AheadOf(Vector3 direction) => Transform.Position + (direction * AimAhead).Flat() + Vector3.UnitY * AimHeight;

    /// <summary>The mount runs where the stick points, the rider's waist turns to his enemies.</summary>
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
        bool isPlaced = rotationBeingChangedExternally && !isGathering;
        if (isPlaced)
            aim.Position = AheadOf(Transform.Forward);
        if (isPlaced || !rotationBeingChangedExternally)
        {
            aimController.rig?.Weight = isPlaced ? 0 : 1;
            aimController.waistIK?.Weight = isPlaced ? 0 : 1;
        }
        if (!rotationBeingChangedExternally)
        {
            var way = (point - Transform.Position).Flat();
            float angle = Vectors.SignedAngle(Transform.Forward, way);
            if (MathF.Abs(angle) > FarthestWaist)
                point = Transform.Position + Transform.Forward.RotateVector(angle < 0 ? -FarthestWaist : FarthestWaist).Flat() * (way.Length() * 1.5f)
                    + Vector3.UnitY * AimHeight;
        }
        if (isGathering && Professions.activeProfessionInteractable is { } node && node.Alive())
            point = node.Transform.Position.WithY(Transform.Position.Y + AimHeight);
        if (!isPlaced)
            aim.Position = Maths.Lerp(aim.Position, point, Time.FixedStep * AimSpeed);
    }

    private void FallPrevention()
    {
        if (Transform.Position.Y >= WorldBottom)
            return;
        // The dead are fetched when they rise.
        if (isDead)
        {
            HoldBody(Revival, true);
            return;
        }
        HoldBody(this, true);
        Teleport(ST.GameplayManager.ActiveMode?.Checkpoint ?? Vector3.Zero, isWithHeroicLanding: true);
    }

    /// <summary>Stops him as soon as the stick is let go, or a screen covers him. Not in a jump, in whose first moment `isGrounded` is still set.</summary>
    private void BrakeChar()
    {
        if ((!isSteered || disabledByUi) && isGrounded && currentState != Rolling && currentState != Jumping && !rb.IsKinematic)
            rb.Velocity = Vector3.Zero;
    }

    /// <summary>
    /// Keeps his soles on the ground: over bumps, stairs and slopes he is drawn to the height of the next step's ground,
    /// with <see cref="stickToGroundForce"/> at most. Where the ground ends he leaves it level.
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
        float most = stickToGroundForce * Time.FixedStep;
        float climb = Math.Clamp((ground.Height - Transform.Position.Y) / Time.FixedStep, -most, most);
        // Over a drop he steps out level, instead of rolling off its edge.
        if (climb < 0 && !Physics.RayCast(Above(next), -Vector3.UnitY, HighestStep + DeepestStep, groundMask, triggers: false))
            climb = 0;
        rb.Velocity = velocity.WithY(climb);
        rb.RideOn(ground.Floor);
        rb.Accelerate(-Physics.Gravity);
    }

    /// <summary>The height at which his soles would rest at a place, and what they would touch where; none within a step's reach.</summary>
    private (float Height, Vector3 Point, Collider Floor)? FindGround(Vector3 place)
    {
        var from = Above(place) + Vector3.UnitY * Radius;
        return Physics.SphereCast(from, Radius, -Vector3.UnitY, out var hit, HighestStep + DeepestStep, groundMask, triggers: false)
            ? (from.Y - Radius - hit.Distance, hit.Point, hit.Collider)
            : null;
    }

    /// <summary>Whatever is too steep stops him like a wall, on the ground and in the air; else his speed would carry him up.</summary>
    private Vector3 SlideAlongSteeps(Vector3 velocity) =>
        RunsInto(velocity.Flat(), Radius + SkinGap, groundMask, out var hit)
        && SlopeOf(hit.Normal) > (currentState == Swimming ? SteepestBed : SteepestGround) && !IsStep(hit.Point, velocity.Flat().Unit())
            ? SlideAlong(velocity, hit)
            : velocity;

    /// <summary>He does not press against them: whoever kept running at one pushed it away step by step, until it gave up and was healed.</summary>
    private Vector3 SlideAlongBosses(Vector3 velocity)
    {
        // They are broadest above the ground: his shoulders meet them first.
        const float shoulders = 1.5f;
        return isGrounded && RunsInto(velocity.Flat(), shoulders, GameplayManager.enemyLayerMask, out var hit)
            && hit.Collider.GetInParents<EnemyBoss>() is not null
                ? SlideAlong(velocity, hit)
                : velocity;
    }

    /// <summary>Within the next step, at this height above his soles.</summary>
    private bool RunsInto(Vector3 way, float height, LayerMask mask, out Hit hit) =>
        Physics.SphereCast(
            Transform.Position + Vector3.UnitY * height, Radius - SkinGap, way, out hit, way.Length() * Time.FixedStep + SkinGap * 2, mask, triggers: false);

    /// <summary>Only what leads into it is taken from his speed.</summary>
    private static Vector3 SlideAlong(Vector3 velocity, Hit hit)
    {
        var wall = hit.Normal.Flat().Unit();
        return velocity - wall * MathF.Min(0, Vector3.Dot(velocity, wall));
    }

    /// <summary>Just behind the point that he runs into lies ground that he can step on.</summary>
    private bool IsStep(Vector3 point, Vector3 way) =>
        Physics.RayCast(
            Above(Transform.Position + (point - Transform.Position).Flat() + way * 0.05f), -Vector3.UnitY,
            out var top, HighestStep, groundMask, triggers: false)
        && top.Point.Y > point.Y - 0.01f && !(SlopeOf(top.Normal) > SteepestGround);

    /// <summary>As high above a place as he can step.</summary>
    private static Vector3 Above(Vector3 place) => place + Vector3.UnitY * HighestStep;

    private float Radius => (col as CapsuleCollider)?.Radius ?? 0.3f;
}
