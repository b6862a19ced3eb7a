using System.Globalization;

namespace Engine;

/// <summary>
/// Determines which parts of a text run from right to left, for example in Arabic.
/// The levels are the embedding levels of the Unicode bidirectional algorithm. Text with an odd level runs from right to left.
/// Control characters that force a direction are ignored.
/// </summary>
internal static class TextDirection
{
    private enum Kind : byte
    {
        Neutral,
        Left,
        Right,
        Number,
    }

    public static bool IsRightToLeft(int letter) =>
        letter is >= 0x0590 and < 0x0900 or >= 0xFB1D and < 0xFE00 or >= 0xFE70 and < 0xFEFF or >= 0x10800 and < 0x11000 or >= 0x1E800 and < 0x1F000;

    public static bool IsMark(int letter) =>
        letter >= 0x0300 && (letter is 0x200C or 0x200D or >= 0xFE00 and <= 0xFE0F
            || CharUnicodeInfo.GetUnicodeCategory(letter) is UnicodeCategory.NonSpacingMark or UnicodeCategory.SpacingCombiningMark
                or UnicodeCategory.EnclosingMark);

    /// <summary>Sets the levels of all characters, separately for each line of the text.</summary>
    public static void Resolve(List<TextGlyph> glyphs)
    {
        Span<Kind> kinds = glyphs.Count <= 512 ? stackalloc Kind[glyphs.Count] : new Kind[glyphs.Count];
        for (int i = 0; i < kinds.Length; i++)
            kinds[i] = KindOf(glyphs[i]);
        for (int start = 0; start < kinds.Length;)
        {
            int end = start;
            while (end < kinds.Length && glyphs[end] is not { Character: '\n', Picture: null })
                end++;
            Resolve(glyphs, kinds[start..end], start);
            start = end + 1;
        }
    }

    private static void Resolve(List<TextGlyph> glyphs, Span<Kind> kinds, int start)
    {
        byte baseLevel = 0;
        foreach (var kind in kinds)
            if (kind is Kind.Left or Kind.Right)
            {
                baseLevel = (byte)(kind == Kind.Right ? 1 : 0);
                break;
            }
        byte left = (byte)(baseLevel * 2);
        // Treat "12:30" and "-20%" as one number each.
        for (int i = 0; i < kinds.Length; i++)
            if (kinds[i] == Kind.Neutral
                && IsInNumber(glyphs[start + i].Character, i > 0 && kinds[i - 1] == Kind.Number, i + 1 < kinds.Length && kinds[i + 1] == Kind.Number))
                kinds[i] = Kind.Number;

        bool isRight = baseLevel == 1;
        for (int i = 0; i < kinds.Length; i++)
        {
            if (kinds[i] == Kind.Neutral)
            {
                int end = i;
                while (end < kinds.Length && kinds[end] == Kind.Neutral)
                    end++;
                bool nextIsRight = end == kinds.Length ? baseLevel == 1 : kinds[end] == Kind.Right || kinds[end] == Kind.Number && isRight;
                byte level = isRight != nextIsRight ? baseLevel : isRight ? (byte)1 : left;
                for (; i < end; i++)
                    Set(i, level);
                i--;
                continue;
            }
            if (kinds[i] != Kind.Number)
                isRight = kinds[i] == Kind.Right;
            Set(i, kinds[i] == Kind.Right ? (byte)1 : kinds[i] == Kind.Number && isRight ? (byte)2 : left);
        }

        void Set(int i, byte level)
        {
            var glyph = glyphs[start + i];
            glyph.Level = level;
            if (level % 2 == 1)
                glyph.Character = Mirrored(glyph.Character);
            glyphs[start + i] = glyph;
        }
    }

    /// <summary>Fills <paramref name="order"/> with the indexes of a line's characters, in the order in which they appear from left to right.</summary>
    public static void Order(List<TextGlyph> glyphs, int start, int end, List<int> order)
    {
        order.Clear();
        int highest = 0;
        for (int i = start; i < end; i++)
        {
            order.Add(i);
            highest = Math.Max(highest, glyphs[i].Level);
        }
        for (int level = highest; level > 0; level--)
            for (int i = 0; i < order.Count; i++)
            {
                int from = i;
                while (i < order.Count && glyphs[order[i]].Level >= level)
                    i++;
                order.Reverse(from, i - from);
            }
    }

    private static Kind KindOf(in TextGlyph glyph)
    {
        int c = glyph.Character;
        if (glyph.Picture is not null || c < '0')
            return Kind.Neutral;
        if (c is <= '9' or >= 0x0660 and <= 0x066C or >= 0x06F0 and <= 0x06F9)
            return Kind.Number;
        if (IsRightToLeft(c))
            return Kind.Right;
        return c > 0xFFFF || char.IsLetter((char)c) || IsMark(c) ? Kind.Left : Kind.Neutral;
    }

    private static bool IsInNumber(int c, bool isAfter, bool isBefore) =>
        c is '.' or ',' or ':' or '/' ? isAfter && isBefore : c is '%' or '$' or '€' or '+' or '-' or '#' && (isAfter || isBefore);

    private static int Mirrored(int c) => c switch
    {
        '(' => ')',
        ')' => '(',
        '[' => ']',
        ']' => '[',
        '{' => '}',
        '}' => '{',
        '<' => '>',
        '>' => '<',
        '«' => '»',
        '»' => '«',
        _ => c,
    };
}
