using System.Numerics;

namespace Game;

/// <summary>The main menu: the start button, the buttons at both sides, the button that switches loadouts, and the prestige ribbon.</summary>
public partial class MainMenuView : Component
{
    private const float SlideTime = 0.35f;

    /// <summary>Hero level from which the side buttons and the prestige ribbon are shown.</summary>
    public const int prestigeRibbonLevel = 7;

    public MainMenuConfig config => Data.Single<MainMenuConfig>();

    public RectTransform leftSideButtonGroup = null!;
    public RectTransform rightSideButtonGroup = null!;
    public CanvasGroup leftSideCanvasGroup = null!;
    public CanvasGroup rightSideCanvasGroup = null!;
    public RectTransform seasonalEventsButtonGroup = null!;
    public Button? startButton;

    /// <summary>Title and decoration of the start screen.</summary>
    public SceneObject? startBg;

    /// <summary>Whether the menu has been set up, which happens after the hero has spawned.</summary>
    [NotAuthored] public bool loaded;

    /// <summary>Whether the player has left the start screen. The side buttons are created afterward.</summary>
    [NotAuthored] public bool startButtonClicked;
    [NotAuthored] public bool isGroupsVisible = true;

    private Vector2 leftSideButtonGroupOriginalPosition, rightSideButtonGroupOriginalPosition, seasonalEventsButtonGroupOriginalPosition;

    private static GameplayManager Hub => ST.GameplayManager;

    private static bool HasMenu => Hub.playerLevelController.playerLevel >= prestigeRibbonLevel;

    /// <summary>Whether the game has started and there is no boss fight.</summary>
    private static bool IsMenuPossible => Hub.gameState == GameState.InGame && !Hub.IsInBossFight();

    /// <summary>Shows the start screen.</summary>
    public void ShowStart()
    {
        startButton.OrNull()?.Object.Active = true;
        startBg.OrNull()?.Active = true;
    }

    /// <summary>Leaves the start screen and starts the game. If the player hasn't customized the hero yet, that comes first.</summary>
    /// <param name="isSkip">Whether to skip the loading screen.</param>
    public void StartButtonOnClick(bool isSkip = false)
    {
        Action start = UIManager.IsCustomized ? StartPlay : StartCustomization;
        if (isSkip)
            start();
        else
            ST.UIManager.Loading(start, overrideTip: null);
        ST.CameraManager.MenuEffect();
        startButton.OrNull()?.Object.Destroy();
        startBg.OrNull()?.Destroy();
        ST.AudioManager.PlaySound("Button2");
        ST.UIManager.HideQuestPanel();
        startButtonClicked = true;
        InitializeOrUpdateMainMenuButtons();
        UpdateBadges();
    }

    private static void StartPlay()
    {
        ST.UIManager.CloseSelectionFlowMenu();
        Hub.SetupGame();
        Hub.StartGame();
    }

    private static void StartCustomization()
    {
        Hub.SetupGame();
        Hub.initiateStartGameAfterCustomization = true;
        Hub.StartCustomization();
    }

    protected override void Created()
    {
        startButton.OrNull()?.Click.Add(() => StartButtonOnClick(isSkip: false));
        quickSwapButton.Click.Add(QuickSwapLoadout);
        leftSideButtonGroupOriginalPosition = leftSideButtonGroup.AnchoredPosition;
        rightSideButtonGroupOriginalPosition = rightSideButtonGroup.AnchoredPosition;
        seasonalEventsButtonGroupOriginalPosition = seasonalEventsButtonGroup.AnchoredPosition;
    }

    protected override void FirstFrame() => this.WhenHeroIsHere(HeroSpawnOrder.Screens, StartUp);

    private void StartUp()
    {
        Connect();
        loaded = true;
        UpdateDailyBadges();
        this.WhenDayBegins(UpdateDailyBadges);
    }

    protected override void Activated()
    {
        if (!loaded)
            return;
        Connect();
        InitializeOrUpdateMainMenuButtons();
        UpdateBadges();
    }

    protected override void Frame()
    {
        if (!ST.GameplayManager.Alive())
            return;
        UpdateBadgesAfterWindow();
        ShowQuickSwapButton(ShouldShowQuickSwapButton());
        ShowPrestigeRibbon(loaded && isGroupsVisible && HasMenu && IsMenuPossible);
        if (!IsMenuPossible)
        {
            leftSideButtonGroup.Object.Active = rightSideButtonGroup.Object.Active = seasonalEventsButtonGroup.Object.Active = false;
            // The menu may have been open when the fight began.
            if (Hub.IsInBossFight())
                HideGroups();
            return;
        }
        leftSideButtonGroup.Object.Active = HasActiveChild(leftSideButtonGroup);
        rightSideButtonGroup.Object.Active = HasActiveChild(rightSideButtonGroup);
        seasonalEventsButtonGroup.Object.Active = Hub.seasonalEventsController.OrNull()?.anyEventActiveInSession == true
            && seasonalEventsButtonGroup.Children.Count >= 2;
        if (ST.UIManager.currentUiMode == UiMode.Game)
            HideGroups();
        else
            BringGroups();

        static bool HasActiveChild(Transform group)
        {
            foreach (var child in group.Children)
                if (child.Object.Active)
                    return true;
            return false;
        }
    }

    private void HideGroups()
    {
        if (!isGroupsVisible)
            return;
        isGroupsVisible = false;
        MoveSides(false);
        Hub.auraTrackerController.OrNull()?.Show();
    }

    private void BringGroups()
    {
        if (isGroupsVisible || Hub.player.OrNull() is not { } player || player.currentState == player.RailCarting)
            return;
        isGroupsVisible = true;
        Hub.auraTrackerController.OrNull()?.Hide();
        MoveSides(true);
        InitializeOrUpdateMainMenuButtons();
        UpdateBadges();
    }

    private void MoveSides(bool show)
    {
        Move(leftSideButtonGroup, leftSideCanvasGroup, leftSideButtonGroupOriginalPosition, -1);
        Move(rightSideButtonGroup, rightSideCanvasGroup, rightSideButtonGroupOriginalPosition, 1);
        // Also move this group if it is empty, because an event may begin while the menu is hidden.
        Move(seasonalEventsButtonGroup, seasonalEventsButtonGroup.Get<CanvasGroup>()!, seasonalEventsButtonGroupOriginalPosition, 1);

        void Move(RectTransform group, CanvasGroup look, Vector2 home, int outwards)
        {
            const float margin = 50;
            look.Interactable = look.BlocksTouches = show;
            Tweens.Stop(look);
            Tweens.Stop(group);
            look.TweenAlpha(show ? 1 : 0, SlideTime);
            group.TweenAnchoredX(show ? home.X : home.X + outwards * (group.Width + margin), SlideTime).Ease(show ? Ease.OutBack : Ease.InBack);
        }
    }

    /// <summary>Hides the side buttons while the page of another tab is open. Otherwise they would be visible next to it in a wide game window.</summary>
    public void FadeOutSides() => Get<CanvasGroup>()!.TweenAlpha(0, SlideTime);

    /// <summary>Shows the side buttons again when the world tab opens.</summary>
    public void FadeInGroups()
    {
        var all = Get<CanvasGroup>()!;
        Tweens.Stop(all);
        all.Alpha = 1;
        leftSideCanvasGroup.TweenAlpha(1, SlideTime).From(0);
        rightSideCanvasGroup.TweenAlpha(1, SlideTime).From(0);
    }
}
