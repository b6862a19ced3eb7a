using System.Numerics;

namespace Engine;

/// <summary>One cell of a <see cref="GridGraph"/>.</summary>
public sealed class GridNode
{
    /// <summary>Ways to the four sides and then to the corners, one bit each, in the order of <see cref="GridGraph.Ways"/>.</summary>
    internal byte Open;

    // The notes of the search that looked here last.
    internal int Search;
    internal float Cost;
    internal GridNode? From;
    internal bool IsDone;

    internal GridNode(int index) => Index = index;

    /// <summary>row × columns + column.</summary>
    public int Index { get; }

    public bool Walkable { get; internal set; }

    /// <summary>The grid was resized since: the node is no part of it any more.</summary>
    public bool Destroyed { get; internal set; }

    /// <summary>Nodes of one area can reach each other. 0 for nodes that are not walkable.</summary>
    public int Area { get; internal set; }

    public Vector3 Position { get; internal set; }
}

/// <summary>A grid of nodes laid over the colliders as they stood at the last scan: one node a cell, on the topmost floor.</summary>
[Authored]
public sealed partial class GridGraph
{
    internal static readonly (int X, int Z)[] Ways = [(1, 0), (0, 1), (-1, 0), (0, -1), (1, 1), (-1, 1), (-1, -1), (1, -1)];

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

    /// <summary>The middle of the grid. Ground lower than this does not count.</summary>
    public Vector3 Center { get; set; }

    /// <summary>The highest ground that counts, above the centre.</summary>
    public float Height { get; set; } = 300;

    /// <summary>What can be walked on.</summary>
    public LayerMask Floor { get; set; } = Ground;

    /// <summary>What makes a place unwalkable.</summary>
    public LayerMask Blocks { get; set; } = LayerMask.Of(
        Layer.Obstacle, Layer.WorldWallLikeGate, Layer.Water, Layer.Shallows, Layer.FallToDeath, Layer.OnlySelfAndPlayer);

    /// <summary>Free space that a node needs around it.</summary>
    public float Radius { get; set; } = 0.5f;

    /// <summary>The steepest ground that can be walked on, in degrees.</summary>
    public float MaxSlope { get; set; } = 50;

    /// <summary>What cannot be reached from the largest connected area does not count as walkable.</summary>
    public bool IsOneArea { get; set; }

    /// <summary>Counts the scans: whoever keeps a path knows by it when to look again.</summary>
    public int Version { get; private set; }

    /// <summary>All walkable nodes, by index. The same list after every scan.</summary>
    public IReadOnlyList<GridNode> WalkableNodes => walkable;

    internal int LargestArea { get; private set; }

    /// <summary>Looks at the colliders of this moment. Nodes keep their identity unless the grid has another size.</summary>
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
        (scannedColumns, scannedRows, scannedSize, scannedCenter) = (Columns, Rows, NodeSize, Center);
        Version++;
        walkable.Clear();
        float flattest = MathF.Cos(MaxSlope * Maths.DegreesToRadians);
        foreach (var node in nodes)
        {
            Stand(node, flattest);
            if (node.Walkable)
                walkable.Add(node);
        }
        Connect();
        FindAreas();
        if (IsOneArea)
            LeaveLargestArea();
    }

    private void Stand(GridNode node, float flattest)
    {
        var place = CellPoint(node.Index % Columns, node.Index / Columns);
        (node.Position, node.Walkable, node.Area, node.Open) = (place, false, 0, 0);
        if (!Physics.RayCast(place + new Vector3(0, Height, 0), -Vector3.UnitY, out var ground, Height + 0.01f, Floor, triggers: false))
            return;
        node.Position = ground.Point;
        if (ground.Normal.Y < flattest)
            return;
        // A little above the ground, so that a slope does not count as a wall.
        var body = ground.Point + new Vector3(0, Radius + 0.3f, 0);
        node.Walkable = !Physics.CheckSphere(body, Radius, Blocks, triggers: false)
            && !Physics.CheckSphere(ground.Point, Radius, new(Blocks.Bits & Deadly.Bits));
    }

    /// <summary>These are zones, not solid shapes.</summary>
    internal static readonly LayerMask Deadly = LayerMask.Of(Layer.Water, Layer.Shallows, Layer.FallToDeath);

    private void Connect()
    {
        var solid = Floor | Blocks;
        var knee = new Vector3(0, 0.6f, 0);
        foreach (var node in walkable)
            for (int way = 0; way < 2; way++)
            {
                if (Next(node, way) is not { Walkable: true } next)
                    continue;
                var across = next.Position - node.Position;
                if (Physics.RayCast(node.Position + knee, across, across.Length(), solid, triggers: false))
                    continue;
                node.Open |= (byte)(1 << way);
                next.Open |= (byte)(1 << way + 2);
            }
        // A corner can be cut only where both ways around it are open.
        foreach (var node in walkable)
            for (int corner = 0; corner < 4; corner++)
            {
                int one = corner, two = (corner + 1) % 4;
                if (IsOpen(node, one) && IsOpen(node, two) && IsOpen(Next(node, one)!, two) && IsOpen(Next(node, two)!, one))
                    node.Open |= (byte)(1 << corner + 4);
            }
    }

    private void FindAreas()
    {
        int area = 0, most = 0;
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
                for (int way = 0; way < 4; way++)
                    if (IsOpen(node, way) && Next(node, way) is { Area: 0 } next)
                    {
                        next.Area = area;
                        open.Push(next);
                    }
            }
            if (size > most)
                (most, LargestArea) = (size, area);
        }
    }

    private void LeaveLargestArea()
    {
        foreach (var node in walkable)
            if (node.Area != LargestArea)
                (node.Walkable, node.Area, node.Open) = (false, 0, 0);
        walkable.RemoveAll(static node => !node.Walkable);
    }

    internal static bool IsOpen(GridNode node, int way) => (node.Open & 1 << way) != 0;

    internal GridNode? Next(GridNode node, int way) =>
        Node(node.Index % scannedColumns + Ways[way].X, node.Index / scannedColumns + Ways[way].Z);

    /// <summary>The node of a cell; null outside the grid or before the first scan.</summary>
    public GridNode? Node(int column, int row) =>
        column >= 0 && row >= 0 && column < scannedColumns && row < scannedRows ? nodes[row * scannedColumns + column] : null;

    /// <summary>The middle of a cell at the grid's own height.</summary>
    public Vector3 CellPoint(int column, int row) =>
        Center + new Vector3((column + 0.5f - Columns / 2f) * NodeSize, 0, (row + 0.5f - Rows / 2f) * NodeSize);

    private static (int Column, int Row) CellAt(Vector3 point, Vector3 center, int columns, int rows, float size) =>
        ((int)MathF.Floor((point.X - center.X) / size + columns / 2f), (int)MathF.Floor((point.Z - center.Z) / size + rows / 2f));

    /// <summary>The cell of the last scan at a point.</summary>
    private (int Column, int Row) ScannedCellAt(Vector3 point) => CellAt(point, scannedCenter, scannedColumns, scannedRows, scannedSize);

    /// <summary>Whether somebody can stand there; so it was at the last scan.</summary>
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
        // Ring by ring, until no farther ring can hold a nearer node.
        for (int ring = 0; ring < Math.Max(scannedColumns, scannedRows); ring++)
        {
            float reach = (ring - 1) * scannedSize;
            if (reach > 0 && reach * reach > nearest)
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
                        (best, nearest) = (node, squared);
                }
            }
        }
        return best;
    }
}
