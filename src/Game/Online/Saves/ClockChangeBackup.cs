using Newtonsoft.Json;

namespace Game;

/// <summary>
/// A copy of everything that the player can lose when the date jumps forward or back: progress in passes, missions and events, and items that expire. Usually
/// the player was only away for a while. But if the clock was wrong and is corrected later, everything that hasn't ended by then is restored.
/// </summary>
public class ClockChangeBackup
{
    private const int DaysKept = 30;

    /// <summary>Last known date before the jump, and first date after it.</summary>
    public DateTime from, to;

    public PlayerShopData.HeroPass heroPass = new();
    public DateTime heroPassBegan;
    public PlayerShopData.SigninTrackers signinTrackers = new();
    public PlayerLoyaltyData loyaltyData = new();

    [JsonConverter(typeof(SafeEnumKeyDictionaryConverter<LimitedUseageContent, LimitedUsagesData>))]
    public OrderedDictionary<LimitedUseageContent, LimitedUsagesData> limitedUsageData = [];

    public PlayerProgressData.GuildPersonalBountyData? personalGuildBounties;
    public OrderedDictionary<SeasonalEventType, PlayerSeasonalEventData> events = [];

    [JsonConverter(typeof(SafeEnumKeyDictionaryConverter<CurrencyType, SecureLong>))]
    public OrderedDictionary<CurrencyType, SecureLong> eventCurrencies = [];

    public List<QVInventory.QVItemData> items = [];

    /// <summary>
    /// Compares the date with that of the last save. Makes a copy if the date has jumped, and restores one if the clock has been corrected. Call this when the
    /// game starts, before anything expires.
    /// </summary>
    internal static void CheckDate(SaveManager.CombinedPlayerSaveData save, DateTime now)
    {
        var account = save.playerAccountData;
        // Older saves don't contain their date. Labor regenerates constantly, so the date of its last regeneration is a good substitute.
        var (lastDate, backups) = (account.lastDate ?? save.playerProgressData.professionData.lastLaborRegenerationTime ?? now, account.beforeLeaps);
        account.lastDate = now;
        var before = now.Date < lastDate.Date || now - lastDate > TimeSpan.FromDays(1) ? CreateCopy(save, lastDate, now) : null;
        var undone = backups.FindAll(backup => backup.IsUndone(lastDate, now));
        // Restore the oldest copy. There can be several, because the player may have been away while the clock was wrong. Prefer a copy that isn't from the
        // future, but use one if the clock was set back a few days too far.
        (undone.Find(backup => backup.from.Date <= now.Date) ?? undone.FirstOrDefault())?.Restore(save, now);
        backups.RemoveAll(backup => backup.IsUndone(lastDate, now) || backup.IsOutdated(lastDate, now));
        if (before is not null)
            backups.Add(before);
    }

    /// <summary>
    /// Makes a copy if the date is about to jump forward while the game is running. The next start restores it if the clock has been corrected by then.
    /// </summary>
    internal static void DateChanges(SaveManager.CombinedPlayerSaveData save, DateTime lastDate, DateTime now)
    {
        var backups = save.playerAccountData.beforeLeaps;
        // If the clock has already been wrong and corrected since the start, what was lost then is only in the first copy.
        if (now - lastDate <= TimeSpan.FromDays(1) || backups.Exists(backup => backup.IsUndone(lastDate, lastDate)))
            return;
        backups.RemoveAll(backup => backup.IsOutdated(lastDate, now));
        backups.Add(CreateCopy(save, lastDate, now));
    }

    /// <summary>
    /// Returns whether the clock has been corrected since this jump. For jumps forward, the time of day doesn't count, because the server may start the last
    /// day again.
    /// </summary>
    private bool IsUndone(DateTime lastDate, DateTime now) => from < to ? now.Date < to.Date : lastDate < from && now - lastDate >= from - to;

    /// <summary>
    /// Returns whether this copy is too old, or replaced by a longer jump. Otherwise a player who plays every other evening would collect a dozen copies.
    /// </summary>
    private bool IsOutdated(DateTime lastDate, DateTime now) => now > to.AddDays(DaysKept) || now - lastDate >= (to - from).Duration();

    private static ClockChangeBackup CreateCopy(SaveManager.CombinedPlayerSaveData save, DateTime from, DateTime to)
    {
        var (progress, shop) = (save.playerProgressData, save.playerAccountData.shopData);
        var runs = progress.seasonalEventData.events;
        var original = new ClockChangeBackup
        {
            from = from,
            to = to,
            heroPass = shop.heroPass,
            heroPassBegan = shop.lastPassProgressExpirationDate,
            signinTrackers = shop.signinTrackers,
            loyaltyData = progress.loyaltyData,
            limitedUsageData = progress.limitedUsageData,
            personalGuildBounties = progress.personalGuildBounties,
            events = runs,
            eventCurrencies = new(runs.Keys.SelectMany(CurrenciesOf).Distinct()
                .Select(currency => KeyValuePair.Create(currency, progress.currencyData.GetValueOrDefault(currency)))),
            items = [.. progress.inventoryData.Where(item => item.expirationDate < to)],
        };
        // Return a deep copy, because the game continues to change the original records.
        return JsonConvert.DeserializeObject<ClockChangeBackup>(JsonConvert.SerializeObject(original, SaveManager.jsonSettings), SaveManager.jsonSettings)!;
    }

    private static SeasonalEventDefinition? DefinitionOf(SeasonalEventType type) =>
        Data.All<SeasonalEventDefinition>().FirstOrDefault(definition => definition.type == type);

    private static CurrencyType[] CurrenciesOf(SeasonalEventType type) => DefinitionOf(type)?.eventRelatedCurrencies ?? [];

    /// <summary>Restores everything that was reset when the date jumped, unless it has ended in the meantime.</summary>
    private void Restore(SaveManager.CombinedPlayerSaveData save, DateTime now)
    {
        var (progress, shop) = (save.playerProgressData, save.playerAccountData.shopData);
        if (shop.lastPassProgressExpirationDate != heroPassBegan && Resets.Monthly(heroPassBegan) == Resets.Monthly(now)
            && (Resets.Monthly(shop.lastPassProgressExpirationDate) != Resets.Monthly(now) || heroPass.GetLevel() >= shop.heroPass.GetLevel()))
        {
            // Keep the dates of the last daily rewards. Otherwise the player would get today's gems and gold again.
            heroPass.freePassData.lastDailyRewardDate = shop.heroPass.freePassData.lastDailyRewardDate;
            heroPass.heroPassData.lastDailyRewardDate = shop.heroPass.heroPassData.lastDailyRewardDate;
            heroPass.heroPassPlusData.lastDailyRewardDate = shop.heroPass.heroPassPlusData.lastDailyRewardDate;
            shop.heroPass = heroPass;
            shop.lastPassProgressExpirationDate = heroPassBegan;
        }
        shop.signinTrackers.weekly = signinTrackers.weekly.ChooseTracker(shop.signinTrackers.weekly, now.Date);
        shop.signinTrackers.monthly = signinTrackers.monthly.ChooseTracker(shop.signinTrackers.monthly, now.Date);

        foreach (var (key, missions) in loyaltyData.loyaltyTypes)
            if (progress.loyaltyData.loyaltyTypes.GetValueOrDefault(key)?.nextResetDate != missions.nextResetDate && now < missions.nextResetDate)
            {
                progress.loyaltyData.loyaltyTypes[key] = missions;
                if (key == PlayerLoyaltyData.LoyaltyDataKey_Weekly)
                {
                    progress.loyaltyData.loyaltyPointsGained = Math.Max(progress.loyaltyData.loyaltyPointsGained.Value, loyaltyData.loyaltyPointsGained.Value);
                    progress.loyaltyData.rewardsAvailable = loyaltyData.rewardsAvailable;
                }
            }
        foreach (var (key, limit) in limitedUsageData)
            if (progress.limitedUsageData.GetValueOrDefault(key)?.NextResetDate != limit.NextResetDate && !limit.ShouldReset())
                progress.limitedUsageData[key] = limit;
        if (personalGuildBounties is { } bounties && now.Date == bounties.periodStartDate.Date)
            progress.personalGuildBounties = bounties;

        foreach (var (type, run) in events)
        {
            if (progress.seasonalEventData.events.GetValueOrDefault(type) is { } current && current.attemptCountTotal >= run.attemptCountTotal
                && DefinitionOf(type)?.IsInCurrentOccurrence(current.playerDataCreationDate) == true)
                continue;
            progress.seasonalEventData.events[type] = run;
            foreach (var currency in CurrenciesOf(type))
                progress.currencyData[currency] =
                    Math.Max(progress.currencyData.GetValueOrDefault(currency).Value, eventCurrencies.GetValueOrDefault(currency).Value);
        }
        progress.inventoryData.AddRange(items.Where(item => item.expirationDate > now && !progress.inventoryData.Exists(one => one.uniqueId == item.uniqueId)));
    }
}
