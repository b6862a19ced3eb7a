using SkiaSharp;

namespace Engine.Desktop;

internal static partial class Painter
{
    /// <summary>Height in pixels up to which a panel is painted as a whole. In taller panels, the middle is stretched.</summary>
    private const float MaxWholeHeight = 400;

    /// <param name="scale">Pixels per unit, for radius, rim and shadow.</param>
    public static Region Panel(Sprite sprite, int width, int height, float scale)
    {
        var recipe = Theme.Current.Panel(sprite.Name);
        bool whole = recipe.Glow.A > 0 || recipe.Rays.A > 0 || recipe.Round.Length > 0 || recipe.Across || recipe.Shape != PanelShape.Board;
        if (recipe.Round.Length > 0 && recipe.Rim <= 0)
        {
            // Smooth light without edges looks the same if it is painted smaller.
            float reduction = MathF.Min(1, 192f / Math.Max(width, height));
            width = Math.Max(1, (int)(width * reduction));
            height = Math.Max(1, (int)(height * reduction));
            scale *= reduction;
        }
        float radius = MathF.Min(recipe.Radius * scale, MathF.Min(width, height) / 2f);
        float gloss = recipe.Gloss > 0 ? 9 * scale + 0.22f * height : 0;
        float corner = MathF.Max(radius, gloss) + 2 + recipe.Rim * scale;
        if (recipe.Brass.A > 0)
            corner = MathF.Max(corner, radius + CornerReach * scale);
        // Wooden panels need a wider middle. If wood grain is stretched too far, it turns into straight lines.
        int slice = (int)MathF.Ceiling(corner), middle = recipe.Planks > 0 ? (int)(240 * scale) : recipe.Wood.A > 0 ? (int)(60 * scale) : 4;
        int bakedWidth = whole || width <= 2 * slice + middle ? width : 2 * slice + middle;
        int sliceDown = (int)MathF.Ceiling(radius + 80 * scale);
        int bakedHeight = whole || recipe.Planks > 0 || height <= MaxWholeHeight ? height : Math.Min(height, Math.Max((int)MaxWholeHeight, 2 * sliceDown + 4));
        // Panels of different sizes can have pictures of the same size. They are stored separately if only one of them is stretched.
        bool isCutAcross = bakedWidth < width, isCutDown = bakedHeight < height;
        var key = (sprite, bakedWidth, bakedHeight, (int)(scale * 256), isCutAcross, isCutDown);
        if (panels.TryGetValue(key, out var cachedRegion))
            return cachedRegion;
        var region = BakePanel(recipe, bakedWidth, bakedHeight, radius, scale);
        region.SliceX = isCutAcross ? slice - region.Offset.X : 0;
        region.SliceY = isCutDown ? sliceDown - region.Offset.Y : 0;
        return panels[key] = region;
    }

    // This is a separate method because its closure would otherwise be allocated at every lookup.
    private static Region BakePanel(PanelRecipe recipe, int width, int height, float radius, float scale)
    {
        float blur = recipe.Shadow * scale;
        int margin = (int)MathF.Ceiling(MathF.Max(blur > 0 ? blur * 1.6f + 1 : 0, recipe.Brass.A > 0 ? 4 * scale + 1 : 0));
        return Store(PictureAtlas.Bake(width + 2 * margin, height + 2 * margin, new(-margin, -margin), canvas =>
        {
            canvas.Translate(margin, margin);
            if (recipe.Shape == PanelShape.Board)
                PaintPanel(canvas, recipe, width, height, radius, scale);
            else
                PaintShape(canvas, recipe, width, height, scale);
        }));
    }

    private static void PaintPanel(SKCanvas canvas, PanelRecipe recipe, float width, float height, float radius, float scale)
    {
        float rim = recipe.Rim * scale, blur = recipe.Shadow * scale;
        // The face of a button lies above its lip, and moves down onto it when pressed.
        float foot = recipe.Lip * scale, sinkDepth = recipe.Sink * scale, fullHeight = height;
        height -= foot;
        using var paint = new SKPaint { IsAntialias = true };
        // A frame without a background stays transparent inside.
        bool isOpen = recipe is { Top.A: 0, Bottom.A: 0, Round.Length: < 2 };
        var body = Rounded(rim, rim, width - 2 * rim, height - 2 * rim, MathF.Max(0, radius - rim));
        canvas.Save();
        if (isOpen)
            canvas.ClipRoundRect(body, SKClipOperation.Difference, antialias: true);
        if (blur > 0)
        {
            paint.Color = new SKColor(0, 0, 0, (byte)(recipe.ShadowAlpha * 255));
            paint.MaskFilter = SKMaskFilter.CreateBlur(SKBlurStyle.Normal, blur / 2);
            canvas.DrawRoundRect(Rounded(0, blur * 0.45f, width, fullHeight, radius), paint);
            paint.MaskFilter = null;
        }
        paint.Color = SKColors.White;
        if (foot > 0)
        {
            Fill(Rounded(0, sinkDepth, width, fullHeight - sinkDepth, radius), Down(0, fullHeight, recipe.RimBottom, Lit(recipe.RimBottom, 0.75f)));
            canvas.Translate(0, sinkDepth);
        }
        if (rim > 0)
            Fill(Rounded(0, 0, width, height, radius), Down(0, height, recipe.RimTop, recipe.RimBottom));
        if (recipe.Wood.A > 0)
            PaintRails(canvas, recipe.Wood, width, height, radius, rim, scale);
        canvas.Restore();
        canvas.Save();
        canvas.Translate(0, sinkDepth);
        if (recipe.Round.Length > 1)
        {
            float range = height * recipe.RoundReach;
            Fill(body, Around(width / 2, height * recipe.RoundCenter, range > 0 ? range : width / 2,
                range > 0 ? range : height * MathF.Max(recipe.RoundCenter, 1 - recipe.RoundCenter), recipe.Round));
        }
        else if (!isOpen)
            Fill(body, recipe.Across ? Sideways(0, width, recipe.Top, recipe.Bottom) : Down(0, height, recipe.Top, recipe.Bottom));
        if (recipe.Planks > 0)
            PaintPlanks(canvas, body, recipe.Planks * scale, scale);
        if (recipe.Glow.A > 0)
            Fill(body, Around(
                width / 2, height * 0.44f, width * 0.62f, width * 0.62f,
                [recipe.Glow, recipe.Glow.WithAlpha(recipe.Glow.A * 0.45f), recipe.Glow.WithAlpha(0)]));
        if (recipe.Rays.A > 0)
            PaintRays(canvas, body, recipe.Rays, isOpen ? 0.5f : 0.72f);
        if (recipe.Wood.A > 0)
            PaintGroove(canvas, recipe, width, height, radius, rim, scale);
        if (recipe.Light > 0)
        {
            float line = MathF.Max(1, 2 * scale);
            Line(rim + line * 0.75f, line, Down(0, MathF.Min(height, 80 * scale), Color.White.WithAlpha(recipe.Light), Color.White.WithAlpha(0)));
        }
        if (recipe.Stitch.A > 0)
            Line(rim + 8 * scale, MathF.Max(1, 2 * scale), Down(0, height, recipe.Stitch, recipe.Stitch));
        if (recipe.Gloss > 0)
        {
            float inset = rim + 3.5f * scale;
            Fill(Rounded(inset, inset - scale * 0.5f, width - 2 * inset, height * 0.42f, MathF.Min(radius * 0.75f, height * 0.21f)),
                Down(0, height * 0.5f, Color.White.WithAlpha(recipe.Gloss), Color.White.WithAlpha(recipe.Gloss * 0.15f)));
        }
        if (recipe.Studs.A > 0)
            PaintStuds(canvas, recipe.Studs, width, height, radius, rim, scale);
        if (recipe.Brass.A > 0)
            PaintCorners(canvas, recipe.Brass, width, height, radius, rim, scale);
        canvas.Restore();

        void Fill(SKRoundRect shape, SKShader shader)
        {
            using (shader)
            {
                paint.Shader = shader;
                canvas.DrawRoundRect(shape, paint);
                paint.Shader = null;
            }
        }

        void Line(float inset, float thickness, SKShader shader)
        {
            paint.Style = SKPaintStyle.Stroke;
            paint.StrokeWidth = thickness;
            Fill(Rounded(inset, inset, width - 2 * inset, height - 2 * inset, MathF.Max(0, radius - inset)), shader);
            paint.Style = SKPaintStyle.Fill;
        }
    }

    private static void PaintRays(SKCanvas canvas, SKRoundRect face, Color rays, float range)
    {
        const int beamCount = 14;
        var area = face.Rect;
        float x = area.MidX, y = area.MidY;
        range *= area.Width;
        using var light = Around(x, y, range, range, [rays, rays.WithAlpha(rays.A * 0.7f), rays.WithAlpha(0)]);
        using var paint = new SKPaint { IsAntialias = true, Shader = light };
        using var beams = Outline(o =>
        {
            for (int i = 0; i < beamCount; i++)
            {
                float middle = MathF.Tau * i / beamCount, half = i % 2 == 0 ? 0.12f : 0.06f;
                var (sin, cos) = MathF.SinCos(middle - half);
                var (endSin, endCos) = MathF.SinCos(middle + half);
                o.AddPoly([new(x, y), new(x + sin * range, y - cos * range), new(x + endSin * range, y - endCos * range)], true);
            }
        });
        canvas.Save();
        canvas.ClipRoundRect(face, antialias: true);
        canvas.DrawPath(beams, paint);
        canvas.Restore();
    }

    private static void PaintStuds(SKCanvas canvas, Color stone, float width, float height, float radius, float rim, float scale)
    {
        // Center the studs on the rim where it bends.
        float half = rim * 1.3f, inset = radius * 0.29f + rim * 0.35f;
        using var paint = new SKPaint
        {
            IsAntialias = true,
            Style = SKPaintStyle.Stroke,
            StrokeWidth = MathF.Max(0.8f, scale),
            Color = Of(stone.WithAlpha(0.5f)),
        };
        canvas.DrawRoundRect(Rounded(rim + 4 * scale, rim + 4 * scale, width - 2 * rim - 8 * scale, height - 2 * rim - 8 * scale, 14 * scale), paint);
        paint.Style = SKPaintStyle.Fill;
        foreach (var (x, y) in (ReadOnlySpan<(float, float)>)[(inset, inset), (width - inset, inset), (inset, height - inset), (width - inset, height - inset)])
        {
            Cut(half + 1.5f * scale, Lit(stone, 0.25f));
            Cut(half, stone);
            Cut(half * 0.45f, Color.White.WithAlpha(0.75f));

            void Cut(float size, Color color)
            {
                using var stud = Outline(o => o.AddPoly([new(x, y - size), new(x + size, y), new(x, y + size), new(x - size, y)], true));
                paint.Color = Of(color);
                canvas.DrawPath(stud, paint);
            }
        }
    }
}
