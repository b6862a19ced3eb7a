namespace Game;

public partial class ContentDatabase
{
    private readonly Dictionary<QVWeaponType, WeaponData> weaponDict = [];

    /// <summary>Raised when a temporary item has expired and has been removed.</summary>
    public Event<QVInventory.QVItemData> OnItemExpired = new();

    /// <summary>Returns the set that a piece of armor belongs to, or <see cref="SetType.None"/>.</summary>
    public SetType GetSetType(int itemId) =>
        GetItemData(itemId) is { itemType: ItemGreaterType.Armor } entry && entry.prefab?.Get<QVArmor>() is { } armor ? armor.data.setType : SetType.None;

    /// <summary>Returns the slot for an item. If there are two, returns the first one if it is free, and otherwise the second.</summary>
    /// <param name="slots">Defaults to the hero's equipment.</param>
    public EquipmentSlot GetAppropriateSlot(int itemId, OrderedDictionary<EquipmentSlot, QVInventory.QVItemData?>? slots = null)
    {
        var entry = GetItemData(itemId) ?? throw new ArgumentOutOfRangeException(nameof(itemId));
        return entry.itemType switch
        {
            ItemGreaterType.Weapon or ItemGreaterType.Armor or ItemGreaterType.Relic => entry.itemSlot,
            ItemGreaterType.Jewelry when entry.itemSlot == EquipmentSlot.Necklace => EquipmentSlot.Necklace,
            ItemGreaterType.Jewelry => FreeOne(EquipmentSlot.Jewelry1, EquipmentSlot.Jewelry2),
            ItemGreaterType.Trinket => FreeOne(EquipmentSlot.Trinket, EquipmentSlot.Trinket2),
            ItemGreaterType.Follower => FreeOne(EquipmentSlot.Follower1, EquipmentSlot.Follower2),
            _ => throw new ArgumentOutOfRangeException(nameof(itemId), $"{entry.itemType} items can't be equipped."),
        };

        EquipmentSlot FreeOne(EquipmentSlot first, EquipmentSlot second) =>
            (slots ?? ST.GameplayManager.player.inventory.activeEquipment).GetValueOrDefault(first) is null ? first : second;
    }

    public WeaponData? GetQVWeaponData(QVWeaponType type)
    {
        if (weaponDict.Count == 0)
            foreach (var data in Data.All<WeaponData>())
                weaponDict.TryAdd(data.type, data);
        return weaponDict.GetValueOrDefault(type);
    }

    public QVWeaponType? GetWeaponTypeByItemId(int itemId) =>
        Entry(itemId, nameof(GetWeaponTypeByItemId))?.prefab?.Get<QVWeapon>()?.data.type;

    /// <summary>Not used by the game: returns the ID of the first item with this weapon type, or -1 if there is none.</summary>
    public int GetWeaponItemIdByType(QVWeaponType type)
    {
        foreach (var entry in _itemDatabaseDictionary.Values)
            if (entry.itemType == ItemGreaterType.Weapon && entry.prefab?.Get<QVWeapon>()?.data.type == type)
                return entry.id;
        return -1;
    }

    /// <summary>Creates the data for a new item, or returns null if there is no item with this ID.</summary>
    /// <param name="rankRollOverride">If this is negative, the value is random and depends on <paramref name="luck"/>.</param>
    public static QVInventory.QVItemData? CreateItemData(
        int itemId, ItemRank itemGrade, int upgradeLevel, ItemRefinementQuality itemRefinementQuality, float luck = 0, float rankRollOverride = -1,
        bool isTestItem = false, bool isSpecialItem = false)
    {
        if (ST.ContentManager.GetItemData(itemId) is not { } entry)
            return null;
        bool isRelic = entry.itemType == ItemGreaterType.Relic;
        return new()
        {
            itemId = itemId,
            itemGrade = itemGrade,
            upgradeLevel = isRelic ? Math.Clamp(upgradeLevel, 0, RelicSettings.maxRelicLevel) : upgradeLevel,
            itemRefinementQuality = isRelic ? ItemRefinementQuality.Normal : itemRefinementQuality,
            itemType = entry.itemType,
            rankRoll = rankRollOverride >= 0 ? rankRollOverride : GameProgressConfig.RollForRankProc(luck),
            isTestItem = isTestItem,
            isSpecialItem = isSpecialItem,
            isSecured = entry.isSecuredOnDrop,
        };
    }

    /// <summary>Creates a hidden instance of an item, so that windows can read its stats and effects. Both results are null if that fails.</summary>
    public (QVItem?, QVInventory.QVItemData?) CreateDummyItem(int itemId, QVInventory.QVItemData dummyItemData)
    {
        var data = CreateItemData(
            itemId, dummyItemData.itemGrade, dummyItemData.upgradeLevel, dummyItemData.itemRefinementQuality, 0, dummyItemData.rankRoll,
            dummyItemData.isTestItem, dummyItemData.isSpecialItem);
        if (data is null || GetItemPrefab(itemId)?.Instantiate(ST.WorldManager.OrNull()?.world).Get<QVItem>() is not { } item)
            return default;
        item.dummyItem = true;
        item.BindItemData(data, ST.GameplayManager.player);
        item.Transform.Position = new(-2000);
        item.Transform.LocalScale *= 0.1f;
        item.Object.Active = false;
        return (item, data);
    }

    /// <summary>Returns whether a temporary item has expired. If it has, it is removed from the inventory.</summary>
    public bool IsItemExpired(QVInventory.QVItemData itemData)
    {
        if (itemData.expirationDate is not { } end || end >= ZavikTimeManager.ServerTime)
            return false;
        ST.UIManager.AddNotification($"<color=red>{ST.Text("x_has_expired", GetItemName(itemData.itemId))}</color>", NotificationType.System);
        var inventory = ST.GameplayManager.player.inventory;
        if (inventory.SlotOf(itemData) is { } slot)
            inventory.UnequipItem(slot, doUpdates: true);
        inventory.RemoveItem(itemData);
        ST.SaveManager.ForcedRemoteAndLocalSave();
        OnItemExpired.Raise(itemData);
        return true;
    }
}
