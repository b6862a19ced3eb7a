using Newtonsoft.Json;
using static Game.Tests.WindowHelper;
using static Protocol.CurrencyType;

namespace Game.Tests;

/// <summary>Tests the reward tracks with clicks. If the player buys a column later, its earlier rewards can still be claimed.</summary>
public sealed class RewardTrackTests : IDisposable
{
    private static readonly DateTime start = new(2026, 3, 4, 9, 0, 0);
    private readonly OnlineGame online = new();

    public RewardTrackTests()
    {
        online.SignIn();
        ArmedHero.Create();
        ZavikTimeManager.ServerTime = start;
        SaveManager.options = new() { confirmationOnGemSpend = false };
        var hub = ST.GameplayManager;
        hub.playerLevelController.playerLevel = 60;
        hub.gameInitialized = true;
        hub.resetController = hub.Object.Add<ResetController>();
        var store = hub.Object.Add<ZavikIAPManager>();
        store.Run(store.TryStart());
        online.RunUntil(() => ZavikIAPManager.IsInitialized);
    }

    private static PlayerShopData Saved => ST.SaveManager.playerAccountData.shopData;

    private static PlayerShopData.HeroPass HeroPass => Saved.heroPass;

    private static void SetPassesActive(bool areActive) => ZavikIAPManager.IsHeroPassActive = ZavikIAPManager.IsHeroPassPlusActive = areActive;

    private void LogIn()
    {
        online.LogIn();
        ZavikTimeManager.ServerTime = start;
    }

    private static T Open<T>(string page) where T : RewardTrackPage
    {
        var panel = Templates.Get(page)!.Instantiate(ST.UIManager.OverlayCanvasRect).Get<T>()!;
        TestInput.Wait(0.3);
        return panel;
    }

    private static void SetProgress(int level, int free, int paid) => JsonConvert.PopulateObject(
        $"{{ passLevel: {level}, freePassData: {{ lastClaimedLevelIndex: {free} }}, heroPassData: {{ lastClaimedLevelIndex: {paid} }}, heroPassPlusData: {{ "
            + $"lastClaimedLevelIndex: {paid} }} }}",
        HeroPass, SaveManager.jsonSettings);

    private static (int, int, int) Claimed =>
        (HeroPass.freePassData.lastClaimedLevelIndex, HeroPass.heroPassData.lastClaimedLevelIndex, HeroPass.heroPassPlusData.lastClaimedLevelIndex);

    /// <summary>Closes the window that shows the gained rewards.</summary>
    private static void CloseRewards()
    {
        foreach (var window in Scene.FindAll<GainedRewardsDisplayer>())
            window.Object.DestroyNow();
        TestInput.Wait(0.1);
    }

    public void Dispose() => online.Dispose();

    [Theory]
    [InlineData(0, -1, -1, -1, 0)]              // A late click after a new month has begun.
    [InlineData(3, 1, 2, 2, 100)]
    [InlineData(63, 59, 59, 62, 2250)]          // Three levels beyond the last. They grant 150, 200 and 400 gems each.
    [InlineData(65, 50, 50, 59, 6000, 3750)]    // Rewards beyond the last level come with the next claim if earlier ones were still unclaimed.
    public void Pass_pays_each_reached_level_of_all_columns_once(int level, int free, int paid, int expected, int gems, int gemsOfNextClaim = 0)
    {
        SetPassesActive(true);
        SetProgress(level, free, paid);
        var panel = Open<HeroPassRewardTrackPanel>("HeroPassTrack");
        long before = AmountOf(Gem);
        int claimEvents = 0;
        HeroPass.OnHeroPassLevelRewardClaimed += () => claimEvents++;

        panel.OnAnyRewardClaimClicked();

        Assert.Equal((expected, expected, expected), Claimed);
        Assert.Equal((gems, 1), (AmountOf(Gem) - before, claimEvents));
        panel.OnAnyRewardClaimClicked();
        Assert.Equal(gems + gemsOfNextClaim, AmountOf(Gem) - before);
    }

    [Fact]
    public void Column_bought_later_pays_its_missed_rewards_with_the_next_claim()
    {
        LogIn();
        SetPassesActive(false);
        SetProgress(4, -1, -1);
        var panel = Open<HeroPassRewardTrackPanel>("HeroPassTrack");
        var cells = panel.genericRewardTrack.trackRewardSteps[3].trackRewards;
        Assert.Equal([true, false, false], cells.Select(cell => cell.somethingClaimable));
        TestInput.Click(cells[0].itemContainer.Object);
        Assert.Equal(((3, -1, -1), 40_000L, 1L, 0L), (Claimed, AmountOf(Gold), AmountOf(RareTreasureKey), AmountOf(LegendaryTreasureKey)));
        CloseRewards();

        // Clicking a locked reward opens the window of the pass. Buying the pass unlocks the column.
        TestInput.Click(cells[2].itemContainer.Object);
        TestInput.WaitUntil(() => Scene.FindFirst<HeroPassPopUp>().Alive());
        TestInput.Wait(1);
        TestInput.Click(Scene.FindFirst<HeroPassPopUp>()!.buyButton.Object);
        online.RunUntil(() => ZavikIAPManager.IsHeroPassPlusActive);
        online.Run(1);
        Assert.True(cells[2].somethingClaimable);
        panel.OnAnyRewardClaimClicked();
        Assert.Equal(((3, -1, 3), 1L), (Claimed, AmountOf(LegendaryTreasureKey)));
    }

    [Fact]
    public void Pass_bought_after_the_end_of_the_month_unlocks_reached_levels()
    {
        LogIn();
        SetProgress(4, -1, -1);
        ZavikTimeManager.ServerTime = new(2026, 4, 1, 0, 10, 0);
        Assert.Equal("0s", Open<HeroPassRewardTrackPanel>("HeroPassTrack").resetTimerText.Text);
        ZavikIAPManager.PerformPurchase(ZavikIAPManager.HeroPassProductId, result: null);
        online.RunUntil(() => ZavikIAPManager.IsHeroPassActive);
        Assert.Equal(4, HeroPass.GetLevel());
        // The next start of the game begins the new month, but doesn't pay the gems of this day again.
        long gems = AmountOf(Gem);
        ST.IAPManager.CheckIfSubscribed();
        Assert.Equal((0, gems), (HeroPass.GetLevel(), AmountOf(Gem)));
    }

    /// <summary>The gifts wait until the hero isn't moving, fighting or in a tutorial.</summary>
    [Fact]
    public void Passes_give_their_daily_gifts_at_midnight_during_play()
    {
        SetPassesActive(true);
        ST.IAPManager.CheckIfSubscribed();
        CloseRewards();
        long gems = AmountOf(Gem);
        ST.Hero!.teaching.Set(this, true);
        ZavikTimeManager.ServerTime = start.AddDays(1);
        TestInput.Wait(8);
        Assert.Equal(gems, AmountOf(Gem));
        ST.Hero.teaching.Set(this, false);
        // Simulate that the hero is moving.
        ST.UIManager.UIPlayMode();
        ST.UIManager.DelayMenu(1);
        TestInput.Wait(0.1);
        Assert.Equal(gems, AmountOf(Gem));
        TestInput.Wait(8);
        Assert.Equal(gems + 750, AmountOf(Gem));
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Next_level_can_be_bought_up_to_the_last_one(bool changesLayout)
    {
        SetProgress(59, 58, 58);
        var panel = Open<HeroPassRewardTrackPanel>("HeroPassTrack");
        ST.CurrencyManager.SetAmount(Gem, 1680, triggerEvent: false);
        if (changesLayout)
            Screen.Resize(1920, 1080);
        TestInput.Wait(0.1);
        TestInput.Click("SkipStepButton");
        TestInput.Wait(0.3);
        Assert.Equal((60, 0L, false), (HeroPass.GetLevel(), AmountOf(Gem), panel.genericRewardTrack.skipStepButton!.Object.Active));
    }

    [Fact]
    public void Level_reached_during_the_confirmation_costs_nothing()
    {
        SetProgress(59, 58, 58);
        Open<HeroPassRewardTrackPanel>("HeroPassTrack");
        ST.CurrencyManager.SetAmount(Gem, 1680, triggerEvent: false);
        SaveManager.options.confirmationOnGemSpend = true;
        TestInput.Wait(0.1);
        TestInput.Click("SkipStepButton");
        HeroPass.LevelUp();
        WindowHelper.ClickPopUpButton(1);
        Assert.Equal((60, 1680L), (HeroPass.GetLevel(), AmountOf(Gem)));
    }

    [Theory]
    [InlineData(9, -1, 0, true)]
    [InlineData(10, 0, 500, true)]
    [InlineData(57, 4, 7500, true)]
    [InlineData(57, 4, 1500, false)]
    [InlineData(250, 24, 155_000, true)]
    public void Growth_fund_pays_every_ten_levels(int level, int claimed, int gems, bool isPremium)
    {
        ST.GameplayManager.playerLevelController.playerLevel = level;
        Saved.growthFund.isPremium = isPremium;
        var panel = Open<GrowthFundPanel>("GrowthFundTrack");
        Assert.Equal(
            level / 10 * (isPremium ? 2 : 1), panel.genericRewardTrack.trackRewardSteps.Sum(step => step.trackRewards.Count(cell => cell.somethingClaimable)));
        long before = AmountOf(Gem);
        panel.OnAnyRewardClaimClicked();
        panel.OnAnyRewardClaimClicked();
        Assert.Equal(
            (claimed, isPremium ? claimed : -1, gems),
            (Saved.growthFund.lastClaimedFreeLevelIndex, Saved.growthFund.lastClaimedPremiumLevelIndex, AmountOf(Gem) - before));
        Assert.False(Saved.growthFund.AnyRewardAvailable());
    }

    [Fact]
    public void Missed_days_are_lost_but_a_new_column_pays_all_claimed_days()
    {
        LogIn();
        var panel = Open<WeeklyLoginPanel>("WeeklySigninTrack");
        Claim(0);
        Assert.Equal((100L, 1), (AmountOf(Gem), Saved.signinTrackers.weekly.claimedDaysFree.Count));
        ZavikTimeManager.ServerTime = start.AddDays(2);
        panel.UpdateCall(updateRewardTrack: true);
        TestInput.Wait(0.3);
        Assert.Equal([false, false, true, false], panel.genericRewardTrack.trackRewardSteps.Take(4).Select(step => step.trackRewards[0].somethingClaimable));
        Claim(2);
        Assert.Equal(400, AmountOf(Gem));

        ZavikIAPManager.PerformPurchase(ZavikIAPManager.WeeklyPremiumID, result: null);
        online.RunUntil(() => Saved.signinTrackers.weekly.isPremium);
        online.Run(0.5);
        Assert.True(panel.genericRewardTrack.trackRewardSteps[0].trackRewards[1].somethingClaimable);
        panel.OnAnyRewardClaimClicked(0, 1, start.Date);
        panel.OnAnyRewardClaimClicked(0, 1, start.Date);
        Assert.Equal(400 + 500 + 1000, AmountOf(Gem));

        panel.OnAnyBonusClaim();
        panel.OnAnyBonusClaim();
        Assert.Equal((50_000L, 0L), (AmountOf(Gold), AmountOf(WeaponUpgradeScroll)));

        void Claim(int day)
        {
            TestInput.Click(panel.genericRewardTrack.trackRewardSteps[day].trackRewards[0].itemContainer.Object);
            TestInput.Wait(0.2);
            CloseRewards();
        }
    }

    [Fact]
    public void New_gift_appears_at_midnight_while_the_page_is_open()
    {
        LogIn();
        var panel = Open<WeeklyLoginPanel>("WeeklySigninTrack");
        panel.OnAnyRewardClaimClicked(0, 0, start.Date);
        panel.OnAnyBonusClaim();
        CloseRewards();
        ZavikTimeManager.ServerTime = start.AddDays(1);
        TestInput.Wait(0.3);
        Assert.True(panel.genericRewardTrack.trackRewardSteps[1].trackRewards[0].somethingClaimable);
    }

    [Theory]
    [InlineData(0, 0)]
    [InlineData(1, 0)]
    [InlineData(4, 0.5)]
    [InlineData(9, 1)]
    public void Bonuses_are_evenly_spaced_on_their_bar(int days, float filled) => Assert.Equal(filled, RewardSliderBar.FilledShare([1, 3, 5, 7], days), 3);

    [Fact]
    public void Window_asks_the_server_which_pages_are_available()
    {
        online.LogIn();
        ST.UIManager.OpenRewardTracksPanel(RewardTracksPanel.RewardTrackPanels.GrowthFund);
        TestInput.WaitUntil(() => ST.UIManager.activeRewardTrackPanel.Alive());
        Assert.NotEqual(Color.White, ST.UIManager.activeRewardTrackPanel!.bg.Color);    // The answer hasn't arrived yet.
        online.RunUntil(() => Scene.FindFirst<GrowthFundPanel>().Alive());
        var window = ST.UIManager.activeRewardTrackPanel!;
        Assert.True(ST.GameplayManager.player.disabledByUi);
        TestInput.Click("TabWeekly");
        online.RunUntil(() => Scene.FindFirst<WeeklyLoginPanel>().Alive());
        Assert.False(Scene.FindFirst<GrowthFundPanel>().Alive());

        window.requestedPanel = RewardTracksPanel.RewardTrackPanels.HeroPass;
        window.OnGetGameFeaturesData(new() { Features = new() { ["HeroPassTrack"] = false } });
        Assert.Equal("This feature is not available at the moment.", window.loadingText.Text);
        Assert.False(Scene.FindFirst<WeeklyLoginPanel>().Alive());
        window.OnGetGameFeaturesData(new() { Features = [] });
        Assert.StartsWith("An error", window.loadingText.Text);
        TestInput.Click("CloseButton");
        TestInput.Wait(0.1);
        Assert.False(ST.GameplayManager.player.disabledByUi);
    }

    /// <summary>Simulates a player who plays every day of a year and claims everything.</summary>
    [Fact]
    public void Every_day_week_and_month_of_a_year_starts_once_and_pays_once()
    {
        SetPassesActive(true);
        Saved.growthFund.isPremium = true;
        var hub = ST.GameplayManager;
        hub.loyaltyController = hub.Object.Add<LoyaltyController>();
        TestInput.Wait(0.2);
        var missions = ST.SaveManager.playerProgressData.loyaltyData;
        var (weekly, monthly) = (Saved.signinTrackers.weekly, Saved.signinTrackers.monthly);
        DateTime weekStart = default, monthStart = default, day = new(2027, 1, 1, 8, 0, 0);
        int weeks = 0, months = 0, passes = 0, days = 0, missionWeeks = 0, vaultItems = 0, signinGems = 0;
        DateTime nextDaily = default, nextWeekly = default;
        for (; day.Year == 2027; day = day.AddDays(1))
        {
            ZavikTimeManager.ServerTime = day;
            // Start the game twice. The passes pay only once a day.
            long gemsOfPasses = AmountOf(Gem);
            int level = HeroPass.GetLevel();
            ST.IAPManager.CheckIfSubscribed();
            ST.IAPManager.CheckIfSubscribed();
            Assert.Equal(750, AmountOf(Gem) - gemsOfPasses);
            if (HeroPass.GetLevel() < level)
                passes++;
            Saved.signinTrackers.ShouldResetAnyTracker();
            weeks += weekly.periodStartDate != weekStart ? 1 : 0;
            weekStart = weekly.periodStartDate;
            months += monthly.periodStartDate != monthStart ? 1 : 0;
            monthStart = monthly.periodStartDate;

            // Claim the rewards of the login calendars.
            long before = AmountOf(Gem);
            foreach (var (tracker, rewards) in new[]
            {
                (weekly, WeeklyLoginPanel.WeeklyLoginSettings.LoginRewards), (monthly, MonthlyLoginPanel.MonthlyLoginSettings.LoginRewards)
            })
            {
                Assert.True(tracker.AnyRewardAvailable());
                tracker.ClaimDay(day.Date, premium: false);
                tracker.claimedBonus.Add(tracker.claimedDaysFree.Count);
                signinGems += rewards[(day.Date - tracker.periodStartDate).Days][0].amount;
                Assert.False(tracker.AnyRewardAvailable());
            }

            // Gain 500 mission points per day. The vault grants its first item for 3,500 points per week.
            var daily = missions.GetLoyaltyData("Daily")!;
            var week = missions.GetLoyaltyData("Weekly")!;
            if (daily.nextResetDate != nextDaily)
            {
                days++;
                nextDaily = daily.nextResetDate;
            }
            if (week.nextResetDate != nextWeekly)
            {
                missionWeeks++;
                nextWeekly = week.nextResetDate;
                vaultItems += missions.rewardsAvailable;
                missions.rewardsAvailable = 0;
            }
            Assert.All(daily.loyaltyMissions, mission => Assert.False(mission.isRewardClaimed));
            daily.loyaltyMissions[0].isRewardClaimed = true;
            ST.CurrencyManager.AddAmount(LoyaltyPoint, 500);
            HeroPass.LevelUp();
        }
        Assert.Equal((365, 53, 12), (days, missionWeeks, passes + 1));
        Assert.Equal((53, 13), (weeks, months));
        // The first week of the year has only three days.
        Assert.Equal(51, vaultItems);
        Assert.Equal(365 * 500, AmountOf(LoyaltyPoint));
        Assert.Equal(52 * 3100 + 100 + 12 * 8300 + 5 * 100, signinGems);
    }
}
