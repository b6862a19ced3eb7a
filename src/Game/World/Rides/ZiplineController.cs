using System.Numerics;

namespace Game;

/// <summary>One end of a rope. When the hero touches it, he slides along the rope.</summary>
public class ZiplineController : RideStart
{
    /// <summary>If this is 0.5 or less, the ride starts at the last point of the rope, otherwise at the first.</summary>
    public float startingPositionOnZipline;

    public ZiplineRope ziplineRope = null!;

    public override Vector3 End => ziplineRope.path[startingPositionOnZipline <= 0.5f ? 0 : ^1].Position;

    public override bool MayRide => PlayerController.canZipline;

    protected override float Length => LengthOf(ziplineRope.path);
}
