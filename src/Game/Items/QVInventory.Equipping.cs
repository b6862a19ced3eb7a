namespace Game;

public partial class QVInventory
{
    /// <summary>Puts an item on where it belongs, unless a rule forbids it.</summary>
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
        // What it takes the place of counts no more.
        if (PerfectJewelsOf(record) > 0
            && HeroEquipment.Sum(worn => worn.Key == slot ? 0 : PerfectJewelsOf(worn.Value)) >= JewelFeatureSettings.maxUniqueJewels)
        {
            ST.UIManager.AddNotification(
                ST.Text("perfect_jewel_limit", JewelFeatureSettings.maxUniqueJewels), NotificationType.System);
            return;
        }

        UnequipItem(slot, false);
        (record.isEquipped, record.isStashed) = (true, false);
        activeEquipment[slot] = record;
        Wear(record);
        if (IsHeros)
            OnItemEquipped?.Invoke(slot, record);
        DoItemRelatedUpdates(record.itemId);
        Save();
        CheckForTestItem();
    }

    /// <param name="doUpdates">Off when something else is put on at once.</param>
    public void UnequipItem(EquipmentSlot slot, bool doUpdates)
    {
        if (activeEquipment[slot] is not { } record)
            return;
        // At once: what they have given their owner is gone before the next line.
        foreach (var behaviour in record.itemInstance ?? [])
            if (behaviour.Alive())
                behaviour.Object.DestroyNow();
        record.isEquipped = false;
        record.itemInstance = null;
        activeEquipment[slot] = null;
        if (IsHeros)
            OnItemUnEquipped?.Invoke(slot, record);
        if (doUpdates)
            DoItemRelatedUpdates(record.itemId);
        Save();
        CheckForTestItem();
    }

    public void UnequipAllItems()
    {
        foreach (var slot in Enum.GetValues<EquipmentSlot>())
            UnequipItem(slot, true);
    }

    private static bool IsSecondCopy(QVItemData record, ItemGreaterType type, EquipmentSlot first, EquipmentSlot second) =>
        record.itemType == type && (HeroEquipment[first]?.itemId == record.itemId || HeroEquipment[second]?.itemId == record.itemId);

    private static int PerfectJewelsOf(QVItemData? record) => record?.jewels?.Count(static jewel => jewel.rank == ItemRank.Eternal) ?? 0;

    private void Wear(QVItemData record)
    {
        record.itemInstance = ST.GameplayManager.EquipItemTo(owner, record.itemId);
        foreach (var behaviour in record.itemInstance ?? [])
            behaviour.BindItemData(record, owner);
    }

    private void WearLoadedItems()
    {
        var jewels = ST.SaveManager.playerProgressData.jewelsData;
        // A jewel in an item that is gone would be lost.
        if (IsHeros)
            foreach (string id in jewels.equippedJewels.Keys.Except(inventory.Select(static record => record.uniqueId ?? "")).ToList())
                jewels.equippedJewels.Remove(id);
        foreach (var record in inventory)
        {
            // The save's texts of the items hold copies; what counts is the player's own jewels.
            if (JewelFeatureSettings.CanHaveSocket(record.itemGrade))
            {
                var socketed = jewels.GetEquippedJewelsFor(record.uniqueId ?? "")
                    .Select(jewel => jewels.GetJewelProgress(jewel.rank, jewel.family)).OfType<JewelProgress>().ToList();
                record.jewels = socketed.Count > 0 ? socketed : null;
            }
            if (record.isEquipped)
                EquipItem(record);
        }
        // What the rules no longer allow goes back into the bag.
        foreach (var record in inventory)
            if (record.isEquipped && SlotOf(record) is null)
                record.isEquipped = false;
    }

    public void DoItemRelatedUpdates(int itemId)
    {
        (owner as QVHumanoidActor)?.ItemRelatedUpdates(ST.ContentManager.GetItemData(itemId)!.itemType);
        if (IsHeros)
            ST.MasteryManager.ScheduleTalentUpdate();
        ST.GameplayManager.CalculatePlayerPower();
    }

    private void CheckForTestItem() => testItemEquipped = activeEquipment.Values.Any(static item => item?.isTestItem == true);
}
