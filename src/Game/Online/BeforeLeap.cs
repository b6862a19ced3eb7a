using Newtonsoft.Json;

namespace Game;

/// <summary>
/// What a leap of the date, ahead or back, can take from him, as it was before: passes, missions and events that are over, and items whose time is up. It
/// may follow on a long absence, or come from a wrong clock. Then the clock returns one day, and whatever would still go on does.
/// </summary>
public class BeforeLeap
{
    private const int DaysKept = 30;

    /// <summary>The last date before, and the first after.</summary>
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

    /// <summary>Looks at the date of a start, before anything ends by it.</summary>
    internal static void Meet(SaveManager.CombinedPlayerSaveData save, DateTime now)
    {
        var account = save.playerAccountData;
        // Older saves have no date of their own, but labor comes all the time.
        var (seen, kept) = (account.lastDate ?? save.playerProgressData.professionData.lastLaborRegenerationTime ?? now, account.beforeLeaps);
        account.lastDate = now;
        var before = now.Date < seen.Date || now - seen > TimeSpan.FromDays(1) ? Of(save, seen, now) : null;
        var undone = kept.FindAll(leap => leap.IsUndone(seen, now));
        // The first, for he may also have been away while the clock was wrong. A later one will do, too: he may put it right a few days too early.
        (undone.Find(leap => leap.from.Date <= now.Date) ?? undone.FirstOrDefault())?.GiveBack(save, now);
        // A longer one takes the place of those before it: whoever plays every other evening would keep a dozen.
        kept.RemoveAll(leap => leap.IsUndone(seen, now) || now > leap.to.AddDays(DaysKept) || now - seen >= (leap.to - leap.from).Duration());
        if (before is not null)
            kept.Add(before);
    }

    /// <summary>The clock is back where it was. By days: the server's may have to begin the last one anew.</summary>
    private bool IsUndone(DateTime seen, DateTime now) => from < to ? now.Date < to.Date : seen < from && now - seen >= from - to;

    private static BeforeLeap Of(SaveManager.CombinedPlayerSaveData save, DateTime from, DateTime to)
    {
        var (progress, shop) = (save.playerProgressData, save.playerAccountData.shopData);
        var runs = progress.seasonalEventData.events;
        var now = new BeforeLeap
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
        // These records go on changing.
        return JsonConvert.DeserializeObject<BeforeLeap>(JsonConvert.SerializeObject(now, SaveManager.jsonSettings), SaveManager.jsonSettings)!;
    }

    private static SeasonalEventDefinition? DefinitionOf(SeasonalEventType type) =>
        Data.All<SeasonalEventDefinition>().FirstOrDefault(definition => definition.type == type);

    private static CurrencyType[] CurrenciesOf(SeasonalEventType type) => DefinitionOf(type)?.eventRelatedCurrencies ?? [];

    /// <summary>Only what has begun anew since then.</summary>
    private void GiveBack(SaveManager.CombinedPlayerSaveData save, DateTime now)
    {
        var (progress, shop) = (save.playerProgressData, save.playerAccountData.shopData);
        if (shop.lastPassProgressExpirationDate != heroPassBegan && Resets.Monthly(heroPassBegan) == Resets.Monthly(now)
            && (Resets.Monthly(shop.lastPassProgressExpirationDate) != Resets.Monthly(now) || heroPass.GetLevel() >= shop.heroPass.GetLevel()))
        {
            // The day's gems have come.
            heroPass.freePassData.lastDailyRewardDate = shop.heroPass.freePassData.lastDailyRewardDate;
            heroPass.heroPassData.lastDailyRewardDate = shop.heroPass.heroPassData.lastDailyRewardDate;
            heroPass.heroPassPlusData.lastDailyRewardDate = shop.heroPass.heroPassPlusData.lastDailyRewardDate;
            (shop.heroPass, shop.lastPassProgressExpirationDate) = (heroPass, heroPassBegan);
        }
        shop.signinTrackers.weekly = signinTrackers.weekly.GoOnFrom(shop.signinTrackers.weekly, now.Date);
        shop.signinTrackers.monthly = signinTrackers.monthly.GoOnFrom(shop.signinTrackers.monthly, now.Date);

        foreach (var (key, missions) in loyaltyData.loyaltyTypes)
            if (progress.loyaltyData.loyaltyTypes.GetValueOrDefault(key)?.nextResetDate != missions.nextResetDate && now < missions.nextResetDate)
            {
                progress.loyaltyData.loyaltyTypes[key] = missions;
                if (key == PlayerLoyaltyData.LoyaltyDataKey_Weekly)
                    (progress.loyaltyData.loyaltyPointsGained, progress.loyaltyData.rewardsAvailable) =
                        (Math.Max(progress.loyaltyData.loyaltyPointsGained.Value, loyaltyData.loyaltyPointsGained.Value), loyaltyData.rewardsAvailable);
            }
        foreach (var (key, limit) in limitedUsageData)
            if (progress.limitedUsageData.GetValueOrDefault(key)?.NextResetDate != limit.NextResetDate && !limit.ShouldReset())
                progress.limitedUsageData[key] = limit;
        if (personalGuildBounties is { } bounties && now.Date == bounties.periodStartDate.Date)
            progress.personalGuildBounties = bounties;

        foreach (var (type, run) in events)
        {
            if (progress.seasonalEventData.events.GetValueOrDefault(type) is { } current && current.attemptCountTotal >= run.attemptCountTotal
                && DefinitionOf(type)?.IsInThisRun(current.playerDataCreationDate) == true)
                continue;
            progress.seasonalEventData.events[type] = run;
            foreach (var currency in CurrenciesOf(type))
                progress.currencyData[currency] =
                    Math.Max(progress.currencyData.GetValueOrDefault(currency).Value, eventCurrencies.GetValueOrDefault(currency).Value);
        }
        progress.inventoryData.AddRange(items.Where(item => item.expirationDate > now && !progress.inventoryData.Exists(one => one.uniqueId == item.uniqueId)));
    }
}
