using System.Collections.Concurrent;
using System.Numerics;

namespace Engine;

/// <summary>
/// Paints images of models that look hand-painted, with warm light from the upper left, violet shade, highlighted edges, shine on bright surfaces and an ink
/// outline. It doesn't need a window. A painter keeps its ten megabytes of buffers for the next image, until the memory is needed elsewhere.
/// </summary>
internal sealed class ModelPainter
{
    public const int Pixels = 256;

    /// <summary>Number of samples per pixel in each direction, for smooth edges.</summary>
    private const int SamplesPerSide = 2;

    private const int Size = Pixels * SamplesPerSide;

    /// <summary>Share of the image that the object fills. The rest is space for the outline, the glow and the shadow.</summary>
    private const float FilledShare = 0.9f;

    /// <summary>Minimum difference in depth at which one surface counts as being in front of another.</summary>
    private const float MinDepthStep = 0.045f * Size;

    private const float NoDepth = float.NegativeInfinity;

    private static readonly ConcurrentBag<WeakReference<ModelPainter>> free = [];

    private readonly float[] depths = new float[Size * Size];
    private readonly Vector3[] normals = new Vector3[Size * Size], colors = new Vector3[Size * Size];
    private readonly PictureFinish finish = new(Pixels);

    /// <summary>Returns the image with four bytes per pixel, top row first, or null if there is nothing to see.</summary>
    public static byte[]? Picture(List<PlacedModel> parts)
    {
        ModelPainter? painter = null;
        while (painter is null && free.TryTake(out var resting))
            resting.TryGetTarget(out painter);
        painter ??= new();
        var picture = painter.Paint(parts);
        free.Add(new(painter));
        return picture;
    }

    private byte[]? Paint(List<PlacedModel> parts)
    {
        var (min, max) = (new Vector3(float.MaxValue), new Vector3(float.MinValue));
        foreach (var part in parts)
            foreach (var surface in part.Model.Surfaces)
                for (int i = 0; i < surface.Mesh.Positions.Length; i++)
                    if (IsOn(part.Side, surface.Mesh, i))
                    {
                        var at = Vector3.Transform(surface.Mesh.Positions[i], part.Matrix);
                        (min, max) = (Vector3.Min(min, at), Vector3.Max(max, at));
                    }
        float largest = MathF.Max(max.X - min.X, max.Y - min.Y);
        if (largest is not > 0)
            return null;
        float scale = Size * FilledShare / largest;
        // Depth increases toward the viewer, and y increases downward.
        var fit = Matrix4x4.CreateTranslation(-(min + max) / 2) * Matrix4x4.CreateScale(scale, -scale, scale)
            * Matrix4x4.CreateTranslation(Size / 2f, Size / 2f, 0);
        Array.Fill(depths, NoDepth);
        foreach (var part in parts)
            Draw(part, fit);
        Shade();
        return finish.Finish();
    }

    private static bool IsOn(PictureSide side, Mesh mesh, int vertex)
    {
        if (side == PictureSide.Both)
            return true;
        int first = vertex / 3 * 3;
        return mesh.Positions[first].X + mesh.Positions[first + 1].X + mesh.Positions[first + 2].X > 0 == (side == PictureSide.Right);
    }

    private void Draw(in PlacedModel part, in Matrix4x4 fit)
    {
        var matrix = part.Matrix * fit;
        float facing = MathF.Sign(matrix.GetDeterminant());
        foreach (var (_, tint, mesh) in part.Model.Surfaces)
            for (int i = 0; i + 2 < mesh.Positions.Length; i += 3)
            {
                if (!IsOn(part.Side, mesh, i))
                    continue;
                Vector3 a = Vector3.Transform(mesh.Positions[i], matrix), b = Vector3.Transform(mesh.Positions[i + 1], matrix),
                    c = Vector3.Transform(mesh.Positions[i + 2], matrix);
                float area = (b.X - a.X) * (c.Y - a.Y) - (b.Y - a.Y) * (c.X - a.X);
                // Triangles that face away are invisible, as in the world.
                if (area * facing < 1e-3f)
                    continue;
                var corners = (Corner(part, mesh, i, tint), Corner(part, mesh, i + 1, tint), Corner(part, mesh, i + 2, tint));
                int left = Math.Max(0, (int)MathF.Min(a.X, MathF.Min(b.X, c.X))), right = Math.Min(Size - 1, (int)MathF.Max(a.X, MathF.Max(b.X, c.X)) + 1);
                int top = Math.Max(0, (int)MathF.Min(a.Y, MathF.Min(b.Y, c.Y))), bottom = Math.Min(Size - 1, (int)MathF.Max(a.Y, MathF.Max(b.Y, c.Y)) + 1);
                float inverseArea = 1 / area, stepA = (b.Y - c.Y) * inverseArea, stepB = (c.Y - a.Y) * inverseArea;
                for (int y = top; y <= bottom; y++)
                {
                    float shareA = ((b.X - left) * (c.Y - y) - (b.Y - y) * (c.X - left)) * inverseArea,
                        shareB = ((c.X - left) * (a.Y - y) - (c.Y - y) * (a.X - left)) * inverseArea;
                    for (int x = left; x <= right; x++, shareA += stepA, shareB += stepB)
                    {
                        float shareC = 1 - shareA - shareB;
                        if (shareA < 0 || shareB < 0 || shareC < 0)
                            continue;
                        float depth = shareA * a.Z + shareB * b.Z + shareC * c.Z;
                        int dot = y * Size + x;
                        if (depth <= depths[dot])
                            continue;
                        depths[dot] = depth;
                        normals[dot] = corners.Item1.Normal * shareA + corners.Item2.Normal * shareB + corners.Item3.Normal * shareC;
                        colors[dot] = corners.Item1.Color * shareA + corners.Item2.Color * shareB + corners.Item3.Color * shareC;
                    }
                }
            }

        static (Vector3 Normal, Vector3 Color) Corner(in PlacedModel part, Mesh mesh, int i, Color tint)
        {
            var painted = mesh.Colors[i];
            var color = new Vector3(painted.R * tint.R, painted.G * tint.G, painted.B * tint.B);
            // Remove the light that is painted on bodies, which makes boots darker than hats. Glowing colors don't have it.
            if (part.Model.Light is { } light && mesh.SmoothNormals[i] != Vector3.Zero && MathF.Max(color.X, MathF.Max(color.Y, color.Z)) <= 1)
                color = Vector3.Min(color / light.ToneAt(mesh.Positions[i].Y), Vector3.One);
            return (Vector3.TransformNormal(mesh.Normals[i], part.Matrix).Unit(), color);
        }
    }

    private void Shade()
    {
        finish.Clear();
        for (int y = 0; y < Size; y++)
        {
            // Make the image slightly brighter at the top than at the bottom.
            float height = 1.08f - 0.26f * y / Size;
            for (int x = 0; x < Size; x++)
            {
                int dot = y * Size + x;
                if (depths[dot] == NoDepth)
                    continue;
                var color = colors[dot];
                float brightest = MathF.Max(color.X, MathF.Max(color.Y, color.Z));
                // Colors only slightly brighter than white were just lightened in the model's file. They don't glow.
                float glow = PictureLight.Step(1.03f, 1.16f, brightest);
                var normal = normals[dot].Unit();
                var litColor = glow >= 1
                    ? default
                    : PictureLight.Bent(PictureLight.On(color, brightest, normal) * EdgeFactor(x, y, dot) * ContactFactor(x, y, dot) * height);
                if (glow > 0)
                    litColor = Vector3.Lerp(litColor, PictureLight.Glowing(color, brightest, normal), glow);
                if (IsBehindEdge(x, y, dot))
                    litColor = Vector3.Lerp(litColor, color * 0.2f, 0.45f);
                finish.Add(x / SamplesPerSide, y / SamplesPerSide, litColor, color * (glow / brightest));
            }
        }
        finish.Average(SamplesPerSide * SamplesPerSide);
    }

    /// <summary>Returns a factor for the brightness, which is higher on edges and lower in grooves.</summary>
    private float EdgeFactor(int x, int y, int dot)
    {
        const int step = 2;
        int before = Math.Max(y - step, 0) * Size + Math.Max(x - step, 0), after = Math.Min(y + step, Size - 1) * Size + Math.Min(x + step, Size - 1);
        if (MathF.Abs(depths[before] - depths[dot]) > MinDepthStep || MathF.Abs(depths[after] - depths[dot]) > MinDepthStep)
            return 1;
        var difference = normals[before] - normals[after];
        // Normals that point away from each other form an edge.
        float bend = (difference.Y - difference.X) * 0.7f;
        return bend > 0 ? 1 + 0.45f * PictureLight.Step(0.15f, 0.6f, bend) : 1 - 0.3f * PictureLight.Step(0.15f, 0.6f, -bend);
    }

    /// <summary>Returns a factor for the brightness, which is lower where something is close in front.</summary>
    private float ContactFactor(int x, int y, int dot)
    {
        // Up to this slope, a neighbor belongs to the same curved surface.
        const float maxSlope = 0.9f;
        int count = 0;
        for (int i = 0; i < 16; i++)
        {
            int distance = i < 8 ? Size / 48 : Size / 20;
            var (offsetX, offsetY) = ringOffsets[i % 8];
            int nearX = x + (int)(offsetX * distance), nearY = y + (int)(offsetY * distance);
            if ((uint)nearX < Size && (uint)nearY < Size && depths[nearY * Size + nearX] > depths[dot] + distance * maxSlope)
                count++;
        }
        return 1 - 0.11f * Math.Min(count, 5);
    }

    private static readonly (float, float)[] ringOffsets = [(1, 0), (0.7f, 0.7f), (0, 1), (-0.7f, 0.7f), (-1, 0), (-0.7f, -0.7f), (0, -1), (0.7f, -0.7f)];

    /// <summary>Returns whether to draw a dark line here, because one object ends in front of another.</summary>
    private bool IsBehindEdge(int x, int y, int dot)
    {
        const int lineWidth = 2;
        float depth = depths[dot] - MinDepthStep;
        return IsFar(x - lineWidth, y) || IsFar(x + lineWidth, y) || IsFar(x, y - lineWidth) || IsFar(x, y + lineWidth);

        bool IsFar(int x, int y) => (uint)x < Size && (uint)y < Size && depths[y * Size + x] is var other && other > NoDepth && other < depth;
    }
}

/// <summary>The light in all painted images.</summary>
internal static class PictureLight
{
    private static readonly Vector3 key = Vector3.Normalize(new(-0.55f, 0.75f, 0.62f)), behind = Vector3.Normalize(new(0.8f, 0.25f, -0.35f));
    private static readonly Vector3 half = Vector3.Normalize(key + Vector3.UnitZ);
    private static readonly Vector3 shade = new(0.42f, 0.37f, 0.63f), light = new(1.3f, 1.23f, 1.1f);

    public static Vector3 On(Vector3 color, float brightest, Vector3 normal)
    {
        var lit = color * Vector3.Lerp(shade, light, Step(-0.45f, 0.95f, Vector3.Dot(normal, key)));
        float gray = Vector3.Dot(lit, new(0.3f, 0.59f, 0.11f));
        lit = Vector3.Max(Vector3.Zero, new Vector3(gray) + (lit - new Vector3(gray)) * 1.16f);
        // Bright metal shines, but dark cloth doesn't.
        lit += new Vector3(MathF.Pow(MathF.Max(0, Vector3.Dot(normal, half)), 26) * (0.12f + 0.5f * Step(0.35f, 0.9f, brightest)));
        float rim = MathF.Max(0, Vector3.Dot(normal, behind));
        return lit + (color * 0.6f + new Vector3(0.18f, 0.22f, 0.34f)) * (rim * MathF.Sqrt(rim) * 0.9f);
    }

    /// <summary>Returns the color of a glowing surface. It keeps its hue, except for a white center in the brightest ones.</summary>
    public static Vector3 Glowing(Vector3 color, float brightest, Vector3 normal)
    {
        var pure = color / brightest;
        float facing = 0.66f + 0.36f * Step(-0.6f, 0.9f, Vector3.Dot(normal, key));
        return Vector3.Lerp(pure * facing, Vector3.One, 0.62f * Step(1.45f, 2.3f, brightest) * MathF.Max(0, normal.Z));
    }

    /// <summary>Compresses bright colors, so that steel isn't overexposed.</summary>
    public static Vector3 Bent(Vector3 color) => new(Bent(color.X), Bent(color.Y), Bent(color.Z));

    private static float Bent(float value) => value < 0.7f ? value : 0.7f + 0.3f * MathF.Tanh((value - 0.7f) / 0.45f);

    /// <summary>Returns 0 up to the first limit, 1 from the second one on, and a smooth transition in between.</summary>
    public static float Step(float from, float to, float value)
    {
        value = Math.Clamp((value - from) / (to - from), 0, 1);
        return value * value * (3 - 2 * value);
    }
}
