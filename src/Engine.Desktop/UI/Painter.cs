using System.Numerics;
using Material.Icons;
using SkiaSharp;

namespace Engine.Desktop;

/// <summary>Paints what the theme describes: panels, icons and letters, each once for a size.</summary>
internal static class Painter
{
    private const float IconUnits = 24;
    private static readonly Dictionary<(Sprite, int, int, int), Region> panels = [];
    private static readonly Dictionary<(Sprite, int), Region> icons = [];
    private static readonly Dictionary<ulong, Region?> letters = [];
    private static readonly Dictionary<string, Sprite> symbols = [];
    private static readonly SKTypeface?[] typefaces = new SKTypeface?[4];
    private static Region? white;
    private static int generation = -1, themeVersion;

    /// <summary>Drops what is no longer in the atlas, or was painted by an older theme.</summary>
    public static void Refresh()
    {
        if (themeVersion != Theme.Version)
        {
            themeVersion = Theme.Version;
            PictureAtlas.Clear();
        }
        if (generation == PictureAtlas.Generation)
            return;
        generation = PictureAtlas.Generation;
        panels.Clear();
        icons.Clear();
        letters.Clear();
        symbols.Clear();
        white = null;
    }

    /// <summary>Plain white. Only its middle is used, or stretched edges would fade into the empty rim of the atlas.</summary>
    public static Region White => white ??= MakeWhite();

    private static Region MakeWhite()
    {
        var region = Store(PictureAtlas.Bake(4, 4, default, static c => c.Clear(SKColors.White)));
        var texel = new Vector2(region.Uv.Z - region.Uv.X, region.Uv.W - region.Uv.Y) / 4;
        region.Uv += new Vector4(texel, -texel.X, -texel.Y);
        return region;
    }

    public static Sprite Symbol(string name)
    {
        if (symbols.TryGetValue(name, out var known))
            return known;
        return symbols[name] = Sprite.Icon(Theme.Current.Symbol(name));
    }

    // Panels.

    /// <param name="scale">Pixels of a unit, for radius, rim and shadow.</param>
    public static Region Panel(Sprite sprite, int width, int height, float scale)
    {
        var recipe = Theme.Current.Panel(sprite.Name);
        bool whole = recipe.Glow.A > 0 || recipe.Round.Length > 0;
        if (recipe.Round.Length > 0 && recipe.Rim <= 0)
        {
            // A smooth light without edges looks the same from a small picture.
            float less = MathF.Min(1, 192f / Math.Max(width, height));
            (width, height, scale) = (Math.Max(1, (int)(width * less)), Math.Max(1, (int)(height * less)), scale * less);
        }
        float radius = MathF.Min(recipe.Radius * scale, MathF.Min(width, height) / 2f);
        float gloss = recipe.Gloss > 0 ? 9 * scale + 0.22f * height : 0;
        int slice = (int)MathF.Ceiling(MathF.Max(radius, gloss) + 2 + recipe.Rim * scale);
        int bakedWidth = whole || width <= 2 * slice + 4 ? width : 2 * slice + 4;
        int sliceDown = (int)MathF.Ceiling(radius + 80 * scale), bakedHeight = whole || height <= 400 ? height : Math.Max(400, 2 * sliceDown + 4);
        bakedHeight = Math.Min(bakedHeight, height);
        var key = (sprite, bakedWidth, bakedHeight, (int)(scale * 256));
        if (panels.TryGetValue(key, out var known))
            return known;
        var region = BakePanel(recipe, bakedWidth, bakedHeight, radius, scale);
        region.SliceX = bakedWidth < width ? slice - region.Offset.X : 0;
        region.SliceY = bakedHeight < height ? sliceDown - region.Offset.Y : 0;
        return panels[key] = region;
    }

    // Baking stands apart from looking up: its closures would cost memory at every look.
    private static Region BakePanel(PanelRecipe recipe, int width, int height, float radius, float scale)
    {
        float blur = recipe.Shadow * scale;
        int margin = blur > 0 ? (int)MathF.Ceiling(blur * 1.6f) + 1 : 0;
        return Store(PictureAtlas.Bake(width + 2 * margin, height + 2 * margin, new(-margin, -margin), canvas =>
        {
            canvas.Translate(margin, margin);
            PaintPanel(canvas, recipe, width, height, radius, scale);
        }));
    }

    private static void PaintPanel(SKCanvas canvas, PanelRecipe recipe, float width, float height, float radius, float scale)
    {
        float rim = recipe.Rim * scale, blur = recipe.Shadow * scale;
        using var paint = new SKPaint { IsAntialias = true };
        if (blur > 0)
        {
            paint.Color = new SKColor(0, 0, 0, (byte)(recipe.ShadowAlpha * 255));
            paint.MaskFilter = SKMaskFilter.CreateBlur(SKBlurStyle.Normal, blur / 2);
            canvas.DrawRoundRect(Rounded(0, blur * 0.45f, width, height, radius), paint);
            paint.MaskFilter = null;
        }
        paint.Color = SKColors.White;
        var body = Rounded(rim, rim, width - 2 * rim, height - 2 * rim, MathF.Max(0, radius - rim));
        if (rim > 0)
        {
            // A frame around nothing stays open.
            bool isOpen = recipe is { Top.A: 0, Bottom.A: 0, Round.Length: < 2 };
            canvas.Save();
            if (isOpen)
                canvas.ClipRoundRect(body, SKClipOperation.Difference, antialias: true);
            Fill(Rounded(0, 0, width, height, radius), Down(0, height, recipe.RimTop, recipe.RimBottom));
            canvas.Restore();
        }
        if (recipe.Round.Length > 1)
        {
            float reach = height * recipe.RoundReach;
            Fill(body, Around(width / 2, height * recipe.RoundCenter, reach > 0 ? reach : width / 2,
                reach > 0 ? reach : height * MathF.Max(recipe.RoundCenter, 1 - recipe.RoundCenter), recipe.Round));
        }
        else
            Fill(body, Down(0, height, recipe.Top, recipe.Bottom));
        if (recipe.Glow.A > 0)
            Fill(body, Around(width / 2, height * 0.42f, width * 0.55f, width * 0.55f, [recipe.Glow, recipe.Glow.WithAlpha(0)]));
        if (recipe.Light > 0)
        {
            float line = MathF.Max(1, 2 * scale), inset = rim + line * 0.75f;
            paint.Style = SKPaintStyle.Stroke;
            paint.StrokeWidth = line;
            Fill(Rounded(inset, inset, width - 2 * inset, height - 2 * inset, MathF.Max(0, radius - inset)),
                Down(0, MathF.Min(height, 80 * scale), Color.White.WithAlpha(recipe.Light), Color.White.WithAlpha(0)));
            paint.Style = SKPaintStyle.Fill;
        }
        if (recipe.Gloss > 0)
        {
            float inset = rim + 3.5f * scale;
            Fill(Rounded(inset, inset - scale * 0.5f, width - 2 * inset, height * 0.42f, MathF.Min(radius * 0.75f, height * 0.21f)),
                Down(0, height * 0.5f, Color.White.WithAlpha(recipe.Gloss), Color.White.WithAlpha(recipe.Gloss * 0.15f)));
        }

        void Fill(SKRoundRect shape, SKShader shader)
        {
            using (shader)
            {
                paint.Shader = shader;
                canvas.DrawRoundRect(shape, paint);
                paint.Shader = null;
            }
        }
    }

    // Icons.

    public static Region Icon(Sprite sprite, int size) =>
        icons.TryGetValue((sprite, size), out var known) ? known : icons[(sprite, size)] = BakeIcon(sprite, size);

    private static Region BakeIcon(Sprite sprite, int size)
    {
        var (picture, shade) = Theme.Current.Icon(sprite.Name);
        if (!Theme.Current.Shapes.TryGetValue(picture, out string? outline))
        {
            if (!Enum.TryParse<MaterialIconKind>(picture, out var kind))
            {
                Log.Warning($"There is no icon \"{picture}\".{Nearest.Hint(picture, Theme.Current.Shapes.Keys.Concat(Enum.GetNames<MaterialIconKind>()))}");
                (kind, shade) = (MaterialIconKind.HelpCircle, new(Color.White, Color.White));
            }
            outline = MaterialIconDataProvider.GetData(kind);
        }
        int margin = Math.Max(1, size / 12);
        return Store(PictureAtlas.Bake(size + 2 * margin, size + 2 * margin, new(-margin, -margin), canvas =>
        {
            canvas.Translate(margin, margin);
            canvas.Scale(size / IconUnits);
            PaintIcon(canvas, outline, shade, size);
        }));
    }

    private static void PaintIcon(SKCanvas canvas, string outline, Shade shade, int size)
    {
        using var path = SKPath.ParseSvgPathData(outline);
        using var paint = new SKPaint { IsAntialias = true, Color = new SKColor(0, 0, 0, 120) };
        paint.MaskFilter = SKMaskFilter.CreateBlur(SKBlurStyle.Normal, 0.5f);
        canvas.Save();
        canvas.Translate(0, 0.9f);
        canvas.DrawPath(path, paint);
        canvas.Restore();
        paint.MaskFilter = null;
        paint.Color = SKColors.White;
        using (var shader = Down(2, 22, shade.Top, shade.Bottom))
        {
            paint.Shader = shader;
            canvas.DrawPath(path, paint);
            paint.Shader = null;
        }
        if (size < 20)
            return;
        paint.Style = SKPaintStyle.Stroke;
        paint.StrokeWidth = 0.35f;
        paint.Color = new SKColor(255, 255, 255, 110);
        canvas.DrawPath(path, paint);
    }

    // Letters.

    /// <summary>A letter in white, or its outline; null for signs without a shape.</summary>
    /// <param name="size">In quarter pixels.</param>
    /// <param name="phase">Quarter of a pixel by which the letter stands to the right.</param>
    /// <param name="outline">Width in quarter pixels; 0 = the letter itself.</param>
    public static Region? Letter(int character, FontWeight weight, int size, int phase, int outline)
    {
        ulong key = (uint)character | (ulong)phase << 21 | (ulong)weight << 23 | (ulong)size << 25 | (ulong)outline << 40;
        return letters.TryGetValue(key, out var known) ? known : letters[key] = BakeLetter(character, weight, size, phase, outline);
    }

    private static Region? BakeLetter(int character, FontWeight weight, int size, int phase, int outline)
    {
        var typeface = typefaces[(int)weight] ??= SKTypeface.FromFile(FontFace.FileOf(weight));
        using var font = new SKFont(typeface, size / 4f) { Subpixel = true, Hinting = SKFontHinting.None, Edging = SKFontEdging.Antialias };
        using var path = font.GetGlyphPath(font.GetGlyph(character));
        if (path is null || path.IsEmpty)
            return null;
        var bounds = path.Bounds;
        float stroke = outline / 4f, room = stroke + 1;
        int left = (int)MathF.Floor(bounds.Left - room), above = (int)MathF.Floor(bounds.Top - room);
        int width = (int)MathF.Ceiling(bounds.Right + room + 1) - left, height = (int)MathF.Ceiling(bounds.Bottom + room) - above;
        return Store(PictureAtlas.Bake(width, height, new(left, above), canvas =>
        {
            canvas.Translate(-left + phase / 4f, -above);
            using var paint = new SKPaint { IsAntialias = true, Color = SKColors.White };
            if (outline > 0)
            {
                paint.Style = SKPaintStyle.StrokeAndFill;
                paint.StrokeWidth = stroke * 2;
                paint.StrokeJoin = SKStrokeJoin.Round;
            }
            canvas.DrawPath(path, paint);
        }));
    }

    // Tools.

    /// <summary>Painting may have emptied the atlas: then all that was known before is forgotten.</summary>
    private static Region Store(Region region)
    {
        Refresh();
        return region;
    }

    private static SKRoundRect Rounded(float x, float y, float width, float height, float radius) =>
        new(new SKRect(x, y, x + MathF.Max(0, width), y + MathF.Max(0, height)), radius);

    private static SKShader Down(float from, float to, Color top, Color bottom) =>
        SKShader.CreateLinearGradient(new(0, from), new(0, to), [Of(top), Of(bottom)], SKShaderTileMode.Clamp);

    private static SKShader Around(float x, float y, float radiusX, float radiusY, Color[] colors)
    {
        var stretched = SKMatrix.CreateScale(radiusX, radiusY).PostConcat(SKMatrix.CreateTranslation(x, y));
        return SKShader.CreateRadialGradient(default, 1, Array.ConvertAll(colors, Of), null, SKShaderTileMode.Clamp, stretched);
    }

    private static SKColor Of(Color color) => new(Byte(color.R), Byte(color.G), Byte(color.B), Byte(color.A));

    private static byte Byte(float part) => (byte)Math.Clamp(part * 255 + 0.5f, 0, 255);
}
