namespace Engine;

public enum SpriteKind : byte
{
    /// <summary>A panel of the theme, drawn as a nine-slice image.</summary>
    Panel,

    /// <summary>A vector icon, colored with a <see cref="Shade"/>, or an image of a 3D model.</summary>
    Icon,

    /// <summary>Pixels created by code.</summary>
    Pixels,
}

/// <summary>
/// An image, identified by its name. The same name always returns the same instance.
/// In content, write the name of an icon ("Sword" or "Sword:gold"), "panel:Window" for a panel, or "model:IronSword" for an image of a 3D model.
/// </summary>
public sealed class Sprite
{
    private static readonly Dictionary<(SpriteKind, string), Sprite> cache = [];

    private Sprite(SpriteKind kind, string name) => (Kind, Name) = (kind, name);

    public SpriteKind Kind { get; }

    public string Name { get; }

    /// <summary>Pixels created by code, or null for other images. Rows from top to bottom, with four bytes per pixel (red, green, blue, alpha).</summary>
    public byte[]? Pixels { get; private set; }

    public int PixelWidth { get; private set; }

    public int PixelHeight { get; private set; }

    /// <summary>Increases whenever the pixels change.</summary>
    public int Version { get; private set; }

    /// <summary>Cached data of the code that draws the image.</summary>
    internal object? Baked;

    public static Sprite Panel(string recipe) => Of(SpriteKind.Panel, recipe);

    public static Sprite Icon(string icon) => Of(SpriteKind.Icon, icon);

    /// <summary>Returns the image of a 3D model.</summary>
    public static Sprite OfModel(string key) => Icon(ModelPictures.Prefix + key);

    /// <summary>Returns the image for a name in content. It may not exist: check it with <see cref="Theme.FaultOf"/>.</summary>
    public static Sprite Parse(string text) =>
        text.StartsWith("panel:", StringComparison.Ordinal) ? Panel(text[6..]) : Icon(text);

    /// <summary>Creates an image from pixels that code can change later.</summary>
    public static Sprite FromPixels(int width, int height, byte[]? pixels = null)
    {
        var sprite = new Sprite(SpriteKind.Pixels, "") { PixelWidth = width, PixelHeight = height };
        sprite.SetPixels(pixels ?? new byte[width * height * 4]);
        return sprite;
    }

    /// <summary>Replaces the pixels. Without an argument, reports that the current ones have been changed.</summary>
    public void SetPixels(byte[]? pixels = null)
    {
        if (pixels is not null && pixels.Length != PixelWidth * PixelHeight * 4)
            throw new ArgumentException($"An image of {PixelWidth} × {PixelHeight} pixels needs {PixelWidth * PixelHeight * 4} bytes, not {pixels.Length}.");
        Pixels = pixels ?? Pixels;
        Version++;
    }

    public override string ToString() => Kind == SpriteKind.Panel ? "panel:" + Name : Name;

    private static Sprite Of(SpriteKind kind, string name)
    {
        if (cache.TryGetValue((kind, name), out var sprite))
            return sprite;
        return cache[(kind, name)] = new(kind, name);
    }
}
