namespace Game;

/// <summary>The player's mount.</summary>
[NotBuilt]
public partial class PlayerMountController : Component
{
}
