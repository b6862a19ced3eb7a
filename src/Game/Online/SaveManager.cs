using System.Collections;
using System.Numerics;
using Newtonsoft.Json;

namespace Game;

/// <summary>
/// The player's save while the game runs. Features change the three records in place and then ask for a save:
/// <see cref="SaveAll_Local"/> after ordinary changes, <see cref="ForcedRemoteAndLocalSave"/> after what must reach the server at once.
/// </summary>
public partial class SaveManager : Component
{
    private const float localSaveSpamInterval = 1;
    private const float remoteSaveSpamInterval = 120;
    private const float RemoteSaveRestAfterLoading = 5;
    private const int LocalSaveSeconds = 15;
    private const int SecondsBetweenWarnings = 15;
    private const int RemoteSaveSeconds = 120;

    // Requests of one frame fall together, each kind under its own id.
    private const string LocalSaveCall = "50530302";
    private const int ForcedSaveCall = 30530302;

    private readonly Wait oneSecondInterval = Wait.Beat(1);
    private bool isDataLoadedAndReady;
    private bool SaveAllLocalOnCooldown;

    /// <summary>Something has changed since the last save, and nothing else might write it for a long time.</summary>
    private bool isLocalSaveDue;

    private bool SaveAllRemoteOnCooldown = true;

    /// <summary>Set when the player signs out or deletes the account.</summary>
    [NotAuthored] public bool isApplicationQuitBecauseOfLogout;

    [NotAuthored] public PlayerProgressData playerProgressData { get; private set; } = null!;
    [NotAuthored] public PlayerWorldData playerWorldData { get; private set; } = null!;
    [NotAuthored] public PlayerAccountData playerAccountData { get; private set; } = null!;

    /// <summary>The version of the game that wrote the loaded save.</summary>
    [NotAuthored] public string LoadedGameDataVersion { get; private set; } = "";

    protected override void Created()
    {
        RootManager.saveManager = this;
        LoadSaveDatas();
        UpdateSessionCount();
        if (ST.GameServerManager.OrNull() is not { } server)
            return;
        server.OnError += OnGameServerError;
    }

    protected override void Started() => Run(PeriodicUpdates());

    /// <summary>No further frame comes: what was played since the last save is written here.</summary>
    protected override void Quitting()
    {
        if (isDataLoadedAndReady && !isApplicationQuitBecauseOfLogout)
            SaveNow();
    }

    protected override void Destroyed()
    {
        if (ST.GameServerManager.OrNull() is not { } server)
            return;
        server.OnError -= OnGameServerError;
    }

    /// <summary>
    /// Writes the save on the device in the next update, once for all requests of a frame and at most once a second: those in between are answered by one save
    /// when the second is over.
    /// </summary>
    public void SaveAll_Local(bool isForced)
    {
        Calls.Cancel(LocalSaveCall);
        Calls.After(this, 0, () => SaveOperation(isForced), realTime: true, id: LocalSaveCall);
    }

    /// <summary>Returns when the save is on the device's disk: for what must be known before something that nobody can take back.</summary>
    public void SaveNow()
    {
        if (SignedInPlayerId is not { } playerId)
            return;
        WriteLocalCopyNow(GetCombinedPlayerSaveDataJson(), playerId);
        Preferences.Flush();
    }

    /// <summary>Asks the server for something that only the save can account for: this save is on its way there first.</summary>
    public void SaveBefore(Action request) => ScheduleForcedRemoteSave(isSent =>
    {
        if (isSent)
            request();
    });

    public void SavePlayerProgressData() => SaveAll_Local(false);

    public void SavePlayerAccountData() => SaveAll_Local(false);

    public void SavePlayerWorldData() => SaveAll_Local(false);

    /// <summary>Sends the save to the server and writes it on the device, in the next update.</summary>
    /// <param name="successSet">
    /// Whether the save was sent. Of several requests in one frame only the last is answered.
    /// </param>
    public void ForcedRemoteAndLocalSave(Action<bool>? successSet = null)
    {
        Calls.Cancel(LocalSaveCall);
        Calls.Cancel(ForcedSaveCall);
        Calls.After(this, 0, () => ScheduleForcedRemoteSave(successSet), realTime: true, id: ForcedSaveCall);
    }

    /// <summary>The text of the whole save as it stands now.</summary>
    public string GetCombinedPlayerSaveDataJson()
    {
        DoDataUpdatesPreSave();
        return JsonConvert.SerializeObject(new CombinedPlayerSaveData(playerProgressData, playerWorldData, playerAccountData), jsonSettings);
    }

    public int GetSessionCount() => playerProgressData.sessionCount;

    /// <summary>
    /// Notes where the hero stands, in the open world only: other modes are left to there. Who lies dead goes on at the checkpoint, and who is carried where he
    /// got on: below a rope he would drown, or fall.
    /// </summary>
    public void UpdatePlayerLastPositionKnown()
    {
        if (ST.IsSceneTransitioning || ST.GameplayManager.OrNull() is not { gameMode: GameMode.OpenWorld } hub
            || hub.player.OrNull() is not { IsCarried: false } hero)
            return;
        var position = hero.IsDead ? GetPlayerLastCheckpoint() : hero.Transform.Position;
        playerWorldData.lastPosition = [position.X, position.Y, position.Z];
        playerWorldData.lastWorldIndex = hub.GetWorldLevel();
    }

    /// <summary>Where the hero comes back to life.</summary>
    public Vector3 GetPlayerLastCheckpoint() =>
        ST.GameplayManager.ActiveMode?.Checkpoint
        ?? (playerWorldData.lastCheckpoint is [var x, var y, var z, ..] ? new Vector3(x, y, z) : Vector3.Zero);

    public void SetPlayerLastCheckpoint(Vector3 position) => playerWorldData.lastCheckpoint = [position.X, position.Y, position.Z];

    private void UpdateSessionCount() => playerProgressData.sessionCount++;

    private IEnumerator PeriodicUpdates()
    {
        int localTimer = 0, remoteTimer = 0, warningTimer = 0;
        while (true)
        {
            yield return oneSecondInterval;
            UpdatePlayerTimeSpentPlaying();
            // Not during the rest after another save, which holds nearly as much: it comes a second later.
            if (++localTimer >= LocalSaveSeconds && !SaveAllLocalOnCooldown)
            {
                SaveAll_Local(false);
                localTimer = 0;
            }
            if (!Preferences.IsFailing)
                warningTimer = 0;
            else if (warningTimer++ % SecondsBetweenWarnings == 0)
                ST.UIManager.OrNull()?.AddNotification($"<color=red>{ST.Text("save_not_written")}</color>", NotificationType.System);
            if (++remoteTimer >= RemoteSaveSeconds && !SaveAllRemoteOnCooldown)
            {
                SaveAll_Remote(false);
                remoteTimer = 0;
            }
        }
    }

    private void UpdatePlayerTimeSpentPlaying()
    {
        if (isDataLoadedAndReady)
            playerAccountData.playerTimeSpentPlaying++;
    }

    private void SaveOperation(bool isForced)
    {
        if (SignedInPlayerId is not { } playerId)
            return;
        if (SaveAllLocalOnCooldown && !isForced)
        {
            isLocalSaveDue = true;
            return;
        }
        SaveAllLocalOnCooldown = true;
        this.CallAfter(EndRest, localSaveSpamInterval, isTimeScaleDependent: false);
        // Again for the text below: each ordinary save raises the count of saves by two.
        DoDataUpdatesPreSave();
        WriteLocalCopy(GetCombinedPlayerSaveDataJson(), playerId);
    }

    private void EndRest()
    {
        SaveAllLocalOnCooldown = false;
        if (isLocalSaveDue)
            SaveAll_Local(false);
    }

    private void SaveAll_Remote(bool isForced)
    {
        if (!OutsideServices.AreSet || !OutsideServices.Current.Accounts.IsAuthorized || (SaveAllRemoteOnCooldown && !isForced))
            return;
        RestFromRemoteSaves(remoteSaveSpamInterval);
        ForcedRemoteAndLocalSave();
    }

    private void RestFromRemoteSaves(float seconds)
    {
        SaveAllRemoteOnCooldown = true;
        this.CallAfter(() => SaveAllRemoteOnCooldown = false, seconds);
    }

    private void ScheduleForcedRemoteSave(Action<bool>? successSet)
    {
        if (SignedInPlayerId is not { } playerId)
        {
            successSet?.Invoke(false);
            return;
        }
        string text = GetCombinedPlayerSaveDataJson();
        if (ST.GameServerManager.OrNull() is { } server)
            server.SendSaveGame(text, () => successSet?.Invoke(true), _ => successSet?.Invoke(false));
        else
            successSet?.Invoke(false);
        WriteLocalCopy(text, playerId);
    }

    private void DoDataUpdatesPreSave()
    {
        UpdatePlayerProgressDataBeforeSave();
        UpdatePlayerLastPositionKnown();
        if (ST.GameplayManager.OrNull() is { isLootBack: true } hub)
            playerWorldData.lyingLoot = [.. ItemDropController.Lying, .. hub.Owed];
        playerAccountData.lastDate = ZavikTimeManager.ServerTime;
        playerProgressData.saveCount++;
    }

    private void UpdatePlayerProgressDataBeforeSave()
    {
        if (ST.GameplayManager.OrNull()?.playerLevelController.OrNull() is not { } leveling)
            return;
        playerProgressData.level = leveling.playerLevel;
        playerProgressData.xp = leveling.currentXp;
    }

    private static void OnGameServerError(ErrorData data)
    {
        if (data.Code == ErrorPacketCode.SaveGameError)
            Log.Error("Save Game Error: " + data.Message);
    }
}
