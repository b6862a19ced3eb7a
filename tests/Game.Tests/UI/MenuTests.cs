using System.Numerics;

namespace Game.Tests;

/// <summary>Tests the header, footer, main menu and options of a running game with real clicks.</summary>
public class MenuTests
{
    private readonly PlayerController hero;

    public MenuTests()
    {
        TestGame.Reset();
        Scene.AddNow("HudTest");
        SetLevel(1);
        TestInput.WaitUntil(() => Footer.ready);
        hero = Hub.player;
        Log.Clear();
    }

    private static GameplayManager Hub => ST.GameplayManager;

    private static UIManager UI => ST.UIManager;

    private static FooterController Footer => UI.footer!;

    private static HeaderController Header => UI.headerController!;

    private static void SetLevel(int level) => Scene.FindFirst<TestGround>()!.heroLevel = level;

    private static void ClickOn(Component target) => TestInput.Click(target.Object);

    private static void ClickTab(int index)
    {
        ClickOn(Footer.navigationTabs[index].tab);
        TestInput.Wait(0.6);
    }

    private static string? Bubble() => UI.OverlayCanvasRect.GetAllInChildren<BubbleNotificationController>().LastOrDefault()?.text.Text;

    private static void OpenMenu()
    {
        TestInput.WaitUntil(() => UI.currentUiMode == UiMode.Menu, 10);
        TestInput.Wait(0.6);
    }

    private static void SkipTutorials()
    {
        while (ST.TutorialManager.tutorialActive || UI.isDisplayingLevelUpUI)
        {
            TestInput.Click(new Vector2(540, 400));
            TestInput.Wait(0.5);
        }
    }

    [Fact]
    public void Tab_is_unlocked_at_its_level_stops_the_hero_and_closes_at_a_second_click()
    {
        OpenMenu();
        ClickTab(FooterController.Shop);
        Assert.Equal((FooterController.World, "Unlocks at level 7"), (Footer.activeTabIndex, Bubble()));
        for (int level = 1; level < 7; level++)
            Hub.playerLevelController.LevelUp();
        SkipTutorials();
        OpenMenu();
        ClickTab(FooterController.Shop);
        Assert.True(Footer.activeTabIndex == FooterController.Shop && hero.disabledByUi && UI.ShopTab!.Object.ActiveInHierarchy);
        ClickTab(FooterController.Hero);
        Assert.True(Footer.activeTabIndex == FooterController.Hero && !UI.ShopTab.Object.Active);
        ClickTab(FooterController.Hero);
        Assert.True(Footer.activeTabIndex == FooterController.World && !hero.disabledByUi && UI.uiHidden);
        OpenMenu();
        Assert.Equal(NavigationTabButton.State.Selected, Footer.navigationTabs[FooterController.World].tab.state);
    }

    [Fact]
    public void Escape_closes_the_topmost_window_or_opens_the_menu()
    {
        OpenMenu();
        ClickTab(FooterController.Hero);
        // Only test accounts can choose a language.
        ST.SaveManager.playerAccountData.isTestAccount = true;
        UI.OpenMainMenuSettings();
        TestInput.Wait(1);
        Scene.FindFirst<DropDown>()!.Open();
        Escape();
        Assert.False(Scene.FindFirst<DropDown>()!.IsOpen);
        Assert.NotNull(TestInput.PositionOf("DoneButton"));
        Escape();
        Assert.True(TestInput.PositionOf("DoneButton") is null && Footer.activeTabIndex == FooterController.Hero);
        Escape();
        Assert.True(Footer.activeTabIndex == FooterController.World && UI.uiHidden);
        Escape();
        Assert.False(UI.uiHidden);
        Escape();
        Assert.Equal((true, NavigationTabButton.State.NotSelected), (UI.uiHidden, Footer.navigationTabs[FooterController.World].tab.state));
        Escape();

        UI.OpenRadialMenu([MenuButtonType.Stables], MenuButtonType.HallOfMight);
        TestInput.Wait(1);
        Escape();
        Assert.True(Scene.FindFirst<RadialMenuGenerator>() is null && !UI.uiHidden);

        // Escape also closes a page if the footer is hidden.
        ClickTab(FooterController.Hero);
        Footer.Object.Active = false;
        Escape();
        Assert.Equal((FooterController.World, true), (Footer.activeTabIndex, Footer.Object.Active));

        static void Escape()
        {
            TestInput.Tap(Key.Escape);
            TestInput.Wait(1);
        }
    }

    /// <summary>The prompt of a portal can be clicked while the hero's page still slides out.</summary>
    [Fact]
    public void Page_with_models_opens_while_a_tab_closes()
    {
        OpenMenu();
        ClickTab(FooterController.Hero);
        TestInput.Tap(Key.Escape);
        UI.OpenTheTowerPanel();
        TestInput.Wait(1);
        Assert.NotNull(TestInput.PositionOf("BossTower"));
    }

    [Fact]
    public void Guild_tab_is_not_empty_if_escape_is_pressed_while_it_opens()
    {
        OpenMenu();
        var tab = Footer.navigationTabs[FooterController.Guild].tab;
        tab.SetNotSelected(skipAnimation: true);
        ClickOn(tab);
        TestInput.WaitUntil(static () => UI.activeGuildMenu.Alive());
        TestInput.Tap(Key.Escape);
        TestInput.Wait(0.6);
        Assert.Equal((FooterController.Guild, true), (Footer.activeTabIndex, UI.activeGuildMenu.Alive()));
        TestInput.Tap(Key.Escape);
        TestInput.Wait(0.6);
        Assert.Equal((FooterController.World, false), (Footer.activeTabIndex, UI.activeGuildMenu.Alive()));
    }

    [Fact]
    public void In_a_wide_window_the_menu_button_does_not_move_and_a_click_beside_a_page_closes_it()
    {
        Screen.Resize(1920, 1080);
        TestInput.Wait(0.1);
        var inPlay = Header.breadCrumbButtonGame.Rect.ScreenArea;
        OpenMenu();
        Assert.Equal(inPlay, Header.breadCrumbButtonMenu.Rect.ScreenArea);
        ClickTab(FooterController.Hero);
        Assert.Equal(1800, Header.headerRect.ScreenArea.Width, 1f);
        TestInput.Click(new Vector2(20, 500));
        TestInput.Wait(1);
        Assert.Equal(FooterController.World, Footer.activeTabIndex);
    }

    [Fact]
    public void Closing_page_stops_darkening_its_surroundings_immediately()
    {
        OpenMenu();
        ClickTab(FooterController.Hero);
        var shade = UI.HeroTab!.GetInChildren<BesidePage>()!.left;
        Assert.True(shade.Active);
        ClickOn(Footer.navigationTabs[FooterController.World].tab);
        TestInput.Wait(0.1);
        Assert.True(Footer.inTransition && !shade.Active);
        OpenMenu();
        ClickOn(Footer.navigationTabs[FooterController.Hero].tab);
        TestInput.Wait(0.05);
        Assert.True(shade.Active && shade.Get<Image>()!.Color.A < 0.5f);
        TestInput.Wait(0.6);
        Assert.Equal(1, shade.Get<Image>()!.Color.A);
    }

    /// <summary>The reminder of a new item appears as soon as a page starts to close. A click on it opens the bag.</summary>
    [Theory]
    [InlineData(FooterController.Hero)]
    [InlineData(FooterController.Shop)]
    public void Bag_can_be_opened_while_a_page_slides_out(int page)
    {
        Footer.navigationTabs[page].tab.SetNotSelected(skipAnimation: true);
        hero.Give("RingOfMight", equip: false);
        OpenMenu();
        ClickTab(page);
        ClickOn(Footer.navigationTabs[page].tab);
        TestInput.Wait(0.15);
        ClickOn(UI.heroTabSomethingToEquipNotification!);
        TestInput.Wait(0.6);
        Assert.Equal((FooterController.Hero, true), (Footer.activeTabIndex, UI.HeroTab!.Object.ActiveInHierarchy));
    }

    /// <summary>The quest that unlocks loadouts ends while the bag is open, which covers their button.</summary>
    [Fact]
    public void Tutorial_of_a_new_button_waits_until_the_button_is_visible()
    {
        Hub.playerLevelController.SetPlayerLevel(30);
        SkipTutorials();
        OpenMenu();
        var quest = ST.QuestManager.GetQuestById(21)!;
        quest.state = QuestState.ReadyToTurn;
        ST.QuestManager.GetPlayerQuestSaveData().activeQuests.Add(quest);
        ClickTab(FooterController.Hero);
        hero.Transform.Position = quest.getQuestEndPosition;
        TestInput.WaitUntil(() => quest.state == QuestState.Finished);
        TestInput.Wait(5);
        Assert.False(ST.TutorialManager.tutorialActive);

        ClickTab(FooterController.Hero);
        TestInput.WaitUntil(() => ST.TutorialManager.tutorialActive, 10);
        TestInput.Wait(0.6);
        Assert.Equal("Loadout", ST.TutorialManager.activeTutorialSequence[0].target!.Name);
    }

    [Fact]
    public void Double_click_on_a_tab_opens_its_page()
    {
        OpenMenu();
        var position = TestInput.PointOn(Footer.navigationTabs[FooterController.Hero].tab.Object);
        TestInput.Click(position);
        TestInput.Wait(0.35);
        TestInput.Click(position);
        TestInput.Wait(0.6);
        Assert.Equal(FooterController.Hero, Footer.activeTabIndex);
        ClickTab(FooterController.Hero);
        Assert.Equal(FooterController.World, Footer.activeTabIndex);
    }

    /// <summary>The next level appears in the same place.</summary>
    [Fact]
    public void Double_click_on_the_rift_does_not_choose_another_level()
    {
        const int suggested = 50;
        Hub.playerLevelController.SetPlayerLevel(74);
        ST.SaveManager.playerProgressData.eternalRiftData.highestCompletedLevel = suggested - 1;
        SkipTutorials();
        OpenMenu();
        UI.MainMenuView!.Refresh();
        TestInput.Wait(0.3);
        ST.TutorialManager.MarkAsCompleteTutorial("EternalRiftInterfaceTutorial");
        SkipTutorials();
        OpenMenu();
        ClickOn(UI.MainMenuView.GetButtonInstance(MenuButtonType.Adventure)!);
        TestInput.Wait(1.2);
        var position = TestInput.PointOn(Scene.FindFirst<RadialMenuGenerator>()!.buttonContainer.Object.GetInChildren<MainMenuButton>()!.Object);
        TestInput.Click(position);
        TestInput.Wait(0.3);
        TestInput.Click(position);
        TestInput.Wait(1.5);
        Assert.Equal(suggested, Scene.FindFirst<EternalRiftInterfaceRework>()!.levelBoxesScroll.topmostIndex);
    }

    /// <summary>The button that starts the run appears in the same place.</summary>
    [Fact]
    public void Double_click_on_the_prompt_of_a_portal_does_not_start_a_run()
    {
        Hub.playerLevelController.SetPlayerLevel(60);
        ST.TutorialManager.MarkAsCompleteTutorial("EternalRiftInterfaceTutorial");
        SkipTutorials();
        var prompt = UI.ShowBottomPopUp("", "", "Continue", static () => UI.OpenEternalRiftPanel(heroic: false), icon: null);
        TestInput.Wait(1);
        var position = TestInput.PointOn(prompt.actionButton.Object);
        TestInput.Click(position);
        TestInput.Wait(0.35);
        TestInput.Click(position);
        TestInput.Wait(1);
        Assert.NotNull(TestInput.PositionOf("EternalRiftUi/EnterButton"));
    }

    /// <summary>The guild's tab appears in the same place.</summary>
    [Fact]
    public void Double_click_on_the_menu_button_does_not_open_the_guild()
    {
        OpenMenu();
        Footer.navigationTabs[FooterController.Guild].tab.SetNotSelected(skipAnimation: true);
        ClickTab(FooterController.Hero);
        ClickTab(FooterController.Hero);
        var position = TestInput.PointOn(UI.showMenuButton.Object);
        TestInput.Click(position);
        TestInput.Wait(0.2);
        TestInput.Click(position);
        TestInput.Wait(1);
        Assert.Equal((false, FooterController.World), (UI.uiHidden, Footer.activeTabIndex));
    }

    /// <summary>In slow frames, a whole click can be in one frame.</summary>
    [Theory]
    [InlineData(5)]
    [InlineData(10)]
    [InlineData(60)]
    public void Double_click_opens_the_small_menu(int frameRate)
    {
        OpenMenu();
        var button = TestInput.PointOn(Header.breadCrumbButtonMenu.Object);
        TestInput.Press(button);
        TestInput.Release(button);
        GameLoop.StepEvenly(1.0 / frameRate);
        TestInput.Press(button);
        GameLoop.StepEvenly(1.0 / frameRate);
        TestInput.Release(button);
        GameLoop.StepEvenly(1.0 / frameRate);
        Assert.True(Header.menuDropdown.isOpen);
        TestInput.Wait(0.5);
        TestInput.Click(button);
        Assert.False(Header.menuDropdown.isOpen);
    }

    /// <summary>The gems in the header are in the same place.</summary>
    [Fact]
    public void Double_click_on_the_close_button_of_a_page_does_not_open_the_shop()
    {
        Screen.Resize(1366, 768);
        Hub.playerLevelController.SetPlayerLevel(30);
        SkipTutorials();
        OpenMenu();
        UI.OpenLabyrinthPanel();
        TestInput.Wait(1.5);
        SkipTutorials();
        var closeButton = TestInput.PointOn(TestInput.Find("LabyrinthUi/CloseButton"));
        TestInput.Click(closeButton);
        TestInput.Wait(0.15);
        TestInput.Click(closeButton);
        TestInput.Wait(0.2);
        Assert.Equal(FooterController.World, Footer.activeTabIndex);
        // Only the second click is ignored. Players who keep clicking do it on purpose.
        TestInput.Click(closeButton);
        TestInput.Wait(1);
        Assert.Equal(FooterController.Shop, Footer.activeTabIndex);
    }

    [Fact]
    public void Reward_without_a_video_comes_by_itself_unless_the_player_cancels()
    {
        bool? isGiven = null;
        Ask().Forget();
        TestInput.Wait(0.5);
        var cancelButton = TestInput.PointOn(TestInput.Find("DummyRewardedAd/Cancel"));
        TestInput.Click(cancelButton);
        TestInput.Wait(0.5);
        Assert.False(isGiven);

        // A double click on an offer that is in the same place as the button.
        TestInput.Click(cancelButton);
        isGiven = null;
        Ask().Forget();
        TestInput.Wait(0.1);
        TestInput.Click(cancelButton);
        Assert.Null(isGiven);
        TestInput.Wait(3);
        Assert.True(isGiven);

        async Task Ask() => isGiven = await new TestDialogs().ShowVideo("", TimeSpan.FromSeconds(3));
    }

    /// <summary>In a wide window, the menu's canvas is smaller than the canvas of the tutorials.</summary>
    [Fact]
    public void Tutorial_about_the_side_buttons_highlights_the_first_one_too()
    {
        Screen.Resize(1920, 1080);
        Hub.playerLevelController.SetPlayerLevel(30);
        SkipTutorials();
        OpenMenu();
        var quest = ST.QuestManager.GetQuestById(19)!;
        quest.state = QuestState.ReadyToTurn;
        ST.QuestManager.GetPlayerQuestSaveData().activeQuests.Add(quest);
        hero.Transform.Position = quest.getQuestEndPosition;
        TestInput.WaitUntil(() => ST.TutorialManager.activeTutorialKey == "LeftSideButtonGroupTutorial");
        TestInput.Wait(1);

        var first = UI.MainMenuView!.GetButtonInstance(MenuButtonType.Adventure)!.button.Rect.ScreenArea;
        Assert.True(ST.TutorialManager.focusArea.ScreenArea.Contains(first.Center));
    }

    [Fact]
    public void Enter_only_confirms_harmless_questions()
    {
        OpenMenu();
        ST.CurrencyManager.SetAmount(CurrencyType.Gem, 100, triggerEvent: true);
        int answers = 0;
        GenericPopUp.PopUpButton harmless = new("Yes", ButtonGenericTypes.Positive, () => answers++);
        foreach (var yes in new[] { harmless with { NeedsClick = true }, GenericPopUp.PopUpButton.ForGems("Yes", 10, () => answers++), harmless })
        {
            Assert.Equal(0, answers);
            UI.ShowGenericPopUpForced("", "", [new("No", ButtonGenericTypes.Negative), yes]);
            TestInput.Wait(1);
            TestInput.Tap(Key.Enter);
            TestInput.Wait(1);
        }
        Assert.Equal(1, answers);
    }

    /// <summary>If the time of a run is up, the player may be clicking because of the fight.</summary>
    [Fact]
    public void Offer_of_a_video_cannot_be_refused_before_the_player_has_noticed_it()
    {
        bool isRefused = false;
        var exit = UI.ShowGenericPopUpForced(
            "", "",
            [
                new("Exit", ButtonGenericTypes.Negative, () => isRefused = true),
                new("Add", ButtonGenericTypes.Positive, static () => { }, shouldTriggerRewarded: true),
            ],
            hideCloseButtons: true).buttons[0].button.Object;
        TestInput.Wait(0.7);
        TestInput.Click(exit);
        Assert.False(isRefused);
        TestInput.Wait(0.2);
        TestInput.Click(exit);
        Assert.True(isRefused);
    }

    [Fact]
    public void Enter_continues_wherever_a_click_does()
    {
        OpenMenu();
        foreach (var open in new Action[]
        {
            () => UI.RewardsClaimed(new()),
            () => UI.PrestigePromotion("Gem", "", callback: null),
            () => UI.ShowItemForgedPromotion(new() { itemId = 38, itemGrade = ItemRank.Epic }),
            () => UI.ShowJewelPromotion(ItemRank.Epic, JewelFamily.Ruby, 0, JewelPromotion.JewelPromotionType.NewJewel, onClose: null),
        })
        {
            open();
            TestInput.Wait(0.2);
            // Enter has no effect at first, because the player hasn't seen the rewards yet.
            TestInput.Tap(Key.Enter);
            TestInput.Wait(2);
            Assert.NotNull(Scene.FindFirst<Window>());
            TestInput.Tap(Key.Enter);
            TestInput.Wait(1);
            Assert.Null(Scene.FindFirst<Window>());
        }
    }

    [Fact]
    public void Guild_window_closes_when_the_player_goes_to_another_page()
    {
        Hub.playerLevelController.playerLevel = 60;
        OpenMenu();
        Footer.OnPlayerLevelUp(60);
        ClickTab(FooterController.Guild);
        Assert.True(UI.activeGuildMenu.Alive());

        Header.RedirectToGems();
        TestInput.Wait(1);

        Assert.Equal((false, FooterController.Shop), (UI.activeGuildMenu.Alive(), Footer.activeTabIndex));
        Assert.Equal(ShopTabType.Gem, UI.ShopTab!.currentTab);
    }

    [Fact]
    public void Windows_close_when_the_header_leads_to_the_shop()
    {
        Hub.playerLevelController.playerLevel = 60;
        OpenMenu();
        Footer.OnPlayerLevelUp(60);
        UI.ItemPopUp(hero.Give("RingOfMight", equip: false));
        TestInput.Wait(1);
        Header.RedirectToGold();
        TestInput.Wait(1);
        Assert.Equal((FooterController.Shop, false), (Footer.activeTabIndex, Scene.FindFirst<ItemPopUp>().Alive()));
    }

    [Fact]
    public void Reminder_of_an_item_cache_stays_until_the_cache_is_used()
    {
        OpenMenu();
        var cache = QuestManager.MakeCache(ST.QuestManager.GetSpecificRewardsForQuestId(8)!);
        hero.inventory.AddConsumableItemToInventory(cache);
        ClickTab(FooterController.Hero);
        ClickTab(FooterController.Hero);
        Assert.Equal((true, true), Reminders());

        hero.inventory.ConsumableUsed(cache);
        TestInput.Wait(0.3);
        Assert.Equal((false, false), Reminders());

        static (bool Button, bool Dot) Reminders() =>
            (UI.heroTabSomethingToEquipNotification!.Object.ActiveInHierarchy, Footer.navigationTabs[FooterController.Hero].tab.redBadge!.Active);
    }

    [Fact]
    public void Badge_of_the_hero_tab_shows_a_new_item()
    {
        OpenMenu();
        hero.inventory.UnequipAllItems();
        hero.inventory.inventory.Clear();
        Footer.UpdateFooterBadges();
        TestInput.Wait(0.2);
        var badge = Footer.navigationTabs[FooterController.Hero].tab.redBadge!;
        Assert.False(badge.Active);
        hero.Give("RingOfMight", equip: false);
        TestInput.Wait(0.2);
        Assert.True(badge.Active);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Badge_of_the_mastery_tab_shows_a_new_talent_point(bool isFromShrine)
    {
        OpenMenu();
        var tab = Footer.navigationTabs[FooterController.Mastery].tab;
        tab.SetNotSelected(skipAnimation: false);
        ST.MasteryManager.GetActiveMastery().points[0] = ST.MasteryManager.GetActiveMasteryAvailablePoints();
        Footer.UpdateFooterBadges();
        Assert.False(tab.redBadge!.Active);
        if (isFromShrine)
        {
            var shrine = Templates.Get("PowerShrine")!.Instantiate(hero.Transform.Position).Get<PowerShrineController>()!;
            shrine.uniqueID = "w1_shrine_002";
            shrine.shrineType = ShrineType.MasteryPoint;
            TestInput.WaitUntil(() => ST.SaveManager.playerWorldData.CollectedShrines.ContainsKey(shrine.uniqueID));
        }
        else
            ST.MasteryManager.UseTomeOfKnowledge();
        TestInput.Wait(0.1);
        Assert.True(tab.redBadge.Active);
    }

    [Fact]
    public void Options_do_not_cover_windows_that_they_open()
    {
        UI.OpenMainMenuSettings();
        TestInput.Wait(1);

        TestInput.Click("PrivacyPolicyButton");
        TestInput.Wait(1);
        Assert.Null(TestInput.PositionOf("DoneButton"));
        TestInput.Click("ButtonContainer/StandardButton");
        TestInput.Wait(1);

        Assert.NotNull(TestInput.PositionOf("DoneButton"));
    }

    [Fact]
    public void Header_shows_a_new_mastery_level_immediately()
    {
        string before = Header.playerMasteryLevel.Text;
        ST.MasteryManager.AddMasteryXp(ST.MasteryManager.GetMasteryNextLevelXp());
        Assert.NotEqual(before, Header.playerMasteryLevel.Text);
    }

    [Fact]
    public void Header_adds_up_quick_experience_gains_and_warns_of_low_health()
    {
        foreach (int gain in new[] { 10, 20, 30 })
        {
            Hub.playerLevelController.GainXp(gain);
            TestInput.Wait(1);
        }
        Assert.Equal("+60 xp", Header.levelXpText.Text);
        TestInput.Wait(1);
        Hub.playerLevelController.GainXp(5);
        Assert.Equal("+5 xp", Header.levelXpText.Text);

        hero.stats.SetStat(Stat.MaxHp, 400);
        hero.stats.SetStat(Stat.CurrentHp, 101);
        Assert.False(Header.lowHpWarning.Active);
        hero.stats.SetStat(Stat.CurrentHp, 100);
        Assert.True(Header.lowHpWarning.Active);
        Assert.Equal("100 / 400", Header.hp.Text);
    }

    [Fact]
    public void Experience_gain_disappears_even_if_a_cinematic_hides_the_header()
    {
        Hub.playerLevelController.GainXp(10);
        TestInput.Wait(0.5);
        UI.HideAllMainCanvas(true);
        TestInput.Wait(2);
        UI.HideAllMainCanvas(false);
        Assert.Equal(0, Header.levelXpText.Alpha);
    }

    [Fact]
    public void Menu_stays_hidden_after_a_boss_fight_that_began_while_it_was_open()
    {
        Hub.playerLevelController.SetPlayerLevel(30);
        SkipTutorials();
        OpenMenu();
        var loading = ST.EnemyManager.LoadEnemyPrefabList([EnemyType.BossSwampHound]);
        TestInput.WaitUntil(() => loading.IsCompleted);
        var position = hero.Transform.Position + new Vector3(30, 0, 0);
        Hub.SetBossHealthBar((EnemyBoss)ST.EnemyManager.InstantiateEnemy(
            EnemyType.BossSwampHound, position, Quaternion.Identity, ST.WorldManager.world, level: 5));
        TestInput.Wait(1);
        Hub.ResetBossHealthBar();
        TestInput.Step();
        var menu = UI.MainMenuView!;
        Assert.Equal((true, 0), (menu.leftSideButtonGroup.Object.Active, menu.leftSideCanvasGroup.Alpha));
    }

    [Fact]
    public void Button_of_an_event_that_begins_during_play_waits_for_the_menu()
    {
        Hub.playerLevelController.SetPlayerLevel(60);
        SkipTutorials();
        OpenMenu();
        Footer.BackToPlay();
        TestInput.Wait(0.5);
        while (Hub.seasonalEventsController.GetActiveEvents().Count == 0)
            ZavikTimeManager.ServerTime = ZavikTimeManager.ServerTime.AddDays(1);
        TestInput.Wait(0.5);
        var buttons = UI.MainMenuView!.seasonalEventsButtonGroup;
        Assert.Equal((true, 0), (buttons.Object.Active, buttons.Get<CanvasGroup>()!.Alpha));
        OpenMenu();
        Assert.Equal(1, buttons.Get<CanvasGroup>()!.Alpha);
    }

    [Fact]
    public void Countdown_reports_each_second_and_its_end_once()
    {
        List<int> ticks = [];
        int ends = 0;
        var clock = Header.GetTimeLeftController();
        Header.ShowTimeLeft();
        clock.OnSecondTick += ticks.Add;
        clock.OnTimerFinished += () => ends++;
        clock.StartTimer(61.5f);
        Assert.Equal("01:01", clock.timeLeftText.Text);
        clock.StartTimer(3);
        TestInput.Wait(1.5);
        clock.PauseTimer();
        TestInput.Wait(2);
        clock.ResumeTimer();
        TestInput.Wait(2);
        clock.ResumeTimer();
        TestInput.Wait(0.5);
        Assert.Equal([2, 1, 0], ticks);
        Assert.Equal((1, "00:00", 0.5f), (ends, clock.timeLeftText.Text, clock.canvasGroup.Alpha));
    }

    [Theory]
    [InlineData(GameMode.Customization, true, false, null, false)]
    [InlineData(GameMode.Labyrinth, true, true, GameMode.OpenWorld, true)]
    [InlineData(GameMode.Labyrinth, false, true, GameMode.Labyrinth, false)]
    [InlineData(GameMode.OpenWorld, false, true, GameMode.Labyrinth, true)]
    [InlineData(GameMode.Labyrinth, false, false, GameMode.OpenWorld, false)]
    [InlineData(GameMode.Labyrinth, false, false, null, true)]
    public void Menu_button_is_only_shown_in_its_game_modes(GameMode mode, bool everywhere, bool onlyOpenWorld, GameMode? allowed, bool isShown)
    {
        Hub.gameMode = mode;
        var button = new MainMenuButtonConfig
        {
            showEverywhere = everywhere,
            onlyShowInOpenWorld = onlyOpenWorld,
            allowedGameModes = allowed is { } one ? [one] : [],
        };
        Assert.Equal(isShown, button.GameModeMatch());
    }

    [Fact]
    public void Radial_menu_shows_the_buttons_of_a_group_and_explains_locked_ones()
    {
        Hub.playerLevelController.SetPlayerLevel(30);
        SkipTutorials();
        OpenMenu();
        var menu = UI.MainMenuView!;
        menu.Refresh();
        TestInput.Wait(0.3);
        ClickOn(menu.GetButtonInstance(MenuButtonType.Adventure)!);
        TestInput.Wait(1);
        var ring = UI.OverlayCanvasRect.GetInChildren<RadialMenuGenerator>()!;
        var members = ring.buttonContainer.Children.Select(child => child.Get<MainMenuButton>()!).ToList();
        Assert.Equal(
            [MenuButtonType.EternalRift, MenuButtonType.Labyrinth, MenuButtonType.TheTower, MenuButtonType.ProvingGrounds],
            members.Select(member => member.type));
        Assert.Equal(70 / 360f, ring.pies[0].FillAmount, 0.001f);
        var position = ((RectTransform)members[1].Transform).AnchoredPosition;
        Assert.Equal((161, -161), ((int)position.X, (int)position.Y));

        Assert.True(members[1].isLocked);
        ClickOn(members[1]);
        Assert.Equal("Unlocks with the quest One Cart, No Brakes", Bubble());
        Assert.False(ring.popup.isDone);
        ClickOn(members[0]);
        Assert.True(ring.popup.isDone);
    }

    [Fact]
    public void Badge_disappears_after_its_gifts_have_been_claimed()
    {
        Hub.playerLevelController.SetPlayerLevel(30);
        SkipTutorials();
        OpenMenu();
        UI.MainMenuView!.Refresh();
        var dot = UI.MainMenuView.GetButtonInstance(MenuButtonType.HallOfMight)!.redDot.Object;
        Assert.True(dot.Active);

        UI.OpenAllBuildingsPanel();
        TestInput.Wait(1.5);
        foreach (var pack in Hub.extraShopController.GetExtraShopData(ExtraShopType.BuildingResources)!.extraShopPackItems)
            for (int remaining = ExtraShopController.GetRemaining(pack); remaining > 0; remaining--)
                ST.SaveManager.playerProgressData.UseLimit(pack.limitType);
        TestInput.Tap(Key.Escape);
        TestInput.Wait(1);

        Assert.False(dot.Active);
    }

    [Fact]
    public void Badge_of_a_game_mode_appears_on_a_new_day_without_opening_its_page()
    {
        var progress = ST.SaveManager.playerProgressData;
        progress.questSaveData.completedQuestIds.Add(30);
        progress.AddOrUpdateLimit(LimitedUseageContent.Labyrinth, 3, ResetType.IntervalInDailyMidnight, 0, 1);
        progress.SetUsedLimit(LimitedUseageContent.Labyrinth, 3);
        Assert.False(UI.MainMenuView!.ShouldShowRedBadge(MenuButtonType.Labyrinth, checkInSpawnedButtons: false));
        ZavikTimeManager.ServerTime = ZavikTimeManager.ServerTime.AddDays(1);
        Assert.True(UI.MainMenuView.ShouldShowRedBadge(MenuButtonType.Labyrinth, checkInSpawnedButtons: false));
    }

    [Fact]
    public void Rift_has_a_badge_until_the_last_daily_entry_is_used()
    {
        var progress = ST.SaveManager.playerProgressData;
        progress.questSaveData.completedQuestIds.Add(19);
        progress.AddOrUpdateLimit(LimitedUseageContent.EternalRift, 10, ResetType.IntervalInDailyMidnight, 0, 1);
        progress.SetUsedLimit(LimitedUseageContent.EternalRift, EternalRiftController.DailyEntries - 1);
        Assert.True(UI.MainMenuView!.ShouldShowRedBadge(MenuButtonType.EternalRift, checkInSpawnedButtons: false));
        progress.UseLimit(LimitedUseageContent.EternalRift);
        Assert.False(UI.MainMenuView.ShouldShowRedBadge(MenuButtonType.EternalRift, checkInSpawnedButtons: false));
    }

    public static TheoryData<MenuButtonType> Buttons => [.. Enum.GetValues<MenuButtonType>()];

    [Theory]
    [MemberData(nameof(Buttons))]
    public void Every_menu_button_opens_something(MenuButtonType button)
    {
        Hub.playerLevelController.SetPlayerLevel(60);
        SkipTutorials();
        OpenMenu();
        UI.MainMenuView!.Refresh();
        Log.Clear();
        int before = VisibleImages();
        UI.MainMenuView.OnButtonTypeClicked(button);
        TestInput.Wait(1.5);
        Check.NoErrors();
        Assert.True(VisibleImages() > before);
        // Windows protect the hero from attacks. The Book of Places doesn't, because attacks must be able to interrupt its casts.
        Assert.Equal(button != MenuButtonType.TeleportBook, hero.disabledByUi);

        static int VisibleImages() => Scene.FindAll<Image>().Count(static image => image.Object.ActiveInHierarchy);
    }

    [Fact]
    public void Selected_language_is_restored_at_the_next_start()
    {
        string before = StringTables.Language;
        ST.SaveManager.playerAccountData.isTestAccount = true;
        Preferences.SetInt("OptionsLastTab", (int)OptionsController.OptionTab.General);
        UI.OpenMainMenuSettings();
        TestInput.Wait(1);
        var list = UI.OverlayCanvasRect.GetInChildren<LanguageDropdownControllerLocaleSetter>()!;
        var title = UI.OverlayCanvasRect.GetInChildren<OptionsController>()!.Object.GetAllInChildren<Label>()
            .First(static label => label.TextKey == "options");
        string plain = title.Text;
        list.Get<DropDown>()!.Value = list._locales.IndexOf(StringTables.TestLanguage);
        Assert.NotEqual(plain, title.Text);
        StringTables.Language = before;
        Assert.Equal(plain, title.Text);
        LanguageDropdownControllerLocaleSetter.Restore();
        Assert.Equal(StringTables.TestLanguage, StringTables.Language);
    }

    /// <summary>The language is stored for the device. The next player there may not have a test account.</summary>
    [Fact]
    public void All_players_can_switch_back_from_the_test_language()
    {
        string before = StringTables.Language;
        StringTables.Language = StringTables.TestLanguage;
        Preferences.SetInt("OptionsLastTab", (int)OptionsController.OptionTab.General);
        UI.OpenMainMenuSettings();
        TestInput.Wait(1);
        var list = UI.OverlayCanvasRect.GetInChildren<LanguageDropdownControllerLocaleSetter>()!;
        Assert.True(list.Object.ActiveInHierarchy);
        list.Get<DropDown>()!.Value = list._locales.IndexOf(before);
        Assert.Equal(before, StringTables.Language);
    }

    [Fact]
    public void Stuck_button_moves_the_checkpoint_to_the_start_of_the_world()
    {
        Preferences.SetInt("OptionsLastTab", (int)OptionsController.OptionTab.General);
        ST.SaveManager.SetPlayerLastCheckpoint(new(300, 0, 300));
        UI.OpenMainMenuSettings();
        TestInput.Wait(1);
        ClickOn(UI.OverlayCanvasRect.GetInChildren<OptionsController>()!.imStuckButton);
        TestInput.Wait(1);
        TestInput.Tap(Key.Enter);
        TestInput.Wait(1);
        Assert.Equal(ContentDatabase.GetWorldDefaultSpawnPoint(Hub.GetWorldLevel()), ST.SaveManager.GetPlayerLastCheckpoint());
    }

    [Fact]
    public void Options_stop_the_game_and_save_each_change()
    {
        Preferences.SetInt("OptionsLastTab", (int)OptionsController.OptionTab.Interface);
        UI.OpenMainMenuSettings();
        TestInput.Wait(0.2);
        var window = UI.OverlayCanvasRect.GetInChildren<OptionsController>()!;
        // The button doesn't react yet, because the window is still opening.
        ClickOn(window.doneButton);
        TestInput.Wait(1);
        Assert.True(!window.isDone && Time.Scale == 0 && Hub.gamePaused);
        Assert.False(window.showPlayerHpBarBelow.Object.Active);

        int changes = 0;
        SaveManager.options.OnOptionsChanged += () => changes++;
        ClickOn(window.showPlayerHpBar);
        TestInput.Wait(0.1);
        Assert.True(SaveManager.options.showPlayerHealthBar && window.showPlayerHpBarBelow.Object.Active && changes == 1);
        ClickOn(window.tabButtons[OptionsController.OptionTab.General]);
        ClickOn(window.musicToggle);
        Assert.True(!SaveManager.options.musicOn && !window.musicVolumeGroup.Interactable);
        window.particleDensitySlider.Value = 2;
        Assert.Equal(4, ST.CurrentParticleDensity);
        SaveManager.LoadOptions();
        Assert.True(SaveManager.options is { showPlayerHealthBar: true, musicOn: false });

        window.qualitySlider.Value = 3;
        ClickOn(window.doneButton);
        TestInput.Wait(1);
        Assert.False(window.isDone);
        TestInput.Click("ButtonContainer/StandardButton");
        TestInput.Wait(1);
        Assert.True(!window.Alive() && Time.Scale == 1 && !Hub.gamePaused);
        Assert.Equal((2, 0), (ST.CurrentParticleDensity, Preferences.GetInt("OptionsLastTab")));
        ST.ChangeParticleDensity(4);
    }

    [Fact]
    public void Damage_meter_appears_even_if_the_options_are_closed_immediately()
    {
        Preferences.SetInt("OptionsLastTab", (int)OptionsController.OptionTab.Interface);
        UI.OpenMainMenuSettings();
        TestInput.Wait(1);
        ClickOn(UI.OverlayCanvasRect.GetInChildren<OptionsController>()!.combatDetails);
        TestInput.Tap(Key.Escape);
        TestInput.Wait(1);
        Assert.True(Header.combatDetailsController!.Object.Active);
    }

    [Fact]
    public void Stepper_stays_within_its_limits_and_only_reports_real_changes()
    {
        var sheet = SceneObject.Create("Stepper", UI.OverlayCanvasRect, typeof(RectTransform));
        var stepper = sheet.Add<UpDownInput>();
        (stepper.valueLabel, stepper.canvasGroup) = (sheet.Add<Label>(), sheet.Add<CanvasGroup>());
        List<float> reported = [];
        stepper.OnValueChanged += reported.Add;
        stepper.ApplyDelta(1);
        stepper.Setup(2, 9, 1, 12, includeMaxOnText: true);
        Assert.Equal("9/9", stepper.valueLabel.Text);
        stepper.ApplyDelta(-3);
        stepper.ApplyDelta(-30);
        stepper.ApplyDelta(-1);
        stepper.Reconfigure(newMin: 3);
        Assert.Equal([6, 1], reported);
        Assert.Equal(3, stepper.CurrentValue);
        stepper.Setup(true);
        stepper.ApplyDelta(1);
        stepper.ApplyDelta(-1);
        Assert.Equal([6, 1, 0], reported);
        stepper.Setup(1, 0, 0, 0, includeMaxOnText: false);
        Assert.False(sheet.Active);
    }
}
