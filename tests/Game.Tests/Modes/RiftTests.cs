using System.Numerics;
using static Game.EternalRiftController;

namespace Game.Tests;

/// <summary>Tests the rules of the rift, the selection of a level, and the upgrades during a run.</summary>
public class RiftTests
{
    private static EternalRiftController Rift => ST.GameplayManager.eternalRiftController;

    [Theory]
    [InlineData(1, EternalRiftLevelEnvironment.Forest)]
    [InlineData(10, EternalRiftLevelEnvironment.Forest)]
    [InlineData(11, EternalRiftLevelEnvironment.Desert)]
    [InlineData(80, EternalRiftLevelEnvironment.Void)]
    [InlineData(81, EternalRiftLevelEnvironment.Forest)]
    public void Environments_repeat_every_eighty_levels(int level, EternalRiftLevelEnvironment environment)
    {
        TestGame.Start();
        Assert.Equal(environment, Rift.GetLevelEnvironment(level));
    }

    [Theory]
    [InlineData(0, 10)]
    [InlineData(9, 10)]
    [InlineData(10, 20)]
    [InlineData(27, 30)]
    public void Levels_can_be_skipped_up_to_the_next_guardian(int highest, int maxLevel)
    {
        TestGame.Start();
        ST.SaveManager.playerProgressData.eternalRiftData.highestCompletedLevel = highest;
        Assert.Equal(maxLevel, Rift.GetMaxLevelSkippable(heroic: false));
    }

    [Theory]
    [InlineData(0, 1e6f, 1)]
    [InlineData(12, 10, 13)]
    [InlineData(12, 1e6f, 20)]
    public void Strong_hero_is_offered_the_level_of_a_matching_guardian(int highest, float damage, int offered)
    {
        TestGame.StartWithHero().cachedDamage = damage;
        ST.GameplayManager.playerLevelController.playerLevel = 40;
        ST.SaveManager.playerProgressData.eternalRiftData.highestCompletedLevel = highest;
        Assert.Equal(offered, Rift.GetOfferedLevel(heroic: false));
    }

    /// <summary>After the first floor, or if the player has completed a heroic run before, the revival is offered anyway.</summary>
    [Theory]
    [InlineData(89, 0, 1, false)]
    [InlineData(89, 0, 2, true)]
    [InlineData(89, 1, 1, true)]
    [InlineData(140, 0, 1, true)]
    public void Revival_is_not_offered_where_the_hero_would_die_again(int heroLevel, int highest, int floor, bool isOffered)
    {
        var hero = TestGame.StartWithHero();
        ST.GameplayManager.playerLevelController.playerLevel = heroLevel;
        ST.SaveManager.playerProgressData.eternalRiftData.highestCompletedLevel_Heroic = highest;
        Rift.activeRiftData = new() { heroicModeOn = true, activeLevel = 2, floorCount = floor };
        Assert.Equal(isOffered, Rift.OfferAfterDeath(hero)!.Value.Revive is not null);
    }

    [Fact]
    public void Layouts_end_with_a_boss_and_environments_have_all_enemies()
    {
        TestGame.Start();
        var data = Rift.EternalRiftData;
        foreach (var (type, layouts) in data.LevelLayoutPresets)
            foreach (var layout in layouts)
            {
                Assert.Equal((int)type + 3, layout.floors.Count);
                Assert.Contains(layout.floors[^1].waves[^1].subWaves, static wave => wave.enemyType == EternalRiftEnemyClass.Boss);
            }
        foreach (var (environment, setting) in data.EnvironmentPresets)
        {
            Assert.All(setting.scenes, static scene => Assert.True(Scene.Exists(scene), scene));
            if (environment < EternalRiftLevelEnvironment.Gold)
                Assert.All(Enum.GetValues<EternalRiftEnemyClass>(), kind => Assert.NotEmpty(setting.enemies[kind]));
        }
        Assert.All(Enum.GetValues<EternalRiftTemporaryUpgrade>(), upgrade => Assert.NotNull(Rift.GetTemporaryUpgradeData(upgrade).icon));
    }

    [Theory]
    [InlineData(10, false, 10)]
    [InlineData(11, false, 9)]
    [InlineData(11, true, 13)]
    [InlineData(20, false, 18)]
    public void Size_of_large_waves_depends_on_the_mode(int amount, bool heroic, int enemies)
    {
        TestGame.Start().gameMode = GameMode.EternalRift;
        Rift.activeRiftData = new() { heroicModeOn = heroic };
        Assert.Equal(enemies, new WaveLayout { amount = amount }.GetAmount());
    }

    /// <summary>At the portal, the run is created while the hero is still in the open world.</summary>
    [Fact]
    public void Number_of_enemies_does_not_depend_on_where_the_run_is_started()
    {
        var hub = TestGame.Start();
        Assert.Equal(CountEnemies(GameMode.EternalRift), CountEnemies(GameMode.OpenWorld));

        int CountEnemies(GameMode mode)
        {
            hub.gameMode = mode;
            Rng.Seed(1);
            Rift.PrepareRun(9, heroic: true, continueSession: false);
            return Rift.levelLayout.floors.Sum(static floor => floor.waves.Sum(static group => group.Sum(static wave => wave.amount)));
        }
    }

    [Fact]
    public void Waves_spawn_in_formations()
    {
        Assert.Equal([(7, 8), (9, 8), (11, 8), (7, 10), (9, 10)], EternalRiftWaveSpawner.GenerateRectangle(10, 10, 5, 2, RectangleOrientation.Horizontal));
        Assert.Equal([(8, 7), (10, 7), (8, 9), (10, 9), (8, 11)], EternalRiftWaveSpawner.GenerateRectangle(10, 10, 5, 2, RectangleOrientation.Vertical));
        Assert.Equal([(13, 10), (10, 13), (7, 10), (10, 7)], EternalRiftWaveSpawner.GenerateCircleEdge(10, 10, 4, 3));
    }

    /// <summary>Opens the window in which the player selects a level.</summary>
    private static EternalRiftInterfaceRework OpenScreen(int highest, bool isFirstVisit = false)
    {
        var hero = ArmedHero.Create();
        hero.Object.Tag = "Player";
        if (!isFirstVisit)
            ST.TutorialManager.MarkAsCompleteTutorial("EternalRiftInterfaceTutorial");
        ST.SaveManager.playerProgressData.eternalRiftData.highestCompletedLevel = highest;
        ST.UIManager.OpenEternalRiftPanel(heroic: false);
        TestInput.WaitUntil(() => Scene.FindFirst<EternalRiftInterfaceRework>() is not null);
        TestInput.Wait(1);
        return Scene.FindFirst<EternalRiftInterfaceRework>()!;
    }

    private static string[] ShownLevels(EternalRiftInterfaceRework screen) =>
        [.. screen.levelBoxesScroll.visibleItems.Select(static item => item.GetInChildren<Label>()!.Text)];

    [Fact]
    public void Levels_are_selected_by_clicks_dragging_and_arrows()
    {
        var screen = OpenScreen(23);
        Assert.Equal(["22", "23", "24", "25", "26"], ShownLevels(screen));
        TestInput.Click(screen.levelBoxesScroll.visibleItems[4].Object);
        TestInput.Wait(0.5);
        Assert.Equal(["24", "25", "26", "27", "28"], ShownLevels(screen));
        Assert.True(screen.enterButton.Interactable);
        TestInput.Click("NextArrow");
        TestInput.Wait(0.5);
        // The list ends 100 levels above the highest completed one.
        Assert.Equal("123", ShownLevels(screen)[2]);
        Assert.False(screen.enterButton.Interactable);
        TestInput.Click("SnapToCurrentButton");
        TestInput.Wait(0.5);
        Assert.Equal("23", ShownLevels(screen)[2]);
        var middle = TestInput.PointOn(screen.levelBoxesScroll.visibleItems[2].Object);
        TestInput.Drag(middle, middle + new Vector2(-220, 0));
        TestInput.Wait(2);
        int selected = screen.levelBoxesScroll.topmostIndex;
        Assert.True(selected > 23);
        Assert.Equal(Enumerable.Range(selected - 2, 5), ShownLevels(screen).Select(int.Parse));
        Assert.Equal(screen.levelBoxesScroll.itemSize / 2 - 160 * selected, screen.levelBoxesScroll.contentRect.AnchoredPosition.X, 0.5);
    }

    [Fact]
    public void Mouse_wheel_selects_the_next_level()
    {
        var screen = OpenScreen(23);
        var middle = TestInput.PointOn(screen.levelBoxesScroll.visibleItems[2].Object);
        foreach (var (notch, level) in new[] { (-1, "25"), (-1, "26"), (1, "25") })
        {
            TestInput.Wheel(middle, notch);
            TestInput.Wait(0.3);
            Assert.Equal(level, ShownLevels(screen)[2]);
        }
    }

    [Fact]
    public void List_returns_to_the_first_level_if_none_has_been_completed()
    {
        var screen = OpenScreen(0);
        TestInput.Click("NextArrow");
        TestInput.Wait(0.5);
        TestInput.Click("SnapToCurrentButton");
        TestInput.Wait(0.5);
        Assert.Equal("1", ShownLevels(screen)[2]);
    }

    /// <summary>The player scrolls because the tutorial says so. The boss of a higher level would be too strong for the first run.</summary>
    [Theory]
    [InlineData(1)]
    [InlineData(4)]
    public void Rift_tutorial_ends_with_the_first_level_selected(int drags)
    {
        var screen = OpenScreen(0, isFirstVisit: true);
        ClickAnywhere();
        // The tutorial waits for a click.
        TestInput.Wait(3);
        Assert.Equal(3, ST.TutorialManager.activeTutorialSequence.Count);
        for (int i = 0; i < drags; i++)
        {
            var middle = TestInput.PointOn(screen.levelBoxesScroll.visibleItems[2].Object);
            TestInput.Drag(middle, middle + new Vector2(-380, 0));
        }
        TestInput.Wait(4);
        Assert.NotEqual("1", ShownLevels(screen)[2]);
        ClickAnywhere();
        TestInput.Wait(1);
        Assert.Single(ST.TutorialManager.activeTutorialSequence);
        Assert.Equal(("1", true), (ShownLevels(screen)[2], screen.enterButton.Interactable));

        static void ClickAnywhere()
        {
            TestInput.Click(new Vector2(30, 30));
            TestInput.Wait(1.2);
        }
    }

    [Fact]
    public void Saved_run_is_deleted_only_after_two_confirmations()
    {
        OpenScreen(23).Close();
        TestInput.Wait(1);
        var record = ST.SaveManager.playerProgressData.eternalRiftData;
        record.lastSavedSession = new() { activeLevel = 7 };

        ST.UIManager.OpenEternalRiftPanel(heroic: false);
        TestInput.Wait(1.5);
        TestInput.Tap(Key.Escape);
        AssertRunIsKept();

        ST.UIManager.OpenEternalRiftPanel(heroic: false);
        ClickPopUpButton(0);
        ClickPopUpButton(0);
        AssertRunIsKept();

        ST.UIManager.OpenEternalRiftPanel(heroic: false);
        ClickPopUpButton(0);
        ClickPopUpButton(1);
        TestInput.Wait(0.5);
        Assert.Null(record.lastSavedSession);
        Assert.True(Scene.FindFirst<EternalRiftInterfaceRework>()!.generalCanvasGroup.Interactable);

        void AssertRunIsKept()
        {
            TestInput.WaitUntil(() => Scene.FindFirst<EternalRiftInterfaceRework>() is null);
            Assert.NotNull(record.lastSavedSession);
        }

        static void ClickPopUpButton(int button)
        {
            TestInput.Wait(1.5);
            TestInput.Click(Scene.FindFirst<GenericPopUp>()!.buttons[button].button.Object);
        }
    }

    [Fact]
    public void Sweep_uses_all_remaining_entries()
    {
        var screen = OpenScreen(23);
        int completed = 0;
        Rift.OnEternalRiftComplete += _ => completed++;
        screen.levelBoxesScroll.SnapTo(20 + 2);
        TestInput.Wait(0.5);
        ST.SaveManager.playerProgressData.UseLimit(LimitedUseageContent.EternalRift);
        ST.GameplayManager.playerLevelController.playerLevel = 20;
        TestInput.Wait(0.1);
        TestInput.Click("SweepButton");
        TestInput.Wait(1);
        TestInput.Click(Scene.FindFirst<GenericPopUp>()!.buttons[1].button.Object);
        Assert.Equal((19, 20), (completed, ST.SaveManager.playerProgressData.GetUsedLimit(LimitedUseageContent.EternalRift)));
        Assert.Equal(19 * (25 / 2), ST.CurrencyManager.GetAmount(CurrencyType.PowerCore));
        Assert.True(ST.SaveManager.playerAccountData.shopData.heroPass.AnyRewardAvailable());
        screen.Sweep();
        Assert.Equal(19, completed);
        // Quests that require a victory allow more entries.
        ST.QuestManager.GetPlayerQuestSaveData().activeQuests.Add(
            new() { objectives = { new() { type = QuestObjectiveType.CompleteEternalRift, targetAmount = 1 } } });
        TestInput.Wait(0.1);
        Assert.True(screen.enterButton.Interactable);
    }

    [Fact]
    public void Clicking_sweep_stops_the_scrolling_list_at_the_selected_level()
    {
        var screen = OpenScreen(60);
        screen.levelBoxesScroll.SnapTo(50 + 2);
        TestInput.Wait(0.5);
        var middle = TestInput.PointOn(screen.levelBoxesScroll.visibleItems[2].Object);
        TestInput.Drag(middle, middle + new Vector2(380, 0));
        TestInput.Click("SweepButton");
        string selected = ShownLevels(screen)[2];
        TestInput.Wait(1.5);
        Assert.NotNull(Scene.FindFirst<GenericPopUp>());
        Assert.Equal(selected, ShownLevels(screen)[2]);
    }

    /// <summary>Simulates a run and returns the controller of its upgrades.</summary>
    private static EternalRiftTemporaryAbilityController BeginRun(int heroLevel = 50)
    {
        TestGame.StartWithHero();
        ST.GameplayManager.playerLevelController.SetPlayerLevel(heroLevel);
        Rift.activeRiftData = new() { activeLevel = 1 };
        return Rift.temporaryAbilityController;
    }

    [Theory]
    [InlineData(35, 195)]
    [InlineData(60, 300)]
    public void Weaker_heroes_gain_less_xp_for_upgrades(int heroLevel, float xp)
    {
        var upgrades = BeginRun(heroLevel);
        upgrades.OnXpGemGain(CurrencyType.MediumRiftXpGem);
        Assert.Equal(xp, upgrades.temporaryUpgradeLevelXp, 1e-3);
    }

    [Fact]
    public void Two_levels_gained_at_once_offer_two_choices()
    {
        var upgrades = BeginRun();
        ST.UIManager.UIPlayMode();
        upgrades.GainTemporaryUpgradeXp(7000);
        Assert.Equal((3, 450), (upgrades.temporaryUpgradeLevel, upgrades.temporaryUpgradeLevelXp));
        for (int choice = 0; choice < 2; choice++)
        {
            TestInput.WaitUntil(() => Scene.FindAll<ERTemporaryUpgradeHolder>().Count == 3);
            // A click that was meant for the fight doesn't choose a card.
            TestInput.Wait(0.6);
            TestInput.Click(Scene.FindFirst<ERTemporaryUpgradeHolder>()!.button.Rect.ToScreen(default));
            Assert.Equal(choice, upgrades.temporaryUpgradeLevels.Values.Sum());
            TestInput.WaitUntil(() => Scene.FindFirst<ERTemporaryUpgradePanel>()!.Group.Interactable);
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
    [InlineData(3, 1, 2)] // The game was closed before the player could choose.
    [InlineData(2, 3, 3)] // The game was closed on the floor where the player had chosen.
    public void Continued_run_has_one_choice_for_each_level(int savedLevel, int chosen, int expected)
    {
        var upgrades = BeginRun();
        Rift.isAutoSelectingUpgrades = true;
        for (int i = 0; i < chosen; i++)
            upgrades.TemporaryUpgradeAbilityLevelUp(EternalRiftTemporaryUpgrade.AmplifySpeed, instant: false);
        upgrades.OfferMissedChoices(savedLevel);
        Assert.Equal((expected + 1, expected), (upgrades.temporaryUpgradeLevel, upgrades.temporaryUpgradeLevels.Values.Sum()));
    }

    [Fact]
    public void Open_confirmation_keeps_the_game_paused_after_upgrade_cards()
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
    public void Maxed_upgrade_evolves_and_its_partner_stays()
    {
        var upgrades = BeginRun();
        var hero = ST.GameplayManager.player;
        float speed = hero.stats.GetUnCappedStat(Stat.AttackSpeed);
        for (int i = 0; i < 5; i++)
        {
            upgrades.TemporaryUpgradeAbilityLevelUp(EternalRiftTemporaryUpgrade.AmplifySpeed, instant: false);
            upgrades.TemporaryUpgradeAbilityLevelUp(EternalRiftTemporaryUpgrade.Doomball, instant: true);
        }
        Assert.Equal(EternalRiftTemporaryUpgrade.ChaosBalls, upgrades.GetRandomTemporaryAbilities()[^1]);
        upgrades.TemporaryUpgradeAbilityLevelUp(EternalRiftTemporaryUpgrade.ChaosBalls, instant: false);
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
        Rift.eternalRiftActive = true;
        Rift.canExit = true;
        Rift.crateSpawnTimer = -1000;
        Rift.LoadEternalRiftPrefabs();
        TestInput.WaitUntil(() => Rift.eternalRiftPrefabs.Count == Rift.EternalRiftData.addressableEternalRiftPrefabs.Count);
        for (int i = 0; i < 60; i++)
            TestGame.AddEnemy(new Vector3(i % 8 - 4, 0, i / 8 - 4) * 3, 1e7f).Object.Tag = "Enemy";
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
            upgrades.TemporaryUpgradeAbilityLevelUp(upgrade, instant: false);
            TestInput.WaitUntil(() => Audio.Played.Skip(before).Any(sound => sound.Clip == clip), 20);
            upgrades.ResetTemporaryUpgradeRelatedStuff();
            upgrades.temporaryUpgradeLevels.Clear();
        }
    }

    /// <summary>Each new upgrade starts all abilities again. Their magic fields appear one after another.</summary>
    [Theory]
    [InlineData(EternalRiftTemporaryUpgrade.Magicdust)]
    [InlineData(EternalRiftTemporaryUpgrade.ArcaneRift)]
    public void Ability_that_ends_right_after_its_start_leaves_nothing_behind(EternalRiftTemporaryUpgrade upgrade)
    {
        var upgrades = BeginRunAmongEnemies();
        for (int i = 0; i < EternalRiftTemporaryAbilityController.maxLevel; i++)
            upgrades.TemporaryUpgradeAbilityLevelUp(upgrade, instant: false);
        TestInput.Wait(0.05);
        Assert.NotNull(Scene.FindFirst<FlamethrowerController>());
        upgrades.ResetTemporaryUpgradeRelatedStuff();
        TestInput.Wait(1);
        Assert.Null(Scene.FindFirst<FlamethrowerController>());
    }

    [Fact]
    public void Abilities_allocate_memory_only_for_hits()
    {
        // The number of hits is random, so use the same random numbers in every run.
        Rng.Seed(7);
        var upgrades = BeginRunAmongEnemies();
        EternalRiftTemporaryUpgrade[] taken =
        [
            EternalRiftTemporaryUpgrade.ChaosBalls, EternalRiftTemporaryUpgrade.VoidOrbs, EternalRiftTemporaryUpgrade.Deathzone,
            EternalRiftTemporaryUpgrade.Inferno, EternalRiftTemporaryUpgrade.Hellfire, EternalRiftTemporaryUpgrade.ArcaneRift,
        ];
        foreach (var upgrade in taken)
            upgrades.TemporaryUpgradeAbilityLevelUp(upgrade, instant: false);
        TestInput.Wait(3);
        var frames = new long[300];
        for (int i = 0; i < frames.Length; i++)
        {
            long before = GC.GetAllocatedBytesForCurrentThread();
            GameLoop.Step(1 / 60.0);
            frames[i] = GC.GetAllocatedBytesForCurrentThread() - before;
        }
        Assert.True(ST.EnemyManager.activeEnemies.Count(enemy => enemy.HealthLost() > 0) > 20);
        // Only hits and new objects allocate memory.
        Assert.True(frames.Count(static bytes => bytes == 0) > 40 && frames.Average() < 3000, string.Join(" ", frames));
    }
}
