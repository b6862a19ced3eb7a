namespace Game;

/// <summary>A rope to slide down.</summary>
[NotBuilt]
public partial class ZiplineRope : Component
{
}
