namespace Game;

public partial class QVInventory
{
    /// <summary>One owned consumable, as the save keeps it.</summary>
    [NotBuilt]
    public partial class QVConsumableItemData;
}
