using System.Numerics;

namespace Game;

/// <summary>Base class for sliding on ropes and riding in carts.</summary>
public abstract class RidingState : CarriedState
{
    private const double StartDelay = 0.1;

    /// <summary>How long no other ride can start after a ride, in seconds.</summary>
    private const float RideCooldown = 2;

    /// <summary>
    /// Distance in units that the hero steps aside after a ride, and the seconds it takes. He must end up far enough from the start of the next ride.
    /// </summary>
    private const float StepDistance = 2, StepSeconds = 0.35f;

    /// <summary>Seconds and height in units of the jump onto a rope or into a cart. The hero jumps about as fast as he runs.</summary>
    private const float GetOnSeconds = 0.3f, GetOnHeight = 0.3f;

    private static readonly LayerMask footing = LayerMask.Of(Layer.Ground, Layer.Climbable, Layer.Water, Layer.FallToDeath);

    public override void EnterState(PlayerController player)
    {
        ST.QuestManager.UpdateReachedPlaces();
        ST.AudioManager.PlaySound("SlideOnRope");
        base.EnterState(player);
        ST.CameraManager.SmoothCamera(true, isRide: true);
        ShowRing(player, false);
    }

    public override void ExitState(PlayerController player)
    {
        base.ExitState(player);
        // The model may still be jumping to the start of the ride.
        Tweens.Stop(player.bodyTransform);
        player.bodyTransform.LocalPosition = Vector3.Zero;
        ShowRing(player, true);
        ST.CameraManager.SmoothCamera(false);
        player.justUsedTheSlideRope = true;
        player.CallAfter(() => player.justUsedTheSlideRope = false, RideCooldown);
    }

    /// <summary>Makes the hero's model jump to the start of the ride. Call this after <see cref="Travel"/>, which already moves and turns the hero's object.</summary>
    /// <param name="from">The hero's position before the ride.</param>
    protected static void GetOn(PlayerController player, Vector3 from)
    {
        var body = player.bodyTransform;
        var offset = from - player.Transform.Position;
        body.Position = from;
        Tweens.Progress(body, GetOnSeconds, progress =>
            body.Position = player.Transform.Position + offset * (1 - progress)
                + Vector3.UnitY * (GetOnHeight * 4 * progress * (1 - progress))).Ease(Ease.Linear);
    }

    protected static List<Vector3> PointsOf(List<Transform> path, bool isReversed, Vector3 offset)
    {
        List<Vector3> points = [.. path.Select(p => p.Position + offset)];
        if (isReversed)
            points.Reverse();
        return points;
    }

    /// <summary>Moves an object along all points. It must already be at the first one.</summary>
    protected static Tween Travel(Transform traveller, List<Vector3> points, float speed, float lookAhead) =>
        (points.Count > 1 ? traveller.TweenPath(points[1..], speed, bySpeed: true, lookAhead: lookAhead) : traveller.TweenPosition(points[0], 0))
        .Delay(StartDelay).Ease(Ease.Linear);

    protected static void StayUpright(PlayerController player)
    {
        if (player.Transform.Forward.Flat() is var forward && forward != Vector3.Zero)
            player.Transform.Rotation = Rotations.Look(forward);
    }

    /// <summary>Makes the hero step off beside the end of the ride. If there is no solid ground, he gets off where he is.</summary>
    protected static void GetOff(PlayerController player)
    {
        var forward = player.Transform.Forward.Flat().Unit();
        player.Transform.Rotation = Rotations.Look(forward);
        player.animator.PlayAnim("Idle", isForced: true);
        player.Transform.TweenJump(FindFooting(player.Transform.Position, forward) ?? player.Transform.Position, 0.5f, StepSeconds).OnEnd(() =>
        {
            player.shouldBoostJump = true;
            player.SwitchState(player.Standing);
            // Otherwise the last save may still contain the start of the ride, and the hero would ride again after a restart.
            ST.SaveManager.SavePlayerWorldData();
        });
    }

    private static Vector3? FindFooting(Vector3 end, Vector3 forward)
    {
        const float bodyRadius = 0.5f, maxStepHeight = 0.6f;
        var right = forward.RotateVector(90);
        // Step off toward the next objective. Otherwise the hero may walk into the start of the return ride, which would carry him back.
        var nextDirection = (FindNextCorner(end) - end).Flat();
        (int X, int Z)[] sides = [(1, 0), (-1, 0), (0, 1), (1, 1), (-1, 1), (1, -1), (-1, -1), (0, -1)];
        foreach (var (x, z) in sides.OrderByDescending(side => Vector3.Dot((right * side.X + forward * side.Z).Unit(), nextDirection)))
        {
            var offset = (right * x + forward * z) * StepDistance;
            if (GroundAt(end + offset) is { } position && !Physics.CheckSphere(position + Vector3.UnitY * 1.2f, bodyRadius, ST.sightBlockMask, triggers: false)
                && !Physics.RayCast(end + Vector3.UnitY, offset, StepDistance, ST.sightBlockMask, triggers: false)
                && IsLevel(position, right) && IsLevel(position, -right) && IsLevel(position, forward) && IsLevel(position, -forward))
                return position;
        }
        return null;

        static bool IsLevel(Vector3 position, Vector3 direction) =>
            GroundAt(position + direction * bodyRadius) is { } beside && Math.Abs(beside.Y - position.Y) < maxStepHeight;

        static Vector3? GroundAt(Vector3 position) =>
            Physics.RayCast(position + Vector3.UnitY, -Vector3.UnitY, out var hit, 4, footing) && hit.Layer is Layer.Ground or Layer.Climbable
                ? hit.Point : null;
    }

    /// <summary>Returns the first corner on the path to the next objective, or <paramref name="position"/> if there is no objective with a place.</summary>
    private static Vector3 FindNextCorner(Vector3 position) => ST.QuestManager.GetNextPosition(position) is { } goal
        ? ST.MapManager.GetActiveMapData().OrNull()?.ways?.Toward(position, goal) ?? goal
        : position;

    private static void ShowRing(PlayerController player, bool show) => player.attackYardRenderer.OrNull()?.Enabled = show;
}
