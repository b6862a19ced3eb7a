using Newtonsoft.Json;

namespace Workshop;

// The shop, reward tracks, seasonal events and missions, with some progress.
public partial class InterfaceShowcase
{
    /// <summary>Opens a page of the shop, with everything unlocked: <c>call Showcase Shop Treasures</c>.</summary>
    public void Shop(string page)
    {
        Stock();
        ST.GameplayManager.playerLevelController.playerLevel = 60;
        UI.footer!.RedirectToShop();
        UI.ShopTab!.CallAfter(() => UI.ShopTab!.SwitchTab(Enum.Parse<ShopTabType>(page)), 1);
        // Otherwise the background of the showcase would cover the shop.
        Object.Active = false;
    }

    /// <summary>Opens a reward track: <c>call Showcase Track GrowthFund</c>.</summary>
    public void Track(string page)
    {
        var hub = ST.GameplayManager;
        hub.resetController = hub.resetController.OrNull() ?? hub.Object.Add<ResetController>();
        var shop = ST.SaveManager.playerAccountData.shopData;
        var today = ZavikTimeManager.ServerTime.Date;
        ST.GameplayManager.playerLevelController.playerLevel = 87;
        JsonConvert.PopulateObject("{ passLevel: 12, passXp: 95, freePassData: { lastClaimedLevelIndex: 8 } }", shop.heroPass, SaveManager.jsonSettings);
        shop.growthFund.lastClaimedFreeLevelIndex = 5;
        shop.growthFund.lastClaimedPremiumLevelIndex = 4;
        shop.growthFund.isPremium = true;
        foreach (var tracker in new[] { shop.signinTrackers.weekly, shop.signinTrackers.monthly })
        {
            tracker.periodStartDate = today.AddDays(-3);
            tracker.claimedDaysFree = [today.AddDays(-3), today.AddDays(-1)];
        }
        var window = Templates.Get("RewardTracksPanel")!.Instantiate(UI.OverlayCanvasRect).Get<RewardTracksPanel>()!;
        window.ShowPanelActual(Enum.Parse<RewardTracksPanel.RewardTrackPanels>(page));
    }

    /// <summary>Opens the hero pass three levels after the last regular one.</summary>
    public void EndlessPass()
    {
        JsonConvert.PopulateObject(
            "{ passLevel: 63, passXp: 400, freePassData: { lastClaimedLevelIndex: 59 } }",
            ST.SaveManager.playerAccountData.shopData.heroPass, SaveManager.jsonSettings);
        Templates.Get("RewardTracksPanel")!.Instantiate(UI.OverlayCanvasRect).Get<RewardTracksPanel>()!
            .ShowPanelActual(RewardTracksPanel.RewardTrackPanels.HeroPass);
    }

    public void HeroPassOffer() => UI.OpenHeroPassPopUp(HeroPassType.HeroPassPlus, onClose: null);

    /// <summary>Opens an event halfway through, with currency for eleven draws: <c>call Showcase Event Halloween</c>.</summary>
    public void Event(string name)
    {
        StartEvent(name, out var type);
        var run = ST.SaveManager.playerProgressData.seasonalEventData.events[type];
        run.attemptCountTotal = 63;
        run.attemptCountForGuaranteedBigPrize = 41;
        run.claimedAttemptThresholdRewards[10] = true;
        run.purchasedShopItems[3] = 1;
        UI.OpenSeasonalEventPanel(type);
    }

    public void EventNews(string name)
    {
        StartEvent(name, out var type);
        UI.OpenSeasonalEventPopUp(type);
    }

    private static void StartEvent(string name, out SeasonalEventType type)
    {
        type = Enum.Parse<SeasonalEventType>(name);
        var hub = ST.GameplayManager;
        hub.resetController = hub.resetController.OrNull() ?? hub.Object.Add<ResetController>();
        var events = hub.seasonalEventsController;
        var definition = events.GetEventDefinition(type)!;
        ZavikTimeManager.ServerTime = definition.GetStartDate(2027).AddDays(9.3);
        events.CheckEvents();
        ST.CurrencyManager.AddAmount(definition.attemptCurrencyType, 11);
        ST.CurrencyManager.AddAmount(definition.bigPrizeCurrencyType, 84);
        ST.CurrencyManager.AddAmount(CurrencyType.Gem, 2400);
    }

    /// <summary>Opens the missions after a good week with 9,800 points.</summary>
    public void Missions()
    {
        AddMissionProgress();
        UI.OpenTasksPanel();
    }

    /// <summary>Opens the missions after the end of a week, with two items to claim.</summary>
    public void FullVault()
    {
        AddMissionProgress();
        ST.SaveManager.playerProgressData.loyaltyData.rewardsAvailable = 2;
        UI.OpenTasksPanel();
    }

    private static void AddMissionProgress()
    {
        Stock();
        var saved = ST.SaveManager.playerProgressData.loyaltyData;
        foreach (string period in new[] { LoyaltyController.dailyKey, LoyaltyController.weeklyKey })
        {
            var record = saved.GetLoyaltyData(period)!;
            if (record.loyaltyMissions.Count == 0)
                foreach (var (type, levels) in LoyaltyController.GetMissions(period))
                    record.loyaltyMissions.AddRange(
                        levels.Select(
                            (level, i) => new PlayerLoyaltyData.LoyaltyMission
                            {
                                missionTypeId = (int)type,
                                missionLevel = i,
                                targetProgress = level.targetAmount,
                            }));
            foreach (var (i, mission) in record.loyaltyMissions.Index())
                mission.progress = Math.Min(mission.targetProgress, mission.targetProgress * (i * 7 % 12) / 10);
            record.loyaltyPointsGained = period == LoyaltyController.dailyKey ? 850 : 4100;
            record.loyaltyMilestoneRewardsClaimed = 1;
        }
        saved.loyaltyPointsGained = 9800;
    }
}
