namespace Engine;

/// <summary>An image whose pixels can be read and written. Each pixel has one or four bytes, and the bottom row comes first.</summary>
public sealed class Texture
{
    private readonly byte[] pixels;
    private Sprite? sprite;
    private int spriteVersion = -1;

    public Texture(int width, int height, bool gray = false, byte[]? pixels = null)
    {
        Width = width;
        Height = height;
        Channels = gray ? 1 : 4;
        if (pixels is not null && pixels.Length != width * height * Channels)
            throw new ArgumentException($"A texture of {width} × {height} pixels needs {width * height * Channels} bytes, not {pixels.Length}.");
        this.pixels = pixels ?? new byte[width * height * Channels];
    }

    public int Width { get; }

    public int Height { get; }

    /// <summary>1 for grayscale, or 4 for red, green, blue and opacity.</summary>
    public int Channels { get; }

    public bool IsGray => Channels == 1;

    /// <summary>The bytes of all pixels. Call <see cref="Apply"/> after changing them.</summary>
    public byte[] Pixels => pixels;

    /// <summary>Incremented with every change.</summary>
    public int Version { get; private set; }

    /// <summary>Call this after changing <see cref="Pixels"/> directly.</summary>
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

    /// <summary>
    /// Returns the color at a position (0 to 1 from the bottom left), interpolated between the four nearest pixels. Edge pixels are repeated.
    /// </summary>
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

    /// <summary>Copies another image, scaled to the size of this one.</summary>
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

    /// <summary>Replaces the color of every pixel. The function receives the position (0 to 1) and the old color.</summary>
    public void Shade(Func<float, float, Color, Color> shader)
    {
        for (int y = 0; y < Height; y++)
            for (int x = 0; x < Width; x++)
                this[x, y] = shader((x + 0.5f) / Width, (y + 0.5f) / Height, this[x, y]);
    }

    /// <summary>Returns a sprite with the current pixels for the user interface. Always returns the same sprite.</summary>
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

    private static byte Byte(float value) => (byte)Math.Clamp(value * 255 + 0.5f, 0, 255);
}
