namespace Game;

/// <summary>Current region and its banner.</summary>
[NotBuilt]
public partial class RegionController : Component
{
}
