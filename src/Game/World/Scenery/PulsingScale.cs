using System.Numerics;

namespace Game;

/// <summary>Makes its object grow and shrink slowly. Used for bellows and leaves.</summary>
public sealed class PulsingScale : Component
{
    /// <summary>How much the object grows along each axis, as a fraction of its size.</summary>
    public Vector3 share = new(0, 0.1f, 0);

    /// <summary>Seconds per cycle of growing and shrinking.</summary>
    public float seconds = 4;

    private Vector3 size;

    protected override void Created() => size = Transform.LocalScale;

    protected override void Frame() => Transform.LocalScale = size * (Vector3.One + share * MathF.Sin((float)(Time.Now / seconds % 1 * MathF.Tau)));
}
