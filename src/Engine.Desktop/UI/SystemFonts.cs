using System.Runtime.InteropServices;
using HarfBuzzSharp;
using SkiaSharp;
using Shapes = HarfBuzzSharp.Font;

namespace Engine.Desktop;

/// <summary>Uses the computer's fonts for letters that the game's own font lacks, and joins letters as their script requires.</summary>
internal sealed class SystemFonts : ITextShaper
{
    /// <summary>Number of the first glyph. Glyphs are numbered after all Unicode characters.</summary>
    public const int FirstForm = 0x110000;
    private const int Scale = 4096;

    private static readonly List<(SKTypeface Typeface, ushort Glyph)> forms = [];
    private readonly Dictionary<(SKTypeface, ushort), int> numbers = [];
    private readonly Dictionary<(int Letter, bool IsBold), int> fontOfLetter = [];
    private readonly List<SKTypeface> fallbacks = [];
    private readonly Dictionary<SKTypeface, Shapes> shapers = [];
    private readonly HashSet<int> missing = [];

    public static (SKTypeface Typeface, ushort Glyph) Form(int number) => forms[number - FirstForm];

    public int FontFor(int letter, FontWeight weight)
    {
        bool isBold = weight >= FontWeight.Bold;
        if (fontOfLetter.TryGetValue((letter, isBold), out int number))
            return number;
        int font = 0;
        if (Find(letter, isBold) is { } typeface)
        {
            if (!fallbacks.Contains(typeface))
                fallbacks.Add(typeface);
            font = fallbacks.IndexOf(typeface) + 1;
        }
        else if (missing.Add(letter < 0x3000 ? letter >> 8 : letter >> 13))
            Log.Warning($"No font on this computer has the character {char.ConvertFromUtf32(letter)} (U+{letter:X4}). Similar characters may be missing too.");
        return fontOfLetter[(letter, isBold)] = font;
    }

    public void Shape(ReadOnlySpan<int> letters, int font, FontWeight weight, bool isRightToLeft, List<ShapedGlyph> signs)
    {
        var typeface = font == 0 ? Painter.OwnTypeface(weight) : fallbacks[font - 1];
        using var text = new HarfBuzzSharp.Buffer();
        text.AddUtf32(letters);
        text.GuessSegmentProperties();
        text.Direction = isRightToLeft ? Direction.RightToLeft : Direction.LeftToRight;
        Shaper(typeface).Shape(text);
        var infos = text.GetGlyphInfoSpan();
        var places = text.GetGlyphPositionSpan();
        for (int i = 0; i < infos.Length; i++)
        {
            // The glyphs are in visual order, from left to right, but the layout needs them in reading order.
            int at = isRightToLeft ? infos.Length - 1 - i : i;
            var (info, place) = (infos[at], places[at]);
            signs.Add(new(
                NumberOf(typeface, (ushort)info.Codepoint), (int)info.Cluster, place.XAdvance / (float)Scale,
                new(place.XOffset / (float)Scale, place.YOffset / (float)Scale)));
        }
    }

    private int NumberOf(SKTypeface typeface, ushort glyph)
    {
        if (numbers.TryGetValue((typeface, glyph), out int number))
            return number;
        forms.Add((typeface, glyph));
        return numbers[(typeface, glyph)] = FirstForm + forms.Count - 1;
    }

    private SKTypeface? Find(int letter, bool isBold)
    {
        var fonts = SKFontManager.Default;
        var style = isBold ? SKFontStyle.Bold : SKFontStyle.Normal;
        // Prefer a font for emoji, because other fonts contain some of them without colors.
        const int firstPicture = 0x1F000;
        if (letter >= firstPicture && fonts.FontFamilies.FirstOrDefault(static name => name.Contains("Emoji")) is { } family
            && fonts.MatchFamily(family) is { } colored && Has(colored, letter))
            return fallbacks.Find(typeface => typeface.FamilyName == family) ?? colored;
        if (fallbacks.Find(typeface => typeface.FontStyle.Weight >= (int)SKFontStyleWeight.SemiBold == isBold && Has(typeface, letter)) is { } again)
            return again;
        // Not every system can find a font for a letter. In that case, search all fonts, starting with plain ones.
        return fonts.MatchCharacter(familyName: null, style, bcp47: null, letter) is { } match && Has(match, letter) ? match
            : fonts.FontFamilies
                .OrderBy(static name => (name.Contains("Mono") ? 2 : 0) + (name.Contains("Sans") ? 0 : 1))
                .Select(name => fonts.MatchFamily(name, style))
                .FirstOrDefault(typeface => typeface is not null && Has(typeface, letter));
    }

    private static bool Has(SKTypeface typeface, int letter)
    {
        using var font = new SKFont(typeface);
        return font.ContainsGlyph(letter);
    }

    private Shapes Shaper(SKTypeface typeface)
    {
        if (shapers.TryGetValue(typeface, out var font))
            return font;
        using var stream = typeface.OpenStream(out int index);
        byte[] file = new byte[stream.Length];
        stream.Read(file, file.Length);
        // The memory is never released, because the font is needed as long as the game runs.
        var memory = GCHandle.Alloc(file, GCHandleType.Pinned);
        var shaper = new Shapes(new Face(new Blob(memory.AddrOfPinnedObject(), file.Length, MemoryMode.ReadOnly), (uint)index));
        shaper.SetScale(Scale, Scale);
        return shapers[typeface] = shaper;
    }
}
