using System.Collections;
using System.Numerics;
using System.Runtime.CompilerServices;

namespace Engine;

/// <summary>
/// Stores the height, the distance to paths, the ground cover and the shade for every position on a terrain. It is filled once, on all cores, and used to place
/// scenery and to draw the ground.
/// </summary>
internal sealed class GroundMap
{
    /// <summary>Width of a texel in units. Edges between texels stay sharp, because the map stores signed distances.</summary>
    public const float Texel = 0.5f;

    /// <summary>Maximum distance to a path that the map stores.</summary>
    public const float Farthest = 8;

    private const int Block = 32;

    private readonly Vector2 corner;
    private readonly float[] heights;

    /// <summary>Distance to the edge of the nearest path, negative on the path. Only `clearingDistances` includes clearings and overgrown paths.</summary>
    private readonly Half[] pathDistances, clearingDistances;

    private volatile byte[] marks;
    private volatile Half[] paving;

    /// <summary>What remains of `marks` and `paving` after <see cref="LetGo"/>: the density of the woods, and whether the ground is paved.</summary>
    private byte[] woods = [];
    private BitArray paved = new(0);

    public GroundMap(Vector2 corner, Vector2 size, Action<GroundMap, int, int, int, int> fill, bool isPaved = false)
    {
        this.corner = corner;
        Width = (int)MathF.Ceiling(size.X / Texel) + 1;
        Length = (int)MathF.Ceiling(size.Y / Texel) + 1;
        heights = new float[Width * Length];
        pathDistances = new Half[Width * Length];
        clearingDistances = new Half[Width * Length];
        marks = new byte[Width * Length * 4];
        paving = isPaved ? new Half[Width * Length] : [];
        int columns = (Width + Block - 1) / Block, rows = (Length + Block - 1) / Block;
        Parallel.For(0, columns * rows, i =>
        {
            int x = i % columns * Block, z = i / columns * Block;
            fill(this, x, z, Math.Min(Width, x + Block), Math.Min(Length, z + Block));
        });
    }

    public int Width { get; }

    public int Length { get; }

    /// <summary>Size of the area that the texels cover. The centers of the outermost texels are on the edges of the terrain.</summary>
    public Vector2 Size => new(Width * Texel, Length * Texel);

    public Vector2 Corner => corner - new Vector2(Texel / 2);

    /// <summary>
    /// Data for drawing the ground, four bytes per texel: distance from the edge of the earth (±2 units), distance from the edge of the sand (±4 units),
    /// density of the woods, and contact shade. The distances are positive inside. Empty after <see cref="LetGo"/>.
    /// </summary>
    public byte[] Marks => marks;

    /// <summary>
    /// Data for drawing the ground: distance from the edge of the paving (±2 units), which is positive inside. Empty if nothing is paved, and after
    /// <see cref="LetGo"/>.
    /// </summary>
    public Half[] Paving => paving;

    public Half[] CopyHeights() => Array.ConvertAll(heights, static height => (Half)height);

    /// <summary>Raises the heights in a copy to those of a triangle, wherever the triangle is above the map.</summary>
    [MethodImpl(MethodImplOptions.AggressiveOptimization)]
    public void Raise(Half[] copy, Vector3 a, Vector3 b, Vector3 c)
    {
        Vector2 first = Texels(a), toB = Texels(b) - first, toC = Texels(c) - first;
        Vector2 low = first + Vector2.Min(default, Vector2.Min(toB, toC)), high = first + Vector2.Max(default, Vector2.Max(toB, toC));
        float area = toB.X * toC.Y - toB.Y * toC.X;
        for (int z = Math.Max(0, (int)MathF.Ceiling(low.Y)); z <= Math.Min(Length - 1, high.Y); z++)
            for (int x = Math.Max(0, (int)MathF.Ceiling(low.X)); x <= Math.Min(Width - 1, high.X); x++)
            {
                Vector2 from = new Vector2(x, z) - first;
                float ofB = (from.X * toC.Y - from.Y * toC.X) / area, ofC = (toB.X * from.Y - toB.Y * from.X) / area;
                int at = z * Width + x;
                if (ofB >= 0 && ofC >= 0 && ofB + ofC <= 1 && a.Y + ofB * (b.Y - a.Y) + ofC * (c.Y - a.Y) is var height && height > heights[at])
                    copy[at] = (Half)height;
            }

        Vector2 Texels(Vector3 at) => (new Vector2(at.X, at.Z) - corner) / Texel;
    }

    /// <summary>Incremented when <see cref="Marks"/> have changed.</summary>
    public int Version { get; private set; }

    /// <summary>
    /// Frees the data that is only needed for drawing, 15 MB for a large terrain. Call this on the game's thread, after the data has been copied to the
    /// graphics card and all objects have been added.
    /// </summary>
    public void LetGo()
    {
        if (marks.Length == 0)
            return;
        byte[] trees = new byte[Width * Length];
        for (int i = 0; i < trees.Length; i++)
            trees[i] = marks[i * 4 + 2];
        woods = trees;
        marks = [];
        if (paving.Length == 0)
            return;
        paved = new(Array.ConvertAll(paving, static depth => depth > (Half)0));
        paving = [];
    }

    public Vector2 PositionOf(int x, int z) => corner + new Vector2(x, z) * Texel;

    [MethodImpl(MethodImplOptions.AggressiveOptimization)]
    public void Set(int x, int z, float height, float toPath, float toClearing, float earth, float sand, float paving)
    {
        int at = z * Width + x;
        heights[at] = height;
        pathDistances[at] = (Half)toPath;
        clearingDistances[at] = (Half)toClearing;
        (Marks[at * 4], Marks[at * 4 + 1]) = (Share(earth / 4 + 0.5f), Share(sand / 8 + 0.5f));
        if (Paving.Length > 0)
            Paving[at] = (Half)Math.Clamp(paving, -2, 2);
    }

    public float HeightAt(Vector2 position)
    {
        var (first, x, z) = Around(position);
        return Mean(heights[first], heights[first + 1], heights[first + Width], heights[first + Width + 1], x, z);
    }

    /// <param name="withClearings">Whether clearings and overgrown paths count as well.</param>
    public float DistanceToPath(Vector2 position, bool withClearings)
    {
        var (first, x, z) = Around(position);
        var values = withClearings ? clearingDistances : pathDistances;
        return Mean((float)values[first], (float)values[first + 1], (float)values[first + Width], (float)values[first + Width + 1], x, z);
    }

    /// <summary>Returns how deep in the woods a position is, from 0 to 1.</summary>
    public float WoodsAt(Vector2 position) => (marks is { Length: > 0 } all ? all[IndexOf(position) * 4 + 2] : woods[IndexOf(position)]) / 255f;

    public bool IsPavedAt(Vector2 position) =>
        paving is { Length: > 0 } all ? all[IndexOf(position)] > (Half)0 : paved.Length > 0 && paved[IndexOf(position)];

    private int IndexOf(Vector2 position)
    {
        var at = (position - corner) / Texel;
        return Math.Clamp((int)at.Y, 0, Length - 1) * Width + Math.Clamp((int)at.X, 0, Width - 1);
    }

    public Vector3 NormalAt(Vector2 position)
    {
        const float step = 0.6f;
        float x = HeightAt(position + new Vector2(step, 0)) - HeightAt(position - new Vector2(step, 0));
        float z = HeightAt(position + new Vector2(0, step)) - HeightAt(position - new Vector2(0, step));
        return Vector3.Normalize(new(-x, 2 * step, -z));
    }

    /// <summary>Returns the index of the lower left of the four texels around a position, and the position's offset from that texel (0 to 1).</summary>
    private (int First, float X, float Z) Around(Vector2 position)
    {
        var at = (position - corner) / Texel;
        float x = Math.Clamp(at.X, 0, Width - 1.001f), z = Math.Clamp(at.Y, 0, Length - 1.001f);
        int left = (int)x, low = (int)z;
        return (low * Width + left, x - left, z - low);
    }

    private static float Mean(float a, float b, float c, float d, float x, float z) => float.Lerp(float.Lerp(a, b, x), float.Lerp(c, d, x), z);

    /// <summary>The shade of an object on the ground.</summary>
    /// <param name="Across">Vector from the center to the edge along the object's x axis.</param>
    /// <param name="Along">The same for the z axis.</param>
    /// <param name="Fade">Distance in units over which the shade fades out.</param>
    internal readonly record struct Stamp(Vector2 Middle, Vector2 Across, Vector2 Along, float Shade, float Fade, bool IsTree);

    /// <summary>Adds the shade where objects touch the ground, and the woods around trees. This takes a while, so call it on a background thread.</summary>
    public void Add(List<Stamp> stamps)
    {
        const int rowsPerBand = 24;
        const float woodsShade = 0.58f, woodsRadius = 6.5f;
        Parallel.For(0, (Length + rowsPerBand - 1) / rowsPerBand, [MethodImpl(MethodImplOptions.AggressiveOptimization)] (band) =>
        {
            int first = band * rowsPerBand, last = Math.Min(Length, first + rowsPerBand);
            foreach (var stamp in stamps)
            {
                var half = new Vector2(MathF.Abs(stamp.Across.X) + MathF.Abs(stamp.Along.X), MathF.Abs(stamp.Across.Y) + MathF.Abs(stamp.Along.Y))
                    + new Vector2(stamp.IsTree ? woodsRadius : stamp.Fade);
                Vector2 low = (stamp.Middle - half - corner) / Texel, high = (stamp.Middle + half - corner) / Texel;
                if (high.Y < first || low.Y >= last)
                    continue;
                float width = stamp.Across.Length(), length = stamp.Along.Length();
                Vector2 across = stamp.Across.Unit(), along = stamp.Along.Unit();
                for (int z = Math.Max(first, (int)low.Y); z < Math.Min(last, high.Y + 1); z++)
                    for (int x = Math.Max(0, (int)low.X); x < Math.Min(Width, high.X + 1); x++)
                    {
                        var from = PositionOf(x, z) - stamp.Middle;
                        int at = (z * Width + x) * 4;
                        if (stamp.IsTree)
                            Darken(ref Marks[at + 2], woodsShade * Fall(from.Length() / woodsRadius));
                        var edgeOffset = new Vector2(
                            MathF.Max(0, MathF.Abs(Vector2.Dot(from, across)) - width), MathF.Max(0, MathF.Abs(Vector2.Dot(from, along)) - length));
                        Darken(ref Marks[at + 3], stamp.Shade * Fall(edgeOffset.Length() / stamp.Fade));
                    }
            }
        });
        Version++;

        static float Fall(float progress) => progress >= 1 ? 0 : 1 - progress * progress * (3 - 2 * progress);

        // Combines the shade of several objects. The result never exceeds 1.
        static void Darken(ref byte mark, float by) => mark = Share(1 - (1 - mark / 255f) * (1 - by));
    }

    private static byte Share(float value) => (byte)Math.Clamp(value * 255 + 0.5f, 0, 255);
}
