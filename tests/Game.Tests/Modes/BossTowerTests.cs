using static Game.BossTowerController;
using static Game.BossTowerController.BossTowerFeatureSettings;

namespace Game.Tests;

/// <summary>Tests the rules of the tower's levels, and plays a level from the gate to the exit.</summary>
public class BossTowerTests
{
    [Theory]
    [InlineData(0, "")]
    [InlineData(9, "Fortified")]
    [InlineData(10, "ChallengersBurden")]
    [InlineData(30, "ShadesOfVengeance LightningStrikes")]
    [InlineData(59, "Spikes SawBlades Fortified")]
    [InlineData(99, "Spikes ChallengersBurden BeamsOfDoom Fortified")]
    public void Tower_affixes_depend_only_on_the_level(int level, string affixes) =>
        Assert.Equal(affixes, string.Join(" ", GetAffixesForLevel(level) ?? []));

    [Theory]
    [InlineData(0, EnemyType.BossElderDragon, 375_000f)]
    [InlineData(1, EnemyType.BossMoltenLord, 1_000_000f)]
    [InlineData(19, EnemyType.BossMoltenLord, 12.15e9f)]
    [InlineData(39, EnemyType.BossThornvyr, 406.25e9f)]
    [InlineData(79, EnemyType.BossTheCage, 140e12f)]
    [InlineData(170, EnemyType.BossElderDragon, 3.625e15f)]
    public void Bosses_repeat_with_more_health(int level, EnemyType boss, float health)
    {
        Assert.Equal(boss, GetBossType(level, clanRaid: false));
        Assert.Equal(health, GetBossHealthForLevel(level), health * 1e-5f);
    }

    [Fact]
    public void Anomalies_appear_only_on_higher_levels_and_differ_between_them()
    {
        TestGame.Start();
        ZavikTimeManager.ServerTime = new(2026, 1, 1, 17, 0, 0);
        Assert.Null(GetAnomaliesForLevel(29));
        Assert.Equal([AnomalyType.OrbRush], GetAnomaliesForLevel(30)!);
        Assert.Equal([AnomalyType.BeamPillar], GetAnomaliesForLevel(31)!);
        // The boss of this level, the Cage, never gets the beam pillar. The orbs replace it.
        Assert.Equal([AnomalyType.OrbRush], GetBossTowerLevelSetupFor(79).anomalies!);
    }

    /// <summary>A menu window that opens at the same time pauses the game, and can't be closed while another window covers it.</summary>
    [Fact]
    public void Start_window_works_in_a_paused_game_and_result_window_waits()
    {
        TestGame.StartWithHero();
        Time.Stopped.Set(this, true);
        ST.UIManager.OpenBossTowerStartingUi(0, static () => { });
        ST.UIManager.OpenBossTowerEndUi(BossTowerEndUI.TheTowerEndUIState.Defeat, new(), callback: null);
        TestInput.Wait(1);
        Assert.Equal(1, Scene.FindFirst<BossTowerStartingUiController>()!.canvasGroup.Alpha);
        Assert.Null(Scene.FindFirst<BossTowerEndUI>());
        Time.Stopped.Set(this, false);
        TestInput.Wait(0.1);
        Assert.NotNull(Scene.FindFirst<BossTowerEndUI>());
    }

    [Fact]
    public void Levels_grant_the_expected_rewards()
    {
        Assert.Equal("[EpicTreasureKey, 1] [Gem, 300] [Gold, 480000] [AugmentStone, 1]", string.Join(" ", GetFirstTimeClearRewardsForLevel(12)));
        Assert.Equal(
            "[AugmentShard, 10] [ForgingDust, 200] [WeaponUpgradeScroll, 59] [ArmorUpgradeScroll, 75] [TrinketUpgradeScroll, 65] [JewelryUpgradeScroll, 65] "
                + "[FollowerUpgradeScroll, 65] [Gold, 240000]",
            string.Join(" ", GetDefaultRewardsForLevel(12)));
        Assert.Equal(1, GetFirstTimeClearRewardsForLevel(50)[CurrencyType.AugmentStone]);
        Assert.False(GetFirstTimeClearRewardsForLevel(49).ContainsKey(CurrencyType.AugmentStone));
    }

    [Theory]
    [InlineData(0, 0, 100)]
    [InlineData(0, 1, 99)]
    [InlineData(9, 300, 916)]
    [InlineData(9, 400, 900)]
    public void Faster_victory_scores_more(int level, int seconds, int score)
    {
        TestGame.Start();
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
    public void Change_of_leaderboard_rank_is_shown(int? before, int now, string text)
    {
        TestGame.Start();
        Assert.Equal(text, System.Text.RegularExpressions.Regex.Replace(BossTowerEndUI.Change(before, now), "<.*?>", "").Trim());
    }

    private static BossTowerController Tower => ST.GameplayManager.bossTowerController;

    private static BossTowerPanel OpenPage()
    {
        ST.UIManager.OpenTheTowerPanel();
        TestInput.Wait(1);
        return Scene.FindFirst<BossTowerPanel>()!;
    }

    /// <summary>Enters the tower like a player, from the window to the start of the fight.</summary>
    private static PlayerController Enter()
    {
        var hero = EnterArena();
        TestInput.Wait(3.5);
        Assert.False(Tower.currentBoss!.isImmune);
        return hero;
    }

    private static PlayerController EnterArena()
    {
        var hero = GameModes.CreateHero(level: 60);
        OpenPage();
        TestInput.Click("EnterButton");
        TestInput.WaitUntil(() => Scene.FindFirst<BossTowerStartingUiController>() is not null, 60);
        TestInput.Wait(1);
        Assert.True(Tower.currentBoss!.isImmune);
        Assert.Equal(375_000, Tower.currentBoss.stats.GetActualStatCapped(Stat.MaxHp));
        Assert.Equal(0, ST.SaveManager.playerProgressData.GetUsedLimit(LimitedUseageContent.BossTower));
        TestInput.Click("ReadyButton");
        Assert.Equal(1, ST.SaveManager.playerProgressData.GetUsedLimit(LimitedUseageContent.BossTower));
        TestInput.Wait(1);
        var arena = Tower.currentBossArenaReferences!;
        Assert.True(HasPaths());
        MoveHero(arena.openTheGateTrigger.Transform);
        Assert.False(arena.hiddenEntranceWall.Active);
        MoveHero(arena.closeTheEntranceTrigger.Transform);
        Assert.True(Tower.isFightStarted && arena.hiddenEntranceWall.Active);
        Assert.False(HasPaths());
        return hero;

        // Returns whether pets can walk in front of the gate, where they wait together with the hero.
        bool HasPaths() => PathService.Active!.Nearest(arena.playerStartPoint.Position, limit: 2) is not null;
    }

    private static void MoveHero(Transform place)
    {
        var hero = ST.GameplayManager.player;
        hero.rb.IsKinematic = false;
        hero.Transform.Position = place.Position;
        TestInput.Wait(0.3);
    }

    private static void Continue()
    {
        TestInput.WaitUntil(() => Scene.FindFirst<BossTowerEndUI>()?.continueButton.Object.Active == true);
        TestInput.Wait(0.5);
        TestInput.Click("ContinueButton");
    }

    [Fact]
    public void Entries_are_renewed_at_midnight_while_the_window_is_open()
    {
        GameModes.CreateHero(level: 60);
        var page = OpenPage();
        ST.SaveManager.playerProgressData.SetUsedLimit(LimitedUseageContent.BossTower, dailyFreeEntries);
        page.SelectLevel(1);
        Assert.False(page.enterButton.Interactable);
        // Quests that require a victory allow more entries.
        var quests = ST.QuestManager.GetPlayerQuestSaveData().activeQuests;
        quests.Add(new() { objectives = { new() { type = QuestObjectiveType.ReachTowerLevel, targetAmount = 1 } } });
        page.SelectLevel(1);
        Assert.Equal((true, false), (page.enterButton.Interactable, page.addEntryButton.Object.Active));
        quests.Clear();
        page.SelectLevel(1);
        // A purchase that is confirmed after midnight costs nothing, because the player no longer needs it.
        ST.CurrencyManager.SetAmount(CurrencyType.Gem, 5000, triggerEvent: false);
        page.OnAddEntryClicked();
        TestInput.Wait(1);
        ZavikTimeManager.ServerTime = ZavikTimeManager.ServerTime.AddDays(1);
        TestInput.Wait(0.1);
        Assert.True(page.enterButton.Interactable);
        TestInput.Click(OnlineGame.TopPopUp!.buttons[^1].Object);
        Assert.Equal(5000, ST.CurrencyManager.GetAmount(CurrencyType.Gem));
    }

    [Fact]
    public void Bought_entry_can_be_used_after_extra_attempts_for_a_quest()
    {
        GameModes.CreateHero(level: 60);
        var page = OpenPage();
        ST.SaveManager.playerProgressData.SetUsedLimit(LimitedUseageContent.BossTower, dailyFreeEntries + 2);
        ST.CurrencyManager.SetAmount(CurrencyType.Gem, 5000, triggerEvent: false);
        page.OnAddEntryClicked();
        TestInput.Wait(1);
        TestInput.Click(OnlineGame.TopPopUp!.buttons[^1].Object);
        Assert.NotEqual(5000, ST.CurrencyManager.GetAmount(CurrencyType.Gem));
        Assert.True(page.enterButton.Interactable);
    }

    [Fact]
    public void Extra_attempts_for_a_quest_cannot_be_swept()
    {
        GameModes.CreateHero(level: 60);
        var progress = ST.SaveManager.playerProgressData;
        progress.bossTowerData.highestCompletedLevel = 0;
        var page = OpenPage();
        Assert.Equal(2, page.currentlySelectedLevelInUI);
        page.SelectLevel(1);
        Assert.True(page.sweepButton.Object.Active);
        progress.SetUsedLimit(LimitedUseageContent.BossTower, dailyFreeEntries);
        var quests = ST.QuestManager.GetPlayerQuestSaveData().activeQuests;
        quests.Add(new() { objectives = { new() { type = QuestObjectiveType.ReachTowerLevel, targetAmount = 2 } } });
        page.SelectLevel(1);
        Assert.Equal((true, false), (page.enterButton.Interactable, page.sweepButton.Object.Active));
    }

    [Fact]
    public void Victory_is_followed_by_two_chests_and_the_exit()
    {
        var hero = Enter();
        Tower.currentBoss!.DieInstantly();
        TestInput.Wait(4);
        Assert.Equal(0, ST.SaveManager.playerProgressData.bossTowerData.highestCompletedLevel.Value);
        Continue();
        TestInput.Wait(3);
        var chests = Scene.FindAll<TreasureChestGroundPickUpController>();
        Assert.Equal(2, chests.Count);
        chests.ForEach(chest => chest.onOpenAction!());
        TestInput.Wait(1.5);
        MoveHero(Tower.currentBossArenaReferences!.endPortal.Transform);
        GameModes.WaitForOpenWorld();
        Assert.Null(Tower.currentBoss);
        Assert.Equal(25, (int)ST.SaveManager.playerAccountData.shopData.heroPass.passXp);
    }

    [Fact]
    public void Won_level_stays_won_if_the_hero_falls_and_dies_afterward()
    {
        var hero = Enter();
        ST.SaveManager.playerProgressData.questSaveData.completedQuestIds.Add(2);
        // The hero has won this level before. Only the first victory gives a second chest.
        ST.SaveManager.playerProgressData.bossTowerData.highestCompletedLevel = 0;
        Tower.currentBoss!.DieInstantly();
        Continue();
        TestInput.Wait(3);
        hero.Transform.Position = new(0, -70, 0);
        TestInput.Wait(4);
        Assert.InRange((hero.Transform.Position - Tower.currentBossArenaReferences!.closeTheEntranceTrigger.Transform.Position).Length(), 0, 2);

        hero.Die();
        TestInput.WaitUntil(() => Scene.FindFirst<GenericPopUp>() is not null);
        TestInput.Wait(1);
        TestInput.Click(Assert.Single(Scene.FindFirst<GenericPopUp>()!.buttons).button.Object);
        TestInput.Wait(5);
        Assert.Equal((GameMode.BossTower, false, false), (ST.GameplayManager.gameMode, hero.IsDead, Tower.isFightStarted));
        Assert.Single(Scene.FindAll<TreasureChestGroundPickUpController>());
    }

    [Fact]
    public void Hero_can_be_revived_for_gems_once()
    {
        var hero = Enter();
        ST.SaveManager.playerProgressData.questSaveData.completedQuestIds.Add(2);
        ST.CurrencyManager.SetAmount(CurrencyType.Gem, 9000, triggerEvent: true);
        foreach (int answers in new[] { 2, 1 })
        {
            hero.Die();
            TestInput.WaitUntil(() => Scene.FindFirst<GenericPopUp>() is not null);
            TestInput.Wait(1);
            Assert.Equal(answers, Scene.FindFirst<GenericPopUp>()!.buttons.Count);
            TestInput.Click(Scene.FindFirst<GenericPopUp>()!.buttons[^1].button.Object);
            TestInput.Wait(5);
            if (answers == 2)
                Assert.True(Tower.currentBoss is { isImmune: false, cantBeTargeted: false });
        }
        Assert.Equal(7000, ST.CurrencyManager.GetAmount(CurrencyType.Gem));
    }

    [Fact]
    public void Fight_waits_for_a_hero_who_dies_before_the_boss_is_free()
    {
        var hero = EnterArena();
        ST.SaveManager.playerProgressData.questSaveData.completedQuestIds.Add(2);
        ST.CurrencyManager.SetAmount(CurrencyType.Gem, 9000, triggerEvent: true);
        hero.Die();
        TestInput.Wait(20);
        TestInput.Click(Scene.FindFirst<GenericPopUp>()!.buttons[^1].button.Object);
        TestInput.Wait(5);
        Assert.True(Tower.currentBoss!.engaged);
        Assert.InRange(Tower.elapsedSeconds, 2, 5);
    }

    [Fact]
    public void Extra_minute_can_be_bought_once_before_the_level_is_lost()
    {
        Enter();
        // Simulates the boss's shield. Its immunity must not end together with the pause.
        Tower.currentBoss!.SetImmune(true);
        ST.CurrencyManager.SetAmount(CurrencyType.Gem, 2000, triggerEvent: true);
        var clock = ST.UIManager.headerController!.timeLeftController;
        clock.StartTimer(0.5f);
        TestInput.WaitUntil(() => Time.Scale == 0);
        TestInput.Wait(1);
        TestInput.Click(Scene.FindFirst<GenericPopUp>()!.buttons[1].button.Object);
        TestInput.WaitUntil(() => Time.Scale == 1);
        Assert.Equal(500, ST.CurrencyManager.GetAmount(CurrencyType.Gem));
        Assert.InRange(clock.GetTimeLeft(), 58, 60);
        Assert.True(Tower.currentBoss is { isImmune: true, cantBeTargeted: false });
        clock.StartTimer(0.5f);
        Continue();
        GameModes.WaitForOpenWorld();
        Assert.Equal(-1, ST.SaveManager.playerProgressData.bossTowerData.highestCompletedLevel.Value);
    }

    [Fact]
    public void Level_is_won_if_the_boss_loses_his_last_health_when_the_time_ends()
    {
        Enter();
        var clock = ST.UIManager.headerController!.timeLeftController;
        clock.OnSecondTick += remaining =>
        {
            if (remaining == 0)
                Tower.currentBoss!.DieInstantly();
        };
        clock.StartTimer(0.1f);
        TestInput.Wait(0.5);
        Assert.True(Tower.currentBoss!.IsDead);
        Assert.Null(Scene.FindFirst<GenericPopUp>());
    }

    [Fact]
    public void Time_is_up_after_the_revival_if_the_hero_and_the_boss_lose_their_last_health_when_it_ends()
    {
        var hero = Enter();
        ST.SaveManager.playerProgressData.questSaveData.completedQuestIds.Add(2);
        ST.CurrencyManager.SetAmount(CurrencyType.Gem, 2000, triggerEvent: true);
        hero.CallAfter(() => hero.Die(), 0);
        Tower.currentBoss!.DieInstantly();
        ST.UIManager.headerController!.timeLeftController.StartTimer(0.001f);
        TestInput.WaitUntil(() => Scene.FindFirst<GenericPopUp>() is not null);
        TestInput.Wait(1);
        TestInput.Click(Scene.FindFirst<GenericPopUp>()!.buttons[^1].button.Object);
        TestInput.Wait(6);
        Assert.Equal((false, false, 0), (hero.IsDead, Tower.currentBoss.IsDead, Time.Scale));
    }
}
