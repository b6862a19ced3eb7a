namespace Game;

/// <summary>The one slot for items, currencies, consumables, jewels, chests and rewards.</summary>
[NotBuilt]
public partial class ItemContainer : Component
{
}
