namespace Game;

/// <summary>The hero's pets and minions.</summary>
[NotBuilt]
public partial class QVFollowerController : Component
{
}
