using System.Numerics;

namespace Game;

/// <summary>Makes its object fall from the sky to its position.</summary>
public sealed class DropFromSky : TimedEffect
{
    /// <summary>How long the fall takes, in seconds.</summary>
    public float seconds = 0.2f;

    /// <summary>Length of the fall in units. The object falls in its forward direction.</summary>
    public float height = 9;

    public Ease ease = Ease.OutQuad;

    private Vector3 position, scale;

    protected override float End => seconds;

    protected override void Created() => (position, scale) = (Transform.LocalPosition, Transform.LocalScale);

    protected override void Show()
    {
        float remaining = 1 - ease.At(Math.Clamp(Age / seconds, 0, 1));
        Transform.LocalPosition = position - Vector3.Transform(Vector3.UnitZ, Transform.LocalRotation) * (height * remaining);
        Transform.LocalScale = Age < 0 ? Vector3.Zero : scale;
    }
}
