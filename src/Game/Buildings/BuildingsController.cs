namespace Game;

/// <summary>Resource buildings.</summary>
[NotBuilt]
public partial class BuildingsController : Component
{
}
