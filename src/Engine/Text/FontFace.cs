using System.Buffers.Binary;

namespace Engine;

public enum FontWeight : byte
{
    Regular,
    Medium,
    Bold,
    Black,
}

/// <summary>The metrics of a font, read from its file. They are enough to measure text; the shapes of the letters aren't loaded.</summary>
public sealed class FontFace
{
    private static readonly FontFace?[] faces = new FontFace?[4];
    private readonly Dictionary<int, ushort> glyphs = [];
    private readonly float[] advances;

    private FontFace(ReadOnlySpan<byte> file)
    {
        var head = Table(file, "head"u8);
        float unitsPerEm = U16(head, 18);
        var hhea = Table(file, "hhea"u8);
        Ascent = I16(hhea, 4) / unitsPerEm;
        Descent = -I16(hhea, 6) / unitsPerEm;
        int count = U16(hhea, 34);
        var hmtx = Table(file, "hmtx"u8);
        advances = new float[count];
        for (int i = 0; i < count; i++)
            advances[i] = U16(hmtx, i * 4) / unitsPerEm;
        ReadCharacters(Table(file, "cmap"u8));
    }

    /// <summary>Height above the baseline at a font size of 1.</summary>
    public float Ascent { get; }

    /// <summary>Depth below the baseline at a font size of 1, as a positive number.</summary>
    public float Descent { get; }

    public static FontFace Get(FontWeight weight) => faces[(int)weight] ??= new(File.ReadAllBytes(FileOf(weight)));

    public static string FileOf(FontWeight weight) => Path.Combine(AppContext.BaseDirectory, "fonts", $"Roboto-{weight}.ttf");

    public bool Has(int character) => glyphs.ContainsKey(character);

    /// <summary>Returns the distance to the next character at a font size of 1.</summary>
    public float Advance(int character)
    {
        int glyph = glyphs.GetValueOrDefault(character);
        return advances[Math.Min(glyph, advances.Length - 1)];
    }

    private void ReadCharacters(ReadOnlySpan<byte> cmap)
    {
        int tables = U16(cmap, 2);
        for (int i = 0; i < tables; i++)
        {
            var table = cmap[(int)U32(cmap, 8 + i * 8)..];
            switch (U16(table, 0))
            {
                case 4:
                    ReadSegments(table);
                    break;
                case 12:
                    uint groups = U32(table, 12);
                    for (int g = 0; g < groups; g++)
                    {
                        int at = 16 + g * 12;
                        uint first = U32(table, at), last = U32(table, at + 4), glyph = U32(table, at + 8);
                        for (uint c = first; c <= last; c++)
                            glyphs[(int)c] = (ushort)(glyph + c - first);
                    }
                    break;
            }
        }
    }

    private void ReadSegments(ReadOnlySpan<byte> table)
    {
        int doubled = U16(table, 6);
        for (int s = 0; s < doubled; s += 2)
        {
            int last = U16(table, 14 + s), first = U16(table, 16 + doubled + s);
            int delta = U16(table, 16 + doubled * 2 + s), offsetAt = 16 + doubled * 3 + s, offset = U16(table, offsetAt);
            for (int c = first; c <= last && c != 0xFFFF; c++)
            {
                int glyph = offset == 0 ? c : U16(table, offsetAt + offset + (c - first) * 2);
                if (glyph != 0)
                    glyphs[c] = (ushort)(glyph + delta);
            }
        }
    }

    private static ReadOnlySpan<byte> Table(ReadOnlySpan<byte> file, ReadOnlySpan<byte> tag)
    {
        int tables = U16(file, 4);
        for (int i = 0; i < tables; i++)
        {
            int at = 12 + i * 16;
            if (file.Slice(at, 4).SequenceEqual(tag))
                return file.Slice((int)U32(file, at + 8), (int)U32(file, at + 12));
        }
        throw new InvalidDataException("The font file doesn't contain a required table.");
    }

    private static ushort U16(ReadOnlySpan<byte> bytes, int at) => BinaryPrimitives.ReadUInt16BigEndian(bytes[at..]);

    private static short I16(ReadOnlySpan<byte> bytes, int at) => BinaryPrimitives.ReadInt16BigEndian(bytes[at..]);

    private static uint U32(ReadOnlySpan<byte> bytes, int at) => BinaryPrimitives.ReadUInt32BigEndian(bytes[at..]);
}
