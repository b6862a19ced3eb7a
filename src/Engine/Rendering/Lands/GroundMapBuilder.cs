using System.Numerics;
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;

namespace Engine;

/// <summary>
/// Fills the ground map of a terrain from its shelves, paths, mounds and hills. For speed, it only considers what is near a position. Methods that run for
/// millions of positions use `AggressiveOptimization`, because the map is finished before the runtime would optimize them.
/// </summary>
internal sealed class GroundMapBuilder
{
    /// <summary>Distance in units from a path over which the hills rise to their full height.</summary>
    private const float HillMargin = 6;

    /// <summary>
    /// Width in units of the level ground next to a path that has its own heights, and of the slope between that and the surrounding terrain.
    /// </summary>
    private const float LevelMargin = 0.5f, SlopeWidth = 6;

    /// <summary>Maximum distance from the edge of sand that the map stores.</summary>
    private const float MaxSandDepth = 4;

    /// <summary>Maximum distance in units between the edge of a region and the edge of the sand that covers it.</summary>
    private const float MaxRecess = 12;

    private static readonly TerrainPath clearing = new() { overgrown = true };

    private readonly record struct Segment(Vector2 From, Vector2 To, float HalfWidth, TerrainPath Path)
    {
        /// <summary>Heights at both ends, or null if the path follows the terrain.</summary>
        public Vector2? Heights { get; init; }
    }

    /// <summary>Width in texels of the squares whose positions share one list of nearby paths, mounds and shelves.</summary>
    private const int PatchSize = 8;

    private readonly Terrain terrain;
    private readonly Nearby all = new();

    /// <param name="clearings">Centers in the terrain's space, and widths.</param>
    public GroundMapBuilder(Terrain terrain, IEnumerable<(Vector2 At, float Width)> clearings)
    {
        this.terrain = terrain;
        all.Shelves.AddRange(terrain.Shelves);
        all.Mounds.AddRange(terrain.Mounds);
        all.Drifting.AddRange(terrain.Regions.Where(static region => region.drift > 0));
        all.Segments.AddRange(terrain.Paths.SelectMany(SegmentsOf));
        // Clearings get the height that the ground would have without them.
        Segment[] added = [.. clearings.Select(place => new Segment(place.At, place.At, place.Width / 2, clearing) { Heights = new(Platform(place.At, all)) })];
        all.Segments.AddRange(added);
    }

    private static IEnumerable<Segment> SegmentsOf(TerrainPath path)
    {
        for (int i = 1; i < path.route.Length; i++)
        {
            Vector3 from = path.route[i - 1], to = path.route[i];
            yield return new(new(from.X, from.Y), new(to.X, to.Y), path.width / 2, path) { Heights = new(from.Z, to.Z) };
        }
        for (int i = 1; i < path.points.Length; i++)
            yield return new(path.points[i - 1], path.points[i], path.width / 2, path);
    }

    [MethodImpl(MethodImplOptions.AggressiveOptimization)]
    public void Fill(GroundMap map, int left, int low, int right, int high)
    {
        Nearby nearbyBlock = new(), nearbyPatch = new();
        Look(nearbyBlock, all, left, low, right, high);
        for (int z = low; z < high; z += PatchSize)
            for (int x = left; x < right; x += PatchSize)
            {
                int end = Math.Min(right, x + PatchSize), top = Math.Min(high, z + PatchSize);
                Look(nearbyPatch, nearbyBlock, x, z, end, top);
                for (int row = z; row < top; row++)
                    for (int column = x; column < end; column++)
                        Survey(map, column, row, nearbyPatch);
            }

        void Look(Nearby nearby, Nearby from, int left, int low, int right, int high)
        {
            Vector2 first = map.PositionOf(left, low), last = map.PositionOf(right - 1, high - 1);
            nearby.Take(from, (first + last) / 2, Vector2.Distance(first, last) / 2);
        }
    }

    /// <summary>Everything that affects the ground within a circle.</summary>
    private sealed class Nearby
    {
        public readonly List<Segment> Segments = [];
        public readonly List<TerrainMound> Mounds = [];
        public readonly List<TerrainShelf> Shelves = [];
        public readonly List<TerrainRegion> Drifting = [];

        [MethodImpl(MethodImplOptions.AggressiveOptimization)]
        public void Take(Nearby from, Vector2 middle, float radius)
        {
            Segments.Clear();
            foreach (ref readonly var segment in CollectionsMarshal.AsSpan(from.Segments))
                if (Terrain.DistanceTo(middle, segment.From, segment.To) < segment.HalfWidth + radius + GroundMap.Farthest)
                    Segments.Add(segment);
            Mounds.Clear();
            foreach (var mound in from.Mounds)
                if (Vector2.Distance(middle, mound.at) < mound.radius * (1 + 2 * mound.rough) + radius)
                    Mounds.Add(mound);
            Shelves.Clear();
            foreach (var shelf in from.Shelves)
                if (shelf.DistanceTo(middle) < MathF.Max(shelf.skirt, shelf.drift ? MaxSandDepth : 0) + radius)
                    Shelves.Add(shelf);
            Drifting.Clear();
            foreach (var region in from.Drifting)
                if (Polygon.DistanceTo(region.outline, middle) < MaxSandDepth + radius)
                    Drifting.Add(region);
        }
    }

    [MethodImpl(MethodImplOptions.AggressiveOptimization)]
    private void Survey(GroundMap map, int x, int z, Nearby nearby)
    {
        var at = map.PositionOf(x, z);
        float toPath = GroundMap.Farthest, toClearing = toPath, earth = -toPath, sand = -toPath, paving = -toPath;
        foreach (ref readonly var each in CollectionsMarshal.AsSpan(nearby.Segments))
        {
            float distance = Terrain.DistanceTo(at, each.From, each.To) - each.HalfWidth;
            toClearing = MathF.Min(toClearing, distance);
            if (!each.Path.overgrown)
                toPath = MathF.Min(toPath, distance);
            if (each.Path.drift)
                sand = MathF.Max(sand, -distance);
            else if (each.Path.paved)
                paving = MathF.Max(paving, -distance);
            else if (!each.Path.overgrown)
                earth = MathF.Max(earth, -distance);
        }
        float height = Platform(at, nearby), hillShare = Maths.Clamp01(toClearing / HillMargin);
        if (terrain.Hills != 0 && hillShare > 0)
            height += terrain.Hills * hillShare
                * (2 * Noise(at * 0.07f, terrain.Seed) - 1 + 0.35f * (2 * Noise(at * 0.21f + new Vector2(40), terrain.Seed) - 1));
        foreach (var mound in nearby.Mounds)
        {
            float share = mound.ShareAt(at);
            height += mound.height * share;
            if (mound.drift)
                sand = MathF.Max(sand, (share - 0.6f) * mound.radius * (1 - mound.level) * 0.75f);
        }
        foreach (var shelf in nearby.Shelves)
            if (shelf.drift)
                sand = MathF.Max(sand, -shelf.DistanceTo(at));
        foreach (var region in nearby.Drifting)
        {
            // Give the sand an irregular edge, because the edge of the region is a straight line.
            float edgeDistance = -Polygon.DistanceTo(region.outline, at);
            if (edgeDistance is > -MaxSandDepth and < MaxRecess + MaxSandDepth)
                edgeDistance -= MaxRecess * Noise(at / 10, terrain.Seed + 9);
            sand = MathF.Max(
                sand, MathF.Min(edgeDistance, 0.63f * region.driftSize * (Noise(at / region.driftSize, terrain.Seed + 5) - 1 + region.drift)));
        }
        map.Set(x, z, height, toPath, toClearing, earth, sand, paving);
    }

    /// <summary>
    /// Returns the height of the ground without hills and mounds. Applies the shelves in order, then the paths with their own heights.
    /// </summary>
    [MethodImpl(MethodImplOptions.AggressiveOptimization)]
    private float Platform(Vector2 at, Nearby nearby)
    {
        float height = terrain.Level;
        foreach (var shelf in nearby.Shelves)
            height = float.Lerp(height, shelf.height, shelf.ShareAt(shelf.DistanceTo(at)));
        float maxShare = 0, sum = 0, weights = 0;
        foreach (ref readonly var segment in CollectionsMarshal.AsSpan(nearby.Segments))
        {
            if (segment.Heights is not { } heights)
                continue;
            var delta = segment.To - segment.From;
            float progress = Math.Clamp(Vector2.Dot(at - segment.From, delta) / MathF.Max(delta.LengthSquared(), 0.0001f), 0, 1);
            float slope = (Vector2.Distance(at, segment.From + delta * progress) - segment.HalfWidth - LevelMargin) / SlopeWidth;
            if (slope >= 1)
                continue;
            float share = slope <= 0 ? 1 : 1 - slope * slope * (3 - 2 * slope);
            // A path that fully covers the position determines its height, regardless of others nearby.
            float weight = share * share / (1.001f - share);
            maxShare = MathF.Max(maxShare, share);
            weights += weight;
            sum += weight * float.Lerp(heights.X, heights.Y, progress);
        }
        return maxShare > 0 ? float.Lerp(height, sum / weights, maxShare) : height;
    }

    /// <summary>Returns smooth noise from 0 to 1, which is always the same for the same seed.</summary>
    internal static float Noise(Vector2 at, int seed)
    {
        float x = MathF.Floor(at.X), y = MathF.Floor(at.Y), u = at.X - x, v = at.Y - y;
        (u, v) = (u * u * (3 - 2 * u), v * v * (3 - 2 * v));
        return float.Lerp(float.Lerp(Speck(x, y, seed), Speck(x + 1, y, seed), u), float.Lerp(Speck(x, y + 1, seed), Speck(x + 1, y + 1, seed), u), v);
    }

    private static float Speck(float x, float y, int seed)
    {
        uint n = (uint)((int)x * 374761393 + (int)y * 668265263 + seed * 1274126177);
        n = (n ^ n >> 13) * 1274126177;
        return (n ^ n >> 16) / (float)uint.MaxValue;
    }
}
