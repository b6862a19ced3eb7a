using System.Numerics;

namespace Engine;

/// <summary>Fills the map of a terrain from its shelves, paths, mounds and hills. Looks only at what lies near, for most things are far from most places.</summary>
internal sealed class Surveyor
{
    /// <summary>Hills begin gently beside a way.</summary>
    private const float Verge = 6;

    /// <summary>Beside a way with heights of its own the land is level so far, and then comes to its own height.</summary>
    private const float Shoulder = 0.5f, Bank = 6;

    private static readonly TerrainPath clearing = new() { overgrown = true };

    private readonly record struct Way(Vector2 From, Vector2 To, float Half, TerrainPath Path)
    {
        /// <summary>At both ends; none where it follows the land.</summary>
        public Vector2? Heights { get; init; }
    }

    private readonly Terrain terrain;
    private readonly Way[] ways;
    private readonly TerrainRegion[] drifting;

    /// <param name="clearings">Middles in the terrain's space, and widths.</param>
    public Surveyor(Terrain terrain, IEnumerable<(Vector2 At, float Width)> clearings)
    {
        this.terrain = terrain;
        ways = [.. terrain.Paths.SelectMany(WaysOf)];
        drifting = [.. terrain.Regions.Where(static region => region.drift > 0)];
        TerrainShelf[] shelves = [.. terrain.Shelves];
        var raised = ways.Where(way => way.Heights is not null).ToArray();
        ways = [.. ways, .. clearings.Select(place => new Way(place.At, place.At, place.Width / 2, clearing) { Heights = new(Platform(place.At, shelves, raised)) })];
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

    public void Fill(GroundMap map, int left, int low, int right, int high)
    {
        Vector2 first = map.PlaceOf(left, low), last = map.PlaceOf(right - 1, high - 1), middle = (first + last) / 2;
        float reach = Vector2.Distance(first, last) / 2;
        Way[] nearWays = [.. ways.Where(way => Terrain.DistanceTo(middle, way.From, way.To) < way.Half + reach + GroundMap.Farthest)];
        TerrainMound[] nearMounds = [.. terrain.Mounds.Where(mound => Vector2.Distance(middle, mound.at) < mound.radius * (1 + 2 * mound.rough) + reach)];
        TerrainShelf[] nearShelves = [.. terrain.Shelves.Where(shelf => shelf.DistanceTo(middle) < MathF.Max(shelf.skirt, 0) + reach)];
        for (int z = low; z < high; z++)
            for (int x = left; x < right; x++)
                Survey(map, x, z, nearWays, nearMounds, nearShelves);
    }

    private void Survey(GroundMap map, int x, int z, Way[] nearWays, TerrainMound[] nearMounds, TerrainShelf[] nearShelves)
    {
        var at = map.PlaceOf(x, z);
        float way = GroundMap.Farthest, clearing = way, earth = -way, sand = -way, paving = -way;
        foreach (var near in nearWays)
        {
            float distance = Terrain.DistanceTo(at, near.From, near.To) - near.Half;
            clearing = MathF.Min(clearing, distance);
            if (!near.Path.overgrown)
                way = MathF.Min(way, distance);
            if (near.Path.drift)
                sand = MathF.Max(sand, -distance);
            else if (near.Path.paved)
                paving = MathF.Max(paving, -distance);
            else if (!near.Path.overgrown)
                earth = MathF.Max(earth, -distance);
        }
        float height = Platform(at, nearShelves, nearWays), level = Maths.Clamp01(clearing / Verge);
        if (terrain.Hills != 0 && level > 0)
            height += terrain.Hills * level * (2 * Noise(at * 0.07f, terrain.Seed) - 1 + 0.35f * (2 * Noise(at * 0.21f + new Vector2(40), terrain.Seed) - 1));
        foreach (var mound in nearMounds)
        {
            float share = mound.ShareAt(at);
            height += mound.height * share;
            if (mound.drift)
                sand = MathF.Max(sand, (share - 0.6f) * mound.radius * (1 - mound.level) * 0.75f);
        }
        foreach (var shelf in nearShelves)
            if (shelf.drift)
                sand = MathF.Max(sand, -shelf.DistanceTo(at));
        foreach (var region in drifting)
            sand = MathF.Max(sand, MathF.Min(-Outline.DistanceTo(region.outline, at), 14 * (Noise(at * 0.045f, terrain.Seed + 5) - 1 + region.drift)));
        map.Set(x, z, height, way, clearing, earth, sand, paving);
    }

    /// <summary>The land without hills and mounds: shelves one after another, then ways with heights of their own.</summary>
    private float Platform(Vector2 at, TerrainShelf[] shelves, Way[] ways)
    {
        float height = terrain.Level;
        foreach (var shelf in shelves)
            height = float.Lerp(height, shelf.height, shelf.ShareAt(shelf.DistanceTo(at)));
        float most = 0, sum = 0, weights = 0;
        foreach (var way in ways)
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
