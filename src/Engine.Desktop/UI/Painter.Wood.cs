using SkiaSharp;

namespace Engine.Desktop;

// Wooden frames with brass corners, and planks.
internal static partial class Painter
{
    /// <summary>How far a brass corner extends beyond the rounded corner, in units.</summary>
    private const float CornerReach = 28;

    /// <summary>Paints the four sides of a wooden frame, mitered at the corners. The light comes from above and from the left.</summary>
    private static void PaintRails(SKCanvas canvas, Color wood, float width, float height, float radius, float rim, float scale)
    {
        float half = MathF.Min(width, height) / 2;
        canvas.Save();
        canvas.ClipRoundRect(Rounded(0, 0, width, height, radius), antialias: true);
        canvas.ClipRoundRect(Rounded(rim, rim, width - 2 * rim, height - 2 * rim, MathF.Max(0, radius - rim)), SKClipOperation.Difference, antialias: true);
        Rail([new(0, 0), new(half, half), new(half, height - half), new(0, height)], Sideways(0, rim, Lit(wood, 1.25f), Lit(wood, 0.8f)), 0, isUpright: true);
        Rail([new(width, 0), new(width - half, half), new(width - half, height - half), new(width, height)],
            Sideways(width - rim, width, Lit(wood, 1.05f), Lit(wood, 0.62f)), width - rim, isUpright: true);
        Rail([new(0, 0), new(half, half), new(width - half, half), new(width, 0)], Down(0, rim, Lit(wood, 1.32f), wood), 0, isUpright: false);
        Rail([new(0, height), new(half, height - half), new(width - half, height - half), new(width, height)],
            Down(height - rim, height, Lit(wood, 0.85f), Lit(wood, 0.62f)), height - rim, isUpright: false);
        canvas.Restore();

        void Rail(SKPoint[] corners, SKShader light, float at, bool isUpright)
        {
            using var shape = Outline(o => o.AddPoly(corners, true));
            using var paint = new SKPaint { IsAntialias = true, Shader = light };
            canvas.Save();
            canvas.ClipPath(shape);
            canvas.DrawPaint(paint);
            light.Dispose();
            Grain(canvas, at, rim, isUpright ? height : width, isUpright, 7, 0.07f, scale);
            canvas.Restore();
        }
    }

    /// <summary>Paints wavy wood grain along a board. Every third line is light.</summary>
    /// <param name="at">Upper or left edge of the board.</param>
    private static void Grain(SKCanvas canvas, float at, float thickness, float length, bool isUpright, int lines, float waver, float scale)
    {
        using var paint = new SKPaint { IsAntialias = true, Style = SKPaintStyle.Stroke, StrokeWidth = MathF.Max(0.7f, 1.3f * scale) };
        using var line = new SKPathBuilder();
        float step = 24 * scale;
        for (int i = 0; i < lines; i++)
        {
            paint.Color = i % 3 == 2 ? new SKColor(255, 225, 170, 30) : new SKColor(30, 12, 4, 52);
            float middle = at + thickness * (i + 0.5f + 0.5f * Chance(i + (int)at)) / lines, phase = 6 * Chance(i * 7 + (int)at);
            for (float x = 0; x <= length + step; x += step)
            {
                float y = middle + thickness * waver * MathF.Sin(x / (62 * scale) + phase);
                var point = isUpright ? new SKPoint(y, x) : new SKPoint(x, y);
                if (x == 0)
                    line.MoveTo(point);
                else
                    line.LineTo(point);
            }
            using var path = line.Detach();
            canvas.DrawPath(path, paint);
        }
    }

    /// <summary>Paints a dark groove and a line of brass between the wood and the face, which make a frame look solid.</summary>
    private static void PaintGroove(SKCanvas canvas, PanelRecipe recipe, float width, float height, float radius, float rim, float scale)
    {
        using var paint = new SKPaint { IsAntialias = true, Style = SKPaintStyle.Stroke };
        Ring(rim, 4.4f, Of(Lit(recipe.Wood, 0.25f)));
        if (recipe.Brass.A > 0)
            Ring(rim - 2.6f * scale, 2.2f, Of(Lit(recipe.Brass, 0.72f)));

        void Ring(float inset, float thickness, SKColor color)
        {
            paint.StrokeWidth = MathF.Max(1, thickness * scale);
            paint.Color = color;
            canvas.DrawRoundRect(Rounded(inset, inset, width - 2 * inset, height - 2 * inset, MathF.Max(0, radius - inset)), paint);
        }
    }

    /// <summary>Paints brass corners that follow the curve of the frame, with a point and a nail at each end.</summary>
    private static void PaintCorners(SKCanvas canvas, Color brass, float width, float height, float radius, float rim, float scale)
    {
        float middle = rim / 2, half = middle + 2 * scale, straight = radius + 10 * scale, tip = straight + half;
        using var shape = Outline(o =>
        {
            o.MoveTo(middle - half, straight);
            o.LineTo(middle, tip);
            o.LineTo(middle + half, straight);
            o.LineTo(middle + half, radius);
            o.ArcTo(new SKPoint(middle + half, middle + half), new SKPoint(radius, middle + half), MathF.Max(1, radius - middle - half));
            o.LineTo(straight, middle + half);
            o.LineTo(tip, middle);
            o.LineTo(straight, middle - half);
            o.LineTo(radius, middle - half);
            o.ArcTo(new SKPoint(middle - half, middle - half), new SKPoint(middle - half, radius), radius - middle + half);
            o.Close();
        });
        using var soft = SKPathEffect.CreateCorner(2.5f * scale);
        using var paint = new SKPaint { IsAntialias = true, PathEffect = soft };
        for (int i = 0; i < 4; i++)
        {
            bool isRight = i % 2 == 1, isLow = i > 1;
            canvas.Save();
            canvas.Translate(isRight ? width : 0, isLow ? height : 0);
            canvas.Scale(isRight ? -1 : 1, isLow ? -1 : 1);
            canvas.Save();
            canvas.Translate(isRight ? -2 * scale : 2 * scale, isLow ? -3 * scale : 3 * scale);
            paint.Color = new SKColor(10, 4, 2, 110);
            canvas.DrawPath(shape, paint);
            canvas.Restore();
            // The light comes from above at all four corners.
            using (var light = isLow ? Down(0, tip, Lit(brass, 0.72f), Lit(brass, 1.12f)) : Down(0, tip, Lit(brass, 1.22f), Lit(brass, 0.84f)))
            {
                paint.Color = SKColors.White;
                paint.Shader = light;
                canvas.DrawPath(shape, paint);
                paint.Shader = null;
            }
            paint.Style = SKPaintStyle.Stroke;
            paint.StrokeWidth = MathF.Max(1, 2 * scale);
            paint.Color = Of(Lit(brass, 0.3f));
            canvas.DrawPath(shape, paint);
            paint.Style = SKPaintStyle.Fill;
            Nail(middle, straight - 3 * scale);
            Nail(straight - 3 * scale, middle);
            canvas.Restore();
        }

        void Nail(float x, float y)
        {
            paint.Color = Of(Lit(brass, 0.5f));
            canvas.DrawCircle(x, y, 4.4f * scale, paint);
            paint.Color = Of(Lit(brass, 1.25f));
            canvas.DrawCircle(x, y, 2.9f * scale, paint);
        }
    }

    /// <summary>Paints planks on the face. Each has its own tone, a dark joint and a light edge.</summary>
    private static void PaintPlanks(SKCanvas canvas, SKRoundRect face, float board, float scale)
    {
        var area = face.Rect;
        int count = Math.Max(1, (int)MathF.Round(area.Height / board));
        float height = area.Height / count, joint = MathF.Max(1, 2.6f * scale);
        using var paint = new SKPaint { IsAntialias = true };
        canvas.Save();
        canvas.ClipRoundRect(face, antialias: true);
        canvas.Translate(area.Left, area.Top);
        for (int i = 0; i < count; i++)
        {
            float y = i * height, tone = Chance(i + 3) * 2 - 1;
            paint.Color = tone > 0 ? new SKColor(255, 220, 160, (byte)(tone * 22)) : new SKColor(20, 8, 2, (byte)(-tone * 40));
            canvas.DrawRect(0, y, area.Width, height, paint);
            Grain(canvas, y, height, area.Width, isUpright: false, 6, 0.045f, scale);
            if (i == 0)
                continue;
            paint.Color = new SKColor(24, 10, 4, 150);
            canvas.DrawRect(0, y - joint / 2, area.Width, joint, paint);
            paint.Color = new SKColor(255, 220, 160, 44);
            canvas.DrawRect(0, y + joint / 2, area.Width, MathF.Max(1, 1.6f * scale), paint);
        }
        canvas.Restore();
    }

    /// <summary>Returns a random number from 0 to 1 that is always the same for the same seed.</summary>
    private static float Chance(int seed)
    {
        uint mixed = (uint)(seed + 17) * 2654435761;
        return ((mixed ^ mixed >> 15) * 2246822519 >> 8) / (float)(1 << 24);
    }
}
