using System.Numerics;

namespace Game;

public partial class GameplayManager
{
    private const string StartMenu = "StartMenu";

    /// <summary>Far from the world, so that nothing of it is seen.</summary>
    private static readonly Vector3 startMenuPosition = new(100.25f, 80.7f, -1000);

    /// <summary>The real game: the hub loads the world when it is created. Stages and tests bring their own.</summary>
    public bool startsWorld;

    protected override void Created()
    {
        if (EnablePerformanceMonitorOnAwake && performanceMonitor.Alive())
            performanceMonitor.Active = true;
        RootManager.gameplayManager = this;
        if (startsWorld && !FlashLocale())
            LoadWorld();
        UIManager.ApplyOptions(true, false);
        // Stages and tests have no server.
        if (ST.GameServerManager.Alive())
            playerClientData.Initialize();
    }

    /// <summary>Who waits for him uses <see cref="HeroArrival.WhenHeroIsHere"/>.</summary>
    public bool IsHeroHere { get; private set; }

    protected override void Frame()
    {
        if (!IsHeroHere && player.OrNull()?.inventory.OrNull()?.loaded == true)
        {
            IsHeroHere = true;
            HeroArrival.Tell();
        }
        if (gameState == GameState.InGame)
            OnGameUpdate?.Invoke();
    }

    private void LoadWorld() => ST.LoadSceneAsync(GetWorldSceneName(), () => Started().Forget()).Forget();

    /// <summary>Once a save: another language for a moment, so that every text is looked up anew.</summary>
    private bool FlashLocale()
    {
        var flags = ST.SaveManager.playerAccountData.temporaryFlagBoolCollection;
        if (flags.forceFlashLocaleNew)
            return false;
        flags.forceFlashLocaleNew = true;
        string chosen = StringTables.Language;
        this.CallAfter(() =>
        {
            string[] others = [.. StringTables.Languages.Where(l => l != chosen)];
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
                Log.Info("Restoring original locale: " + chosen);
                StringTables.Language = chosen;
                LoadWorld();
            }, 0.01f);
        }, 0);
        ST.SaveManager.ForcedRemoteAndLocalSave();
        return true;
    }

    /// <summary>The world stands: the hero, the start menu, and everything that waits for them.</summary>
    public new async Task Started()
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
        ST.MasteryManager.ApplyPlayerTalents(true);
        UpdateShopBundleEligibility();
        Run(UpdateGraphCoroutine());
        this.CallAfter(() => gameJustLaunched = false, 3);
    }

    /// <summary>The start button: world and hero are ready, play has not begun.</summary>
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
        OnGameStart?.Invoke();
    }

    public void StartGameActual()
    {
        var ui = ST.UIManager;
        Run(player.HeroicLanding());
        ShowAttackRange(true);
        player.OnPlayerHeroicLand += CheckForOnBoardingTutorial;
        player.OnPlayerHeroicLand += BringLootBack;
        player.OnPlayerHeroicLand += BeginRested;
        if (ST.SaveManager.GetSessionCount() != 0)
            this.CallAfter(() => ui.footer?.UpdateFooterBadges(), 1);
        else
        {
            // The very first session begins without menus.
            ui.footer?.Hide();
            ui.UIPlayMode();
            ui.showMenuButton.Object.Active = false;
        }
        PlayWorldMusic();
        ST.ContentManager.UnloadPrefab(LoadedStartMenuKey!);
    }

    /// <summary>
    /// What buildings, guild and gear add to his health and armour has come little by little, and with sword and shield armour strikes, too. Who left the
    /// game among enemies comes back among them: he may look around first.
    /// </summary>
    private void BeginRested()
    {
        const float sight = 16;
        player.OnPlayerHeroicLand -= BeginRested;
        player.CalculateDamage();
        player.coreAbilities.HealPercentage(100, false, false);
        if (GetEnemiesInArea(player.Transform.Position, sight).Count > 0)
            player.EnableResImmunity();
    }

    private void ShowAttackRange(bool isShown)
    {
        if (player.attackYardRenderer.Alive())
            player.attackYardRenderer.Enabled = isShown;
    }

    private readonly Hold paused = new(), muted = new();

    /// <summary>The game's time stands still, and all sound unless music is to be left alone, until nobody pauses it any more.</summary>
    /// <param name="holder">Who asks; he ends his own pause only.</param>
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

    public void PauseGame(bool active, bool ignoreMusicChange) => Pause(this, active, !ignoreMusicChange);

    // The active world.

    /// <summary>The active world, from 1.</summary>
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
        OnWorldLevelChange?.Invoke();
    }

    public string GetWorldSceneName() => GetWorldSceneName(GetWorldLevel());

    public string GetWorldSceneName(int worldLevel) => "World" + worldLevel.ToString(System.Globalization.CultureInfo.InvariantCulture);

    public void PlayWorldMusic() => ST.AudioManager.PlayMusic(GetWorldSceneName(), true, false);

    /// <summary>Loyalty points begin anew once for every save that is older than they are.</summary>
    public void DoTemporaryBoolsCheck()
    {
        var flags = ST.SaveManager.playerAccountData.temporaryFlagBoolCollection;
        if (flags.LoyaltyPointsReset)
            return;
        flags.LoyaltyPointsReset = true;
        ST.CurrencyManager.SetAmount(CurrencyType.LoyaltyPoint, 0, true);
        ST.SaveManager.ForcedRemoteAndLocalSave();
    }
}
