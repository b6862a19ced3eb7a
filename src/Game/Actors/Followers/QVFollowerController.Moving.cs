using System.Numerics;

namespace Game;

// How followers keep up with the hero.
public partial class QVFollowerController
{
    /// <summary>Height in units at which flying followers stay above their destination.</summary>
    public const float flyingHeight = 2.5f;

    private const int RowLength = 5;

    /// <summary>The hero's last speed in units per second. Speeds up to 1 are ignored.</summary>
    private float lastCachedVelocity = 6;

    private void Step(Follower follower, int index)
    {
        follower.target = activeTargetForFollowers;
        if (follower.target is null)
            follower.cantUpdateAnim = false;
        if (follower.target is { } target && owner.CanOperate)
            AttackTarget(follower, target, index);
        else
            FollowHero(follower, index);
        Animate(follower);
        CatchUp(follower, index);
    }

    /// <summary>Returns the follower's position near the hero. Followers form rows of five behind him, shifted slightly to his left.</summary>
    private Vector3 GetSuitablePosNearOwner(int index) => PositionInFormation(index, followers.Count, Transform.Position);

    private Vector3 PositionInFormation(int index, int count, Vector3 hero)
    {
        float spacing = count switch { 2 => 6, 3 => 4.5f, 4 => 2.6f, _ => 2.25f };
        int row = index / RowLength, inRow = Math.Min(count - RowLength * row, RowLength), column = index - RowLength * row;
        float sideOffset = spacing * (column - (inRow - 1) / 2f) - 1, forwardOffset = -2 * (row + 1) - 1.6f;
        return hero + Transform.Right * sideOffset + Transform.Forward * forwardOffset;
    }

    private void FollowHero(Follower follower, int index)
    {
        var velocity = owner.rb.Velocity;
        if (velocity.Length() > 1)
            lastCachedVelocity = velocity.Length();
        var position = GetSuitablePosNearOwner(index);
        var loot = LootFor(follower);
        float distance = Vector3.Distance(follower.transform.Position, loot ?? position);
        var destination = loot ?? (velocity.LengthSquared() > 0.5f ? position + Transform.Forward : position);
        float speed = (MathF.Min(distance / 10, 1) * 0.9f + 0.65f) * lastCachedVelocity;
        Go(follower, Raised(follower, destination), speed, loot is null ? 1 : 1.5f, onlyYRotate: loot is not null);
    }

    private static Vector3 Raised(Follower follower, Vector3 position) =>
        follower.followerComponent.IsFlying() ? position + Vector3.UnitY * flyingHeight : position;

    /// <param name="haste">Speed factor for followers without pathfinding.</param>
    private static void Go(Follower follower, Vector3 destination, float speed, float haste = 1, bool ignoreRotate = false, bool onlyYRotate = false)
    {
        if (follower.followerComponent.pathfinder is { } agent)
        {
            agent.MaxSpeed = speed;
            agent.Destination = destination;
            return;
        }
        follower.targetPosForTransformMovement = destination;
        MoveAndRotateFollower(follower, destination, speed * haste, ignoreRotate, onlyYRotate);
    }

    private static void MoveAndRotateFollower(Follower follower, Vector3 destination, float speed, bool ignoreRotate = false, bool onlyYRotate = false)
    {
        var offset = destination - follower.transform.Position;
        if (offset.Length() < 0.15f)
        {
            Stop(follower);
            return;
        }
        var direction = offset.Unit();
        if (follower.rb is { } body)
            body.Velocity = Vector3.Lerp(body.Velocity, direction * speed, Math.Clamp(Time.FixedStep * 4, 0, 1));
        else
            follower.transform.Position = Vector3.Lerp(follower.transform.Position, destination, Math.Clamp(Time.FixedStep * speed, 0, 1));
        if (!ignoreRotate)
            Turn(follower, onlyYRotate ? direction.Flat() : direction, speed);
    }

    private static void JustRotateFollower(Follower follower, Vector3 point, bool ignoreY = false)
    {
        var direction = (point - follower.transform.Position).Unit();
        Turn(follower, ignoreY ? direction.Flat() : direction, 6);
    }

    private static void Turn(Follower follower, Vector3 direction, float speed)
    {
        if (direction != Vector3.Zero)
            follower.transform.Rotation = Quaternion.Slerp(follower.transform.Rotation, Rotations.Look(direction), Math.Clamp(Time.FixedStep * speed, 0, 1));
    }

    private static void Stop(Follower follower)
    {
        // End the path here. Otherwise the follower would keep running in place.
        follower.followerComponent.pathfinder?.Destination = follower.transform.Position;
        if (follower.rb is { } body)
            body.Velocity = Vector3.Zero;
    }

    private static void Animate(Follower follower)
    {
        if (follower.cantUpdateAnim || follower.followerComponent.actor.OrNull()?.animator.OrNull() is not { } animator)
            return;
        bool runs = follower.followerComponent.pathfinder is { } agent
            ? !agent.Arrived
            : Vector3.DistanceSquared(follower.transform.Position, follower.targetPosForTransformMovement)
                > (follower.target is null ? 2 : follower.followerComponent.GetAttackRangeSquared());
        animator.PlayAnim(runs ? "Run" : "Idle", isCrossFade: true);
        if (follower.followerComponent.pathfinder is { } path)
            animator.animatorComponent.OrNull()?.FitSteps("Run", path.MaxSpeed);
    }

    /// <summary>Teleports a follower to its position if it can't get there or is too far behind.</summary>
    private void CatchUp(Follower follower, int index)
    {
        float distance = Vector3.DistanceSquared(follower.transform.Position, Transform.Position);
        if (follower.followerComponent.pathfinder is not { } agent)
        {
            if (distance > (follower.followerComponent.IsLooting() ? 850 : 250))
                TeleportFollowerToOwner(follower, index);
            return;
        }
        // Height difference in units that is normal on a slope, where the follower's position isn't as high as the hero.
        const float maxSlopeHeight = 3.5f;
        var missing = agent.PathEnd - agent.Destination;
        if (missing.Flat().LengthSquared() <= 7 && MathF.Abs(missing.Y) < maxSlopeHeight && distance <= (owner.inCombat ? 400 : 200))
        {
            follower.farSince = 0;
            return;
        }
        follower.farSince += Time.FixedStep;
        if (follower.farSince <= 2.5f || !Physics.RayCast(Transform.Position + Vector3.UnitY * 20, -Vector3.UnitY, 40, ST.validSpawnLayerMask))
            return;
        if (owner.inCombat && follower.followerComponent.IsLooting())
            ForgetLootAt(agent.Destination);
        TeleportFollowerToOwner(follower, index);
    }

    private void TeleportFollowerToOwner(Follower follower, int index)
    {
        var position = Raised(follower, GetSuitablePosNearOwner(index));
        if (follower.followerComponent.pathfinder is { } agent)
        {
            agent.Standing.Set(this, true);
            agent.Teleport(OnFloor(position));
            this.CallAfter(() => agent.Standing.Set(this, false), 0.2f);
        }
        else
            follower.transform.Position = position;
        follower.farSince = 0;
    }

    /// <summary>Teleports the followers when the hero has been teleported. Flying followers catch up on their own.</summary>
    private void OnHeroTeleport(Vector3 position)
    {
        int index = 0;
        foreach (var follower in followers)
            if (follower.followerComponent.Alive() && follower.followerComponent.pathfinder is { } agent)
                agent.Teleport(OnFloor(PositionInFormation(index++, followers.Count, Transform.Position)));
    }

    /// <summary>Returns the nearest position that a follower can stand on. Near a ledge, its place in the formation may be in the air.</summary>
    private static Vector3 OnFloor(Vector3 position)
    {
        const float maxDistance = 8;
        return PathService.Active.OrNull()?.Nearest(position, limit: maxDistance)?.Position ?? position;
    }
}
