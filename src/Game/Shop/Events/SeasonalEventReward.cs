namespace Game;

/// <summary>A reward of a seasonal event. <see cref="itemType"/> determines which of the other fields is used.</summary>
public sealed class SeasonalEventReward
{
    public SeasonalEventRewardItemType itemType;
    public SeasonalCurrencyRewardData currencyData = new();
    public SeasonalHConsumableItemRewardData consumableItemData = new();
    public SeasonalItemRewardData itemData = new();
}

public sealed class SeasonalCurrencyRewardData
{
    public CurrencyType currencyType;
    public long amount;
}

public sealed class SeasonalHConsumableItemRewardData
{
    public ConsumableItemType consumableType;
    public int itemId;
}

public sealed class SeasonalItemRewardData
{
    public int itemId;
    public int upgradeLevel;

    /// <summary>Value of an <see cref="ItemRank"/>.</summary>
    public int itemRank;

    /// <summary>Value of an <see cref="ItemRefinementQuality"/>.</summary>
    public int refinementQuality;

    /// <summary>The item's power within its rank, or a negative number for a random one.</summary>
    public float rankPower;

    public QVInventory.QVItemData? CreateItem() =>
        ContentDatabase.CreateItemData(itemId, (ItemRank)itemRank, upgradeLevel, (ItemRefinementQuality)refinementQuality, 0, rankPower);
}

/// <summary>A possible reward of a draw.</summary>
public sealed class SeasonalEventAttemptReward
{
    public SeasonalEventReward reward = new();

    /// <summary>Chance per draw (0 to 100).</summary>
    public float chanceToDrop;
}
