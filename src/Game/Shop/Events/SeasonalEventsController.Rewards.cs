namespace Game;

// Draws, bonus rewards and purchases. The buttons charge the player before they call these methods.
public partial class SeasonalEventsController
{
    /// <summary>Gems granted for each unit of the event's currency if a purchase is only confirmed after the event.</summary>
    private const int GemsForLateCurrency = 100;

    /// <returns>All rewards combined, and the key of each drawn reward in order. Both are null if the event isn't active.</returns>
    public (RewardCollection? Rewards, List<int>? Keys) AttemptMadeForEvent(SeasonalEventType eventType, int attempts)
    {
        if (!TryGetValidEventData(eventType, out var definition, out var record))
            return default;
        RewardCollection rewards = new();
        List<int> keys = [];
        if (definition.attemptRewards.Count == 0)
        {
            Log.Warning($"No attempt rewards configured for event: {eventType}");
            return (rewards, keys);
        }
        int bigPrize = definition.attemptRewards.MinBy(static entry => entry.Value.chanceToDrop).Key;
        int every = definition.guaranteedBigPrizeEveryAttempts;
        var chance = new Random();
        for (int i = 0; i < attempts; i++)
        {
            record.attemptCountForGuaranteedBigPrize++;
            bool isDue = every >= 1 && record.attemptCountForGuaranteedBigPrize >= every;
            if ((isDue ? bigPrize : Draw(definition, (float)(chance.NextDouble() * 100))) is not { } key)
                continue;
            MergeRewardIntoCollection(definition.attemptRewards[key].reward, rewards);
            keys.Add(key);
            if (key == bigPrize)
                record.attemptCountForGuaranteedBigPrize = 0;
        }
        record.attemptCountTotal += attempts;
        SaveAndRefresh();
        return (rewards, keys);
    }

    private static int? Draw(SeasonalEventDefinition definition, float roll)
    {
        float sum = 0;
        foreach (var (key, reward) in definition.attemptRewards)
            if (roll <= (sum += reward.chanceToDrop))
                return key;
        return null;
    }

    /// <summary>Grants all bonus rewards that have been reached but not claimed, and refreshes the bar.</summary>
    public void ClaimThresholdRewards(SeasonalEventType eventType, RewardSliderBar bar)
    {
        if (!TryGetValidEventData(eventType, out var definition, out var record))
            return;
        var claimed = record.claimedAttemptThresholdRewards;
        int highest = claimed.Keys.DefaultIfEmpty().Max(), progress = record.attemptCountTotal;
        var due = definition.attemptThresholdRewards.Where(entry => entry.Key > highest && entry.Key <= progress).ToList();
        if (due.Count == 0)
        {
            Log.Warning($"No unclaimed threshold rewards for event {eventType} at current progress {progress}.");
            OnAnyPanelUpdatePing.Raise();
            return;
        }
        RewardCollection rewards = new();
        foreach (var (key, reward) in due)
        {
            MergeRewardIntoCollection(reward, rewards);
            claimed[key] = true;
        }
        ST.UIManager.RewardsClaimed(rewards);
        bar.SetUp(eventType);
        SaveAndRefresh();
    }

    public bool PurchasedEventShopItem(SeasonalEventType eventType, int itemId)
    {
        if (!TryGetValidEventData(eventType, out var definition, out var record))
            return false;
        if (!definition.shopItems.TryGetValue(itemId, out var item))
        {
            Log.Error($"No shop item found for ID {itemId} in event {eventType}.");
            return false;
        }
        int bought = record.purchasedShopItems.GetValueOrDefault(itemId);
        if (bought >= item.limit || IsOwned(item.reward))
        {
            Log.Error($"Shop item {itemId} has reached purchase limit of {item.limit} for event {eventType}.");
            return false;
        }
        record.purchasedShopItems[itemId] = bought + 1;
        GiveSeasonalEventReward(item.reward);
        SaveAndRefresh();
        return true;
    }

    public bool PurchasedEventPackItem(SeasonalEventType eventType, int itemId)
    {
        if (!IsEventActive(eventType)
            && GetEventDefinition(eventType)?.packItems.GetValueOrDefault(itemId) is { purchaseType: SeasonalEventPackPurchaseType.IAP } late)
        {
            GrantAfterEvent(eventType, late);
            return true;
        }
        if (!TryGetValidEventData(eventType, out var definition, out var record))
            return false;
        if (!definition.packItems.TryGetValue(itemId, out var pack))
        {
            Log.Error($"No pack item found for ID {itemId} in event {eventType}.");
            return false;
        }
        int bought = record.purchasedPackItems.GetValueOrDefault(itemId);
        if (pack.purchaseType == SeasonalEventPackPurchaseType.Ads)
        {
            if (Progress.GetRemainingLimit(pack.limitType) <= 0)
            {
                Log.Error($"No remaining limit for ads pack item {itemId} in event {eventType}.");
                return false;
            }
            Progress.UseLimit(pack.limitType);
        }
        else if (pack.limit != -1 && bought >= pack.limit)
        {
            Log.Error($"Pack item {itemId} has reached purchase limit of {pack.limit} for event {eventType}.");
            return false;
        }
        record.purchasedPackItems[itemId] = bought + 1;
        GiveSeasonalEventReward(pack.rewards);
        SaveAndRefresh();
        return true;
    }

    /// <summary>
    /// Grants a pack that was bought with real money but only confirmed after the event. The player gets gems instead of the event's worthless
    /// currencies.
    /// </summary>
    private void GrantAfterEvent(SeasonalEventType eventType, SeasonalEventPackItem pack)
    {
        var eventCurrencies = GetEventDefinition(eventType)!.eventRelatedCurrencies;
        OrderedDictionary<CurrencyType, long> rewards = [];
        foreach (var (currency, amount) in pack.rewards)
        {
            bool isWorthless = eventCurrencies.Contains(currency);
            var grantedCurrency = isWorthless ? CurrencyType.Gem : currency;
            rewards[grantedCurrency] = rewards.GetValueOrDefault(grantedCurrency) + (isWorthless ? amount * GemsForLateCurrency : amount);
        }
        GiveSeasonalEventReward(rewards);
    }

    private void SaveAndRefresh()
    {
        ST.SaveManager.ForcedRemoteAndLocalSave();
        OnAnyPanelUpdatePing.Raise();
    }

    /// <summary>Returns whether the reward is a costume or mount that the player already owns.</summary>
    private static bool IsOwned(SeasonalEventReward reward)
    {
        var (type, id) = (reward.consumableItemData.consumableType, reward.consumableItemData.itemId);
        return reward.itemType == SeasonalEventRewardItemType.ConsumableItem && type switch
        {
            ConsumableItemType.Costume => ST.SaveManager.playerAccountData.IsCostumeOwned((Costumes)id),
            ConsumableItemType.Mount => ST.SaveManager.playerProgressData.mountData.IsMountUnlocked((MountType)id),
            _ => false,
        };
    }

    public int GetRemainingShopPurchaseLimit(SeasonalEventType eventType, int itemId)
    {
        if (!TryGetValidEventData(eventType, out var definition, out var record))
            return 0;
        if (definition.shopItems.TryGetValue(itemId, out var item))
            return IsOwned(item.reward) ? 0 : Math.Max(0, item.limit - record.purchasedShopItems.GetValueOrDefault(itemId));
        Log.Warning($"No shop item found for ID {itemId} in event {eventType}.");
        return 0;
    }

    public int GetRemainingPackPurchaseLimit(SeasonalEventType eventType, int itemId)
    {
        if (!TryGetValidEventData(eventType, out var definition, out var record))
            return 0;
        if (definition.packItems.TryGetValue(itemId, out var pack))
            return Math.Max(0, pack.limit - record.purchasedPackItems.GetValueOrDefault(itemId));
        Log.Warning($"No pack item found for index {itemId} in event {eventType}.");
        return 0;
    }

    public bool AnyAttemptAvailable(SeasonalEventType eventType) =>
        TryGetValidEventData(eventType, out var definition, out _) && ST.CurrencyManager.CanAffordCurrency(definition.attemptCurrencyType, 1);

    public bool AnyBigPrizeToSpend(SeasonalEventType eventType) =>
        TryGetValidEventData(eventType, out var definition, out _) && ST.CurrencyManager.GetAmount(definition.bigPrizeCurrencyType) > 0;

    public bool AnyTaskRewardAvailable(SeasonalEventType eventType) =>
        TryGetValidEventData(eventType, out var definition, out _) && RemainingToday(definition.task.limitType, definition.task.dailyLimit) > 0;

    public bool AnyThresholdRewardAvailable(SeasonalEventType eventType) =>
        TryGetValidEventData(eventType, out var definition, out var record)
        && definition.attemptThresholdRewards.Keys.Any(key => key <= record.attemptCountTotal && !record.claimedAttemptThresholdRewards.ContainsKey(key));

    public bool AnyFreeAdPackAvailable(SeasonalEventType eventType) =>
        TryGetValidEventData(eventType, out var definition, out _)
        && definition.packItems.Values.FirstOrDefault(static pack => pack.purchaseType == SeasonalEventPackPurchaseType.Ads) is { } free
        && RemainingToday(free.limitType, free.limit) > 0;

    public void GiveSeasonalEventReward(SeasonalEventReward reward)
    {
        RewardCollection rewards = new();
        MergeRewardIntoCollection(reward, rewards);
        ST.UIManager.RewardsClaimed(rewards);
    }

    public void GiveSeasonalEventReward(OrderedDictionary<CurrencyType, long> currencies)
    {
        RewardCollection rewards = new();
        foreach (var (currency, amount) in currencies)
            rewards.Grant(currency, amount);
        ST.UIManager.RewardsClaimed(rewards);
    }

    /// <summary>Grants a reward and adds it to the rewards that will be shown together.</summary>
    public void MergeRewardIntoCollection(SeasonalEventReward reward, RewardCollection target)
    {
        switch (reward.itemType)
        {
            case SeasonalEventRewardItemType.Currency:
                target.Grant(reward.currencyData.currencyType, reward.currencyData.amount, isSeparate: true);
                break;
            case SeasonalEventRewardItemType.ConsumableItem:
                target.Grant(new QVInventory.QVConsumableItemData(reward.consumableItemData.consumableType, reward.consumableItemData.itemId));
                break;
            case SeasonalEventRewardItemType.Item when reward.itemData.CreateItem() is { } item:
                item.isSecured = true;
                target.Grant(item);
                break;
        }
    }
}
