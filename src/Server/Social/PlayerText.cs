using System.Globalization;
using System.Text;

namespace Server;

/// <summary>Cleans and compares texts that players write and others see.</summary>
internal static class PlayerText
{
    private const int MaxNameLength = 24;

    /// <summary>
    /// Returns a player's name as shown to others, without tags or invisible characters. The server also inserts names into its own texts,
    /// where tags would take effect.
    /// </summary>
    public static string Name(string text)
    {
        var name = new StringBuilder();
        foreach (var character in text.EnumerateRunes())
            if (!IsInvisible(character) && character.Value is not ('<' or '>') && name.Length + character.Utf16SequenceLength <= MaxNameLength)
                name.Append(character);
        string cleaned = name.ToString().Trim();
        return cleaned.Length == 0 ? "Player" : cleaned;
    }

    /// <summary>Returns a text in lowercase, so that names and searches can be compared.</summary>
    public static string Folded(string text) => text.ToLowerInvariant();

    /// <summary>Returns whether the text has no visible characters.</summary>
    public static bool IsBlank(string text) => text.EnumerateRunes().All(character => Rune.IsWhiteSpace(character) || IsInvisible(character));

    /// <summary>
    /// Returns whether the character is a control character or an invisible one that could reverse the text after it. Joiners are allowed,
    /// because some scripts need them.
    /// </summary>
    private static bool IsInvisible(Rune character) => Rune.GetUnicodeCategory(character) switch
    {
        UnicodeCategory.Control or UnicodeCategory.LineSeparator or UnicodeCategory.ParagraphSeparator => true,
        UnicodeCategory.Format => character.Value is not (0x200C or 0x200D),
        _ => false,
    };
}
