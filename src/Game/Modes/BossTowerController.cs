namespace Game;

/// <summary>Boss tower levels.</summary>
[NotBuilt]
public partial class BossTowerController : Component
{
}
