using System.Numerics;
using Raylib_cs;
using SkiaSharp;

namespace Engine.Desktop;

/// <summary>The white pictures for marks on the ground, painted once into a separate texture.</summary>
internal static unsafe class GroundPictures
{
    private const int Cell = 512, Columns = 4, Rows = 3;

    /// <summary>Empty pixels at the edge of each picture, so that neighboring pictures don't mix when seen from a distance.</summary>
    private const int Margin = 12;

    private static Task<SKBitmap>? painting;
    private static uint texture;

    public static uint Texture => texture != 0 ? texture : texture = Load();

    /// <summary>Texture coordinates for marks without a picture: the middle of the star, which is completely white.</summary>
    public static readonly Vector4 Solid = Uv(GroundPicture.Star) is var star
        ? new Vector4(star.X + star.Z, star.Y + star.W, star.X + star.Z, star.Y + star.W) / 2
        : default;

    /// <summary>Starts painting on another thread, so that the first effect doesn't have to wait.</summary>
    public static void Prepare() => painting ??= Task.Run(Paint);

    /// <summary>Returns the left, top, right and bottom edge of a picture in the texture, without its margin.</summary>
    public static Vector4 Uv(GroundPicture picture)
    {
        int index = (int)picture - 1;
        const float rim = (float)Margin / Cell;
        float x = index % Columns, y = index / Columns;
        return new((x + rim) / Columns, (y + rim) / Rows, (x + 1 - rim) / Columns, (y + 1 - rim) / Rows);
    }

    private static SKBitmap Paint()
    {
        var bitmap = new SKBitmap(new SKImageInfo(Cell * Columns, Cell * Rows, SKColorType.Alpha8));
        using var canvas = new SKCanvas(bitmap);
        canvas.Clear(SKColors.Transparent);
        foreach (var picture in Enum.GetValues<GroundPicture>())
        {
            if (picture == GroundPicture.None)
                continue;
            int index = (int)picture - 1;
            canvas.Save();
            canvas.ClipRect(SKRect.Create(index % Columns * Cell + 1, index / Columns * Cell + 1, Cell - 2, Cell - 2));
            canvas.Translate((index % Columns + 0.5f) * Cell, (index / Columns + 0.5f) * Cell);
            canvas.Scale(Cell / 2f - Margin);
            Paint(canvas, picture, new Random((int)picture));
            canvas.Restore();
        }
        return bitmap;
    }

    private static uint Load()
    {
        Prepare();
        using var bitmap = painting!.Result;
        // The pictures are white, and their colors are multiplied by the opacity. Brightness and opacity are therefore the same.
        var shades = bitmap.GetPixelSpan();
        var pixels = new byte[shades.Length * 2];
        for (int i = 0; i < shades.Length; i++)
            pixels[2 * i] = pixels[2 * i + 1] = shades[i];
        fixed (byte* data = pixels)
            return ParticlePictures.Load(data, bitmap.Width, bitmap.Height, PixelFormat.UncompressedGrayAlpha);
    }

    /// <summary>Paints a picture around the origin, from -1 to 1.</summary>
    private static void Paint(SKCanvas canvas, GroundPicture picture, Random random)
    {
        using var paint = new SKPaint { IsAntialias = true, Color = SKColors.White };
        switch (picture)
        {
            case GroundPicture.Star:
                Teeth(canvas, paint, random, 22, 1, 0.7f, 0.16f);
                break;
            case GroundPicture.Cracks:
                for (int i = 0; i < 11; i++)
                    Crack(
                        canvas, paint, random, Vector2.Zero, (i + 0.5f * random.NextSingle()) * MathF.Tau / 11, 0.62f + 0.36f * random.NextSingle(), 0.085f, 2);
                Teeth(canvas, paint, random, 9, 0.2f, 0.12f, 0.3f);
                break;
            case GroundPicture.Scorch:
                // The layers overlap, so the mark is strongest in the middle.
                foreach (var (radius, shade) in new[] { (1f, 90), (0.8f, 120), (0.52f, 170) })
                {
                    paint.Color = SKColors.White.WithAlpha((byte)shade);
                    Teeth(canvas, paint, random, 26, radius, radius * 0.78f, 0.14f);
                }
                break;
            case GroundPicture.Frost:
                paint.Color = SKColors.White.WithAlpha(110);
                Teeth(canvas, paint, random, 24, 0.94f, 0.76f, 0.12f);
                paint.Color = SKColors.White;
                for (int i = 0; i < 12; i++)
                    Fern(canvas, paint, i * MathF.Tau / 12, i % 2 == 0 ? 0.98f : 0.7f);
                break;
            case GroundPicture.Splat:
                Splat(canvas, paint, random);
                break;
            case GroundPicture.Sun:
                Sun(canvas, paint);
                break;
            case GroundPicture.Branches:
                for (int i = 0; i < 8; i++)
                    Branch(canvas, paint, random, Vector2.Zero, (i + 0.6f * random.NextSingle()) * MathF.Tau / 8, 0.7f + 0.28f * random.NextSingle(), 0.07f, 2);
                break;
            case GroundPicture.Swirl:
                for (int i = 0; i < 3; i++)
                {
                    Sickle(canvas, paint, i * 120, 0.99f, 0.16f, 105);
                    Sickle(canvas, paint, i * 120 + 65, 0.68f, 0.1f, 85);
                }
                break;
            case GroundPicture.Pool:
                foreach (var (radius, shade) in new[] { (1f, 68), (0.8f, 90), (0.585f, 131), (0.365f, 255) })
                {
                    paint.Color = SKColors.White.WithAlpha((byte)shade);
                    canvas.DrawCircle(0, 0, radius, paint);
                }
                break;
        }
    }

    private static SKPoint At(float angle, float radius) => new(MathF.Cos(angle) * radius, MathF.Sin(angle) * radius);

    /// <summary>Paints a closed ring of uneven spikes.</summary>
    private static void Teeth(SKCanvas canvas, SKPaint paint, Random random, int count, float outer, float inner, float uneven)
    {
        using var builder = new SKPathBuilder();
        for (int i = 0; i < count * 2; i++)
        {
            float radius = i % 2 == 0 ? outer * (1 - uneven * random.NextSingle()) : inner * (1 + uneven * (random.NextSingle() - 0.5f));
            var at = At((i + 0.5f * (random.NextSingle() - 0.5f)) * MathF.PI / count, radius);
            if (i == 0)
                builder.MoveTo(at);
            else
                builder.LineTo(at);
        }
        builder.Close();
        Fill(canvas, paint, builder);
    }

    private static void Fill(SKCanvas canvas, SKPaint paint, SKPathBuilder builder)
    {
        using var path = builder.Detach();
        canvas.DrawPath(path, paint);
    }

    /// <summary>Paints a crack that bends, gets narrower and forks.</summary>
    private static void Crack(SKCanvas canvas, SKPaint paint, Random random, Vector2 from, float angle, float length, float width, int forks) =>
        Run(random, from, angle, length, width, forks, pieces: 4, bend: 0.55f, (a, b, thick, end) => Wedge(canvas, paint, a, b, thick, end),
            (at, direction, remaining, thick) => Crack(canvas, paint, random, at, direction, remaining, thick, forks - 1));

    /// <summary>Paints a branch like a crack, but with sharp corners like lightning.</summary>
    private static void Branch(SKCanvas canvas, SKPaint paint, Random random, Vector2 from, float angle, float length, float width, int forks) =>
        Run(random, from, angle, length, width, forks, pieces: 5, bend: 1.3f, (a, b, thick, end) => Wedge(canvas, paint, a, b, thick, end),
            (at, direction, remaining, thick) => Branch(canvas, paint, random, at, direction, remaining, thick, forks - 1));

    private static void Run(Random random, Vector2 from, float angle, float length, float width, int forks, int pieces, float bend,
        Action<Vector2, Vector2, float, float> piece, Action<Vector2, float, float, float> fork)
    {
        var at = from;
        for (int i = 0; i < pieces; i++)
        {
            float direction = angle + bend * (random.NextSingle() - 0.5f);
            var next = at + new Vector2(MathF.Cos(direction), MathF.Sin(direction)) * (length / pieces);
            float startWidth = width * (1 - (float)i / pieces), endWidth = width * (1 - (i + 1f) / pieces);
            piece(at, next, startWidth, endWidth);
            if (forks > 0 && i is 1 or 2 && random.NextSingle() < 0.7f)
                fork(next, angle + (random.Next(2) == 0 ? 0.7f : -0.7f), length * 0.42f, endWidth);
            at = next;
        }
    }

    private static void Wedge(SKCanvas canvas, SKPaint paint, Vector2 a, Vector2 b, float width, float end)
    {
        var side = Vector2.Normalize(new(a.Y - b.Y, b.X - a.X));
        using var builder = new SKPathBuilder();
        builder.MoveTo(a.X + side.X * width / 2, a.Y + side.Y * width / 2);
        builder.LineTo(b.X + side.X * end / 2, b.Y + side.Y * end / 2);
        builder.LineTo(b.X - side.X * end / 2, b.Y - side.Y * end / 2);
        builder.LineTo(a.X - side.X * width / 2, a.Y - side.Y * width / 2);
        builder.Close();
        Fill(canvas, paint, builder);
        canvas.DrawCircle(b.X, b.Y, end / 2, paint);
    }

    private static void Fern(SKCanvas canvas, SKPaint paint, float angle, float length)
    {
        Vector2 direction = new(MathF.Cos(angle), MathF.Sin(angle));
        Wedge(canvas, paint, direction * 0.08f, direction * length, 0.045f, 0.006f);
        for (int i = 1; i < 6; i++)
            foreach (float side in (ReadOnlySpan<float>)[-0.85f, 0.85f])
            {
                var from = direction * (length * (0.18f + 0.14f * i));
                Wedge(
                    canvas, paint, from, from + new Vector2(MathF.Cos(angle + side), MathF.Sin(angle + side)) * (length * 0.05f * (6.4f - i)), 0.028f, 0.004f);
            }
    }

    private static void Splat(SKCanvas canvas, SKPaint paint, Random random)
    {
        const int arms = 15;
        using (var builder = new SKPathBuilder())
        {
            builder.MoveTo(At(0, 0.52f));
            for (int i = 0; i < arms; i++)
            {
                // Each arm has a thin neck and a round head.
                float from = i * MathF.Tau / arms, step = MathF.Tau / arms, middle = from + step * 0.5f, radius = 0.62f + 0.3f * random.NextSingle();
                builder.QuadTo(At(from + step * 0.3f, 0.5f), At(middle - 0.05f, radius));
                builder.CubicTo(At(middle - 0.09f, radius + 0.09f), At(middle + 0.09f, radius + 0.09f), At(middle + 0.05f, radius));
                builder.QuadTo(At(from + step * 0.7f, 0.5f), At(from + step, 0.52f));
            }
            builder.Close();
            Fill(canvas, paint, builder);
        }
        for (int i = 0; i < 12; i++)
        {
            var drop = At(random.NextSingle() * MathF.Tau, 0.82f + 0.12f * random.NextSingle());
            canvas.DrawCircle(drop.X, drop.Y, 0.02f + 0.035f * random.NextSingle(), paint);
        }
    }

    private static void Sun(SKCanvas canvas, SKPaint paint)
    {
        paint.Style = SKPaintStyle.Stroke;
        paint.StrokeWidth = 0.045f;
        canvas.DrawCircle(0, 0, 0.975f, paint);
        paint.StrokeWidth = 0.025f;
        canvas.DrawCircle(0, 0, 0.88f, paint);
        paint.Style = SKPaintStyle.Fill;
        for (int i = 0; i < 16; i++)
        {
            float angle = i * MathF.Tau / 16, half = i % 2 == 0 ? 0.07f : 0.045f;
            using var ray = new SKPathBuilder();
            ray.MoveTo(At(angle, i % 2 == 0 ? 0.84f : 0.7f));
            ray.LineTo(At(angle - half, 0.52f));
            ray.LineTo(At(angle + half, 0.52f));
            ray.Close();
            Fill(canvas, paint, ray);
        }
        using var star = new SKPathBuilder();
        for (int i = 0; i < 16; i++)
        {
            var at = At(i * MathF.Tau / 16, i % 2 == 0 ? 0.42f : 0.22f);
            if (i == 0)
                star.MoveTo(at);
            else
                star.LineTo(at);
        }
        star.Close();
        Fill(canvas, paint, star);
    }

    /// <summary>Paints a curved blade that is broad at the front and thin at the back.</summary>
    private static void Sickle(SKCanvas canvas, SKPaint paint, float from, float radius, float width, float degrees)
    {
        const int steps = 24;
        using var builder = new SKPathBuilder();
        for (int i = 0; i <= steps; i++)
        {
            var at = At((from + degrees * i / steps) * MathF.PI / 180, radius);
            if (i == 0)
                builder.MoveTo(at);
            else
                builder.LineTo(at);
        }
        for (int i = steps; i >= 0; i--)
        {
            float progress = (float)i / steps, thickness = progress > 0.85f ? (1 - progress) / 0.15f : progress / 0.85f;
            builder.LineTo(At((from + degrees * progress) * MathF.PI / 180, radius - width * MathF.Sqrt(thickness)));
        }
        builder.Close();
        Fill(canvas, paint, builder);
    }
}
