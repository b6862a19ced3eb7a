using System.Numerics;

namespace Game;

/// <summary>On a text with pictures of currencies: whoever touches one reads what it is and where it comes from.</summary>
public sealed partial class ExplainedPrices : Component, IClickHandler
{
    void IClickHandler.Clicked(PointerEvent e)
    {
        var label = Get<Label>()!;
        var area = label.Rect.Area;
        var place = label.Rect.FromScreen(e.Position) - new Vector2(area.X, area.Y + area.Height);
        string? touched = null;
        // The amount behind a picture belongs to it.
        foreach (var glyph in label.Arranged().Glyphs)
            if (glyph.Picture is not null && glyph.X <= place.X && place.Y > glyph.Y - glyph.Size / 2 && place.Y < glyph.Y + glyph.Size
                && ST.CurrencyManager.GetCurrencyOfTag(glyph.Picture) is { } currency)
                touched = $"{ST.CurrencyManager.GetCurrencyName(currency, 1)}, {ST.CurrencyManager.GetCurrencyDesc(currency)}";
        if (touched is null)
            return;
        ST.AudioManager.PlaySound("ButtonPositive");
        ST.UIManager.BubbleNotification(Transform, touched, targetType: TutorialTargetType.RectTransformSSOverlay);
    }
}
