namespace Game;

/// <summary>The rules of jewels.</summary>
[NotBuilt]
public static partial class JewelFeatureSettings
{
    public const int maxStar = 5;
    public const int maxJewelLevel = 100;
    public const ItemRank minRarityForJewelSocket = ItemRank.Eternal;

    /// <summary>The ranks at which a slot's items get another socket. Other slots have none.</summary>
    public static readonly OrderedDictionary<EquipmentSlot, List<ItemRank>> jewelSlotsByEquipmentSlot = new()
    {
        [EquipmentSlot.Weapon] = [ItemRank.Eternal],
        [EquipmentSlot.Head] = [ItemRank.Eternal],
        [EquipmentSlot.Shoulder] = [ItemRank.Eternal],
        [EquipmentSlot.Chest] = [ItemRank.Eternal],
        [EquipmentSlot.Back] = [ItemRank.Eternal],
        [EquipmentSlot.Gloves] = [ItemRank.Eternal],
        [EquipmentSlot.Pants] = [ItemRank.Eternal],
        [EquipmentSlot.Boots] = [ItemRank.Eternal],
        [EquipmentSlot.Jewelry1] = [ItemRank.Eternal],
        [EquipmentSlot.Jewelry2] = [ItemRank.Eternal],
        [EquipmentSlot.Necklace] = [ItemRank.Eternal],
    };

    public static int GetLevelCapForJewelStar(int star) => star is >= -1 and < maxStar ? 20 * (star + 1) : maxJewelLevel;

    public static bool CanHaveSocket(ItemRank rank) => rank >= minRarityForJewelSocket;

    /// <summary>None for slots without sockets.</summary>
    public static IReadOnlyList<ItemRank>? GetSocketUnlockRanks(EquipmentSlot slot) => jewelSlotsByEquipmentSlot.GetValueOrDefault(slot);

    public static int GetSocketCountForEquipment(EquipmentSlot slot, ItemRank rank) =>
        CanHaveSocket(rank) && jewelSlotsByEquipmentSlot.TryGetValue(slot, out var unlocks) ? unlocks.Count(unlock => unlock <= rank) : 0;

    /// <summary>What a socketed jewel adds to the hero's power.</summary>
    [NotBuilt]
    public static int CalculateHeroPowerForJewel(JewelProgress jewel)
    {
        NotBuilt.Report();
        return 0;
    }

    /// <summary>Tier and name.</summary>
    [NotBuilt]
    public static string GetJewelFullName(ItemRank rank, JewelFamily jewelFamily)
    {
        NotBuilt.Report();
        return $"{rank} {jewelFamily}";
    }

    /// <summary>Something can be carved or claimed for nothing.</summary>
    [NotBuilt]
    public static bool AnyRedDotAvailable()
    {
        NotBuilt.Report();
        return false;
    }
}
