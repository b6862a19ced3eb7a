namespace Game;

/// <summary>An actor's equipment, and its way to the owned items.</summary>
[NotBuilt]
public partial class QVInventory : Component
{
    /// <summary>What is worn in each slot.</summary>
    public readonly OrderedDictionary<EquipmentSlot, QVItemData?> activeEquipment = [];

    /// <summary>Something on trial is worn.</summary>
    [NotAuthored] public bool testItemEquipped;

    public event Action<EquipmentSlot, QVItemData>? OnItemEquipped;
    public event Action<EquipmentSlot, QVItemData>? OnItemUnEquipped;
}
