namespace Game;

/// <summary>An actor's equipment, and its way to the owned items.</summary>
[NotBuilt]
public partial class QVInventory : Component
{
    /// <summary>What is worn in each slot.</summary>
    public readonly OrderedDictionary<EquipmentSlot, QVItemData?> activeEquipment = [];

    [NotAuthored] public QVActor owner = null!;

    /// <summary>The items of the save are worn.</summary>
    [NotAuthored] public bool loaded;

    /// <summary>Something on trial is worn.</summary>
    [NotAuthored] public bool testItemEquipped;

    /// <summary>The running change to another loadout.</summary>
    [NotAuthored] public Routine? loadEquipmentCoroutine;

    private readonly List<QVItemData> _inventory = [];

    // Of the hero's inventory only, after the slot has changed.
    public event Action<EquipmentSlot, QVItemData>? OnItemEquipped;
    public event Action<EquipmentSlot, QVItemData>? OnItemUnEquipped;

    public List<QVItemData> inventory => GetInventory();

    public List<QVConsumableItemData>? consumableInventory => GetConsumableInventory();

    [NotBuilt]
    public int inventorySlots
    {
        get
        {
            NotBuilt.Report();
            return 85;
        }
    }

    [NotBuilt]
    public int stashSlots
    {
        get
        {
            NotBuilt.Report();
            return 50;
        }
    }

    [NotBuilt]
    public List<QVItemData> GetInventory()
    {
        NotBuilt.Report();
        return _inventory;
    }

    [NotBuilt]
    public List<QVConsumableItemData>? GetConsumableInventory()
    {
        NotBuilt.Report();
        return null;
    }

    public OrderedDictionary<EquipmentSlot, QVItemData?> GetActiveEquipment() => activeEquipment;

    [NotBuilt]
    public QVItemData? GetItemDataByUniqueId(string uniqueId)
    {
        NotBuilt.Report();
        return null;
    }

    [NotBuilt]
    public int GetItemCountInBag()
    {
        NotBuilt.Report();
        return 0;
    }

    [NotBuilt]
    public int GetItemCountInStash()
    {
        NotBuilt.Report();
        return 0;
    }

    public bool IsInventoryFull() => GetItemCountInBag() >= inventorySlots;

    public bool IsStashFull() => GetItemCountInStash() >= stashSlots;

    public bool IsUsingTestItem() => testItemEquipped;

    [NotBuilt]
    public void EquipItem(QVItemData record) => NotBuilt.Report();

    [NotBuilt]
    public void UnequipItem(EquipmentSlot slot, bool doUpdates) => NotBuilt.Report();

    [NotBuilt]
    public void UnequipAllItems() => NotBuilt.Report();

    [NotBuilt]
    public void AddItemToInventory(QVItemData record, bool alsoEquip) => NotBuilt.Report();

    [NotBuilt]
    public void AddItemToInventory(
        int itemId, ItemRank itemGrade, int upgradeLevel, ItemRefinementQuality itemRefinementQuality, bool alsoEquip, float? rankRollOverride = null) =>
        NotBuilt.Report();

    [NotBuilt]
    public void AddConsumableItemToInventory(QVConsumableItemData record) => NotBuilt.Report();

    [NotBuilt]
    public void ConsumableUsed(QVConsumableItemData record) => NotBuilt.Report();

    [NotBuilt]
    public void RemoveItem(QVItemData record) => NotBuilt.Report();

    /// <summary>Keeps what is worn, and if wished the talents, under a loadout's id.</summary>
    [NotBuilt]
    public void SaveCurrentEquipmentToLoadOut(int loadOutId, string loadOutName, bool includeMastery) => NotBuilt.Report();

    /// <summary>Puts a loadout on; -1 for none.</summary>
    [NotBuilt]
    public void LoadEquipmentFromLoadOut(int loadOutId) => NotBuilt.Report();
}
