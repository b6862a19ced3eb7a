using System.Numerics;

namespace Game;

/// <summary>Explains currencies in a label: a click on a currency icon shows what the currency is and where to get it.</summary>
public sealed class ExplainedPrices : Component, IClickHandler
{
    void IClickHandler.Clicked(PointerEvent e)
    {
        var label = Get<Label>()!;
        var area = label.Rect.Area;
        var position = label.Rect.FromScreen(e.Position) - new Vector2(area.X, area.Y + area.Height);
        string? explanation = null;
        // The amount to the right of an icon counts as part of the icon.
        foreach (var glyph in label.Arranged().Glyphs)
            if (glyph.Picture is not null && glyph.X <= position.X && position.Y > glyph.Y - glyph.Size / 2 && position.Y < glyph.Y + glyph.Size
                && ST.CurrencyManager.GetCurrencyOfTag(glyph.Picture) is { } currency)
                explanation = ST.CurrencyManager.GetExplanation(currency);
        if (explanation is null)
            return;
        ST.AudioManager.PlaySound("ButtonPositive");
        ST.UIManager.BubbleNotification(Transform, explanation);
    }
}
