using Newtonsoft.Json;

namespace Game.Tests;

/// <summary>Tests passes, login calendars, chests and missions in the save at different server times.</summary>
public class ShopRecordTests
{
    private static readonly DateTime monday = new(2026, 1, 5, 10, 0, 0);

    public ShopRecordTests()
    {
        ZavikTimeManager.ServerTime = monday;
        // An earlier test may have bought a pass.
        ZavikIAPManager.isInitialized = false;
    }

    [Theory]
    [InlineData(7, 170, 2, 60)]
    [InlineData(7, 1.7f, 0, 1)]
    [InlineData(7, 0.9f, 0, 0)]
    [InlineData(6, 170, 0, 0)]
    public void Pass_xp_is_converted_to_levels(int playerLevel, float amount, int level, int xp)
    {
        var hub = TestGame.Start();
        TestGame.AddHero(hub);
        hub.playerLevelController.playerLevel = playerLevel;
        var pass = new PlayerShopData.HeroPass();
        int levelUps = 0;
        pass.OnHeroPassLevelUp += () => levelUps++;

        pass.GainXp(amount);

        Assert.Equal((level, xp, level), (pass.GetLevel(), (int)pass.passXp, levelUps));
        Assert.Equal(level > 0, pass.AnyRewardAvailable());
        pass.freePassData.lastClaimedLevelIndex = level - 1;
        Assert.False(pass.AnyRewardAvailable());
    }

    [Fact]
    public void Login_calendar_and_its_paid_column_end_with_the_period()
    {
        var weekly = new PlayerShopData.SigninTrackers().weekly;
        Assert.Equal(TimeSpan.FromHours(7 * 24 - 10), weekly.GetTimeRemaining());
        weekly.ShouldResetPeriod();
        weekly.isPremium = true;
        weekly.ClaimDay(monday.Date, premium: false);
        Assert.True(weekly.AnyRewardAvailable());
        weekly.ClaimDay(monday.Date, premium: true);
        // The bonus for the first day is still available.
        Assert.True(weekly.AnyRewardAvailable());
        weekly.claimedBonus.Add(1);
        Assert.False(weekly.AnyRewardAvailable());

        ZavikTimeManager.ServerTime = monday.AddDays(6);
        weekly.ShouldResetPeriod();
        Assert.True(weekly.isPremium);
        ZavikTimeManager.ServerTime = monday.AddDays(7);
        weekly.ShouldResetPeriod();
        Assert.False(weekly.isPremium);
        Assert.Empty(weekly.claimedDaysFree);
    }

    [Fact]
    public void Free_chests_are_renewed_at_midnight()
    {
        var chests = new ShopTreasureChestHistory();
        chests.IncreaseCount(ShopTreasureChestType.Rare, 10, countTowardsReset: false);
        Assert.Equal(5, chests.GetFreeChestsLeft(ShopTreasureChestType.Rare));
        chests.IncreaseCount(ShopTreasureChestType.Rare, 7, countTowardsReset: true);
        Assert.Equal((0, 17), (chests.GetFreeChestsLeft(ShopTreasureChestType.Rare), chests.GetTotalChestsOpened(ShopTreasureChestType.Rare)));

        chests.ResetCountBeforeReset(ShopTreasureChestType.Rare, 1);
        Assert.Equal(5, chests.GetFreeChestsLeft(ShopTreasureChestType.Rare));
        Assert.Equal(monday.Date.AddDays(1), chests.GetNextResetDate(ShopTreasureChestType.Rare));
    }

    [Theory]
    [InlineData(false, false, 5, 1)]
    [InlineData(true, false, 6, 1)]
    [InlineData(true, true, 8, 2)]
    public void Each_pass_adds_free_chests(bool hasPass, bool hasPlus, int rare, int epic)
    {
        ZavikIAPManager.isInitialized = true;
        ZavikIAPManager.IsHeroPassActive = hasPass;
        ZavikIAPManager.IsHeroPassPlusActive = hasPlus;
        var chests = new ShopTreasureChestHistory();
        var free = (chests.GetFreeChestsLeft(ShopTreasureChestType.Rare), chests.GetFreeChestsLeft(ShopTreasureChestType.Epic));
        ZavikIAPManager.isInitialized = false;
        ZavikIAPManager.IsHeroPassActive = false;
        ZavikIAPManager.IsHeroPassPlusActive = false;
        Assert.Equal((rare, epic), free);
    }

    [Fact]
    public void Weekly_points_open_the_vault()
    {
        var loyalty = new PlayerLoyaltyData();
        var week = loyalty.GetLoyaltyData("Weekly")!;
        Assert.Equal(monday.Date.AddDays(7), week.nextResetDate);
        Assert.Equal(monday.Date.AddDays(1), loyalty.GetLoyaltyData("Daily")!.nextResetDate);
        week.loyaltyMissions.Add(new());
        loyalty.loyaltyPointsGained = 9250;
        loyalty.rewardsAvailable = 3;

        ZavikTimeManager.ServerTime = monday.AddDays(6);
        loyalty.GetLoyaltyData("Daily");
        Assert.Equal((9250, 3), ((int)loyalty.loyaltyPointsGained.Value, (int)loyalty.rewardsAvailable));
        ZavikTimeManager.ServerTime = monday.AddDays(7);
        Assert.Empty(loyalty.GetLoyaltyData("Weekly")!.loyaltyMissions);
        Assert.Equal((0, 2), ((int)loyalty.loyaltyPointsGained.Value, (int)loyalty.rewardsAvailable));
        Assert.Null(loyalty.GetLoyaltyData("Monthly"));
    }

    [Fact]
    public void Wrong_date_does_not_delay_later_resets_and_cooldowns()
    {
        var save = SaveManager.DefaultCombinedPlayerSaveData();
        var (progress, shop, world) = (save.playerProgressData, save.playerAccountData.shopData, save.playerWorldData);
        ZavikTimeManager.ServerTime = monday.AddYears(9);
        progress.AddOrUpdateLimit(LimitedUseageContent.EternalRift, 3, ResetType.IntervalInDailyMidnight, 0, 1);
        progress.UseLimit(LimitedUseageContent.EternalRift);
        var missions = progress.loyaltyData.GetLoyaltyData("Daily")!;
        shop.treasureChestHistory.ResetCountBeforeReset(ShopTreasureChestType.Legendary, 7);
        shop.signinTrackers.weekly.ShouldResetPeriod();
        shop.signinTrackers.weekly.ClaimDay(ZavikTimeManager.ServerTime.Date, premium: false);
        world.Cooldowns["Well"] = new("Well", ZavikTimeManager.ServerTime, 60);
        world.TreasureChestCooldown["Chest"] = ZavikTimeManager.ServerTime.ToBinary();

        ZavikTimeManager.ServerTime = monday;
        SaveManager.ShortenRunawayWaits(save, monday);

        var tomorrow = monday.Date.AddDays(1);
        Assert.Equal((tomorrow, tomorrow), (progress.limitedUsageData[LimitedUseageContent.EternalRift].NextResetDate, missions.nextResetDate));
        Assert.Equal(2, progress.GetRemainingLimit(LimitedUseageContent.EternalRift));
        Assert.Equal(monday.Date.AddDays(7), shop.treasureChestHistory.GetNextResetDate(ShopTreasureChestType.Legendary));
        Assert.Equal([monday.Date, monday.Date], [shop.signinTrackers.weekly.periodStartDate, .. shop.signinTrackers.weekly.claimedDaysFree]);
        Assert.Equal(60, world.Cooldowns["Well"].TimeRemaining(monday));
        Assert.Equal(monday.AddDays(1), DateTime.FromBinary(world.TreasureChestCooldown["Chest"]));
    }

    /// <summary>While the date is wrong, the current periods end and new ones begin.</summary>
    [Theory]
    [InlineData(28, 0)]
    [InlineData(28, 60)]
    [InlineData(-40, 0)]
    public void Progress_lost_through_a_wrong_date_is_restored(int daysAhead, int daysAwayBefore)
    {
        var july = new DateTime(2026, 7, 6, 10, 0, 0, DateTimeKind.Utc);
        var (wrong, item) = (july.AddDays(daysAhead), new QVInventory.QVItemData { expirationDate = july.AddDays(7) });
        ZavikTimeManager.ServerTime = july;
        var save = SaveManager.DefaultCombinedPlayerSaveData();
        var (progress, account, shop) = (save.playerProgressData, save.playerAccountData, save.playerAccountData.shopData);
        shop.lastPassProgressExpirationDate = july;
        shop.heroPass.passXp = 50;
        shop.signinTrackers.monthly.ShouldResetPeriod();
        shop.signinTrackers.monthly.ClaimDay(july.Date, premium: false);
        progress.loyaltyData.GetLoyaltyData("Weekly")!.loyaltyMilestoneRewardsClaimed = 1;
        progress.loyaltyData.loyaltyPointsGained = 350;
        progress.seasonalEventData.events[SeasonalEventType.Summer] = new() { playerDataCreationDate = july, attemptCountTotal = 13 };
        progress.currencyData[CurrencyType.Seashell] = 25;
        progress.inventoryData.Add(item);
        account.lastDate = july.AddDays(-daysAwayBefore);

        ClockChangeBackup.CheckDate(save, july);
        ClockChangeBackup.CheckDate(save, ZavikTimeManager.ServerTime = wrong);
        SaveManager.ShortenRunawayWaits(save, wrong);
        shop.lastPassProgressExpirationDate = wrong;
        shop.heroPass.ResetProgress(triggerXp: false);
        JsonConvert.PopulateObject("{ passLevel: 9 }", shop.heroPass, SaveManager.jsonSettings);
        shop.signinTrackers.ShouldResetAnyTracker();
        progress.loyaltyData.GetLoyaltyData("Weekly");
        progress.seasonalEventData.events.Clear();
        progress.currencyData[CurrencyType.Seashell] = 0;
        progress.inventoryData.RemoveAll(one => one.expirationDate < wrong);
        // The game is started once more with the wrong date, and then with a correct one.
        ClockChangeBackup.CheckDate(save, wrong.AddDays(2));
        ClockChangeBackup.CheckDate(save, ZavikTimeManager.ServerTime = july.AddDays(3));

        Assert.Equal((july, 50), (shop.lastPassProgressExpirationDate, (int)shop.heroPass.passXp));
        Assert.Equal(july.Date, shop.signinTrackers.monthly.claimedDaysFree[0]);
        Assert.Equal(1, (int)progress.loyaltyData.GetLoyaltyData("Weekly")!.loyaltyMilestoneRewardsClaimed);
        Assert.Equal(350, progress.loyaltyData.loyaltyPointsGained.Value);
        Assert.Equal(
            (13, 25), (progress.seasonalEventData.events[SeasonalEventType.Summer].attemptCountTotal, (int)progress.currencyData[CurrencyType.Seashell].Value));
        Assert.Equal(item.uniqueId, Assert.Single(progress.inventoryData).uniqueId);
        Assert.DoesNotContain(account.beforeLeaps, leap => leap.to == wrong);
    }

    [Fact]
    public void Progress_is_restored_if_the_corrected_date_is_slightly_early()
    {
        var save = SaveManager.DefaultCombinedPlayerSaveData();
        var (items, item) = (save.playerProgressData.inventoryData, new QVInventory.QVItemData { expirationDate = monday.AddDays(20) });
        items.Add(item);
        var monthly = save.playerAccountData.shopData.signinTrackers.monthly;
        monthly.ResetPeriod();
        monthly.isPremium = true;
        save.playerAccountData.lastDate = monday;
        ClockChangeBackup.CheckDate(save, ZavikTimeManager.ServerTime = monday.AddDays(30));
        items.Remove(item);
        monthly.ResetPeriod();

        ClockChangeBackup.CheckDate(save, ZavikTimeManager.ServerTime = monday.AddDays(-2));

        Assert.Contains(items, one => one.uniqueId == item.uniqueId);
        Assert.True(save.playerAccountData.shopData.signinTrackers.monthly.isPremium);
    }

    /// <summary>A few days without playing look like another jump to a wrong date.</summary>
    [Fact]
    public void Progress_after_a_corrected_date_survives_days_without_playing()
    {
        var june = new DateTime(2026, 6, 8, 10, 0, 0, DateTimeKind.Utc);
        var save = SaveManager.DefaultCombinedPlayerSaveData();
        var (trackers, runs) = (save.playerAccountData.shopData.signinTrackers, save.playerProgressData.seasonalEventData.events);
        save.playerAccountData.lastDate = june;
        StartOnDay(8);
        runs[SeasonalEventType.Summer] = new() { playerDataCreationDate = june.AddDays(8), attemptCountTotal = 1 };
        trackers.monthly.periodStartDate = june.Date.AddDays(8);
        trackers.monthly.ClaimDay(june.Date.AddDays(8), premium: true);
        trackers.monthly.isPremium = true;

        StartOnDay(1);
        StartOnDay(7);
        var (run, month) = (new PlayerSeasonalEventData { playerDataCreationDate = june.AddDays(7), attemptCountTotal = 40 }, trackers.monthly);
        runs[SeasonalEventType.Summer] = run;
        month.periodStartDate = june.Date.AddDays(1);
        month.isPremium = false;
        month.claimedDaysFree = [june.Date.AddDays(1), june.Date.AddDays(7)];
        StartOnDay(15);

        Assert.Same(run, runs[SeasonalEventType.Summer]);
        Assert.Same(month, trackers.monthly);
        Assert.True(month.isPremium);

        void StartOnDay(int day)
        {
            ClockChangeBackup.CheckDate(save, ZavikTimeManager.ServerTime = june.AddDays(day));
            SaveManager.ShortenRunawayWaits(save, ZavikTimeManager.ServerTime);
        }
    }
}
