namespace Game;

/// <summary>The name tag above a drop; picks it up when the hero is near.</summary>
[NotBuilt]
public partial class ItemTagController : Component
{
    /// <summary>Names a thing of the world instead of a drop.</summary>
    public bool IsSpecialWorldPickUpTag;

    [NotAuthored] public ItemDropController? droppedItem;
    [NotAuthored] public bool readyToPickUp;
    [NotAuthored] public bool looted;

    /// <summary>Squared.</summary>
    [NotBuilt]
    public float lootDistance
    {
        get
        {
            NotBuilt.Report();
            return 25;
        }
    }

    [NotBuilt]
    public void SetData(
        ConsumableItemType consumableType, int id, ItemDropController itemDrop, QVInventory.QVConsumableItemData? setConsumableData = null) =>
        NotBuilt.Report();

    [NotBuilt]
    public void SetData(string itemName, ItemRank itemGrade, ItemGreaterType itemType, int upgradeLevel, ItemDropController droppedItem) => NotBuilt.Report();

    [NotBuilt]
    public void SetData(CurrencyType type, int quantity, ItemDropController droppedItem) => NotBuilt.Report();

    /// <summary>Unseen, and picked up at once.</summary>
    [NotBuilt]
    public void SetPowerUp(ItemDropController droppedPowerUp) => NotBuilt.Report();

    /// <summary>Picks the drop up when that is allowed.</summary>
    [NotBuilt]
    public void Looted() => NotBuilt.Report();

    [NotBuilt]
    public void SetActive(bool active) => NotBuilt.Report();

    [NotBuilt]
    public string GetTitle()
    {
        NotBuilt.Report();
        return "";
    }
}
