using System.Numerics;

namespace Engine;

/// <summary>One cell of a <see cref="GridGraph"/>.</summary>
public sealed class GridNode
{
    /// <summary>Connections to the neighbors, one bit for each of <see cref="GridGraph.Directions"/>.</summary>
    internal byte Connections;

    // State of the last search that visited this node.
    internal int Search;
    internal float Cost;
    internal GridNode? From;
    internal bool IsDone;

    internal GridNode(int index) => Index = index;

    /// <summary>Index in the grid: row × number of columns + column.</summary>
    public int Index { get; }

    public bool Walkable { get; internal set; }

    /// <summary>Whether the node no longer belongs to the grid, because the grid has been resized.</summary>
    public bool Destroyed { get; internal set; }

    /// <summary>Number of the connected area that contains the node. Nodes in the same area can reach each other. 0 if the node isn't walkable.</summary>
    public int Area { get; internal set; }

    public Vector3 Position { get; internal set; }
}

/// <summary>A grid for pathfinding. <see cref="Scan"/> creates it from the current colliders, with one node per cell on the highest floor.</summary>
[Authored]
public sealed partial class GridGraph
{
    internal static readonly (int X, int Z)[] Directions = [(1, 0), (0, 1), (-1, 0), (0, -1), (1, 1), (-1, 1), (-1, -1), (1, -1)];

    internal static readonly LayerMask Ground = LayerMask.Of(Layer.Default, Layer.Ground, Layer.Climbable);

    private readonly List<GridNode> walkable = [];
    private readonly Stack<GridNode> open = [];
    private GridNode[] nodes = [];
    private int scannedColumns, scannedRows;
    private float scannedSize;
    private Vector3 scannedCenter;

    public int Columns { get; set; } = 42;

    public int Rows { get; set; } = 42;

    public float NodeSize { get; set; } = 2.75f;

    /// <summary>Center of the grid. Ground below its height is ignored.</summary>
    public Vector3 Center { get; set; }

    /// <summary>Maximum height of the ground above the center.</summary>
    public float Height { get; set; } = 300;

    /// <summary>Layers that can be walked on.</summary>
    public LayerMask Floor { get; set; } = Ground;

    /// <summary>Layers that make a position unwalkable.</summary>
    public LayerMask Blocks { get; set; } = LayerMask.Of(
        Layer.Obstacle, Layer.WorldWallLikeGate, Layer.Water, Layer.Shallows, Layer.FallToDeath, Layer.OnlySelfAndPlayer);

    /// <summary>Radius of the free space that a node needs.</summary>
    public float Radius { get; set; } = 0.5f;

    /// <summary>Steepest slope that can be walked on, in degrees.</summary>
    public float MaxSlope { get; set; } = 50;

    /// <summary>Whether only the largest connected area counts as walkable.</summary>
    public bool IsOneArea { get; set; }

    /// <summary>Incremented by each scan. Shows agents that their paths are outdated.</summary>
    public int Version { get; private set; }

    /// <summary>All walkable nodes, sorted by index. Each scan updates this same list.</summary>
    public IReadOnlyList<GridNode> WalkableNodes => walkable;

    internal int LargestArea { get; private set; }

    /// <summary>Updates the grid from the current colliders. Nodes are reused unless the size of the grid has changed.</summary>
    public void Scan()
    {
        if (nodes.Length != Columns * Rows || scannedColumns != Columns)
        {
            foreach (var node in nodes)
                node.Destroyed = true;
            nodes = new GridNode[Columns * Rows];
            for (int i = 0; i < nodes.Length; i++)
                nodes[i] = new(i);
        }
        scannedColumns = Columns;
        scannedRows = Rows;
        scannedSize = NodeSize;
        scannedCenter = Center;
        Version++;
        walkable.Clear();
        float minNormalY = MathF.Cos(MaxSlope * Maths.DegreesToRadians);
        foreach (var node in nodes)
        {
            PlaceNode(node, minNormalY);
            if (node.Walkable)
                walkable.Add(node);
        }
        Connect();
        FindAreas();
        if (IsOneArea)
            RemoveOtherAreas();
    }

    private void PlaceNode(GridNode node, float minNormalY)
    {
        var position = CellPoint(node.Index % Columns, node.Index / Columns);
        node.Position = position;
        node.Walkable = false;
        node.Area = 0;
        node.Connections = 0;
        if (!Physics.RayCast(position + new Vector3(0, Height, 0), -Vector3.UnitY, out var ground, Height + 0.01f, Floor, triggers: false))
            return;
        node.Position = ground.Point;
        if (ground.Normal.Y < minNormalY)
            return;
        // Check slightly above the ground, so that slopes don't count as walls.
        var body = ground.Point + new Vector3(0, Radius + 0.3f, 0);
        node.Walkable = !Physics.CheckSphere(body, Radius, Blocks, triggers: false)
            && !Physics.CheckSphere(ground.Point, Radius, new(Blocks.Bits & Deadly.Bits));
    }

    /// <summary>Layers of water and abysses. Their colliders are triggers, not solid shapes.</summary>
    internal static readonly LayerMask Deadly = LayerMask.Of(Layer.Water, Layer.Shallows, Layer.FallToDeath);

    private void Connect()
    {
        var solid = Floor | Blocks;
        var knee = new Vector3(0, 0.6f, 0);
        foreach (var node in walkable)
            for (int direction = 0; direction < 2; direction++)
            {
                if (Next(node, direction) is not { Walkable: true } next)
                    continue;
                var across = next.Position - node.Position;
                if (Physics.RayCast(node.Position + knee, across, across.Length(), solid, triggers: false))
                    continue;
                node.Connections |= (byte)(1 << direction);
                next.Connections |= (byte)(1 << direction + 2);
            }
        // A diagonal is only open if both ways around the corner are.
        foreach (var node in walkable)
            for (int corner = 0; corner < 4; corner++)
            {
                int one = corner, two = (corner + 1) % 4;
                if (IsOpen(node, one) && IsOpen(node, two) && IsOpen(Next(node, one)!, two) && IsOpen(Next(node, two)!, one))
                    node.Connections |= (byte)(1 << corner + 4);
            }
    }

    private void FindAreas()
    {
        int area = 0, largestSize = 0;
        LargestArea = 0;
        foreach (var start in walkable)
        {
            if (start.Area != 0)
                continue;
            start.Area = ++area;
            int size = 0;
            open.Push(start);
            while (open.TryPop(out var node))
            {
                size++;
                for (int direction = 0; direction < 4; direction++)
                    if (IsOpen(node, direction) && Next(node, direction) is { Area: 0 } next)
                    {
                        next.Area = area;
                        open.Push(next);
                    }
            }
            if (size > largestSize)
            {
                largestSize = size;
                LargestArea = area;
            }
        }
    }

    private void RemoveOtherAreas()
    {
        foreach (var node in walkable)
            if (node.Area != LargestArea)
            {
                node.Walkable = false;
                node.Area = 0;
                node.Connections = 0;
            }
        walkable.RemoveAll(static node => !node.Walkable);
    }

    internal static bool IsOpen(GridNode node, int direction) => (node.Connections & 1 << direction) != 0;

    internal GridNode? Next(GridNode node, int direction) =>
        Node(node.Index % scannedColumns + Directions[direction].X, node.Index / scannedColumns + Directions[direction].Z);

    /// <summary>Returns the node of a cell, or null outside the grid and before the first scan.</summary>
    public GridNode? Node(int column, int row) =>
        column >= 0 && row >= 0 && column < scannedColumns && row < scannedRows ? nodes[row * scannedColumns + column] : null;

    /// <summary>Returns the center of a cell, at the height of the grid's center.</summary>
    public Vector3 CellPoint(int column, int row) =>
        Center + new Vector3((column + 0.5f - Columns / 2f) * NodeSize, 0, (row + 0.5f - Rows / 2f) * NodeSize);

    private static (int Column, int Row) CellAt(Vector3 point, Vector3 center, int columns, int rows, float size) =>
        ((int)MathF.Floor((point.X - center.X) / size + columns / 2f), (int)MathF.Floor((point.Z - center.Z) / size + rows / 2f));

    /// <summary>Returns the cell that contained a point at the last scan.</summary>
    private (int Column, int Row) ScannedCellAt(Vector3 point) => CellAt(point, scannedCenter, scannedColumns, scannedRows, scannedSize);

    /// <summary>Returns whether a position was walkable at the last scan.</summary>
    public bool IsWalkable(Vector3 point) => ScannedCellAt(point) is var (column, row) && Node(column, row) is { Walkable: true };

    /// <inheritdoc cref="PathService.Nearest"/>
    public GridNode? Nearest(Vector3 point, bool walkable = true, bool connected = false, float limit = float.PositiveInfinity) =>
        Nearest(point, walkable, connected ? LargestArea : 0, limit);

    internal GridNode? Nearest(Vector3 point, bool mustBeWalkable, int area, float limit)
    {
        if (nodes.Length == 0)
            return null;
        var (column, row) = ScannedCellAt(point);
        column = Math.Clamp(column, 0, scannedColumns - 1);
        row = Math.Clamp(row, 0, scannedRows - 1);
        GridNode? best = null;
        float nearest = limit * limit;
        // Search ring by ring, until no other ring can contain a nearer node.
        for (int ring = 0; ring < Math.Max(scannedColumns, scannedRows); ring++)
        {
            float innerRadius = (ring - 1) * scannedSize;
            if (innerRadius > 0 && innerRadius * innerRadius > nearest)
                break;
            for (int z = row - ring; z <= row + ring; z++)
            {
                int step = z == row - ring || z == row + ring || ring == 0 ? 1 : ring * 2;
                for (int x = column - ring; x <= column + ring; x += step)
                {
                    if (Node(x, z) is not { } node || mustBeWalkable && !node.Walkable || area != 0 && node.Area != area)
                        continue;
                    float squared = Vector3.DistanceSquared(node.Position, point);
                    if (squared < nearest || best is null && squared == nearest)
                    {
                        best = node;
                        nearest = squared;
                    }
                }
            }
        }
        return best;
    }
}
