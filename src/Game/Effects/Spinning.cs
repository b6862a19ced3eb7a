using System.Numerics;

namespace Game;

/// <summary>Rotates its object at a constant speed.</summary>
public sealed class Spinning : Component
{
    /// <summary>Degrees per second around each axis.</summary>
    public Vector3 speed = new(0, 90, 0);

    // Normalize the rotation. Otherwise rounding errors would change the object's size within hours.
    protected override void Frame() => Transform.LocalRotation = Quaternion.Normalize(Transform.LocalRotation * Rotations.FromEuler(speed * Time.Step));
}
