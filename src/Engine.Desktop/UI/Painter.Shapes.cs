using SkiaSharp;

namespace Engine.Desktop;

// Panels with a special shape.
internal static partial class Painter
{
    private static void PaintShape(SKCanvas canvas, PanelRecipe recipe, float width, float height, float scale)
    {
        using var paint = new SKPaint { IsAntialias = true };
        float blur = recipe.Shadow * scale;
        if (blur > 0)
        {
            paint.ImageFilter = SKImageFilter.CreateDropShadow(0, blur * 0.4f, blur / 3, blur / 3, new SKColor(0, 0, 0, (byte)(recipe.ShadowAlpha * 255)));
            canvas.SaveLayer(paint);
            paint.ImageFilter = null;
        }
        switch (recipe.Shape)
        {
            case PanelShape.Ribbon:
                PaintRibbon(canvas, recipe, width, height, scale);
                break;
            case PanelShape.Awning:
                PaintAwning(canvas, recipe, width, height, scale);
                break;
            case PanelShape.Beam:
                PaintBeam(canvas, recipe, width, height);
                break;
            case PanelShape.Cloud:
                PaintCloud(canvas, recipe, width, height);
                break;
            case PanelShape.Wheel:
                PaintWheel(canvas, recipe, MathF.Min(width, height) / 2, scale);
                break;
        }
        if (blur > 0)
            canvas.Restore();
    }

    /// <summary>Paints a slightly curved ribbon with two hems. Its ends are folded behind it.</summary>
    private static void PaintRibbon(SKCanvas canvas, PanelRecipe recipe, float width, float height, float scale)
    {
        float bend = height * 0.09f, cloth = height * 0.79f, end = MathF.Min(height * 0.76f, width * 0.16f), overlap = MathF.Min(height * 0.4f, width * 0.1f);
        using var paint = new SKPaint { IsAntialias = true };
        foreach (float side in (ReadOnlySpan<float>)[1, -1])
        {
            canvas.Save();
            canvas.Translate(side > 0 ? 0 : width, 0);
            canvas.Scale(side, 1);
            float top = height * 0.28f, bottom = height * 0.985f;
            using var tail = Outline(o => o.AddPoly(
                [new(scale, top), new(end + overlap, top), new(end + overlap, bottom), new(scale, bottom), new(end * 0.36f, (top + bottom) / 2)], true));
            Draw(tail, Sideways(0, end + overlap, Lit(recipe.Bottom, 0.92f), Lit(recipe.Bottom, 0.5f)));
            canvas.Restore();
        }
        // The ends hang lower than the middle.
        using var band = Outline(o =>
        {
            o.MoveTo(end, bend);
            o.QuadTo(width / 2, -bend, width - end, bend);
            o.LineTo(width - end, cloth + bend);
            o.QuadTo(width / 2, cloth - bend, end, cloth + bend);
            o.Close();
        });
        Draw(band, Down(0, height, recipe.Top, recipe.Bottom));
        canvas.Save();
        canvas.ClipPath(band, antialias: true);
        using (var dusk = SKShader.CreateLinearGradient(new(end, 0), new(width - end, 0),
            [new(0, 0, 0, 70), new(255, 235, 200, 26), new(0, 0, 0, 70)], SKShaderTileMode.Clamp))
        {
            paint.Shader = dusk;
            canvas.DrawPaint(paint);
            paint.Shader = null;
        }
        canvas.Restore();
        paint.Style = SKPaintStyle.Stroke;
        paint.StrokeWidth = MathF.Max(1, 3 * scale);
        paint.Color = Of(recipe.RimTop);
        float hem = height * 0.1f;
        foreach (float y in (ReadOnlySpan<float>)[hem, cloth - hem])
        {
            using var line = Outline(o =>
            {
                o.MoveTo(end + scale, y + bend);
                o.QuadTo(width / 2, y - bend, width - end - scale, y + bend);
            });
            canvas.DrawPath(line, paint);
        }

        void Draw(SKPath path, SKShader shader)
        {
            using (shader)
            {
                paint.Shader = shader;
                canvas.DrawPath(path, paint);
                paint.Shader = null;
            }
            paint.Style = SKPaintStyle.Stroke;
            paint.StrokeWidth = MathF.Max(1, 2 * scale);
            paint.Color = Of(recipe.RimBottom);
            canvas.DrawPath(path, paint);
            paint.Style = SKPaintStyle.Fill;
            paint.Color = SKColors.White;
        }
    }

    /// <summary>Paints the striped awning of a market stall. Each stripe has a round end.</summary>
    private static void PaintAwning(SKCanvas canvas, PanelRecipe recipe, float width, float height, float scale)
    {
        int stripes = Math.Max(3, (int)(width / (72 * scale)) | 1);
        float stripe = width / stripes, drop = MathF.Min(stripe / 2, height / 2);
        using var paint = new SKPaint { IsAntialias = true };
        for (int i = 0; i < stripes; i++)
        {
            var color = i % 2 == 0 ? recipe.Top : recipe.Bottom;
            using (var light = Down(0, height, Lit(color, 1.08f), Lit(color, 0.78f)))
            {
                paint.Shader = light;
                canvas.DrawRoundRect(Rounded(i * stripe, -drop, stripe + 0.5f, height + drop, drop), paint);
                paint.Shader = null;
            }
        }
        // The cloth is darker where it bends over its bar.
        paint.Color = new SKColor(60, 20, 8, 60);
        canvas.DrawRect(0, height - 1.9f * drop, width, 3 * scale, paint);
    }

    /// <summary>Paints a beam of light that starts in the middle of the upper edge, widens downward and has soft sides.</summary>
    private static void PaintBeam(SKCanvas canvas, PanelRecipe recipe, float width, float height)
    {
        const int layers = 9;
        using var paint = new SKPaint { IsAntialias = true };
        using var light = Down(0, height, recipe.Top.WithAlpha(recipe.Top.A / layers * 2), recipe.Top.WithAlpha(0));
        paint.Shader = light;
        for (int i = 1; i <= layers; i++)
        {
            float foot = width / 2 * i / layers, head = foot * 0.06f;
            using var cone = Outline(
                o => o.AddPoly([new(width / 2 - head, 0), new(width / 2 + head, 0), new(width / 2 + foot, height), new(width / 2 - foot, height)], true));
            canvas.DrawPath(cone, paint);
        }
    }

    private static void PaintCloud(SKCanvas canvas, PanelRecipe recipe, float width, float height)
    {
        using var paint = new SKPaint { IsAntialias = true };
        var cloud = new SKPath();
        // Center and radius of each puff, as shares of the width and height.
        foreach (var (x, y, r) in (ReadOnlySpan<(float, float, float)>)[(0.16f, 0.68f, 0.28f), (0.34f, 0.46f, 0.4f), (0.58f, 0.42f, 0.42f),
            (0.78f, 0.6f, 0.34f), (0.5f, 0.72f, 0.28f)])
        {
            float radiusX = MathF.Min(r * height, MathF.Min(x, 1 - x) * width), top = (y - r) * height, bottom = MathF.Min(1, y + r) * height,
                middle = x * width;
            using var billow = Outline(o => o.AddOval(new(middle - radiusX, top, middle + radiusX, bottom)));
            using var before = cloud;
            cloud = before.Op(billow, SKPathOp.Union);
        }
        using var whole = cloud;
        using var light = Down(height * 0.1f, height, recipe.Top, recipe.Bottom);
        paint.Shader = light;
        canvas.DrawPath(whole, paint);
    }

    /// <summary>Paints a ship's wheel: a wooden ring with brass nails and eight handles. Its center stays transparent.</summary>
    private static void PaintWheel(SKCanvas canvas, PanelRecipe recipe, float radius, float scale)
    {
        const float innerShare = 0.675f, outerShare = 0.8f;
        const int handles = 8;
        using var paint = new SKPaint { IsAntialias = true };
        canvas.Translate(radius, radius);
        float middle = radius * (innerShare + outerShare) / 2, thickness = radius * (outerShare - innerShare);
        for (int i = 0; i < handles; i++)
        {
            canvas.Save();
            canvas.RotateDegrees(360f / handles * i);
            using (var light = Sideways(-radius * 0.04f, radius * 0.04f, Lit(recipe.Wood, 1.4f), Lit(recipe.Wood, 0.6f)))
            {
                float neck = radius * 0.017f, belly = radius * 0.034f;
                using var grip = Outline(o =>
                {
                    o.MoveTo(-neck, -radius * outerShare);
                    o.CubicTo(-neck, -radius * 0.87f, -belly, -radius * 0.88f, -belly, -radius * 0.95f);
                    o.CubicTo(-belly, -radius, belly, -radius, belly, -radius * 0.95f);
                    o.CubicTo(belly, -radius * 0.88f, neck, -radius * 0.87f, neck, -radius * outerShare);
                    o.Close();
                });
                paint.Shader = light;
                canvas.DrawPath(grip, paint);
                paint.Shader = null;
                Edge(1.6f, 0.25f, recipe.Wood);
                canvas.DrawPath(grip, paint);
                paint.Style = SKPaintStyle.Fill;
            }
            canvas.Restore();
        }
        using (var light = Down(-radius * outerShare, radius * outerShare, Lit(recipe.Wood, 1.3f), Lit(recipe.Wood, 0.72f)))
        {
            paint.Style = SKPaintStyle.Stroke;
            paint.StrokeWidth = thickness;
            paint.Shader = light;
            canvas.DrawCircle(0, 0, middle, paint);
            paint.Shader = null;
        }
        for (int i = 0; i < 6; i++)
        {
            paint.StrokeWidth = MathF.Max(0.7f, 1.4f * scale);
            paint.Color = i % 3 == 2 ? new SKColor(255, 225, 170, 34) : new SKColor(30, 12, 4, 60);
            canvas.DrawCircle(0, 0, middle + thickness * (i - 2.5f) / 6.5f, paint);
        }
        Edge(5, 1, recipe.Brass);
        canvas.DrawCircle(0, 0, radius * innerShare, paint);
        canvas.DrawCircle(0, 0, radius * outerShare, paint);
        Edge(2, 0.25f, recipe.Wood);
        canvas.DrawCircle(0, 0, radius * innerShare - 3 * scale, paint);
        canvas.DrawCircle(0, 0, radius * outerShare + 3 * scale, paint);
        for (int i = 0; i < handles; i++)
        {
            var (sin, cos) = MathF.SinCos(MathF.Tau / handles * i);
            // The joints of the ring are between its nails.
            var (sideSin, sideCos) = MathF.SinCos(MathF.Tau / handles * (i + 0.5f));
            Edge(2.4f, 0.3f, recipe.Wood);
            canvas.DrawLine(
                sideCos * radius * (innerShare + 0.01f), sideSin * radius * (innerShare + 0.01f),
                sideCos * radius * (outerShare - 0.01f), sideSin * radius * (outerShare - 0.01f), paint);
            paint.Style = SKPaintStyle.Fill;
            paint.Color = Of(Lit(recipe.Brass, 0.4f));
            canvas.DrawCircle(cos * middle, sin * middle, 10 * scale, paint);
            paint.Color = Of(Lit(recipe.Brass, 1.15f));
            canvas.DrawCircle(cos * middle, sin * middle - scale, 7 * scale, paint);
        }

        void Edge(float thickness, float light, Color color)
        {
            paint.Style = SKPaintStyle.Stroke;
            paint.StrokeWidth = MathF.Max(1, thickness * scale);
            paint.Color = Of(Lit(color, light));
        }
    }
}
