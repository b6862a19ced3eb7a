using System.Numerics;

namespace Engine;

/// <summary>One cell of a <see cref="GridGraph"/>.</summary>
public sealed class GridNode
{
    internal GridNode(int index) => Index = index;

    /// <summary>row × columns + column.</summary>
    public int Index { get; }

    public bool Walkable { get; internal set; }

    /// <summary>The grid was resized since: the node is no part of it any more.</summary>
    public bool Destroyed { get; internal set; }

    /// <summary>Nodes of one area can reach each other. 0 for nodes that are not walkable.</summary>
    public int Area { get; internal set; }

    public Vector3 Position { get; internal set; }

    /// <summary>The position in whole thousandths of a unit.</summary>
    public (int X, int Y, int Z) Thousandths =>
        ((int)MathF.Round(Position.X * 1000), (int)MathF.Round(Position.Y * 1000), (int)MathF.Round(Position.Z * 1000));
}

/// <summary>A flat grid of nodes laid over the colliders as they stood at the last scan.</summary>
[Authored]
public sealed class GridGraph
{
    private readonly List<GridNode> walkable = [];

    public int Columns { get; set; } = 42;

    public int Rows { get; set; } = 42;

    public float NodeSize { get; set; } = 2.75f;

    /// <summary>The middle of the grid; its height is that of the lowest ground that counts.</summary>
    public Vector3 Center { get; set; }

    /// <summary>What can be walked on.</summary>
    public LayerMask Floor { get; set; } = LayerMask.Of(Layer.Default, Layer.Ground, Layer.Climbable);

    /// <summary>What makes a place unwalkable.</summary>
    public LayerMask Blocks { get; set; } = LayerMask.Of(Layer.Obstacle, Layer.WorldWallLikeGate, Layer.Water, Layer.FallToDeath);

    /// <summary>Looks at the colliders of this moment and makes all nodes anew.</summary>
    public void Scan() { }

    /// <summary>The node of a cell; null outside the grid or before the first scan.</summary>
    public GridNode? Node(int column, int row) => null;

    public GridNode? Node(int index) => null;

    /// <summary>The middle of a cell at the grid's own height.</summary>
    public Vector3 CellPoint(int column, int row) =>
        Center + new Vector3((column + 0.5f - Columns / 2f) * NodeSize, 0, (row + 0.5f - Rows / 2f) * NodeSize);

    /// <summary>The cell at a point, also outside the grid.</summary>
    public (int Column, int Row) CellAt(Vector3 point) =>
        ((int)MathF.Floor((point.X - Center.X) / NodeSize + Columns / 2f), (int)MathF.Floor((point.Z - Center.Z) / NodeSize + Rows / 2f));

    /// <summary>All walkable nodes, by index.</summary>
    public IReadOnlyList<GridNode> WalkableNodes => walkable;

    /// <inheritdoc cref="PathService.Nearest"/>
    public GridNode? Nearest(Vector3 point, bool walkable = true, bool connected = false, float limit = float.PositiveInfinity) => null;
}
