namespace Game;

// If the computer's clock was ahead for a while, the save contains dates that are too far in the future.
public partial class SaveManager
{
    /// <summary>
    /// Shortens all waiting times that end too far in the future, as if they had started now. Otherwise missions, chests and gifts would stay locked until the
    /// date that the clock has shown. Claimed rewards aren't given again, and the end dates of paid passes stay the same.
    /// </summary>
    internal static void ShortenRunawayWaits(CombinedPlayerSaveData save, DateTime now)
    {
        var progress = save.playerProgressData;
        foreach (var limit in progress.limitedUsageData.Values)
        {
            var end = limit.NextResetDate;
            limit.UpdateNextResetDate();
            limit.NextResetDate = Earlier(end, limit.NextResetDate);
        }
        foreach (var (key, missions) in progress.loyaltyData.loyaltyTypes)
            missions.nextResetDate = Earlier(missions.nextResetDate, key == PlayerLoyaltyData.LoyaltyDataKey_Weekly ? Resets.Weekly(now) : Resets.Daily(now));
        if (progress.personalGuildBounties is { } bounties)
            bounties.periodStartDate = Earlier(bounties.periodStartDate, now);
        foreach (var run in progress.seasonalEventData.events.Values)
            run.playerDataCreationDate = Earlier(run.playerDataCreationDate, now);
        var professions = progress.professionData;
        if (professions.lastLaborRegenerationTime > now)
            professions.lastLaborRegenerationTime = now;
        if (professions.lastLaborPointsRefillTime > now)
            professions.lastLaborPointsRefillTime = now;
        if (professions.lastResourceNodesRefreshTime > now)
            professions.lastResourceNodesRefreshTime = now;

        var shop = save.playerAccountData.shopData;
        shop.shopDailyGoods.expireDate = Earlier(shop.shopDailyGoods.expireDate, Resets.Daily(now));
        foreach (var good in shop.shopDailyGoods.dailyGoods)
            good.lastClaimed = Earlier(good.lastClaimed, now);
        foreach (var (type, chest) in shop.treasureChestHistory.chestRecordForResets)
            if (GameProgressConfig.ShopSettings.ShopTreasureChest.itemChests.TryGetValue(type, out var settings))
                chest.nextResetDate = Earlier(chest.nextResetDate, now.Date.AddDays(settings.freeChestsInterval));
        shop.lastPassProgressExpirationDate = Earlier(shop.lastPassProgressExpirationDate, now);
        foreach (var column in (PlayerShopData.HeroPass.HeroPassData[])[shop.heroPass.freePassData, shop.heroPass.heroPassData, shop.heroPass.heroPassPlusData])
            column.lastDailyRewardDate = Earlier(column.lastDailyRewardDate, now);
        shop.signinTrackers.weekly.CorrectFutureStart();
        shop.signinTrackers.monthly.CorrectFutureStart();

        var world = save.playerWorldData;
        foreach (string id in world.TreasureChestCooldown.Keys.ToList())
            world.TreasureChestCooldown[id] = Earlier(DateTime.FromBinary(world.TreasureChestCooldown[id]), now.AddDays(1)).ToBinary();
        foreach (var spawner in world.Spawners.Values.SelectMany(static entries => entries))
            spawner.cooldownEndTime = Earlier(DateTime.FromBinary(spawner.cooldownEndTime), now.AddDays(1)).ToBinary();
        foreach (var cooldown in world.Cooldowns.Values.Where(cooldown => cooldown.StartTime > now).ToList())
            world.Cooldowns[cooldown.Key] = new(cooldown.Key, now, cooldown.DurationSeconds);
        foreach (var building in world.Buildings.Values)
        {
            building.constructionStartTime = Math.Min(building.constructionStartTime, now.Ticks);
            building.lastAccumulationTime = Earlier(building.lastAccumulationTime, now);
        }
    }

    private static DateTime Earlier(DateTime one, DateTime other) => one < other ? one : other;
}
