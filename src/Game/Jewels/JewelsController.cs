namespace Game;

/// <summary>Socketed and owned jewels.</summary>
[NotBuilt]
public partial class JewelsController : Component
{
}
