using System.Numerics;
using Raylib_cs;
using SkiaSharp;

namespace Engine.Desktop;

/// <summary>The small white pictures that particles consist of, painted once into one texture.</summary>
internal static unsafe class ParticlePictures
{
    private const int Cell = 160, Columns = 6;
    private static Task<SKBitmap>? painting;
    private static uint texture;

    public static uint Texture => texture != 0 ? texture : texture = Load();

    /// <summary>Starts painting on another thread, so that the first effect doesn't have to wait.</summary>
    public static void Prepare() => painting ??= Task.Run(Paint);

    /// <summary>Returns the left, top, right and bottom edge of a picture in the texture, without its empty rim.</summary>
    public static Vector4 Uv(ParticlePicture picture)
    {
        int index = (int)picture;
        const float size = 1f / Columns;
        // Plain shapes use only the middle. At the edges they would mix with the empty rim, which would leave gaps.
        float rim = picture == ParticlePicture.Solid ? size * 0.4f : size / Cell;
        float x = index % Columns * size, y = index / Columns * size;
        return new(x + rim, y + rim, x + size - rim, y + size - rim);
    }

    /// <summary>Texture coordinates of a slice through the soft light, for bands that fade toward their edges.</summary>
    public static readonly Vector4 SoftBand = Uv(ParticlePicture.Soft) is var soft
        ? new((soft.X + soft.Z) / 2, soft.Y, (soft.X + soft.Z) / 2, soft.W)
        : default;

    private static SKBitmap Paint()
    {
        var bitmap = new SKBitmap(new SKImageInfo(Cell * Columns, Cell * Columns, SKColorType.Rgba8888, SKAlphaType.Premul));
        using var canvas = new SKCanvas(bitmap);
        canvas.Clear(SKColors.Transparent);
        foreach (var picture in Enum.GetValues<ParticlePicture>())
        {
            canvas.Save();
            canvas.Translate((int)picture % Columns * Cell, (int)picture / Columns * Cell);
            canvas.ClipRect(new(1, 1, Cell - 1, Cell - 1));
            canvas.Translate(Cell / 2f, Cell / 2f);
            canvas.Scale(Cell / 2f - 4);
            Paint(canvas, picture);
            canvas.Restore();
        }
        return bitmap;
    }

    private static uint Load()
    {
        Prepare();
        using var bitmap = painting!.Result;
        return Load((void*)bitmap.GetPixels(), bitmap.Width, bitmap.Height, PixelFormat.UncompressedR8G8B8A8);
    }

    /// <summary>Loads a texture and creates its mipmaps, so that distant pictures don't flicker.</summary>
    internal static uint Load(void* pixels, int width, int height, PixelFormat format)
    {
        const int nextLarger = -100;
        uint created = Rlgl.LoadTexture(pixels, width, height, format, 1);
        int sizes;
        Rlgl.GenTextureMipmaps(created, width, height, format, &sizes);
        Rlgl.TextureParameters(created, Rlgl.TEXTURE_MAG_FILTER, Rlgl.TEXTURE_FILTER_LINEAR);
        Rlgl.TextureParameters(created, Rlgl.TEXTURE_MIN_FILTER, Rlgl.TEXTURE_FILTER_LINEAR_MIP_NEAREST);
        Rlgl.TextureParameters(created, Rlgl.TEXTURE_MIPMAP_BIAS_RATIO, nextLarger);
        return created;
    }

    /// <summary>Paints a picture around the origin, from -1 to 1.</summary>
    private static void Paint(SKCanvas canvas, ParticlePicture picture)
    {
        using var paint = new SKPaint { IsAntialias = true, Color = SKColors.White };
        switch (picture)
        {
            case ParticlePicture.Soft:
                paint.Shader = Glow((0, 255), (0.35f, 150), (1, 0));
                canvas.DrawCircle(0, 0, 1, paint);
                break;
            case ParticlePicture.Dot:
                paint.Shader = Glow((0, 255), (0.8f, 255), (1, 0));
                canvas.DrawCircle(0, 0, 1, paint);
                break;
            case ParticlePicture.Spark:
                paint.Shader = Glow((0, 255), (0.5f, 170), (1, 0));
                canvas.Scale(1, 0.16f);
                canvas.DrawCircle(0, 0, 1, paint);
                break;
            case ParticlePicture.Smoke:
                foreach (var (x, y, r) in new[] { (-0.3f, 0.1f, 0.6f), (0.3f, 0.15f, 0.55f), (0f, -0.28f, 0.6f), (0.05f, 0.3f, 0.5f) })
                {
                    canvas.Save();
                    canvas.Translate(x, y);
                    canvas.Scale(r);
                    paint.Shader = Glow((0, 190), (0.6f, 120), (1, 0));
                    canvas.DrawCircle(0, 0, 1, paint);
                    canvas.Restore();
                }
                break;
            case ParticlePicture.Star:
                paint.Shader = Glow((0, 255), (0.3f, 230), (1, 30));
                Shape(canvas, paint, 8, i => i % 2 == 0 ? 1 : 0.22f);
                break;
            case ParticlePicture.Ring:
                paint.Style = SKPaintStyle.Stroke;
                paint.StrokeWidth = 0.12f;
                paint.MaskFilter = SKMaskFilter.CreateBlur(SKBlurStyle.Normal, 0.03f);
                canvas.DrawCircle(0, 0, 0.85f, paint);
                break;
            case ParticlePicture.Leaf:
                using (var leaf = SKPath.ParseSvgPathData("M -1 0 Q -0.2 -0.75 1 0 Q -0.2 0.75 -1 0 Z"))
                    canvas.DrawPath(leaf, paint);
                break;
            case ParticlePicture.Shard:
                Shape(canvas, paint, 5, i => i switch { 0 => 1f, 1 => 0.55f, 2 => 0.8f, 3 => 0.7f, _ => 0.5f });
                break;
            case ParticlePicture.Flame:
                paint.Shader = Glow((0, 255), (0.6f, 235), (1, 90));
                using (var flame = SKPath.ParseSvgPathData(
                    "M 0 -1 Q 0.75 -0.1 0.55 0.45 Q 0.4 0.95 0 0.95 Q -0.4 0.95 -0.55 0.45 Q -0.6 0 -0.2 -0.3 Q -0.05 -0.5 0 -1 Z"))
                    canvas.DrawPath(flame, paint);
                break;
            case ParticlePicture.Drop:
                paint.Shader = Glow((0, 255), (0.7f, 220), (1, 120));
                Draw(canvas, paint, "M 0 -1 Q 0.62 0.05 0.55 0.42 Q 0.45 0.95 0 0.95 Q -0.45 0.95 -0.55 0.42 Q -0.62 0.05 0 -1 Z");
                break;
            case ParticlePicture.Rune:
                paint.Style = SKPaintStyle.Stroke;
                paint.StrokeWidth = 0.13f;
                paint.StrokeJoin = SKStrokeJoin.Round;
                Draw(canvas, paint, "M -0.3 -0.85 L -0.3 0.85 M -0.3 -0.45 L 0.4 -0.85 M -0.3 0.05 L 0.4 -0.35 M 0.25 0.35 L 0.25 0.7");
                break;
            case ParticlePicture.Cross:
                paint.Shader = Glow((0, 255), (0.8f, 235), (1, 200));
                Draw(canvas, paint, "M -0.27 -0.85 L 0.27 -0.85 L 0.27 -0.27 L 0.85 -0.27 L 0.85 0.27 L 0.27 0.27 L 0.27 0.85 L -0.27 0.85 L -0.27 0.27 L "
                    + "-0.85 0.27 L -0.85 -0.27 L -0.27 -0.27 Z");
                break;
            case ParticlePicture.Bolt:
                Draw(canvas, paint, "M 0.15 -1 L -0.5 0.15 L -0.05 0.15 L -0.2 1 L 0.5 -0.2 L 0.05 -0.2 Z");
                break;
            case ParticlePicture.Feather:
                paint.Shader = Glow((0, 255), (1, 190));
                Draw(canvas, paint, "M -0.95 0.25 Q -0.1 -0.6 0.95 -0.35 Q 0.35 0.5 -0.55 0.32 L -0.95 0.45 Z");
                break;
            case ParticlePicture.Bubble:
                paint.Shader = Glow((0, 30), (0.75f, 60), (0.9f, 220), (1, 0));
                canvas.DrawCircle(0, 0, 1, paint);
                paint.Shader = null;
                canvas.DrawCircle(-0.35f, -0.4f, 0.14f, paint);
                break;
            case ParticlePicture.Burst:
                Shape(canvas, paint, 16, i => i % 2 == 1 ? 0.5f : i % 4 == 0 ? 1 : 0.8f);
                break;
            case ParticlePicture.Cut:
                Draw(canvas, paint, "M -1 0 Q 0 -0.17 1 0 Q 0 0.17 -1 0 Z");
                break;
            case ParticlePicture.Puff:
                // White on top and darker at the bottom, so the lower parts are painted first.
                foreach (var (x, y, r, shade) in new[]
                {
                    (0.5f, 0.34f, 0.42f, 205), (-0.1f, 0.42f, 0.5f, 205), (0.24f, -0.16f, 0.6f, 255), (-0.44f, 0.06f, 0.5f, 255)
                })
                {
                    paint.Color = new((byte)shade, (byte)shade, (byte)Math.Min(255, shade + 10));
                    canvas.DrawCircle(x, y, r, paint);
                }
                break;
            case ParticlePicture.Coin:
                canvas.DrawCircle(0, 0, 0.95f, paint);
                paint.Color = new(170, 170, 170);
                paint.Style = SKPaintStyle.Stroke;
                paint.StrokeWidth = 0.13f;
                canvas.DrawCircle(0, 0, 0.68f, paint);
                canvas.DrawLine(0, -0.36f, 0, 0.36f, paint);
                break;
            case ParticlePicture.Blob:
                canvas.DrawCircle(0, 0, 0.95f, paint);
                break;
            case ParticlePicture.Lick:
                Draw(canvas, paint, "M 0.08 -1 Q 0.12 -0.62 0.4 -0.34 Q 0.46 -0.5 0.44 -0.68 Q 0.8 -0.2 0.74 0.3 Q 0.66 0.95 0 0.95 Q -0.7 0.95 -0.74 0.3 Q "
                    + "-0.76 0 -0.58 -0.32 Q -0.54 -0.16 -0.4 -0.08 Q -0.36 -0.6 0.08 -1 Z");
                break;
            case ParticlePicture.Streak:
                Draw(canvas, paint, "M -1 0 Q 0.2 -0.62 0.62 -0.62 Q 1 -0.5 1 0 Q 1 0.5 0.62 0.62 Q 0.2 0.62 -1 0 Z");
                break;
            case ParticlePicture.Snow:
                paint.Style = SKPaintStyle.Stroke;
                paint.StrokeWidth = 0.2f;
                paint.StrokeCap = SKStrokeCap.Round;
                for (int i = 0; i < 6; i++)
                {
                    Draw(canvas, paint, "M 0 0 L 0 -0.86 M 0 -0.5 L 0.26 -0.76 M 0 -0.5 L -0.26 -0.76");
                    canvas.RotateDegrees(60);
                }
                break;
            case ParticlePicture.Wisp:
                Draw(canvas, paint, "M -0.95 0.62 Q -0.2 0.75 0.1 0.3 Q -0.28 0.1 -0.2 -0.34 Q -0.08 -0.92 0.46 -0.86 Q 0.96 -0.74 0.9 -0.22 Q 0.84 0.1 0.52 "
                    + "0.08 Q 0.66 -0.1 0.58 -0.28 Q 0.44 -0.46 0.28 -0.24 Q 0.2 0 0.5 0.22 Q 0.72 0.4 0.5 0.66 Q 0.1 1.02 -0.95 0.62 Z");
                break;
            case ParticlePicture.Claws:
                for (int i = 0; i < 4; i++)
                {
                    float x = -0.72f + i * 0.48f, radius = i is 1 or 2 ? 0.97f : 0.78f;
                    using var claw = new SKPathBuilder();
                    claw.MoveTo(x + 0.1f, -radius);
                    claw.QuadTo(x + 0.22f, 0, x - 0.08f, radius);
                    claw.QuadTo(x - 0.16f, 0, x + 0.1f, -radius);
                    using var path = claw.Detach();
                    canvas.DrawPath(path, paint);
                }
                break;
            case ParticlePicture.Ray:
                Draw(canvas, paint, "M 0 -1 L 0.17 0.7 Q 0.14 0.95 0 0.95 Q -0.14 0.95 -0.17 0.7 Z");
                break;
            case ParticlePicture.Crescent:
                Draw(canvas, paint, "M -0.95 -0.3 Q -0.3 -0.95 0.4 -0.66 Q 1.02 -0.3 0.82 0.8 Q 0.56 -0.1 -0.02 -0.3 Q -0.5 -0.42 -0.95 -0.3 Z");
                break;
            case ParticlePicture.Solid:
                canvas.DrawRect(-2, -2, 4, 4, paint);
                break;
        }
    }

    private static void Draw(SKCanvas canvas, SKPaint paint, string outline)
    {
        using var path = SKPath.ParseSvgPathData(outline);
        canvas.DrawPath(path, paint);
    }

    private static void Shape(SKCanvas canvas, SKPaint paint, int corners, Func<int, float> radius)
    {
        using var builder = new SKPathBuilder();
        for (int i = 0; i < corners; i++)
        {
            float angle = i * MathF.Tau / corners - MathF.PI / 2, r = radius(i);
            if (i == 0)
                builder.MoveTo(MathF.Cos(angle) * r, MathF.Sin(angle) * r);
            else
                builder.LineTo(MathF.Cos(angle) * r, MathF.Sin(angle) * r);
        }
        builder.Close();
        using var path = builder.Detach();
        canvas.DrawPath(path, paint);
    }

    private static SKShader Glow(params (float At, byte Alpha)[] stops) => SKShader.CreateRadialGradient(
        new(0, 0), 1, [.. stops.Select(s => SKColors.White.WithAlpha(s.Alpha))], [.. stops.Select(s => s.At)], SKShaderTileMode.Clamp);
}
