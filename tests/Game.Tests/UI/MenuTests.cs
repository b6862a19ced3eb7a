using System.Numerics;

namespace Game.Tests;

/// <summary>Header, footer, main menu and options around a hero in play, by real touches.</summary>
public class MenuTests
{
    private readonly PlayerController hero;

    public MenuTests()
    {
        Workbench.Open();
        GameLoop.Reset();
        Scene.AddNow("HudTest");
        SaveManager.options = new();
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

    private static void Touch(Component target) => TestInput.Click(target.Object);

    private static void TouchTab(int index)
    {
        Touch(Footer.navigationTabs[index].tab);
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
    public void A_tab_opens_with_its_level_holds_the_hero_and_a_second_touch_leads_back_into_play()
    {
        OpenMenu();
        TouchTab(FooterController.Shop);
        Assert.Equal((FooterController.World, "Unlocks at level 7"), (Footer.activeTabIndex, Bubble()));
        for (int level = 1; level < 7; level++)
            Hub.playerLevelController.LevelUp();
        SkipTutorials();
        OpenMenu();
        TouchTab(FooterController.Shop);
        Assert.True(Footer.activeTabIndex == FooterController.Shop && hero.disabledByUi && UI.ShopTab!.Object.ActiveInHierarchy);
        TouchTab(FooterController.Hero);
        Assert.True(Footer.activeTabIndex == FooterController.Hero && !UI.ShopTab.Object.Active);
        TouchTab(FooterController.Hero);
        Assert.True(Footer.activeTabIndex == FooterController.World && !hero.disabledByUi && UI.uiHidden);
        OpenMenu();
        Assert.Equal(NavigationTabButton.State.Selected, Footer.navigationTabs[FooterController.World].tab.state);
    }

    [Fact]
    public void Escape_closes_what_lies_on_top_leads_back_to_the_world_and_opens_the_menu_there()
    {
        OpenMenu();
        TouchTab(FooterController.Hero);
        // Testers have languages to choose from.
        ST.SaveManager.playerAccountData.isTestAccount = true;
        UI.OpenMainMenuSettings();
        TestInput.Wait(1);
        Scene.FindFirst<DropDown>()!.Open();
        Escape();
        Assert.False(Scene.FindFirst<DropDown>()!.IsOpen);
        Assert.NotNull(TestInput.PlaceOf("DoneButton"));
        Escape();
        Assert.True(TestInput.PlaceOf("DoneButton") is null && Footer.activeTabIndex == FooterController.Hero);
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

        // A page that has lost the bar still lets him go.
        TouchTab(FooterController.Hero);
        Footer.Object.Active = false;
        Escape();
        Assert.Equal((FooterController.World, true), (Footer.activeTabIndex, Footer.Object.Active));

        static void Escape()
        {
            TestInput.Tap(Key.Escape);
            TestInput.Wait(1);
        }
    }

    [Fact]
    public void In_a_wide_window_the_menu_button_stays_in_its_corner_and_a_click_beside_a_page_leads_back()
    {
        Screen.Resize(1920, 1080);
        TestInput.Wait(0.1);
        var inPlay = Header.breadCrumbButtonGame.Rect.ScreenArea;
        OpenMenu();
        Assert.Equal(inPlay, Header.breadCrumbButtonMenu.Rect.ScreenArea);
        TouchTab(FooterController.Hero);
        Assert.Equal(1800, Header.headerRect.ScreenArea.Width, 1f);
        TestInput.Click(new Vector2(20, 500));
        TestInput.Wait(1);
        Assert.Equal(FooterController.World, Footer.activeTabIndex);
    }

    [Fact]
    public void A_page_that_slides_out_takes_no_dusk_over_what_comes()
    {
        OpenMenu();
        TouchTab(FooterController.Hero);
        var dusk = UI.HeroTab!.GetInChildren<BesidePage>()!.left;
        Assert.True(dusk.Active);
        Touch(Footer.navigationTabs[FooterController.World].tab);
        TestInput.Wait(0.1);
        Assert.True(Footer.inTransition && !dusk.Active);
        OpenMenu();
        Touch(Footer.navigationTabs[FooterController.Hero].tab);
        TestInput.Wait(0.05);
        Assert.True(dusk.Active && dusk.Get<Image>()!.Color.A < 0.5f);
        TestInput.Wait(0.6);
        Assert.Equal(1, dusk.Get<Image>()!.Color.A);
    }

    /// <summary>The quest that opens the loadouts ends in the bag, whose page lies over their button.</summary>
    [Fact]
    public void A_new_button_is_introduced_as_soon_as_it_is_seen()
    {
        Hub.playerLevelController.SetPlayerLevel(30);
        SkipTutorials();
        OpenMenu();
        var quest = ST.QuestManager.GetQuestById(21)!;
        quest.state = QuestState.ReadyToTurn;
        ST.QuestManager.GetPlayerQuestSaveData().activeQuests.Add(quest);
        TouchTab(FooterController.Hero);
        hero.Transform.Position = quest.getQuestEndPosition;
        TestInput.WaitUntil(() => quest.state == QuestState.Finished);
        TestInput.Wait(5);
        Assert.False(ST.TutorialManager.tutorialActive);

        TouchTab(FooterController.Hero);
        TestInput.WaitUntil(() => ST.TutorialManager.tutorialActive, 10);
        TestInput.Wait(0.6);
        Assert.Equal("Loadout", ST.TutorialManager.activeTutorialSequence[0].target!.Name);
    }

    /// <summary>In a wide window the menu's sheet is smaller than that of the lessons.</summary>
    [Fact]
    public void The_lesson_about_the_buttons_at_the_side_lights_the_first_one_too()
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
    public void Enter_says_yes_to_a_harmless_question_only()
    {
        OpenMenu();
        ST.CurrencyManager.SetAmount(CurrencyType.Gem, 100, true);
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

    [Fact]
    public void Enter_goes_on_wherever_a_click_does()
    {
        OpenMenu();
        foreach (var open in new Action[]
        {
            () => UI.RewardsClaimed(new()),
            () => UI.PrestigePromotion("Gem", "", null),
            () => UI.ShowItemForgedPromotion(new() { itemId = 38, itemGrade = ItemRank.Epic }),
            () => UI.ShowJewelPromotion(ItemRank.Epic, JewelFamily.Ruby, 0, JewelPromotion.JewelPromotionType.NewJewel, null),
        })
        {
            open();
            TestInput.Wait(0.2);
            // Too early: nothing has been seen yet.
            TestInput.Tap(Key.Enter);
            TestInput.Wait(2);
            Assert.NotNull(Scene.FindFirst<Window>());
            TestInput.Tap(Key.Enter);
            TestInput.Wait(1);
            Assert.Null(Scene.FindFirst<Window>());
        }
    }

    [Fact]
    public void What_leads_out_of_the_guilds_window_closes_it()
    {
        Hub.playerLevelController.playerLevel = 60;
        OpenMenu();
        Footer.OnPlayerLevelUp(60);
        TouchTab(FooterController.Guild);
        Assert.True(UI.activeGuildMenu.Alive());

        Header.RedirectToGems();
        TestInput.Wait(1);

        Assert.Equal((false, FooterController.Shop), (UI.activeGuildMenu.Alive(), Footer.activeTabIndex));
        Assert.Equal(ShopTabType.Gem, UI.ShopTab!.currentTab);
    }

    [Fact]
    public void No_window_lies_over_the_shop_to_which_the_header_leads()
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
    public void Who_only_looks_into_his_bag_is_still_reminded_of_the_reward_that_he_may_choose()
    {
        OpenMenu();
        var cache = QuestManager.MakeCache(ST.QuestManager.GetSpecificRewardsForQuestId(8)!);
        hero.inventory.AddConsumableItemToInventory(cache);
        TouchTab(FooterController.Hero);
        TouchTab(FooterController.Hero);
        Assert.Equal((true, true), Reminders());

        hero.inventory.ConsumableUsed(cache);
        TestInput.Wait(0.3);
        Assert.Equal((false, false), Reminders());

        static (bool Button, bool Dot) Reminders() =>
            (UI.heroTabSomethingToEquipNotification!.Object.ActiveInHierarchy, Footer.navigationTabs[FooterController.Hero].tab.redBadge!.Active);
    }

    [Fact]
    public void The_options_let_through_what_they_open()
    {
        UI.OpenMainMenuSettings();
        TestInput.Wait(1);

        TestInput.Click("PrivacyPolicyButton");
        TestInput.Wait(1);
        Assert.Null(TestInput.PlaceOf("DoneButton"));
        TestInput.Click("ButtonContainer/StandardButton");
        TestInput.Wait(1);

        Assert.NotNull(TestInput.PlaceOf("DoneButton"));
    }

    [Fact]
    public void A_level_of_the_mastery_is_shown_as_soon_as_it_is_reached()
    {
        string before = Header.playerMasteryLevel.Text;
        ST.MasteryManager.AddMasteryXp(ST.MasteryManager.GetMasteryNextLevelXp());
        Assert.NotEqual(before, Header.playerMasteryLevel.Text);
    }

    [Fact]
    public void Gains_in_quick_succession_are_told_as_one_and_low_health_is_pointed_out()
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
    public void The_countdown_tells_each_second_and_its_end_once()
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
    public void A_button_shows_in_its_modes(GameMode mode, bool everywhere, bool onlyOpenWorld, GameMode? allowed, bool shows)
    {
        Hub.gameMode = mode;
        var button = new MainMenuButtonConfig
        {
            showEverywhere = everywhere,
            onlyShowInOpenWorld = onlyOpenWorld,
            allowedGameModes = allowed is { } one ? [one] : [],
        };
        Assert.Equal(shows, button.GameModeMatch());
    }

    [Fact]
    public void A_ring_opens_around_a_group_and_names_what_is_missing()
    {
        Hub.playerLevelController.SetPlayerLevel(30);
        SkipTutorials();
        OpenMenu();
        var menu = UI.MainMenuView!;
        menu.Refresh();
        TestInput.Wait(0.3);
        Touch(menu.GetButtonInstance(MenuButtonType.Adventure)!);
        TestInput.Wait(1);
        var ring = UI.OverlayCanvasRect.GetInChildren<RadialMenuGenerator>()!;
        var members = ring.buttonContainer.Children.Select(child => child.Get<MainMenuButton>()!).ToList();
        Assert.Equal(
            [MenuButtonType.EternalRift, MenuButtonType.Labyrinth, MenuButtonType.TheTower, MenuButtonType.ProvingGrounds],
            members.Select(member => member.type));
        Assert.Equal(70 / 360f, ring.pies[0].FillAmount, 0.001f);
        var place = ((RectTransform)members[1].Transform).AnchoredPosition;
        Assert.Equal((161, -161), ((int)place.X, (int)place.Y));

        Assert.True(members[1].isLocked);
        Touch(members[1]);
        Assert.Equal("Unlocks with the quest One Cart, No Brakes", Bubble());
        Assert.False(ring.popup.isDone);
        Touch(members[0]);
        Assert.True(ring.popup.isDone);
    }

    [Fact]
    public void A_red_dot_goes_out_with_the_page_on_which_its_gift_was_taken()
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
            for (int left = ExtraShopController.GetRemaining(pack); left > 0; left--)
                ST.SaveManager.playerProgressData.UseLimit(pack.limitType);
        TestInput.Tap(Key.Escape);
        TestInput.Wait(1);

        Assert.False(dot.Active);
    }

    [Fact]
    public void A_new_day_lights_the_red_dot_of_a_run_before_its_page_was_opened()
    {
        var progress = ST.SaveManager.playerProgressData;
        progress.questSaveData.completedQuestIds.Add(30);
        progress.AddOrUpdateLimit(LimitedUseageContent.Labyrinth, 3, ResetType.IntervalInDailyMidnight, 0, 1);
        progress.SetUsedLimit(LimitedUseageContent.Labyrinth, 3);
        Assert.False(UI.MainMenuView!.ShouldShowRedBadge(MenuButtonType.Labyrinth, false));
        ZavikTimeManager.ServerTime = ZavikTimeManager.ServerTime.AddDays(1);
        Assert.True(UI.MainMenuView.ShouldShowRedBadge(MenuButtonType.Labyrinth, false));
    }

    public static TheoryData<MenuButtonType> Buttons => [.. Enum.GetValues<MenuButtonType>()];

    [Theory]
    [MemberData(nameof(Buttons))]
    public void Every_button_leads_somewhere(MenuButtonType button)
    {
        Hub.playerLevelController.SetPlayerLevel(60);
        SkipTutorials();
        OpenMenu();
        UI.MainMenuView!.Refresh();
        Log.Clear();
        int before = Windows();
        UI.MainMenuView.OnButtonTypeClicked(button);
        TestInput.Wait(1.5);
        Check.NoErrors();
        Assert.True(Windows() > before);
        // Nobody strikes him meanwhile; only the cast that begins in the book can be interrupted.
        Assert.Equal(button != MenuButtonType.TeleportBook, hero.disabledByUi);

        static int Windows() => Scene.FindAll<Image>().Count(static image => image.Object.ActiveInHierarchy);
    }

    [Fact]
    public void The_language_of_the_texts_is_an_option_and_holds_at_the_next_start()
    {
        string before = StringTables.Language;
        ST.SaveManager.playerAccountData.isTestAccount = true;
        Preferences.SetInt("OptionsLastTab", (int)OptionsController.OptionTab.General);
        try
        {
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
        finally
        {
            StringTables.Language = before;
            Preferences.Delete("Language");
        }
    }

    /// <summary>It holds for the device, whoever plays there next.</summary>
    [Fact]
    public void From_the_testers_language_everybody_finds_back()
    {
        string before = StringTables.Language;
        StringTables.Language = StringTables.TestLanguage;
        Preferences.SetInt("OptionsLastTab", (int)OptionsController.OptionTab.General);
        try
        {
            UI.OpenMainMenuSettings();
            TestInput.Wait(1);
            var list = UI.OverlayCanvasRect.GetInChildren<LanguageDropdownControllerLocaleSetter>()!;
            Assert.True(list.Object.ActiveInHierarchy);
            list.Get<DropDown>()!.Value = list._locales.IndexOf(before);
            Assert.Equal(before, StringTables.Language);
        }
        finally
        {
            StringTables.Language = before;
            Preferences.Delete("Language");
        }
    }

    [Fact]
    public void Who_was_stuck_does_not_rise_there_again()
    {
        Preferences.SetInt("OptionsLastTab", (int)OptionsController.OptionTab.General);
        ST.SaveManager.SetPlayerLastCheckpoint(new(300, 0, 300));
        UI.OpenMainMenuSettings();
        TestInput.Wait(1);
        Touch(UI.OverlayCanvasRect.GetInChildren<OptionsController>()!.imStuckButton);
        TestInput.Wait(1);
        TestInput.Tap(Key.Enter);
        TestInput.Wait(1);
        Assert.Equal(ContentDatabase.GetWorldDefaultSpawnPoint(Hub.GetWorldLevel()), ST.SaveManager.GetPlayerLastCheckpoint());
    }

    [Fact]
    public void Options_hold_the_game_keep_each_change_and_let_it_go_on()
    {
        Preferences.SetInt("OptionsLastTab", (int)OptionsController.OptionTab.Interface);
        UI.OpenMainMenuSettings();
        TestInput.Wait(0.2);
        var window = UI.OverlayCanvasRect.GetInChildren<OptionsController>()!;
        // Too early: it does not react yet.
        Touch(window.doneButton);
        TestInput.Wait(1);
        Assert.True(!window.isDone && Time.Scale == 0 && Hub.gamePaused);
        Assert.False(window.showPlayerHpBarBelow.Object.Active);

        int changes = 0;
        SaveManager.options.OnOptionsChanged += () => changes++;
        Touch(window.showPlayerHpBar);
        TestInput.Wait(0.1);
        Assert.True(SaveManager.options.showPlayerHealthBar && window.showPlayerHpBarBelow.Object.Active && changes == 1);
        Touch(window.tabButtons[OptionsController.OptionTab.General]);
        Touch(window.musicToggle);
        Assert.True(!SaveManager.options.musicOn && !window.musicVolumeGroup.Interactable);
        window.particleDensitySlider.Value = 2;
        Assert.Equal(4, ST.CurrentParticleDensity);
        SaveManager.LoadOptions();
        Assert.True(SaveManager.options is { showPlayerHealthBar: true, musicOn: false });

        window.qualitySlider.Value = 3;
        Touch(window.doneButton);
        TestInput.Wait(1);
        Assert.False(window.isDone);
        TestInput.Click("ButtonContainer/StandardButton");
        TestInput.Wait(1);
        Assert.True(!window.Alive() && Time.Scale == 1 && !Hub.gamePaused);
        Assert.Equal((2, 0), (ST.CurrentParticleDensity, Preferences.GetInt("OptionsLastTab")));
        ST.ChangeParticleDensity(4);
    }

    [Fact]
    public void A_stepper_stays_within_its_bounds_and_tells_real_changes()
    {
        var sheet = SceneObject.Create("Stepper", UI.OverlayCanvasRect, typeof(RectTransform));
        var stepper = sheet.Add<UpDownInput>();
        (stepper.valueLabel, stepper.canvasGroup) = (sheet.Add<Label>(), sheet.Add<CanvasGroup>());
        List<float> told = [];
        stepper.OnValueChanged += told.Add;
        stepper.ApplyDelta(1);
        stepper.Setup(2, 9, 1, 12, true);
        Assert.Equal("9/9", stepper.valueLabel.Text);
        stepper.ApplyDelta(-3);
        stepper.ApplyDelta(-30);
        stepper.ApplyDelta(-1);
        stepper.Reconfigure(newMin: 3);
        Assert.Equal([6, 1], told);
        Assert.Equal(3, stepper.CurrentValue);
        stepper.Setup(true);
        stepper.ApplyDelta(1);
        stepper.ApplyDelta(-1);
        Assert.Equal([6, 1, 0], told);
        stepper.Setup(1, 0, 0, 0, false);
        Assert.False(sheet.Active);
    }
}
