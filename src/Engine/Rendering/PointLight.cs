namespace Engine;

/// <summary>A light that fades with the distance. Only the nearest few are drawn.</summary>
public sealed class PointLight : Component
{
    internal static readonly List<PointLight> Active = [];

    public Color Color { get; set; } = new(1, 0.7f, 0.4f);

    public float Intensity { get; set; } = 1;

    public float Range { get; set; } = 6;

    protected internal override List<PointLight> ActiveList => Active;
}
