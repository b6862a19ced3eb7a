using System.Numerics;
using static Game.EternalRiftController;

namespace Game.Tests;

/// <summary>The rules of the rift's levels, and where its waves stand.</summary>
public class RiftTests
{
    private static EternalRiftController Rift => ST.GameplayManager.eternalRiftController;

    [Theory]
    [InlineData(1, EternalRiftLevelEnvironment.Forest)]
    [InlineData(10, EternalRiftLevelEnvironment.Forest)]
    [InlineData(11, EternalRiftLevelEnvironment.Desert)]
    [InlineData(80, EternalRiftLevelEnvironment.Void)]
    [InlineData(81, EternalRiftLevelEnvironment.Forest)]
    public void Places_go_round(int level, EternalRiftLevelEnvironment place)
    {
        Playing.Start();
        Assert.Equal(place, Rift.GetLevelEnvironment(level));
    }

    [Theory]
    [InlineData(0, 10)]
    [InlineData(9, 10)]
    [InlineData(10, 20)]
    [InlineData(27, 30)]
    public void One_may_skip_to_the_next_guardian(int highest, int most)
    {
        Playing.Start();
        ST.SaveManager.playerProgressData.eternalRiftData.highestCompletedLevel = highest;
        Assert.Equal(most, Rift.GetMaxLevelSkippable(false));
    }

    [Theory]
    [InlineData(0, 1e6f, 1)]
    [InlineData(12, 10, 13)]
    [InlineData(12, 1e6f, 20)]
    public void The_strong_are_led_to_a_guardian_who_is_a_match(int highest, float blow, int offered)
    {
        Playing.StartFight().cachedDamage = blow;
        ST.GameplayManager.playerLevelController.playerLevel = 40;
        ST.SaveManager.playerProgressData.eternalRiftData.highestCompletedLevel = highest;
        Assert.Equal(offered, Rift.GetOfferedLevel(false));
    }

    /// <summary>Whoever has once come further knows what he can do.</summary>
    [Theory]
    [InlineData(89, 0, 1, false)]
    [InlineData(89, 0, 2, true)]
    [InlineData(89, 1, 1, true)]
    [InlineData(140, 0, 1, true)]
    public void Nobody_pays_for_a_revival_where_he_would_die_again_at_once(int heroLevel, int highest, int floor, bool isOffered)
    {
        var hero = Playing.StartFight();
        ST.GameplayManager.playerLevelController.playerLevel = heroLevel;
        ST.SaveManager.playerProgressData.eternalRiftData.highestCompletedLevel_Heroic = highest;
        Rift.activeRiftData = new() { heroicModeOn = true, activeLevel = 2, floorCount = floor };
        Assert.Equal(isOffered, Rift.OfferAfterDeath(hero)!.Value.Revive is not null);
    }

    [Fact]
    public void Every_layout_ends_with_its_boss_and_every_place_has_all_its_enemies()
    {
        Playing.Start();
        var data = Rift.EternalRiftData;
        foreach (var (type, layouts) in data.LevelLayoutPresets)
            foreach (var layout in layouts)
            {
                Assert.Equal((int)type + 3, layout.floors.Count);
                Assert.Contains(layout.floors[^1].waves[^1].subWaves, static wave => wave.enemyType == EternalRiftEnemyClass.Boss);
            }
        foreach (var (place, setting) in data.EnvironmentPresets)
        {
            Assert.All(setting.scenes, static scene => Assert.True(Scene.Exists(scene), scene));
            if (place < EternalRiftLevelEnvironment.Gold)
                Assert.All(Enum.GetValues<EternalRiftEnemyClass>(), kind => Assert.NotEmpty(setting.enemies[kind]));
        }
        Assert.All(Enum.GetValues<EternalRiftTemporaryUpgrade>(), upgrade => Assert.NotNull(Rift.GetTemporaryUpgradeData(upgrade).icon));
    }

    [Theory]
    [InlineData(10, false, 10)]
    [InlineData(11, false, 9)]
    [InlineData(11, true, 13)]
    [InlineData(20, false, 18)]
    public void Big_waves_follow_the_mode(int amount, bool heroic, int enemies)
    {
        Playing.Start().gameMode = GameMode.EternalRift;
        Rift.activeRiftData = new() { heroicModeOn = heroic };
        Assert.Equal(enemies, new WaveLayout { amount = amount }.GetAmount());
    }

    /// <summary>From its door it is set up while he still stands in the world.</summary>
    [Fact]
    public void A_run_is_as_crowded_from_its_door_as_from_the_page_of_the_one_before()
    {
        var hub = Playing.Start();
        Assert.Equal(CrowdFrom(GameMode.EternalRift), CrowdFrom(GameMode.OpenWorld));

        int CrowdFrom(GameMode mode)
        {
            hub.gameMode = mode;
            Rng.Seed(1);
            Rift.TripTo(9, heroic: true, continueSession: false);
            return Rift.levelLayout.floors.Sum(static floor => floor.waves.Sum(static group => group.Sum(static wave => wave.amount)));
        }
    }

    [Fact]
    public void Waves_stand_in_shapes()
    {
        Assert.Equal([(7, 8), (9, 8), (11, 8), (7, 10), (9, 10)], EternalRiftWaveSpawner.GenerateRectangle(10, 10, 5, 2, RectangleOrientation.Horizontal));
        Assert.Equal([(8, 7), (10, 7), (8, 9), (10, 9), (8, 11)], EternalRiftWaveSpawner.GenerateRectangle(10, 10, 5, 2, RectangleOrientation.Vertical));
        Assert.Equal([(13, 10), (10, 13), (7, 10), (10, 7)], EternalRiftWaveSpawner.GenerateCircleEdge(10, 10, 4, 3));
    }

    // The choice of a level.

    private static EternalRiftInterfaceRework OpenScreen(int highest, bool isFirstVisit = false)
    {
        var hero = Armed.Hero();
        hero.Object.Tag = "Player";
        ST.UIManager.loading.Object.Active = false;
        if (!isFirstVisit)
            ST.TutorialManager.MarkAsCompleteTutorial("EternalRiftInterfaceTutorial");
        ST.SaveManager.playerProgressData.eternalRiftData.highestCompletedLevel = highest;
        ST.UIManager.OpenEternalRiftPanel(false);
        TestInput.WaitUntil(() => Scene.FindFirst<EternalRiftInterfaceRework>() is not null);
        TestInput.Wait(1);
        return Scene.FindFirst<EternalRiftInterfaceRework>()!;
    }

    private static string[] ShownLevels(EternalRiftInterfaceRework screen) =>
        [.. screen.levelBoxesScroll.visibleItems.Select(static item => item.GetInChildren<Label>()!.Text)];

    [Fact]
    public void Levels_are_chosen_by_touch_by_drawing_and_by_arrows()
    {
        var screen = OpenScreen(23);
        Assert.Equal(["22", "23", "24", "25", "26"], ShownLevels(screen));
        TestInput.Click(screen.levelBoxesScroll.visibleItems[4].Object);
        TestInput.Wait(0.5);
        Assert.Equal(["24", "25", "26", "27", "28"], ShownLevels(screen));
        Assert.True(screen.enterButton.Interactable);
        TestInput.Click("NextArrow");
        TestInput.Wait(0.5);
        // No further than a hundred levels ahead.
        Assert.Equal("123", ShownLevels(screen)[2]);
        Assert.False(screen.enterButton.Interactable);
        TestInput.Click("SnapToCurrentButton");
        TestInput.Wait(0.5);
        Assert.Equal("23", ShownLevels(screen)[2]);
        var middle = TestInput.PointOn(screen.levelBoxesScroll.visibleItems[2].Object);
        TestInput.Drag(middle, middle + new Vector2(-220, 0));
        TestInput.Wait(2);
        Assert.True(int.Parse(ShownLevels(screen)[2]) > 23);
        Assert.Equal(
            screen.levelBoxesScroll.itemSize / 2 - 160 * screen.levelBoxesScroll.topmostIndex, screen.levelBoxesScroll.contentRect.AnchoredPosition.X, 0.5);
    }

    [Fact]
    public void The_lesson_on_the_rift_ends_at_a_door_that_is_open()
    {
        var screen = OpenScreen(0, isFirstVisit: true);
        TapBeside();
        // However long he thinks about it.
        TestInput.Wait(3);
        Assert.Equal(3, ST.TutorialManager.activeTutorialSequence.Count);
        // Much further than he may go.
        for (int i = 0; i < 4; i++)
        {
            var middle = TestInput.PointOn(screen.levelBoxesScroll.visibleItems[2].Object);
            TestInput.Drag(middle, middle + new Vector2(-380, 0));
        }
        TestInput.Wait(4);
        Assert.False(screen.enterButton.Interactable);
        TapBeside();
        TestInput.Wait(1);
        Assert.Single(ST.TutorialManager.activeTutorialSequence);
        Assert.True(screen.enterButton.Interactable);

        static void TapBeside()
        {
            TestInput.Click(new Vector2(30, 30));
            TestInput.Wait(1.2);
        }
    }

    [Fact]
    public void A_waiting_run_is_given_up_only_by_who_says_so_twice()
    {
        OpenScreen(23).Close();
        TestInput.Wait(1);
        var record = ST.SaveManager.playerProgressData.eternalRiftData;
        record.lastSavedSession = new() { activeLevel = 7 };

        ST.UIManager.OpenEternalRiftPanel(false);
        TestInput.Wait(1.5);
        TestInput.Tap(Key.Escape);
        IsPutOff();

        ST.UIManager.OpenEternalRiftPanel(false);
        Answer(0);
        Answer(0);
        IsPutOff();

        ST.UIManager.OpenEternalRiftPanel(false);
        Answer(0);
        Answer(1);
        TestInput.Wait(0.5);
        Assert.Null(record.lastSavedSession);
        Assert.True(Scene.FindFirst<EternalRiftInterfaceRework>()!.generalCanvasGroup.Interactable);

        void IsPutOff()
        {
            TestInput.WaitUntil(() => Scene.FindFirst<EternalRiftInterfaceRework>() is null);
            Assert.NotNull(record.lastSavedSession);
        }

        static void Answer(int button)
        {
            TestInput.Wait(1.5);
            TestInput.Click(Scene.FindFirst<GenericPopUp>()!.buttons[button].button.Object);
        }
    }

    [Fact]
    public void A_completed_level_is_swept_as_often_as_entries_are_left()
    {
        var screen = OpenScreen(23);
        int completed = 0;
        Rift.OnEternalRiftComplete += _ => completed++;
        screen.levelBoxesScroll.SnapTo(20 + 2);
        TestInput.Wait(0.5);
        ST.SaveManager.playerProgressData.UseLimit(LimitedUseageContent.EternalRift);
        TestInput.Wait(0.1);
        TestInput.Click("SweepButton");
        TestInput.Wait(1);
        TestInput.Click(Scene.FindFirst<GenericPopUp>()!.buttons[1].button.Object);
        Assert.Equal((19, 20), (completed, ST.SaveManager.playerProgressData.GetUsedLimit(LimitedUseageContent.EternalRift)));
        Assert.Equal(19 * (25 / 2), ST.CurrencyManager.GetAmount(CurrencyType.PowerCore));
        screen.Sweep();
        Assert.Equal(19, completed);
        // The story does not wait for midnight.
        ST.QuestManager.GetPlayerQuestSaveData().activeQuests.Add(
            new() { objectives = { new() { type = QuestObjectiveType.CompleteEternalRift, targetAmount = 1 } } });
        TestInput.Wait(0.1);
        Assert.True(screen.enterButton.Interactable);
    }

    [Fact]
    public void A_sweep_is_of_the_level_that_was_asked_about()
    {
        var screen = OpenScreen(60);
        screen.levelBoxesScroll.SnapTo(50 + 2);
        TestInput.Wait(0.5);
        var middle = TestInput.PointOn(screen.levelBoxesScroll.visibleItems[2].Object);
        TestInput.Drag(middle, middle + new Vector2(380, 0));
        TestInput.Click("SweepButton");
        string asked = ShownLevels(screen)[2];
        TestInput.Wait(1.5);
        Assert.NotNull(Scene.FindFirst<GenericPopUp>());
        Assert.Equal(asked, ShownLevels(screen)[2]);
    }

    // The level of the run.

    private static EternalRiftTemporaryAbilityController BeginRun(int heroLevel = 50)
    {
        Playing.StartFight();
        ST.GameplayManager.playerLevelController.SetPlayerLevel(heroLevel);
        Rift.activeRiftData = new() { activeLevel = 1 };
        return Rift.temporaryAbilityController;
    }

    [Theory]
    [InlineData(35, 195)]
    [InlineData(60, 300)]
    public void Weaker_heroes_learn_more_slowly(int heroLevel, float xp)
    {
        var upgrades = BeginRun(heroLevel);
        upgrades.OnXpGemGain(CurrencyType.MediumRiftXpGem);
        Assert.Equal(xp, upgrades.temporaryUpgradeLevelXp, 1e-3);
    }

    [Fact]
    public void Two_levels_at_once_are_chosen_one_after_the_other()
    {
        var upgrades = BeginRun();
        ST.UIManager.UIPlayMode();
        upgrades.GainTemporaryUpgradeXp(7000);
        Assert.Equal((3, 450), (upgrades.temporaryUpgradeLevel, upgrades.temporaryUpgradeLevelXp));
        for (int choice = 0; choice < 2; choice++)
        {
            TestInput.WaitUntil(() => Scene.FindAll<ERTemporaryUpgradeHolder>().Count == 3 && Scene.FindFirst<ERTemporaryUpgradePanel>()!.Group.Interactable);
            Assert.Equal((0, ST.Text("level_x", choice + 2)), (Time.Scale, Scene.FindFirst<ERTemporaryUpgradePanel>()!.levelTitle.Text));
            Assert.False(ST.UIManager.headerController!.eternalRiftHeader!.belowBar.Object.Active);
            TestInput.Tap(Key.Escape);
            Assert.False(ST.UIManager.headerController!.menuDropdown.isOpen);
            TestInput.Click(Scene.FindFirst<ERTemporaryUpgradeHolder>()!.button.Rect.ToScreen(default));
            Assert.Equal(choice + 1, upgrades.temporaryUpgradeLevels.Values.Sum());
        }
        TestInput.WaitUntil(() => Time.Scale == 1 && !ST.GameplayManager.gamePaused);
        Assert.Empty(Scene.FindAll<ERTemporaryUpgradePanel>());
    }

    [Theory]
    [InlineData(3, 1, 2)] // the game ended before he could choose
    [InlineData(2, 3, 3)] // it ended on the floor on which he had chosen
    public void A_run_that_goes_on_has_one_choice_for_each_level(int savedLevel, int chosen, int then)
    {
        var upgrades = BeginRun();
        Rift.isAutoSelectingUpgrades = true;
        for (int i = 0; i < chosen; i++)
            upgrades.TemporaryUpgradeAbilityLevelUp(EternalRiftTemporaryUpgrade.AmplifySpeed, false);
        upgrades.OfferMissedChoices(savedLevel);
        Assert.Equal((then + 1, then), (upgrades.temporaryUpgradeLevel, upgrades.temporaryUpgradeLevels.Values.Sum()));
    }

    [Fact]
    public void A_question_from_before_the_cards_still_stops_the_game_after_them()
    {
        var upgrades = BeginRun();
        ST.GameplayManager.gameMode = GameMode.EternalRift;
        ModeExit.Ask(Rift, () => { });
        upgrades.ShowTemporaryUpgradeSelection();
        TestInput.WaitUntil(() => Scene.FindFirst<ERTemporaryUpgradePanel>() is { Group.Interactable: true });
        TestInput.Click(Scene.FindFirst<ERTemporaryUpgradeHolder>()!.button.Rect.ToScreen(default));
        TestInput.WaitUntil(() => Scene.FindFirst<ERTemporaryUpgradePanel>() is null);
        TestInput.Wait(0.5);
        Assert.Equal((true, 0), (ST.GameplayManager.gamePaused, Time.Scale));
        TestInput.Click(Scene.FindFirst<GenericPopUp>()!.buttons[0].button.Object);
        TestInput.WaitUntil(() => Time.Scale == 1 && !ST.GameplayManager.gamePaused);
    }

    [Fact]
    public void What_is_at_its_best_with_its_partner_evolves_and_the_stat_stays()
    {
        var upgrades = BeginRun();
        var hero = ST.GameplayManager.player;
        float speed = hero.stats.GetUnCappedStat(Stat.AttackSpeed);
        for (int i = 0; i < 5; i++)
        {
            upgrades.TemporaryUpgradeAbilityLevelUp(EternalRiftTemporaryUpgrade.AmplifySpeed, false);
            upgrades.TemporaryUpgradeAbilityLevelUp(EternalRiftTemporaryUpgrade.Doomball, true);
        }
        Assert.Equal(EternalRiftTemporaryUpgrade.ChaosBalls, upgrades.GetRandomTemporaryAbilities()[^1]);
        upgrades.TemporaryUpgradeAbilityLevelUp(EternalRiftTemporaryUpgrade.ChaosBalls, false);
        Assert.Equal([EternalRiftTemporaryUpgrade.AmplifySpeed, EternalRiftTemporaryUpgrade.ChaosBalls], upgrades.temporaryUpgradeLevels.Keys);
        Assert.Equal(speed + 75, hero.stats.GetUnCappedStat(Stat.AttackSpeed));
        for (int i = 0; i < 20; i++)
            Assert.DoesNotContain(
                upgrades.GetRandomTemporaryAbilities(), upgrade => upgrade is EternalRiftTemporaryUpgrade.Doomball or EternalRiftTemporaryUpgrade.ChaosBalls);
        upgrades.ResetTemporaryUpgradeRelatedStuff();
        Assert.Equal(speed, hero.stats.GetUnCappedStat(Stat.AttackSpeed));
    }

    private static EternalRiftTemporaryAbilityController BeginRunAmongEnemies()
    {
        var upgrades = BeginRun();
        ST.GameplayManager.gameMode = GameMode.EternalRift;
        (Rift.eternalRiftActive, Rift.canExit, Rift.crateSpawnTimer) = (true, true, -1000);
        Rift.LoadEternalRiftPrefabs();
        TestInput.WaitUntil(() => Rift.eternalRiftPrefabs.Count == Rift.EternalRiftData.addressableEternalRiftPrefabs.Count);
        for (int i = 0; i < 60; i++)
            Playing.AddEnemy(new Vector3(i % 8 - 4, 0, i / 8 - 4) * 3, 1e7f).Object.Tag = "Enemy";
        return upgrades;
    }

    [Fact]
    public void Every_ability_makes_a_sound()
    {
        var upgrades = BeginRunAmongEnemies();
        foreach (var upgrade in Enum.GetValues<EternalRiftTemporaryUpgrade>())
        {
            if (upgrades.GetTemporaryUpgradeType(upgrade) == EternalRiftTemporaryUpgradeType.StatAmp)
                continue;
            string? clip = Data.Single<AudioData>().SoundsListAsync[EternalRiftTemporaryAbilityController.GetDamageSourceKey(upgrade)].shootSounds[0];
            int before = Audio.Played.Count;
            upgrades.TemporaryUpgradeAbilityLevelUp(upgrade, false);
            Playing.RunUntil(() => Audio.Played.Skip(before).Any(sound => sound.Clip == clip), 20);
            upgrades.ResetTemporaryUpgradeRelatedStuff();
            upgrades.temporaryUpgradeLevels.Clear();
        }
    }

    [Fact]
    public void Six_abilities_among_sixty_enemies_take_no_memory_while_nobody_is_hit()
    {
        // How often they strike is chance.
        Rng.Seed(7);
        var upgrades = BeginRunAmongEnemies();
        EternalRiftTemporaryUpgrade[] taken =
        [
            EternalRiftTemporaryUpgrade.ChaosBalls, EternalRiftTemporaryUpgrade.VoidOrbs, EternalRiftTemporaryUpgrade.Deathzone,
            EternalRiftTemporaryUpgrade.Inferno, EternalRiftTemporaryUpgrade.Hellfire, EternalRiftTemporaryUpgrade.ArcaneRift,
        ];
        foreach (var upgrade in taken)
            upgrades.TemporaryUpgradeAbilityLevelUp(upgrade, false);
        Playing.Run(3);
        var frames = new long[300];
        for (int i = 0; i < frames.Length; i++)
        {
            long before = GC.GetAllocatedBytesForCurrentThread();
            GameLoop.Step(1 / 60.0);
            frames[i] = GC.GetAllocatedBytesForCurrentThread() - before;
        }
        Assert.True(ST.EnemyManager.activeEnemies.Count(enemy => enemy.Lost() > 0) > 20);
        // Only blows and new bodies cost something.
        Assert.True(frames.Count(static bytes => bytes == 0) > 40 && frames.Average() < 3000, string.Join(" ", frames));
    }
}
