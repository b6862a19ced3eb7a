using System.Numerics;

namespace Game;

/// <summary>One end of a rope: who touches it rides.</summary>
public partial class ZiplineController : RideStart
{
    /// <summary>Up to 0.5 the ride begins at the rope's last point.</summary>
    public float startingPositionOnZipline;

    public ZiplineRope ziplineRope = null!;

    public override Vector3 End => ziplineRope.path[startingPositionOnZipline <= 0.5f ? 0 : ^1].Position;

    public override bool MayRide => PlayerController.canZipline;
}
