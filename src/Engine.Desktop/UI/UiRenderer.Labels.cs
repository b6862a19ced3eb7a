using System.Numerics;

namespace Engine.Desktop;

public static partial class UiRenderer
{
    /// <summary>How far the outline is moved down, as a share of the letter's size. This makes it look like a shadow.</summary>
    private const float OutlineDrop = 0.05f;
    private const float MaxLetterPixels = 220;

    /// <summary>
    /// Size in quarter pixels below which letters are positioned to a quarter of a pixel. Larger letters, which take up most of the atlas,
    /// are positioned to half a pixel.
    /// </summary>
    private const int MaxFineSize = 20 * 4;

    private static void DrawLabel(Label label, in RectSpace plane, in Paint paint, float alpha)
    {
        var layout = label.Arranged();
        var glyphs = layout.Glyphs;
        int count = label.VisibleCharacters < 0 ? glyphs.Count : Math.Min(label.VisibleCharacters, glyphs.Count);
        if (count == 0)
            return;
        var area = label.Rect.Area;
        var corner = new Vector2(area.X + label.Shift, area.Y + area.Height);
        // Skip text outside the mask, for example in a scrolled list.
        if (plane.IsUpright
            && paint.Clip.Misses(plane[area.Min - new Vector2(layout.Size.X, layout.Size.Y)], plane[area.Max + new Vector2(layout.Size.X, layout.Size.Y)]))
            return;
        UiBatch.Use(PictureAtlas.Texture);
        var style = label.Theme;
        float baked = BakedScale(plane);
        if (style.Outline > 0)
        {
            var outline = paint with { Color = style.OutlineColor.WithAlpha(style.OutlineColor.A * paint.Color.A) };
            for (int i = 0; i < count; i++)
                if (glyphs[i].Picture is null)
                    DrawLetter(
                        glyphs[i], corner - new Vector2(0, OutlineDrop * glyphs[i].Size), plane, baked, style.Outline, outline, outline.Color, outline.Color);
        }
        var (headColor, footColor) = label.LetterColors;
        (headColor, footColor) = (headColor.WithAlpha(paint.Color.A), footColor.WithAlpha(footColor.A * paint.Color.A));
        for (int i = 0; i < count; i++)
        {
            var glyph = glyphs[i];
            if (glyph.Picture is { } picture)
            {
                DrawSymbol(glyph, picture, corner, plane, baked, paint, alpha * label.Alpha);
                continue;
            }
            var head = glyph.HasColor ? (glyph.Color * style.TagLight).WithAlpha(glyph.Color.A * paint.Color.A) : headColor;
            var foot = glyph.HasColor ? head : footColor;
            DrawLetter(glyph, corner, plane, baked, 0, paint, head, foot);
            if (glyph.StruckThrough)
                DrawStroke(glyph, corner, plane, paint with { Color = head });
        }
    }

    private static void DrawLetter(in TextGlyph glyph, Vector2 corner, in RectSpace plane, float baked, float outline, in Paint paint, Color head, Color foot)
    {
        if (glyph.Character <= ' ')
            return;
        var (size, stroke) = LetterSize(glyph, baked, outline);
        var pen = corner + new Vector2(glyph.X, glyph.Y);
        bool sharp = plane.IsUpright && MathF.Abs(plane.Scale - baked) < 0.0005f && size < MaxLetterPixels * 4;
        int phase = 0;
        Vector2 at = default;
        if (sharp)
        {
            // Letters are aligned to whole pixels. Horizontally, each fraction of a pixel has its own picture.
            at = plane[pen];
            int parts = size < MaxFineSize ? 4 : 2;
            float shiftedX = at.X + 0.5f / parts, wholeX = MathF.Floor(shiftedX);
            phase = Math.Clamp((int)((shiftedX - wholeX) * parts), 0, parts - 1) * (4 / parts);
            at = new(wholeX, MathF.Round(at.Y));
        }
        if (Painter.Letter(glyph.Form != 0 ? glyph.Form : glyph.Character, glyph.Font, size, phase, stroke) is not { } region)
            return;
        if (region.IsColored)
            head = foot = Color.White.WithAlpha(head.A);
        float left = region.Offset.X, top = -region.Offset.Y, right = left + region.Width, bottom = top - region.Height;
        if (head != foot)
        {
            // The gradient always covers the height of a capital letter, regardless of the letter's shape.
            float capital = 0.72f * size / 4f;
            (head, foot) = (Color.Lerp(foot, head, top / capital), Color.Lerp(foot, head, bottom / capital));
        }
        var colored = paint with { Color = head };
        if (sharp)
        {
            UiBatch.Quad(
                at + new Vector2(left, top), at + new Vector2(right, top), at + new Vector2(right, bottom),
                at + new Vector2(left, bottom), region.Uv, colored, foot);
            return;
        }
        float units = glyph.Size / (size / 4f);
        UiBatch.Quad(plane[pen + new Vector2(left, top) * units], plane[pen + new Vector2(right, top) * units],
            plane[pen + new Vector2(right, bottom) * units], plane[pen + new Vector2(left, bottom) * units], region.Uv, colored, foot);
    }

    private static void DrawStroke(in TextGlyph glyph, Vector2 corner, in RectSpace plane, in Paint paint)
    {
        float y = corner.Y + glyph.Y + glyph.Size * 0.29f, half = MathF.Max(glyph.Size * 0.035f, 0.6f / plane.Scale), x = corner.X + glyph.X;
        UiBatch.Quad(
            plane[x, y + half], plane[x + glyph.Advance, y + half], plane[x + glyph.Advance, y - half],
            plane[x, y - half], Painter.White.Uv, paint, paint.Color);
    }

    private static void DrawSymbol(in TextGlyph glyph, string picture, Vector2 corner, in RectSpace plane, float baked, in Paint paint, float alpha)
    {
        float side = glyph.Size * 1.1f;
        var area = new Rect(corner.X + glyph.X + (glyph.Size * 1.15f - side) / 2, corner.Y + glyph.Y + glyph.Size * 0.35f - side / 2, side, side);
        int size = IconSize(side * baked);
        var icon = Painter.Icon(Painter.Symbol(picture), size);
        var whole = Around(Snapped(plane, area, size, size), icon, size, size);
        var color = glyph.HasColor ? glyph.Color : Color.White;
        color = color.WithAlpha(color.A * alpha);
        UiBatch.Quad(plane[whole.X, whole.Y + whole.Height], plane[whole.X + whole.Width, whole.Y + whole.Height],
            plane[whole.X + whole.Width, whole.Y], plane[whole.X, whole.Y], icon.Uv, paint with { Color = color }, color);
    }
}
