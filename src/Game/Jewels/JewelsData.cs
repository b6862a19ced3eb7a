namespace Game;

/// <summary>
/// The player's jewels, as stored in the save. Items refer to the same <see cref="JewelProgress"/> objects, so that upgrades also reach them. The save only
/// stores which item contains which jewel; after loading, the inventory restores the references.
/// </summary>
public class JewelsData
{
    public OrderedDictionary<ItemRank, OrderedDictionary<JewelFamily, JewelProgress>> jewelProgress = [];

    /// <summary>The jewels in each item. The key is the unique id of the item.</summary>
    public OrderedDictionary<string, List<JewelIdentification>> equippedJewels = [];

    /// <summary>Number of carvings since the last eternal jewel.</summary>
    public int guaranteedCarvingCounter;

    public Event<ItemRank, JewelFamily> OnJewelUnlocked = new();

    /// <summary>Raised when the player has upgraded the level or the stars of a jewel, even if the value was already at its limit.</summary>
    public Event<ItemRank, JewelFamily> OnJewelUpgraded = new();

    public Event<ItemRank, JewelFamily, QVInventory.QVItemData> OnJewelSocketedInAnItem = new();

    /// <summary>Raised by <see cref="UnequipJewel"/>. The item is null if the jewel was removed from all items.</summary>
    public Event<ItemRank, JewelFamily, QVInventory.QVItemData?> OnJewelRemovedFromAnItem = new();

    private static List<QVInventory.QVItemData> Items => ST.SaveManager.playerProgressData.inventoryData;

    public IEnumerable<JewelProgress> GetOwnedJewels() => jewelProgress.Values.SelectMany(families => families.Values);

    public JewelProgress? GetJewelProgress(ItemRank rank, JewelFamily family) =>
        jewelProgress.GetValueOrDefault(rank)?.GetValueOrDefault(family);

    public bool IsJewelUnlocked(ItemRank rank, JewelFamily family) => GetJewelProgress(rank, family) is not null;

    /// <summary>Returns whether this object is one of the player's own jewels. False for a copy with the same values.</summary>
    public bool IsJewelProgressExist(JewelProgress progress) => ReferenceEquals(GetJewelProgress(progress.rank, progress.family), progress);

    public void UnlockJewel(ItemRank rank, JewelFamily family)
    {
        if (IsJewelUnlocked(rank, family))
        {
            Log.Error($"[JewelsData] Trying to unlock jewel that is already unlocked! Rank: {rank}, Family: {family}");
            return;
        }
        if (!jewelProgress.TryGetValue(rank, out var families))
            jewelProgress.Add(rank, families = []);
        families.Add(family, new JewelProgress { rank = rank, family = family, level = 1 });
        OnJewelUnlocked.Raise(rank, family);
        UpdatePowerAndSave();
    }

    /// <summary>
    /// Increases the level by 1, up to the limit for the jewel's stars. Raises <see cref="OnJewelUpgraded"/> even if the level stays the same.
    /// </summary>
    public void UpgradeJewelLevel(ItemRank rank, JewelFamily family) =>
        Upgrade(rank, family, jewel => jewel.level = Math.Min(jewel.level + 1, JewelFeatureSettings.GetLevelCapForJewelStar(jewel.star)));

    public void UpgradeJewelStar(ItemRank rank, JewelFamily family) =>
        Upgrade(rank, family, jewel => jewel.star = Math.Min(jewel.star + 1, JewelFeatureSettings.maxStar));

    /// <summary>Returns the jewels in an item. The list is empty if there are none.</summary>
    public List<JewelIdentification> GetEquippedJewelsFor(string itemUniqueId) => equippedJewels.GetValueOrDefault(itemUniqueId) ?? [];

    public bool IsJewelEquipped(ItemRank rank, JewelFamily family) => GetEquippedJewelUniqueId(rank, family) is not null;

    /// <summary>Returns the unique id of the item that contains the jewel, or null if there is none.</summary>
    public string? GetEquippedJewelUniqueId(ItemRank rank, JewelFamily family) =>
        equippedJewels.FirstOrDefault(entry => entry.Value.Any(jewel => jewel.rank == rank && jewel.family == family)).Key;

    /// <summary>Not used by the game.</summary>
    public List<JewelProgress> GetEquippedJewels() =>
        [.. equippedJewels.Values.SelectMany(jewels => jewels).Select(jewel => GetJewelProgress(jewel.rank, jewel.family)).OfType<JewelProgress>()];

    /// <summary>
    /// Puts a jewel into an item and removes it from any other item. If no socket is free, the item's first jewel is removed. Doesn't save the game.
    /// </summary>
    public void EquipJewel(QVInventory.QVItemData itemData, JewelIdentification jewelId)
    {
        if (!Items.Contains(itemData))
        {
            Log.Error($"[JewelsData] Trying to equip jewel to an item that the player does not own! ItemId: {itemData.itemId}");
            return;
        }
        var holders = Items.Where(item => item.jewels?.Any(jewel => Matches(jewel, jewelId)) == true).ToList();
        if (holders.Contains(itemData))
            return;
        foreach (var holder in holders)
            UnequipJewel(jewelId, holder);

        string id = itemData.uniqueId ?? "";
        equippedJewels.TryAdd(id, []);
        if (!JewelFeatureSettings.CanHaveSocket(itemData.itemGrade))
        {
            Log.Error($"[JewelsData] Trying to equip jewel to an item that cannot have sockets! ItemId: {itemData.itemId}, Grade: {itemData.itemGrade}");
            return;
        }

        if (itemData.jewels is [var first, ..] && itemData.jewels.Count >= JewelFeatureSettings.GetSocketCount(itemData))
        {
            UnequipJewel(new JewelIdentification { rank = first.rank, family = first.family }, itemData);
            equippedJewels.TryAdd(id, []);
        }

        if (!equippedJewels[id].Contains(jewelId))
            equippedJewels[id].Add(jewelId with { });
        itemData.jewels ??= [];
        if (GetJewelProgress(jewelId.rank, jewelId.family) is { } progress)
        {
            itemData.jewels.Add(progress);
            itemData.InvalidateCachePub();
        }
        else
        {
            Log.Error("[JewelsData] Progress not found for equipped jewel...");
        }
        UpdatePowerIfEquipped(itemData);
        OnJewelSocketedInAnItem.Raise(jewelId.rank, jewelId.family, itemData);
    }

    /// <summary>Removes a jewel from an item, or from all items if <paramref name="itemData"/> is null. Doesn't save the game.</summary>
    public void UnequipJewel(JewelIdentification jewelId, QVInventory.QVItemData? itemData = null)
    {
        if (itemData is not null)
        {
            TakeOut(jewelId, itemData.uniqueId ?? "", itemData);
            UpdatePowerIfEquipped(itemData);
        }
        else
        {
            foreach (string id in equippedJewels.Keys.ToList())
                TakeOut(jewelId, id, Items.Find(item => item.uniqueId == id));
        }
        OnJewelRemovedFromAnItem.Raise(jewelId.rank, jewelId.family, itemData);
    }

    private static bool Matches(JewelProgress jewel, JewelIdentification id) => jewel.rank == id.rank && jewel.family == id.family;

    private static void UpdatePowerIfEquipped(QVInventory.QVItemData item)
    {
        if (item.isEquipped)
            ST.GameplayManager.CalculatePlayerPower();
    }

    private static void UpdatePowerAndSave()
    {
        ST.GameplayManager.CalculatePlayerPower();
        ST.SaveManager.ForcedRemoteAndLocalSave();
    }

    private void TakeOut(JewelIdentification jewelId, string id, QVInventory.QVItemData? item)
    {
        if (!equippedJewels.TryGetValue(id, out var jewels))
            return;
        jewels.RemoveAll(jewel => jewel == jewelId);
        if (jewels.Count == 0)
            equippedJewels.Remove(id);
        if (item?.jewels?.RemoveAll(jewel => Matches(jewel, jewelId)) > 0)
            item.InvalidateCachePub();
        if (item?.jewels is [])
            item.jewels = null;
    }

    private void Upgrade(ItemRank rank, JewelFamily family, Action<JewelProgress> upgrade)
    {
        if (GetJewelProgress(rank, family) is not { } jewel)
        {
            Log.Error($"[JewelsData] Trying to upgrade jewel that is not unlocked! Rank: {rank}, Family: {family}");
            return;
        }
        upgrade(jewel);

        // Items cache their saved text. Without this, other players would still see the old level of the jewel.
        foreach (var item in Items.Where(item => item.jewels?.Contains(jewel) == true))
            item.InvalidateCachePub();
        OnJewelUpgraded.Raise(rank, family);
        UpdatePowerAndSave();
    }
}
