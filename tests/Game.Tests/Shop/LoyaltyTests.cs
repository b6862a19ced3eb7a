namespace Game.Tests;

/// <summary>Tests daily and weekly missions.</summary>
public class LoyaltyTests
{
    private readonly PlayerController hero = ArmedHero.Create();
    private readonly List<MissionType> progressed = [];
    private readonly LoyaltyController loyalty;

    public LoyaltyTests()
    {
        ZavikTimeManager.ServerTime = new(2026, 12, 23, 12, 0, 0);
        var hub = ST.GameplayManager;
        hub.playerLevelController.playerLevel = 29;
        loyalty = hub.loyaltyController = hub.Object.Add<LoyaltyController>();
        loyalty.OnMissionProgress += progressed.Add;
        TestInput.Wait(0.5);
    }

    private static PlayerLoyaltyData Saved => ST.SaveManager.playerProgressData.loyaltyData;

    private static int Progress(MissionType type, string track = "Daily") =>
        LoyaltyController.GetMission(type, Saved.GetLoyaltyData(track)!, includeCompletedButNotClaimed: false)?.progress ?? -1;

    private void UnlockMissions()
    {
        ST.GameplayManager.playerLevelController.playerLevel = 30;
        TestInput.Wait(0.1);
    }

    [Fact]
    public void Missions_start_at_level_30_and_count_a_login_once_a_day()
    {
        Assert.Empty(progressed);
        UnlockMissions();
        Assert.Equal([MissionType.LoginDaily, MissionType.LoginDaily], progressed);
        TestInput.Wait(11);
        Assert.Equal((10, 10, -1, 1), (Progress(MissionType.StayOnline), Progress(MissionType.StayOnline, "Weekly"), Progress(MissionType.LoginDaily), Progress(
            MissionType.LoginDaily, "Weekly")));
        Assert.True(hero.Alive());
    }

    [Fact]
    public void Excess_progress_counts_toward_the_next_level_of_a_mission()
    {
        UnlockMissions();
        var hub = ST.GameplayManager;
        for (int i = 0; i < 4; i++)
            hub.OnItemSalvaged.Raise();
        var daily = Saved.GetLoyaltyData("Daily")!;
        var first = LoyaltyController.GetMission(MissionType.SalvageItem, daily, includeCompletedButNotClaimed: true)!;
        Assert.Equal(
            (0, 3, 1, 10), (first.missionLevel, (int)first.progress, Progress(MissionType.SalvageItem), LoyaltyController.GetMissionReward(first, "Daily")));
        first.isRewardClaimed = true;
        Assert.Equal(1, LoyaltyController.GetMission(MissionType.SalvageItem, daily, includeCompletedButNotClaimed: true)!.missionLevel);
    }

    [Fact]
    public void Daily_missions_reset_at_midnight_and_weekly_ones_on_Monday()
    {
        UnlockMissions();
        ST.CurrencyManager.AddAmount(CurrencyType.LoyaltyPoint, 9300);
        ST.CurrencyManager.RemoveAmount(CurrencyType.LoyaltyPoint, 9000);
        ST.GameplayManager.OnItemSalvaged.Raise();
        ZavikTimeManager.ServerTime = new(2026, 12, 24, 0, 0, 5);
        Assert.Equal((0, 1), (Progress(MissionType.SalvageItem), Progress(MissionType.SalvageItem, "Weekly")));
        Assert.Equal(0, (int)Saved.rewardsAvailable);
        ZavikTimeManager.ServerTime = new(2026, 12, 28, 0, 0, 5);
        Assert.Equal(0, Progress(MissionType.SalvageItem, "Weekly"));
        Assert.Equal((2, 0), ((int)Saved.rewardsAvailable, (int)Saved.loyaltyPointsGained));
    }
}
