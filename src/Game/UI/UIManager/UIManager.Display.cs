using System.Collections;
using System.Numerics;

namespace Game;

// The start screen, and when to switch between menu and play mode.
public partial class UIManager
{
    /// <summary>Hero level from which the main menu has side buttons.</summary>
    private const int MenuLevel = 7;

    /// <summary>How long play mode continues after the last movement or fight, in seconds. Then the menu appears again.</summary>
    private const float IdleTime = 6;
    private const float checkRedBadgeInterval = 1;

    /// <summary>Whether the player has opened the menu. It then stays open, even during a fight, until the hero moves or the player closes it.</summary>
    private bool wantsMenu;

    /// <summary>Whether the game is in play mode.</summary>
    [NotAuthored] public bool uiHidden;

    /// <summary>Whether the side buttons of the main menu are shown.</summary>
    internal bool HasSideMenus => !uiHidden && ST.GameplayManager.playerLevelController.playerLevel >= MenuLevel;

    [NotAuthored] public UiMode currentUiMode;
    [NotAuthored] public float timeSinceStoppedMoving;
    [NotAuthored] public float checkRedBadgeTimer;

    public Event<UiMode> OnPlayUiStateChange = new();

    /// <summary>Whether the world tab is open. Always true if there is no footer.</summary>
    private bool IsOnWorldTab => !footer.Alive() || footer.activeTabIndex == FooterController.World;

    /// <summary>Shows the start screen or starts the game. <see cref="GameplayManager"/> runs this after the world has loaded.</summary>
    public IEnumerator Started()
    {
        while (ST.Hero is null || footer.Alive() && !WorldTab.Alive())
            yield return null;
        OpenSelectionFlowMenu();
        // The game can already be used while the cover fades out.
        loading.BlocksTouches = false;
        loading.TweenAlpha(0, IsCustomized ? 0.25 : 5).From(1).OnEnd(() => loading.Object.Active = false);
    }

    /// <summary>Whether the player has customized the hero.</summary>
    internal static bool IsCustomized => ST.SaveManager.playerAccountData.outfitData.initialCustomizationDone;

    /// <summary>Shows the start screen. In the first session, or if the hero hasn't been customized yet, starts the game immediately.</summary>
    public void OpenSelectionFlowMenu()
    {
        if (ST.SaveManager.GetSessionCount() == 0 || !IsCustomized)
        {
            MainMenuView.OrNull()?.StartButtonOnClick(isSkip: true);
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

    /// <summary>Shows the header, the footer and notifications, or hides them for the start screen.</summary>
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

    /// <summary>Switches to play mode: hides the footer and shows the quest tracker.</summary>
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
        OnPlayUiStateChange.Raise(UiMode.Game);
    }

    /// <summary>Switches to menu mode: shows the footer and hides the quest tracker.</summary>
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
        OnPlayUiStateChange.Raise(UiMode.Menu);
    }

    /// <summary>Shows the menu button in play mode, unless the footer is hidden or the hero is in a game mode, where there is no menu.</summary>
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

    protected override void Frame()
    {
        if (Keys.WasPressed(Key.Escape))
            GoBack();
        // Ignore Alt+Enter, which switches to full screen.
        else if (Keys.WasPressed(Key.Enter) && !Keys.IsWith(Key.Alt))
            Confirm();
        if (ST.GameplayManager.OrNull()?.IsInGame() != true)
            return;
        if (currentUiMode == UiMode.Menu && ST.GameplayManager.IsInBossFight())
        {
            // Close the page before the fight, because without the footer the player couldn't leave it anymore.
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
        // Delay the menu while the player moves the mouse to a reminder. Otherwise the menu would appear in its place.
        if (IsReminderShown && Pointer.IsMouse && Pointer.Movement != Vector2.Zero)
            DelayMenu(1.5f);
        if (timeSinceStoppedMoving >= IdleTime)
            UIVisibleMode();
    }

    private bool IsReminderShown =>
        heroTabSomethingToEquipNotification.OrNull()?.Object.ActiveInHierarchy == true || masteryTabUnSpentPointNotification.OrNull()?.Object.ActiveInHierarchy == true;

    /// <summary>Keeps the menu from appearing for a number of seconds, for example because it would cover what an NPC says.</summary>
    internal void DelayMenu(float seconds) => timeSinceStoppedMoving = MathF.Min(timeSinceStoppedMoving, IdleTime - seconds);

    private bool IsPlaying()
    {
        var game = ST.GameplayManager;
        return CheckIfPlayerIsMoving()
            || IsOnWorldTab && ((game.player.IsAttacking() || IsUnderAttack || game.professionController.OrNull()?.PerformingAction == true) && !wantsMenu
                || game.player.IsDead || game.gameMode != GameMode.OpenWorld)
            || game.IsInBossFight()
            || questUiOpen;
    }

    /// <summary>Whether an enemy is fighting the hero or has just hit him.</summary>
    internal static bool IsUnderAttack
    {
        get
        {
            var hero = ST.GameplayManager.player;
            if (hero.gracePeriodForDamageTaken)
                return true;
            foreach (var enemy in ST.EnemyManager.activeEnemies)
                if (enemy.Object.Active && enemy.state == EnemyState.Combat && ReferenceEquals(enemy.activeTarget, hero))
                    return true;
            return false;
        }
    }

    /// <summary>Returns whether the hero is moving while the world tab is open.</summary>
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
