using System.Numerics;

namespace Engine;

/// <summary>A picture, panel or plain rectangle.</summary>
public sealed class Image : Graphic
{
    [Authored] private Sprite? sprite;
    [Authored] private float fillAmount = 1;

    public Image() => TakesTouches = true;

    /// <summary>What is shown; nothing = a plain rectangle in the colour.</summary>
    public Sprite? Sprite
    {
        get => sprite;
        set => sprite = value;
    }

    /// <summary>A panel recipe of the theme.</summary>
    public string Panel
    {
        get => sprite?.Kind == SpriteKind.Panel ? sprite.Name : "";
        set => sprite = value.Length == 0 ? null : Sprite.Panel(value);
    }

    /// <summary>An icon of the theme or of the icon set, with a shade if wanted: "Sword", "Sword:gold".</summary>
    public string Icon
    {
        get => sprite?.Kind == SpriteKind.Icon ? sprite.Name : "";
        set => sprite = value.Length == 0 ? null : Sprite.Icon(value);
    }

    /// <summary>The part of the picture that is shown: x, y, width, height in 0..1 from the bottom left. Outside the edge pixels repeat.</summary>
    public Vector4 Part { get; set; } = new(0, 0, 1, 1);

    public Fill Fill { get; set; }

    /// <summary>How much of the picture is shown, 0..1.</summary>
    public float FillAmount
    {
        get => fillAmount;
        set => fillAmount = Math.Clamp(value, 0, 1);
    }

    /// <summary>Properties by name, of this image alone. "_ShineLocation" lets a light run over the picture from above (0) to below (1).</summary>
    public Material Material => OwnMaterial ??= new();

    internal Material? OwnMaterial { get; private set; }

    /// <summary>Adds its light to what is behind.</summary>
    public bool Additive { get; set; }

    public bool KeepAspect { get; set; } = true;

    /// <summary>Width in units; 0 = none.</summary>
    public float Outline { get; set; }

    public Color OutlineColor { get; set; } = Color.Black;
}
