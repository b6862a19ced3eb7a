using System.Numerics;

namespace Game;

public partial class GameplayManager
{
    private QVInventory.QVConsumableItemData? customizationTicket;

    /// <summary>Changes the game mode. This is the only method that does so.</summary>
    public void SwitchGameMode(GameMode mode)
    {
        gameMode = mode;
        lastPlayerPosition = nowhere;
        if (ST.UIManager.OrNull() is { } ui)
        {
            // Prompts of the old world, such as that of a portal, no longer apply.
            ui.TriggerCloseBottomPopUps();
            ui.ShowMenuButton();
        }
        OnGameModeChange.Raise(mode);
        UpdateShopBundleEligibility();
        if (mode == GameMode.OpenWorld)
            PlayWorldMusic();
    }

    public void StartClanRaid(Action? doOnLoaded) =>
        Enter(guildController, guildController.PrepareRaid, arrived: () => this.CallAfter(doOnLoaded, 0.1f));

    public void StartLabyrinth(int selectedLevel) => Enter(labyrinthController, () => labyrinthController.PrepareRun(selectedLevel));

    public void StartBossTower(int selectedLevel) => Enter(bossTowerController, () => bossTowerController.PrepareRun(selectedLevel));

    public void StartProvingGrounds() => Enter(provingGroundsController, provingGroundsController.PrepareRun);

    /// <param name="forceStart">Whether the hero is already in the rift and starts another run.</param>
    public void StartEternalRift(int selectedLevel, bool heroic, bool continueSession, bool forceStart) =>
        Enter(eternalRiftController, () => eternalRiftController.PrepareRun(selectedLevel, heroic, continueSession), isRestart: forceStart);

    /// <param name="ticket">The item that allows the customization, or null. It is consumed when the player has finished.</param>
    public void StartCustomization(QVInventory.QVConsumableItemData? ticket = null)
    {
        if (!CanLeaveOpenWorld)
            return;
        customizationTicket = ticket;
        if (ticket is not null)
            ST.SaveManager.playerAccountData.outfitBeforeTicket = ST.SaveManager.playerAccountData.outfitData.Copy();
        LeaveOpenWorld(GameMode.Customization);
        Travel("", loading => ST.LoadSceneAsync("Customization", () => Arrive(loading)), "Customization");

        void Arrive(LoadingController loading)
        {
            ST.UIManager.HideAllMainCanvas(true);
            SetMainLight(false);
            loading.LoadingFinish();
            ST.QuestManager.HideQuestNpcs();
            ST.CameraManager.SwitchCameraTo(CameraState.Menu);
            ST.AudioManager.PlayMusic("MenuTheme", changeMusic: true, dontPlayIfSame: false);
            HoldHero(true);
        }
    }

    /// <summary>Does nothing, because this game mode can't be played yet.</summary>
    public void StartRoomsOfCuriosities() { }

    // The following methods return the hero to the open world.

    public void EndClanRaid(Action<bool>? exited) => Return(guildController, exited);

    public void EndLabyrinth(Action<bool>? exited) => Return(labyrinthController, exited);

    public void EndBossTower(Action<bool>? exited) => Return(bossTowerController, exited);

    public void EndProvingGrounds() => Return(provingGroundsController, player.ReviveAfterExit);

    public void EndEternalRift(Action<bool>? exited) => Return(eternalRiftController, exited);

    public void EndCustomization()
    {
        var account = ST.SaveManager.playerAccountData;
        var outfit = account.outfitData;
        if (gameMode == GameMode.Customization)
            player.charTypeReferences.charDresser.WearOutfit(outfit, ignoreCostume: false).Forget();
        if (customizationTicket is { } ticket)
        {
            customizationTicket = null;
            account.outfitBeforeTicket = null;
            player.inventory.ConsumableUsed(ticket);
        }
        ReturnToOpenWorld(GameMode.Customization, assets: null, loading =>
        {
            ST.UIManager.HideAllMainCanvas(false);
            SetMainLight(true);
            loading.LoadingFinish();
            ST.CameraManager.SwitchCameraTo(CameraState.Default);
            SwitchGameMode(GameMode.OpenWorld);
            ST.QuestManager.UnHideQuestNpcs();
            HoldHero(false);
            if (initiateStartGameAfterCustomization)
            {
                outfit.initialCustomizationDone = true;
                initiateStartGameAfterCustomization = false;
                StartGame();
            }
            else
                LandInWorld();
            // Save the options as well, because they contain whether the hero shows his helmet, and the player may have changed that.
            ST.SaveManager.SaveOptions();
            ST.SaveManager.ForcedRemoteAndLocalSave();
        });
    }

    /// <summary>Not used by the game.</summary>
    public void EndRoomsOfCuriosities(Action<bool>? exited) { }

    /// <summary>Returns to the open world from the first page of a game mode, before a run has begun.</summary>
    public void TurnBack()
    {
        if (ActiveMode is { } mode)
            Return(mode, exited: null);
    }

    /// <summary>Whether the hero can enter a game mode. A dead hero can't, because only the open world asks the player how to revive him.</summary>
    private bool CanLeaveOpenWorld => gameMode == GameMode.OpenWorld && !player.IsDead;

    /// <summary>Heals the hero and starts the new game mode. The hero can't move until <see cref="HoldHero"/> releases him on arrival.</summary>
    /// <param name="keepsPlace">Whether to save the hero's position, so that he later returns to it.</param>
    private void LeaveOpenWorld(GameMode mode, bool keepsPlace = true)
    {
        const float smokeSeconds = 1.5f;
        if (keepsPlace)
            ST.SaveManager.UpdatePlayerLastPositionKnown();
        SwitchGameMode(mode);
        DisableAndHealHero();
        HoldHero(true);
        ST.ContentManager.GetPrefabNonAsync("EnemyDeathPoof")?.Instantiate(player.Transform.Position, Quaternion.Identity).Destroy(smokeSeconds);
    }

    private void DisableAndHealHero()
    {
        player.Disable(true);
        player.coreAbilities.HealPercentage(100, shouldVfx: false, shouldSfx: false);
    }

    private void HoldHero(bool isHeld) => player.HoldBody(player, isHeld);

    private void SetMainLight(bool isOn)
    {
        if (mainLightSource.Alive())
            mainLightSource.Active = isOn;
    }

    /// <summary>Shows the loading screen, and changes the scene once the screen covers everything. The new scene must close the loading screen.</summary>
    /// <param name="place">Scene whose name and picture the loading screen shows. Null for the current world.</param>
    private void Travel(string? tip, Func<LoadingController, Task> changeScene, string? place = null)
    {
        var loading = ST.UIManager.Loading(invokeOnComplete: null, tip, place);
        loading.invokeOnComplete = () => changeScene(loading).Forget();
        loading.isIndefinite = true;
        Run(loading.Started());
        ST.AudioManager.StopMusic();
    }

    /// <param name="prepare">Prepares the run before anything else changes.</param>
    /// <param name="arrived">Called when the hero has arrived.</param>
    /// <param name="isRestart">Whether the hero is already in the game mode. Otherwise he must be in the open world.</param>
    private void Enter(IGameMode mode, Func<PreparedRun> prepare, Action? arrived = null, bool isRestart = false)
    {
        if (!isRestart && !CanLeaveOpenWorld)
            return;
        var run = prepare();
        LeaveOpenWorld(mode.Kind, keepsPlace: !isRestart);
        Travel(
            run.Tip, loading => ST.LoadSceneAsync(run.Scene, () => Arrive(loading).Forget(), new(mode.Assets, ST.AssetLoadOperation.Load, run.Enemies)),
            run.Place ?? run.Scene);

        async Task Arrive(LoadingController loading)
        {
            ST.QuestManager.HideQuestNpcs();
            HoldHero(false);
            bool hasArrived = false;
            try
            {
                hasArrived = await mode.Arrive();
            }
            catch (Exception e)
            {
                Log.Exception(e, mode);
            }
            // Close the loading screen even if the game mode has failed. Otherwise it would stay forever.
            loading.LoadingFinish();
            if (hasArrived)
                arrived?.Invoke();
            else
                Return(mode, exited: null);
        }
    }

    /// <param name="exited">Called with true when the hero is back in the open world.</param>
    private void Return(IGameMode mode, Action<bool>? exited) => ReturnToOpenWorld(mode.Kind, mode.Assets, loading =>
    {
        loading.LoadingFinish();
        mode.OnLeft();
        SwitchGameMode(GameMode.OpenWorld);
        ST.QuestManager.UnHideQuestNpcs();
        mode.OnReturned();
        player.Release(mode);
        HoldHero(false);
        LandInWorld();
        exited?.Invoke(true);
    });

    private void ReturnToOpenWorld(GameMode mode, ST.AssetLoadType? assets, Action<LoadingController> arrive)
    {
        if (gameMode != mode)
            return;
        DisableAndHealHero();
        Travel(tip: null, loading => ST.LoadSceneAsync(
            GetWorldSceneName(), () => arrive(loading), assets is { } type ? new(type, ST.AssetLoadOperation.Unload) : null, isExitingGameMode: true));
    }

    /// <summary>Moves the hero to a position in a scene that has just been loaded.</summary>
    public void LandAt(Vector3 position, bool isHeroic = true)
    {
        // Reset the cooldown. Otherwise a hero who has just used a portal couldn't be moved.
        player.teleportOnCooldown = false;
        player.Teleport(position, isWithLoading: false, isWithHeroicLanding: isHeroic);
        player.SwitchState(player.Standing);
    }

    private void LandInWorld() => LandAt(GetValidPlayerSpawnPosition());

    /// <summary>Shows the hero from close up, then zooms out.</summary>
    public void ShowArrival()
    {
        var cameras = ST.CameraManager;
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
