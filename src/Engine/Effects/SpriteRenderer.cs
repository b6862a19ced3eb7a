namespace Engine;

/// <summary>Shows a sprite in the world.</summary>
public sealed class SpriteRenderer : Component
{
    internal static readonly List<SpriteRenderer> Active = [];

    public Sprite? Sprite { get; set; }
    public Color Color { get; set; } = Color.White;

    [NotAuthored]
    public float Alpha
    {
        get => Color.A;
        set => Color = Color.WithAlpha(value);
    }

    /// <summary>Height in units.</summary>
    public float Size { get; set; } = 1;
    public bool FacesCamera { get; set; } = true;

    protected internal override List<SpriteRenderer> ActiveList => Active;
}
