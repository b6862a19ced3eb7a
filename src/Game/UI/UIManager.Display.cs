using System.Collections;
using System.Numerics;

namespace Game;

// Menu and play mode, the start screen, and the rules that switch between them.
public partial class UIManager
{
    /// <summary>The player level that opens the side buttons of the main menu.</summary>
    private const int MenuLevel = 7;

    /// <summary>Seconds without a reason for play mode until the menu comes back.</summary>
    private const float IdleTime = 6;
    private const float checkRedBadgeInterval = 1;

    /// <summary>The player has asked for the menu, maybe in the middle of a fight: it stays until he takes a step or closes it.</summary>
    private bool wantsMenu;

    /// <summary>True in play mode.</summary>
    [NotAuthored] public bool uiHidden;

    /// <summary>Menu buttons stand along the sides of the world.</summary>
    internal bool HasSideMenus => !uiHidden && ST.GameplayManager.playerLevelController.playerLevel >= MenuLevel;

    [NotAuthored] public UiMode currentUiMode;
    [NotAuthored] public float timeSinceStoppedMoving;
    [NotAuthored] public float checkRedBadgeTimer;

    public event Action<UiMode>? OnPlayUiStateChange;

    /// <summary>Without a footer there is nothing but the world.</summary>
    private bool IsOnWorldTab => !footer.Alive() || footer.activeTabIndex == FooterController.World;

    // The start.

    /// <summary>The hand-over at the start of the game; the hub runs it once the world has loaded.</summary>
    public new IEnumerator Started()
    {
        while (ST.Hero is null || footer.Alive() && !WorldTab.Alive())
            yield return null;
        OpenSelectionFlowMenu();
        // What shows through can be used.
        loading.BlocksTouches = false;
        loading.TweenAlpha(0, IsCustomized ? 0.25 : 5).From(1).OnEnd(() => loading.Object.Active = false);
    }

    /// <summary>Has chosen his looks.</summary>
    internal static bool IsCustomized => ST.SaveManager.playerAccountData.outfitData.initialCustomizationDone;

    /// <summary>Leaves the start button to the player; the first time the game begins by itself.</summary>
    public void OpenSelectionFlowMenu()
    {
        if (ST.SaveManager.GetSessionCount() == 0 || !IsCustomized)
        {
            MainMenuView.OrNull()?.StartButtonOnClick(true);
            UIPlayMode();
            return;
        }
        MainMenuView.OrNull()?.ShowStart();
        ShowJoystick(false);
        ShowBars(false);
        ST.CameraManager.SwitchToMenu();
        loading.Transform.SiblingIndex = 999;
    }

    public void CloseSelectionFlowMenu()
    {
        ShowJoystick(true);
        ShowBars(true);
        ST.CameraManager.SwitchToGame();
    }

    /// <summary>Header, footer and news leave the start screen to its scenery.</summary>
    private void ShowBars(bool show)
    {
        foreach (var canvas in new[] { HeaderCanvasRect, FooterCanvasRect })
            Show(canvas.Get<CanvasGroup>()!, show);
        notificationCanvasGroup.Alpha = show ? 1 : 0;
    }

    private void ShowJoystick(bool show)
    {
        if (joyStick.Alive())
            joyStick.Object.Active = show;
    }

    // The two modes.

    /// <summary>Play mode: the footer slides away, the quest tracker comes.</summary>
    public void UIPlayMode()
    {
        if (uiHidden)
            return;
        headerController.OrNull()?.SwitchToGameView();
        uiHidden = true;
        wantsMenu = false;
        ShowMenuButton();
        footer.OrNull()?.Hide();
        FadeQuestPanel(1);
        currentUiMode = UiMode.Game;
        OnPlayUiStateChange?.Invoke(UiMode.Game);
    }

    /// <summary>Menu mode: footer and menus are there again.</summary>
    public void UIVisibleMode()
    {
        if (!uiHidden)
            return;
        headerController.OrNull()?.SwitchToMenuView();
        showMenuButton.Object.Active = false;
        uiHidden = false;
        footer.OrNull()?.Show();
        joyStick.OrNull()?.Get<CanvasGroup>()?.TweenAlpha(0.25f, 0.25);
        FadeQuestPanel(0);
        currentUiMode = UiMode.Menu;
        OnPlayUiStateChange?.Invoke(UiMode.Menu);
    }

    /// <summary>It leads out of play mode, but not where there is no menu to lead to.</summary>
    public void ShowMenuButton() => showMenuButton.Object.Active =
        uiHidden && footer.OrNull()?.Object.Active != false && ST.GameplayManager.OrNull() is not { gameMode: not GameMode.OpenWorld };

    public void OnShowMenuButtonPressed()
    {
        wantsMenu = true;
        ST.AudioManager.PlaySound("ClickSound", isForced: true);
        UIVisibleMode();
        timeSinceStoppedMoving = 0;
    }

    private void OpenFromWorld(Action<FooterController> open)
    {
        OnShowMenuButtonPressed();
        if (footer.Alive())
            open(footer);
    }

    // Every frame.

    protected override void Frame()
    {
        if (Keys.WasPressed(Key.Escape))
            GoBack();
        // With Alt it belongs to the window.
        else if (Keys.WasPressed(Key.Enter) && !Keys.IsWith(Key.Alt))
            SayYes();
        if (ST.GameplayManager?.IsInGame() != true)
            return;
        if (currentUiMode == UiMode.Menu && ST.GameplayManager.IsInBossFight())
        {
            // The page gives way to the fight: without the bar nothing would lead out of it.
            if (!IsOnWorldTab)
            {
                footer!.RedirectToGameplay();
                return;
            }
            UIPlayMode();
        }
        HandleQuestPanel();
        HandleUiVisibility();
        HandleShowMenuRedBadge();
    }

    public void HandleUiVisibility()
    {
        if (!ST.GameplayManager.player.Alive())
        {
            showMenuButton.Object.Active = false;
            return;
        }
        if (ST.TutorialManager.tutorialActive || footer.OrNull()?.Object.Active == false)
            return;
        if (IsPlaying())
        {
            UIPlayMode();
            timeSinceStoppedMoving = 0;
            return;
        }
        timeSinceStoppedMoving += Time.Step;
        // Whoever stops to click a reminder would find the menu in its place.
        if (IsReminding && Pointer.IsMouse && Pointer.Movement != Vector2.Zero)
            HoldMenusBack(1.5f);
        if (timeSinceStoppedMoving >= IdleTime)
            UIVisibleMode();
    }

    private bool IsReminding =>
        heroTabSomethingToEquipNotification.OrNull()?.Object.ActiveInHierarchy == true || masteryTabUnSpentPointNotification.OrNull()?.Object.ActiveInHierarchy == true;

    /// <summary>Somebody speaks: the menus would cover his words.</summary>
    internal void HoldMenusBack(float seconds) => timeSinceStoppedMoving = MathF.Min(timeSinceStoppedMoving, IdleTime - seconds);

    private bool IsPlaying()
    {
        var game = ST.GameplayManager;
        return CheckIfPlayerIsMoving()
            || IsOnWorldTab && ((game.player.IsAttacking() || IsHunted || game.professionController.OrNull()?.PerformingAction == true) && !wantsMenu
                || game.player.IsDead || game.gameMode != GameMode.OpenWorld)
            || game.IsInBossFight()
            || questUiOpen;
    }

    /// <summary>Somebody is after him, or has just struck.</summary>
    private static bool IsHunted
    {
        get
        {
            var hero = ST.GameplayManager.player;
            if (hero.gracePeriodForDamageTaken)
                return true;
            foreach (var enemy in ST.EnemyManager.activeEnemies)
                if (enemy.state == EnemyState.Combat && ReferenceEquals(enemy.activeTarget, hero))
                    return true;
            return false;
        }
    }

    /// <summary>Moves, and is seen doing so.</summary>
    public bool CheckIfPlayerIsMoving() => IsOnWorldTab && ST.GameplayManager.player.rb.Velocity.Length() > 0.5f;

    public void HandleShowMenuRedBadge()
    {
        if (!showMenuButton.Object.Active)
            return;
        if (ST.GameplayManager.gameMode != GameMode.OpenWorld)
        {
            showMenuButtonRedBadge.Active = false;
            return;
        }
        if (ST.GameplayManager.playerLevelController.playerLevel < MenuLevel)
            return;
        checkRedBadgeTimer += Time.Step;
        if (checkRedBadgeTimer < checkRedBadgeInterval)
            return;
        checkRedBadgeTimer = 0;
        var shop = ST.SaveManager.playerAccountData.shopData;
        showMenuButtonRedBadge.Active = shop.growthFund.AnyRewardAvailable() || shop.signinTrackers.weekly.AnyRewardAvailable()
            || shop.signinTrackers.monthly.AnyRewardAvailable() || shop.heroPass.AnyRewardAvailable();
    }
}
