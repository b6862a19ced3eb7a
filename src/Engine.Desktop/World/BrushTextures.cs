using System.Numerics;
using System.Runtime.InteropServices;
using Raylib_cs;
using SkiaSharp;

namespace Engine.Desktop;

/// <summary>
/// Textures with the brushstrokes on all surfaces, painted by code while the program starts. Each texture repeats, and each of its channels
/// is a separate grayscale picture. A surface multiplies its color by the channel that belongs to its material.
/// </summary>
internal static unsafe class BrushTextures
{
    private static Lazy<Task<Picture>>? ground = Later(() => Paint(1024, Grass, Earth, Ripples, Clouds));
    private static Lazy<Task<Picture>>? things = Later(() => Paint(512, Stone, Wood, Plaster, Leaves));
    private static Lazy<Task<Picture>>? cells = Later(() => new(512, PaintCells(512)));
    private static uint groundTexture, thingTexture, cellTexture;

    private sealed record Picture(int Size, byte[] Pixels);

    /// <summary>Channels: upright grass, earth with pebbles, ripples of sand, clouds. The texture is 8 units wide, or wider for broad patches.</summary>
    public static uint Ground => groundTexture != 0 ? groundTexture : groundTexture = Load(ref ground);

    /// <summary>Channels: stone, wood, plaster, leaves. The texture is about 3 units wide.</summary>
    public static uint Things => thingTexture != 0 ? thingTexture : thingTexture = Load(ref things);

    /// <summary>
    /// Stones next to each other. Channels: tone, distance from the gap, random number, index in <see cref="Stones"/>. Also used for the
    /// larger plates of cracked ground and lava.
    /// </summary>
    public static uint Cells => cellTexture != 0 ? cellTexture : cellTexture = Load(ref cells);

    public const int StonesAcross = 8;

    /// <summary>Centers of the stones in the <see cref="Cells"/> texture. The unit is the average width of a stone.</summary>
    public static readonly Vector2[] Stones = PlaceStones();

    private static Vector2[] PlaceStones()
    {
        var random = new Random(5);
        var positions = new Vector2[StonesAcross * StonesAcross];
        for (int i = 0; i < positions.Length; i++)
            positions[i] = new(i % StonesAcross + random.NextSingle() * 0.78f + 0.11f, i / StonesAcross + random.NextSingle() * 0.78f + 0.11f);
        return positions;
    }

    /// <summary>Starts painting on other threads, so that the first frame doesn't have to wait.</summary>
    public static void Prepare() => _ = (ground?.Value, things?.Value, cells?.Value);

    private static Lazy<Task<Picture>> Later(Func<Picture> paint) => new(() => Task.Run(paint));

    /// <summary>Copies a picture to the graphics memory and frees the original.</summary>
    private static uint Load(ref Lazy<Task<Picture>>? painting)
    {
        var (size, pixels) = painting!.Value.Result;
        painting = null;
        uint texture;
        fixed (byte* data = pixels)
            texture = Rlgl.LoadTexture(data, size, size, PixelFormat.UncompressedR8G8B8A8, 1);
        int levels = 0;
        Rlgl.GenTextureMipmaps(texture, size, size, PixelFormat.UncompressedR8G8B8A8, &levels);
        Rlgl.TextureParameters(texture, Rlgl.TEXTURE_MAG_FILTER, Rlgl.TEXTURE_FILTER_LINEAR);
        Rlgl.TextureParameters(texture, Rlgl.TEXTURE_MIN_FILTER, Rlgl.TEXTURE_FILTER_LINEAR_MIP_NEAREST);
        Rlgl.TextureParameters(texture, Rlgl.TEXTURE_WRAP_S, Rlgl.TEXTURE_WRAP_REPEAT);
        Rlgl.TextureParameters(texture, Rlgl.TEXTURE_WRAP_T, Rlgl.TEXTURE_WRAP_REPEAT);
        return texture;
    }

    // From here on, the unit is the width of the picture, and Y points away from the viewer.

    /// <summary>Paints a picture. The channels are painted in parallel and get the same average brightness.</summary>
    private static Picture Paint(int size, params Action<Brush>[] channels)
    {
        var pixels = new byte[size * size * 4];
        Parallel.For(0, channels.Length, channel =>
        {
            using var brush = new Brush(size, channel + 1);
            channels[channel](brush);
            var painted = brush.Read();
            long sum = 0;
            for (int i = 0; i < painted.Length; i++)
                sum += painted[i] & 255;
            int shift = 128 - (int)(sum / painted.Length);
            for (int i = 0; i < painted.Length; i++)
                pixels[i * 4 + channel] = (byte)Math.Clamp((int)(painted[i] & 255) + shift, 0, 255);
        });
        return new(size, pixels);
    }

    private static void Grass(Brush brush)
    {
        brush.Fill(0.47f);
        const int tufts = 640;
        for (int i = 0; i < tufts; i++)
        {
            // Paint distant tufts first, so that closer ones cover them.
            float x = brush.Next(), y = 1 - (i + brush.Next()) / tufts, tone = brush.Next(-0.09f, 0.09f);
            int blades = 3 + (int)(brush.Next() * 5);
            for (int blade = 0; blade < blades; blade++)
            {
                float side = (blade + 0.5f) / blades * 2 - 1, foot = x + side * 0.016f, height = brush.Next(0.03f, 0.062f) * (1 - 0.35f * MathF.Abs(side)),
                    lean = side * 0.022f + brush.Next(-0.008f, 0.008f);
                brush.Blade(new(foot, y), new(foot + lean, y + height), 0.0062f, 0.28f + tone, 0.79f + tone);
            }
        }
    }

    private static void Earth(Brush brush)
    {
        brush.Fill(0.5f);
        for (int i = 0; i < 900; i++)
            brush.Dab(brush.NextPosition(), brush.Next(0.012f, 0.06f), brush.Next(0.2f, 0.5f), brush.Next(-12, 12), brush.Next(0.28f, 0.72f), 0.3f);
        for (int i = 0; i < 170; i++)
        {
            var at = brush.NextPosition();
            float radius = brush.Next(0.003f, 0.0085f);
            brush.Dab(at - new Vector2(0, radius * 0.5f), radius * 1.25f, 0.7f, 0, 0.2f, 0.75f);
            brush.Dab(at, radius, 0.78f, 0, 0.62f, 1);
            brush.Dab(at + new Vector2(-radius * 0.2f, radius * 0.25f), radius * 0.6f, 0.7f, 0, 0.85f, 0.9f);
        }
    }

    private static void Ripples(Brush brush)
    {
        brush.Fill(0.5f);
        for (int i = 0; i < 300; i++)
            brush.Dab(brush.NextPosition(), brush.Next(0.03f, 0.09f), 0.3f, brush.Next(-8, 8), brush.Next(0.38f, 0.62f), 0.25f);
        for (int i = 0; i < 520; i++)
        {
            var at = brush.NextPosition();
            float length = brush.Next(0.025f, 0.075f), angle = brush.Next(-9, 9) + 9 * MathF.Sin(at.X * MathF.Tau);
            brush.Dab(at - new Vector2(0, 0.0045f), length, 0.09f, angle, 0.3f, 0.55f);
            brush.Dab(at, length, 0.07f, angle, 0.74f, 0.6f);
        }
    }

    private static void Clouds(Brush brush)
    {
        brush.Fill(0.5f);
        for (int i = 0; i < 460; i++)
            brush.Dab(brush.NextPosition(), brush.Next(0.03f, 0.15f), brush.Next(0.45f, 0.9f), brush.Next(0, 180), brush.Next() < 0.5f ? 0.12f : 0.88f, 0.2f);
    }

    private static void Stone(Brush brush)
    {
        brush.Fill(0.5f);
        for (int i = 0; i < 420; i++)
            brush.Dab(brush.NextPosition(), brush.Next(0.02f, 0.1f), brush.Next(0.25f, 0.6f), brush.Next(-35, 35), brush.Next(0.3f, 0.7f), 0.35f);
        for (int i = 0; i < 46; i++)
        {
            // Draw a crack with a light edge.
            Vector2 at = brush.NextPosition(), delta = new Vector2(brush.Next(-1, 1), brush.Next(-1, 1)).Unit() * 0.03f;
            for (int piece = 0; piece < 4; piece++)
            {
                var next = at + delta + new Vector2(brush.Next(-0.012f, 0.012f), brush.Next(-0.012f, 0.012f));
                brush.Line(at + new Vector2(0, -0.004f), next + new Vector2(0, -0.004f), 0.004f, 0.72f, 0.7f);
                brush.Line(at, next, 0.005f, 0.22f, 0.8f);
                at = next;
            }
        }
    }

    private static void Wood(Brush brush)
    {
        brush.Fill(0.5f);
        for (int i = 0; i < 620; i++)
        {
            var at = brush.NextPosition();
            float length = brush.Next(0.06f, 0.3f), drift = brush.Next(-0.008f, 0.008f), tone = brush.Next(0.2f, 0.8f);
            brush.Line(at, at + new Vector2(drift, length), brush.Next(0.003f, 0.011f), tone, 0.45f);
        }
        for (int i = 0; i < 9; i++)
        {
            var at = brush.NextPosition();
            for (float size = 0.028f; size > 0.005f; size -= 0.007f)
                brush.Dab(at, size * 0.6f, 1.7f, 0, size % 0.014f < 0.007f ? 0.3f : 0.62f, 0.8f);
        }
    }

    private static void Plaster(Brush brush)
    {
        brush.Fill(0.5f);
        for (int i = 0; i < 520; i++)
            brush.Dab(brush.NextPosition(), brush.Next(0.02f, 0.11f), brush.Next(0.2f, 0.55f), brush.Next(-25, 25), brush.Next(0.22f, 0.78f), 0.25f);
    }

    private static void Leaves(Brush brush)
    {
        brush.Fill(0.2f);
        const int leaves = 1000;
        for (int i = 0; i < leaves; i++)
        {
            // Later leaves are lighter, because they cover the earlier ones.
            var at = brush.NextPosition();
            float size = brush.Next(0.024f, 0.038f), angle = brush.Next(-75, 75), tone = 0.34f + 0.3f * i / leaves + brush.Next(-0.06f, 0.06f);
            brush.Leaf(at, size * 1.2f, angle, 0.14f, 0.75f);
            brush.Leaf(at, size, angle, tone, 1);
            brush.Leaf(at + new Vector2(0, size * 0.3f), size * 0.55f, angle, tone + 0.24f, 0.9f);
        }
    }

    /// <summary>Paints stones as cells around irregular points, and returns the channels of <see cref="Cells"/>.</summary>
    private static byte[] PaintCells(int size)
    {
        const int columns = StonesAcross;
        var random = new Random(6);
        var points = Stones;
        var tones = Array.ConvertAll(points, _ => (Tone: (byte)random.Next(256), Number: (byte)random.Next(256)));
        var pixels = new byte[size * size * 4];
        Parallel.For(0, size, y =>
        {
            for (int x = 0; x < size; x++)
            {
                var at = new Vector2(x + 0.5f, y + 0.5f) * columns / size;
                int cellX = (int)at.X, cellY = (int)at.Y, found = 0;
                Vector2 nearest = default;
                float min = float.MaxValue, gap = float.MaxValue;
                for (int pass = 0; pass < 2; pass++)
                    for (int i = -2; i <= 2; i++)
                        for (int k = -2; k <= 2; k++)
                        {
                            int index = (cellY + k + columns) % columns * columns + (cellX + i + columns) % columns;
                            var point = points[index] + new Vector2(cellX + i - index % columns, cellY + k - index / columns);
                            if (pass == 0 && Vector2.DistanceSquared(point, at) is var distance && distance < min)
                            {
                                min = distance;
                                nearest = point;
                                found = index;
                            }
                            else if (pass == 1 && point != nearest)
                                gap = MathF.Min(gap, Vector2.Dot((nearest + point) / 2 - at, (point - nearest).Unit()));
                        }
                int to = (y * size + x) * 4;
                (pixels[to], pixels[to + 1], pixels[to + 2], pixels[to + 3]) =
                    (tones[found].Tone, (byte)Math.Clamp(gap * 510, 0, 255), tones[found].Number, (byte)found);
            }
        });
        return pixels;
    }

    /// <summary>Draws shades of gray on a seamless picture: shapes that cross an edge continue at the opposite edge.</summary>
    private sealed class Brush : IDisposable
    {
        private readonly SKBitmap bitmap;
        private readonly SKCanvas canvas;
        private readonly SKPaint paint = new() { IsAntialias = true };
        private readonly Random random;

        public Brush(int size, int seed)
        {
            bitmap = new(new SKImageInfo(size, size, SKColorType.Rgba8888, SKAlphaType.Opaque));
            canvas = new(bitmap);
            canvas.Scale(size);
            random = new(seed);
        }

        public float Next() => random.NextSingle();

        public float Next(float min, float max) => min + (max - min) * random.NextSingle();

        public Vector2 NextPosition() => new(Next(), Next());

        public void Fill(float tone) => canvas.Clear(Grey(tone, 1));

        public void Dab(Vector2 at, float radius, float heightScale, float angle, float tone, float opacity)
        {
            paint.Color = Grey(tone, opacity);
            Repeated(at, radius * MathF.Max(1, heightScale), angle, () => canvas.DrawOval(0, 0, radius, radius * heightScale, paint));
        }

        public void Leaf(Vector2 at, float length, float angle, float tone, float opacity)
        {
            paint.Color = Grey(tone, opacity);
            using var shape = new SKPathBuilder();
            shape.MoveTo(0, -length / 2);
            shape.QuadTo(length * 0.62f, 0, 0, length / 2);
            shape.QuadTo(-length * 0.62f, 0, 0, -length / 2);
            using var path = shape.Detach();
            Repeated(at, length, angle, () => canvas.DrawPath(path, paint));
        }

        public void Line(Vector2 from, Vector2 to, float width, float tone, float opacity)
        {
            paint.Color = Grey(tone, opacity);
            paint.StrokeWidth = width;
            var delta = to - from;
            Repeated(from, delta.Length() + width, 0, () => canvas.DrawLine(0, 0, delta.X, delta.Y, paint));
        }

        /// <summary>Draws a blade of grass from a dark foot to a light tip.</summary>
        public void Blade(Vector2 foot, Vector2 tip, float width, float dark, float light)
        {
            const int pieces = 4;
            var lean = tip - foot;
            for (int i = 0; i < pieces; i++)
            {
                using var shape = new SKPathBuilder();
                shape.AddPoly([At(i, -1), At(i, 1), At(i + 1, 1), At(i + 1, -1)], true);
                using var path = shape.Detach();
                paint.Color = Grey(float.Lerp(dark, light, (i + 0.5f) / pieces), 1);
                Repeated(foot, lean.Length() + width, 0, () => canvas.DrawPath(path, paint));
            }

            // Blades bend toward their tips.
            SKPoint At(float piece, int side)
            {
                float progress = piece / pieces;
                return new(lean.X * progress * progress + side * width / 2 * (1 - progress), lean.Y * progress);
            }
        }

        private void Repeated(Vector2 at, float radius, float angle, Action draw)
        {
            for (int x = -1; x <= 1; x++)
                for (int y = -1; y <= 1; y++)
                {
                    var position = at + new Vector2(x, y);
                    if (position.X < -radius || position.X > 1 + radius || position.Y < -radius || position.Y > 1 + radius)
                        continue;
                    canvas.Save();
                    canvas.Translate(position.X, position.Y);
                    canvas.RotateDegrees(angle);
                    draw();
                    canvas.Restore();
                }
        }

        public ReadOnlySpan<uint> Read()
        {
            canvas.Flush();
            return MemoryMarshal.Cast<byte, uint>(bitmap.GetPixelSpan());
        }

        private static SKColor Grey(float tone, float opacity)
        {
            byte grey = (byte)Math.Clamp(tone * 255, 0, 255);
            return new(grey, grey, grey, (byte)(opacity * 255));
        }

        public void Dispose()
        {
            paint.Dispose();
            canvas.Dispose();
            bitmap.Dispose();
        }
    }
}
