using System.Numerics;

namespace Game.Tests;

/// <summary>The texts that can be read on the screen, without what masks and later pictures hide.</summary>
internal sealed class SeenTexts
{
    private readonly List<(string Words, Rect Ink)> texts = [];

    private SeenTexts()
    {
        foreach (var sheet in Scene.FindAll<Canvas>()
            .Where(static sheet => sheet.Visible && sheet.Kind != CanvasKind.World && sheet.Transform.Parent?.Object.GetInParents<Canvas>() is null)
            .OrderBy(static sheet => sheet.Order).ThenBy(static sheet => sheet.Sorting))
            Read(sheet.Transform, new(0, 0, Screen.Width, Screen.Height), 1);
    }

    /// <summary>Two that are printed over each other; empty if nothing is.</summary>
    public static string FindClash()
    {
        var texts = new SeenTexts().texts;
        for (int i = 0; i < texts.Count; i++)
            for (int j = i + 1; j < texts.Count; j++)
                if (Size(Common(texts[i].Ink, texts[j].Ink)) > 0.05f * MathF.Min(Size(texts[i].Ink), Size(texts[j].Ink)))
                    return $"{texts[i].Words} | {texts[j].Words}";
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
        if (part.Object.Get<Image>() is { Enabled: true } face && face.Color.A * alpha > 0.85f && (face.Sprite is null || face.Panel.Length > 0))
            texts.RemoveAll(text => Size(Common(text.Ink, Common(rect.ScreenArea, window))) > 0.8f * Size(text.Ink));
        if (part.Object.Get<Label>() is { Enabled: true } label && label.Alpha * alpha > 0.1f && Common(Ink(label), window) is { Width: > 0, Height: > 0 } ink)
            texts.Add((RichText.Strip(label.Text), ink));
        foreach (var child in part.Children)
            Read(child, window, alpha);
    }

    private static Rect Ink(Label label)
    {
        var corner = new Vector2(label.Rect.Area.X, label.Rect.Area.Max.Y);
        return Rect.Around(
        [
            .. label.Arranged().Glyphs.Where(static sign => !char.IsWhiteSpace((char)sign.Character)).SelectMany(static sign => new Vector2[]
            {
                new(sign.X, sign.Y), new(sign.X + sign.Advance, sign.Y + sign.Size * 0.68f),
            }).Select(place => label.Rect.ToScreen(corner + place)),
        ]);
    }

    private static Rect Common(Rect a, Rect b)
    {
        var min = Vector2.Max(a.Min, b.Min);
        return Rect.Between(min, Vector2.Max(min, Vector2.Min(a.Max, b.Max)));
    }

    private static float Size(Rect area) => area.Width * area.Height;
}
