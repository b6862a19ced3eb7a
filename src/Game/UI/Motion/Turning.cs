using System.Numerics;

namespace Game;

/// <summary>Rotates an image at a constant speed. Runs on real time.</summary>
public sealed class Turning : Component
{
    public float degreesPerSecond = 90;

    // Normalize the rotation. Otherwise rounding errors would change the image's size within hours.
    protected override void Frame() =>
        Transform.LocalRotation = Quaternion.Normalize(Transform.LocalRotation * Rotations.FromEuler(0, 0, degreesPerSecond * Time.RealStep));
}
