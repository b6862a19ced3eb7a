using System.Numerics;

namespace Game;

// The course of a run: floors with their waves, stairs, and saving.
public partial class EternalRiftController
{
    private const string AutoSelectKey = "AutoSelectRiftUpgrades", StairsTag = "EternalRiftStairs";
    private const float StartPageDelay = 1.5f, BannerSeconds = 2.1f;

    private static readonly CurrencyType[] experienceGems =
        [CurrencyType.SmallRiftXpGem, CurrencyType.MediumRiftXpGem, CurrencyType.LargeRiftXpGem, CurrencyType.HugeRiftXpGem, CurrencyType.MassiveRiftXpGem];

    private AnimatedTitle? lastTitle;

    private static PlayerEternalRiftData Progress => ST.SaveManager.playerProgressData.eternalRiftData;

    private bool IsLastFloor => levelLayout.floors.Count <= 1 && !inVaultFloor;

    /// <summary>Starts a run. The arena must have loaded, and the hero must be there.</summary>
    /// <param name="startWithSpeedMode">Not used. The speed that the player last selected applies.</param>
    public void StartEternalRift(bool continueSession, bool startWithSpeedMode)
    {
        playerReady = false;
        eternalRiftActive = true;
        CheckSpeedMode();
        if (heroicModeOn)
            UI.ShowHeroicModeVfx();
        eternalRiftHeader.ResetAll();
        ResetEternalRift();
        if (!continueSession)
            activeRiftData!.startedWithMastery = ST.MasteryManager.activeMasteryCache;
        crateSpawnTimer = crateSpawnInterval / 2;
        ST.AudioManager.PlayMusic(levelEnvironmentSetting.musicKey);
        this.CallAfterStringTag(() => ShowStartPage(continueSession), StartPageDelay, EternalRiftWaveSpawner.Tag);
        Subscribe();
        OnEternalRiftActivate.Raise();
        UI.UIPlayMode();
    }

    private void Unsubscribe()
    {
        ST.CurrencyManager.RiftCurrencyChange -= temporaryAbilityController.OnXpGemGain;
        ST.EnemyManager.OnEnemyDeath -= OnPlayerEnemyKill;
        Hero.OnDeath -= OnPlayerDeath;
        Hero.OnRevive -= OnPlayerRevive;
        Hero.OnTriggerEnterEvent -= WaitForPlayerToTouchStairsTriggerForNextFloor;
    }

    private void Subscribe()
    {
        ST.CurrencyManager.RiftCurrencyChange += temporaryAbilityController.OnXpGemGain;
        ST.EnemyManager.OnEnemyDeath += OnPlayerEnemyKill;
        Hero.OnDeath += OnPlayerDeath;
        Hero.OnRevive += OnPlayerRevive;
    }

    private void ResetEternalRift()
    {
        this.StopCall(EternalRiftWaveSpawner.Tag);
        eternalRiftHeader.SetTimeVisible(false);
        eternalRiftHeader.SpeedToggledOff();
        ClearCrates();
        waveSpawner.spawnedEnemies.Clear();
        activeWaveExactAmountToKill = 0;
        activeRiftData!.didMasteryChangeDuringActiveRift = false;
        isAutoSelectingUpgrades = canExit = inVaultFloor = activeFloorEnded = waitForWaveToFinishToSpawnStairs = activeRiftEnded = floorTransitioning = false;
        pauseTime = true;
        isVaultTime = false;
        temporaryAbilityController.BeginRun();
        foreach (var gem in experienceGems)
            ST.CurrencyManager.SetAmount(gem, 0, triggerEvent: true);
    }

    private void ShowStartPage(bool continueSession)
    {
        var screen = Show<EternalRiftStartingUiController>("EternalRiftStartingUi");
        ModeStart.Appear(screen.canvasGroup, Title, activeLevel, screen.readyButton, () => GetReady(screen, continueSession));
    }

    private static T Show<T>(string template) where T : Component =>
        ST.ContentManager.InstantiatePrefabNonAsync(template, parent: UI.OverlayCanvasRect)!.Get<T>()!;

    private void GetReady(EternalRiftStartingUiController screen, bool continueSession)
    {
        playerReady = true;
        isAutoSelectingUpgrades = screen.autoSelectUpgradesToggle.IsOn;
        Preferences.SetInt(AutoSelectKey, isAutoSelectingUpgrades ? 1 : 0);
        eternalRiftHeader.Object.Active = true;
        eternalRiftHeader.ShowSpeedButton();
        if (continueSession)
        {
            LoadPreviousSession();
            temporaryAbilityController.ApplyTemporaryUpgrades();
            temporaryAbilityController.OfferMissedChoices(activeRiftData!.temporaryAbilityLevelSave);
            ShowFloorStarting(continueSession: true);
        }
        if (currentSpeedMode != EternalRiftSpeed.Default)
            OnSpeedModeEnabled();
        UpdateHeader();
        this.CallAfterStringTag(() => ActuallyStartEternalRift(!continueSession), 0.4f, EternalRiftWaveSpawner.Tag);
    }

    private void ActuallyStartEternalRift(bool newFloor)
    {
        // Use up the entry now, so that it is saved together with the new run.
        if (newFloor)
            ST.SaveManager.playerProgressData.UseLimit(LimitedUseageContent.EternalRift);
        Hub.collectionRecorder.StartRecording();
        RunNextWave(newFloor);
        canExit = true;
    }

    private void RunNextWave(bool newFloor)
    {
        if (activeRiftEnded || activeFloorEnded || levelLayout.floors is not [var floor, ..])
            return;
        if (floor.waves.Count == 0)
        {
            waitForWaveToFinishToSpawnStairs = true;
            if (IsLastFloor)
                KeepHeroSafe();
            return;
        }
        if (newFloor)
        {
            activeRiftData!.floorCount = floorCount + 1;
            activeRiftData.isFloorCleared = false;
            ShowFloorStarting(continueSession: false);
            SaveSessionData();
        }
        var group = floor.waves[0];
        floor.waves.RemoveAt(0);
        foreach (var wave in group)
        {
            activeWaveExactAmountToKill += wave.GetAmount();
            this.CallAfterStringTag(() => waveSpawner.SpawnWave(wave), wave.spawnAfter, EternalRiftWaveSpawner.Tag);
        }
        if (heroicModeOn)
            GameProgressConfig.EternalRiftSettings.GetEternalRiftAffixesForLevel(activeLevel).ForEach(Hub.affixController.StartAffix);
        UpdateHeader();
    }

    /// <summary>Heals and protects the hero when he has won the run.</summary>
    private void KeepHeroSafe()
    {
        Hero.immunity.Set(this, true);
        Hero.coreAbilities.HealPercentage(100, shouldVfx: false, shouldSfx: false);
    }

    private void OnPlayerEnemyKill(Enemy enemy)
    {
        if (enemy.isSummon || activeRiftEnded)
            return;
        if (waveSpawner.spawnedEnemies.Remove(enemy))
        {
            if (inVaultFloor)
                return;
            CountWaveEnemy();
        }
        temporaryAbilityController.SpawnXpGem(enemy.Transform.Position);
    }

    /// <summary>Counts an enemy of the current wave group that has been defeated or couldn't appear. After the last one, the next group starts.</summary>
    internal void CountWaveEnemy()
    {
        if (--activeWaveExactAmountToKill > 0)
            return;
        activeWaveExactAmountToKill = 0;
        RunNextWave(false);
    }

    private void ShouldBringStairs()
    {
        Hub.affixController.ResetAffixes();
        if (IsLastFloor)
        {
            ActiveRiftEnded();
            return;
        }
        Hub.LootAllItemsOnGround(2.5f);
        ShowTitle("FloorCompletedTitle", ST.Text("floor_completed"), "", 1, 2);
        activeFloorEnded = activeRiftData!.isFloorCleared = true;
        waitForWaveToFinishToSpawnStairs = false;
        SaveLevel();
        stairs = ST.ContentManager.InstantiatePrefabNonAsync("EternalRiftStairs", new Vector3(0, 0, 6));
        Hero.OnTriggerEnterEvent += WaitForPlayerToTouchStairsTriggerForNextFloor;
        if (heroicModeOn && !inVaultFloor)
            AddToTimer(GameProgressConfig.EternalRiftSettings.additionalDurationPerFloor, ST.Text("floor_completed"));
    }

    private void WaitForPlayerToTouchStairsTriggerForNextFloor(Collider other)
    {
        if (other.Object.Tag != StairsTag || floorTransitioning)
            return;
        pauseTime = true;
        Hero.OnTriggerEnterEvent -= WaitForPlayerToTouchStairsTriggerForNextFloor;
        if (inVaultFloor)
            inVaultFloor = false;
        else
            levelLayout.floors.RemoveAt(0);
        BringNewFloor();
    }

    private void BringNewFloor()
    {
        if (activeRiftEnded || floorTransitioning || ShouldEnterVault())
            return;
        ChangeFloor(Rng.Pick(levelEnvironmentSetting.scenes), onArrived: null, () => RunNextWave(true));
    }

    private void ChangeFloor(string scene, Action? onArrived, Action onLanded)
    {
        const double puffSeconds = 1.5;
        floorTransitioning = true;
        ST.ContentManager.InstantiatePrefabNonAsync("EnemyDeathPoof", Hero.Transform.Position)?.Destroy(puffSeconds);
        var loading = UI.Loading(invokeOnComplete: null);
        loading.isIndefinite = true;
        loading.invokeOnComplete = () =>
        {
            Hero.HoldBody(this, true);
            ClearCrates();
            temporaryAbilityController.ResetTemporaryUpgradeRelatedStuff();
            ST.LoadSceneAsync(scene, Arrive).Forget();
        };
        Hub.Run(loading.Started());

        void Arrive()
        {
            loading.LoadingFinish();
            Hero.HoldBody(this, false);
            stairs.OrNull()?.Destroy();
            activeFloorEnded = false;
            Hero.OnPlayerHeroicLand += Land;
            Hub.LandAt(Vector3.Zero);
            onArrived?.Invoke();
        }

        void Land()
        {
            Hero.OnPlayerHeroicLand -= Land;
            floorTransitioning = pauseTime = false;
            // The hero may have left the run while he was falling.
            if (activeRiftEnded)
                return;
            temporaryAbilityController.ApplyTemporaryUpgrades();
            onLanded();
        }
    }

    private void ShowFloorStarting(bool continueSession)
    {
        ShowTitle("IncomingWaveTitle", ST.Text("floor_x", floorCount), ST.Text("starting"), 0.8f, BannerSeconds);
        // Only heroic runs have a time limit. It isn't reset on later floors.
        if (!heroicModeOn || floorCount > 1 && !continueSession)
            return;
        int seconds = continueSession ? timeLeftSeconds : GameProgressConfig.EternalRiftSettings.GetHeroicLevelDuration(activeLevel);
        timeLeftSeconds = seconds;
        this.CallAfterStringTag(() => StartTimer(seconds, ST.Text("hc_rift_start")), BannerSeconds, EternalRiftWaveSpawner.Tag);
    }

    private AnimatedTitle ShowTitle(string template, string first, string second, float speed, float seconds)
    {
        // Remove the last title. Otherwise two titles would overlap when the hero quickly goes to the next floor.
        lastTitle.OrNull()?.Object.Destroy();
        var title = lastTitle = Show<AnimatedTitle>(template);
        title.SetText(0, first);
        title.SetText(1, second == first ? "" : second);
        title.Speed = speed;
        title.SecondsShown = seconds;
        // In wide windows, move the title down while a new hero level is being celebrated. Otherwise both would be in the same place.
        if (UI.isCelebrating && Canvas.IsWide)
            ((RectTransform)title.Transform).AnchoredPosition -= new Vector2(0, 190);
        title.PlayIn();
        UI.banner.While(title.Line0);
        title.Object.Destroy(5);
        return title;
    }

    public void UpdateHeader()
    {
        var upgrades = temporaryAbilityController;
        eternalRiftHeader.UpdateBar(
            upgrades.temporaryUpgradeLevel, upgrades.temporaryUpgradeLevelXp, upgrades.GetRequiredXpForNextUpgrade(),
            inVaultFloor ? ST.Text("vault_floor") : ST.Text("floor_x", Math.Max(floorCount, 1)), activeLevel);
    }

    /// <summary>Puts the run into the save. It isn't copied, so every later save contains its current state.</summary>
    private void SaveSessionData()
    {
        if (!eternalRiftActive || activeRiftData is not { } run)
            return;
        Progress.lastSavedSession = run;
        run.activeTemporaryAbilitiesSave = temporaryAbilityController.temporaryUpgradeLevels;
        SaveLevel();
        ST.SaveManager.ForcedRemoteAndLocalSave();
    }

    /// <summary>
    /// Stores the level and experience of the run in the save. Don't call this in the middle of a floor. After an interruption, the floor starts again, and the
    /// hero would gain the same experience twice.
    /// </summary>
    internal void SaveLevel()
    {
        activeRiftData!.temporaryAbilityLevelSave = temporaryAbilityController.temporaryUpgradeLevel;
        activeRiftData.temporaryAbilityXpSave = temporaryAbilityController.temporaryUpgradeLevelXp;
    }

    private void LoadPreviousSession()
    {
        var run = activeRiftData!;
        run.floorCount = run.NextFloor;
        run.isFloorCleared = false;
        foreach (var (upgrade, level) in run.activeTemporaryAbilitiesSave.ToArray())
            for (int i = 0; i < Math.Max(1, level); i++)
                temporaryAbilityController.TemporaryUpgradeAbilityLevelUp(upgrade, instant: true);
        // The save must refer to the same dictionary, so that it also contains later choices.
        run.activeTemporaryAbilitiesSave = temporaryAbilityController.temporaryUpgradeLevels;
        temporaryAbilityController.temporaryUpgradeLevelXp = run.temporaryAbilityXpSave;
        // The continued run gets a new layout, which may have fewer floors. Always keep the last floor, because it has the boss.
        levelLayout.floors.RemoveRange(0, Math.Clamp(floorCount - 1, 0, levelLayout.floors.Count - 1));
    }

    private void OnPlayerDeath()
    {
        Progress.lastSavedSession = null;
        ST.SaveManager.ForcedRemoteAndLocalSave();
    }

    private void OnPlayerRevive() => SaveSessionData();

    public void ClearSessionData()
    {
        activeRiftData = null;
        Progress.lastSavedSession = null;
        ST.SaveManager.ForcedRemoteAndLocalSave();
    }

    /// <summary>Leaves a run that is still in progress, or in which the hero has died.</summary>
    /// <param name="exitedCallback">Called with true when the hero is back in the open world.</param>
    public void ExitEternalRift(Action<bool>? exitedCallback, bool exitingBecauseOfFailedLevel = false)
    {
        if (!eternalRiftActive || activeRiftEnded && !Hero.IsDead)
            return;
        Hub.collectionRecorder.EndRecording();
        OnEternalRiftEnd.Raise();
        ST.EnemyManager.Clear();
        activeFloorEnded = activeRiftEnded = true;
        waitForWaveToFinishToSpawnStairs = false;
        EndUpgrades();
        Hub.EndEternalRift(exitedCallback);
    }

    private void EndUpgrades()
    {
        temporaryAbilityController.ResetTemporaryUpgradeRelatedStuff();
        temporaryAbilityController.StopMenuHandling();
    }

    /// <summary>Removes everything that belongs to the run. Called when the open world has loaded, or before another level starts.</summary>
    public void EndEternalRift()
    {
        this.StopCall(EternalRiftWaveSpawner.Tag);
        lastTitle.OrNull()?.Object.Destroy();
        eternalRiftActive = false;
        UI.RemoveHeroicModeVfx();
        // If the player has turned back before starting this run, keep an interrupted one, which they can still continue.
        if (playerReady)
            ClearSessionData();
        else
            activeRiftData = null;
        BossFight(false);
        eternalRiftHeader.HideSpeedButton();
        eternalRiftHeader.Object.Active = false;
        Unsubscribe();
        Hero.Release(this);
        StopTime(false);
        Time.Scale = 1;
        OnVaultFloorTimeUp.Clear();
    }

    /// <summary>Starts another level immediately, without returning to the open world.</summary>
    public void RestartEternalRift(int riftLevel)
    {
        Hub.collectionRecorder.EndRecording();
        bool heroic = heroicModeOn;
        activeRiftEnded = true;
        EndEternalRift();
        Hub.StartEternalRift(riftLevel, heroic, continueSession: false, forceStart: true);
    }
}
