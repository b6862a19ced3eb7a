using System.Numerics;

namespace Game.Tests;

/// <summary>Tests <see cref="UIManager"/> on its real canvases: pop-ups, notifications, switching between game and menu, and images.</summary>
public class UIManagerTests
{
    private readonly GameplayManager hub = TestGame.Start();

    public UIManagerTests()
    {
        hub.playerLevelController.playerLevel = 60;
        GameLoop.Step(0);
    }

    private static UIManager UI => ST.UIManager;

    private static GenericPopUp.PopUpButton Button(string title, Action? action = null) => new(title, ButtonGenericTypes.Positive, action);

    private static string? OpenPopUp() =>
        UI.OverlayCanvasRect.GetAllInChildren<GenericPopUp>(includeInactive: false).Where(p => !p.isDone).Select(p => p.title.Text).SingleOrDefault();

    [Theory]
    [InlineData(WhileOpen.Continue, GameMode.OpenWorld, false, false, false)]
    [InlineData(WhileOpen.ProtectHero, GameMode.OpenWorld, true, true, false)]
    [InlineData(WhileOpen.PauseOrProtectHero, GameMode.OpenWorld, false, true, false)]
    [InlineData(WhileOpen.PauseOrProtectHero, GameMode.OpenWorld, true, false, false)]
    [InlineData(WhileOpen.PauseOrProtectHero, GameMode.EternalRift, true, false, true)]
    public void Window_protects_hero_or_pauses_game_until_it_closes(WhileOpen whileOpen, GameMode mode, bool isInPlayMode, bool isProtected, bool isPaused)
    {
        hub.gameMode = mode;
        UI.uiHidden = isInPlayMode;
        var window = Templates.Get("ResourcesWindow")!.Instantiate(UI.OverlayCanvasRect).Get<ResourcesWindow>()!;
        window.whileOpen = whileOpen;
        GameLoop.Step(0.02);
        Assert.Equal((isProtected, isPaused), (UI.coveredByWindow.IsOn, Time.Stopped.IsOn));
        window.Close();
        TestInput.Wait(1);
        Assert.False(UI.coveredByWindow.IsOn || Time.Stopped.IsOn);
    }

    [Fact]
    public void Queued_pop_ups_open_one_after_another_and_destroyed_ones_are_skipped()
    {
        UI.ShowGenericPopUp("One", "", [Button("A"), Button("B")]);
        var lost = UI.ShowGenericPopUp("Lost", "", [Button("A")]);
        UI.ShowGenericPopUp("Two", "", [Button("Only")]);
        lost.Object.DestroyNow();
        TestInput.Wait(0.3);
        Assert.Equal("One", OpenPopUp());

        // A click outside the pop-up closes it, but not while it is still opening.
        var outside = new Vector2(540, 60);
        TestInput.Click(outside);
        Assert.Equal("One", OpenPopUp());
        TestInput.Wait(0.5);
        TestInput.Click(outside);
        Assert.Null(OpenPopUp());
        Assert.True(UI.anyPopUpActive);

        TestInput.Wait(1.2);
        Assert.Equal("Two", OpenPopUp());
        // A pop-up with a single button can only be closed by clicking this button.
        TestInput.Click(outside);
        Assert.Equal("Two", OpenPopUp());
        TestInput.Click("ButtonContainer/StandardButton");
        TestInput.Wait(0.6);
        Assert.False(UI.anyPopUpActive);
    }

    /// <summary>The hero may stand between a vendor and a portal. Both prompts appear in the same place.</summary>
    [Fact]
    public void Older_prompt_is_hidden_until_the_newer_one_is_closed()
    {
        var vendor = UI.ShowBottomPopUp("Vendor", "", "Trade", action: null, icon: null);
        var portal = UI.ShowBottomPopUp("Portal", "", "Enter", action: null, icon: null);
        TestInput.Wait(1);
        Assert.Equal((0, 1), (vendor.canvasGroup.Alpha, portal.canvasGroup.Alpha));
        Assert.Null(TestInput.PositionOf(vendor.actionButton.Object));
        portal.Close();
        TestInput.Wait(1);
        Assert.Equal(1, vendor.canvasGroup.Alpha);
        TestInput.Click(vendor.actionButton.Object);
        Assert.True(vendor.isDone);
    }

    [Fact]
    public void Purpose_line_briefly_shows_what_an_action_cost_and_gave()
    {
        var line = Templates.Get("PurposeSign")!.Instantiate(UI.OverlayCanvasRect).Get<PurposeLine>()!;
        line.Object.Active = false;
        line.says = "purpose_forge";
        line.Object.Active = true;
        string purpose = ST.Text("purpose_forge");
        Assert.Equal(purpose, line.text.Text);
        // Loot must not change the line, because the player hasn't paid for it.
        ST.CurrencyManager.AddAmount(CurrencyType.Gold, 500);
        TestInput.Wait(0.5);
        Assert.Equal(purpose, line.text.Text);
        ST.CurrencyManager.RemoveAmount(CurrencyType.Gold, 200);
        ST.CurrencyManager.AddAmount(CurrencyType.ForgingDust, 3);
        TestInput.Wait(0.5);
        Assert.Equal(
            ST.Text("page_took_and_gave", CraftingTools.Line(CurrencyType.Gold, 200), CraftingTools.Line(CurrencyType.ForgingDust, 3)), line.text.Text);
        TestInput.Wait(7);
        Assert.Equal(purpose, line.text.Text);
    }

    [Fact]
    public void Simultaneous_level_ups_show_their_total_reward()
    {
        for (int level = 61; level <= 63; level++)
            UI.ShowLevelUp(
                isMastery: false, "Level up!", $"Level {level}", [new() { resultLine2 = "+1", resultLine2OfLevels = static levels => $"+{levels}" }]);
        TestInput.Wait(0.5);
        Assert.Equal("+3", Assert.Single(Scene.FindAll<LevelUpUiResultController>(), static line => line.Object.ActiveInHierarchy).resultLine2.Text);
    }

    [Fact]
    public void Forced_pop_up_stops_the_game_until_it_closes()
    {
        bool called = false;
        var popUp = UI.ShowGenericPopUpForced("Paused", "", [Button("Go on", () => called = true)], pauseGameWhilePopUp: true);
        Time.Scale = 2;
        // The button already works while the pop-up is opening.
        TestInput.Wait(0.25);
        Assert.Equal(0, Time.Scale);
        TestInput.Click("ButtonContainer/StandardButton");
        TestInput.Wait(0.26);
        Assert.Equal((true, 0f), (popUp.Alive(), popUp.group.Alpha));
        TestInput.Wait(0.14);
        Assert.Equal((true, 1f), (called, Time.Scale));
    }

    [Fact]
    public void Pop_up_at_the_lower_edge_stays_visible_in_a_smaller_game_window()
    {
        Screen.Resize(1080, 2400);
        var popUp = UI.ShowGenericPopUp("Fallen", "", [Button("Rise")]);
        popUp.MoveBelowHero();
        TestInput.Wait(0.6);
        Screen.Resize(1920, 1080);
        TestInput.Wait(0.1);
        Assert.InRange(popUp.buttons[0].button.Rect.ScreenArea.Y, 0, 1080);
        Screen.Resize(1080, 1920);
    }

    [Fact]
    public void Queued_pop_up_opens_while_the_game_is_stopped()
    {
        Time.Stopped.Set(this, true);
        UI.ShowGenericPopUp("Fallen", "", [Button("Rise")]);
        UI.ShowGenericPopUp("Next", "", [Button("Yes")]);
        TestInput.Wait(0.6);
        TestInput.Click("ButtonContainer/StandardButton");
        TestInput.Wait(1);
        Assert.Equal("Next", OpenPopUp());
    }

    [Fact]
    public void Claimed_rewards_fly_away_and_do_not_block_clicks_while_the_game_is_stopped()
    {
        Time.Stopped.Set(this, true);
        var window = UI.RewardsClaimed(new() { itemRewards = [new() { itemId = 8, upgradeLevel = 1 }] })!;
        TestInput.Wait(1);
        var slot = window.grid.Transform.Children[0];
        var position = ((RectTransform)slot).ScreenArea.Center;
        TestInput.Click(new Vector2(540, 300));
        TestInput.Wait(0.3);
        Assert.True(slot.Alive());
        Assert.False(Pointer.PartAt(position)?.Transform.IsChildOf(slot));
        TestInput.Wait(1.5);
        Assert.False(slot.Alive());
    }

    [Fact]
    public void Run_is_stopped_while_a_gift_code_is_entered_and_its_rewards_are_shown()
    {
        hub.gameMode = GameMode.ProvingGrounds;
        var entry = SceneObject.Create("GiftCode").Add<ScreenOpener>();
        entry.template = "RedeemGiftCode";
        entry.Open();
        TestInput.Wait(1);
        Assert.Equal(0, Time.Scale);
        TestInput.Tap(Key.Escape);
        TestInput.Wait(1);
        Assert.Equal(1, Time.Scale);
        UI.RewardsClaimed(new() { itemRewards = [new() { itemId = 8, upgradeLevel = 1 }] });
        TestInput.Wait(1);
        Assert.Equal(0, Time.Scale);
        TestInput.Click(new Vector2(540, 300));
        TestInput.Wait(1);
        Assert.Equal(1, Time.Scale);
    }

    [Fact]
    public void Minimap_stays_visible_in_a_smaller_game_window()
    {
        Screen.Resize(1920, 1080);
        TestInput.Step();
        var map = Scene.FindAll<DraggableHandleWithPersist>(includeInactive: true).First();
        map.Object.Active = true;
        map.target!.AnchoredPosition = new(2300, -500);
        Screen.Resize(1080, 1920);
        TestInput.Step();
        Assert.InRange(map.target.ScreenArea.Max.X, 0, 1080);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Loading_screen_runs_its_action_and_disappears(bool isGameStopped)
    {
        Time.Stopped.Set(this, isGameStopped);
        double started = Time.RealNow, acted = 0;
        var screen = UI.Loading(() => acted = Time.RealNow - started, overrideTip: null);
        var indefinite = UI.Loading(invokeOnComplete: null);
        indefinite.isIndefinite = true;
        UI.Run(indefinite.Started());
        TestInput.Wait(1.05);
        Assert.InRange(acted, 0.3, 0.34);
        Assert.True(screen.Alive());
        TestInput.Wait(0.15);
        Assert.False(screen.Alive());
        Assert.True(indefinite.Alive());
        indefinite.LoadingFinish();
        indefinite.LoadingFinish();
        TestInput.Wait(0.7);
        Assert.False(indefinite.Alive());
    }

    [Fact]
    public void Stopping_the_game_does_not_stop_the_loading_screen()
    {
        var screen = UI.Loading(static () => { });
        TestInput.Wait(0.6);
        Time.Stopped.Set(this, true);
        TestInput.Wait(0.6);
        Assert.False(screen.Alive());
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Long_text_in_a_bubble_stays_until_it_can_be_read_or_the_player_clicks(bool clicks)
    {
        UI.BubbleNotification(UI.OverlayCanvasRect, "One two three four five six seven eight nine ten");
        var bubble = UI.OverlayCanvasRect.GetInChildren<BubbleNotificationController>()!;
        TestInput.Wait(0.5);
        if (clicks)
            TestInput.Click(new Vector2(10, 10));
        TestInput.Wait(1.5);
        Assert.Equal(!clicks, bubble.Alive());
        TestInput.Wait(1.5);
        Assert.False(bubble.Alive());
    }

    [Theory]
    [InlineData(44, 190)]
    [InlineData(-1, 150)]
    public void Long_text_in_a_bubble_breaks_at_a_space(int space, int height)
    {
        string text = new('x', 60);
        if (space > 0)
            text = text[..space] + " " + text[(space + 1)..];
        UI.BubbleNotification(UI.showMenuButton.Transform, text, offset: new(10, 30, 5));
        var bubble = UI.OverlayCanvasRect.GetInChildren<BubbleNotificationController>()!;
        Assert.Equal((height, space > 0, new Vector3(-10, -30, 0)), (bubble.bubbleRectSizeY, bubble.text.Text.Contains('\n'), bubble.offset));
        TestInput.Wait(0.6);
        // The target is in the corner, but the bubble must stay inside the screen.
        var area = bubble.bg.Rect.ScreenArea;
        Assert.True(space < 0 || area.X + area.Width <= Screen.Width, area.ToString());
    }

    [Fact]
    public void Screen_edges_flash_at_most_three_times_per_second()
    {
        int flashes = 0;
        bool isLit = false;
        for (int hit = 0; hit < 10; hit++)
        {
            UI.Pulse(Color.Red);
            for (double end = Time.Now + 0.1; Time.Now < end;)
            {
                TestInput.Step();
                bool wasLit = isLit;
                isLit = UI.feedBackVignette.Alpha > 0.4f;
                flashes += isLit && !wasLit ? 1 : 0;
            }
        }
        Assert.InRange(flashes, 1, 3);
    }

    [Fact]
    public void Notification_feed_merges_gains_and_keeps_twelve_lines()
    {
        var rows = UI.notificationFeedController!._feedRect;
        List<string> Lines() =>
            [.. rows.GetAllInChildren<NotificationFeedMessageController>().Where(r => !r.Object.IsBeingDestroyed).Select(r => ST.StripColorTags(r.tmp.Text))];

        UI.AddNotification(CurrencyType.Gold, 10, NotificationType.Currency);
        UI.AddNotification("Found a chest", NotificationType.General);
        TestInput.Wait(5);
        UI.AddNotification(CurrencyType.Gold, 20, NotificationType.Currency);
        TestInput.Wait(4);
        Assert.Equal(["+ 30 Gold"], Lines());

        for (int i = 0; i < 12; i++)
            UI.AddNotification($"Line {i}", NotificationType.System);
        Assert.Equal((12, "Line 0"), (Lines().Count, Lines()[0]));
        // The line with the earlier gains has been removed, so the new line starts from zero.
        UI.AddNotification(CurrencyType.Gold, 5, NotificationType.Currency);
        Assert.Equal("+ 5 Gold", Lines()[^1]);

        UI.ClearNotifications();
        hub.playerLevelController.playerLevel = 3;
        SaveManager.options.showNotificationFeedMessages = false;
        UI.AddNotification("Too early", NotificationType.General);
        UI.AddNotification("Always", NotificationType.System);
        Assert.Equal(["Always"], Lines());
    }

    [Fact]
    public void Notification_feed_omits_gains_that_an_open_window_shows()
    {
        UI.windows.Set(this, true);
        var line = Templates.Get("PurposeSign")!.Instantiate(UI.OverlayCanvasRect);
        TestInput.Step();
        UI.AddNotification(CurrencyType.Gold, 10, NotificationType.Currency);
        Assert.Empty(Scene.FindAll<NotificationFeedMessageController>());
        line.DestroyNow();
        UI.AddNotification(CurrencyType.Gold, 10, NotificationType.Currency);
        Assert.Single(Scene.FindAll<NotificationFeedMessageController>());
    }

    [Fact]
    public void Menu_returns_after_six_idle_seconds()
    {
        var modes = new List<UiMode>();
        UI.OnPlayUiStateChange += modes.Add;
        var hero = TestGame.AddHero(hub);
        hero.Object.GetOrAdd<Body>();
        hub.gameState = GameState.InGame;
        // He has left this enemy far behind, for example because he was revived elsewhere.
        var enemy = TestGame.AddEnemy(new(60, 0, 0));
        enemy.InCombat(hero, alsopullCloseEnemies: false);
        enemy.Object.Active = false;
        UI.questUiOpen = true;
        GameLoop.Step(0.1);
        UI.UIPlayMode();
        UI.questUiOpen = false;
        for (int i = 0; i < 59; i++)
            GameLoop.Step(0.1);
        Assert.Equal([UiMode.Game], modes);
        GameLoop.Step(0.2);
        Assert.Equal([UiMode.Game, UiMode.Menu], modes);
        Assert.False(UI.showMenuButton.Object.Active);
    }

    [Fact]
    public void Menu_button_is_only_shown_in_game_modes_with_a_menu()
    {
        TestGame.AddHero(hub);
        UI.UIPlayMode();
        Assert.True(UI.showMenuButton.Object.Active);
        hub.SwitchGameMode(GameMode.Labyrinth);
        Assert.False(UI.showMenuButton.Object.Active);
        hub.SwitchGameMode(GameMode.OpenWorld);
        Assert.True(UI.showMenuButton.Object.Active);
    }

    [Fact]
    public void Menu_opened_in_a_fight_stays_until_it_is_closed_or_the_hero_moves()
    {
        var hero = TestGame.AddHero(hub);
        var body = hero.Object.GetOrAdd<Body>();
        hub.gameState = GameState.InGame;
        var weapon = SceneObject.Create("Weapon", hero.Transform).Add<DefaultWeaponScriptTemplate>();
        weapon.attackRoutine = weapon.Run(Attack());
        hero.activeWeapons.Add(weapon);
        GameLoop.Step(0.1);
        Assert.Equal(UiMode.Game, UI.currentUiMode);

        UI.OnShowMenuButtonPressed();
        GameLoop.Step(0.1);
        Assert.Equal(UiMode.Menu, UI.currentUiMode);

        UI.UIPlayMode();
        TestInput.Wait(7);
        Assert.Equal(UiMode.Game, UI.currentUiMode);

        UI.OnShowMenuButtonPressed();
        body.IsKinematic = false;
        body.Velocity = new(4, 0, 0);
        GameLoop.Step(0.1);
        Assert.Equal(UiMode.Game, UI.currentUiMode);

        static System.Collections.IEnumerator Attack()
        {
            while (true)
                yield return null;
        }
    }

    [Theory]
    [InlineData(1080, 2400, ScreenType.SixPointFive, 1)]
    [InlineData(1080, 1920, ScreenType.FivePointFive, 1)]
    [InlineData(1080, 2520, ScreenType.Sony1V, 0.75f)]
    public void Canvases_adapt_to_the_shape_of_the_window(int width, int height, ScreenType type, float match)
    {
        Screen.Resize(width, height);
        UI.CanvasScaleSet = false;
        UI.UpdateCanvasScaler();
        Assert.Equal((type, match), (UI.activeDeviceScreenType, UI.OverlayCanvasRect.Get<Canvas>()!.Match));
        Screen.Resize(1080, 1920);
    }

    [Fact]
    public void Image_shows_the_last_requested_sprite()
    {
        var image = SceneObject.Create("Image", UI.MainCanvasRect, typeof(RectTransform)).Add<Image>();
        var destroyed = SceneObject.Create("Gone", UI.MainCanvasRect, typeof(RectTransform)).Add<Image>();
        UI.SetSpriteAsync(image, "Gem");
        UI.SetSpriteAsync(image, "Star");
        UI.SetSpriteAsync(destroyed, "Gem");
        Assert.Same(UI.transparentPlaceholder, image.Sprite);
        destroyed.Object.DestroyNow();
        for (int i = 0; i < 4; i++)
            GameLoop.Step(0.1);
        Assert.Same(Sprite.Icon("Star"), image.Sprite);
        // A sprite that has already been loaded appears immediately. An unknown key makes the image transparent.
        UI.SetSpriteAsync(image, "Gem");
        Assert.Same(Sprite.Icon("Gem"), image.Sprite);
        UI.SetSpriteAsync(image, "no such picture");
        Assert.Same(UI.transparentPlaceholder, image.Sprite);
    }

    [Fact]
    public void Progress_ring_is_canceled_when_the_hero_walks_away()
    {
        var log = new List<string>();
        var walker = SceneObject.Create("Walker").Transform;
        void Begin(string name) => UI.RadialProgress(1, 0, Vector3.Zero, () => log.Add(name + " done"), walker, onCancel: () => log.Add(name + " over"));

        Begin("first");
        Begin("second");
        walker.Position = new(0, 50, 2.5f);
        TestInput.Wait(0.5);
        Assert.Equal(["first over"], log);
        walker.Position = new(0, 0, 2.6f);
        TestInput.Wait(0.1);
        Assert.Equal("second over", log[^1]);
        walker.Position = default;
        Begin("third");
        TestInput.Wait(1.2);
        Assert.Equal(["third done", "third over"], log[2..]);
    }

    [Theory]
    [InlineData(CurrencyType.Gem, 19, false, 1)]
    [InlineData(CurrencyType.Gem, 1000, false, 25)]
    [InlineData(CurrencyType.Gold, 1000, false, 5)]
    [InlineData(CurrencyType.Gold, 1000, true, 0)]
    [InlineData(CurrencyType.Gold, 100_000, true, 4)]
    [InlineData(CurrencyType.Stone, 12, false, 2)]
    [InlineData(CurrencyType.Stone, 0, false, 0)]
    public void Number_of_flying_icons_depends_on_the_amount(CurrencyType type, long amount, bool inVault, int icons)
    {
        hub.gameMode = inVault ? GameMode.EternalRift : GameMode.OpenWorld;
        hub.eternalRiftController.inVaultFloor = inVault;
        UI.CurrencyAnimation(type, new(500, 500, 0), amount);
        int Flying() => UI.OverlayCanvasRect.Children.Count(c => c.Object.Name == "FlyingCurrency");
        Assert.Equal(icons, Flying());
        TestInput.Wait(3);
        Assert.Equal(0, Flying());
    }
}
