using System.Numerics;

namespace Engine;

/// <summary>The navigation grids of a scene. Scenes work without them: agents then walk in a straight line.</summary>
public sealed class PathService : Component
{
    private static readonly List<PathService> services = [];

    /// <summary>
    /// The service that was activated last, or null if there is none. When a scene's own service is removed, the one for the whole game is used again.
    /// </summary>
    public static PathService? Active => services.Count > 0 ? services[^1] : null;

    public List<GridGraph> Graphs { get; set; } = [new()];

    /// <summary>The first grid, or null if there is none.</summary>
    public GridGraph? Grid => Graphs.Count > 0 ? Graphs[0] : null;

    public void Scan()
    {
        foreach (var graph in Graphs)
            graph.Scan();
    }

    /// <summary>Returns the node nearest to a point, or null if there is none.</summary>
    /// <param name="walkable">Whether to consider only walkable nodes.</param>
    /// <param name="connected">Whether to consider only nodes in the largest connected area.</param>
    /// <param name="limit">Maximum distance in units.</param>
    public GridNode? Nearest(Vector3 point, bool walkable = true, bool connected = false, float limit = float.PositiveInfinity)
    {
        GridNode? best = null;
        foreach (var graph in Graphs)
            if (graph.Nearest(point, walkable, connected, limit) is { } node)
            {
                best = node;
                limit = Vector3.Distance(node.Position, point);
            }
        return best;
    }

    /// <summary>
    /// Returns the position nearest to the destination that can be reached from the start, or null if it is farther from the destination than the limit. If
    /// there is no walkable node near the start (under a roof, for example), returns the destination.
    /// </summary>
    public Vector3? Approach(Vector3 from, Vector3 to, float limit)
    {
        const float maxStartDistance = 4;
        return GridAt(from) is { } grid && grid.Nearest(from, limit: maxStartDistance) is { } start
            ? grid.Nearest(to, mustBeWalkable: true, start.Area, limit)?.Position
            : to;
    }

    /// <summary>Returns the grid to use at a position: the scanned one with the nearest center. Null if none has been scanned.</summary>
    internal GridGraph? GridAt(Vector3 position)
    {
        GridGraph? best = null;
        foreach (var graph in Graphs)
            if (graph.Version > 0 && (best is null || (graph.Center - position).Flat().LengthSquared() < (best.Center - position).Flat().LengthSquared()))
                best = graph;
        return best;
    }

    protected internal override List<PathService> ActiveList => services;
}
