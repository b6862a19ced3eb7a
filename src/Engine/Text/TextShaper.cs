using System.Numerics;

namespace Engine;

/// <summary>Whoever draws texts knows the fonts of the computer, and the forms that letters take beside each other.</summary>
public interface ITextShaper
{
    /// <summary>The number of a font that has the letter; 0 = the game's own, also when none has it.</summary>
    int FontFor(int letter, FontWeight weight);

    /// <summary>Gives a piece of text its forms, in the order in which it is read.</summary>
    void Shape(ReadOnlySpan<int> letters, int font, FontWeight weight, bool isRightToLeft, List<ShapedSign> signs);
}

/// <summary>A form of one or more letters; measures are for a size of 1.</summary>
/// <param name="Form">What is drawn in place of the letter.</param>
/// <param name="Letter">The first of its letters, by its place in the piece.</param>
public readonly record struct ShapedSign(int Form, int Letter, float Advance, Vector2 Offset);
