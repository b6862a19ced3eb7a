using System.Numerics;

namespace Game;

public static partial class ST
{
    /// <summary>
    /// Returns a random position near the origin where loot can be placed: on the ground, at nearly the same height, and visible from the origin.
    /// </summary>
    /// <param name="positionYOnFail">
    /// If there is no such position, the result is above or below the origin at this height. NaN stands for the origin's own height.
    /// </param>
    /// <param name="range">Diameter of the area.</param>
    public static Vector3 GetValidSpawnPositionInCircle(
        Vector3 origin, float positionYOnFail, float range = 7, int maxIterations = 10, float heightTolerance = 0.5f, bool enableDebug = false,
        float finalYAddition = 0.5f)
    {
        const float rayHeight = 30, maxSightDistance = 20, sightHeight = 0.1f;
        for (int i = 0; i < maxIterations; i++)
        {
            var offset = Rng.InDisc() * (range / 2);
            var from = origin + new Vector3(offset.X, rayHeight, offset.Y);
            if (enableDebug)
                DebugDraw.Ray(from, -Vector3.UnitY * rayHeight * 2, Color.Red, 2);
            if (!Physics.RayCast(from, -Vector3.UnitY, out var hit, rayHeight * 2, sightBlockMask) || MathF.Abs(hit.Point.Y - origin.Y) > heightTolerance)
                continue;
            var raised = new Vector3(0, sightHeight, 0);
            if (Physics.RayCast(origin + raised, (hit.Point + raised - origin).Unit(), maxSightDistance, sightBlockMask))
                continue;
            if (hit.Layer is Layer.Ground or Layer.Climbable)
                return hit.Point + new Vector3(0, finalYAddition, 0);
        }
        return new(origin.X, (float.IsNaN(positionYOnFail) ? origin.Y : positionYOnFail) + finalYAddition, origin.Z);
    }

    /// <summary>Returns a random walkable position in a ring around a center. If there is none, returns a position at the center.</summary>
    public static Vector3 GetRandomWalkablePosInRing(Vector3 center, float minRadius, float maxRadius, int maxAttempts = 10)
    {
        if (Paths() is not { } paths)
            return center;
        if (minRadius > maxRadius || minRadius < 0 || maxRadius < 0)
        {
            Log.Error($"Invalid radii provided: minRadius={minRadius}, maxRadius={maxRadius}");
            return center;
        }
        for (int i = 0; i < maxAttempts; i++)
        {
            var (sin, cos) = MathF.SinCos(Rng.Between(0, MathF.Tau));
            float radius = Rng.Between(minRadius, maxRadius);
            if (WalkableNear(paths, center + new Vector3(radius * cos, 0, radius * sin)) is { } position)
                return position;
        }
        return WalkableNear(paths, center) ?? center;
    }

    /// <summary>Returns a walkable position behind the target, as seen from the start, or null if there is none.</summary>
    public static Vector3? TryGetWalkablePosBehindPos(Vector3 startPosition, Vector3 targetPos, float distance) =>
        Paths() is { } paths ? WalkableNear(paths, targetPos + (targetPos - startPosition).Unit() * distance) : null;

    /// <summary>
    /// Returns the ground just above or below a position. Over an abyss, returns the nearest walkable position instead, or the position itself if there is none
    /// nearby.
    /// </summary>
    public static Vector3 OnGround(Vector3 position)
    {
        const float rayHeight = 4, searchRange = 12;
        return Physics.RayCast(position + Vector3.UnitY * rayHeight, -Vector3.UnitY, out var ground, searchRange, validSpawnLayerMask) ? ground.Point
            : PathService.Active?.Nearest(position, limit: searchRange)?.Position ?? position;
    }

    /// <summary>
    /// Returns where a body will be after <paramref name="timeInFuture"/> × <paramref name="percent"/> seconds if its horizontal velocity stays the same.
    /// Ignores vertical movement.
    /// </summary>
    public static Vector3 PredictPosition(Body target, float timeInFuture, float percent)
    {
        ArgumentNullException.ThrowIfNull(target);
        if (timeInFuture < 0)
            throw new ArgumentOutOfRangeException(nameof(timeInFuture), "Time in future must be positive.");
        if (percent is < 0 or > 1)
            throw new ArgumentOutOfRangeException(nameof(percent), "Percent must be between 0 and 1.");
        return target.Transform.Position + target.Velocity.Flat() * (timeInFuture * percent);
    }

    private static PathService? Paths()
    {
        if (PathService.Active is { Graphs.Count: > 0 } paths)
            return paths;
        Log.Error("The path-finding service isn't initialized or has no graphs.");
        return null;
    }

    private static Vector3? WalkableNear(PathService paths, Vector3 probe) => paths.Nearest(probe)?.Position;
}
