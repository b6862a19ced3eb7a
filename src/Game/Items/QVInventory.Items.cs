namespace Game;

public partial class QVInventory
{
    private const int OverloadItemCount = 200;
    private const float OverloadCheckDelay = 0.1f;

    /// <summary>Adds an existing item to the inventory.</summary>
    public void AddItemToInventory(QVItemData record, bool alsoEquip)
    {
        Add(record, alsoEquip);
        NotifyTooMuchItems();
    }

    /// <summary>Creates an item and adds it to the inventory. Doesn't warn the player if there are too many items.</summary>
    /// <param name="rankRollOverride">The item's rank power, or null to roll it.</param>
    public void AddItemToInventory(
        int itemId, ItemRank itemGrade, int upgradeLevel, ItemRefinementQuality itemRefinementQuality, bool alsoEquip, float? rankRollOverride = null)
    {
        float luck = IsHeroInventory ? owner.stats.GetActualStatCapped(Stat.Luck) : 0;
        if (ContentDatabase.CreateItemData(itemId, itemGrade, upgradeLevel, itemRefinementQuality, luck) is not { } record)
            return;
        if (rankRollOverride is { } roll)
            record.rankRoll = roll;
        Add(record, alsoEquip);
    }

    private void Add(QVItemData record, bool alsoEquip)
    {
        if (alsoEquip)
            EquipItem(record);
        record.seenInInventoryFlag = false;
        inventory.Add(record);
        Save();
        ST.GameplayManager.OnItemChanged.Raise(record);
    }

    public void AddConsumableItemToInventory(QVConsumableItemData record)
    {
        consumableInventory?.Add(record);
        ST.GameplayManager.OnConsumableItemLoot.Raise();
        ST.SaveManager.ForcedRemoteAndLocalSave();
        ST.UIManager.footer.OrNull()?.UpdateFooterBadges();
    }

    public void ConsumableUsed(QVConsumableItemData record)
    {
        consumableInventory?.Remove(record);
        ST.SaveManager.ForcedRemoteAndLocalSave();
        ST.GameplayManager.OnConsumableItemUsed.Raise();
    }

    public void RemoveItem(QVItemData record)
    {
        if (IsHeroInventory && record.isEquipped)
        {
            if (SlotOf(record) is { } slot)
                UnequipItem(slot, doUpdates: true);
            else
                Log.Error("Item is equipped but not found in equipment slots (msg from salvage)");
        }
        string id = record.uniqueId ?? "";
        var jewels = ST.SaveManager.playerProgressData.jewelsData;
        foreach (var jewel in jewels.GetEquippedJewelsFor(id).ToList())
            jewels.UnequipJewel(jewel, record);
        jewels.equippedJewels.Remove(id);
        inventory.Remove(record);
        Save();
        if (IsHeroInventory)
            OnItemRemoved.Raise(record);
    }

    /// <summary>Warns the player if the bag contains too many items. Calls in quick succession are combined.</summary>
    private void NotifyTooMuchItems() => this.OnceSoon(WarnIfOverloaded, OverloadCheckDelay);

    private void WarnIfOverloaded()
    {
        if (IsHeroInventory && GetItemCountInBag() >= OverloadItemCount)
            ST.UIManager.Explain("inventory_overloaded_title", "inventory_overloaded_desc", 600);
    }
}
