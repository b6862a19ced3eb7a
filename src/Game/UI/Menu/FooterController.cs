using System.Numerics;
using static Game.GameProgressConfig.PlayerLevelingSettings;

namespace Game;

/// <summary>The bar at the bottom with five tabs, each with its own page. This file switches between the tabs.</summary>
public partial class FooterController : Component
{
    /// <summary>Indices of the tabs, from left to right.</summary>
    internal const int Shop = 0, Hero = 1, World = 2, Mastery = 3, Guild = 4;

    private const int MasteryQuest = 2;
    private const float uiTransitionDuration = 0.25f;
    private const float HiddenHeight = -72;

    /// <summary>Width in wide game windows while no page is open. Leaves space for the buttons in the lower corners.</summary>
    private const float WidthOverWorld = 900;

    public NavigationTab[] navigationTabs = [];

    /// <summary>Blocks clicks for a moment after each change of tabs.</summary>
    public SceneObject raycastBlocker = null!;

    /// <summary>Index of the open tab, or -1 if none has been opened yet.</summary>
    [NotAuthored] public int activeTabIndex = -1;

    /// <summary>The page of the open tab.</summary>
    [NotAuthored] public SceneObject? activeTabUi;

    /// <summary>Whether a page is sliding in or the bar is hidden.</summary>
    [NotAuthored] public bool inTransition;
    [NotAuthored] public bool ready;

    /// <summary>Whether the next <see cref="Hide"/> or <see cref="Show"/> leaves the button of the open tab as it is.</summary>
    [NotAuthored] public bool hideCantSetSelect;

    /// <summary>Index of the tab to return to from the guild window, or -1 for the world tab.</summary>
    [NotAuthored] public int tabIndexBeforeClan = -1;

    private Tween fog;

    private static GameplayManager Hub => ST.GameplayManager;

    private static UIManager UI => ST.UIManager;

    /// <summary>A tab and its page.</summary>
    [Authored]
    public class NavigationTab
    {
        public NavigationTabButton tab = null!;
        public SceneObject tabUiPrefab = null!;
        [NotAuthored] public SceneObject? tabUiInstance;
    }

    protected override void FirstFrame() => this.WhenHeroIsHere(HeroSpawnOrder.Screens, StartUp);

    private void StartUp()
    {
        foreach (var tab in navigationTabs)
            tab.tab.RedBadgeActive(false);
        SetUpNavigationTabs();
        this.CallAfter(UpdateFooterBadges, 0.5f);
        SubscribeForBadges();
    }

    private void SetUpNavigationTabs()
    {
        for (int i = 0; i < navigationTabs.Length; i++)
        {
            var tab = navigationTabs[i];
            tab.tab.button.Click.Add(() => SelectNavigationTab(tab, skipAnimation: false));
            if (tab.tabUiInstance is null)
            {
                tab.tabUiInstance = tab.tabUiPrefab.Instantiate(i == Hero ? UI.MainCanvasRect3D : UI.MainCanvasRect);
                tab.tabUiInstance.Transform.SetAsLastSibling();
                tab.tabUiInstance.Active = false;
            }
            Register(i, tab.tabUiInstance);
            if (i == World)
            {
                SelectNavigationTab(tab, skipAnimation: true);
                // No tab may be selected while the bar is hidden. A selected tab is taller, so it would still be visible.
                if (UI.uiHidden)
                    tab.tab.SetNotSelected(skipAnimation: true);
            }
            else if (IsOpen(i))
                tab.tab.SetNotSelected(skipAnimation: true);
            else
                tab.tab.SetLocked();
        }
        Hub.playerLevelController.OnPlayerLevelUp += OnPlayerLevelUp;
        ST.QuestManager.OnQuestComplete += OnQuestComplete;
        ready = true;
    }

    private static void Register(int index, SceneObject screen)
    {
        switch (index)
        {
            case Shop:
                UI.ShopTab = screen.Get<ShopTab>();
                break;
            case Hero:
                UI.HeroTab = screen.Get<HeroTab>();
                break;
            case World:
                UI.WorldTab = screen.Get<WorldTab>();
                break;
            case Mastery:
                UI.MasteryTab = screen.Get<MasteryTab>();
                break;
            case Guild:
                UI.EmptyClanTab = screen;
                break;
        }
    }

    private static bool IsOpen(int index) => index switch
    {
        Shop => Hub.playerLevelController.playerLevel >= SHOP_ENABLE_AFTER_LEVEL,
        Mastery => ST.QuestManager.IsQuestCompleted(MasteryQuest),
        Guild => Hub.playerLevelController.playerLevel >= CLAN_TAB_ENABLE_AFTER_LEVEL,
        _ => true,
    };

    public void OnPlayerLevelUp(int newLevel)
    {
        foreach (int index in new[] { Shop, Guild })
            if (index != activeTabIndex && IsOpen(index))
                navigationTabs[index].tab.SetNotSelected(skipAnimation: false);
        CheckForShopTabRedBadge();
    }

    public void OnQuestComplete(Quest quest)
    {
        if (quest.id != MasteryQuest)
            return;
        ST.QuestManager.OnQuestComplete -= OnQuestComplete;
        navigationTabs[Mastery].tab.SetNotSelected(skipAnimation: false);
    }

    protected override void Frame()
    {
        if (ST.Hero is { } player && activeTabIndex >= 0)
            player.disabledByUi = activeTabIndex != World;
    }

    public void RedirectToShop()
    {
        if (activeTabIndex != Shop)
            Select(Shop);
    }

    public void RedirectToHeroTab() => Select(Hero);

    public void RedirectToMasteries() => Select(Mastery);

    public void RedirectToGameplay() => Select(World);

    public void RedirectToWorldTab(bool skipAnimation) => Select(World, skipAnimation);

    /// <summary>Returns to the tab that was open before the guild window.</summary>
    public void BackFromClanPanel()
    {
        int previousTab = tabIndexBeforeClan == -1 ? World : tabIndexBeforeClan;
        tabIndexBeforeClan = -1;
        Select(previousTab);
    }

    private void Select(int index, bool skipAnimation = false) => SelectNavigationTab(navigationTabs[index], skipAnimation);

    public void SelectNavigationTab(NavigationTab navigationTab, bool skipAnimation)
    {
        int index = Array.IndexOf(navigationTabs, navigationTab);
        bool isBossFight = Hub.IsInBossFight();
        if (isBossFight && index != World)
        {
            Bubble(navigationTab, ST.Text("disabled_during_boss_fight"));
            return;
        }
        if (ready && UI.uiHidden && !isBossFight)
            UI.OnShowMenuButtonPressed();
        // Ignore clicks while another page slides in. During startup the first tab must always open.
        if (inTransition && ready)
            return;
        if (navigationTab.tab.state == NavigationTabButton.State.Locked)
        {
            ExplainLock(navigationTab, index);
            return;
        }
        UI.headerController.OrNull()?.ShowHeader();
        // Close the guild window if one of its buttons has opened this tab. Otherwise it would cover the page.
        if (index != Guild && UI.activeGuildMenu.Alive())
        {
            tabIndexBeforeClan = -1;
            UI.CloseGuildMenu();
        }
        if (index == activeTabIndex)
        {
            if (index == World)
                return;
            // A click on the tab that is already open returns to the world.
            Select(World);
            BackToPlay();
            return;
        }
        if (index == Guild)
            OpenGuild();
        if (index == World && activeTabIndex != -1)
        {
            BackToPlay();
            this.CallAfter(
                () =>
                {
                    if (UI.uiHidden)
                        navigationTab.tab.SetNotSelected(skipAnimation: true);
                },
                0.01f);
        }
        // Hide the banner with the region's name, which would cover the page.
        if (index != World)
            Hub.regionController.OrNull()?.HideRegionNotification();
        if (index == Mastery)
            UI.headerController.OrNull()?.HideHeader();
        PrepareCanvases(index);
        Slide(navigationTab, index, skipAnimation);
        if (index switch { Shop => "ShopTab", Hero => "HeroTabOpen", Mastery => "MasteryTabOpen", Guild => "MissionsTab", _ => null } is { } sound)
            Play(sound);
        activeTabIndex = index;
        // Show the hero tab's reminder again if the player has left that tab without equipping or using the item.
        CheckForHeroTabRedBadge(CurrencyType.None, 0, 0);
        navigationTab.tab.SetSelected(skipAnimation);
        UI.OnFooterTabSelected.Raise(index);
        if (Hub.gameMode != GameMode.OpenWorld && !skipAnimation)
            MoveFog(index == World);
        raycastBlocker.Active = true;
        this.CallAfter(() => raycastBlocker.Active = false, 0.2f, isTimeScaleDependent: false);
    }

    private static void ExplainLock(NavigationTab tab, int index)
    {
        int level = index switch
        {
            Shop => SHOP_ENABLE_AFTER_LEVEL,
            Mastery => MASTERY_TAB_ENABLE_AFTER_LEVEL,
            Guild => CLAN_TAB_ENABLE_AFTER_LEVEL,
            _ => 0,
        };
        if (level > 0)
            Bubble(tab, ST.Text("unlock_at_level_x", level));
    }

    private void OpenGuild()
    {
        Play("MissionsTab");
        Play("ClickSound");
        Play("ButtonPositive");
        UI.OpenClanPanel();
        if (activeTabIndex != -1)
            tabIndexBeforeClan = activeTabIndex;
    }

    public void BackToPlay()
    {
        // UIPlayMode calls Hide, which normally deselects the open tab. While a page is closing, Slide does this instead.
        hideCantSetSelect = !UI.uiHidden && activeTabIndex != World;
        UI.UIPlayMode();
        // Restart the delay after which the menu appears again.
        UI.timeSinceStoppedMoving = 0;
    }

    private static void PrepareCanvases(int index)
    {
        bool isPlaying = Hub.gameState == GameState.InGame;
        if (index == World)
        {
            if (isPlaying)
                ST.AudioManager.UnpauseAll();
            UI.FadeInMainMenuElements();
            UI.Behind3DCanvas.Object.Active = true;
            UI.MainMenuView.OrNull()?.FadeInGroups();
            return;
        }
        if (isPlaying)
            ST.AudioManager.StopAllSfxAndPauseMusic();
        UI.MainMenuView.OrNull()?.FadeOutSides();
        UI.Behind3DCanvas.Object.Active = false;
    }

    /// <summary>Slides the page of the open tab out and the next one in. The new page comes from the side its tab is on.</summary>
    private void Slide(NavigationTab next, int index, bool skipAnimation)
    {
        float width = UI.GetSize().X, offset = index < activeTabIndex ? width : -width;
        if (activeTabIndex >= 0)
        {
            navigationTabs[activeTabIndex].tab.SetNotSelected(skipAnimation);
            var old = activeTabUi!;
            if (skipAnimation)
                old.Active = false;
            else
            {
                old.GetAllInChildren<BesidePage>().ForEach(static sides => sides.HideSides());
                Play("ClickSound");
                ST.AudioManager.PlaySound(activeTabIndex < index ? "ButtonPositive" : "ButtonNegative", isForced: true);
                ((RectTransform)old.Transform).TweenAnchoredX(offset, uiTransitionDuration).Ease(Ease.OutQuad).OnEnd(() => old.Active = false);
            }
        }
        activeTabUi = next.tabUiInstance!;
        activeTabUi.Active = true;
        var rect = (RectTransform)activeTabUi.Transform;
        // The page may still be sliding out. It would then be hidden at the end.
        Tweens.Stop(rect);
        if (skipAnimation)
        {
            rect.AnchoredPosition = rect.AnchoredPosition with { X = 0 };
            return;
        }
        inTransition = true;
        activeTabUi.GetAllInChildren<BesidePage>().ForEach(static sides => sides.FadeIn(uiTransitionDuration));
        rect.TweenAnchoredX(0, uiTransitionDuration).From(-offset).Ease(Ease.OutQuad).OnEnd(() => inTransition = false);
    }

    /// <summary>Moves the fog farther away while a page is open. Only needed in game modes.</summary>
    private void MoveFog(bool isWorld)
    {
        if (SceneLook.Current is not { } look)
            return;
        fog.Stop();
        fog = look.TweenFog(isWorld ? new(75, 95) : new(140, 145), 0.4).Ease(Ease.Linear);
    }

    private static void Play(string sound) => ST.AudioManager.PlaySound(sound);

    private static void Bubble(NavigationTab over, string text) =>
        UI.BubbleNotification(over.tab.Transform, text, offset: Vector3.Zero);

    /// <param name="width">Width of the open page in a wide game window, or 0 if no page is open.</param>
    /// <param name="height">Height that the open page needs, or 0 if it fits any height.</param>
    internal void FitTo(float width, float height)
    {
        var parent = (RectTransform)Transform.Parent!;
        parent.Opened = width > 0 ? width / parent.LocalScale.X : WidthOverWorld;
        parent.NeededHeight = height;
    }

    /// <summary>Slides the bar out of the game window for play mode.</summary>
    public void Hide()
    {
        inTransition = true;
        ((RectTransform)Transform).TweenAnchoredY(HiddenHeight, 0.4);
        UpdateOpenTab(static tab => tab.SetNotSelected(skipAnimation: false));
    }

    public void Show()
    {
        inTransition = false;
        ((RectTransform)Transform).TweenAnchoredY(0, 0.4);
        UpdateOpenTab(static tab => tab.SetSelected(skipAnimation: false));
    }

    private void UpdateOpenTab(Action<NavigationTabButton> look)
    {
        if (!hideCantSetSelect && activeTabIndex >= 0)
            look(navigationTabs[activeTabIndex].tab);
        hideCantSetSelect = false;
    }
}
