using System.Numerics;

namespace Game;

/// <summary>Turns for ever, whatever the game's time does.</summary>
public sealed class Turning : Component
{
    public float degreesPerSecond = 90;

    /// <summary>In the object's own space; a picture turns around the one that points at the viewer.</summary>
    public Vector3 axis = Vector3.UnitZ;

    protected override void Frame() => Transform.LocalRotation *= Quaternion.CreateFromAxisAngle(axis, degreesPerSecond * Time.RealStep * MathF.PI / 180);
}
