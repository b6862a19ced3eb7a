using System.Numerics;

namespace Engine;

/// <summary>
/// Fills the ground map for ground made of square tiles. Paths lead from one tile to every dead end, and are wider where they lead to more of them. Higher
/// tiles shade their neighbors.
/// </summary>
internal sealed class TileGroundMapBuilder
{
    private const float Shade = 0.72f, ShadeReach = 1.7f, Deep = -60, Even = 0.1f;

    /// <summary>Half the width in units of a path that leads to one dead end, and of a path that leads to `Many` or more.</summary>
    private const float Narrow = 0.5f, Wide = 0.95f, Many = 14;

    /// <summary>Radius in units of the worn ground at a dead end.</summary>
    private const float EndRadius = 1.15f;

    private static readonly (int X, int Z)[] sides = [(1, 0), (0, 1), (-1, 0), (0, -1)];

    private readonly float tile;
    private readonly Dictionary<(int X, int Z), float> tops = [];

    /// <summary>For each tile, the number of dead ends that are reached across each of its sides.</summary>
    private readonly Dictionary<(int X, int Z), int[]> endCounts = [];
    private readonly HashSet<(int X, int Z)> ends = [];

    public TileGroundMapBuilder(IEnumerable<Vector3> middles, float tileSize)
    {
        tile = tileSize;
        Vector2 min = new(float.MaxValue), max = new(float.MinValue);
        foreach (var at in middles)
        {
            var cell = ((int)MathF.Round(at.X / tile), (int)MathF.Round(at.Z / tile));
            tops[cell] = MathF.Max(at.Y, tops.GetValueOrDefault(cell, float.MinValue));
            (min, max) = (Vector2.Min(min, new(at.X, at.Z)), Vector2.Max(max, new(at.X, at.Z)));
        }
        if (tops.Count == 0)
            (min, max) = (Vector2.Zero, Vector2.Zero);
        Middle = (min + max) / 2;
        Size = max - min + new Vector2(tile * 3);
        if (tops.Count > 0)
            FindPaths();
    }

    public Vector2 Middle { get; }

    public Vector2 Size { get; }

    private static (int X, int Z) Neighbor((int X, int Z) cell, int side) => (cell.X + sides[side].X, cell.Z + sides[side].Z);

    private void FindPaths()
    {
        const float floorHeight = 4, costPerFloor = 5;
        var begin = tops.MinBy(static top => (top.Value, top.Key.X, top.Key.Z)).Key;
        var costs = new Dictionary<(int, int), float> { [begin] = 0 };
        var sidesBack = new Dictionary<(int X, int Z), int>();
        var open = new PriorityQueue<(int X, int Z), float>([(begin, 0)]);
        while (open.TryDequeue(out var cell, out float cost))
        {
            if (cost > costs[cell])
                continue;
            for (int side = 0; side < 4; side++)
            {
                var next = Neighbor(cell, side);
                if (!tops.TryGetValue(next, out float height))
                    continue;
                float totalCost = cost + StepCost(next) + MathF.Abs(height - tops[cell]) / floorHeight * costPerFloor;
                if (totalCost >= costs.GetValueOrDefault(next, float.MaxValue))
                    continue;
                costs[next] = totalCost;
                sidesBack[next] = (side + 2) % 4;
                open.Enqueue(next, totalCost);
            }
        }
        foreach (var end in tops.Keys)
        {
            if (!IsEnd(end))
                continue;
            ends.Add(end);
            for (var cell = end; sidesBack.TryGetValue(cell, out int side); cell = Neighbor(cell, side))
            {
                Count(cell, side);
                Count(Neighbor(cell, side), (side + 2) % 4);
            }
        }

        void Count((int, int) cell, int side)
        {
            if (!endCounts.TryGetValue(cell, out var counts))
                endCounts[cell] = counts = new int[4];
            counts[side]++;
        }
    }

    /// <summary>
    /// Returns the cost of a step onto a tile. It varies randomly between tiles, so that paths aren't straight, but never changes for the same tile.
    /// </summary>
    private static float StepCost((int X, int Z) cell)
    {
        uint mix = (uint)(cell.X * 73856093) ^ (uint)(cell.Z * 19349663);
        mix = (mix ^ mix >> 13) * 0x5bd1e995;
        return 1 + 1.6f * ((mix >> 8 & 255) / 255f);
    }

    private bool IsEnd((int X, int Z) cell)
    {
        int neighborCount = 0;
        for (int side = 0; side < 4; side++)
            if (tops.TryGetValue(Neighbor(cell, side), out float height) && MathF.Abs(height - tops[cell]) < Even)
                neighborCount++;
        return neighborCount <= 1;
    }

    public void Fill(GroundMap map, int left, int low, int right, int high)
    {
        for (int z = low; z < high; z++)
            for (int x = left; x < right; x++)
                Survey(map, x, z, map.PositionOf(x, z));
    }

    private void Survey(GroundMap map, int x, int z, Vector2 at)
    {
        var cell = (X: (int)MathF.Round(at.X / tile), Z: (int)MathF.Round(at.Y / tile));
        float height = tops.GetValueOrDefault(cell, Deep), shade = 0;
        var from = at - new Vector2(cell.X, cell.Z) * tile;
        if (height > Deep)
            foreach (var (sideX, sideZ) in sides)
                if (tops.GetValueOrDefault((cell.X + sideX, cell.Z + sideZ), Deep) > height)
                    shade = MathF.Max(shade, Shade * (1 - Maths.Clamp01((tile / 2 - Vector2.Dot(from, new(sideX, sideZ))) / ShadeReach)));
        float toPath = DistanceToPath(cell, from);
        map.Set(x, z, height, toPath, toPath, -toPath, -8, -2);
        map.Marks[(z * map.Width + x) * 4 + 3] = (byte)(shade * 255);
    }

    /// <summary>Returns the distance to the edge of the nearest path, negative on the path.</summary>
    private float DistanceToPath((int X, int Z) cell, Vector2 from)
    {
        float nearest = ends.Contains(cell) ? from.Length() - EndRadius : GroundMap.Farthest;
        if (!endCounts.TryGetValue(cell, out var counts))
            return nearest;
        int first = Array.FindIndex(counts, static count => count > 0), last = Array.FindLastIndex(counts, static count => count > 0);
        if (counts.Count(static count => count > 0) == 2 && (last - first) % 2 == 1)
        {
            // The path turns here, so curve it around the corner between its two sides.
            var corner = (Direction(first) + Direction(last)) * (tile / 2);
            return MathF.Min(nearest, MathF.Abs(Vector2.Distance(from, corner) - tile / 2) - HalfWidth(Math.Max(counts[first], counts[last])));
        }
        for (int side = 0; side < 4; side++)
            if (counts[side] > 0)
                nearest = MathF.Min(nearest, Terrain.DistanceTo(from, Vector2.Zero, Direction(side) * tile) - HalfWidth(counts[side]));
        return nearest;

        static Vector2 Direction(int side) => new(sides[side].X, sides[side].Z);
        static float HalfWidth(int count) => float.Lerp(Narrow, Wide, Maths.Clamp01((count - 1) / (Many - 1)));
    }
}
