using System.Numerics;

namespace Game.Tests;

/// <summary>The visible texts on the screen. Texts that are hidden by masks or covered by images are left out.</summary>
internal sealed class VisibleTexts
{
    private readonly List<(string Text, Rect Bounds)> texts = [];

    private VisibleTexts()
    {
        foreach (var canvas in Scene.FindAll<Canvas>()
            .Where(static canvas => canvas.Visible && canvas.Kind != CanvasKind.World && canvas.Transform.Parent?.Object.GetInParents<Canvas>() is null)
            .OrderBy(static canvas => canvas.Order).ThenBy(static canvas => canvas.Sorting))
            Read(canvas.Transform, new(0, 0, Screen.Width, Screen.Height), 1);
    }

    /// <summary>Returns two texts that overlap, or an empty string if there are none.</summary>
    public static string FindOverlap()
    {
        var texts = new VisibleTexts().texts;
        for (int i = 0; i < texts.Count; i++)
            for (int j = i + 1; j < texts.Count; j++)
                if (Size(Common(texts[i].Bounds, texts[j].Bounds)) > 0.05f * MathF.Min(Size(texts[i].Bounds), Size(texts[j].Bounds)))
                    return $"{texts[i].Text} | {texts[j].Text}";
        return "";
    }

    private void Read(Transform part, Rect window, float alpha)
    {
        if (!part.Object.ActiveInHierarchy || part is not RectTransform { Scale: { X: not 0, Y: not 0 } } rect)
            return;
        alpha *= part.Object.Get<CanvasGroup>() is { Enabled: true } group ? group.Alpha : 1;
        if (alpha < 0.1f)
            return;
        if (part.Object.Get<Mask>() is { Enabled: true })
            window = Common(window, rect.ScreenArea);
        if (part.Object.Get<Image>() is { Enabled: true } image && image.Color.A * alpha > 0.85f && (image.Sprite is null || image.Panel.Length > 0))
            texts.RemoveAll(text => Size(Common(text.Bounds, Common(rect.ScreenArea, window))) > 0.8f * Size(text.Bounds));
        if (part.Object.Get<Label>() is { Enabled: true } label && label.Alpha * alpha > 0.1f
            && Common(Bounds(label), window) is { Width: > 0, Height: > 0 } area)
            texts.Add((RichText.Strip(label.Text), area));
        foreach (var child in part.Children)
            Read(child, window, alpha);
    }

    private static Rect Bounds(Label label)
    {
        var corner = new Vector2(label.Rect.Area.X, label.Rect.Area.Max.Y);
        return Rect.Around(
        [
            .. label.Arranged().Glyphs.Where(static glyph => !char.IsWhiteSpace((char)glyph.Character)).SelectMany(static glyph => new Vector2[]
            {
                new(glyph.X, glyph.Y), new(glyph.X + glyph.Advance, glyph.Y + glyph.Size * 0.68f),
            }).Select(position => label.Rect.ToScreen(corner + position)),
        ]);
    }

    private static Rect Common(Rect a, Rect b)
    {
        var min = Vector2.Max(a.Min, b.Min);
        return Rect.Between(min, Vector2.Max(min, Vector2.Min(a.Max, b.Max)));
    }

    private static float Size(Rect area) => area.Width * area.Height;
}
