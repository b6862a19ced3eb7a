using System.Numerics;

namespace Game;

public partial class ContentDatabase
{
    /// <summary>After a timed item has gone.</summary>
    public event Action<QVInventory.QVItemData>? OnItemExpired;

    /// <summary>The set of a piece of armour.</summary>
    [NotBuilt]
    public SetType GetSetType(int itemId)
    {
        NotBuilt.Report();
        return SetType.None;
    }

    /// <summary>Where the item would be worn; of two equal slots the free one.</summary>
    /// <param name="slots">By default what the hero wears.</param>
    [NotBuilt]
    public EquipmentSlot GetAppropriateSlot(int itemId, OrderedDictionary<EquipmentSlot, QVInventory.QVItemData?>? slots = null)
    {
        NotBuilt.Report();
        return EquipmentSlot.Weapon;
    }

    [NotBuilt]
    public WeaponData? GetQVWeaponData(QVWeaponType type)
    {
        NotBuilt.Report();
        return null;
    }

    [NotBuilt]
    public QVWeaponType? GetWeaponTypeByItemId(int itemId)
    {
        NotBuilt.Report();
        return null;
    }

    /// <summary>-1 for none.</summary>
    [NotBuilt]
    public int GetWeaponItemIdByType(QVWeaponType type)
    {
        NotBuilt.Report();
        return -1;
    }

    // Draws.

    /// <summary>One of the items that pass, all equally likely.</summary>
    [NotBuilt]
    public ItemDatabase.ItemDatabaseEntry? RandomItemID(
        Func<ItemDatabase.ItemDatabaseEntry, bool> filter, bool ignoreLevel, int worldId = -1, GameMode? gameMode = null,
        bool ignoreWorldLevelCheck = false, bool ignoreGameModeDropCheck = false)
    {
        NotBuilt.Report();
        return null;
    }

    [NotBuilt]
    public List<int>? GetAllItemID(
        Func<ItemDatabase.ItemDatabaseEntry, bool> filter, bool ignoreLevel, int worldId = -1, GameMode? gameMode = null,
        bool ignoreWorldLevelCheck = false, bool ignoreGameModeDropCheck = false)
    {
        NotBuilt.Report();
        return null;
    }

    /// <summary>An ordinary reward; -1 for none.</summary>
    [NotBuilt]
    public int RandomItemID()
    {
        NotBuilt.Report();
        return -1;
    }

    [NotBuilt]
    public int RandomItemIDForShopTreasure()
    {
        NotBuilt.Report();
        return -1;
    }

    [NotBuilt]
    public List<int>? GetAllItemsThatCanDropFromShopTreasure()
    {
        NotBuilt.Report();
        return null;
    }

    [NotBuilt]
    public SpecificItemDrop RandomItemIDForEnemyDrop(EnemyType enemyType)
    {
        NotBuilt.Report();
        return new(-1, 0);
    }

    [NotBuilt]
    public List<int> GetItemIdsWithSpecificEnemyDrop(EnemyType enemyType)
    {
        NotBuilt.Report();
        return [];
    }

    // Records.

    /// <summary>A new copy of an item.</summary>
    /// <param name="rankRollOverride">Below 0 it is rolled with the luck.</param>
    [NotBuilt]
    public static QVInventory.QVItemData? CreateItemData(
        int itemId, ItemRank itemGrade, int upgradeLevel, ItemRefinementQuality itemRefinementQuality, float luck = 0, float rankRollOverride = -1,
        bool isTestItem = false, bool isSpecialItem = false)
    {
        NotBuilt.Report();
        return new() { itemId = itemId, itemGrade = itemGrade, upgradeLevel = upgradeLevel, itemRefinementQuality = itemRefinementQuality };
    }

    /// <summary>A hidden copy of the item whose stats can be read.</summary>
    [NotBuilt]
    public (QVItem?, QVInventory.QVItemData?) CreateDummyItem(int itemId, QVInventory.QVItemData dummyItemData)
    {
        NotBuilt.Report();
        return default;
    }

    /// <summary>Takes a timed item away once its time is over.</summary>
    [NotBuilt]
    public bool IsItemExpired(QVInventory.QVItemData itemData)
    {
        NotBuilt.Report();
        return false;
    }

    // Warnings on the ground.

    [NotBuilt]
    public SceneObject? ShowDangerZoneCircle(
        Vector3 pos, float duration, float initialVal, float finalVal, Transform? snapTo = null, float stopSnapAfter = 0, Vector3? offset = null)
    {
        NotBuilt.Report();
        return null;
    }
}
