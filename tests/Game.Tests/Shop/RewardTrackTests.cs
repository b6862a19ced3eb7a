using Newtonsoft.Json;
using static Game.Tests.Screens;
using static Protocol.CurrencyType;

namespace Game.Tests;

/// <summary>The reward tracks by touch. Columns that nobody has bought keep their rewards until somebody does.</summary>
public sealed class RewardTrackTests : IDisposable
{
    private static readonly DateTime start = new(2026, 3, 4, 9, 0, 0);
    private readonly OnlineWorld world = new();

    public RewardTrackTests()
    {
        world.SignIn();
        ZavikTimeManager.ServerTime = start;
        Armed.Hero();
        SaveManager.options = new() { confirmationOnGemSpend = false };
        ST.UIManager.loading.Object.Active = false;
        var hub = ST.GameplayManager;
        hub.playerLevelController.playerLevel = 60;
        hub.gameInitialized = true;
        hub.resetController = hub.Object.Add<ResetController>();
        var store = hub.Object.Add<ZavikIAPManager>();
        store.Run(store.TryStart());
        world.Until(() => ZavikIAPManager.IsInitialized);
    }

    private static PlayerShopData Saved => ST.SaveManager.playerAccountData.shopData;

    private static PlayerShopData.HeroPass Pass => Saved.heroPass;

    private static void OwnPasses(bool isOwned) => ZavikIAPManager.IsHeroPassActive = ZavikIAPManager.IsHeroPassPlusActive = isOwned;

    private void LogIn()
    {
        world.LogIn();
        ZavikTimeManager.ServerTime = start;
    }

    private static T Open<T>(string page) where T : RewardTrackPage
    {
        var panel = Templates.Get(page)!.Instantiate(ST.UIManager.OverlayCanvasRect).Get<T>()!;
        TestInput.Wait(0.3);
        return panel;
    }

    private static void Reach(int level, int free, int paid) => JsonConvert.PopulateObject(
        $"{{ passLevel: {level}, freePassData: {{ lastClaimedLevelIndex: {free} }}, heroPassData: {{ lastClaimedLevelIndex: {paid} }}, heroPassPlusData: {{ "
            + $"lastClaimedLevelIndex: {paid} }} }}",
        Pass, SaveManager.jsonSettings);

    private static (int, int, int) Claimed =>
        (Pass.freePassData.lastClaimedLevelIndex, Pass.heroPassData.lastClaimedLevelIndex, Pass.heroPassPlusData.lastClaimedLevelIndex);

    /// <summary>Takes the window of rewards away.</summary>
    private static void Admire()
    {
        foreach (var window in Scene.FindAll<GainedRewardsDisplayer>())
            window.Object.DestroyNow();
        TestInput.Wait(0.1);
    }

    public void Dispose() => world.Dispose();

    [Theory]
    [InlineData(0, -1, -1, 0)]          // a click left over from before the month began
    [InlineData(3, -1, 2, 100)]
    [InlineData(63, 59, 62, 2250)]      // three levels beyond the last: 150, 200 and 400 gems each
    [InlineData(65, 50, 59, 6000)]      // who was behind gets the endless rewards with the next claim
    public void The_pass_pays_every_reached_level_of_all_columns_once(int level, int claimed, int then, int gems)
    {
        OwnPasses(true);
        Reach(level, claimed, claimed);
        var panel = Open<HeroPassRewardTrackPanel>("HeroPassTrack");
        if (level == 3)
            Reach(3, 1, 2);
        long before = Owned(Gem);
        int heard = 0;
        Pass.OnHeroPassLevelRewardClaimed += () => heard++;

        panel.OnAnyRewardClaimClicked();

        Assert.Equal((then, then, then), Claimed);
        Assert.Equal((gems, 1), (Owned(Gem) - before, heard));
        if (level != 65)
            panel.OnAnyRewardClaimClicked();
        Assert.Equal(gems, Owned(Gem) - before);
    }

    [Fact]
    public void What_was_missed_in_a_paid_column_comes_with_the_first_claim_after_the_purchase()
    {
        LogIn();
        OwnPasses(false);
        Reach(4, -1, -1);
        var panel = Open<HeroPassRewardTrackPanel>("HeroPassTrack");
        var cells = panel.genericRewardTrack.trackRewardSteps[3].trackRewards;
        Assert.Equal([true, false, false], cells.Select(cell => cell.somethingClaimable));
        TestInput.Click(cells[0].itemContainer.Object);
        Assert.Equal(((3, -1, -1), 40_000L, 1L, 0L), (Claimed, Owned(Gold), Owned(RareTreasureKey), Owned(LegendaryTreasureKey)));
        Admire();

        // A touch on a closed one leads to the pass; buying it opens the column.
        TestInput.Click(cells[2].itemContainer.Object);
        TestInput.WaitUntil(() => Scene.FindFirst<HeroPassPopUp>().Alive());
        TestInput.Wait(1);
        TestInput.Click(Scene.FindFirst<HeroPassPopUp>()!.buyButton.Object);
        world.Until(() => ZavikIAPManager.IsHeroPassPlusActive);
        world.Pass(1);
        Assert.True(cells[2].somethingClaimable);
        panel.OnAnyRewardClaimClicked();
        Assert.Equal(((3, -1, 3), 1L), (Claimed, Owned(LegendaryTreasureKey)));
    }

    [Fact]
    public void A_pass_that_is_bought_after_the_month_has_ended_opens_what_is_reached()
    {
        LogIn();
        Reach(4, -1, -1);
        ZavikTimeManager.ServerTime = new(2026, 4, 1, 0, 10, 0);
        Assert.Equal("0s", Open<HeroPassRewardTrackPanel>("HeroPassTrack").resetTimerText.Text);
        ZavikIAPManager.PerformPurchase(ZavikIAPManager.HeroPassProductId, null);
        world.Until(() => ZavikIAPManager.IsHeroPassActive);
        Assert.Equal(4, Pass.GetLevel());
        // The next start begins the new month, but the day has been paid.
        long gems = Owned(Gem);
        ST.IAPManager.CheckIfSubscribed();
        Assert.Equal((0, gems), (Pass.GetLevel(), Owned(Gem)));
    }

    /// <summary>As soon as he rests, his enemies leave him in peace, and no lesson is shown to him.</summary>
    [Fact]
    public void Whoever_plays_on_past_midnight_gets_what_his_passes_give_a_day()
    {
        OwnPasses(true);
        ST.IAPManager.CheckIfSubscribed();
        Admire();
        long gems = Owned(Gem);
        ST.Hero!.disabledByTutorial = true;
        ZavikTimeManager.ServerTime = start.AddDays(1);
        TestInput.Wait(8);
        Assert.Equal(gems, Owned(Gem));
        ST.Hero.disabledByTutorial = false;
        // He is on his way.
        ST.UIManager.UIPlayMode();
        ST.UIManager.HoldMenusBack(1);
        TestInput.Wait(0.1);
        Assert.Equal(gems, Owned(Gem));
        TestInput.Wait(8);
        Assert.Equal(gems + 750, Owned(Gem));
    }

    [Fact]
    public void The_next_level_can_be_bought_until_the_last()
    {
        Reach(59, 58, 58);
        var panel = Open<HeroPassRewardTrackPanel>("HeroPassTrack");
        ST.CurrencyManager.SetAmount(Gem, 1680, false);
        TestInput.Wait(0.1);
        TestInput.Click("SkipStepButton");
        TestInput.Wait(0.3);
        Assert.Equal((60, 0L, false), (Pass.GetLevel(), Owned(Gem), panel.genericRewardTrack.skipStepButton!.Object.Active));
    }

    [Theory]
    [InlineData(9, -1, 0, true)]
    [InlineData(10, 0, 500, true)]
    [InlineData(57, 4, 7500, true)]
    [InlineData(57, 4, 1500, false)]
    [InlineData(250, 24, 155_000, true)]
    public void The_growth_fund_pays_for_every_ten_levels(int level, int then, int gems, bool isPremium)
    {
        ST.GameplayManager.playerLevelController.playerLevel = level;
        Saved.growthFund.isPremium = isPremium;
        var panel = Open<GrowthFundPanel>("GrowthFundTrack");
        Assert.Equal(
            level / 10 * (isPremium ? 2 : 1), panel.genericRewardTrack.trackRewardSteps.Sum(step => step.trackRewards.Count(cell => cell.somethingClaimable)));
        long before = Owned(Gem);
        panel.OnAnyRewardClaimClicked();
        panel.OnAnyRewardClaimClicked();
        Assert.Equal(
            (then, isPremium ? then : -1, gems),
            (Saved.growthFund.lastClaimedFreeLevelIndex, Saved.growthFund.lastClaimedPremiumLevelIndex, Owned(Gem) - before));
        Assert.False(Saved.growthFund.AnyRewardAvailable());
    }

    [Fact]
    public void Missed_days_are_gone_but_a_column_that_is_bought_later_pays_for_all_days_that_were_used()
    {
        LogIn();
        var panel = Open<WeeklyLoginPanel>("WeeklySigninTrack");
        Claim(0);
        Assert.Equal((100L, 1), (Owned(Gem), Saved.signinTrackers.weekly.claimedDaysFree.Count));
        ZavikTimeManager.ServerTime = start.AddDays(2);
        panel.UpdateCall(true);
        TestInput.Wait(0.3);
        Assert.Equal([false, false, true, false], panel.genericRewardTrack.trackRewardSteps.Take(4).Select(step => step.trackRewards[0].somethingClaimable));
        Claim(2);
        Assert.Equal(400, Owned(Gem));

        ZavikIAPManager.PerformPurchase(ZavikIAPManager.WeeklyPremiumID, null);
        world.Until(() => Saved.signinTrackers.weekly.isPremium);
        world.Pass(0.5);
        Assert.True(panel.genericRewardTrack.trackRewardSteps[0].trackRewards[1].somethingClaimable);
        panel.OnAnyRewardClaimClicked(0, 1, start.Date);
        panel.OnAnyRewardClaimClicked(0, 1, start.Date);
        Assert.Equal(400 + 500 + 1000, Owned(Gem));

        panel.OnAnyBonusClaim();
        panel.OnAnyBonusClaim();
        Assert.Equal((50_000L, 0L), (Owned(Gold), Owned(WeaponUpgradeScroll)));

        void Claim(int day)
        {
            TestInput.Click(panel.genericRewardTrack.trackRewardSteps[day].trackRewards[0].itemContainer.Object);
            TestInput.Wait(0.2);
            Admire();
        }
    }

    [Fact]
    public void Whoever_waits_for_the_new_day_on_the_page_finds_its_gift_there()
    {
        LogIn();
        var panel = Open<WeeklyLoginPanel>("WeeklySigninTrack");
        panel.OnAnyRewardClaimClicked(0, 0, start.Date);
        panel.OnAnyBonusClaim();
        Admire();
        ZavikTimeManager.ServerTime = start.AddDays(1);
        TestInput.Wait(0.3);
        Assert.True(panel.genericRewardTrack.trackRewardSteps[1].trackRewards[0].somethingClaimable);
    }

    [Theory]
    [InlineData(0, 0)]
    [InlineData(1, 0)]
    [InlineData(4, 0.5)]
    [InlineData(9, 1)]
    public void Bonuses_stand_evenly_along_their_bar(int days, float filled) => Assert.Equal(filled, RewardSliderBar.FilledPart([1, 3, 5, 7], days), 3);

    [Fact]
    public void The_window_asks_the_server_which_pages_are_open()
    {
        world.LogIn();
        ST.UIManager.OpenRewardTracksPanel(RewardTracksPanel.RewardTrackPanels.GrowthFund);
        TestInput.WaitUntil(() => ST.UIManager.activeRewardTrackPanel.Alive());
        Assert.NotEqual(Color.White, ST.UIManager.activeRewardTrackPanel!.bg.Color);    // before the answer
        world.Until(() => Scene.FindFirst<GrowthFundPanel>().Alive());
        var window = ST.UIManager.activeRewardTrackPanel!;
        Assert.True(ST.GameplayManager.player.disabledByUi);
        TestInput.Click("TabWeekly");
        world.Until(() => Scene.FindFirst<WeeklyLoginPanel>().Alive());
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

    /// <summary>A player who comes every day, for a year: each day, week and month begins once, and everything that was earned is paid once.</summary>
    [Fact]
    public void A_year_of_days()
    {
        OwnPasses(true);
        Saved.growthFund.isPremium = true;
        var hub = ST.GameplayManager;
        hub.loyaltyController = hub.Object.Add<LoyaltyController>();
        Playing.Run(0.2);
        var missions = ST.SaveManager.playerProgressData.loyaltyData;
        var (weekly, monthly) = (Saved.signinTrackers.weekly, Saved.signinTrackers.monthly);
        DateTime weekStart = default, monthStart = default, day = new(2027, 1, 1, 8, 0, 0);
        int weeks = 0, months = 0, passes = 0, days = 0, missionWeeks = 0, vaultItems = 0, signinGems = 0;
        DateTime nextDaily = default, nextWeekly = default;
        for (; day.Year == 2027; day = day.AddDays(1))
        {
            ZavikTimeManager.ServerTime = day;
            // The game starts.
            long gemsOfPasses = Owned(Gem);
            int level = Pass.GetLevel();
            ST.IAPManager.CheckIfSubscribed();
            ST.IAPManager.CheckIfSubscribed();
            Assert.Equal(750, Owned(Gem) - gemsOfPasses);
            if (Pass.GetLevel() < level)
                passes++;
            Saved.signinTrackers.ShouldResetAnyTracker();
            (weeks, weekStart) = (weeks + (weekly.periodStartDate != weekStart ? 1 : 0), weekly.periodStartDate);
            (months, monthStart) = (months + (monthly.periodStartDate != monthStart ? 1 : 0), monthly.periodStartDate);

            // He takes what the calendars have for him.
            long before = Owned(Gem);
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

            // Missions: 500 points every day fill the vault at 3,500 a week.
            var daily = missions.GetLoyaltyData("Daily")!;
            var week = missions.GetLoyaltyData("Weekly")!;
            if (daily.nextResetDate != nextDaily)
                (days, nextDaily) = (days + 1, daily.nextResetDate);
            if (week.nextResetDate != nextWeekly)
            {
                (missionWeeks, nextWeekly) = (missionWeeks + 1, week.nextResetDate);
                vaultItems += missions.rewardsAvailable;
                missions.rewardsAvailable = 0;
            }
            Assert.All(daily.loyaltyMissions, mission => Assert.False(mission.isRewardClaimed));
            daily.loyaltyMissions[0].isRewardClaimed = true;
            ST.CurrencyManager.AddAmount(LoyaltyPoint, 500);
            Pass.LevelUp();
        }
        Assert.Equal((365, 53, 12), (days, missionWeeks, passes + 1));
        Assert.Equal((53, 13), (weeks, months));
        // The first week of the year had three days only.
        Assert.Equal(51, vaultItems);
        Assert.Equal(365 * 500, Owned(LoyaltyPoint));
        Assert.Equal(52 * 3100 + 100 + 12 * 8300 + 5 * 100, signinGems);
    }
}
