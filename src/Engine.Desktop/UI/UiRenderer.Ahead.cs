using System.Numerics;

namespace Engine.Desktop;

// Paints the pictures of windows in advance, while the world is darkened and the window is still hidden.
public static partial class UiRenderer
{
    private static readonly List<RectTransform> hidden = [];

    /// <summary>Remembers groups that are hidden in an object that has just appeared, because they will probably be shown soon.</summary>
    internal static void RememberHidden(RectTransform appeared)
    {
        foreach (var child in appeared.Children)
            if (child is RectTransform { Object.Active: false } rect && rect.Object.Get<CanvasGroup>() is not null)
                hidden.Add(rect);
    }

    /// <summary>Paints the pictures of hidden groups. Called at the end of a frame, so that other threads have time until the next one.</summary>
    private static void PaintAhead()
    {
        if (hidden.Count == 0)
            return;
        foreach (var rect in hidden)
            if (rect.Alive() && rect.Canvas is { Kind: not CanvasKind.World } sheet)
            {
                canvas = sheet;
                PaintAhead(rect);
            }
        hidden.Clear();
    }

    private static void PaintAhead(RectTransform rect)
    {
        var plane = new RectSpace(rect, canvas);
        foreach (var component in rect.Object.Components)
            if (component is Image { Sprite: { } sprite } image && rect.Area is { Width: > 0, Height: > 0 } area)
                _ = sprite.Kind switch
                {
                    SpriteKind.Panel => PanelFor(sprite, plane, area).Region,
                    SpriteKind.Icon => Painter.Icon(sprite, IconSize(image, plane, area)),
                    _ => null,
                };
            else if (component is Label label)
                PrepareLetters(label, BakedScale(plane));
        foreach (var child in rect.Children)
            if (child is RectTransform inner)
                PaintAhead(inner);
    }

    private static void PrepareLetters(Label label, float baked)
    {
        float outline = label.Theme.Outline;
        foreach (var glyph in label.Arranged().Glyphs)
            if (glyph is { Picture: null, Character: > ' ' })
            {
                var (size, stroke) = LetterSize(glyph, baked, outline);
                Painter.Letter(glyph.Form != 0 ? glyph.Form : glyph.Character, glyph.Font, size, 0, 0);
                if (stroke > 0)
                    Painter.Letter(glyph.Form != 0 ? glyph.Form : glyph.Character, glyph.Font, size, 0, stroke);
            }
    }

    private static (int Size, int Stroke) LetterSize(in TextGlyph glyph, float baked, float outline)
    {
        float pixels = MathF.Min(glyph.Size * baked, MaxLetterPixels);
        return (Math.Max(4, (int)MathF.Round(pixels * 4)), outline > 0 ? Math.Max(2, (int)MathF.Round(pixels * outline * 4)) : 0);
    }

    private static int IconSize(Image image, in RectSpace plane, Rect area) =>
        IconSize((image.KeepAspect ? MathF.Min(area.Width, area.Height) : area.Height) * BakedScale(plane));

    /// <summary>
    /// Returns the size in pixels at which to paint an icon. It is limited, because an icon close to the camera can be many times as high as
    /// the screen.
    /// </summary>
    private static int IconSize(float pixels) => (int)Math.Clamp(MathF.Round(pixels), 4, Painter.MaxIconSize);

    private static (Region Region, int Width, int Height) PanelFor(Sprite sprite, in RectSpace plane, Rect area)
    {
        // Limit the size, because a health bar right in front of the camera can be many times as wide as the window.
        float max = 2 * MathF.Max(Screen.Width, Screen.Height), scale = MathF.Min(BakedScale(plane), max / MathF.Max(1, MathF.Max(area.Width, area.Height)));
        int width = Math.Max(1, (int)MathF.Round(area.Width * scale)), height = Math.Max(1, (int)MathF.Round(area.Height * scale));
        return (Painter.Panel(sprite, width, height, scale), width, height);
    }
}
