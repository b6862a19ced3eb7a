namespace Game;

/// <summary>The player's level and experience.</summary>
[NotBuilt]
public partial class PlayerLevelController : Component
{
}
