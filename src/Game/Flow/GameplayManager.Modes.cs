using System.Numerics;

namespace Game;

public partial class GameplayManager
{
    /// <summary>The one place where the mode changes.</summary>
    public void SwitchGameMode(GameMode mode)
    {
        gameMode = mode;
        lastPlayerPosition = nowhere;
        // Whoever has asked something stays behind.
        RootManager.uiManager.OrNull()?.TriggerCloseBottomPopUps();
        OnGameModeChange?.Invoke(mode);
        UpdateShopBundleEligibility();
        if (mode == GameMode.OpenWorld)
            PlayWorldMusic();
    }

    // Into a mode.

    public void StartClanRaid(Action? doOnLoaded)
    {
        if (!LeaveOpenWorld(GameMode.ClanRaid, "[Start] Trying to start clan raid while not in open world.", isFixed: true))
            return;
        int level = (int)(guildController.activeGuildRaidInfo?.RaidStatus?.Level ?? 1);
        Travel("", loading => ST.LoadSceneAsync("ClanRaid", () => Arrive(loading), new(ST.AssetLoadType.ClanRaid, ST.AssetLoadOperation.Load, [GameProgressConfig.GuildSettings.BossCalculator.GetClanBossType(level)])));

        void Arrive(LoadingController loading)
        {
            EndTravel(loading);
            guildController.JoinGuildRaidClient();
            LandAt(GameProgressConfig.GuildSettings.BossCalculator.GetPlayerSpawnPos, isHeroic: false);
            ForceUpdateGraph();
            this.CallAfter(doOnLoaded, 0.1f);
        }
    }

    public void StartCustomization()
    {
        if (!LeaveOpenWorld(GameMode.Customization, "[Customization Start] Trying to start customization while not in open world.", isFixed: true))
            return;
        Travel("", loading => ST.LoadSceneAsync("Customization", () => Arrive(loading)));

        void Arrive(LoadingController loading)
        {
            RootManager.uiManager.HideAllMainCanvas(true);
            SetMainLight(false);
            EndTravel(loading);
            RootManager.cameraManager.SwitchCameraTo(CameraState.Menu);
            RootManager.audioManager.PlayMusic("MenuTheme", true, false);
            HoldHero(true);
        }
    }

    public void StartLabyrinth(int selectedLevel)
    {
        if (!CanLeaveOpenWorld(" [Labyrinth Start] Trying to start a labyrinth while not in open world."))
            return;
        labyrinthController.labyrinthActive = true;
        labyrinthController.activeLabyrinthLevel = selectedLevel;
        LeaveOpenWorld(GameMode.Labyrinth, isFixed: true);
        Travel(ST.Text("labyrinth_tip"), loading => ST.LoadSceneAsync("LabyrinthMode", () => Arrive(loading).Forget(),
            new(ST.AssetLoadType.Labyrinth, ST.AssetLoadOperation.Load, labyrinthController.GetAllEnemiesForLevel((LabyrinthEnvironment)(selectedLevel - 1)))));
        labyrinthController.SetPlayerState(true);

        async Task Arrive(LoadingController loading)
        {
            RootManager.questManager.HideQuestNpcs();
            if (!await labyrinthController.StartLabyrinth())
            {
                // Back to the world instead of an endless loading screen.
                Log.Error("Labyrinth generation failed.");
                loading.LoadingFinish();
                EndLabyrinth(null);
                return;
            }
            loading.LoadingFinish();
            HoldHero(false);
            LandAt(labyrinthController.playerStartPos + new Vector3(0, 0.5f, 0));
            ShowArrival();
        }
    }

    public void StartBossTower(int selectedLevel)
    {
        if (!LeaveOpenWorld(GameMode.BossTower, "[Boss Tower Start] Trying to start a boss tower while not in open world."))
            return;
        var setUp = bossTowerController.SetUpForLevel(selectedLevel);
        Travel(ST.Text("tower_tip"), loading => ST.LoadSceneAsync("BossTower", () => Arrive(loading), new(ST.AssetLoadType.BossTower, ST.AssetLoadOperation.Load, [setUp.bossType])));

        void Arrive(LoadingController loading)
        {
            EndTravel(loading);
            bossTowerController.StartBossTower();
            ShowArrival();
        }
    }

    public void StartProvingGrounds()
    {
        if (!LeaveOpenWorld(GameMode.ProvingGrounds, "[Proving Grounds Start] Trying to start a Proving Grounds while not in open world."))
            return;
        var types = provingGroundsController.GetEnemyTypes();
        Travel(ST.Text("proving_ground_tip"), loading => ST.LoadSceneAsync("ProvingGrounds", () => Arrive(loading), new(ST.AssetLoadType.ProvingGrounds, ST.AssetLoadOperation.Load, types)));

        void Arrive(LoadingController loading)
        {
            EndTravel(loading);
            LandAt(new(0, 0.225f, 0));
            provingGroundsController.ShowStartUi();
            ShowArrival();
        }
    }

    /// <param name="forceStart">A restart from inside the rift: the place in the world was kept when it was left.</param>
    public void StartEternalRift(int selectedLevel, bool heroic, bool continueSession, bool forceStart)
    {
        if (!forceStart && !CanLeaveOpenWorld("[Eternal Rift Start] Trying to start an eternal rift while not in open world."))
            return;
        var rift = eternalRiftController;
        rift.eternalRiftActive = true;
        LeaveOpenWorld(GameMode.EternalRift, keepsPlace: !forceStart);
        string scene = "";
        List<EnemyType> enemies = [];
        Travel(ST.Text("rift_tip"), loading => ST.LoadSceneAsync(scene, () => Arrive(loading), new(ST.AssetLoadType.EternalRift, ST.AssetLoadOperation.Load, enemies)));
        if (continueSession && RootManager.saveManager.playerProgressData.eternalRiftData.lastSavedSession is { } session)
        {
            enemies = rift.GetAllEnemiesForLevel(session.activeLevel);
            rift.SetupForPreviousSession(session);
            scene = rift.levelEnvironmentSetting.scenes[session.environmentSettingIndex];
        }
        else
        {
            enemies = rift.GetAllEnemiesForLevel(selectedLevel);
            rift.activeRiftData = new();
            rift.SetHeroicMode(heroic);
            rift.SetUpForLevel(selectedLevel);
            rift.activeRiftData.environmentSettingIndex = Rng.Index(rift.levelEnvironmentSetting.scenes.Count);
            scene = rift.levelEnvironmentSetting.scenes[rift.activeRiftData.environmentSettingIndex];
        }

        void Arrive(LoadingController loading)
        {
            EndTravel(loading);
            LandAt(Vector3.Zero);
            rift.StartEternalRift(continueSession, false);
            ShowArrival();
        }
    }

    /// <summary>There is no way into these rooms yet, and nothing asks for one.</summary>
    public void StartRoomsOfCuriosities() =>
        ST.CustomDebugLog("[RoomsOfCuriosities Start] Trying to start a RoomsOfCuriosities while not in open world.");

    // Back to the world.

    public void EndClanRaid(Action<bool>? exited) => ReturnFrom(GameMode.ClanRaid, " [End] Trying to end ClanRaid while not in clan raid.", null, loading =>
    {
        EndTravelHome(loading);
        HoldHero(false);
        LandInWorld();
        exited?.Invoke(true);
    });

    public void EndCustomization()
    {
        var outfit = RootManager.saveManager.playerAccountData.outfitData;
        if (gameMode == GameMode.Customization)
            player.charTypeReferences.charDresser.WearOutfit(outfit, false).Forget();
        ReturnFrom(GameMode.Customization, " [Customization End] Trying to end customization while not in customization.", null, loading =>
        {
            RootManager.uiManager.HideAllMainCanvas(false);
            SetMainLight(true);
            loading.LoadingFinish();
            RootManager.cameraManager.SwitchCameraTo(CameraState.Default);
            RootManager.questManager.UnHideQuestNpcs();
            SwitchGameMode(GameMode.OpenWorld);
            HoldHero(false);
            if (initiateStartGameAfterCustomization)
            {
                outfit.initialCustomizationDone = true;
                initiateStartGameAfterCustomization = false;
                StartGame();
            }
            else
                LandInWorld();
            RootManager.saveManager.ForcedRemoteAndLocalSave();
        });
    }

    public void EndLabyrinth(Action<bool>? exited) => ReturnFrom(GameMode.Labyrinth, " [Labyrinth End] Trying to end a labyrinth while no labyrinth is active.", ST.AssetLoadType.Labyrinth, loading =>
    {
        EndTravelHome(loading);
        labyrinthController.EndLabyrinth();
        labyrinthController.SetPlayerState(false);
        HoldHero(false);
        LandInWorld();
        exited?.Invoke(true);
    });

    public void EndBossTower(Action<bool>? exited) => ReturnFrom(GameMode.BossTower, "[Boss Tower] Trying to end a boss tower while no boss tower is active.", ST.AssetLoadType.BossTower, loading =>
    {
        bossTowerController.EndBossTower();
        EndTravelHome(loading);
        LandInWorld();
        exited?.Invoke(true);
    });

    public void EndProvingGrounds() => ReturnFrom(GameMode.ProvingGrounds, "[Proving Grounds] Trying to end proving grounds while none are active.", ST.AssetLoadType.ProvingGrounds, loading =>
    {
        provingGroundsController.EndProvingGrounds();
        EndTravelHome(loading);
        LandInWorld();
        if (player.IsDead)
            player.Revive(false, true, false, false, false);
    });

    public void EndEternalRift(Action<bool>? exited) => ReturnFrom(GameMode.EternalRift, "[Eternal Rift] Trying to end an eternal rift while no rift is active.", ST.AssetLoadType.EternalRift, loading =>
    {
        loading.LoadingFinish();
        RootManager.questManager.UnHideQuestNpcs();
        eternalRiftController.EndEternalRift();
        SwitchGameMode(GameMode.OpenWorld);
        LandInWorld();
        exited?.Invoke(true);
    });

    public void EndRoomsOfCuriosities(Action<bool>? exited) =>
        ST.CustomDebugLog("[RoomsOfCuriosities End] Trying to end RoomsOfCuriosities while not in them.");

    // The steps that all of them share.

    private bool CanLeaveOpenWorld(string refusal)
    {
        if (gameMode == GameMode.OpenWorld)
            return true;
        ST.CustomDebugLog(refusal);
        return false;
    }

    private bool LeaveOpenWorld(GameMode mode, string refusal, bool isFixed = false)
    {
        if (!CanLeaveOpenWorld(refusal))
            return false;
        LeaveOpenWorld(mode, isFixed);
        return true;
    }

    /// <param name="isFixed">The hero's body stands still until the arrival frees it.</param>
    /// <param name="keepsPlace">The hero comes back to where he stands now.</param>
    private void LeaveOpenWorld(GameMode mode, bool isFixed = false, bool keepsPlace = true)
    {
        const float puffSeconds = 1.5f;
        if (keepsPlace)
            RootManager.saveManager.UpdatePlayerLastPositionKnown();
        SwitchGameMode(mode);
        RestHero();
        if (isFixed)
            HoldHero(true);
        RootManager.gameContent.GetPrefabNonAsync("EnemyDeathPoof")?.Instantiate(player.Transform.Position, Quaternion.Identity).Destroy(puffSeconds);
    }

    private void RestHero()
    {
        player.Disable(true);
        player.coreAbilities.HealPercentage(100, false, false);
    }

    private void HoldHero(bool isHeld) => player.HoldBody(player, isHeld);

    private void SetMainLight(bool isOn)
    {
        if (mainLightSource.Alive())
            mainLightSource.Active = isOn;
    }

    /// <summary>Shows the loading screen until the arrival ends it, and changes the scene once it covers everything.</summary>
    private void Travel(string? tip, Func<LoadingController, Task> changeScene)
    {
        var loading = RootManager.uiManager.Loading(null, tip);
        loading.invokeOnComplete = () => changeScene(loading).Forget();
        loading.isIndefinite = true;
        Run(loading.Started());
        RootManager.audioManager.StopMusic();
    }

    private static void EndTravel(LoadingController loading)
    {
        loading.LoadingFinish();
        RootManager.questManager.HideQuestNpcs();
    }

    private void EndTravelHome(LoadingController loading)
    {
        loading.LoadingFinish();
        RootManager.questManager.UnHideQuestNpcs();
        SwitchGameMode(GameMode.OpenWorld);
    }

    private void ReturnFrom(GameMode mode, string refusal, ST.AssetLoadType? assets, Action<LoadingController> arrive)
    {
        if (gameMode != mode)
        {
            ST.CustomDebugLog(refusal);
            return;
        }
        RestHero();
        Travel(null, loading => ST.LoadSceneAsync(GetWorldSceneName(), () => arrive(loading), assets is { } type ? new(type, ST.AssetLoadOperation.Unload) : null, isExitingGameMode: true));
    }

    /// <summary>Puts the hero down in a place that has just been made.</summary>
    public void LandAt(Vector3 position, bool isHeroic = true)
    {
        // Also somebody whom a portal has just moved: the place where he stood is gone.
        player.teleportOnCooldown = false;
        player.Teleport(position, isWithLoading: false, isWithHeroicLanding: isHeroic);
        player.SwitchState(player.Standing);
    }

    private void LandInWorld() => LandAt(GetValidPlayerSpawnPosition());

    /// <summary>The camera starts close to the hero and draws back.</summary>
    private void ShowArrival()
    {
        var cameras = RootManager.cameraManager;
        this.CallAfter(() =>
        {
            cameras.BindCurrentCameraTo(player.bodyTransform);
            cameras.Zoom(0.65f, 0);
        }, 0.2f);
        this.CallAfter(() =>
        {
            cameras.BindCurrentCameraTo(player.Transform);
            cameras.ResetZoom(2);
        }, 2.5f);
    }
}
