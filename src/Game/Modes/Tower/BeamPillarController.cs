using System.Numerics;

namespace Game;

/// <summary>A pillar with a beam that flickers like lightning.</summary>
public class BeamPillarController : Component
{
    public LineRenderer line = null!;
    public Transform beamStartTransform = null!;
    public int lightningSegments = 10;
    public float lightningJitter = 0.5f;

    /// <summary>Whether the pillar's beam is on. It is turned on shortly after the pillar has appeared.</summary>
    [NotAuthored] public bool canWork;

    private Transform? target;
    private Vector3 attachOffset;

    public void Aim(Transform targetTransform, Vector3 offset)
    {
        target = targetTransform;
        attachOffset = offset;
        line.Object.Active = true;
    }

    public void StopBeam()
    {
        target = null;
        line.Object.Active = false;
    }

    protected override void Frame()
    {
        if (target.OrNull() is not { } aim)
            return;
        Vector3 from = beamStartTransform.Position, to = aim.Position + attachOffset;
        Span<Vector3> points = stackalloc Vector3[lightningSegments + 1];
        for (int i = 0; i < points.Length; i++)
            points[i] = Vector3.Lerp(from, to, i / (float)lightningSegments) + (i == 0 || i == lightningSegments ? default : Rng.InSphere() * lightningJitter);
        line.SetPoints(points);
    }
}
