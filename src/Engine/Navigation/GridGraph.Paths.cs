using System.Numerics;

namespace Engine;

public sealed partial class GridGraph
{
    private readonly PriorityQueue<GridNode, float> frontier = new();
    private readonly List<GridNode> chain = [];
    private int search;

    /// <summary>
    /// Finds the path between two positions. Its last corner is the destination or, if that can't be reached, the nearest point that can. Returns false if
    /// there is no walkable node.
    /// </summary>
    /// <param name="onFloor">
    /// Whether the path must end within the last cell that can be reached. Needed for agents without a body, because they can't fall.
    /// </param>
    internal bool FindPath(Vector3 from, Vector3 to, List<Vector3> corners, bool onFloor = false)
    {
        corners.Clear();
        if (Nearest(from, mustBeWalkable: true, 0, float.PositiveInfinity) is not { } start)
            return false;
        var end = Nearest(to, mustBeWalkable: true, start.Area, float.PositiveInfinity)!;
        // Within the last cell, the path continues from the node to the destination itself.
        float side = scannedSize * 0.45f;
        var last = onFloor ? end.Position + Vector3.Clamp(to - end.Position, new(-side, 0, -side), new(side, 0, side))
            : (end.Position - to).Flat().Length() < scannedSize ? to : end.Position;
        if (ReferenceEquals(start, end) || IsClear(start, end))
        {
            corners.Add(last);
            return true;
        }
        Search(start, end);
        chain.Clear();
        for (var node = end; node is not null; node = node.From)
            chain.Add(node);
        // Keep a corner only where the direct line is blocked.
        var here = start;
        for (int i = chain.Count - 2; i >= 0; i--)
            if (!IsClear(here, chain[i]))
            {
                here = chain[i + 1];
                corners.Add(here.Position);
            }
        corners.Add(last);
        return true;
    }

    private void Search(GridNode start, GridNode end)
    {
        search++;
        frontier.Clear();
        start.Search = search;
        start.Cost = 0;
        start.From = null;
        start.IsDone = false;
        frontier.Enqueue(start, 0);
        while (frontier.TryDequeue(out var node, out _))
        {
            if (ReferenceEquals(node, end))
                return;
            if (node.IsDone)
                continue;
            node.IsDone = true;
            for (int direction = 0; direction < 8; direction++)
            {
                if (!IsOpen(node, direction))
                    continue;
                var next = Next(node, direction)!;
                float cost = node.Cost + (direction < 4 ? 1 : 1.41421356f);
                if (next.Search == search && (next.IsDone || next.Cost <= cost))
                    continue;
                next.Search = search;
                next.Cost = cost;
                next.From = node;
                next.IsDone = false;
                frontier.Enqueue(next, cost + Estimate(next, end));
            }
        }
    }

    private float Estimate(GridNode from, GridNode to)
    {
        int x = Math.Abs(from.Index % scannedColumns - to.Index % scannedColumns), z = Math.Abs(from.Index / scannedColumns - to.Index / scannedColumns);
        return Math.Max(x, z) + 0.41421356f * Math.Min(x, z);
    }

    /// <summary>Returns whether an agent can walk straight from one node to another. Every cell on the line must be connected to the next.</summary>
    private bool IsClear(GridNode from, GridNode to)
    {
        int x = from.Index % scannedColumns, z = from.Index / scannedColumns;
        int endX = to.Index % scannedColumns, endZ = to.Index / scannedColumns;
        int distanceX = Math.Abs(endX - x), distanceZ = Math.Abs(endZ - z), error = distanceX - distanceZ;
        int stepX = Math.Sign(endX - x), stepZ = Math.Sign(endZ - z);
        var node = from;
        while (x != endX || z != endZ)
        {
            int twice = error * 2, byX = 0, byZ = 0;
            if (twice > -distanceZ)
            {
                error -= distanceZ;
                byX = stepX;
            }
            if (twice < distanceX)
            {
                error += distanceX;
                byZ = stepZ;
            }
            int direction = (byX, byZ) switch
            {
                (1, 0) => 0,
                (0, 1) => 1,
                (-1, 0) => 2,
                (0, -1) => 3,
                (1, 1) => 4,
                (-1, 1) => 5,
                (-1, -1) => 6,
                _ => 7,
            };
            if (!IsOpen(node, direction))
                return false;
            x += byX;
            z += byZ;
            node = nodes[z * scannedColumns + x];
        }
        return true;
    }
}
