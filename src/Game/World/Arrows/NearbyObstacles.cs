using System.Numerics;

namespace Game;

/// <summary>
/// Leads arrows around obstacles close to the hero. A <see cref="RouteMap"/> doesn't contain them if they are smaller than its squares, such as the end of a
/// railing, or if they only exist near the hero, such as plants.
/// </summary>
internal sealed class NearbyObstacles
{
    private const float BodyRadius = 0.4f;

    /// <summary>
    /// Side length in units of the cells around the hero in which a path is searched. They are so small that a path can't skip a thin railing.
    /// </summary>
    private const float CellSize = 0.6f;

    /// <summary>Number of cells on each side of the hero's cell.</summary>
    private const int Reach = 10;

    private const int Across = 2 * Reach + 1, HeroCell = Reach * Across + Reach;

    private static readonly LayerMask surfaces = LayerMask.Of(Layer.Ground, Layer.Climbable, Layer.Water, Layer.FallToDeath);

    /// <summary>The last results of <see cref="LeadAround"/>: for each position, where the hero should go first, and where he was at that time.</summary>
    private readonly Dictionary<Vector3, (Vector3 Corner, Vector3 Hero)> known = [];

    private readonly PriorityQueue<int, float> open = new();

    /// <summary>For each cell, the length of the shortest known path from the hero. Negative infinity if he can't stand there.</summary>
    private readonly float[] costs = new float[Across * Across];

    private readonly int[] previous = new int[Across * Across];
    private readonly Vector3[] grounds = new Vector3[Across * Across];

    /// <summary>
    /// Returns where the hero should go first to reach a position. This is the position itself if nothing is in the way, or if there is no way around nearby.
    /// </summary>
    /// <param name="targetRadius">Radius of the target at the position. It doesn't count as an obstacle.</param>
    public Vector3 LeadAround(Vector3 hero, Vector3 position, float targetRadius)
    {
        const float maxDistance = 4.5f, checkInterval = 0.4f;
        const int maxPositions = 8;
        if (known.TryGetValue(position, out var last) && Vector3.Distance(hero, last.Hero) < checkInterval)
            return last.Corner;
        var way = (position - hero).Flat();
        float distance = MathF.Min(maxDistance, way.Length() - targetRadius);
        var end = hero + way.Unit() * distance;
        var corner = distance <= 0 || IsFree(hero, end) ? position : FindCorner(hero, end) ?? position;
        if (known.Count >= maxPositions)
            known.Clear();
        known[position] = (corner, hero);
        return corner;
    }

    private static bool IsFree(Vector3 from, Vector3 to)
    {
        const float height = 1, radius = 0.3f;
        var way = (to - from).Flat();
        return !Physics.SphereCast(from + Vector3.UnitY * height, radius, way, out _, way.Length(), ST.notValidSpawnPosMask, triggers: false);
    }

    /// <summary>
    /// Returns the farthest point that the hero can reach in a straight line on the shortest path, or null if there is no path. Uses the A* algorithm.
    /// </summary>
    private Vector3? FindCorner(Vector3 hero, Vector3 end)
    {
        const float endRadius = 1;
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
                    float cost = costs[cell] + Vector2.Distance(new(x, z), new(column, row)) * CellSize;
                    if (cost >= costs[next])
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
        const float maxStep = 0.75f, minObstacleHeight = 0.3f;
        var above = PositionOf(cell, hero).WithY(grounds[previous[cell]].Y + maxStep);
        if (!Physics.RayCast(above, -Vector3.UnitY, out var hit, 2 * maxStep, surfaces) || hit.Layer is Layer.Water or Layer.FallToDeath)
            return false;
        grounds[cell] = hit.Point;
        var body = hit.Point + Vector3.UnitY * (BodyRadius + minObstacleHeight);
        return !Physics.CheckSphere(body, BodyRadius, ST.notValidSpawnPosMask, triggers: false);
    }

    /// <summary>Returns the center of a cell. Cells don't move with the hero. Otherwise the arrow would tremble while he walks.</summary>
    private static Vector3 PositionOf(int cell, Vector3 hero)
    {
        int column = (int)MathF.Round(hero.X / CellSize) + cell % Across - Reach, row = (int)MathF.Round(hero.Z / CellSize) + cell / Across - Reach;
        return new Vector3(column, 0, row) * CellSize;
    }
}
