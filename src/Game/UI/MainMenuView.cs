namespace Game;

/// <summary>The start button, the buttons at the sides of the main menu, the quick change of loadouts and the prestige ribbon.</summary>
public partial class MainMenuView : Component
{
    public Button? startButton;

    /// <summary>What the start menu shows over its scenery.</summary>
    public SceneObject? startBg;

    /// <summary>The buttons at the sides wait for it.</summary>
    [NotAuthored] public bool startButtonClicked;

    /// <summary>Before play: the start button over the scenery.</summary>
    public void ShowStart()
    {
        startButton.OrNull()?.Object.Active = true;
        startBg.OrNull()?.Active = true;
    }

    protected override void Created() => startButton.OrNull()?.Click.Add(() => StartButtonOnClick(false));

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
        ST.GameplayManager.SetupGame();
        ST.GameplayManager.StartGame();
    }

    private static void StartCustomization()
    {
        ST.GameplayManager.SetupGame();
        ST.GameplayManager.initiateStartGameAfterCustomization = true;
        ST.GameplayManager.StartCustomization();
    }

    /// <summary>Builds missing buttons and looks again which show and which are locked.</summary>
    [NotBuilt]
    public void InitializeOrUpdateMainMenuButtons() => NotBuilt.Report();

    [NotBuilt]
    public void UpdateBadges() => NotBuilt.Report();

    /// <summary>Looks again whether the button for the quick change of loadouts is shown.</summary>
    [NotBuilt]
    public void ShouldShowQuickSwapButton() => NotBuilt.Report();

    [NotBuilt]
    public void Refresh() => NotBuilt.Report();

    [NotBuilt]
    public void RefreshSpecificBadge(MenuButtonType type) => NotBuilt.Report();

    [NotBuilt]
    public void FadeInGroups() => NotBuilt.Report();

    [NotBuilt]
    public void OnButtonTypeClicked(MenuButtonType buttonType) => NotBuilt.Report();

    [NotBuilt]
    public void UpdateSeasonalEventButtons() => NotBuilt.Report();

    [NotBuilt]
    public void UpdateSeasonalEventRedBadges() => NotBuilt.Report();

    [NotBuilt]
    public void UpdatePrestigeBanner() => NotBuilt.Report();

    /// <summary>The game has come so far that the menu offers it.</summary>
    [NotBuilt]
    public bool IsRequirementsMetForButton(MenuButtonType type)
    {
        NotBuilt.Report();
        return false;
    }
}
