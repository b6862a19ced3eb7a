using System.Numerics;

namespace Game;

public static partial class ST
{
    /// <summary>A place near the origin where loot can lie: on the ground, on nearly the same height and in sight.</summary>
    /// <param name="positionYOnFail">Height of the way out when nothing fits; the origin's own when it is no number.</param>
    /// <param name="range">Across.</param>
    public static Vector3 GetValidSpawnPositionInCircle(
        Vector3 origin, float positionYOnFail, float range = 7, int maxIterations = 10, float heightTolerance = 0.5f, bool enableDebug = false,
        float finalYAddition = 0.5f)
    {
        const float above = 30, sight = 20, stepUp = 0.1f;
        for (int i = 0; i < maxIterations; i++)
        {
            var aside = Rng.InDisc() * (range / 2);
            var from = origin + new Vector3(aside.X, above, aside.Y);
            if (enableDebug)
                DebugDraw.Ray(from, -Vector3.UnitY * above * 2, Color.Red, 2);
            if (!Physics.RayCast(from, -Vector3.UnitY, out var hit, above * 2, sightBlockMask) || MathF.Abs(hit.Point.Y - origin.Y) > heightTolerance)
                continue;
            var raised = new Vector3(0, stepUp, 0);
            if (Physics.RayCast(origin + raised, (hit.Point + raised - origin).Unit(), sight, sightBlockMask))
                continue;
            if (hit.Layer is Layer.Ground or Layer.Climbable)
                return hit.Point + new Vector3(0, finalYAddition, 0);
        }
        return new(origin.X, (float.IsNaN(positionYOnFail) ? origin.Y : positionYOnFail) + finalYAddition, origin.Z);
    }

    /// <summary>A walkable place between two distances around a middle; the middle itself when there is none.</summary>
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
            if (WalkableNear(paths, center + new Vector3(radius * cos, 0, radius * sin)) is { } place)
                return place;
        }
        return WalkableNear(paths, center) ?? center;
    }

    /// <summary>A walkable place beyond the target, as seen from the start.</summary>
    public static Vector3? TryGetWalkablePosBehindPos(Vector3 startPosition, Vector3 targetPos, float distance) =>
        Paths() is { } paths ? WalkableNear(paths, targetPos + (targetPos - startPosition).Unit() * distance) : null;

    /// <summary>The ground at a place somewhat above or below it; the place itself where there is none.</summary>
    public static Vector3 OnGround(Vector3 place)
    {
        const float above = 4, reach = 12;
        return Physics.RayCast(place + Vector3.UnitY * above, -Vector3.UnitY, out var ground, reach, validSpawnLayerMask) ? ground.Point : place;
    }

    /// <summary>Where a body will be after a share of a time. Its height is not foreseen.</summary>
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
        Log.Error("The path-finding service is not initialised or has no graphs.");
        return null;
    }

    private static Vector3? WalkableNear(PathService paths, Vector3 probe) => paths.Nearest(probe)?.Position;
}
