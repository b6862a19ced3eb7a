using static Game.Tests.WindowHelper;
using static Protocol.CurrencyType;

namespace Game.Tests;

/// <summary>Tests missions, milestones and the weekly vault with clicks.</summary>
public class MissionCenterTests
{
    private readonly PlayerController hero = ArmedHero.Create();
    private readonly MissionCenterTab tab;

    public MissionCenterTests()
    {
        ZavikTimeManager.ServerTime = new(2026, 12, 23, 12, 0, 0);
        var hub = ST.GameplayManager;
        hub.playerLevelController.playerLevel = 30;
        hub.loyaltyController = hub.Object.Add<LoyaltyController>();
        TestInput.Wait(0.5);
        tab = Templates.Get("TasksPanel")!.Instantiate(ST.UIManager.OverlayCanvasRect).Get<MissionCenterTab>()!;
        TestInput.Wait(1);
    }

    private static PlayerLoyaltyData Saved => ST.SaveManager.playerProgressData.loyaltyData;

    [Theory]
    [InlineData(false, false, 80)]
    [InlineData(true, false, 100)]
    [InlineData(true, true, 140)]
    public void Completed_mission_grants_points_and_more_with_each_pass(bool hasPass, bool hasPlus, int points)
    {
        ZavikIAPManager.isInitialized = true;
        ZavikIAPManager.IsHeroPassActive = hasPass;
        ZavikIAPManager.IsHeroPassPlusActive = hasPlus;
        // Logging in has completed a mission. Missions whose reward can be claimed are at the top.
        var first = tab.dailyTab.missionContainers[0];
        Assert.Equal((int)MissionType.LoginDaily, first.bindMission!.missionTypeId);
        TestInput.Click(first.claimButton.Object);
        Assert.Equal(
            (points, points, points), (AmountOf(LoyaltyPoint), (int)Saved.GetLoyaltyData("Daily")!.loyaltyPointsGained, (int)Saved.loyaltyPointsGained));
        Assert.Same(first, tab.dailyTab.missionContainers[^1]);
        first.ClaimReward();
        Assert.Equal(points, AmountOf(LoyaltyPoint));
        Assert.Equal(87, hasPlus ? PassPerks.WithLoyaltyBonus(50) : 87);
        ZavikIAPManager.IsHeroPassActive = false;
        ZavikIAPManager.IsHeroPassPlusActive = false;
        ZavikIAPManager.isInitialized = false;
    }

    [Fact]
    public void Next_level_of_a_mission_appears_when_its_reward_is_claimed()
    {
        for (int i = 0; i < 4; i++)
            ST.GameplayManager.OnItemSalvaged.Raise();
        var row = tab.dailyTab.missionContainers.Single(r => r.bindMission!.missionTypeId == (int)MissionType.SalvageItem);
        row.ClaimReward();
        Assert.Equal([0, 1], tab.dailyTab.missionContainers.Where(r => r.bindMission!.missionTypeId == (int)MissionType.SalvageItem)
            .Select(r => r.bindMission!.missionLevel).Order());
    }

    [Fact]
    public void Milestones_are_claimed_in_order()
    {
        tab.dailyTab.missionContainers[0].ClaimReward();
        Saved.GetLoyaltyData("Daily")!.loyaltyPointsGained = 1000;
        tab.UpdateTab(tab.dailyTab);
        Assert.True(tab.dailyTab.redDot.Active);
        var cells = tab.dailyTab.milestoneGroup.rewards;
        Assert.Equal([true, true, true, true, false], cells.Select(cell => cell.redDot.Active));
        foreach (int sum in new[] { 50, 150, 300, 500, 500 })
        {
            TestInput.Click(cells[3].claimButton.Object);
            Assert.Equal(sum, AmountOf(Gem));
            foreach (var window in Scene.FindAll<GainedRewardsDisplayer>())
                window.Object.DestroyNow();
        }
        Assert.Equal([true, true, true, true, false], cells.Select(cell => cell.rewardClaimedIcon.Active));
        Assert.False(tab.dailyTab.redDot.Active);
    }

    [Fact]
    public void Milestone_can_no_longer_be_claimed_when_its_period_is_over()
    {
        Saved.GetLoyaltyData("Daily")!.loyaltyPointsGained = 1000;
        tab.UpdateTab(tab.dailyTab);
        var click = tab.dailyTab.milestoneGroup.rewards[0].claimButton.Click;
        ZavikTimeManager.ServerTime = new(2026, 12, 24, 0, 0, 5);
        click.Raise(tab);
        Assert.Equal((0, 0), (AmountOf(Gem), (int)Saved.GetLoyaltyData("Daily")!.loyaltyMilestoneRewardsClaimed));
    }

    [Theory]
    [InlineData(550, false, 0.3)]
    [InlineData(0, false, 0)]
    [InlineData(2000, false, 1)]
    [InlineData(500, true, 0)]
    [InlineData(550, true, 0.125)]
    public void Milestones_are_evenly_spaced_on_their_bar(int points, bool fromFirst, float expected) =>
        Assert.Equal(expected, MissionCenterTab.MapValueToSlider(points, [500, 600, 800, 1000, 1300], fromFirst), 3);

    [Theory]
    [InlineData(3499, 0, 0, 0)]
    [InlineData(3500, 1, 0, 0)]
    [InlineData(9250, 1, 1, 0)]
    [InlineData(13_500, 1, 1, 1)]
    public void Vault_fills_with_the_points_of_the_week(int points, int first, int second, int third)
    {
        Saved.loyaltyPointsGained = points;
        tab.UpdateVault();
        Assert.Equal([first == 1, second == 1, third == 1], tab.weeklyVaultRewardGroups.Select(group => group.completed.Active));
        Assert.Equal(second, (int)tab.weeklyVaultRewardGroups[1].fillBorder.FillAmount);
        Assert.False(tab.revealRewardsButton.Object.Active);
    }

    [Fact]
    public void Vault_opens_on_Monday_with_items_of_its_best_rank()
    {
        hero.Give("WoodenBow", ItemRank.Divine);
        Saved.loyaltyPointsGained = 9300;
        int before = hero.inventory.inventory.Count;
        ZavikTimeManager.ServerTime = new(2026, 12, 28, 0, 0, 5);
        TestInput.Wait(0.3);
        Assert.Equal((2, 0), ((int)Saved.rewardsAvailable, (int)Saved.loyaltyPointsGained));
        Assert.All(tab.dailyTab.missionContainers.Concat(tab.weeklyTab.missionContainers), row => Assert.False(row.bindMission!.isRewardClaimed));
        TestInput.Click(tab.revealRewardsButton.Object);
        Assert.Equal(
            (0, before + 2, ItemRank.RadiantAscended),
            ((int)Saved.rewardsAvailable, hero.inventory.inventory.Count, hero.inventory.inventory[^1].itemGrade.Value));
        foreach (var window in Scene.FindAll<GainedRewardsDisplayer>())
            window.Object.DestroyNow();
        TestInput.Wait(0.1);
        TestInput.Click(tab.revealRewardsButton.Object);
        Assert.False(tab.revealRewardsButton.Object.Active);
        Assert.Equal(before + 2, hero.inventory.inventory.Count);
    }
}
