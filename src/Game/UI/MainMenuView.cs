using System.Numerics;

namespace Game;

/// <summary>
/// The start button, the buttons at the sides of the main menu, the quick change of loadouts and the prestige ribbon.
/// One file a concern; this one starts play and shows the sides in menus only.
/// </summary>
public partial class MainMenuView : Component
{
    private const float SlideTime = 0.35f;

    /// <summary>The sides, their badges and the ribbon exist from this level on.</summary>
    public const int prestigeRibbonLevel = 7;

    public MainMenuConfig config => Data.Single<MainMenuConfig>();

    public RectTransform leftSideButtonGroup = null!;
    public RectTransform rightSideButtonGroup = null!;
    public CanvasGroup leftSideCanvasGroup = null!;
    public CanvasGroup rightSideCanvasGroup = null!;
    public RectTransform seasonalEventsButtonGroup = null!;
    public Button? startButton;

    /// <summary>What the start menu shows over its scenery.</summary>
    public SceneObject? startBg;

    /// <summary>The first frame's work is done.</summary>
    [NotAuthored] public bool loaded;

    /// <summary>The buttons at the sides wait for it.</summary>
    [NotAuthored] public bool startButtonClicked;
    [NotAuthored] public bool isGroupsVisible = true;

    private Vector2 leftSideButtonGroupOriginalPosition, rightSideButtonGroupOriginalPosition, seasonalEventsButtonGroupOriginalPosition;

    private static GameplayManager Hub => ST.GameplayManager;

    private static bool HasMenu => Hub.playerLevelController.playerLevel >= prestigeRibbonLevel;

    /// <summary>In play, and not in a boss fight.</summary>
    private static bool IsMenuPossible => Hub.gameState == GameState.InGame && !Hub.IsInBossFight();

    // The start of play.

    /// <summary>Before play: the start button over the scenery.</summary>
    public void ShowStart()
    {
        startButton.OrNull()?.Object.Active = true;
        startBg.OrNull()?.Active = true;
    }

    /// <summary>Leaves the start screen: to the world, or first to the mirror for somebody who has never chosen his looks.</summary>
    /// <param name="isSkip">At once, without a loading screen.</param>
    public void StartButtonOnClick(bool isSkip = false)
    {
        Action start = UIManager.IsCustomized ? StartPlay : StartCustomization;
        if (isSkip)
            start();
        else
            ST.UIManager.Loading(start, null);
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
        startButton.OrNull()?.Click.Add(() => StartButtonOnClick(false));
        leftSideButtonGroupOriginalPosition = leftSideButtonGroup.AnchoredPosition;
        rightSideButtonGroupOriginalPosition = rightSideButtonGroup.AnchoredPosition;
        seasonalEventsButtonGroupOriginalPosition = seasonalEventsButtonGroup.AnchoredPosition;
    }

    protected override void Started() => this.WhenHeroIsHere(HeroStep.Screens, StartUp);

    private void StartUp()
    {
        Connect();
        loaded = true;
        ShowGiftsOfDay();
        this.WhenDayBegins(ShowGiftsOfDay);
    }

    protected override void Activated()
    {
        if (!loaded)
            return;
        Connect();
        InitializeOrUpdateMainMenuButtons();
        UpdateBadges();
    }

    protected override void Deactivated() => Follow(false);

    // The sides.

    protected override void Frame()
    {
        if (!ST.GameplayManager.Alive())
            return;
        LookAgainAfterPage();
        ShowPrestigeRibbon(loaded && isGroupsVisible && HasMenu && IsMenuPossible);
        if (!IsMenuPossible)
        {
            leftSideButtonGroup.Object.Active = rightSideButtonGroup.Object.Active = seasonalEventsButtonGroup.Object.Active = false;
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
        ShouldShowQuickSwapButton();
        Hub.auraTrackerController.OrNull()?.Show();
    }

    private void BringGroups()
    {
        if (isGroupsVisible || Hub.player.OrNull() is not { } player || player.currentState == player.RailCarting)
            return;
        isGroupsVisible = true;
        Hub.auraTrackerController.OrNull()?.Hide();
        MoveSides(true);
        ShouldShowQuickSwapButton();
        InitializeOrUpdateMainMenuButtons();
        UpdateBadges();
    }

    private void MoveSides(bool show)
    {
        Move(leftSideButtonGroup, leftSideCanvasGroup, leftSideButtonGroupOriginalPosition, -1);
        Move(rightSideButtonGroup, rightSideCanvasGroup, rightSideButtonGroupOriginalPosition, 1);
        if (seasonalEventsButtonGroup.Object.Active)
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

    /// <summary>Another tab's page opens: in a wide window the buttons would stand beside it.</summary>
    public void FadeOutSides() => Get<CanvasGroup>()!.TweenAlpha(0, SlideTime);

    /// <summary>The world's tab is open again.</summary>
    public void FadeInGroups()
    {
        var all = Get<CanvasGroup>()!;
        Tweens.Stop(all);
        all.Alpha = 1;
        leftSideCanvasGroup.TweenAlpha(1, SlideTime).From(0);
        rightSideCanvasGroup.TweenAlpha(1, SlideTime).From(0);
    }
}
