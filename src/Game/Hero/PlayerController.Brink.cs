using System.Numerics;

namespace Game;

// Keeps the hero from running over deadly edges. If the next step would kill him, he stops and the player is told why. In the open world, he goes on if the
// player keeps steering him there. If he approaches an edge at an angle, he runs along it.
public partial class PlayerController
{
    /// <summary>Hazards that would kill the hero.</summary>
    internal enum TerrainHazard
    {
        Abyss,

        /// <summary>Water that is too deep for a hero who can't swim. In ice water and lava, any depth is too deep.</summary>
        Water,
    }

    /// <summary>How many seconds the player must keep steering the hero toward a deadly edge before he goes over it.</summary>
    private const float InsistingSeconds = 6;

    /// <summary>Distance in units ahead of the hero's next position at which hazards are detected.</summary>
    private const float LookAhead = 0.45f;

    /// <summary>
    /// Height in units from which rays are cast down to detect hazards. It is above water that the hero can wade through, but below anything that hangs over a
    /// path.
    /// </summary>
    private const float LookDownHeight = 1.3f;

    /// <summary>Upward speed in units per second at the start of a leap.</summary>
    private const float LeapSpeed = 4.4f;

    /// <summary>Minimum horizontal speed in units per second for a leap.</summary>
    private const float MinLeapSpeed = 4;

    private static readonly LayerMask depthMask = LayerMask.Of(Layer.Climbable, Layer.Ground, Layer.Water, Layer.FallToDeath);

    private static readonly LayerMask obstacleMask = LayerMask.Of(Layer.Obstacle, Layer.WorldWallLikeGate);

    /// <summary>Minimum number of seconds between two warnings. In between, the hero only stops.</summary>
    private const float WarningInterval = 25;

    private double lastHeldBack = double.NegativeInfinity, lastWarning = double.NegativeInfinity;
    private float insistedSeconds;

    /// <summary>The last safe point that the hero's feet touched. If he stands on an edge, this point is on the ground next to him.</summary>
    private Vector3 footing;

    /// <summary>Direction in which the hero runs along a deadly edge instead of over it, or null.</summary>
    private Vector3? directionAlongEdge;

    /// <summary>Returns the velocity, changed if necessary so that the hero stops at a deadly edge or runs along it.</summary>
    private Vector3 AvoidDeadlyEdges(Vector3 velocity)
    {
        directionAlongEdge = null;
        var groundVelocity = velocity.Flat();
        if (groundVelocity.LengthSquared() < 0.01f || currentState == Swimming)
            return velocity;
        var hazardBelow = HazardAt(Transform.Position);
        var toFooting = (footing - Transform.Position).Flat();
        // While the hero's feet still touch the edge, treat him as if he were in front of it. Enemies may have pushed him there, or he is cutting a corner.
        bool isOnEdge = hazardBelow == TerrainHazard.Abyss && isGrounded && currentState != Jumping && toFooting.Length() is > 0.01f and < 1;
        if (hazardBelow is { } hazard && !isOnEdge)
            return LeaveEdge(hazard, velocity);
        bool isTooDeep = isGrounded && HazardAt(Transform.Position, isAhead: true) == TerrainHazard.Water;
        // The hero has slid off a boulder into water that is too deep, so send him back.
        if (isTooDeep && insistedSeconds <= InsistingSeconds && toFooting.Length() is > 0.01f and < 1 && Vector3.Dot(groundVelocity, toFooting) < 0)
            return (toFooting.Unit() * groundVelocity.Length()).WithY(velocity.Y);
        // If the water is this deep all around the hero, let him go wherever it doesn't get deeper.
        if (isTooDeep && Transform.Position + PastObstacles(groundVelocity).Unit() * LookAhead is var next
            && HazardAt(next) is null && FindGround(next)?.Height > Transform.Position.Y - 0.02f)
            return velocity;
        if (isGrounded && !isTooDeep && FindGround(Transform.Position) is { } ground)
            footing = ground.Point;
        // During a roll, the hero only leaps if the player steers him.
        if (HazardAhead(groundVelocity, mayLeap: isSteered || currentState == Jumping) is not { } ahead)
        {
            insistedSeconds = 0;
            return velocity;
        }
        if (TurnAlongEdge(groundVelocity) is { } turned)
            return turned.WithY(velocity.Y);
        insistedSeconds = Time.Now - lastHeldBack < 0.3 ? insistedSeconds + Time.FixedStep : 0;
        lastHeldBack = Time.Now;
        // In game modes, never let the hero go over the edge, because the player would lose the run.
        if (insistedSeconds > InsistingSeconds && ST.GameplayManager.gameMode == GameMode.OpenWorld)
            return velocity;
        if (isGrounded)
            WarnOf(ahead);
        return (isOnEdge ? toFooting.Unit() * groundVelocity.Length() : Vector3.Zero).WithY(velocity.Y);
    }

    /// <summary>Returns the hero's velocity while he is already beyond a deadly edge.</summary>
    private Vector3 LeaveEdge(TerrainHazard hazardBelow, Vector3 velocity)
    {
        var groundVelocity = velocity.Flat();
        var flight = rb.Velocity.Flat();
        // In water and lava, let the hero walk in any direction, so that he gets out.
        bool getsAcross = hazardBelow != TerrainHazard.Abyss && flight.Length() < MinLeapSpeed || CanLeap(groundVelocity.Unit(), groundVelocity.Length());
        // Only follow the joystick if the hero will reach the other side. Otherwise he could turn around in the middle of a leap and fall.
        if (getsAcross)
        {
            activeJumpDirection = isSteered ? InputDirection : groundVelocity.Unit();
            return velocity;
        }
        // The hero has hit an enemy or a wall. Keep pushing him in the direction of the jump, so that he flies on or grabs the wall.
        if (flight.Length() < MinLeapSpeed)
            return (activeJumpDirection * groundVelocity.Length()).WithY(velocity.Y);
        activeJumpDirection = flight.Unit();
        return flight.WithY(velocity.Y);
    }

    /// <summary>
    /// Returns the velocity, turned just enough to stay on this side of the edge. Returns null if both sides are equally close, because the hero is steered
    /// straight at the edge.
    /// </summary>
    private Vector3? TurnAlongEdge(Vector3 velocity)
    {
        // Offset that keeps the hero away from the edge while he runs along it.
        var margin = velocity.Unit() * 0.2f;
        for (float angle = 15; angle < 80; angle += 15)
        {
            Vector3 left = velocity.RotateVector(-angle), right = velocity.RotateVector(angle);
            bool isLeftSafe = HazardAhead(left, mayLeap: false, margin) is null, isRightSafe = HazardAhead(right, mayLeap: false, margin) is null;
            if (isLeftSafe && isRightSafe)
                return null;
            if (!isLeftSafe && !isRightSafe)
                continue;
            var turned = isLeftSafe ? left : right;
            directionAlongEdge = turned.Unit();
            return turned * MathF.Sqrt(MathF.Cos(angle * Maths.DegreesToRadians));
        }
        return null;
    }

    private void WarnOf(TerrainHazard hazard)
    {
        if (Time.Now - lastWarning <= WarningInterval)
            return;
        lastWarning = Time.Now;
        NotificationWithDelay(ST.GetLocalizedString(LocalizationTable.Tutorial, hazard == TerrainHazard.Abyss ? "tutorial_no_ground" : "tutorial_cant_swim"));
    }

    /// <summary>Moves the hero back to safe ground if he has stopped, or was pushed, just beyond a deadly edge.</summary>
    internal void StepBack()
    {
        const float maxDistance = 1.5f;
        var toFooting = footing - Transform.Position;
        if (CanOperate && toFooting.Length() < maxDistance && toFooting.Flat() != Vector3.Zero && HazardAt(Transform.Position) == TerrainHazard.Abyss
            && HazardAt(footing) is null)
            rb.Velocity = toFooting.Unit() * MovementSpeed();
    }

    /// <summary>Returns the hazard that the next steps lead into, or null if there is none.</summary>
    /// <param name="mayLeap">Whether to ignore a gap that the hero can leap over.</param>
    private TerrainHazard? HazardAhead(Vector3 velocity, bool mayLeap, Vector3 margin = default)
    {
        velocity = PastObstacles(velocity);
        var direction = velocity.Unit();
        float distanceAhead = LookAhead + velocity.Length() * Time.FixedStep;
        return HazardAt(Transform.Position + direction * distanceAhead + margin, isAhead: true) is { } hazard
            && !Physics.RayCast(Transform.Position + Vector3.UnitY * 0.6f, direction, distanceAhead + 0.3f, groundMask, triggers: false)
            && !(mayLeap && hazard == TerrainHazard.Abyss && CanLeap(direction, velocity.Length()))
                ? hazard
                : null;
    }

    /// <summary>
    /// Returns the velocity, changed if necessary so that the hero slides past an obstacle in front of him. Walls are obstacles until he can climb.
    /// </summary>
    private Vector3 PastObstacles(Vector3 velocity)
    {
        const float chestHeight = 0.7f;
        return RunsInto(velocity, chestHeight, canClimb ? obstacleMask : obstacleMask | climbMask, out var hit) ? SlideAlong(velocity, hit) : velocity;
    }

    /// <summary>Returns the hazard at a position, or null if it is safe.</summary>
    /// <param name="isAhead">Whether the position is in front of the hero. He then stops just before the water gets too deep.</param>
    internal static TerrainHazard? HazardAt(Vector3 position, bool isAhead = false)
    {
        const float depthMargin = 0.2f;
        if (!Physics.SphereCast(position + Vector3.UnitY * LookDownHeight, 0.05f, -Vector3.UnitY, out var hit, AboveWorldHeight, depthMask))
            return null;
        if (hit.Layer == Layer.FallToDeath)
            return TerrainHazard.Abyss;
        if (hit.Layer != Layer.Water || canSwim)
            return null;
        bool isPlain = !WaterTypeSetter.IsHarmful(hit.Collider);
        if (isAhead && !isPlain)
            return TerrainHazard.Water;
        float maxDepth = isPlain ? WadingDepth - (isAhead ? depthMargin : 0) : HarmfulWadingDepth;
        return Physics.RayCast(hit.Point, -Vector3.UnitY, maxDepth, groundMask, triggers: false) ? null : TerrainHazard.Water;
    }

    /// <summary>Returns whether a leap would take the hero to safe ground, or to a wall that he can climb.</summary>
    private bool CanLeap(Vector3 direction, float speed)
    {
        const float stepSeconds = 0.08f, bodyRadius = 0.1f, maxSeconds = 3, startOffset = 0.25f, maxRun = 1;
        if (speed < MinLeapSpeed)
            return false;
        var position = Transform.Position + Vector3.UnitY * (bodyRadius + 0.05f) - (isGrounded ? direction : Vector3.UnitY) * startOffset;
        // On the ground, the hero first runs to the point where he will take off. This way, the result doesn't depend on his distance from the edge.
        for (float run = 0; isGrounded && run < maxRun && HasGroundAhead(Transform.Position + direction * run, direction); run += speed * Time.FixedStep)
            position += direction * (speed * Time.FixedStep);
        var velocity = (direction * speed * 0.95f).WithY(isGrounded ? LeapSpeed : rb.Velocity.Y);
        for (float seconds = 0; seconds < maxSeconds; seconds += stepSeconds)
        {
            var movement = velocity * stepSeconds;
            velocity += Physics.Gravity * stepSeconds;
            // Cast slightly farther than the step, because the next cast ignores what it already touches at its start.
            if (Physics.SphereCast(position, bodyRadius, movement, out var hit, movement.Length() + bodyRadius, depthMask))
                return hit.Layer is not (Layer.FallToDeath or Layer.Water)
                    && (SlopeOf(hit.Normal) < MaxGroundSlope
                        ? HazardAt(position + movement.Unit() * hit.Distance + direction * LookAhead) is null
                        : canClimb && IsWall(position + Vector3.UnitY) && IsWall(position - Vector3.UnitY));
            position += movement;
        }
        return false;

        bool IsWall(Vector3 from) => Physics.RayCast(from, direction, 1.5f, climbMask, triggers: false);
    }
}
