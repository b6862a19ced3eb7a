using System.Numerics;

namespace Game;

// Where the next step would kill him, the hero stops and says why; only who insists goes on. Along an edge he runs.
public partial class PlayerController
{
    /// <summary>What would kill him at a place.</summary>
    internal enum Peril
    {
        Abyss,

        /// <summary>Too deep to wade in; ice water and lava at any depth.</summary>
        Water,
    }

    /// <summary>Seconds for which somebody must keep pushing before he steps over a deadly edge.</summary>
    private const float InsistingSeconds = 6;

    /// <summary>He looks this far ahead of where he is in a moment.</summary>
    private const float BrinkAhead = 0.45f;

    /// <summary>Higher than water in which he wades, lower than what hangs over a path.</summary>
    private const float Eyes = 1.3f;

    /// <summary>Upwards, when he takes off.</summary>
    private const float LeapSpeed = 4.4f;

    /// <summary>Whoever is hardly moving leaps nowhere.</summary>
    private const float SlowestLeap = 4;

    private static readonly LayerMask depthMask = LayerMask.Of(Layer.Climbable, Layer.Ground, Layer.Water, Layer.FallToDeath);

    private static readonly LayerMask obstacleMask = LayerMask.Of(Layer.Obstacle, Layer.WorldWallLikeGate);

    /// <summary>Seconds in which he says it once: that he stops tells as much.</summary>
    private const float QuietSeconds = 25;

    private double lastHeldBack = double.NegativeInfinity, lastTold = double.NegativeInfinity;
    private float insisted;

    /// <summary>Where his soles last touched the ground: on an edge, the land beside him, and in water where he can wade.</summary>
    private Vector3 footing;

    /// <summary>Where he runs instead of over the edge to which he is steered.</summary>
    private Vector3? alongBrink;

    /// <summary>Turns a way that leads over a deadly edge along it, or ends it there.</summary>
    private Vector3 HeedBrinks(Vector3 velocity)
    {
        alongBrink = null;
        var way = velocity.Flat();
        if (way.LengthSquared() < 0.01f || currentState == Swimming)
            return velocity;
        var below = PerilAt(Transform.Position);
        var back = (footing - Transform.Position).Flat();
        // With his feet still on the edge he looks ahead as before it: foes have crowded him there, or he crosses a corner.
        bool isOnEdge = below == Peril.Abyss && isGrounded && currentState != Jumping && back.Length() is > 0.01f and < 1;
        if (below is { } peril && !isOnEdge)
            return LeaveEdge(peril, velocity);
        bool isTooDeep = isGrounded && PerilAt(Transform.Position, isAhead: true) == Peril.Water;
        // He has slid off a boulder, deeper than he would wade.
        if (isTooDeep && insisted <= InsistingSeconds && back.Length() is > 0.01f and < 1 && Vector3.Dot(way, back) < 0)
            return (back.Unit() * way.Length()).WithY(velocity.Y);
        // It may be as deep all around him: he goes wherever it gets no deeper.
        if (isTooDeep && Transform.Position + PastObstacles(way).Unit() * BrinkAhead is var next
            && PerilAt(next) is null && FindGround(next)?.Height > Transform.Position.Y - 0.02f)
            return velocity;
        if (isGrounded && !isTooDeep && FindGround(Transform.Position) is { } ground)
            footing = ground.Point;
        // Nobody takes off from a roll whom nobody steers.
        if (PerilAhead(way, mayLeap: isSteered || currentState == Jumping) is not { } ahead)
        {
            insisted = 0;
            return velocity;
        }
        if (TurnAlongEdge(way) is { } turned)
            return turned.WithY(velocity.Y);
        insisted = Time.Now - lastHeldBack < 0.3 ? insisted + Time.FixedStep : 0;
        lastHeldBack = Time.Now;
        // Only in the open world: in a run nobody steps over on purpose, since it would cost him the run.
        if (insisted > InsistingSeconds && ST.GameplayManager.gameMode == GameMode.OpenWorld)
            return velocity;
        if (isGrounded)
            WarnOf(ahead);
        return (isOnEdge ? back.Unit() * way.Length() : Vector3.Zero).WithY(velocity.Y);
    }

    /// <summary>How he goes on beyond the edge.</summary>
    private Vector3 LeaveEdge(Peril below, Vector3 velocity)
    {
        var way = velocity.Flat();
        var flight = rb.Velocity.Flat();
        // Out of water and lava he walks wherever he likes.
        bool getsAcross = below != Peril.Abyss && flight.Length() < SlowestLeap || CanLeap(way.Unit(), way.Length());
        // In the middle of a leap nobody turns back into the deep.
        if (getsAcross)
        {
            activeJumpDirection = isSteered ? InputDirection : way.Unit();
            return velocity;
        }
        // Who bumps into a foe flies on, and into a wall holds on to it.
        if (flight.Length() < SlowestLeap)
            return (activeJumpDirection * way.Length()).WithY(velocity.Y);
        activeJumpDirection = flight.Unit();
        return flight.WithY(velocity.Y);
    }

    /// <summary>The nearest way that stays on this side of the edge; none if he is steered straight at it, and so to neither side.</summary>
    private Vector3? TurnAlongEdge(Vector3 way)
    {
        // How far he keeps from the edge while he runs along it.
        var berth = way.Unit() * 0.2f;
        for (float turn = 15; turn < 80; turn += 15)
        {
            Vector3 left = way.RotateVector(-turn), right = way.RotateVector(turn);
            bool isLeftSafe = PerilAhead(left, false, berth) is null, isRightSafe = PerilAhead(right, false, berth) is null;
            if (isLeftSafe && isRightSafe)
                return null;
            if (!isLeftSafe && !isRightSafe)
                continue;
            var turned = isLeftSafe ? left : right;
            alongBrink = turned.Unit();
            return turned * MathF.Sqrt(MathF.Cos(turn * Maths.DegreesToRadians));
        }
        return null;
    }

    private void WarnOf(Peril peril)
    {
        if (Time.Now - lastTold <= QuietSeconds)
            return;
        lastTold = Time.Now;
        NotificationWithDelay(ST.GetLocalizedString(LocalizationTable.Tutorial, peril == Peril.Abyss ? "tutorial_no_ground" : "tutorial_cant_swim"));
    }

    /// <summary>Who lets go, or is pushed, when he is already beyond the edge is not left hanging there: he steps back.</summary>
    internal void StepBack()
    {
        const float reach = 1.5f;
        var back = footing - Transform.Position;
        if (CanOperate && back.Length() < reach && back.Flat() != Vector3.Zero && PerilAt(Transform.Position) == Peril.Abyss
            && PerilAt(footing) is null)
            rb.Velocity = back.Unit() * MovementSpeed();
    }

    /// <summary>To what the next steps lead.</summary>
    /// <param name="mayLeap">A gap that he can leap over is none.</param>
    private Peril? PerilAhead(Vector3 way, bool mayLeap, Vector3 berth = default)
    {
        way = PastObstacles(way);
        var direction = way.Unit();
        float ahead = BrinkAhead + way.Length() * Time.FixedStep;
        return PerilAt(Transform.Position + direction * ahead + berth, isAhead: true) is { } peril
            && !Physics.RayCast(Transform.Position + Vector3.UnitY * 0.6f, direction, ahead + 0.3f, groundMask, triggers: false)
            && !(mayLeap && peril == Peril.Abyss && CanLeap(direction, way.Length()))
                ? peril
                : null;
    }

    /// <summary>Whoever runs at a boulder slides off it to the side.</summary>
    private Vector3 PastObstacles(Vector3 way)
    {
        const float chest = 0.7f;
        return RunsInto(way, chest, obstacleMask, out var hit) ? SlideAlong(way, hit) : way;
    }

    /// <param name="isAhead">There he keeps out of water a little earlier than it takes him.</param>
    internal static Peril? PerilAt(Vector3 place, bool isAhead = false)
    {
        const float early = 0.2f;
        if (!Physics.SphereCast(place + Vector3.UnitY * Eyes, 0.05f, -Vector3.UnitY, out var hit, AboveAll, depthMask))
            return null;
        if (hit.Layer == Layer.FallToDeath)
            return Peril.Abyss;
        if (hit.Layer != Layer.Water || canSwim)
            return null;
        bool isPlain = !WaterTypeSetter.IsHarmful(hit.Collider);
        if (isAhead && !isPlain)
            return Peril.Water;
        float deepest = isPlain ? WadingDepth - (isAhead ? early : 0) : WetSoles;
        return Physics.RayCast(hit.Point, -Vector3.UnitY, deepest, groundMask, triggers: false) ? null : Peril.Water;
    }

    /// <summary>A leap would carry him onto ground, or to a wall to hold on to.</summary>
    private bool CanLeap(Vector3 direction, float speed)
    {
        const float step = 0.08f, body = 0.1f, longest = 3, spare = 0.25f, farthest = 1;
        if (speed < SlowestLeap)
            return false;
        var place = Transform.Position + Vector3.UnitY * (body + 0.05f) - (isGrounded ? direction : Vector3.UnitY) * spare;
        // On the ground he first runs on to where he takes off: the same place, from whichever step he looks.
        for (float run = 0; isGrounded && run < farthest && HasGroundAhead(Transform.Position + direction * run, direction); run += speed * Time.FixedStep)
            place += direction * (speed * Time.FixedStep);
        var velocity = (direction * speed * 0.95f).WithY(isGrounded ? LeapSpeed : rb.Velocity.Y);
        for (float seconds = 0; seconds < longest; seconds += step)
        {
            var way = velocity * step;
            velocity += Physics.Gravity * step;
            // A little farther than the step: what is touched at its start does not count in the next one.
            if (Physics.SphereCast(place, body, way, out var hit, way.Length() + body, depthMask))
                return hit.Layer is not (Layer.FallToDeath or Layer.Water)
                    && (SlopeOf(hit.Normal) < SteepestGround
                        ? PerilAt(place + way.Unit() * hit.Distance + direction * BrinkAhead) is null
                        : canClimb && IsWall(place + Vector3.UnitY) && IsWall(place - Vector3.UnitY));
            place += way;
        }
        return false;

        bool IsWall(Vector3 from) => Physics.RayCast(from, direction, 1.5f, climbMask, triggers: false);
    }
}
