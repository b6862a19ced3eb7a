using System.Numerics;

namespace Game;

/// <summary>Turns evenly.</summary>
public sealed class Spinning : Component
{
    /// <summary>Degrees a second around each axis.</summary>
    public Vector3 speed = new(0, 90, 0);

    /// <summary>Rounding would make it smaller or larger within hours.</summary>
    protected override void Frame() => Transform.LocalRotation = Quaternion.Normalize(Transform.LocalRotation * Rotations.FromEuler(speed * Time.Step));
}
