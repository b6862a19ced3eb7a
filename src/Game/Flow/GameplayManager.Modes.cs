using System.Numerics;

namespace Game;

public partial class GameplayManager
{
    private QVInventory.QVConsumableItemData? customizationTicket;

    /// <summary>The one place where the mode changes.</summary>
    public void SwitchGameMode(GameMode mode)
    {
        gameMode = mode;
        lastPlayerPosition = nowhere;
        if (ST.UIManager.OrNull() is { } ui)
        {
            // Questions of the world, such as a portal's, close: whoever asked them is not in the mode.
            ui.TriggerCloseBottomPopUps();
            ui.ShowMenuButton();
        }
        OnGameModeChange?.Invoke(mode);
        UpdateShopBundleEligibility();
        if (mode == GameMode.OpenWorld)
            PlayWorldMusic();
    }

    // Into a mode.

    public void StartClanRaid(Action? doOnLoaded) =>
        Enter(guildController, guildController.TripToRaid, arrived: () => this.CallAfter(doOnLoaded, 0.1f));

    public void StartLabyrinth(int selectedLevel) => Enter(labyrinthController, () => labyrinthController.TripTo(selectedLevel));

    public void StartBossTower(int selectedLevel) => Enter(bossTowerController, () => bossTowerController.TripTo(selectedLevel));

    public void StartProvingGrounds() => Enter(provingGroundsController, provingGroundsController.TripToWaves);

    /// <param name="forceStart">A restart from inside the rift: the place in the world was kept when it was left.</param>
    public void StartEternalRift(int selectedLevel, bool heroic, bool continueSession, bool forceStart) =>
        Enter(eternalRiftController, () => eternalRiftController.TripTo(selectedLevel, heroic, continueSession), isRestart: forceStart);

    /// <param name="ticket">Used up when the player is done.</param>
    public void StartCustomization(QVInventory.QVConsumableItemData? ticket = null)
    {
        if (!CanLeaveOpenWorld)
            return;
        customizationTicket = ticket;
        if (ticket is not null)
            ST.SaveManager.playerAccountData.outfitBeforeTicket = ST.SaveManager.playerAccountData.outfitData.Copy();
        LeaveOpenWorld(GameMode.Customization);
        Travel("", loading => ST.LoadSceneAsync("Customization", () => Arrive(loading)));

        void Arrive(LoadingController loading)
        {
            ST.UIManager.HideAllMainCanvas(true);
            SetMainLight(false);
            loading.LoadingFinish();
            ST.QuestManager.HideQuestNpcs();
            ST.CameraManager.SwitchCameraTo(CameraState.Menu);
            ST.AudioManager.PlayMusic("MenuTheme", true, false);
            HoldHero(true);
        }
    }

    /// <summary>There is no way into these rooms yet, and nothing asks for one.</summary>
    public void StartRoomsOfCuriosities() { }

    // Back to the world.

    public void EndClanRaid(Action<bool>? exited) => Return(guildController, exited);

    public void EndLabyrinth(Action<bool>? exited) => Return(labyrinthController, exited);

    public void EndBossTower(Action<bool>? exited) => Return(bossTowerController, exited);

    public void EndProvingGrounds() => Return(provingGroundsController, player.RiseAfterExit);

    public void EndEternalRift(Action<bool>? exited) => Return(eternalRiftController, exited);

    public void EndCustomization()
    {
        var account = ST.SaveManager.playerAccountData;
        var outfit = account.outfitData;
        if (gameMode == GameMode.Customization)
            player.charTypeReferences.charDresser.WearOutfit(outfit, false).Forget();
        if (customizationTicket is { } ticket)
        {
            (customizationTicket, account.outfitBeforeTicket) = (null, null);
            player.inventory.ConsumableUsed(ticket);
        }
        GoHome(GameMode.Customization, null, loading =>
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
            // Whether he wears his helmet is an option.
            ST.SaveManager.SaveOptions();
            ST.SaveManager.ForcedRemoteAndLocalSave();
        });
    }

    public void EndRoomsOfCuriosities(Action<bool>? exited) { }

    /// <summary>Home from a mode's first page: nothing of the run has begun.</summary>
    public void TurnBack()
    {
        if (ActiveMode is { } mode)
            Return(mode, null);
    }

    // The steps that all of them share.

    /// <summary>A dead hero stays in the world, where a window asks him how to go on: in a mode nothing would.</summary>
    private bool CanLeaveOpenWorld => gameMode == GameMode.OpenWorld && !player.IsDead;

    /// <summary>The hero's body stands still until the arrival frees it.</summary>
    /// <param name="keepsPlace">The hero comes back to where he stands now.</param>
    private void LeaveOpenWorld(GameMode mode, bool keepsPlace = true)
    {
        const float puffSeconds = 1.5f;
        if (keepsPlace)
            ST.SaveManager.UpdatePlayerLastPositionKnown();
        SwitchGameMode(mode);
        RestHero();
        HoldHero(true);
        ST.ContentManager.GetPrefabNonAsync("EnemyDeathPoof")?.Instantiate(player.Transform.Position, Quaternion.Identity).Destroy(puffSeconds);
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
    /// <param name="place">Null is the world.</param>
    private void Travel(string? tip, Func<LoadingController, Task> changeScene, string? place = null)
    {
        var loading = ST.UIManager.Loading(null, tip, place);
        loading.invokeOnComplete = () => changeScene(loading).Forget();
        loading.isIndefinite = true;
        Run(loading.Started());
        ST.AudioManager.StopMusic();
    }

    /// <param name="prepare">Sets the run up, before anything changes.</param>
    /// <param name="arrived">When he stands there.</param>
    /// <param name="isRestart">From inside the mode; else only who is in the open world gets in.</param>
    private void Enter(IGameMode mode, Func<Trip> prepare, Action? arrived = null, bool isRestart = false)
    {
        if (!isRestart && !CanLeaveOpenWorld)
            return;
        var trip = prepare();
        LeaveOpenWorld(mode.Kind, keepsPlace: !isRestart);
        Travel(
            trip.Tip, loading => ST.LoadSceneAsync(trip.Scene, () => Arrive(loading).Forget(), new(mode.Assets, ST.AssetLoadOperation.Load, trip.Enemies)),
            trip.Place ?? trip.Scene);

        async Task Arrive(LoadingController loading)
        {
            ST.QuestManager.HideQuestNpcs();
            HoldHero(false);
            bool isThere = false;
            try
            {
                isThere = await mode.Arrive();
            }
            catch (Exception e)
            {
                Log.Exception(e, mode);
            }
            // Also when the mode has failed: the loading screen must not stay for ever.
            loading.LoadingFinish();
            if (isThere)
                arrived?.Invoke();
            else
                Return(mode, null);
        }
    }

    /// <param name="exited">Hears that he is home.</param>
    private void Return(IGameMode mode, Action<bool>? exited) => GoHome(mode.Kind, mode.Assets, loading =>
    {
        loading.LoadingFinish();
        mode.Left();
        SwitchGameMode(GameMode.OpenWorld);
        ST.QuestManager.UnHideQuestNpcs();
        mode.CameHome();
        // Whichever way out he took, also from a page on which the mode still held him.
        player.HoldBody(mode, false);
        HoldHero(false);
        LandInWorld();
        exited?.Invoke(true);
    });

    private void GoHome(GameMode mode, ST.AssetLoadType? assets, Action<LoadingController> arrive)
    {
        if (gameMode != mode)
            return;
        RestHero();
        Travel(null, loading => ST.LoadSceneAsync(
            GetWorldSceneName(), () => arrive(loading), assets is { } type ? new(type, ST.AssetLoadOperation.Unload) : null, isExitingGameMode: true));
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
