using System.Numerics;

namespace Engine;

/// <summary>Shows an image, a panel or a plain rectangle.</summary>
public sealed class Image : Graphic
{
    [Authored] private Sprite? sprite;
    [Authored] private float fillAmount = 1;

    public Image() => TakesTouches = true;

    /// <summary>The image to show. If null, the rectangle is filled with the color.</summary>
    public Sprite? Sprite
    {
        get => sprite;
        set => sprite = value;
    }

    /// <summary>Name of a panel in the theme, or empty if something else is shown.</summary>
    public string Panel
    {
        get => sprite?.Kind == SpriteKind.Panel ? sprite.Name : "";
        set => sprite = value.Length == 0 ? null : Sprite.Panel(value);
    }

    /// <summary>Name of an icon, optionally with a shade: "Sword" or "Sword:gold". Empty if something else is shown.</summary>
    public string Icon
    {
        get => sprite?.Kind == SpriteKind.Icon ? sprite.Name : "";
        set => sprite = value.Length == 0 ? null : Sprite.Icon(value);
    }

    /// <summary>
    /// The visible part of the image: x, y, width and height as fractions (0 to 1), starting at the bottom left. Outside the image, its edge pixels
    /// are repeated.
    /// </summary>
    public Vector4 Part { get; set; } = new(0, 0, 1, 1);

    public Fill Fill { get; set; }

    /// <summary>Share of the image that is shown, from 0 to 1.</summary>
    public float FillAmount
    {
        get => fillAmount;
        set => fillAmount = Math.Clamp(value, 0, 1);
    }

    /// <summary>Drawing properties of this image only. "_ShineLocation" moves a light across the image, from the top (0) to the bottom (1).</summary>
    public Material Material => OwnMaterial ??= new();

    internal Material? OwnMaterial { get; private set; }

    /// <summary>Whether the image brightens what is behind it instead of covering it.</summary>
    public bool Additive { get; set; }

    public bool KeepAspect { get; set; } = true;

    /// <summary>Width of the outline in units, or 0 for none.</summary>
    public float Outline { get; set; }

    public Color OutlineColor { get; set; } = Color.Black;
}
