namespace Game;

/// <summary>One end of a rope: who touches it rides.</summary>
public partial class ZiplineController : Component
{
    /// <summary>Up to 0.5 the ride begins at the rope's last point.</summary>
    public float startingPositionOnZipline;

    public ZiplineRope ziplineRope = null!;
}
