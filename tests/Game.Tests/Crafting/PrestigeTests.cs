namespace Game.Tests;

/// <summary>Tests the prestige tiers: their tasks, their rewards and their window.</summary>
public class PrestigeTests
{
    private readonly PlayerController hero = ArmedHero.Create();
    private readonly PrestigeController prestige = ST.GameplayManager.prestigeController;
    private readonly PlayerProgressData progress = ST.SaveManager.playerProgressData;

    private static long Gems => ST.CurrencyManager.GetAmount(CurrencyType.Gem);

    [Fact]
    public void Tiers_have_the_expected_tasks_and_power()
    {
        Assert.Equal(19, prestige.GetMaxTier());
        Assert.Equal(PrestigeController.PrestigeTaskType.ReachTowerLevel, prestige.GetPrestigeLevel(7)!.tasks[10].type);
        Assert.Equal(PrestigeController.PrestigeTaskType.ReachLabyrinthLevel, prestige.GetPrestigeLevel(18)!.tasks[7].type);
        Assert.Equal([4, 4, 6, 8, 7, 7, 7, 11, 9, 18, 12, 19, 12, 16, 9, 14, 10, 9, 9, 10], Enumerable.Range(0, 20).Select(prestige.GetTaskCountForTier));
        foreach (var (tier, power) in new[] { (-1, 0), (0, 10), (3, 40), (19, 840) })
        {
            progress.prestigeData.tier = tier;
            Assert.Equal(power, prestige.GetTotalPrestigePowerContribution());
        }
        Assert.Equal(("prestigeDiamondB", "prestigeChromatic", "prestigeBronze"),
            (prestige.GetPrestigeIconKey(12, isBig: true), prestige.GetPrestigeIconKey(16, isBig: false), prestige.GetPrestigeIconKey(-1, isBig: false)));
        Assert.Null(prestige.GetPrestigeLevel(20));
    }

    [Theory]
    [InlineData(1.625f, 75)]
    [InlineData(1.6249f, 0)]
    public void Rank_roll_counts_as_a_percentage_of_its_range(float roll, int expected)
    {
        hero.Give("WoodenBow").rankRoll = roll;
        Assert.Equal(expected, prestige.GetTaskProgress(new() { type = PrestigeController.PrestigeTaskType.AugmentAndEquipItems, target = 75 }));
    }

    [Fact]
    public void Player_can_claim_rewards_and_promote_to_the_next_tier()
    {
        ST.GameplayManager.playerLevelController.playerLevel = 15;
        progress.ProgressStatistics(Statistics.EnemiesKilled, 100);
        progress.ProgressStatistics(Statistics.WorldTreasuresOpened, 5);
        bool? isRewardAvailable = null;
        prestige.OnPrestigeRewardAvailable += available => isRewardAvailable = available;
        prestige.CheckProgressForCurrentTierTasks();
        TestInput.Wait(0.1);
        Assert.True(isRewardAvailable);
        var (damage, health) = (hero.stats.GetUnCappedStat(Stat.AllDamage), hero.stats.GetUnCappedStat(Stat.MaxHp));

        ST.UIManager.OpenPrestigePanel();
        TestInput.WaitUntil(() => Scene.FindFirst<PrestigePanel>().Alive());
        var panel = Scene.FindFirst<PrestigePanel>()!;
        for (int i = 0; i < 4; i++)
        {
            if (i == 3)
            {
                // The last task is completed while the window is open.
                progress.ProgressStatistics(Statistics.UpgradeItem, 1);
                panel.OnPrestigeTaskCompleted();
            }
            TestInput.Wait(1);
            TestInput.Click("ClaimButton");
            CloseRewards();
        }
        Assert.Equal(80, Gems);

        TestInput.Click("PromoteButton");
        TestInput.Wait(1);
        Assert.Equal((0, 230, 10_000), (progress.prestigeData.tier, Gems, ST.CurrencyManager.GetAmount(CurrencyType.Gold)));
        prestige.ApplyPrestigeBuffs();
        Assert.Equal((damage + 2.5f, health + 50), (hero.stats.GetUnCappedStat(Stat.AllDamage), hero.stats.GetUnCappedStat(Stat.MaxHp)));
        prestige.CompleteTier(0);
        Assert.Equal(230, Gems);
        prestige.CompleteTier(1);
        Assert.Equal((damage + 5, health + 125), (hero.stats.GetUnCappedStat(Stat.AllDamage), hero.stats.GetUnCappedStat(Stat.MaxHp)));
    }

    [Fact]
    public void Tasks_show_the_hero_power_gained_by_a_promotion()
    {
        hero.Give("WoodenBow", ItemRank.Epic);
        const int tier = 4;
        progress.prestigeData.tier = tier - 1;
        progress.prestigeData.completedTaskIds[tier] = [.. Enumerable.Range(0, prestige.GetTaskCountForTier(tier))];
        ST.GameplayManager.CalculatePlayerPower();
        WindowHelper.Open<PrestigePanel>(ST.UIManager.OpenPrestigePanel);
        TestInput.Click("PromoteButton");
        TestInput.Wait(1);
        string power = $"{ST.SaveManager.playerAccountData.maxHeroPower:N0}/";
        Assert.Contains(Scene.FindAll<GenericMissionContainer>(), row => row.progressText.Text.StartsWith(power, StringComparison.Ordinal));
    }

    private static void CloseRewards()
    {
        TestInput.WaitUntil(() => Scene.FindFirst<GainedRewardsDisplayer>().Alive());
        TestInput.Wait(2);
        Scene.FindFirst<GainedRewardsDisplayer>()!.Object.Destroy();
        TestInput.Wait(0.5);
    }
}
