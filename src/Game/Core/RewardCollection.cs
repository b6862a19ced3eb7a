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

    /// <summary>If this is set, the reward is a consumable of this type, and <see cref="itemId"/> identifies it.</summary>
    public ConsumableItemType? consumableItemType;

    /// <summary>Creates a reward that shows an item the hero has received.</summary>
    public static ItemReward Of(QVInventory.QVItemData item) => new()
    {
        itemId = item.itemId,
        itemGrade = item.itemGrade,
        itemRefinementQuality = item.itemRefinementQuality,
        upgradeLevel = item.upgradeLevel,
        rankRoll = item.rankRoll,
    };
}

/// <summary>Rewards that the player gets together. All fields are optional.</summary>
public sealed class RewardCollection
{
    public CurrencyReward[]? currencyRewards;
    public ItemReward[]? itemRewards;
    public List<QVInventory.QVConsumableItemData>? consumableItems;
    public int xpReward;
    public int masteryXpReward;
    public List<JewelIdentification>? jewelIdentifications;
}
