using System.Numerics;

namespace Game;

/// <summary>Turns a picture evenly, whatever the game's time does.</summary>
public sealed class Turning : Component
{
    public float degreesPerSecond = 90;

    /// <summary>Rounding would make it smaller or larger within hours.</summary>
    protected override void Frame() =>
        Transform.LocalRotation = Quaternion.Normalize(Transform.LocalRotation * Rotations.FromEuler(0, 0, degreesPerSecond * Time.RealStep));
}
