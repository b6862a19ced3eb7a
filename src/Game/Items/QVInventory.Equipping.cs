namespace Game;

public partial class QVInventory
{
    /// <summary>Equips an item in the slot for its type, unless a rule forbids it.</summary>
    public void EquipItem(QVItemData record)
    {
        if (SlotOf(record) is not null)
            return;
        if (IsSecondCopy(record, ItemGreaterType.Trinket, EquipmentSlot.Trinket, EquipmentSlot.Trinket2)
            || IsSecondCopy(record, ItemGreaterType.Follower, EquipmentSlot.Follower1, EquipmentSlot.Follower2))
        {
            record.isEquipped = false;
            return;
        }
        if (record.isTestItem && ST.GameplayManager.gameMode != GameMode.OpenWorld)
        {
            ST.UIManager.AddNotification($"<color=red>{ST.Text("test_items_only_open_world")}</color>", NotificationType.System);
            return;
        }
        var slot = ST.ContentManager.GetAppropriateSlot(record.itemId);
        // Only a few eternal jewels can be equipped at the same time. Those in the item that is being replaced don't count.
        if (PerfectJewelsOf(record) > 0
            && HeroEquipment.Sum(equipped => equipped.Key == slot ? 0 : PerfectJewelsOf(equipped.Value)) >= JewelFeatureSettings.maxUniqueJewels)
        {
            ST.UIManager.AddNotification(
                ST.Text("perfect_jewel_limit", JewelFeatureSettings.maxUniqueJewels), NotificationType.System);
            return;
        }

        UnequipItem(slot, doUpdates: false);
        record.isEquipped = true;
        record.isStashed = false;
        activeEquipment[slot] = record;
        CreateInstances(record);
        if (IsHeroInventory)
        {
            OnItemEquipped.Raise(slot, record);
            ST.GameplayManager.OnItemChanged.Raise(record);
        }
        DoItemRelatedUpdates(record.itemId);
        Save();
        CheckForTestItem();
    }

    /// <param name="doUpdates">Whether to update talents and hero power. Not needed if another item is equipped right afterwards.</param>
    public void UnequipItem(EquipmentSlot slot, bool doUpdates)
    {
        if (activeEquipment[slot] is not { } record)
            return;
        // Destroy the components immediately, so that their bonuses are removed before the code below runs.
        foreach (var instance in record.itemInstance ?? [])
            if (instance.Alive())
                instance.Object.DestroyNow();
        record.isEquipped = false;
        record.itemInstance = null;
        activeEquipment[slot] = null;
        if (IsHeroInventory)
        {
            OnItemUnEquipped.Raise(slot, record);
            ST.GameplayManager.OnItemChanged.Raise(record);
        }
        if (doUpdates)
            DoItemRelatedUpdates(record.itemId);
        Save();
        CheckForTestItem();
    }

    public void UnequipAllItems()
    {
        foreach (var slot in Enum.GetValues<EquipmentSlot>())
            UnequipItem(slot, doUpdates: true);
    }

    private static bool IsSecondCopy(QVItemData record, ItemGreaterType type, EquipmentSlot first, EquipmentSlot second) =>
        record.itemType == type && (HeroEquipment[first]?.itemId == record.itemId || HeroEquipment[second]?.itemId == record.itemId);

    private static int PerfectJewelsOf(QVItemData? record) => record?.jewels?.Count(static jewel => jewel.rank == ItemRank.Eternal) ?? 0;

    private void CreateInstances(QVItemData record)
    {
        record.itemInstance = ST.GameplayManager.EquipItemTo(owner, record.itemId);
        foreach (var instance in record.itemInstance ?? [])
            instance.BindItemData(record, owner);
    }

    private void WearLoadedItems()
    {
        var jewels = ST.SaveManager.playerProgressData.jewelsData;
        // Free the jewels of items that no longer exist.
        if (IsHeroInventory)
            foreach (string id in jewels.equippedJewels.Keys.Except(inventory.Select(static record => record.uniqueId ?? "")).ToList())
                jewels.equippedJewels.Remove(id);
        foreach (var record in inventory)
        {
            // Saved items contain copies of their jewels. Replace them with the player's actual ones.
            if (JewelFeatureSettings.CanHaveSocket(record.itemGrade))
            {
                var socketed = jewels.GetEquippedJewelsFor(record.uniqueId ?? "")
                    .Select(jewel => jewels.GetJewelProgress(jewel.rank, jewel.family)).OfType<JewelProgress>().ToList();
                record.jewels = socketed.Count > 0 ? socketed : null;
            }
            if (record.isEquipped)
                EquipItem(record);
        }
        // Items that the rules no longer allow go back to the bag.
        foreach (var record in inventory)
            if (record.isEquipped && SlotOf(record) is null)
                record.isEquipped = false;
    }

    public void DoItemRelatedUpdates(int itemId)
    {
        (owner as QVHumanoidActor)?.ItemRelatedUpdates(ST.ContentManager.GetItemData(itemId)!.itemType);
        if (IsHeroInventory)
            ST.MasteryManager.ScheduleTalentUpdate();
        ST.GameplayManager.CalculatePlayerPower();
    }

    private void CheckForTestItem() => testItemEquipped = activeEquipment.Values.Any(static item => item?.isTestItem == true);
}
