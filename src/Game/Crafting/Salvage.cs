namespace Game;

/// <summary>Salvages items, and determines which ones match the player's rules.</summary>
public static class Salvage
{
    /// <summary>Returns whether the player's rules select the item. Check <see cref="MustStay"/> as well.</summary>
    public static bool IsChosen(QVInventory.QVItemData item, Options rules)
    {
        if (!rules.selectedSalvageRanks.GetValueOrDefault(item.itemGrade) || item.itemType == ItemGreaterType.Follower && !rules.petsIncludedToSalvage)
            return false;
        bool isWeak = !rules.rankPowerThresholdOn || item.rankRoll < rules.salvageRankPowerThreshold;
        bool isPoor = !rules.refinementThresholdOn || (int)item.itemRefinementQuality.Value < rules.refinementRankThreshold;
        return rules is { rankPowerThresholdOn: true, refinementThresholdOn: true } ? isWeak || isPoor : isWeak && isPoor;
    }

    /// <summary>Returns whether the item can't be salvaged, regardless of the player's rules.</summary>
    public static bool MustStay(QVInventory.QVItemData item) =>
        item.isSecured || item.isSpecialItem || item.isTestItem || item.isTimedItem || item.isEquipped || item.isStashed
            || item.itemType == ItemGreaterType.Relic;

    /// <summary>Removes an item and gives the player its materials. Returns false if the item can't be salvaged.</summary>
    /// <param name="keepsLastWeapon">Whether to keep the item if it is the player's only weapon.</param>
    public static bool Take(QVInventory.QVItemData item, bool keepsLastWeapon)
    {
        var progress = ST.SaveManager.playerProgressData;
        if (MustStay(item))
            return false;
        if (keepsLastWeapon && item.itemType == ItemGreaterType.Weapon
            && progress.inventoryData.Count(static owned => owned.itemType == ItemGreaterType.Weapon) < 2)
            return false;
        bool wasInLoadout = item.itemGrade >= ItemRank.Celestial1 && progress.LoadoutContainsUniqueId(item.uniqueId ?? "");
        ST.GameplayManager.player.inventory.RemoveItem(item);

        var returns = GameProgressConfig.GetSalvageReturn(item);
        Pay(CurrencyType.Gold, returns.TotalGoldSpent);
        Pay(returns.ScrollCurrencyType, returns.TotalScrollsSpent);
        foreach (var (currency, amount) in returns.ForgingMaterialReward)
            Pay(currency, amount);
        // The account's highest hero power may have included this item, so calculate it again.
        if (wasInLoadout)
            ST.SaveManager.playerAccountData.ResetStats();
        ST.GameplayManager.OnItemSalvaged.Raise();
        return true;

        static void Pay(CurrencyType currency, long amount)
        {
            if (amount > 0)
                ST.CurrencyManager.AddAmount(currency, amount);
        }
    }
}
