using System.Numerics;
using static Game.Tests.WindowHelper;

namespace Game.Tests;

/// <summary>Tests when seasonal events run, what they pay, and what remains of them.</summary>
public sealed class SeasonalEventTests : IDisposable
{
    private const SeasonalEventType Summer = SeasonalEventType.Summer;

    private readonly OnlineGame online = new();
    private readonly PlayerController hero;

    public SeasonalEventTests()
    {
        Data.Reload();
        online.SignIn();
        hero = ArmedHero.Create();
        ST.GameplayManager.playerLevelController.playerLevel = 60;
        ST.GameplayManager.gameInitialized = true;
        ST.GameplayManager.resetController = ST.GameplayManager.Object.Add<ResetController>();
    }

    private static SeasonalEventsController Events => ST.GameplayManager.seasonalEventsController;

    private static SeasonalEventDefinition SummerEvent => Events.GetEventDefinition(Summer)!;

    private static PlayerSeasonalEventData SummerProgress => ST.SaveManager.playerProgressData.seasonalEventData.events[Summer];

    private static void SetAmount(CurrencyType currency, long amount) => ST.CurrencyManager.SetAmount(currency, amount, triggerEvent: true);

    private static SeasonalEventDiscountPackContainer PackOf(SeasonalEventPanel panel, int id) =>
        panel.packsTabContainer.Object.GetAllInChildren<SeasonalEventDiscountPackContainer>().First(pack => pack.bindedItemIndex == id);

    private static void SetDate(DateTime day)
    {
        ZavikTimeManager.ServerTime = day;
        Events.CheckEvents();
    }

    public void Dispose()
    {
        online.Dispose();
        Data.Reload();
    }

    [Fact]
    public void Each_event_runs_once_a_year_and_its_rewards_remain()
    {
        var runs = ST.SaveManager.playerProgressData.seasonalEventData;
        List<string> changes = [];
        HashSet<SeasonalEventType> running = [];
        long won = AmountOf(CurrencyType.Gem);
        for (var day = new DateTime(2027, 1, 1); day < new DateTime(2028, 1, 1); day = day.AddDays(1))
        {
            SetDate(day);
            foreach (var type in runs.events.Keys.Where(running.Add))
            {
                changes.Add($"{type} begins {day:d MMMM}");
                var definition = Events.GetEventDefinition(type)!;
                foreach (var currency in definition.eventRelatedCurrencies)
                {
                    Assert.Equal(0, AmountOf(currency));
                    SetAmount(currency, 50);
                }
                Assert.NotNull(Events.AttemptMadeForEvent(type, 40).Rewards);
                won = AmountOf(CurrencyType.Gold) + AmountOf(CurrencyType.Gem) + AmountOf(CurrencyType.ForgingDust);
            }
            foreach (var type in running.Except(runs.events.Keys).ToList())
            {
                running.Remove(type);
                changes.Add($"{type} ends {day:d MMMM}");
                Assert.Equal(40, runs.history[type].attemptCountTotal);
                Assert.All(Events.GetEventDefinition(type)!.eventRelatedCurrencies, static currency => Assert.Equal(0, AmountOf(currency)));
                Assert.Equal(won, AmountOf(CurrencyType.Gold) + AmountOf(CurrencyType.Gem) + AmountOf(CurrencyType.ForgingDust));
            }
        }
        Assert.Equal(["Summer begins 15 June", "Summer ends 15 July", "Halloween begins 15 October", "Halloween ends 10 November"], changes);
    }

    [Theory]
    [InlineData("2026-12-19 23:59", false, 0)]
    [InlineData("2026-12-20 00:00", true, 21)]
    [InlineData("2027-01-05 00:00", true, 5)]
    [InlineData("2027-01-10 00:00", false, 0)]
    public void Event_can_continue_into_the_next_year(string date, bool isActive, int daysLeft)
    {
        var winter = new SeasonalEventDefinition { startMonth = 12, startDay = 20, endMonth = 1, endDay = 10 };
        ZavikTimeManager.ServerTime = DateTime.Parse(date);
        Assert.Equal((isActive, daysLeft * 86_400.0), (winter.IsActive(), winter.GetTimeRemainingSeconds()));
    }

    [Fact]
    public void Event_currency_of_the_previous_year_is_removed()
    {
        SetDate(new(2027, 6, 20));
        SetAmount(CurrencyType.Seashell, 50);
        SetDate(new(2028, 6, 20));
        Assert.Equal(0, AmountOf(CurrencyType.Seashell));
    }

    [Fact]
    public void Enemies_drop_event_currency_up_to_a_daily_limit()
    {
        SetDate(new(2027, 6, 20, 12, 0, 0));
        SummerEvent.task.rewards[SeasonalEventTaskType.KillMobs] = 100;
        SummerEvent.task.dailyLimit = 3;
        Kill(EnemyGenericType.Crate);
        ST.GameplayManager.gameMode = GameMode.ProvingGrounds;
        Kill();
        Assert.Equal(0, AmountOf(CurrencyType.Seashell));
        ST.GameplayManager.gameMode = GameMode.EternalRift;
        for (int i = 0; i < 5; i++)
            Kill();
        Assert.Equal(3, AmountOf(CurrencyType.Seashell));
        SetDate(new(2027, 6, 21, 0, 0, 1));
        Kill();
        Assert.Equal(4, AmountOf(CurrencyType.Seashell));
        ST.GameplayManager.playerLevelController.playerLevel = 39;
        Kill();
        Assert.Equal(4, AmountOf(CurrencyType.Seashell));

        static void Kill(EnemyGenericType kind = EnemyGenericType.NormalMob)
        {
            var enemy = TestGame.AddEnemy(new(5, 0, 5), 10, kind);
            GameLoop.Step(0.1);
            enemy.Die();
            GameLoop.Step(0.1);
        }
    }

    [Fact]
    public void First_prize_comes_within_the_guaranteed_number_of_draws()
    {
        SetDate(new(2027, 6, 20));
        foreach (var reward in SummerEvent.attemptRewards)
            reward.Value.chanceToDrop = reward.Key == 0 ? 0 : 100;
        SummerProgress.attemptCountForGuaranteedBigPrize = 55;
        var (rewards, keys) = Events.AttemptMadeForEvent(Summer, 10);
        Assert.Equal([1, 1, 1, 1, 0, 1, 1, 1, 1, 1], keys);
        Assert.Equal((10, 5, 10L), (rewards!.currencyRewards!.Length, SummerProgress.attemptCountForGuaranteedBigPrize, AmountOf(CurrencyType.BeachBall)));
    }

    [Fact]
    public void Wheel_milestones_and_shop_work_with_clicks()
    {
        SetDate(new(2027, 6, 20));
        SetAmount(CurrencyType.Seashell, 12);
        SetAmount(CurrencyType.BeachBall, 30);
        SummerProgress.attemptCountTotal = 8;
        ST.UIManager.OpenSeasonalEventPanel(Summer);
        TestInput.WaitUntil(() => Scene.FindFirst<SpinTypeEventPanel>().Alive());
        var panel = Scene.FindFirst<SpinTypeEventPanel>()!;
        TestInput.Wait(1);
        TestInput.Click("AttemptButtonMultiple");
        Assert.Equal((2L, 18), (AmountOf(CurrencyType.Seashell), SummerProgress.attemptCountTotal));
        Assert.True(panel.inputBlocker.Active);
        TestInput.WaitUntil(() => Scene.FindFirst<GainedRewardsDisplayer>().Alive(), 8);
        Assert.False(panel.inputBlocker.Active);
        Scene.FindFirst<GainedRewardsDisplayer>()!.Object.DestroyNow();

        long gems = AmountOf(CurrencyType.Gem);
        TestInput.Click(panel.thresholdRewardsBar.rewardSliderBarItems[0].itemContainer.Object);
        Assert.Equal((gems + 100, true), (AmountOf(CurrencyType.Gem), SummerProgress.claimedAttemptThresholdRewards[10]));
        Assert.False(Events.AnyThresholdRewardAvailable(Summer));
        Scene.FindFirst<GainedRewardsDisplayer>()!.Object.DestroyNow();

        SetAmount(CurrencyType.BeachBall, 30);
        TestInput.Click("TabShop");
        TestInput.Wait(1);
        var costume = panel.shopContainer.Children[2].Get<SeasonalEventShopItemContainer>()!;
        TestInput.Click(costume.button.Object);
        TestInput.Wait(1);
        TestInput.Click(Scene.FindFirst<GenericPopUp>()!.buttonContainer.Children[1].Object);
        Assert.Equal(
            (0L, 1), (AmountOf(CurrencyType.BeachBall), hero.inventory.consumableInventory!.Count(item => item.consumableType == ConsumableItemType.Costume)));
        Assert.True(costume.completedMark.Active);
        Assert.False(Events.PurchasedEventShopItem(Summer, 3));
    }

    [Fact]
    public void Video_pays_once_a_day_and_a_late_payment_is_not_lost()
    {
        SetDate(new(2027, 7, 14, 23, 0, 0));
        SeasonalEventsController.RemainingToday(LimitedUseageContent.SummerEventFreeAdReward, 1);
        Assert.True(Events.PurchasedEventPackItem(Summer, 1));
        Assert.False(Events.PurchasedEventPackItem(Summer, 1));
        SetDate(new(2027, 7, 15));
        long gems = AmountOf(CurrencyType.Gem);
        Assert.False(Events.PurchasedEventPackItem(Summer, 2));
        Assert.True(Events.PurchasedEventPackItem(Summer, 4));
        Assert.Equal((gems + 4500, 0L), (AmountOf(CurrencyType.Gem), AmountOf(CurrencyType.Seashell)));
    }

    [Fact]
    public void Offer_that_sells_out_before_confirmation_costs_nothing()
    {
        const int core = 5;
        SetDate(new(2027, 6, 20));
        SetAmount(CurrencyType.BeachBall, 1000);
        var panel = Open<SpinTypeEventPanel>(static () => ST.UIManager.OpenSeasonalEventPanel(Summer));
        TestInput.Click("TabShop");
        TestInput.Wait(1);
        TestInput.Click(panel.shopContainer.Children[core - 1].Get<SeasonalEventShopItemContainer>()!.button.Object);
        TestInput.Wait(1);
        for (int i = 0; i < SummerEvent.shopItems[core].limit; i++)
            Assert.True(Events.PurchasedEventShopItem(Summer, core));
        Assert.False(Events.PurchasedEventShopItem(Summer, core));
        OnlineGame.TopPopUp!.buttons[1].button.Press();
        Assert.Equal(1000, AmountOf(CurrencyType.BeachBall));

        for (int i = 0; i < SummerEvent.packItems[2].limit; i++)
            Assert.True(Events.PurchasedEventPackItem(Summer, 2));
        Assert.False(Events.PurchasedEventPackItem(Summer, 2));
    }

    [Fact]
    public void No_gems_are_spent_if_the_event_ends_before_confirmation()
    {
        SetDate(new(2027, 7, 14, 23, 59, 50));
        SetAmount(CurrencyType.Gem, 1000);
        var panel = Open<SpinTypeEventPanel>(static () => ST.UIManager.OpenSeasonalEventPanel(Summer));
        TestInput.Click("TabPacks");
        TestInput.Wait(1);
        TestInput.Click(PackOf(panel, 2).button.Object);
        ZavikTimeManager.ServerTime = new(2027, 7, 15);
        TestInput.Wait(2);
        ClickPopUpButton(1);
        Assert.Equal((1000L, false), (AmountOf(CurrencyType.Gem), panel.Alive()));
    }

    [Fact]
    public void Open_window_is_updated_at_midnight()
    {
        SetDate(new(2027, 6, 20, 23, 59, 0));
        SeasonalEventsController.RemainingDrops(SummerEvent.task);
        ST.SaveManager.playerProgressData.SetUsedLimit(SummerEvent.task.limitType, SummerEvent.task.dailyLimit);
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
    public void Rows_keep_their_places_when_tabs_are_switched_quickly()
    {
        SetDate(new(2027, 6, 20));
        var panel = Open<SpinTypeEventPanel>(static () => ST.UIManager.OpenSeasonalEventPanel(Summer));
        SwitchTabs(2);
        var before = Rows();
        SwitchTabs(0.3);
        SwitchTabs(2);
        Assert.Equal(before, Rows());

        void SwitchTabs(double seconds)
        {
            panel.SwitchTab(SeasonalEventPanelTab.Packs);
            TestInput.Wait(0.1);
            panel.SwitchTab(SeasonalEventPanelTab.Tasks);
            TestInput.Wait(seconds);
        }

        List<(Vector2, Vector3)> Rows() => [.. panel.tasksContainer.Children.Select(static row => (((RectTransform)row).AnchoredPosition, row.LocalScale))];
    }

    [Fact]
    public void Window_remembers_whether_animations_are_skipped()
    {
        SetDate(new(2027, 6, 20));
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
    public void Event_is_announced_once_a_day_unless_turned_off()
    {
        SetDate(new(2027, 6, 20, 9, 0, 0));
        Assert.True(IsAnnounced(force: false));
        Assert.False(IsAnnounced(force: false));
        Assert.True(IsAnnounced(force: true, stopsReminding: true));
        Assert.False(IsAnnounced(force: true));
        SetDate(new(2027, 6, 21, 9, 0, 0));
        Assert.True(IsAnnounced(force: false));

        // On the first start of a day, the announcement is requested twice.
        SetDate(new(2027, 6, 22, 9, 0, 0));
        Events.TryShowEventPopup(Summer, force: false);
        Assert.True(IsAnnounced(force: true));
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
