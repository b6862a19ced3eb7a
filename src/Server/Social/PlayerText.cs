using System.Globalization;
using System.Text;

namespace Server;

/// <summary>Texts that players write and others see.</summary>
internal static class PlayerText
{
    private const int LongestName = 24;

    /// <summary>
    /// A player's name as the server hands it out. It also stands in the server's own texts, which may hold tags, so it can be none itself.
    /// </summary>
    public static string Name(string written)
    {
        var name = new StringBuilder();
        foreach (var character in written.EnumerateRunes())
            if (!IsInvisible(character) && character.Value is not ('<' or '>') && name.Length + character.Utf16SequenceLength <= LongestName)
                name.Append(character);
        string cleaned = name.ToString().Trim();
        return cleaned.Length == 0 ? "Player" : cleaned;
    }

    /// <summary>How names and searches are compared.</summary>
    public static string Folded(string text) => text.ToLowerInvariant();

    /// <summary>Something that can be seen.</summary>
    public static bool IsBlank(string text) => text.EnumerateRunes().All(character => Rune.IsWhiteSpace(character) || IsInvisible(character));

    /// <summary>Control characters, and those that turn the writing around for all that follows. Joiners belong to some scripts.</summary>
    private static bool IsInvisible(Rune character) => Rune.GetUnicodeCategory(character) switch
    {
        UnicodeCategory.Control or UnicodeCategory.LineSeparator or UnicodeCategory.ParagraphSeparator => true,
        UnicodeCategory.Format => character.Value is not (0x200C or 0x200D),
        _ => false,
    };
}
