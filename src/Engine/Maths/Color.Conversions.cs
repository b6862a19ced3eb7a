using System.Globalization;

namespace Engine;

public readonly partial record struct Color
{
    /// <summary>Interpolates between two colors. <paramref name="share"/> is clamped to the range from 0 (first color) to 1 (second color).</summary>
    public static Color Lerp(Color a, Color b, float share)
    {
        share = Maths.Clamp01(share);
        return new(a.R + (b.R - a.R) * share, a.G + (b.G - a.G) * share, a.B + (b.B - a.B) * share, a.A + (b.A - a.A) * share);
    }

    public static Color operator *(Color a, Color b) => new(a.R * b.R, a.G * b.G, a.B * b.B, a.A * b.A);

    public static Color operator *(Color a, float factor) => new(a.R * factor, a.G * factor, a.B * factor, a.A * factor);

    /// <summary>Returns the hue (0 to 1), the saturation and the value, which can be above 1 for very bright colors.</summary>
    public (float Hue, float Saturation, float Value) ToHsv()
    {
        float max = MathF.Max(R, MathF.Max(G, B)), min = MathF.Min(R, MathF.Min(G, B)), range = max - min;
        if (range == 0)
            return (0, 0, max);
        float hue = max == R ? (G - B) / range : max == G ? 2 + (B - R) / range : 4 + (R - G) / range;
        return ((hue < 0 ? hue + 6 : hue) / 6, max == 0 ? 0 : range / max, max);
    }

    /// <summary>
    /// Creates a color from hue, saturation and value.
    /// Nothing is clamped: if the saturation or value is above 1, components can be outside the range from 0 to 1.
    /// </summary>
    public static Color FromHsv(float hue, float saturation, float value, float alpha = 1)
    {
        float sixth = Maths.Repeat(hue, 1) * 6;
        int sector = (int)sixth % 6;
        float progress = sixth - (int)sixth;
        float low = value * (1 - saturation), falling = value * (1 - saturation * progress), rising = value * (1 - saturation * (1 - progress));
        return sector switch
        {
            0 => new(value, rising, low, alpha),
            1 => new(falling, value, low, alpha),
            2 => new(low, value, rising, alpha),
            3 => new(low, falling, value, alpha),
            4 => new(rising, low, value, alpha),
            _ => new(value, low, falling, alpha),
        };
    }

    /// <summary>Reads a color written as "#RRGGBB" or "#RRGGBBAA". The # can be omitted.</summary>
    public static bool TryParse(string? text, out Color color)
    {
        var digits = text.AsSpan().Trim().TrimStart('#');
        color = default;
        if (digits.Length is not (6 or 8) || !uint.TryParse(digits, NumberStyles.AllowHexSpecifier, CultureInfo.InvariantCulture, out uint bits))
            return false;
        if (digits.Length == 6)
            bits = bits << 8 | 0xFF;
        color = new((bits >> 24) / 255f, (bits >> 16 & 0xFF) / 255f, (bits >> 8 & 0xFF) / 255f, (bits & 0xFF) / 255f);
        return true;
    }

    /// <inheritdoc cref="TryParse"/>
    public static Color Parse(string text) => TryParse(text, out var color) ? color : throw new FormatException("Expected #RRGGBB or #RRGGBBAA.");

    /// <summary>Returns the color as RRGGBB, or as RRGGBBAA with its opacity. Components are clamped to the range from 0 to 1.</summary>
    public string ToHex(bool withAlpha = false)
    {
        return string.Create(CultureInfo.InvariantCulture, $"{Byte(R):X2}{Byte(G):X2}{Byte(B):X2}")
            + (withAlpha ? Byte(A).ToString("X2", CultureInfo.InvariantCulture) : "");

        static int Byte(float value) => (int)MathF.Round(Maths.Clamp01(value) * 255);
    }
}
