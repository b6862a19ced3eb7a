using System.Numerics;

namespace Engine;

/// <summary>An area of water, lava or another liquid.</summary>
/// <param name="Min">Lowest x and z.</param>
/// <param name="Surface">Height of the surface.</param>
public readonly record struct Pool(Vector2 Min, Vector2 Max, float Surface, Color Color);

/// <summary>Draws a map of the world that looks hand-painted, with watercolors, woods, roads and inked shores.</summary>
public sealed class WorldMapPainter
{
    private const float Wash = 0.6f;
    private static readonly Color paper = Color.Parse("#eddcb2"), ink = Color.Parse("#5a3d28"), road = Color.Parse("#f3e3b8"), tree = Color.Parse("#3c6a4a");

    private readonly (Terrain Terrain, Matrix4x4 ToLocal, float Height)[] terrains;
    private readonly Pool[] pools;
    private readonly Vector2 min, size;

    /// <summary>Collects the terrains. <see cref="Draw"/> can then run on any thread.</summary>
    public WorldMapPainter(Vector2 min, Vector2 size, IEnumerable<Pool> pools)
    {
        this.min = min;
        this.size = size;
        this.pools = [.. pools];
        terrains = [.. Terrain.All.Where(t => !t.IsTiled)
            .Select(t => (t, Matrix4x4.Invert(t.Transform.WorldMatrix, out var inverse) ? inverse : Matrix4x4.Identity, t.Transform.Position.Y))];
    }

    public Texture Draw(int pixels)
    {
        var picture = new Texture(pixels, pixels);
        var isWet = new bool[pixels * pixels];
        var step = size / pixels;
        Parallel.For(0, pixels, y =>
        {
            for (int x = 0; x < pixels; x++)
                Write(x, y, ColorAt(min + new Vector2(x + 0.5f, y + 0.5f) * step, x, y, out isWet[y * pixels + x]));
        });
        // Draw the shore, and a second, thin line in the water.
        Parallel.For(0, pixels, y =>
        {
            for (int x = 0; x < pixels; x++)
                if (isWet[y * pixels + x] && NearLand(x, y) is var distance and > 0)
                    Write(x, y, Color.Lerp(
                        picture[x, y], distance <= 1.5f ? ink : Color.White, distance <= 1.5f ? 0.85f : distance is > 4 and < 5.2f ? 0.35f : 0));
        });
        picture.Apply();
        return picture;

        void Write(int x, int y, Color color)
        {
            // Fade out toward the edges, because the area beyond the map repeats the outermost pixels.
            const float margin = 12;
            float edgeDistance = Math.Min(Math.Min(x, pixels - 1 - x), Math.Min(y, pixels - 1 - y));
            if (edgeDistance < margin)
                color = Color.Lerp(paper, color, edgeDistance / margin);
            int at = (y * pixels + x) * 4;
            (picture.Pixels[at], picture.Pixels[at + 1], picture.Pixels[at + 2], picture.Pixels[at + 3])
                = ((byte)(Maths.Clamp01(color.R) * 255), (byte)(Maths.Clamp01(color.G) * 255), (byte)(Maths.Clamp01(color.B) * 255), 255);
        }

        float NearLand(int x, int y)
        {
            const int range = 5;
            float nearest = 0;
            for (int j = Math.Max(0, y - range); j <= Math.Min(pixels - 1, y + range); j++)
                for (int i = Math.Max(0, x - range); i <= Math.Min(pixels - 1, x + range); i++)
                    if (!isWet[j * pixels + i] && MathF.Sqrt((i - x) * (i - x) + (j - y) * (j - y)) is var distance && (nearest == 0 || distance < nearest))
                        nearest = distance;
            return nearest;
        }
    }

    private Color ColorAt(Vector2 at, int x, int y, out bool isWet)
    {
        isWet = false;
        foreach (var (terrain, toLocal, height) in terrains)
        {
            var local = Vector3.Transform(new(at.X, 0, at.Y), toLocal);
            var position = new Vector2(local.X, local.Z);
            if (!terrain.Holds(position))
                continue;
            var map = terrain.Map;
            float groundHeight = map.HeightAt(position) + height;
            if (PoolAt(at, groundHeight) is { } pool)
            {
                isWet = true;
                return Color.Lerp(Color.Lerp(pool.Color, paper, 0.35f), pool.Color, Maths.Clamp01((pool.Surface - groundHeight) / 4));
            }
            if (map.DistanceToPath(position, withClearings: false) < 0)
                return road;
            var color = Color.Lerp(paper, terrain.WashAt(position), Wash);
            // Light comes from the northwest, as is usual on maps.
            float slope = map.HeightAt(position + new Vector2(1.5f, -1.5f)) - map.HeightAt(position - new Vector2(1.5f, -1.5f));
            float shade = 1 + Math.Clamp(slope * 0.06f, -0.3f, 0.14f);
            color = new(color.R * shade, color.G * shade, color.B * shade);
            return map.WoodsAt(position) > 0.4f && IsInTree(x, y) ? Color.Lerp(color, tree, 0.62f) : color;
        }
        if (PoolAt(at, float.MinValue) is { } sea)
        {
            isWet = true;
            return sea.Color;
        }
        return paper;
    }

    private Pool? PoolAt(Vector2 at, float height)
    {
        foreach (var pool in pools)
            if (height < pool.Surface - 0.1f && at.X >= pool.Min.X && at.X <= pool.Max.X && at.Y >= pool.Min.Y && at.Y <= pool.Max.Y)
                return pool;
        return null;
    }

    /// <summary>Returns whether a pixel belongs to one of the small triangles that represent woods.</summary>
    private static bool IsInTree(int x, int y)
    {
        const int cellSize = 9;
        int column = x / cellSize, row = y / cellSize;
        uint mix = (uint)(column * 73856093) ^ (uint)(row * 19349663);
        mix = (mix ^ mix >> 13) * 0x5bd1e995;
        if ((mix & 3) == 0)
            return false;
        float offsetX = x - column * cellSize - 4.5f + (mix >> 8 & 3) - 1.5f, offsetY = y - row * cellSize - 1 - (mix >> 12 & 1);
        return offsetY is >= 0 and <= 6 && MathF.Abs(offsetX) <= (6 - offsetY) * 0.5f;
    }
}
