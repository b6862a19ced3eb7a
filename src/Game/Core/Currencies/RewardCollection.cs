namespace Game;

public sealed class CurrencyReward
{
    /// <summary>Not used by the game.</summary>
    public string? name;
    public CurrencyType currencyType;
    public long currencyAmount;
}

public sealed class ItemReward
{
    /// <summary>Not used by the game.</summary>
    public string? name;
    public int itemId;
    public ItemRank itemGrade;
    public ItemRefinementQuality itemRefinementQuality;
    public int upgradeLevel;
    public float rankRoll = 0.5f;

    /// <summary>If this is set, the reward is a consumable of this type, and <see cref="itemId"/> identifies it.</summary>
    public ConsumableItemType? consumableItemType;
}

/// <summary>
/// Rewards that the player gets together. The Grant methods give something to the player, save, and add it to this list, which
/// <see cref="UIManager.RewardsClaimed"/> can then show. Gift codes contain such a list as well. All fields are optional.
/// </summary>
public sealed class RewardCollection
{
    public CurrencyReward[]? currencyRewards;
    public ItemReward[]? itemRewards;
    public List<QVInventory.QVConsumableItemData>? consumableItems;
    public int xpReward;
    public int masteryXpReward;
    public List<JewelIdentification>? jewelIdentifications;

    /// <param name="isSeparate">Whether to list this amount separately. By default, amounts of the same currency are combined.</param>
    public RewardCollection Grant(CurrencyType currency, long amount, bool isSeparate = false)
    {
        ST.CurrencyManager.AddAmount(currency, amount);
        if (!isSeparate && currencyRewards?.FirstOrDefault(reward => reward.currencyType == currency) is { } listed)
            listed.currencyAmount += amount;
        else
            currencyRewards = AppendToArray(currencyRewards, new() { currencyType = currency, currencyAmount = amount });
        return Save();
    }

    public RewardCollection Grant(QVInventory.QVItemData item, bool alsoEquip = false)
    {
        ST.GameplayManager.player.inventory.AddItemToInventory(item, alsoEquip);
        itemRewards = AppendToArray(itemRewards, new()
        {
            itemId = item.itemId,
            itemGrade = item.itemGrade,
            itemRefinementQuality = item.itemRefinementQuality,
            upgradeLevel = item.upgradeLevel,
            rankRoll = item.rankRoll,
        });
        return Save();
    }

    public RewardCollection Grant(QVInventory.QVConsumableItemData consumable)
    {
        ST.GameplayManager.player.inventory.AddConsumableItemToInventory(consumable);
        (consumableItems ??= []).Add(consumable);
        return Save();
    }

    /// <summary>Unlocks a jewel that the player doesn't own yet.</summary>
    public RewardCollection Grant(JewelIdentification jewel)
    {
        ST.SaveManager.playerProgressData.jewelsData.UnlockJewel(jewel.rank, jewel.family);
        (jewelIdentifications ??= []).Add(jewel);
        return Save();
    }

    public RewardCollection GrantXp(float amount)
    {
        ST.GameplayManager.playerLevelController.GainXp(amount);
        xpReward += (int)amount;
        return Save();
    }

    private RewardCollection Save()
    {
        ST.SaveManager.ForcedRemoteAndLocalSave();
        return this;
    }

    private static T[] AppendToArray<T>(T[]? array, T item) => [.. array ?? [], item];
}
