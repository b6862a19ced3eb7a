using System.Numerics;

namespace Engine;

/// <summary>Fills the map of a terrain from its paths, mounds and hills. Looks only at what lies near, for most things are far from most places.</summary>
internal sealed class Surveyor(Terrain terrain)
{
    /// <summary>Hills begin gently beside a way.</summary>
    private const float Verge = 6;

    private readonly record struct Way(Vector2 From, Vector2 To, float Half, TerrainPath Path);

    private readonly Way[] ways = [.. terrain.Paths.SelectMany(path => Enumerable.Range(0, Math.Max(0, path.points.Length - 1))
        .Select(i => new Way(path.points[i], path.points[i + 1], path.width / 2, path)))];

    public void Fill(GroundMap map, int left, int low, int right, int high)
    {
        Vector2 first = map.PlaceOf(left, low), last = map.PlaceOf(right - 1, high - 1), middle = (first + last) / 2;
        float reach = Vector2.Distance(first, last) / 2;
        Way[] nearWays = [.. ways.Where(way => Terrain.DistanceTo(middle, way.From, way.To) < way.Half + reach + GroundMap.Farthest)];
        TerrainMound[] nearMounds = [.. terrain.Mounds.Where(mound => Vector2.Distance(middle, mound.at) < mound.radius * (1 + 2 * mound.rough) + reach)];
        for (int z = low; z < high; z++)
            for (int x = left; x < right; x++)
                Survey(map, x, z, nearWays, nearMounds);
    }

    private void Survey(GroundMap map, int x, int z, Way[] nearWays, TerrainMound[] nearMounds)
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
        float level = Maths.Clamp01(clearing / Verge), height = 0;
        if (terrain.Hills != 0 && level > 0)
            height = terrain.Hills * level * (2 * Noise(at * 0.07f) - 1 + 0.35f * (2 * Noise(at * 0.21f + new Vector2(40)) - 1));
        foreach (var mound in nearMounds)
        {
            float share = mound.ShareAt(at);
            height += mound.height * share;
            if (mound.drift)
                sand = MathF.Max(sand, (share - 0.6f) * mound.radius * (1 - mound.level) * 0.75f);
        }
        map.Set(x, z, height, way, clearing, earth, sand, paving);
    }

    /// <summary>0 to 1, soft, the same for the same seed.</summary>
    private float Noise(Vector2 at)
    {
        float x = MathF.Floor(at.X), y = MathF.Floor(at.Y), u = at.X - x, v = at.Y - y;
        (u, v) = (u * u * (3 - 2 * u), v * v * (3 - 2 * v));
        return float.Lerp(float.Lerp(Speck(x, y), Speck(x + 1, y), u), float.Lerp(Speck(x, y + 1), Speck(x + 1, y + 1), u), v);
    }

    private float Speck(float x, float y)
    {
        uint n = (uint)((int)x * 374761393 + (int)y * 668265263 + terrain.Seed * 1274126177);
        n = (n ^ n >> 13) * 1274126177;
        return (n ^ n >> 16) / (float)uint.MaxValue;
    }
}
