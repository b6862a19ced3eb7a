using System.Numerics;

namespace Engine;

/// <summary>The sunlight of the scene. It shines in the forward direction of its object.</summary>
public sealed class Sun : Component
{
    private static readonly List<Sun> active = [];

    /// <summary>The sun that was activated last. When it is deactivated, the previous one is used again. Null if there is none.</summary>
    public static Sun? Current => active.Count > 0 ? active[^1] : null;

    public Color Color { get; set; } = new(1.5f, 1.22f, 0.88f);

    public float Intensity { get; set; } = 1.15f;

    public bool Shadows { get; set; } = true;

    protected internal override List<Sun> ActiveList => active;

    /// <summary>Direction to the sun. Scenes without a sun have a default direction.</summary>
    public static Vector3 DirectionToSun => Current is { } sun ? -sun.Transform.Forward : Vector3.Normalize(new(0.55f, 0.9f, -0.35f));
}
