using System.Numerics;

namespace Engine;

/// <summary>The grids of a scene. Without one in the scene nobody finds a way, which is legal.</summary>
public sealed class PathService : Component
{
    private static readonly List<PathService> services = [];

    /// <summary>The service that came last, or null. When a scene's own one goes, that of the whole game serves again.</summary>
    public static PathService? Active => services.Count > 0 ? services[^1] : null;

    public List<GridGraph> Graphs { get; set; } = [new()];

    /// <summary>The first grid, or null.</summary>
    public GridGraph? Grid => Graphs.Count > 0 ? Graphs[0] : null;

    /// <summary>Scans all grids.</summary>
    public void Scan()
    {
        foreach (var graph in Graphs)
            graph.Scan();
    }

    /// <summary>The node nearest to a point, or null.</summary>
    /// <param name="walkable">Only nodes that can be walked on.</param>
    /// <param name="connected">Only nodes of the largest connected area.</param>
    /// <param name="limit">The farthest that counts.</param>
    public GridNode? Nearest(Vector3 point, bool walkable = true, bool connected = false, float limit = float.PositiveInfinity)
    {
        GridNode? best = null;
        foreach (var graph in Graphs)
            if (graph.Nearest(point, walkable, connected, limit) is { } node)
                (best, limit) = (node, Vector3.Distance(node.Position, point));
        return best;
    }

    /// <summary>
    /// How near somebody who sets out from one place comes to another, or null if not within the limit. Where nobody knows the ways, such as under a roof,
    /// he gets there.
    /// </summary>
    public Vector3? Approach(Vector3 from, Vector3 to, float limit)
    {
        const float sameFloor = 4;
        return GridAt(from) is { } grid && grid.Nearest(from, limit: sameFloor) is { } start ? grid.Nearest(to, true, start.Area, limit)?.Position : to;
    }

    /// <summary>The grid that serves a place: the one whose middle is nearest, of those that were scanned.</summary>
    internal GridGraph? GridAt(Vector3 place)
    {
        GridGraph? best = null;
        foreach (var graph in Graphs)
            if (graph.Version > 0 && (best is null || (graph.Center - place).Flat().LengthSquared() < (best.Center - place).Flat().LengthSquared()))
                best = graph;
        return best;
    }

    protected override void Activated() => services.Add(this);

    protected override void Deactivated() => services.Remove(this);
}
