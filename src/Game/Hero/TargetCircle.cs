using System.Numerics;

namespace Game;

/// <summary>The dashed ring under a target.</summary>
public sealed class TargetCircle : Component
{
    private const float ThicknessPerSize = 0.1f;

    /// <summary>The object that is moved under the target.</summary>
    public Transform circle = null!;

    public GroundShape disc = null!;

    // Keeps the dashes moving around the ring.
    protected override void Created() =>
        Tweens.To(disc, () => disc.DashOffset, offset => disc.DashOffset = offset, -1, 1).Ease(Ease.Linear).Loops(-1);

    public void Active(bool active, float scale = 1)
    {
        disc.Radius = scale / 2;
        disc.Thickness = scale * ThicknessPerSize;
        Object.Active = active;
    }

    public void StickTo(Vector3 circlePos, Vector3 gemPos)
    {
        _ = gemPos;
        circle.Position = circlePos;
    }
}
