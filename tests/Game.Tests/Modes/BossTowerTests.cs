using static Game.BossTowerController;
using static Game.BossTowerController.BossTowerFeatureSettings;

namespace Game.Tests;

/// <summary>The rules of the tower's levels, and one level from the gate to the way out.</summary>
public class BossTowerTests
{
    [Theory]
    [InlineData(0, "")]
    [InlineData(9, "Fortified")]
    [InlineData(10, "ChallengersBurden")]
    [InlineData(30, "ShadesOfVengeance LightningStrikes")]
    [InlineData(59, "Spikes SawBlades Fortified")]
    [InlineData(99, "Spikes ChallengersBurden BeamsOfDoom Fortified")]
    public void Every_game_draws_the_same_affixes(int level, string affixes) =>
        Assert.Equal(affixes, string.Join(" ", GetAffixesForLevel(level) ?? []));

    [Theory]
    [InlineData(0, EnemyType.BossElderDragon, 375_000f)]
    [InlineData(1, EnemyType.BossMoltenLord, 1_000_000f)]
    [InlineData(19, EnemyType.BossMoltenLord, 12.15e9f)]
    [InlineData(39, EnemyType.BossThornvyr, 406.25e9f)]
    [InlineData(79, EnemyType.BossTheCage, 140e12f)]
    [InlineData(170, EnemyType.BossElderDragon, 3.625e15f)]
    public void Bosses_go_round_and_grow(int level, EnemyType boss, float health)
    {
        Assert.Equal(boss, GetBossType(level, false));
        Assert.Equal(health, GetBossHealthForLevel(level), health * 1e-5f);
    }

    [Fact]
    public void Anomalies_change_with_the_servers_day()
    {
        Playing.Start();
        ZavikTimeManager.ServerTime = new(2026, 1, 1, 17, 0, 0);
        Assert.Null(GetAnomaliesForLevel(29));
        Assert.Equal([AnomalyType.OrbRush], GetAnomaliesForLevel(30)!);
        Assert.Equal([AnomalyType.BeamPillar], GetAnomaliesForLevel(31)!);
        // The cage stands still.
        Assert.Equal([AnomalyType.OrbRush], GetBossTowerLevelSetupFor(79).anomalies!);
    }

    [Fact]
    public void Rewards_stand_as_written()
    {
        Assert.Equal("[EpicTreasureKey, 1] [Gem, 300] [Gold, 480000] [AugmentStone, 1]", string.Join(" ", GetFirstTimeClearRewardsForLevel(12)));
        Assert.Equal(
            "[AugmentShard, 10] [ForgingDust, 200] [WeaponUpgradeScroll, 59] [ArmorUpgradeScroll, 75] [TrinketUpgradeScroll, 65] [JewelryUpgradeScroll, 65] [FollowerUpgradeScroll, 65] [Gold, 240000]",
            string.Join(" ", GetDefaultRewardsForLevel(12)));
        Assert.Equal(1, GetFirstTimeClearRewardsForLevel(50)[CurrencyType.AugmentStone]);
        Assert.False(GetFirstTimeClearRewardsForLevel(49).ContainsKey(CurrencyType.AugmentStone));
    }

    [Theory]
    [InlineData(0, 0, 100)]
    [InlineData(0, 1, 99)]
    [InlineData(9, 300, 916)]
    [InlineData(9, 400, 900)]
    public void A_quick_victory_scores_more(int level, int seconds, int score)
    {
        Playing.Start();
        var tower = ST.GameplayManager.bossTowerController;
        tower.SetUpForLevel(level);
        tower.elapsedSeconds = seconds;
        Assert.Equal(score, tower.CalculateScore());
    }

    [Theory]
    [InlineData(null, 3, "New")]
    [InlineData(5, 3, "+2")]
    [InlineData(3, 5, "-2")]
    [InlineData(3, 3, "")]
    public void A_change_of_rank_is_told(int? before, int now, string text)
    {
        Playing.Start();
        Assert.Equal(text, System.Text.RegularExpressions.Regex.Replace(BossTowerEndUI.Change(before, now), "<.*?>", "").Trim());
    }

    [Fact]
    public void One_level_from_the_gate_to_the_way_out()
    {
        var hero = Armed.Hero();
        var world = SceneObject.Create("World");
        world.Add<WorldManager>().world = world.Transform;
        hero.Object.Add<CapsuleCollider>().Height = 2;
        hero.Object.Tag = "Player";
        var hub = ST.GameplayManager;
        var tower = hub.bossTowerController;
        ST.UIManager.loading.Object.Active = false;
        Scene.AddNow("BossTower");
        hub.gameMode = GameMode.BossTower;
        tower.SetUpForLevel(0);
        var loading = ST.EnemyManager.LoadEnemyPrefabList([EnemyType.BossElderDragon]);
        TestInput.WaitUntil(() => loading.IsCompleted);
        tower.StartBossTower();
        TestInput.Wait(3);
        Assert.True(tower.currentBoss!.isImmune);
        Assert.Equal(375_000, tower.currentBoss.stats.GetActualStatCapped(Stat.MaxHp));
        TestInput.Click("ReadyButton");
        TestInput.Wait(1);
        var arena = tower.currentBossArenaReferences!;
        Go(arena.openTheGateTrigger.Transform);
        Assert.False(arena.hiddenEntranceWall.Active);
        Go(arena.closeTheEntranceTrigger.Transform);
        Assert.True(tower.isFightStarted && arena.hiddenEntranceWall.Active);
        TestInput.Wait(3.5);
        Assert.False(tower.currentBoss.isImmune);

        hero.DealDamage(tower.currentBoss, 1e9f, ignoreArmor: true);
        TestInput.Wait(4);
        Assert.Equal(0, ST.SaveManager.playerProgressData.bossTowerData.highestCompletedLevel.Value);
        TestInput.WaitUntil(() => Scene.FindFirst<BossTowerEndUI>()?.continueButton.Object.Active == true);
        TestInput.Click("ContinueButton");
        TestInput.Wait(3);
        var chests = Scene.FindAll<TreasureChestGroundPickUpController>();
        Assert.Equal(2, chests.Count);
        chests.ForEach(chest => chest.onOpenAction!());
        TestInput.Wait(1.5);
        Assert.True(arena.endPortal.Active);

        void Go(Transform place)
        {
            hero.rb.IsKinematic = false;
            hero.Transform.Position = place.Position;
            TestInput.Wait(0.3);
        }
    }
}
