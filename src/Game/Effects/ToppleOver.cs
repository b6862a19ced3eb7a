using System.Numerics;

namespace Game;

/// <summary>Turns from another pose into its own, as something heavy falls over.</summary>
public sealed class ToppleOver : TimedEffect
{
    /// <summary>Degrees from its own pose at the start.</summary>
    public Vector3 from = new(-80, 0, 0);

    public float seconds = 0.5f;
    public Ease ease = Ease.InCubic;

    private Quaternion own;

    protected override float End => seconds;

    protected override void Created() => own = Transform.LocalRotation;

    protected override void Show() => Transform.LocalRotation = own * Rotations.FromEuler(from * (1 - ease.At(Maths.Clamp01(Age / seconds))));
}
