namespace Game;

/// <summary>A bundle that a feature hands out at once. Gift codes carry one as JSON; every field may be empty.</summary>
public class RewardCollection
{
    public CurrencyReward[]? currencyRewards;
    public ItemReward[]? itemRewards;
    public List<QVInventory.QVConsumableItemData>? consumableItems;
    public int xpReward;
    public int masteryXpReward;
    public List<JewelIdentification>? jewelIdentifications;
}

public class CurrencyReward
{
    public string? name;
    public CurrencyType currencyType;
    public long currencyAmount;
}

public class ItemReward
{
    public string? name;
    public int itemId;
    public ItemRank itemGrade;
    public ItemRefinementQuality itemRefinementQuality;
    public int upgradeLevel;

    /// <summary>The power within its rank.</summary>
    public float rankRoll = 0.5f;

    /// <summary>Set for consumables: then the id is theirs.</summary>
    public ConsumableItemType? consumableItemType;
}
