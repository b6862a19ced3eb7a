using System.Numerics;

namespace Game;

/// <summary>
/// Leads arrows around obstacles close to the hero. A <see cref="RouteMap"/> doesn't contain them if they are smaller than its squares, such as the end of a
/// railing, or if they only exist near the hero, such as plants.
/// </summary>
internal sealed class NearbyObstacles
{
    private const float BodyRadius = 0.4f, HeadHeight = 1.4f;

    /// <summary>
    /// Side length in units of the cells around the hero in which a path is searched. They are so small that a path can't skip a thin railing.
    /// </summary>
    private const float CellSize = 0.6f;

    /// <summary>Distance in units after which the way is checked again.</summary>
    private const float CheckInterval = 0.4f;

    /// <summary>Number of cells on each side of the hero's cell.</summary>
    private const int Reach = 10;

    private const int Across = 2 * Reach + 1, HeroCell = Reach * Across + Reach;

    private static readonly LayerMask footing = LayerMask.Of(Layer.Ground, Layer.Climbable);
    private static readonly LayerMask surfaces = footing | LayerMask.Of(Layer.Water, Layer.FallToDeath);

    /// <summary>Vertical part of the normal of the steepest ground that the hero can walk up.</summary>
    private static readonly float minNormalY = MathF.Cos(PlayerController.MaxGroundSlope * Maths.DegreesToRadians);

    private static readonly LayerMask solids = ST.notValidSpawnPosMask | LayerMask.Of(Layer.HeroZone, Layer.OnlySelfAndPlayer);

    /// <summary>Everything that blocks the hero, except the ground.</summary>
    private static LayerMask Solids =>
        ST.SaveManager.OrNull()?.playerWorldData is { climbUnlocked: false } ? solids | LayerMask.Of(Layer.Climbable) : solids;

    /// <summary>For each goal, the last result of <see cref="LeadAround"/>.</summary>
    private readonly Dictionary<Vector3, Answer> answers = [];

    private readonly PriorityQueue<int, float> open = new();

    /// <summary>For each cell, the length of the shortest known path from the hero. Negative infinity if he can't stand there.</summary>
    private readonly float[] costs = new float[Across * Across];

    private readonly int[] previous = new int[Across * Across];
    private readonly Vector3[] grounds = new Vector3[Across * Across];

    /// <summary>A result of <see cref="LeadAround"/>.</summary>
    /// <param name="Hero">The hero's position at that time.</param>
    /// <param name="Next">Where he should go if nothing were in the way.</param>
    /// <param name="Corner">Where he should go first.</param>
    /// <param name="End">The end of the way around an obstacle, or null if there is none.</param>
    private readonly record struct Answer(Vector3 Hero, Vector3 Next, Vector3 Corner, Vector3? End);

    /// <summary>
    /// Returns where the hero should go first to reach the next position on his way to a goal. This is the position itself if nothing is in between, or if there
    /// is no way around nearby.
    /// </summary>
    /// <param name="next">A corner of the path to the goal, or the goal itself.</param>
    public Vector3 LeadAround(Vector3 hero, Vector3 next, Vector3 goal)
    {
        const float goalRadius = 2, cornerRadius = 0.3f;
        const int maxGoals = 8;
        if (answers.TryGetValue(goal, out var last) && last.Next == next && Vector3.Distance(hero, last.Hero) < CheckInterval
            && (hero - last.Corner).Flat().Length() > cornerRadius)
            return last.Corner;
        if (answers.Count >= maxGoals)
            answers.Clear();
        // Something at the goal itself is no obstacle.
        var end = FindEnd(hero, next, next == goal ? goalRadius : 0, last.End);
        // If both ways around are about as long, the hero must not turn back on his way to the last corner. If he has run past it, he must not return to it.
        float distance = Vector3.Distance(hero, last.Corner);
        bool isOnHisWay = end is not null && end == last.End && distance > CheckInterval && distance < Vector3.Distance(last.Hero, last.Corner)
            && IsFree(hero, last.Corner);
        var corner = isOnHisWay ? last.Corner : end is { } found ? FindCorner(hero, found) : null;
        answers[goal] = new(hero, next, corner ?? next, corner is null ? null : end);
        return corner ?? next;
    }

    /// <summary>Returns the end of the way around the obstacle in front of the hero, or null if nothing is in the way.</summary>
    /// <param name="radius">Distance from the position within which obstacles are ignored.</param>
    /// <param name="last">
    /// The previous result. It is kept until the hero has reached or passed it, or until the way ahead is free. Otherwise the arrow could lead him back and
    /// forth.
    /// </param>
    private static Vector3? FindEnd(Vector3 hero, Vector3 position, float radius, Vector3? last)
    {
        const float maxDistance = 4.5f, maxLastDistance = 6, arrivalRadius = 1.2f;
        var way = (position - hero).Flat();
        if (last is { } end && (end - hero).Flat().Length() is > arrivalRadius and < maxLastDistance and var lastDistance && Vector3.Dot(end - hero, way) > 0)
        {
            // The hero may have chosen another way around the obstacle. The wider check ignores what he already touches, so both are needed.
            var beside = hero + way.ClampLength(lastDistance);
            if (!IsFree(hero, beside, maxLedgeDistance: lastDistance) || !IsFree(hero, beside, radius: BodyRadius))
                return last;
        }
        float distance = MathF.Min(maxDistance, way.Length() - radius);
        // If the position is high above the hero, he has to enter the building or climb the wall in front of him.
        if (distance <= 0 || position.Y - hero.Y > way.Length())
            return null;
        var ahead = hero + way.Unit() * distance;
        return IsFree(hero, ahead) ? null : ahead;
    }

    /// <summary>Returns whether nothing blocks the straight line between two points.</summary>
    /// <param name="maxLedgeDistance">Distance from the first point up to which ledges count.</param>
    private static bool IsFree(Vector3 from, Vector3 to, float radius = 0.25f, float maxLedgeDistance = 1.2f)
    {
        const float height = 0.8f;
        var way = (to - from).Flat();
        return !Physics.SphereCast(from + Vector3.UnitY * height, radius, way, out _, way.Length(), Solids, triggers: false)
            && !Physics.SphereCast(from + Vector3.UnitY * HeadHeight, radius, way, out _, way.Length(), Solids, triggers: false)
            && !HasLedge(from, from + way.ClampLength(maxLedgeDistance), out _);
    }

    /// <summary>Returns whether the ground between two points rises so steeply that the hero might not get up.</summary>
    /// <param name="ground">The ground, ice water or lava at the second point. Null if there is a ledge or a drop in between.</param>
    internal static bool HasLedge(Vector3 from, Vector3 to, out Hit? ground)
    {
        const float interval = 0.3f, bodyHeight = 1.8f, maxDrop = 1, minRise = 0.1f;
        var way = (to - from).Flat();
        int count = (int)MathF.Ceiling(way.Length() / interval);
        var step = way / count;
        ground = null;
        // Some houses belong to the ground. A ray that starts inside them doesn't hit the roof.
        if (Physics.RayCast(from + Vector3.UnitY, way, out var wall, way.Length(), LayerMask.Of(Layer.Ground), triggers: false) && wall.Normal.Y < minNormalY)
            return true;
        for (int i = 0; i < count; i++)
        {
            var above = from + step + bodyHeight * Vector3.UnitY;
            bool isFound = Physics.RayCast(above, -Vector3.UnitY, out var hit, bodyHeight + maxDrop, surfaces);
            // The hero can wade through shallow water.
            if (isFound && hit.Layer == Layer.Water && !WaterTypeSetter.IsHarmful(hit.Collider))
                isFound = Physics.RayCast(above, -Vector3.UnitY, out hit, bodyHeight + maxDrop, footing);
            float rise = hit.Point.Y - from.Y;
            bool isLedge = isFound && rise > minRise && (hit.Normal.Y < minNormalY || rise > step.Length());
            ground = isFound && !isLedge ? hit : null;
            if (ground is null)
                return isLedge;
            from = hit.Point;
        }
        return false;
    }

    /// <summary>
    /// Returns the farthest point that the hero can reach in a straight line on the shortest path, or null if there is no path. Uses the A* algorithm.
    /// </summary>
    private Vector3? FindCorner(Vector3 hero, Vector3 end)
    {
        const float minStep = CheckInterval + 0.05f;
        float endRadius = MathF.Min(1, (end - hero).Flat().Length() / 2);
        open.Clear();
        Array.Fill(costs, float.PositiveInfinity);
        costs[HeroCell] = 0;
        grounds[HeroCell] = hero;
        open.Enqueue(HeroCell, DistanceToEnd(HeroCell));
        while (open.TryDequeue(out int cell, out float length))
        {
            // If the cell has already been reached by a shorter path, skip it.
            if (length > costs[cell] + DistanceToEnd(cell))
                continue;
            if (cell != HeroCell && !TryStand(cell, hero))
            {
                costs[cell] = float.NegativeInfinity;
                continue;
            }
            if (DistanceToEnd(cell) < endRadius)
            {
                while (previous[cell] != HeroCell && !IsFree(hero, grounds[cell]))
                    cell = previous[cell];
                return grounds[cell];
            }
            int column = cell % Across, row = cell / Across;
            for (int z = Math.Max(row - 1, 0); z <= Math.Min(row + 1, Across - 1); z++)
                for (int x = Math.Max(column - 1, 0); x <= Math.Min(column + 1, Across - 1); x++)
                {
                    int next = z * Across + x;
                    float step = cell == HeroCell ? (PositionOf(next, hero) - hero).Flat().Length() : Vector2.Distance(new(x, z), new(column, row)) * CellSize;
                    float cost = costs[cell] + step;
                    // A point right next to the hero wouldn't show him a direction.
                    if (cost >= costs[next] || step < minStep)
                        continue;
                    costs[next] = cost;
                    previous[next] = cell;
                    open.Enqueue(next, cost + DistanceToEnd(next));
                }
        }
        return null;

        float DistanceToEnd(int cell) => (PositionOf(cell, hero) - end).Flat().Length();
    }

    /// <summary>Finds the ground of a cell. Returns whether the hero can walk there from the previous cell.</summary>
    private bool TryStand(int cell, Vector3 hero)
    {
        const float minObstacleHeight = 0.3f;
        if (HasLedge(grounds[previous[cell]], PositionOf(cell, hero), out var found) || found is not { Layer: Layer.Ground or Layer.Climbable } ground)
            return false;
        grounds[cell] = ground.Point;
        return !Physics.CheckSphere(ground.Point + Vector3.UnitY * (BodyRadius + minObstacleHeight), BodyRadius, Solids, triggers: false)
            && !Physics.CheckSphere(ground.Point + Vector3.UnitY * HeadHeight, BodyRadius, Solids, triggers: false)
            && (previous[cell] != HeroCell || IsFree(hero, ground.Point));
    }

    /// <summary>Returns the center of a cell. Cells don't move with the hero. Otherwise the arrow would tremble while he walks.</summary>
    private static Vector3 PositionOf(int cell, Vector3 hero)
    {
        int column = (int)MathF.Round(hero.X / CellSize) + cell % Across - Reach, row = (int)MathF.Round(hero.Z / CellSize) + cell / Across - Reach;
        return new Vector3(column, 0, row) * CellSize;
    }
}
