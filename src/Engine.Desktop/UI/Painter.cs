using System.Numerics;
using SkiaSharp;

namespace Engine.Desktop;

/// <summary>Paints panels, icons and letters as the theme describes them, each only once per size.</summary>
internal static partial class Painter
{
    private const float IconUnits = 24;

    /// <summary>Size in pixels below which icons aren't carved, because the details would only be noise.</summary>
    private const int MinCarvedSize = 24;

    /// <summary>Maximum size of an icon in pixels, so that it fits into the atlas with its margin.</summary>
    public const int MaxIconSize = 1536;

    private static readonly Dictionary<(Sprite, int, int, int, bool, bool), Region> panels = [];
    private static readonly Dictionary<(Sprite, int), Region> icons = [];
    private static readonly Dictionary<ulong, Region?> letters = [];
    private static readonly Dictionary<string, Sprite> symbols = [];
    private static readonly SKTypeface?[] typefaces = new SKTypeface?[4];
    private static Region? white, lamplight, nothing;
    private static int generation = -1;

    /// <summary>Forgets all pictures that are no longer in the atlas.</summary>
    public static void Refresh()
    {
        if (generation == PictureAtlas.Generation)
            return;
        generation = PictureAtlas.Generation;
        panels.Clear();
        icons.Clear();
        latest.Clear();
        letters.Clear();
        symbols.Clear();
        white = lamplight = nothing = null;
    }

    /// <summary>A plain white picture. Only its middle is used, because stretched edges would fade into the empty rim of the atlas.</summary>
    public static Region White => white ??= MakeWhite();

    private static Region MakeWhite() => WithoutEdge(Store(PictureAtlas.Bake(4, 4, default, static c => c.Clear(SKColors.White))));

    private static Region WithoutEdge(Region region)
    {
        var texel = new Vector2(region.Uv.Z - region.Uv.X, region.Uv.W - region.Uv.Y) / new Vector2(region.Width, region.Height);
        region.Uv += new Vector4(texel, -texel.X, -texel.Y);
        return region;
    }

    /// <summary>White light that comes from the middle of the upper edge and fades toward the other edges.</summary>
    public static Region Lamplight => lamplight ??= WithoutEdge(Store(PictureAtlas.Bake(96, 96, default, static canvas =>
    {
        using var light = SKShader.CreateRadialGradient(
            default, 1, [SKColors.White, new(255, 255, 255, 107), new(255, 255, 255, 30), new(255, 255, 255, 0)], null,
            SKShaderTileMode.Clamp, SKMatrix.CreateScale(0.58f * 96, 0.95f * 96).PostConcat(SKMatrix.CreateTranslation(48, 0)));
        using var paint = new SKPaint { Shader = light };
        canvas.DrawPaint(paint);
    })));

    public static Sprite Symbol(string name)
    {
        if (symbols.TryGetValue(name, out var cachedSprite))
            return cachedSprite;
        return symbols[name] = Sprite.Icon(Theme.Current.Symbol(name));
    }

    public static Region Icon(Sprite sprite, int size)
    {
        if (icons.TryGetValue((sprite, size), out var cachedRegion))
            return cachedRegion;
        string picture = Theme.Current.Icon(sprite.Name).Picture;
        return picture.StartsWith(ModelPictures.Prefix, StringComparison.Ordinal)
            ? ModelPicture(sprite, picture[ModelPictures.Prefix.Length..], size)
            : icons[(sprite, size)] = BakeIcon(sprite, size);
    }

    private static Region BakeIcon(Sprite sprite, int size)
    {
        var (picture, shade) = Theme.Current.Icon(sprite.Name);
        if (!Theme.Current.Shapes.TryGetValue(picture, out string? outline))
        {
            Log.Warning($"There is no icon \"{picture}\".{Nearest.Hint(picture, Theme.Current.Shapes.Keys)}");
            (outline, shade) = (Theme.Current.Shapes["HelpCircle"], new(Color.White, Color.White));
        }
        int margin = Math.Max(1, size / 12);
        return Store(PictureAtlas.Bake(size + 2 * margin, size + 2 * margin, new(-margin, -margin), canvas =>
        {
            canvas.Translate(margin, margin);
            canvas.Scale(size / IconUnits);
            if (outline[0] == '#')
                PaintColored(canvas, outline);
            else
                PaintIcon(canvas, outline, shade, size);
        }));
    }

    private static void PaintColored(SKCanvas canvas, string outline)
    {
        string[] parts = outline.Split('#', StringSplitOptions.RemoveEmptyEntries);
        using var paint = new SKPaint
        {
            IsAntialias = true,
            Style = SKPaintStyle.Stroke,
            StrokeWidth = 2,
            StrokeJoin = SKStrokeJoin.Round,
            Color = Of(Theme.Current.Color("shade")),
        };
        using (var ground = SKPath.ParseSvgPathData(parts[0][6..]))
            canvas.DrawPath(ground, paint);
        paint.Style = SKPaintStyle.Fill;
        foreach (string part in parts)
        {
            using var path = SKPath.ParseSvgPathData(part[6..]);
            paint.Color = SKColor.Parse(part[..6]);
            canvas.DrawPath(path, paint);
        }
    }

    /// <summary>Paints an icon. White icons are flat, for captions and lists. Colored icons look carved, with light from the upper left.</summary>
    private static void PaintIcon(SKCanvas canvas, string outline, Shade shade, int size)
    {
        using var path = SKPath.ParseSvgPathData(outline);
        using var paint = new SKPaint { IsAntialias = true, Color = new SKColor(0, 0, 0, 120) };
        using (var soft = SKMaskFilter.CreateBlur(SKBlurStyle.Normal, 0.5f))
        {
            paint.MaskFilter = soft;
            canvas.Save();
            canvas.Translate(0, 0.9f);
            canvas.DrawPath(path, paint);
            canvas.Restore();
            paint.MaskFilter = null;
        }
        bool isCarved = size >= MinCarvedSize && shade.Bottom != Color.White;
        if (isCarved)
        {
            paint.Style = SKPaintStyle.StrokeAndFill;
            paint.StrokeJoin = SKStrokeJoin.Round;
            paint.StrokeWidth = 1.3f;
            paint.Color = Of(Lit(shade.Bottom, 0.28f));
            canvas.DrawPath(path, paint);
            paint.Style = SKPaintStyle.Fill;
        }
        paint.Color = SKColors.White;
        canvas.SaveLayer();
        using (var body = Down(2, 22, shade.Top, shade.Bottom))
        {
            paint.Shader = body;
            canvas.DrawPath(path, paint);
            paint.Shader = null;
        }
        if (isCarved)
            Carve(canvas, path, paint, size);
        canvas.Restore();
    }

    /// <summary>
    /// Adds light and shadow to an icon. Its blurred shape is used as a height map: slopes toward the light get brighter, the others
    /// darker.
    /// </summary>
    private static unsafe void Carve(SKCanvas canvas, SKPath path, SKPaint paint, int size)
    {
        const float reliefHeight = 2.1f;
        float scale = size / IconUnits;
        using var relief = new SKBitmap(new SKImageInfo(size, size, SKColorType.Alpha8, SKAlphaType.Premul));
        using (var sheet = new SKCanvas(relief))
        using (var soft = SKMaskFilter.CreateBlur(SKBlurStyle.Normal, 0.75f))
        using (var white = new SKPaint { IsAntialias = true, MaskFilter = soft })
        {
            sheet.Clear();
            sheet.Scale(scale);
            sheet.DrawPath(path, white);
        }
        using var light = new SKBitmap(new SKImageInfo(size, size, SKColorType.Rgba8888, SKAlphaType.Unpremul));
        byte* height = (byte*)relief.GetPixels();
        uint* lit = (uint*)light.GetPixels();
        int row = relief.RowBytes;
        var toLight = Vector3.Normalize(new(-0.55f, -0.75f, 0.8f));
        for (int y = 0; y < size; y++)
            for (int x = 0; x < size; x++)
            {
                float Slope(int previous, int next) => (height[next] - height[previous]) / 510f * reliefHeight * scale;
                var normal = Vector3.Normalize(new(
                    -Slope(y * row + Math.Max(0, x - 1), y * row + Math.Min(size - 1, x + 1)),
                    -Slope(Math.Max(0, y - 1) * row + x, Math.Min(size - 1, y + 1) * row + x), 1));
                float change = (Vector3.Dot(normal, toLight) - toLight.Z) * 1.5f;
                uint strength = Byte(MathF.Abs(change) * (change > 0 ? 0.9f : 0.75f));
                lit[y * size + x] = strength << 24 | (change > 0 ? 0xFFFFFFu : 0x08101Cu);
            }
        paint.BlendMode = SKBlendMode.SrcATop;
        using var picture = SKImage.FromBitmap(light);
        canvas.DrawImage(picture, new SKRect(0, 0, IconUnits, IconUnits), new SKSamplingOptions(SKFilterMode.Linear), paint);
        paint.BlendMode = SKBlendMode.SrcOver;
    }

    /// <summary>
    /// Returns a letter in white, or its outline. Returns null for characters without a shape. Numbers from
    /// <see cref="SystemFonts.FirstForm"/> on stand for the glyphs of <see cref="SystemFonts"/>.
    /// </summary>
    /// <param name="size">Size in quarter pixels.</param>
    /// <param name="phase">Offset to the right in quarter pixels.</param>
    /// <param name="outline">Width of the outline in quarter pixels, or 0 for the letter itself.</param>
    public static Region? Letter(int character, FontWeight weight, int size, int phase, int outline)
    {
        ulong key = (uint)character | (ulong)phase << 21 | (ulong)weight << 23 | (ulong)size << 25 | (ulong)outline << 40;
        return letters.TryGetValue(key, out var cachedRegion) ? cachedRegion : letters[key] = BakeLetter(character, weight, size, phase, outline);
    }

    public static SKTypeface OwnTypeface(FontWeight weight) => typefaces[(int)weight] ??= SKTypeface.FromFile(FontFace.FileOf(weight));

    private static Region? BakeLetter(int character, FontWeight weight, int size, int phase, int outline)
    {
        var (typeface, form) = character >= SystemFonts.FirstForm ? SystemFonts.Form(character) : (OwnTypeface(weight), (ushort)0);
        using var font = new SKFont(typeface, size / 4f) { Subpixel = true, Hinting = SKFontHinting.None, Edging = SKFontEdging.Antialias };
        var path = font.GetGlyphPath(form != 0 ? form : font.GetGlyph(character));
        if (path is null || path.IsEmpty)
            return form != 0 && outline == 0 ? BakePicture(font, form) : null;
        var bounds = path.Bounds;
        float stroke = outline / 4f, margin = stroke + 1;
        int left = (int)MathF.Floor(bounds.Left - margin), top = (int)MathF.Floor(bounds.Top - margin);
        int width = (int)MathF.Ceiling(bounds.Right + margin + 1) - left, height = (int)MathF.Ceiling(bounds.Bottom + margin) - top;
        return Store(PictureAtlas.Bake(width, height, new(left, top), canvas =>
        {
            canvas.Translate(-left + phase / 4f, -top);
            // Only the game's own letters get round corners, because other scripts have finer strokes.
            using var soft = form != 0 ? null : SKPathEffect.CreateCorner(size / 4f * Softness(weight));
            using var paint = new SKPaint { IsAntialias = true, Color = SKColors.White, PathEffect = soft };
            if (outline > 0)
            {
                paint.Style = SKPaintStyle.StrokeAndFill;
                paint.StrokeWidth = stroke * 2;
                paint.StrokeJoin = SKStrokeJoin.Round;
            }
            canvas.DrawPath(path, paint);
            path.Dispose();
        }));
    }

    /// <summary>Returns a character that the font stores as a small picture, such as an emoji or a flag. Returns null if it has none.</summary>
    private static Region? BakePicture(SKFont font, ushort form)
    {
        var bounds = new SKRect[1];
        font.GetGlyphWidths([form], null, bounds);
        if (bounds[0].IsEmpty)
            return null;
        int left = (int)MathF.Floor(bounds[0].Left), top = (int)MathF.Floor(bounds[0].Top);
        using var builder = new SKTextBlobBuilder();
        builder.AddRun((ReadOnlySpan<ushort>)[form], font);
        var text = builder.Build()!;
        var region = PictureAtlas.Bake((int)MathF.Ceiling(bounds[0].Right) - left, (int)MathF.Ceiling(bounds[0].Bottom) - top, new(left, top), canvas =>
        {
            using var paint = new SKPaint { IsAntialias = true };
            canvas.DrawText(text, -left, -top, paint);
            text.Dispose();
        });
        region.IsColored = true;
        return Store(region);
    }

    /// <summary>Returns the radius of a letter's corners, as a share of its size. Only bold letters have round corners.</summary>
    private static float Softness(FontWeight weight) => weight switch { FontWeight.Black => 0.13f, FontWeight.Bold => 0.08f, _ => 0 };

    /// <summary>Returns the region. If painting it has cleared the atlas, forgets all older regions first.</summary>
    private static Region Store(Region region)
    {
        Refresh();
        return region;
    }

    private static SKRoundRect Rounded(float x, float y, float width, float height, float radius) =>
        new(new SKRect(x, y, x + MathF.Max(0, width), y + MathF.Max(0, height)), radius);

    private static SKPath Outline(Action<SKPathBuilder> draw)
    {
        using var builder = new SKPathBuilder();
        draw(builder);
        return builder.Detach();
    }

    private static SKShader Down(float from, float to, Color top, Color bottom) =>
        SKShader.CreateLinearGradient(new(0, from), new(0, to), [Of(top), Of(bottom)], SKShaderTileMode.Clamp);

    private static SKShader Sideways(float from, float to, Color left, Color right) =>
        SKShader.CreateLinearGradient(new(from, 0), new(to, 0), [Of(left), Of(right)], SKShaderTileMode.Clamp);

    private static Color Lit(Color color, float light) => (color * light).WithAlpha(color.A);

    private static SKShader Around(float x, float y, float radiusX, float radiusY, Color[] colors)
    {
        var stretched = SKMatrix.CreateScale(radiusX, radiusY).PostConcat(SKMatrix.CreateTranslation(x, y));
        return SKShader.CreateRadialGradient(default, 1, Array.ConvertAll(colors, Of), null, SKShaderTileMode.Clamp, stretched);
    }

    private static SKColor Of(Color color) => new(Byte(color.R), Byte(color.G), Byte(color.B), Byte(color.A));

    private static byte Byte(float value) => (byte)Math.Clamp(value * 255 + 0.5f, 0, 255);
}
