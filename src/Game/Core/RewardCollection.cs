namespace Game;

public sealed class CurrencyReward
{
    public string? name;
    public CurrencyType currencyType;
    public long currencyAmount;
}

public sealed class ItemReward
{
    public string? name;
    public int itemId;
    public ItemRank itemGrade;
    public ItemRefinementQuality itemRefinementQuality;
    public int upgradeLevel;
    public float rankRoll = 0.5f;

    /// <summary>Set: the reward is a consumable of this type, and the id names which.</summary>
    public ConsumableItemType? consumableItemType;

    /// <summary>Shows an item that the hero has got.</summary>
    public static ItemReward Of(QVInventory.QVItemData item) => new()
    {
        itemId = item.itemId,
        itemGrade = item.itemGrade,
        itemRefinementQuality = item.itemRefinementQuality,
        upgradeLevel = item.upgradeLevel,
        rankRoll = item.rankRoll,
    };
}

/// <summary>A bundle that a feature hands out at once; every field may be empty.</summary>
public sealed class RewardCollection
{
    public CurrencyReward[]? currencyRewards;
    public ItemReward[]? itemRewards;
    public List<QVInventory.QVConsumableItemData>? consumableItems;
    public int xpReward;
    public int masteryXpReward;
    public List<JewelIdentification>? jewelIdentifications;
}
