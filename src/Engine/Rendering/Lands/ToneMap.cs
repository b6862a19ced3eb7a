using System.Numerics;

namespace Engine;

/// <summary>
/// The blended colors of a terrain's regions, as a small image. It consists of one tile per tone, stacked vertically. Each texel has four bytes: the color, and
/// the tone's number as a fraction of <see cref="MaxNumber"/>.
/// </summary>
internal sealed class ToneMap
{
    /// <summary>Number of tones for the ground and liquids. The remaining tones are for light and haze.</summary>
    public const int Tones = (int)Tone.Stars + 1;

    /// <summary>Highest number of a tone that can be stored.</summary>
    public const int MaxNumber = 4;

    private const float Texel = 4;

    public ToneMap(Land usual, Terrain? terrain, Vector2 middle, Vector2 size)
    {
        var regions = terrain?.Regions ?? [];
        // Without regions, a single texel is enough.
        Width = regions.Count == 0 ? 1 : Math.Max(2, (int)(size.X / Texel));
        Length = regions.Count == 0 ? 1 : Math.Max(2, (int)(size.Y / Texel));
        Pixels = new byte[Width * Length * Tones * 4];
        Parallel.For(0, Length, z =>
        {
            Span<float> shares = stackalloc float[regions.Count + 1];
            shares[0] = 1;
            for (int x = 0; x < Width; x++)
            {
                var position = middle + new Vector2((x + 0.5f) / Width - 0.5f, (z + 0.5f) / Length - 0.5f) * size;
                terrain?.FindShares(position, shares);
                for (int tone = 0; tone < Tones; tone++)
                {
                    var color = usual[(Tone)tone] * shares[0];
                    for (int i = 1; i < shares.Length; i++)
                        if (shares[i] > 0)
                            color += regions[i - 1].land[(Tone)tone] * shares[i];
                    int at = ((tone * Length + z) * Width + x) * 4;
                    (Pixels[at], Pixels[at + 1], Pixels[at + 2], Pixels[at + 3]) = (Byte(color.X), Byte(color.Y), Byte(color.Z), Byte(color.W / MaxNumber));
                }
            }
        });

        static byte Byte(float value) => (byte)Math.Clamp(value * 255 + 0.5f, 0, 255);
    }

    public int Width { get; }

    public int Length { get; }

    public byte[] Pixels { get; }
}
