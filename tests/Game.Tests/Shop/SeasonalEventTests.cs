using System.Numerics;
using static Game.Tests.Screens;

namespace Game.Tests;

/// <summary>The feasts of the year: they come and go with the calendar, pay what they promise, and leave nothing behind but what was won.</summary>
public sealed class SeasonalEventTests : IDisposable
{
    private const SeasonalEventType Summer = SeasonalEventType.Summer;

    private readonly OnlineWorld world = new();
    private readonly DateTime before = ZavikTimeManager.ServerTime;
    private readonly PlayerController hero;

    public SeasonalEventTests()
    {
        Data.Reload();
        world.SignIn();
        hero = Armed.Hero();
        SaveManager.options = new();
        ST.UIManager.loading.Object.Active = false;
        ST.GameplayManager.playerLevelController.playerLevel = 60;
        ST.GameplayManager.gameInitialized = true;
        ST.GameplayManager.resetController = ST.GameplayManager.Object.Add<ResetController>();
        foreach (var type in Enum.GetValues<SeasonalEventType>())
        {
            Preferences.Delete(SeasonalEventsController.GetPopupShownKey(type));
            Preferences.Delete(SeasonalEventsController.GetPopupBlockedKey(type));
        }
    }

    private static SeasonalEventsController Events => ST.GameplayManager.seasonalEventsController;

    private static SeasonalEventDefinition Feast => Events.GetEventDefinition(Summer)!;

    private static PlayerSeasonalEventData Run => ST.SaveManager.playerProgressData.seasonalEventData.events[Summer];

    private static void Own(CurrencyType currency, long amount) => ST.CurrencyManager.SetAmount(currency, amount, true);

    private static SeasonalEventDiscountPackContainer PackOf(SeasonalEventPanel panel, int id) =>
        panel.packsTabContainer.Object.GetAllInChildren<SeasonalEventDiscountPackContainer>().First(pack => pack.bindedItemIndex == id);

    private static void GoTo(DateTime day)
    {
        ZavikTimeManager.ServerTime = day;
        Events.CheckEvents();
    }

    public void Dispose()
    {
        world.Dispose();
        ZavikTimeManager.ServerTime = before;
        Data.Reload();
    }

    [Fact]
    public void In_a_year_each_event_comes_and_goes_once_and_what_was_won_stays()
    {
        var runs = ST.SaveManager.playerProgressData.seasonalEventData;
        List<string> diary = [];
        HashSet<SeasonalEventType> running = [];
        long won = Owned(CurrencyType.Gem);
        for (var day = new DateTime(2027, 1, 1); day < new DateTime(2028, 1, 1); day = day.AddDays(1))
        {
            GoTo(day);
            foreach (var type in runs.events.Keys.Where(running.Add))
            {
                diary.Add($"{type} begins {day:d MMMM}");
                var definition = Events.GetEventDefinition(type)!;
                foreach (var currency in definition.eventRelatedCurrencies)
                {
                    Assert.Equal(0, Owned(currency));
                    Own(currency, 50);
                }
                Assert.NotNull(Events.AttemptMadeForEvent(type, 40).Rewards);
                won = Owned(CurrencyType.Gold) + Owned(CurrencyType.Gem) + Owned(CurrencyType.ForgingDust);
            }
            foreach (var type in running.Except(runs.events.Keys).ToList())
            {
                running.Remove(type);
                diary.Add($"{type} ends {day:d MMMM}");
                Assert.Equal(40, runs.history[type].attemptCountTotal);
                Assert.All(Events.GetEventDefinition(type)!.eventRelatedCurrencies, static currency => Assert.Equal(0, Owned(currency)));
                Assert.Equal(won, Owned(CurrencyType.Gold) + Owned(CurrencyType.Gem) + Owned(CurrencyType.ForgingDust));
            }
        }
        Assert.Equal(["Summer begins 15 June", "Summer ends 15 July", "Halloween begins 15 October", "Halloween ends 10 November"], diary);
    }

    [Theory]
    [InlineData("2026-12-19 23:59", false, 0)]
    [InlineData("2026-12-20 00:00", true, 21)]
    [InlineData("2027-01-05 00:00", true, 5)]
    [InlineData("2027-01-10 00:00", false, 0)]
    public void A_run_may_go_on_into_the_next_year(string date, bool isActive, int daysLeft)
    {
        var winter = new SeasonalEventDefinition { startMonth = 12, startDay = 20, endMonth = 1, endDay = 10 };
        ZavikTimeManager.ServerTime = DateTime.Parse(date);
        Assert.Equal((isActive, daysLeft * 86_400.0), (winter.IsActive(), winter.GetTimeRemainingSeconds()));
    }

    [Fact]
    public void Who_comes_back_after_a_year_begins_anew()
    {
        GoTo(new(2027, 6, 20));
        Own(CurrencyType.Seashell, 50);
        GoTo(new(2028, 6, 20));
        Assert.Equal(0, Owned(CurrencyType.Seashell));
    }

    [Fact]
    public void Enemies_drop_the_currency_so_many_times_a_day()
    {
        GoTo(new(2027, 6, 20, 12, 0, 0));
        Feast.task.rewards[SeasonalEventTaskType.KillMobs] = 100;
        Feast.task.dailyLimit = 3;
        Kill(EnemyGenericType.Crate);
        ST.GameplayManager.gameMode = GameMode.ProvingGrounds;
        Kill();
        Assert.Equal(0, Owned(CurrencyType.Seashell));
        ST.GameplayManager.gameMode = GameMode.EternalRift;
        for (int i = 0; i < 5; i++)
            Kill();
        Assert.Equal(3, Owned(CurrencyType.Seashell));
        GoTo(new(2027, 6, 21, 0, 0, 1));
        Kill();
        Assert.Equal(4, Owned(CurrencyType.Seashell));
        ST.GameplayManager.playerLevelController.playerLevel = 39;
        Kill();
        Assert.Equal(4, Owned(CurrencyType.Seashell));

        static void Kill(EnemyGenericType kind = EnemyGenericType.NormalMob)
        {
            var enemy = Playing.AddEnemy(new(5, 0, 5), 10, kind);
            GameLoop.Step(0.1);
            enemy.Die();
            GameLoop.Step(0.1);
        }
    }

    [Fact]
    public void The_first_prize_is_never_later_than_promised()
    {
        GoTo(new(2027, 6, 20));
        foreach (var reward in Feast.attemptRewards)
            reward.Value.chanceToDrop = reward.Key == 0 ? 0 : 100;
        Run.attemptCountForGuaranteedBigPrize = 55;
        var (rewards, keys) = Events.AttemptMadeForEvent(Summer, 10);
        Assert.Equal([1, 1, 1, 1, 0, 1, 1, 1, 1, 1], keys);
        Assert.Equal((10, 5, 10L), (rewards!.currencyRewards!.Length, Run.attemptCountForGuaranteedBigPrize, Owned(CurrencyType.BeachBall)));
    }

    [Fact]
    public void The_wheel_the_milestones_and_the_shop_by_touch()
    {
        GoTo(new(2027, 6, 20));
        Own(CurrencyType.Seashell, 12);
        Own(CurrencyType.BeachBall, 30);
        Run.attemptCountTotal = 8;
        ST.UIManager.OpenSeasonalEventPanel(Summer);
        TestInput.WaitUntil(() => Scene.FindFirst<SpinTypeEventPanel>().Alive());
        var panel = Scene.FindFirst<SpinTypeEventPanel>()!;
        TestInput.Wait(1);
        TestInput.Click("AttemptButtonMultiple");
        Assert.Equal((2L, 18), (Owned(CurrencyType.Seashell), Run.attemptCountTotal));
        Assert.True(panel.inputBlocker.Active);
        TestInput.WaitUntil(() => Scene.FindFirst<GainedRewardsDisplayer>().Alive(), 8);
        Assert.False(panel.inputBlocker.Active);
        Scene.FindFirst<GainedRewardsDisplayer>()!.Object.DestroyNow();

        long gems = Owned(CurrencyType.Gem);
        TestInput.Click(panel.thresholdRewardsBar.rewardSliderBarItems[0].itemContainer.Object);
        Assert.Equal((gems + 100, true), (Owned(CurrencyType.Gem), Run.claimedAttemptThresholdRewards[10]));
        Assert.False(Events.AnyThresholdRewardAvailable(Summer));
        Scene.FindFirst<GainedRewardsDisplayer>()!.Object.DestroyNow();

        Own(CurrencyType.BeachBall, 30);
        TestInput.Click("TabShop");
        TestInput.Wait(1);
        var costume = panel.shopContainer.Children[2].Get<SeasonalEventShopItemContainer>()!;
        TestInput.Click(costume.button.Object);
        TestInput.Wait(1);
        TestInput.Click(Scene.FindFirst<GenericPopUp>()!.buttonContainer.Children[1].Object);
        Assert.Equal(
            (0L, 1), (Owned(CurrencyType.BeachBall), hero.inventory.consumableInventory!.Count(item => item.consumableType == ConsumableItemType.Costume)));
        Assert.True(costume.completedMark.Active);
        Assert.False(Events.PurchasedEventShopItem(Summer, 3));
    }

    [Fact]
    public void A_video_pays_once_a_day_and_money_that_comes_late_is_not_lost()
    {
        GoTo(new(2027, 7, 14, 23, 0, 0));
        SeasonalEventsController.LeftToday(LimitedUseageContent.SummerEventFreeAdReward, 1);
        Assert.True(Events.PurchasedEventPackItem(Summer, 1));
        Assert.False(Events.PurchasedEventPackItem(Summer, 1));
        GoTo(new(2027, 7, 15));
        long gems = Owned(CurrencyType.Gem);
        Assert.False(Events.PurchasedEventPackItem(Summer, 2));
        Assert.True(Events.PurchasedEventPackItem(Summer, 4));
        Assert.Equal((gems + 4500, 0L), (Owned(CurrencyType.Gem), Owned(CurrencyType.Seashell)));
    }

    [Fact]
    public void Gems_stay_when_the_event_ends_before_the_question_about_them_is_answered()
    {
        GoTo(new(2027, 7, 14, 23, 59, 50));
        Own(CurrencyType.Gem, 1000);
        var panel = Open<SpinTypeEventPanel>(static () => ST.UIManager.OpenSeasonalEventPanel(Summer));
        TestInput.Click("TabPacks");
        TestInput.Wait(1);
        TestInput.Click(PackOf(panel, 2).button.Object);
        ZavikTimeManager.ServerTime = new(2027, 7, 15);
        TestInput.Wait(2);
        Answer(1);
        Assert.Equal((1000L, false), (Owned(CurrencyType.Gem), panel.Alive()));
    }

    [Fact]
    public void A_new_day_begins_on_the_open_window_too()
    {
        GoTo(new(2027, 6, 20, 23, 59, 0));
        SeasonalEventsController.DropsLeft(Feast.task);
        ST.SaveManager.playerProgressData.SetUsedLimit(Feast.task.limitType, Feast.task.dailyLimit);
        var panel = Open<SpinTypeEventPanel>(static () => ST.UIManager.OpenSeasonalEventPanel(Summer));
        TestInput.Click("TabPacks");
        Events.PurchasedEventPackItem(Summer, 1);
        var free = PackOf(panel, 1).button.button;
        Assert.Equal((false, true), (free.Interactable, panel.completed.Active));
        ZavikTimeManager.ServerTime = new(2027, 6, 21);
        TestInput.Wait(0.1);
        Assert.Equal((true, false), (free.Interactable, panel.completed.Active));
    }

    [Fact]
    public void Who_leafs_to_and_fro_finds_all_rows_in_their_places()
    {
        GoTo(new(2027, 6, 20));
        var panel = Open<SpinTypeEventPanel>(static () => ST.UIManager.OpenSeasonalEventPanel(Summer));
        Leaf(2);
        var before = Rows();
        Leaf(0.3);
        Leaf(2);
        Assert.Equal(before, Rows());

        void Leaf(double stay)
        {
            panel.SwitchTab(SeasonalEventPanelTab.Packs);
            TestInput.Wait(0.1);
            panel.SwitchTab(SeasonalEventPanelTab.Tasks);
            TestInput.Wait(stay);
        }

        List<(Vector2, Vector3)> Rows() => [.. panel.tasksContainer.Children.Select(static row => (((RectTransform)row).AnchoredPosition, row.LocalScale))];
    }

    [Fact]
    public void The_window_keeps_how_draws_are_shown()
    {
        GoTo(new(2027, 6, 20));
        var panel = Open<SpinTypeEventPanel>(static () => ST.UIManager.OpenSeasonalEventPanel(Summer));
        foreach (bool isSkipped in new[] { true, false })
        {
            panel.skipAnimationToggle.IsOn = isSkipped;
            panel.Close();
            TestInput.Wait(0.5);
            panel = Open<SpinTypeEventPanel>(static () => ST.UIManager.OpenSeasonalEventPanel(Summer));
            Assert.Equal(isSkipped, panel.skipAnimationToggle.IsOn);
        }
    }

    [Fact]
    public void An_event_is_announced_once_a_day_unless_the_player_has_heard_enough()
    {
        GoTo(new(2027, 6, 20, 9, 0, 0));
        Assert.True(IsAnnounced(false));
        Assert.False(IsAnnounced(false));
        Assert.True(IsAnnounced(true, stopsReminding: true));
        Assert.False(IsAnnounced(true));
        GoTo(new(2027, 6, 21, 9, 0, 0));
        Assert.True(IsAnnounced(false));

        // The first start of a day has two reasons.
        GoTo(new(2027, 6, 22, 9, 0, 0));
        Events.TryShowEventPopup(Summer, false);
        Assert.True(IsAnnounced(true));
        TestInput.Wait(1.2);
        Assert.Null(Scene.FindFirst<SeasonalEventPopUp>());

        static bool IsAnnounced(bool force, bool stopsReminding = false)
        {
            Events.TryShowEventPopup(Summer, force);
            TestInput.Wait(1.2);
            if (Scene.FindFirst<SeasonalEventPopUp>() is not { } news)
                return false;
            if (stopsReminding)
                TestInput.Click(news.dontRemindTodayToggle.Object);
            TestInput.Click(news.closeButton!.Object);
            TestInput.Wait(0.5);
            return true;
        }
    }
}
