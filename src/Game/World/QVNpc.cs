namespace Game;

/// <summary>A person of the world.</summary>
[NotBuilt]
public partial class QVNpc : Component
{
}
