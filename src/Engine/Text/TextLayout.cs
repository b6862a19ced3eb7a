using System.Globalization;
using System.Numerics;
using System.Runtime.InteropServices;
using System.Text;

namespace Engine;

/// <summary>What happens to text that doesn't fit into its rectangle.</summary>
public enum TextOverflow : byte
{
    /// <summary>The text extends beyond the edge.</summary>
    Visible,

    /// <summary>The text is cut off and ends with "…".</summary>
    Dots,
}

public enum TextAlign : byte
{
    Center,
    TopLeft,
    Top,
    TopRight,
    Left,
    Right,
    BottomLeft,
    Bottom,
    BottomRight,
}

/// <summary>Settings for arranging a text.</summary>
public record struct TextSettings(float Size, FontWeight Font)
{
    public float LetterSpacing { get; set; }

    /// <summary>Factor for the font's line spacing.</summary>
    public float LineSpacing { get; set; } = 1;

    public bool Wrap { get; set; }

    public TextOverflow Overflow { get; set; }

    public TextAlign Align { get; set; } = TextAlign.TopLeft;

    /// <summary>Whether tags are applied. If not, they are shown as text.</summary>
    public bool RichText { get; set; } = true;

    /// <summary>Factor for font sizes set by tags, except percentages.</summary>
    public float TagScale { get; set; } = 1;
}

/// <summary>A character with its position: the left end on the baseline, relative to the upper left corner of the box, with y pointing up.</summary>
public struct TextGlyph
{
    public int Character;
    public float X, Y, Size, Advance;
    public FontWeight Font;
    public bool HasColor, StruckThrough;
    public Color Color;

    /// <summary>Name of an inline icon that replaces the character, or null.</summary>
    public string? Picture;

    /// <summary>Glyph that the shaper has chosen for the character, or 0 for the character's normal glyph.</summary>
    public int Form;

    internal Vector2 Offset;

    /// <summary>Number of characters in the text up to and including this one.</summary>
    internal int End;

    /// <summary>Embedding level, set by <see cref="TextDirection"/>. If it is odd, the text runs from right to left.</summary>
    internal byte Level;

    internal readonly bool IsSpace => Picture is null && Character is ' ' or '\u00A0' or '\t';

    internal readonly bool AllowsBreakAfter => Picture is null && Character is ' ' or '\t' or '-' or >= 0x2E80 and < 0xFB00;
}

/// <summary>
/// A text broken into lines, with the position of each character.
/// Supported tags: color, size, b, s, br and sprite. They can be nested and don't have to be closed. Unknown tags are shown as text.
/// </summary>
public sealed class TextLayout
{
    /// <summary>Size of inline icons relative to the font size.</summary>
    private const float PictureScale = 1.15f;
    private readonly List<TextGlyph> glyphs = [];
    private readonly List<Line> lines = [];
    private readonly List<Tag> openTags = [];
    private readonly List<int> order = [];

    /// <summary>Whether the text contains combining marks, or letters that the game's own font doesn't have. They have to be shaped.</summary>
    private bool needsShaping;

    /// <summary>Provides letters that the game's own font doesn't have. If null, they appear as boxes.</summary>
    public static ITextShaper? Shaper { get; set; }

    private struct Line
    {
        public int Start, End;
        public float Width, Ascent, Height;
    }

    private readonly record struct Tag(char Kind, Color Color, float Size);

    public IReadOnlyList<TextGlyph> Glyphs => glyphs;

    public int LineCount => lines.Count;

    /// <summary>Size of the arranged text.</summary>
    public Vector2 Size { get; private set; }

    /// <summary>Arranges a text in a box. Pass an infinite size to measure the text.</summary>
    public void Arrange(string text, in TextSettings settings, Vector2 box)
    {
        Read(text, settings);
        if (needsShaping)
        {
            TextDirection.Resolve(glyphs);
            Shape(settings);
        }
        BreakLines(settings, box.X);
        if (settings.Overflow == TextOverflow.Dots)
            Cut(settings, box);
        Place(settings, box);
    }

    /// <summary>Returns the cursor's distance from the left edge of the box when this number of characters is before it. Only for text without tags.</summary>
    internal float CursorAt(int characters)
    {
        float position = 0;
        for (int i = 0; i < glyphs.Count; i++)
        {
            var glyph = glyphs[i];
            bool isBefore = glyph.End <= characters;
            if (isBefore || i == 0)
                position = glyph.X - glyph.Offset.X + (isBefore == (glyph.Level % 2 == 0) ? glyph.Advance : 0);
        }
        return position;
    }

    /// <summary>Returns the cursor position nearest to a distance from the left edge, as the number of characters before the cursor.</summary>
    internal int CharactersBefore(float position)
    {
        int nearest = 0;
        foreach (var glyph in glyphs)
            if (MathF.Abs(CursorAt(glyph.End) - position) < MathF.Abs(CursorAt(nearest) - position))
                nearest = glyph.End;
        return nearest;
    }

    /// <summary>Shown for half a surrogate pair, which remains when a text is cut in the middle of an emoji.</summary>
    private const int ReplacementCharacter = 0xFFFD;

    private void Read(string text, in TextSettings settings)
    {
        glyphs.Clear();
        openTags.Clear();
        needsShaping = false;
        for (int i = 0; i < text.Length; i++)
        {
            char c = text[i];
            if (c == '<' && settings.RichText && RichText.TryReadTag(text, i, out var tag))
            {
                i = tag.End - 1;
                Apply(tag, settings);
                continue;
            }
            // Skip invisible control characters.
            if (c is '\r' or '\u200B' or '\u200E' or '\u200F' or '\u061C' or (>= '\u202A' and <= '\u202E') or (>= '\u2060' and <= '\u2069') or '\uFEFF')
                continue;
            int character = c;
            // Show "->" as an arrow.
            if (c == '-' && i + 1 < text.Length && text[i + 1] == '>' && settings.RichText)
            {
                character = '›';
                i++;
            }
            // Replace the narrow space in French numbers, which the game's own font doesn't have.
            else if (c == '\u202F')
                character = '\u00A0';
            else if (char.IsHighSurrogate(c) && i + 1 < text.Length && char.IsLowSurrogate(text[i + 1]))
                character = char.ConvertToUtf32(c, text[++i]);
            else if (char.IsSurrogate(c))
                character = ReplacementCharacter;
            Add(character, picture: null, default, settings);
            CollectionsMarshal.AsSpan(glyphs)[^1].End = i + 1;
        }
    }

    private void Apply(in RichText.Tag tag, in TextSettings settings)
    {
        switch (tag.Kind)
        {
            case 'n':
                Add('\n', picture: null, default, settings);
                return;
            case 'p':
                Add(0, tag.Name, tag.Color, settings);
                return;
        }
        if (!tag.Closes)
        {
            openTags.Add(new(tag.Kind, tag.Color ?? default, tag.Size * (tag.Relative ? settings.Size : settings.TagScale)));
            return;
        }
        for (int i = openTags.Count - 1; i >= 0; i--)
            if (openTags[i].Kind == tag.Kind)
            {
                openTags.RemoveAt(i);
                return;
            }
    }

    private void Add(int character, string? picture, Color? ownColor, in TextSettings settings)
    {
        var glyph = new TextGlyph { Character = character, Picture = picture, Size = settings.Size, Font = settings.Font };
        foreach (var tag in openTags)
            switch (tag.Kind)
            {
                case 'c':
                    glyph.HasColor = picture is null;
                    glyph.Color = tag.Color;
                    break;
                case 'z':
                    glyph.Size = tag.Size;
                    break;
                case 'b':
                    glyph.Font = settings.Font >= FontWeight.Bold ? FontWeight.Black : FontWeight.Bold;
                    break;
                case 's':
                    glyph.StruckThrough = true;
                    break;
            }
        if (ownColor is { } color)
        {
            glyph.HasColor = true;
            glyph.Color = color;
        }
        // Most texts consist of Latin letters, which the font always has. Skip the check for them.
        needsShaping |= character >= 0x0300 && (character < 0x0370 || !FontFace.Get(glyph.Font).Has(character));
        glyph.Advance = character == '\n' ? 0
            : (picture is not null ? PictureScale : FontFace.Get(glyph.Font).Advance(character)) * glyph.Size + settings.LetterSpacing;
        glyphs.Add(glyph);
    }

    /// <summary>
    /// Lets the shaper choose the glyphs. Characters with the same font are shaped together, so that letters join and marks are placed correctly.
    /// </summary>
    private void Shape(in TextSettings settings)
    {
        if (Shaper is not { } shaper)
            return;
        List<TextGlyph> shaped = new(glyphs.Count);
        List<int> letters = [];
        List<ShapedGlyph> signs = [];
        for (int start = 0; start < glyphs.Count;)
        {
            var first = glyphs[start];
            int font = FontOf(first, 0), end = start + 1;
            bool hasMarks = TextDirection.IsMark(first.Character);
            for (; end < glyphs.Count; end++)
            {
                var next = glyphs[end];
                if (next.Picture is not null != first.Picture is not null || next.Character == '\n' || first.Character == '\n'
                    || (next.Font, next.Size, next.Level) != (first.Font, first.Size, first.Level) || FontOf(next, font) != font)
                    break;
                hasMarks |= TextDirection.IsMark(next.Character);
            }
            if (first.Picture is not null || font == 0 && !hasMarks)
                shaped.AddRange(glyphs.GetRange(start, end - start));
            else
            {
                letters.Clear();
                signs.Clear();
                for (int i = start; i < end; i++)
                    letters.Add(glyphs[i].Character);
                bool isRightToLeft = first.Level % 2 == 1;
                shaper.Shape(CollectionsMarshal.AsSpan(letters), font, first.Font, isRightToLeft, signs);
                foreach (var sign in signs)
                    // Letters that join have no extra spacing.
                    shaped.Add(glyphs[start + sign.Letter] with
                    {
                        Form = sign.Form,
                        Offset = sign.Offset * first.Size,
                        Advance = sign.Advance * first.Size + (isRightToLeft || sign.Advance == 0 ? 0 : settings.LetterSpacing),
                    });
            }
            start = end;
        }
        glyphs.Clear();
        glyphs.AddRange(shaped);

        int FontOf(in TextGlyph glyph, int before) =>
            glyph.Picture is not null || glyph.Character == '\n' ? 0
            : TextDirection.IsMark(glyph.Character) ? before
            : FontFace.Get(glyph.Font).Has(glyph.Character) ? 0
            : shaper.FontFor(glyph.Character, glyph.Font);
    }

    private void BreakLines(in TextSettings settings, float width)
    {
        lines.Clear();
        int start = 0, lastBreak = -1;
        float x = 0;
        for (int i = 0; i < glyphs.Count; i++)
        {
            var glyph = glyphs[i];
            if (glyph is { Character: '\n', Picture: null })
            {
                AddLine(start, i, settings);
                start = i + 1;
                lastBreak = -1;
                x = 0;
                continue;
            }
            x += glyph.Advance;
            // Spaces may extend beyond the edge. The tolerance keeps text from wrapping in a box of exactly its measured width.
            if (settings.Wrap && x - settings.LetterSpacing > width + 0.01f && i > start && !glyph.IsSpace)
            {
                int next = lastBreak >= start ? lastBreak + 1 : i;
                AddLine(start, next, settings);
                start = next;
                lastBreak = -1;
                x = 0;
                for (int k = next; k <= i; k++)
                {
                    x += glyphs[k].Advance;
                    if (k < i && MayBreakAfter(k))
                        lastBreak = k;
                }
            }
            if (MayBreakAfter(i))
                lastBreak = i;
        }
        AddLine(start, glyphs.Count, settings);

        // Keep an icon and the number after it together, as in prices.
        bool MayBreakAfter(int i) => glyphs[i].AllowsBreakAfter
            && !(i > 0 && i + 1 < glyphs.Count && glyphs[i].IsSpace && glyphs[i - 1].Picture is not null
                && glyphs[i + 1] is { Picture: null, Character: >= '0' and <= '9' });
    }

    private void AddLine(int start, int end, in TextSettings settings)
    {
        var line = new Line { Start = start, End = end };
        int last = end;
        while (last > start && glyphs[last - 1].IsSpace && settings.Wrap)
            last--;
        float size = start == end ? settings.Size : 0;
        for (int i = start; i < end; i++)
        {
            if (i < last)
                line.Width += glyphs[i].Advance;
            size = MathF.Max(size, glyphs[i].Size);
        }
        if (last > start)
            line.Width -= settings.LetterSpacing;
        var face = FontFace.Get(settings.Font);
        line.Ascent = face.Ascent * size;
        line.Height = (face.Ascent + face.Descent) * size * settings.LineSpacing;
        lines.Add(line);
    }

    private void Cut(in TextSettings settings, Vector2 box)
    {
        float height = 0;
        for (int i = 0; i < lines.Count; i++)
        {
            height += lines[i].Height;
            bool isLast = i == lines.Count - 1;
            bool nextFits = isLast || height + lines[i + 1].Height <= box.Y + 0.01f;
            bool tooWide = lines[i].Width > box.X + 0.01f;
            if (nextFits && !tooWide)
                continue;
            var line = lines[i];
            float dots = FontFace.Get(settings.Font).Advance('…') * settings.Size;
            int end = line.End;
            float width = line.Width;
            while (end > line.Start && width + dots > box.X)
                width -= glyphs[--end].Advance;
            while (end > line.Start && glyphs[end - 1].IsSpace)
                width -= glyphs[--end].Advance;
            var last = end > line.Start ? glyphs[end - 1] : new TextGlyph { Size = settings.Size, Font = settings.Font };
            glyphs.Insert(
                end, last with { Character = '…', Form = 0, Offset = default, Picture = null, Advance = dots, Size = settings.Size, Font = settings.Font });
            if (nextFits)
            {
                // Only this line is too wide. Remove its end and keep the other lines.
                int removed = line.End - end;
                glyphs.RemoveRange(end + 1, removed);
                line.End = end + 1;
                line.Width = width + dots;
                lines[i] = line;
                for (int k = i + 1; k < lines.Count; k++)
                    lines[k] = lines[k] with { Start = lines[k].Start + 1 - removed, End = lines[k].End + 1 - removed };
                continue;
            }
            glyphs.RemoveRange(end + 1, glyphs.Count - end - 1);
            line.End = end + 1;
            line.Width = width + dots;
            lines[i] = line;
            lines.RemoveRange(i + 1, lines.Count - i - 1);
            return;
        }
    }

    private void Place(in TextSettings settings, Vector2 box)
    {
        float width = 0, height = 0;
        foreach (var line in lines)
        {
            width = MathF.Max(width, line.Width);
            height += line.Height;
        }
        Size = glyphs.Count == 0 ? new(0, height) : new(width, height);
        if (float.IsInfinity(box.X) || float.IsInfinity(box.Y))
            box = Size;
        float offsetY = settings.Align switch
        {
            TextAlign.TopLeft or TextAlign.Top or TextAlign.TopRight => 0,
            TextAlign.BottomLeft or TextAlign.Bottom or TextAlign.BottomRight => 1,
            _ => 0.5f,
        } * (box.Y - height);
        float alignShare = settings.Align switch
        {
            TextAlign.TopLeft or TextAlign.Left or TextAlign.BottomLeft => 0,
            TextAlign.TopRight or TextAlign.Right or TextAlign.BottomRight => 1,
            _ => 0.5f,
        };
        foreach (var line in lines)
        {
            float x = (box.X - line.Width) * alignShare, baseLine = -offsetY - line.Ascent;
            if (needsShaping)
                TextDirection.Order(glyphs, line.Start, line.End, order);
            for (int i = line.Start; i < line.End; i++)
            {
                int at = needsShaping ? order[i - line.Start] : i;
                var glyph = glyphs[at];
                (glyph.X, glyph.Y) = (x + glyph.Offset.X, baseLine + glyph.Offset.Y);
                glyphs[at] = glyph;
                x += glyph.Advance;
            }
            offsetY += line.Height;
        }
    }
}

/// <summary>Reads tags in texts and removes them.</summary>
public static class RichText
{
    internal struct Tag
    {
        /// <summary>c for color, z for size, b for bold, s for strikethrough, n for a line break, p for an inline icon.</summary>
        public char Kind;
        public bool Closes, Relative;
        public Color? Color;
        public float Size;
        public string? Name;
        public int End;
    }

    /// <summary>
    /// Returns the text with its tags and arrows disabled, so that they are shown as they were written. Use this for everything that other players write.
    /// </summary>
    public static string Literal(string text) => text.Replace("<", "<\u200B").Replace("->", "-\u200B>");

    /// <summary>Returns the text without tags. Inline icons are removed, and line breaks are kept.</summary>
    public static string Strip(string text)
    {
        if (!text.Contains('<'))
            return text;
        var plain = new StringBuilder(text.Length);
        for (int i = 0; i < text.Length; i++)
            if (text[i] == '<' && TryReadTag(text, i, out var tag))
            {
                if (tag.Kind == 'n')
                    plain.Append('\n');
                i = tag.End - 1;
            }
            else if (text[i] != '\u200B')
                plain.Append(text[i]);
        return plain.ToString();
    }

    internal static bool TryReadTag(string text, int at, out Tag tag)
    {
        tag = default;
        int end = text.IndexOf('>', at);
        if (end < 0 || end - at > 80)
            return false;
        var inner = text.AsSpan(at + 1, end - at - 1).Trim();
        tag.End = end + 1;
        if (inner.Length > 0 && inner[0] == '/')
        {
            tag.Closes = true;
            inner = inner[1..];
        }
        int nameEnd = inner.IndexOfAny('=', ' ', '/');
        var name = nameEnd < 0 ? inner : inner[..nameEnd];
        var rest = nameEnd < 0 ? default : inner[nameEnd..];
        switch (name)
        {
            case "b" or "s":
                tag.Kind = name[0];
                return rest.IsEmpty;
            case "br":
                tag.Kind = 'n';
                return true;
            case "color":
                tag.Kind = 'c';
                if (tag.Closes)
                    return true;
                tag.Color = ColorOf(Value(rest, ""));
                return tag.Color is not null;
            case "size":
                tag.Kind = 'z';
                if (tag.Closes)
                    return true;
                var size = Value(rest, "");
                if (size is [.., '%'])
                {
                    tag.Relative = true;
                    size = size[..^1];
                }
                if (!float.TryParse(size, NumberStyles.Float, CultureInfo.InvariantCulture, out tag.Size) || tag.Size <= 0 || tag.Size > 2000)
                    return false;
                if (tag.Relative)
                    tag.Size /= 100;
                return true;
            case "sprite":
                tag.Kind = 'p';
                var picture = Value(rest, "name");
                if (picture.IsEmpty)
                    picture = Value(rest, "index");
                if (picture.IsEmpty)
                    picture = Value(rest, "");
                tag.Name = picture.ToString();
                tag.Color = ColorOf(Value(rest, "color"));
                return !picture.IsEmpty;
            default:
                return false;
        }
    }

    /// <summary>Returns the value after "key=", or after the leading "=" if the key is empty. Quotes are removed.</summary>
    private static ReadOnlySpan<char> Value(ReadOnlySpan<char> text, ReadOnlySpan<char> key)
    {
        int at = 0;
        if (key.IsEmpty)
        {
            if (text.IsEmpty || text[0] != '=')
                return default;
        }
        else
        {
            at = text.IndexOf(key);
            if (at < 0 || at + key.Length >= text.Length || text[at + key.Length] != '=')
                return default;
            at += key.Length;
        }
        text = text[(at + 1)..].TrimStart();
        if (text is ['"' or '\'', ..])
        {
            int close = text[1..].IndexOf(text[0]);
            return close < 0 ? default : text.Slice(1, close);
        }
        int end = text.IndexOf(' ');
        return end < 0 ? text : text[..end];
    }

    private static Color? ColorOf(ReadOnlySpan<char> text) => text switch
    {
        "" => null,
        "red" or "green" or "orange" or "white" or "yellow" => Theme.Current.Color(text.ToString()),
        _ => text[0] == '#' && Color.TryParse(text.ToString(), out var color) ? color : null,
    };
}
