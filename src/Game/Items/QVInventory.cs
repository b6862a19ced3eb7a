using static Game.GameProgressConfig.PlayerLevelingSettings;
using static Game.GameProgressConfig.ShopSettings;

namespace Game;

/// <summary>
/// The equipment and items of an actor. The hero's items are stored in the save. Other actors, such as figures that are only displayed, have their own list.
/// </summary>
public partial class QVInventory : Component
{
    private const float ExpiryCheckInterval = 2;

    /// <summary>The item equipped in each slot, or null. Loops over all equipment use this order.</summary>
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

    /// <summary>Whether the saved equipment has been equipped.</summary>
    [NotAuthored] public bool loaded;

    /// <summary>Whether a test item is equipped.</summary>
    [NotAuthored] public bool testItemEquipped;

    /// <summary>The routine that last equipped a loadout, which may still be running. Null if there was none.</summary>
    [NotAuthored] public Routine? loadEquipmentCoroutine;

    private readonly List<QVItemData> _inventory = [];
    private float timedItemCheckTimer;

    // Raised after the hero has equipped or unequipped an item. Not raised for other actors.
    public Event<EquipmentSlot, QVItemData> OnItemEquipped = new();
    public Event<EquipmentSlot, QVItemData> OnItemUnEquipped = new();

    /// <summary>Raised when an item is no longer in the hero's inventory, for example because it was salvaged or has expired.</summary>
    public Event<QVItemData> OnItemRemoved = new();

    public List<QVItemData> inventory => GetInventory();

    public List<QVConsumableItemData>? consumableInventory => GetConsumableInventory();

    public int inventorySlots => defaultBagSlots + StorageExpansion.perInventoryExpansionAmount * Math.Max(0, Expansions.inventorySlotExpansionCount);

    public int stashSlots => defaultStashSlots + StorageExpansion.perStashExpansionAmount * Math.Max(0, Expansions.stashSlotExpansionCount);

    private static PlayerShopData.StorageExpansionData Expansions => ST.SaveManager.playerAccountData.shopData.storageExpansionData;

    private static OrderedDictionary<EquipmentSlot, QVItemData?> HeroEquipment => ST.GameplayManager.player.inventory.activeEquipment;

    private bool IsHeroInventory => owner.team == CharacterTeam.Player;

    protected override void Created() => owner = Get<QVActor>()!;

    protected override void FirstFrame()
    {
        if (ST.SaveManager.GetSessionCount() != 0)
            WearLoadedItems();
        loaded = true;
    }

    protected override void Frame()
    {
        if (!IsHeroInventory || (timedItemCheckTimer += Time.Step) < ExpiryCheckInterval)
            return;
        timedItemCheckTimer = 0;
        var items = inventory;
        for (int i = items.Count - 1; i >= 0; i--)
            if (items[i].isTimedItem)
                ST.ContentManager.IsItemExpired(items[i]);
    }

    public List<QVItemData> GetInventory() => IsHeroInventory ? ST.SaveManager.playerProgressData.inventoryData : _inventory;

    public List<QVConsumableItemData>? GetConsumableInventory() => IsHeroInventory ? ST.SaveManager.playerProgressData.consumableInventoryData : null;

    public OrderedDictionary<EquipmentSlot, QVItemData?> GetActiveEquipment() => activeEquipment;

    /// <summary>Returns the slot in which an item is equipped, or null if it isn't.</summary>
    public EquipmentSlot? SlotOf(QVItemData record)
    {
        foreach (var (slot, equipped) in activeEquipment)
            if (ReferenceEquals(equipped, record))
                return slot;
        return null;
    }

    public QVItemData? GetItemDataByUniqueId(string uniqueId) => inventory.Find(item => item.uniqueId == uniqueId);

    public int GetItemCountInBag() => inventory.Count(static item => !item.isEquipped && !item.isStashed);

    public int GetItemCountInStash() => inventory.Count(static item => item.isStashed);

    public bool IsInventoryFull() => GetItemCountInBag() >= inventorySlots;

    public bool IsStashFull() => GetItemCountInStash() >= stashSlots;

    /// <summary>Not used by the game.</summary>
    public bool IsUsingTestItem() => testItemEquipped;

    /// <summary>
    /// Returns whether the same trinket or pet is already equipped at this rank or a higher one. As it can't be equipped twice, the game doesn't suggest
    /// the new one.
    /// </summary>
    public bool HasEquivalentEquipped(QVItemData item) =>
        item.itemType.Value is ItemGreaterType.Trinket or ItemGreaterType.Follower
            && activeEquipment.Values.Any(equipped => equipped?.itemId == item.itemId && equipped.itemGrade.Value >= item.itemGrade.Value);

    /// <summary>Whether the bag contains an item for a free slot or of a higher rank than the equipped one.</summary>
    internal bool HasBetterItem =>
        inventory.Exists(item => !item.isEquipped && !item.isStashed && !HasEquivalentEquipped(item) && IsBetter(item.itemId, item.itemGrade.Value));

    /// <summary>Whether the bag contains an item cache with items for a free slot or of a higher rank than the equipped one.</summary>
    internal bool HasBetterCache =>
        consumableInventory?.Exists(found => found.itemCacheContent is { itemIds: [int first, ..] } cache && IsBetter(first, cache.cacheRank)) == true;

    private bool IsBetter(int itemId, ItemRank rank) =>
        ST.ContentManager.GetItemData(itemId) is { itemType: not ItemGreaterType.Resource }
            && (activeEquipment.GetValueOrDefault(ST.ContentManager.GetAppropriateSlot(itemId)) is not { } equipped || rank > equipped.itemGrade.Value);

    private void Save()
    {
        if (IsHeroInventory)
            ST.SaveManager.SavePlayerProgressData();
    }
}
