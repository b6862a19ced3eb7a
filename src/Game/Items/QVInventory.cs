namespace Game;

/// <summary>
/// An actor's equipment, and its way to the items he owns. Those of the hero are the save's; a figure that is only looked at has a list of its own.
/// </summary>
public partial class QVInventory : Component
{
    private const int BagSlots = 85;
    private const int SlotsPerExpansion = 5;
    private const float ExpiryCheckInterval = 2;

    /// <summary>What is worn in each slot, in the order in which the equipment is walked through.</summary>
    public readonly OrderedDictionary<EquipmentSlot, QVItemData?> activeEquipment = new()
    {
        [EquipmentSlot.Head] = null,
        [EquipmentSlot.Shoulder] = null,
        [EquipmentSlot.Chest] = null,
        [EquipmentSlot.Back] = null,
        [EquipmentSlot.Jewelry1] = null,
        [EquipmentSlot.Follower1] = null,
        [EquipmentSlot.Necklace] = null,
        [EquipmentSlot.Relic] = null,
        [EquipmentSlot.Gloves] = null,
        [EquipmentSlot.Belt] = null,
        [EquipmentSlot.Pants] = null,
        [EquipmentSlot.Boots] = null,
        [EquipmentSlot.Trinket] = null,
        [EquipmentSlot.Trinket2] = null,
        [EquipmentSlot.Jewelry2] = null,
        [EquipmentSlot.Follower2] = null,
        [EquipmentSlot.Weapon] = null,
    };

    [NotAuthored] public QVActor owner = null!;

    /// <summary>The items of the save are worn.</summary>
    [NotAuthored] public bool loaded;

    /// <summary>Something on trial is worn.</summary>
    [NotAuthored] public bool testItemEquipped;

    /// <summary>The running change to another loadout.</summary>
    [NotAuthored] public Routine? loadEquipmentCoroutine;

    private readonly List<QVItemData> _inventory = [];
    private float timedItemCheckTimer;

    // Of the hero's inventory only, after the slot has changed.
    public event Action<EquipmentSlot, QVItemData>? OnItemEquipped;
    public event Action<EquipmentSlot, QVItemData>? OnItemUnEquipped;

    /// <summary>Salvaged or expired: whatever page shows it must let go of it.</summary>
    public event Action<QVItemData>? OnItemRemoved;

    public List<QVItemData> inventory => GetInventory();

    public List<QVConsumableItemData>? consumableInventory => GetConsumableInventory();

    public int inventorySlots => BagSlots + SlotsPerExpansion * Math.Max(0, Expansions.inventorySlotExpansionCount);

    public int stashSlots => GameProgressConfig.PlayerLevelingSettings.defaultStashSlots + SlotsPerExpansion * Math.Max(0, Expansions.stashSlotExpansionCount);

    private static PlayerShopData.StorageExpansionData Expansions => ST.SaveManager.playerAccountData.shopData.storageExpansionData;

    private static OrderedDictionary<EquipmentSlot, QVItemData?> HeroEquipment => ST.GameplayManager.player.inventory.activeEquipment;

    private bool IsHeros => owner.team == CharacterTeam.Player;

    protected override void Created() => owner = Get<QVActor>()!;

    protected override void Started()
    {
        if (ST.SaveManager.GetSessionCount() != 0)
            WearLoadedItems();
        loaded = true;
    }

    protected override void Frame()
    {
        if (!IsHeros || (timedItemCheckTimer += Time.Step) < ExpiryCheckInterval)
            return;
        timedItemCheckTimer = 0;
        var items = inventory;
        for (int i = items.Count - 1; i >= 0; i--)
            if (items[i].isTimedItem)
                ST.ContentManager.IsItemExpired(items[i]);
    }

    public List<QVItemData> GetInventory() => IsHeros ? ST.SaveManager.playerProgressData.inventoryData : _inventory;

    public List<QVConsumableItemData>? GetConsumableInventory() => IsHeros ? ST.SaveManager.playerProgressData.consumableInventoryData : null;

    public OrderedDictionary<EquipmentSlot, QVItemData?> GetActiveEquipment() => activeEquipment;

    /// <summary>Where the record is worn.</summary>
    public EquipmentSlot? SlotOf(QVItemData record)
    {
        foreach (var (slot, worn) in activeEquipment)
            if (ReferenceEquals(worn, record))
                return slot;
        return null;
    }

    public QVItemData? GetItemDataByUniqueId(string uniqueId) => inventory.Find(item => item.uniqueId == uniqueId);

    public int GetItemCountInBag() => inventory.Count(static item => !item.isEquipped && !item.isStashed);

    public int GetItemCountInStash() => inventory.Count(static item => item.isStashed);

    public bool IsInventoryFull() => GetItemCountInBag() >= inventorySlots;

    public bool IsStashFull() => GetItemCountInStash() >= stashSlots;

    public bool IsUsingTestItem() => testItemEquipped;

    /// <summary>He wears this trinket or pet already, as good or better. A second one cannot be put on, so nothing reminds him of it.</summary>
    public bool WearsSuch(QVItemData item) =>
        item.itemType.Value is ItemGreaterType.Trinket or ItemGreaterType.Follower
            && activeEquipment.Values.Any(worn => worn?.itemId == item.itemId && worn.itemGrade.Value >= item.itemGrade.Value);

    private void Save()
    {
        if (IsHeros)
            ST.SaveManager.SavePlayerProgressData();
    }
}
