namespace Engine;

/// <summary>A picture whose pixels the game reads and writes itself: one or four bytes each, rows from the bottom.</summary>
public sealed class Texture
{
    private readonly byte[] pixels;
    private Sprite? sprite;
    private int spriteVersion = -1;

    public Texture(int width, int height, bool gray = false, byte[]? pixels = null)
    {
        (Width, Height, Channels) = (width, height, gray ? 1 : 4);
        if (pixels is not null && pixels.Length != width * height * Channels)
            throw new ArgumentException($"{width} × {height} pixels take {width * height * Channels} bytes, not {pixels.Length}.");
        this.pixels = pixels ?? new byte[width * height * Channels];
    }

    public int Width { get; }

    public int Height { get; }

    /// <summary>1 for shades of grey, 4 for red, green, blue and opacity.</summary>
    public int Channels { get; }

    public bool IsGray => Channels == 1;

    /// <summary>The bytes themselves. Call <see cref="Apply"/> after writing to them.</summary>
    public byte[] Pixels => pixels;

    /// <summary>Counts up with every change.</summary>
    public int Version { get; private set; }

    /// <summary>Tells that pixels have been written directly.</summary>
    public void Apply() => Version++;

    public Color this[int x, int y]
    {
        get
        {
            int at = (Math.Clamp(y, 0, Height - 1) * Width + Math.Clamp(x, 0, Width - 1)) * Channels;
            return IsGray
                ? new(pixels[at] / 255f, pixels[at] / 255f, pixels[at] / 255f)
                : new(pixels[at] / 255f, pixels[at + 1] / 255f, pixels[at + 2] / 255f, pixels[at + 3] / 255f);
        }
        set
        {
            int at = (y * Width + x) * Channels;
            pixels[at] = Byte(value.R);
            if (!IsGray)
                (pixels[at + 1], pixels[at + 2], pixels[at + 3]) = (Byte(value.G), Byte(value.B), Byte(value.A));
            Version++;
        }
    }

    /// <summary>The colour at a place (0..1 from the bottom left), blended from the four nearest pixels; edges repeat.</summary>
    public Color At(float u, float v)
    {
        float x = u * Width - 0.5f, y = v * Height - 0.5f;
        int left = (int)MathF.Floor(x), low = (int)MathF.Floor(y);
        return Color.Lerp(
            Color.Lerp(this[left, low], this[left + 1, low], x - left),
            Color.Lerp(this[left, low + 1], this[left + 1, low + 1], x - left),
            y - low);
    }

    public void Fill(Color color) => Shade((_, _, _) => color);

    /// <summary>Takes over another picture, scaled to this one's size.</summary>
    public void CopyFrom(Texture other)
    {
        if (other.Width == Width && other.Height == Height && other.Channels == Channels)
        {
            other.pixels.CopyTo(pixels, 0);
            Version++;
        }
        else
            Shade((u, v, _) => other.At(u, v));
    }

    /// <summary>One pass over the whole surface: a new colour from the place (0..1) and the old colour.</summary>
    public void Shade(Func<float, float, Color, Color> shader)
    {
        for (int y = 0; y < Height; y++)
            for (int x = 0; x < Width; x++)
                this[x, y] = shader((x + 0.5f) / Width, (y + 0.5f) / Height, this[x, y]);
    }

    /// <summary>The present pixels as a picture for the interface; the same sprite each time.</summary>
    public Sprite ToSprite()
    {
        sprite ??= Sprite.FromPixels(Width, Height);
        if (spriteVersion == Version)
            return sprite;
        spriteVersion = Version;
        var target = sprite.Pixels!;
        for (int y = 0; y < Height; y++)
            for (int x = 0; x < Width; x++)
            {
                int from = (y * Width + x) * Channels, to = ((Height - 1 - y) * Width + x) * 4;
                for (int channel = 0; channel < 4; channel++)
                    target[to + channel] = IsGray ? channel == 3 ? (byte)255 : pixels[from] : pixels[from + channel];
            }
        sprite.SetPixels();
        return sprite;
    }

    private static byte Byte(float part) => (byte)Math.Clamp(part * 255 + 0.5f, 0, 255);
}
