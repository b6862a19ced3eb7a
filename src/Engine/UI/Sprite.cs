namespace Engine;

public enum SpriteKind : byte
{
    /// <summary>A panel recipe of the theme, baked as a nine-slice.</summary>
    Panel,

    /// <summary>A vector icon with a shade, or the picture of a model.</summary>
    Icon,

    /// <summary>Pixels made at run time.</summary>
    Pixels,
}

/// <summary>
/// A picture by name. Equal names give the same instance. Content writes a key of the theme's pictures,
/// "panel:Window" for a panel, the name of an icon ("Sword", "Sword:gold") or "model:IronSword" for the picture of a model.
/// </summary>
public sealed class Sprite
{
    private static readonly Dictionary<(SpriteKind, string), Sprite> known = [];

    private Sprite(SpriteKind kind, string name) => (Kind, Name) = (kind, name);

    public SpriteKind Kind { get; }

    public string Name { get; }

    /// <summary>The pixels of a sprite made at run time: rows from the top, four bytes each (red, green, blue, alpha).</summary>
    public byte[]? Pixels { get; private set; }

    public int PixelWidth { get; private set; }

    public int PixelHeight { get; private set; }

    /// <summary>Counts up with every change of the pixels.</summary>
    public int Version { get; private set; }

    /// <summary>What the drawing side keeps for this sprite.</summary>
    internal object? Baked;

    public static Sprite Panel(string recipe) => Of(SpriteKind.Panel, recipe);

    public static Sprite Icon(string icon) => Of(SpriteKind.Icon, icon);

    /// <summary>The picture of a model.</summary>
    public static Sprite OfModel(string key) => Icon(ModelPictures.Prefix + key);

    /// <summary>As content writes it. Whoever reads content asks <see cref="Theme.FaultOf"/> whether there is such a picture.</summary>
    public static Sprite Parse(string text) =>
        text.StartsWith("panel:", StringComparison.Ordinal) ? Panel(text[6..]) : Icon(text);

    /// <summary>A picture whose pixels the game writes itself.</summary>
    public static Sprite FromPixels(int width, int height, byte[]? pixels = null)
    {
        var sprite = new Sprite(SpriteKind.Pixels, "") { PixelWidth = width, PixelHeight = height };
        sprite.SetPixels(pixels ?? new byte[width * height * 4]);
        return sprite;
    }

    /// <summary>Takes new pixels, or says that the present ones have changed.</summary>
    public void SetPixels(byte[]? pixels = null)
    {
        if (pixels is not null && pixels.Length != PixelWidth * PixelHeight * 4)
            throw new ArgumentException($"{PixelWidth} × {PixelHeight} pixels take {PixelWidth * PixelHeight * 4} bytes, not {pixels.Length}.");
        Pixels = pixels ?? Pixels;
        Version++;
    }

    public override string ToString() => Kind == SpriteKind.Panel ? "panel:" + Name : Name;

    private static Sprite Of(SpriteKind kind, string name)
    {
        if (known.TryGetValue((kind, name), out var sprite))
            return sprite;
        return known[(kind, name)] = new(kind, name);
    }
}
