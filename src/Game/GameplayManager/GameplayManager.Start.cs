using System.Numerics;

namespace Game;

public partial class GameplayManager
{
    private const string StartMenu = "StartMenu";

    /// <summary>So far away that the world isn't visible from the start menu.</summary>
    private static readonly Vector3 startMenuPosition = new(100.25f, 80.7f, -1000);

    /// <summary>Whether to load the world when this component is created. False in tests and previews that create what they need themselves.</summary>
    public bool startsWorld;

    protected override void Created()
    {
        if (EnablePerformanceMonitorOnAwake && performanceMonitor.Alive())
            performanceMonitor.Active = true;
        RootManager.gameplayManager = this;
        if (startsWorld && !SwitchLanguageBriefly())
            LoadWorld();
        UIManager.ApplyOptions(applyCamera: true, fromOptions: false);
        // Tests and previews may have no server.
        if (ST.GameServerManager.Alive())
            playerClientData.Initialize();
    }

    /// <summary>Whether the hero and his equipment have been created. To wait for them, use <see cref="HeroArrival.WhenHeroIsHere"/>.</summary>
    public bool IsHeroHere { get; private set; }

    protected override void Frame()
    {
        if (!IsHeroHere && player.OrNull()?.inventory.OrNull()?.loaded == true)
        {
            IsHeroHere = true;
            HeroArrival.NotifyAll();
        }
        if (gameState == GameState.InGame)
            OnGameUpdate.Raise();
    }

    private void LoadWorld() => ST.LoadSceneAsync(GetWorldSceneName(), () => Started().Forget()).Forget();

    /// <summary>
    /// Loads the world after briefly switching to another language, so that all texts are looked up again. Returns false if this has already been done for the
    /// current save.
    /// </summary>
    private bool SwitchLanguageBriefly()
    {
        var flags = ST.SaveManager.playerAccountData.temporaryFlagBoolCollection;
        if (flags.forceFlashLocaleNew)
            return false;
        flags.forceFlashLocaleNew = true;
        string language = StringTables.Language;
        this.CallAfter(() =>
        {
            string[] others = [.. StringTables.Languages.Where(l => l != language)];
            if (others.Length == 0)
            {
                Log.Warning("No other locale available to switch temporarily.");
                LoadWorld();
                return;
            }
            StringTables.Language = Rng.Pick(others);
            Log.Info("Temporarily switching locale to: " + StringTables.Language);
            this.CallAfter(() =>
            {
                Log.Info("Restoring original locale: " + language);
                StringTables.Language = language;
                LoadWorld();
            }, 0.01f);
        }, 0);
        ST.SaveManager.ForcedRemoteAndLocalSave();
        return true;
    }

    /// <summary>Creates the hero and the start menu, and starts everything that needs them. Called when the world has loaded.</summary>
    public async Task Started()
    {
        CreatePlayer();
        ShowAttackRange(false);
        ST.EnemyManager.OnEnemyDeath += OnEnemyDeath;
        ST.QuestManager.OnQuestStart += OnQuestStart;
        ST.QuestManager.OnQuestComplete += OnQuestComplete;
        LoadedStartMenuKey = seasonalEventsController.GetStartMenuDesignKeyForFirstActiveEvent() is { Length: > 0 } key ? key : StartMenu;
        await ST.ContentManager.InstantiatePrefab(LoadedStartMenuKey, startMenuPosition, parent: ST.WorldManager.world, addToUnloadList: true);
        ST.QuestManager.Started();
        Run(ST.UIManager.Started());
        Run(ST.IAPManager.TryStart());
        ComeBackNotification();
        DoGuestAccountCheck().Forget();
        DoTemporaryBoolsCheck();
        HandleAnnouncement();
        gameInitialized = true;
        ST.MasteryManager.ApplyPlayerTalents(validateFirst: true);
        UpdateShopBundleEligibility();
        Run(UpdateGraphCoroutine());
        this.CallAfter(() => gameJustLaunched = false, 3);
    }

    /// <summary>Prepares the game after a click on the start button. <see cref="StartGame"/> then begins it.</summary>
    public void SetupGame()
    {
        CreateWorld();
        gameState = GameState.ReadyToStart;
        player.joystick.Active(true);
        ST.CameraManager.BindAllCameras(player.Transform, CameraState.Default);
    }

    public void StartGame()
    {
        if (gameState != GameState.ReadyToStart)
            return;
        gameState = GameState.InGame;
        StartGameActual();
        OnGameStart.Raise();
    }

    public void StartGameActual()
    {
        var ui = ST.UIManager;
        Run(player.HeroicLanding());
        ShowAttackRange(true);
        player.OnPlayerHeroicLand += CheckForOnBoardingTutorial;
        player.OnPlayerHeroicLand += RestoreLoot;
        player.OnPlayerHeroicLand += PrepareForFight;
        player.OnPlayerHeroicLand += EnterSurroundings;
        if (ST.SaveManager.GetSessionCount() != 0)
            this.CallAfter(() => ui.footer?.UpdateFooterBadges(), 1);
        else
        {
            // The first session starts without menus.
            ui.footer?.Hide();
            ui.UIPlayMode();
            ui.showMenuButton.Object.Active = false;
        }
        PlayWorldMusic();
        ST.ContentManager.UnloadPrefab(LoadedStartMenuKey!);
    }

    /// <summary>
    /// Heals the hero and recalculates his damage, because bonuses from buildings, guild and equipment were only added after he was created. If there are
    /// enemies nearby, he can't be hurt for a moment, so that the player can look around first.
    /// </summary>
    private void PrepareForFight()
    {
        const float enemyRadius = 16;
        player.OnPlayerHeroicLand -= PrepareForFight;
        player.CalculateDamage();
        player.coreAbilities.HealPercentage(100, shouldVfx: false, shouldSfx: false);
        if (GetEnemiesInArea(player.Transform.Position, enemyRadius).Count > 0)
            player.EnableResImmunity();
    }

    /// <summary>Reports the hero again to everything that he already touches, because prompts, NPCs and objects ignore him until the game starts.</summary>
    private void EnterSurroundings()
    {
        player.OnPlayerHeroicLand -= EnterSurroundings;
        player.col.Enabled = false;
        player.col.Enabled = true;
    }

    private void ShowAttackRange(bool isShown)
    {
        if (player.attackYardRenderer.Alive())
            player.attackYardRenderer.Enabled = isShown;
    }

    private readonly Hold paused = new(), muted = new();

    /// <summary>Pauses the game for a holder, or ends the holder's pause. The game continues when no holder pauses it any longer.</summary>
    /// <param name="holder">The object that pauses the game.</param>
    /// <param name="isMuted">Whether to pause all sounds as well, including the music.</param>
    public void Pause(object holder, bool isPaused, bool isMuted = true)
    {
        paused.Set(holder, isPaused);
        Time.Stopped.Set(paused, paused.IsOn);
        bool wasMuted = muted.IsOn;
        muted.Set(holder, isPaused && isMuted);
        if (muted.IsOn == wasMuted)
            return;
        if (wasMuted)
            ST.AudioManager.UnpauseAll();
        else
            ST.AudioManager.PauseAll();
    }

    /// <summary>Not used by the game.</summary>
    public void PauseGame(bool active, bool ignoreMusicChange) => Pause(this, active, !ignoreMusicChange);

    /// <summary>Returns the number of the current world, starting at 1.</summary>
    public int GetWorldLevel()
    {
        if (activeWorldLevel == -1)
            activeWorldLevel = ST.SaveManager.playerWorldData.lastWorldIndex;
        return activeWorldLevel;
    }

    public void SetWorldLevel(int level)
    {
        activeWorldLevel = level;
        if (gameMode == GameMode.OpenWorld)
            PlayWorldMusic();
        OnWorldLevelChange.Raise();
    }

    public string GetWorldSceneName() => GetWorldSceneName(GetWorldLevel());

    public string GetWorldSceneName(int worldLevel) => "World" + worldLevel.ToString(System.Globalization.CultureInfo.InvariantCulture);

    public void PlayWorldMusic() => ST.AudioManager.PlayMusic(GetWorldSceneName(), changeMusic: true, dontPlayIfSame: false);

    /// <summary>Sets the loyalty points to 0, once per save.</summary>
    public void DoTemporaryBoolsCheck()
    {
        var flags = ST.SaveManager.playerAccountData.temporaryFlagBoolCollection;
        if (flags.LoyaltyPointsReset)
            return;
        flags.LoyaltyPointsReset = true;
        ST.CurrencyManager.SetAmount(CurrencyType.LoyaltyPoint, 0, triggerEvent: true);
        ST.SaveManager.ForcedRemoteAndLocalSave();
    }
}
