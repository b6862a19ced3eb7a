using System.Numerics;

namespace Game;

/// <summary>Moves its object up and down. Used for floating islands and hopping crowds.</summary>
public sealed class Hovering : Component
{
    /// <summary>Maximum distance from the original position.</summary>
    public float height = 0.5f;

    /// <summary>Seconds per cycle of moving up and down.</summary>
    public float seconds = 8;

    private Vector3 position;
    private float phase;

    protected override void Created()
    {
        position = Transform.LocalPosition;
        // Neighboring objects get different phases, so that they don't move in sync.
        phase = position.X * 0.37f + position.Z * 0.61f;
    }

    protected override void Frame() =>
        Transform.LocalPosition = position + new Vector3(0, height * MathF.Sin((float)(Time.Now / seconds % 1 * MathF.Tau) + phase), 0);
}
