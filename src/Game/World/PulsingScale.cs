using System.Numerics;

namespace Game;

/// <summary>Grows and shrinks slowly along its axes: bellows, leaves that somebody breathes on.</summary>
public sealed class PulsingScale : Component
{
    /// <summary>Share by which it grows.</summary>
    public Vector3 share = new(0, 0.1f, 0);

    /// <summary>For once in and out.</summary>
    public float seconds = 4;

    private Vector3 size;

    protected override void Created() => size = Transform.LocalScale;

    protected override void Frame() => Transform.LocalScale = size * (Vector3.One + share * MathF.Sin((float)(Time.Now / seconds % 1 * MathF.Tau)));
}
