using System.Numerics;
using static Game.GameProgressConfig.PlayerLevelingSettings;

namespace Game;

/// <summary>The bar with the five tabs at the bottom, each with a screen of its own. One file a concern; this one changes tabs.</summary>
public partial class FooterController : Component
{
    /// <summary>The places of the tabs, from the left.</summary>
    internal const int Shop = 0, Hero = 1, World = 2, Mastery = 3, Guild = 4;

    private const int MasteryQuest = 2;
    private const float uiTransitionDuration = 0.25f;
    private const float HiddenHeight = -72;

    /// <summary>In a wide window it leaves the corners over the world free, where buttons of play stand.</summary>
    private const float WidthOverWorld = 900;

    public NavigationTab[] navigationTabs = [];

    /// <summary>Shown for a moment after each change.</summary>
    public SceneObject raycastBlocker = null!;

    /// <summary>-1 before the first choice.</summary>
    [NotAuthored] public int activeTabIndex = -1;

    /// <summary>The screen of the open tab.</summary>
    [NotAuthored] public SceneObject? activeTabUi;

    /// <summary>While a screen slides in, and while the bar is hidden.</summary>
    [NotAuthored] public bool inTransition;
    [NotAuthored] public bool ready;

    /// <summary>The next hiding or showing of the bar leaves the open tab's button as it is.</summary>
    [NotAuthored] public bool hideCantSetSelect;

    /// <summary>Where leaving the guild's window leads back to; -1 is the world.</summary>
    [NotAuthored] public int tabIndexBeforeClan = -1;

    private Tween fog;

    private static GameplayManager Hub => ST.GameplayManager;

    private static UIManager UI => ST.UIManager;

    /// <summary>A tab of the bar with its screen.</summary>
    [Authored]
    public class NavigationTab
    {
        public NavigationTabButton tab = null!;
        public SceneObject tabUiPrefab = null!;
        [NotAuthored] public SceneObject? tabUiInstance;
    }

    protected override void Started() => this.WhenHeroIsHere(HeroStep.Screens, StartUp);

    private void StartUp()
    {
        foreach (var tab in navigationTabs)
            tab.tab.RedBadgeActive(false);
        SetUpNavigationTabs();
        this.CallAfter(UpdateFooterBadges, 0.5f);
        ListenForBadges();
    }

    private void SetUpNavigationTabs()
    {
        for (int i = 0; i < navigationTabs.Length; i++)
        {
            var tab = navigationTabs[i];
            tab.tab.button.Click.Add(() => SelectNavigationTab(tab, false));
            if (tab.tabUiInstance is null)
            {
                tab.tabUiInstance = tab.tabUiPrefab.Instantiate(i == Hero ? UI.MainCanvasRect3D : UI.MainCanvasRect);
                tab.tabUiInstance.Transform.SetAsLastSibling();
                tab.tabUiInstance.Active = false;
            }
            Register(i, tab.tabUiInstance);
            if (i == World)
            {
                SelectNavigationTab(tab, true);
                // A chosen tab would look out from below.
                if (UI.uiHidden)
                    tab.tab.SetNotSelected(true);
            }
            else if (IsOpen(i))
                tab.tab.SetNotSelected(true);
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
                navigationTabs[index].tab.SetNotSelected(false);
        CheckForShopTabRedBadge();
    }

    public void OnQuestComplete(Quest quest)
    {
        if (quest.id != MasteryQuest)
            return;
        ST.QuestManager.OnQuestComplete -= OnQuestComplete;
        navigationTabs[Mastery].tab.SetNotSelected(false);
    }

    protected override void Frame()
    {
        if (ST.Hero is { } player && activeTabIndex >= 0)
            player.disabledByUi = activeTabIndex != World;
    }

    // Ways to a tab.

    public void RedirectToShop()
    {
        if (activeTabIndex != Shop)
            Select(Shop);
    }

    public void RedirectToHeroTab() => Select(Hero);

    public void RedirectToMasteries() => Select(Mastery);

    public void RedirectToGameplay() => Select(World);

    public void RedirectToWorldTab(bool skipAnimation) => Select(World, skipAnimation);

    /// <summary>The guild's window has closed.</summary>
    public void BackFromClanPanel()
    {
        int back = tabIndexBeforeClan == -1 ? World : tabIndexBeforeClan;
        tabIndexBeforeClan = -1;
        Select(back);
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
        // No other tab while one slides in, except for the very first choice.
        if (inTransition && ready)
            return;
        if (navigationTab.tab.state == NavigationTabButton.State.Locked)
        {
            ExplainLock(navigationTab, index);
            return;
        }
        UI.headerController.OrNull()?.ShowHeader();
        // It would lie over the page to which a button of its own has led.
        if (index != Guild && UI.activeGuildMenu.Alive())
        {
            tabIndexBeforeClan = -1;
            UI.CloseGuildMenu();
        }
        if (index == activeTabIndex)
        {
            if (index == World)
                return;
            // A second touch leads back into play.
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
                        navigationTab.tab.SetNotSelected(true);
                },
                0.01f);
        }
        // Pages lie below the banners of the land.
        if (index != World)
            Hub.regionController.OrNull()?.HideRegionNotification();
        if (index == Mastery)
            UI.headerController.OrNull()?.HideHeader();
        PrepareCanvases(index);
        Slide(navigationTab, index, skipAnimation);
        if (index switch { Shop => "ShopTab", Hero => "HeroTabOpen", Mastery => "MasteryTabOpen", Guild => "MissionsTab", _ => null } is { } sound)
            Play(sound);
        activeTabIndex = index;
        // Who has only looked into the bag is reminded again.
        CheckForHeroTabRedBadge(CurrencyType.None, 0, 0);
        navigationTab.tab.SetSelected(skipAnimation);
        UI.OnFooterTabSelected?.Invoke(index);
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
        // For the hiding that follows: the button of a page that is being left sinks by itself.
        hideCantSetSelect = !UI.uiHidden && activeTabIndex != World;
        UI.UIPlayMode();
        // Play has just begun: the menu waits its time.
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
        UI.Enable3dUI(true);
        UI.MainMenuView.OrNull()?.FadeOutSides();
        UI.Behind3DCanvas.Object.Active = false;
    }

    /// <summary>The new screen comes from the side on which its tab stands.</summary>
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
                old.GetAllInChildren<BesidePage>().ForEach(static sides => sides.MakeWay());
                Play("ClickSound");
                ST.AudioManager.PlaySound(activeTabIndex < index ? "ButtonPositive" : "ButtonNegative", isForced: true);
                ((RectTransform)old.Transform).TweenAnchoredX(offset, uiTransitionDuration).Ease(Ease.OutQuad).OnEnd(() =>
                {
                    if (index == World)
                        UI.Enable3dUI(false);
                    old.Active = false;
                });
            }
        }
        activeTabUi = next.tabUiInstance!;
        activeTabUi.Active = true;
        var rect = (RectTransform)activeTabUi.Transform;
        if (skipAnimation)
        {
            rect.AnchoredPosition = rect.AnchoredPosition with { X = 0 };
            return;
        }
        inTransition = true;
        activeTabUi.GetAllInChildren<BesidePage>().ForEach(static sides => sides.FadeIn(uiTransitionDuration));
        rect.TweenAnchoredX(0, uiTransitionDuration).From(-offset).Ease(Ease.OutQuad).OnEnd(() => inTransition = false);
    }

    /// <summary>In the modes the haze gives way to the screens.</summary>
    private void MoveFog(bool isWorld)
    {
        if (SceneLook.Current is not { } look)
            return;
        fog.Stop();
        fog = look.TweenFog(isWorld ? new(75, 95) : new(140, 145), 0.4).Ease(Ease.Linear);
    }

    private static void Play(string sound) => ST.AudioManager.PlaySound(sound);

    private static void Bubble(NavigationTab over, string text) =>
        UI.BubbleNotification(over.tab.Transform, text, targetType: TutorialTargetType.RectTransformSSOverlay, offset: Vector3.Zero);

    // The bar itself.

    /// <param name="width">Of the page in a wide window; 0 = none is open.</param>
    /// <param name="height">For which the page was drawn; 0 = for any.</param>
    internal void FitTo(float width, float height)
    {
        var corner = (RectTransform)Transform.Parent!;
        (corner.Opened, corner.NeededHeight) = (width > 0 ? width / corner.LocalScale.X : WidthOverWorld, height);
    }

    /// <summary>Play mode: the bar slides away.</summary>
    public void Hide()
    {
        inTransition = true;
        ((RectTransform)Transform).TweenAnchoredY(HiddenHeight, 0.4);
        ShowChoice(static tab => tab.SetNotSelected(false));
    }

    public void Show()
    {
        inTransition = false;
        ((RectTransform)Transform).TweenAnchoredY(0, 0.4);
        ShowChoice(static tab => tab.SetSelected(false));
    }

    private void ShowChoice(Action<NavigationTabButton> look)
    {
        if (!hideCantSetSelect && activeTabIndex >= 0)
            look(navigationTabs[activeTabIndex].tab);
        hideCantSetSelect = false;
    }
}
