using System.Numerics;
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;

namespace Engine;

/// <summary>
/// Fills the map of a terrain from its shelves, paths, mounds and hills. Looks only at what lies near, for most things are far from most places.
/// What is asked for millions of places is compiled for speed from the first one on: a world is made before the runtime would find out that it matters.
/// </summary>
internal sealed class GroundMapBuilder
{
    /// <summary>Hills begin gently beside a way.</summary>
    private const float Verge = 6;

    /// <summary>Beside a way with heights of its own the land is level so far, and then comes to its own height.</summary>
    private const float Shoulder = 0.5f, Bank = 6;

    /// <summary>The map knows no greater distance into sand.</summary>
    private const float Sand = 4;

    /// <summary>How far the second colour of a region draws back from its edge in places.</summary>
    private const float Bays = 12;

    private static readonly TerrainPath clearing = new() { overgrown = true };

    private readonly record struct Way(Vector2 From, Vector2 To, float Half, TerrainPath Path)
    {
        /// <summary>At both ends; none where it follows the land.</summary>
        public Vector2? Heights { get; init; }
    }

    /// <summary>Texels in each direction for which the neighbours are looked up together.</summary>
    private const int Patch = 8;

    private readonly Terrain terrain;
    private readonly Nearby all = new();

    /// <param name="clearings">Middles in the terrain's space, and widths.</param>
    public GroundMapBuilder(Terrain terrain, IEnumerable<(Vector2 At, float Width)> clearings)
    {
        this.terrain = terrain;
        all.Shelves.AddRange(terrain.Shelves);
        all.Mounds.AddRange(terrain.Mounds);
        all.Drifting.AddRange(terrain.Regions.Where(static region => region.drift > 0));
        all.Ways.AddRange(terrain.Paths.SelectMany(WaysOf));
        // Clearings take the height of the land as it is without them.
        Way[] cleared = [.. clearings.Select(place => new Way(place.At, place.At, place.Width / 2, clearing) { Heights = new(Platform(place.At, all)) })];
        all.Ways.AddRange(cleared);
    }

    private static IEnumerable<Way> WaysOf(TerrainPath path)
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
        Nearby around = new(), near = new();
        Look(around, all, left, low, right, high);
        for (int z = low; z < high; z += Patch)
            for (int x = left; x < right; x += Patch)
            {
                int end = Math.Min(right, x + Patch), top = Math.Min(high, z + Patch);
                Look(near, around, x, z, end, top);
                for (int row = z; row < top; row++)
                    for (int column = x; column < end; column++)
                        Survey(map, column, row, near);
            }

        void Look(Nearby near, Nearby from, int left, int low, int right, int high)
        {
            Vector2 first = map.PlaceOf(left, low), last = map.PlaceOf(right - 1, high - 1);
            near.Take(from, (first + last) / 2, Vector2.Distance(first, last) / 2);
        }
    }

    /// <summary>What can be felt somewhere within a circle.</summary>
    private sealed class Nearby
    {
        public readonly List<Way> Ways = [];
        public readonly List<TerrainMound> Mounds = [];
        public readonly List<TerrainShelf> Shelves = [];
        public readonly List<TerrainRegion> Drifting = [];

        [MethodImpl(MethodImplOptions.AggressiveOptimization)]
        public void Take(Nearby from, Vector2 middle, float reach)
        {
            Ways.Clear();
            foreach (ref readonly var way in CollectionsMarshal.AsSpan(from.Ways))
                if (Terrain.DistanceTo(middle, way.From, way.To) < way.Half + reach + GroundMap.Farthest)
                    Ways.Add(way);
            Mounds.Clear();
            foreach (var mound in from.Mounds)
                if (Vector2.Distance(middle, mound.at) < mound.radius * (1 + 2 * mound.rough) + reach)
                    Mounds.Add(mound);
            Shelves.Clear();
            foreach (var shelf in from.Shelves)
                if (shelf.DistanceTo(middle) < MathF.Max(shelf.skirt, shelf.drift ? Sand : 0) + reach)
                    Shelves.Add(shelf);
            Drifting.Clear();
            foreach (var region in from.Drifting)
                if (Outline.DistanceTo(region.outline, middle) < Sand + reach)
                    Drifting.Add(region);
        }
    }

    [MethodImpl(MethodImplOptions.AggressiveOptimization)]
    private void Survey(GroundMap map, int x, int z, Nearby near)
    {
        var at = map.PlaceOf(x, z);
        float way = GroundMap.Farthest, clearing = way, earth = -way, sand = -way, paving = -way;
        foreach (ref readonly var each in CollectionsMarshal.AsSpan(near.Ways))
        {
            float distance = Terrain.DistanceTo(at, each.From, each.To) - each.Half;
            clearing = MathF.Min(clearing, distance);
            if (!each.Path.overgrown)
                way = MathF.Min(way, distance);
            if (each.Path.drift)
                sand = MathF.Max(sand, -distance);
            else if (each.Path.paved)
                paving = MathF.Max(paving, -distance);
            else if (!each.Path.overgrown)
                earth = MathF.Max(earth, -distance);
        }
        float height = Platform(at, near), level = Maths.Clamp01(clearing / Verge);
        if (terrain.Hills != 0 && level > 0)
            height += terrain.Hills * level * (2 * Noise(at * 0.07f, terrain.Seed) - 1 + 0.35f * (2 * Noise(at * 0.21f + new Vector2(40), terrain.Seed) - 1));
        foreach (var mound in near.Mounds)
        {
            float share = mound.ShareAt(at);
            height += mound.height * share;
            if (mound.drift)
                sand = MathF.Max(sand, (share - 0.6f) * mound.radius * (1 - mound.level) * 0.75f);
        }
        foreach (var shelf in near.Shelves)
            if (shelf.drift)
                sand = MathF.Max(sand, -shelf.DistanceTo(at));
        foreach (var region in near.Drifting)
        {
            // Tongues and bays, where the region's edge is a straight line.
            float inside = -Outline.DistanceTo(region.outline, at);
            if (inside is > -Sand and < Bays + Sand)
                inside -= Bays * Noise(at / 10, terrain.Seed + 9);
            sand = MathF.Max(
                sand, MathF.Min(inside, 0.63f * region.driftSize * (Noise(at / region.driftSize, terrain.Seed + 5) - 1 + region.drift)));
        }
        map.Set(x, z, height, way, clearing, earth, sand, paving);
    }

    /// <summary>The land without hills and mounds: shelves one after another, then ways with heights of their own.</summary>
    [MethodImpl(MethodImplOptions.AggressiveOptimization)]
    private float Platform(Vector2 at, Nearby near)
    {
        float height = terrain.Level;
        foreach (var shelf in near.Shelves)
            height = float.Lerp(height, shelf.height, shelf.ShareAt(shelf.DistanceTo(at)));
        float most = 0, sum = 0, weights = 0;
        foreach (ref readonly var way in CollectionsMarshal.AsSpan(near.Ways))
        {
            if (way.Heights is not { } heights)
                continue;
            var along = way.To - way.From;
            float part = Math.Clamp(Vector2.Dot(at - way.From, along) / MathF.Max(along.LengthSquared(), 0.0001f), 0, 1);
            float down = (Vector2.Distance(at, way.From + along * part) - way.Half - Shoulder) / Bank;
            if (down >= 1)
                continue;
            float share = down <= 0 ? 1 : 1 - down * down * (3 - 2 * down);
            // Who is full here decides, however many others pass nearby.
            float weight = share * share / (1.001f - share);
            (most, weights, sum) = (MathF.Max(most, share), weights + weight, sum + weight * float.Lerp(heights.X, heights.Y, part));
        }
        return most > 0 ? float.Lerp(height, sum / weights, most) : height;
    }

    /// <summary>0 to 1, soft, the same for the same seed.</summary>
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
