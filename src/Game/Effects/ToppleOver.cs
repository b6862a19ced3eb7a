using System.Numerics;

namespace Game;

/// <summary>Rotates its object from another pose into its own, like something heavy that falls over.</summary>
public sealed class ToppleOver : TimedEffect
{
    /// <summary>Initial rotation in degrees, relative to the object's own pose.</summary>
    public Vector3 from = new(-80, 0, 0);

    public float seconds = 0.5f;
    public Ease ease = Ease.InCubic;

    private Quaternion own;

    protected override float End => seconds;

    protected override void Created() => own = Transform.LocalRotation;

    protected override void Show() => Transform.LocalRotation = own * Rotations.FromEuler(from * (1 - ease.At(Maths.Clamp01(Age / seconds))));
}
