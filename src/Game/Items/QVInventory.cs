namespace Game;

/// <summary>An actor's equipment, and its way to the owned items.</summary>
[NotBuilt]
public partial class QVInventory : Component
{
}
