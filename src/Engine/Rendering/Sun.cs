using System.Numerics;

namespace Engine;

/// <summary>The one sun. It shines along its object's forward direction.</summary>
public sealed class Sun : Component
{
    private static readonly List<Sun> active = [];

    /// <summary>The one that became active last. When it goes, the one before it shines again.</summary>
    public static Sun? Current => active.Count > 0 ? active[^1] : null;

    public Color Color { get; set; } = new(1.5f, 1.22f, 0.88f);

    public float Intensity { get; set; } = 1.15f;

    public bool Shadows { get; set; } = true;

    /// <summary>How dark shadows are, 0 to 1.</summary>
    public float ShadowStrength { get; set; } = 1;

    protected override void Activated() => active.Add(this);

    protected override void Deactivated() => active.Remove(this);

    internal static void Reset() => active.Clear();

    /// <summary>Where the light comes from, for scenes without a sun of their own too.</summary>
    public static Vector3 DirectionToSun => Current is { } sun ? -sun.Transform.Forward : Vector3.Normalize(new(0.55f, 0.9f, -0.35f));
}
