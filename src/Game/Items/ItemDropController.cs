namespace Game;

/// <summary>Loot that lies on the ground.</summary>
[NotBuilt]
public partial class ItemDropController : Component
{
}
