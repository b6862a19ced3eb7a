namespace Game;

/// <summary>What an event pays; only the record that the type names is read.</summary>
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

    /// <summary>Number of an <see cref="ItemRank"/>.</summary>
    public int itemRank;

    /// <summary>Number of an <see cref="ItemRefinementQuality"/>.</summary>
    public int refinementQuality;

    /// <summary>The item's power within its rank.</summary>
    public float rankPower;

    public QVInventory.QVItemData? Make() =>
        ContentDatabase.CreateItemData(itemId, (ItemRank)itemRank, upgradeLevel, (ItemRefinementQuality)refinementQuality, 0, rankPower);
}

/// <summary>A reward that an attempt may draw.</summary>
public sealed class SeasonalEventAttemptReward
{
    public SeasonalEventReward reward = new();

    /// <summary>In percent.</summary>
    public float chanceToDrop;
}
