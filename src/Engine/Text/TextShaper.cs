using System.Numerics;

namespace Engine;

/// <summary>
/// Provides letters from the fonts of the computer, and chooses the right glyphs for letters that join. Implemented by the code that draws texts.
/// </summary>
public interface ITextShaper
{
    /// <summary>Returns the number of a font that has the letter, or 0 (the game's own font) if there is none.</summary>
    int FontFor(int letter, FontWeight weight);

    /// <summary>Adds the glyphs for a piece of text to <paramref name="signs"/>. The letters are given in reading order.</summary>
    void Shape(ReadOnlySpan<int> letters, int font, FontWeight weight, bool isRightToLeft, List<ShapedGlyph> signs);
}

/// <summary>A glyph for one or more letters. The measurements are for a font size of 1.</summary>
/// <param name="Form">The glyph to draw instead of the letters.</param>
/// <param name="Letter">Index of the first of these letters in the piece of text.</param>
public readonly record struct ShapedGlyph(int Form, int Letter, float Advance, Vector2 Offset);
