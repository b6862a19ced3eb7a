namespace Game;

/// <summary>A treasure chest that stands in the world.</summary>
[NotBuilt]
public partial class TreasureChestGroundPickUpController : Component
{
}
