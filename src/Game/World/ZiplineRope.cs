namespace Game;

/// <summary>A rope to slide down, from point to point.</summary>
public partial class ZiplineRope : Component
{
    public List<Transform> path = [];

    /// <summary>The ride runs from the last point to the first.</summary>
    [NotAuthored] public bool isDecay;
}
