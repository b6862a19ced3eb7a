using System.Collections;
using System.Numerics;
using Newtonsoft.Json;

namespace Game;

/// <summary>
/// The player's save while the game is running. To save something, change it in one of the three records, then call <see cref="SavePlayerProgressData"/>,
/// or <see cref="ForcedRemoteAndLocalSave"/> if the change must reach the server immediately.
/// </summary>
public partial class SaveManager : Component
{
    private const float localSaveSpamInterval = 1;
    private const float remoteSaveSpamInterval = 120;
    private const float RemoteSaveCooldownAfterLoading = 5;
    private const int SecondsBetweenLocalSaves = 15;
    private const int SecondsBetweenRemoteSaves = 120;

    /// <summary>Seconds without an answer from the server after which saving counts as failing.</summary>
    private const double MaxAnswerTime = 30;

    /// <summary>Seconds until a save is sent again that the server hasn't stored.</summary>
    private const int SecondsToRetry = 5;

    /// <summary>Seconds until the player learns that saving fails. By then, it has been tried again. The warning is repeated if the problem lasts.</summary>
    private const int SecondsUntilWarning = 8, SecondsBetweenWarnings = 300;

    // Ids of the delayed calls that save. A new request replaces the pending call with the same id, so each frame saves only once.
    private const string LocalSaveCall = "50530302";
    private const int ForcedSaveCall = 30530302;

    private readonly Wait oneSecondInterval = Wait.Beat(1);
    private bool isDataLoadedAndReady;
    private bool SaveAllLocalOnCooldown;

    /// <summary>Whether a save was requested during the cooldown. It is written when the cooldown ends.</summary>
    private bool isLocalSavePending;

    private bool SaveAllRemoteOnCooldown = true;

    /// <summary>Whether the server hasn't stored the save that was sent last.</summary>
    private bool isRemoteSaveFailing;

    /// <summary>Waits for the server's next answer to a save. The answer may be lost although the connection lasts.</summary>
    private Call answerTimeout;

    /// <summary>Text for the current problem with saving, or null if there is none.</summary>
    private string? problem;
    private int secondsWithProblem;

    /// <summary>Whether the player has logged out or deleted the account. The game then ends without saving.</summary>
    [NotAuthored] public bool isApplicationQuitBecauseOfLogout;

    [NotAuthored] public PlayerProgressData playerProgressData { get; private set; } = null!;
    [NotAuthored] public PlayerWorldData playerWorldData { get; private set; } = null!;
    [NotAuthored] public PlayerAccountData playerAccountData { get; private set; } = null!;

    /// <summary>Version of the game that wrote the loaded save.</summary>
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

    protected override void FirstFrame() => Run(PeriodicUpdates());

    protected override void Quitting()
    {
        // No more frames will run, so a delayed save would be too late.
        if (isDataLoadedAndReady && !isApplicationQuitBecauseOfLogout)
            SaveNow();
    }

    /// <summary>
    /// Saves on the device. Calls within the same frame are combined. The save is written at most once per second, so it can be delayed by up to a second.
    /// </summary>
    /// <param name="isForced">Whether to save without this delay.</param>
    public void SaveAll_Local(bool isForced)
    {
        Calls.Cancel(LocalSaveCall);
        Calls.After(this, 0, () => SaveOperation(isForced), realTime: true, id: LocalSaveCall);
    }

    /// <summary>Saves on the device and waits until the save is on the disk. Call this before something that can't be undone, for example a payment.</summary>
    public void SaveNow()
    {
        if (SignedInPlayerId is not { } playerId)
            return;
        WriteLocalCopyNow(GetCombinedPlayerSaveDataJson(), playerId);
        Preferences.Flush();
    }

    /// <summary>
    /// Runs <paramref name="request"/> as soon as the server has stored the save. Use this for requests that the player pays for, because the save contains the
    /// payment. If the save isn't stored within 10 seconds, tells the player and runs <paramref name="giveUp"/> instead.
    /// </summary>
    public void SaveBefore(Action request, Action? giveUp = null) => ScheduleForcedRemoteSave(this.AnswerInTime(isStored =>
    {
        if (isStored)
        {
            request();
            return;
        }
        Warn("save_before_request_failed");
        giveUp?.Invoke();
    }));

    /// <summary>Saves everything on the device, within a second. The next two methods do the same.</summary>
    public void SavePlayerProgressData() => SaveAll_Local(isForced: false);

    public void SavePlayerAccountData() => SaveAll_Local(isForced: false);

    public void SavePlayerWorldData() => SaveAll_Local(isForced: false);

    /// <summary>Saves on the server and on the device, without a cooldown. Calls within the same frame are combined.</summary>
    /// <param name="successSet">
    /// Receives whether the server has stored the save. Of several calls within the same frame, only the last one gets an answer.
    /// </param>
    public void ForcedRemoteAndLocalSave(Action<bool>? successSet = null)
    {
        Calls.Cancel(LocalSaveCall);
        Calls.Cancel(ForcedSaveCall);
        Calls.After(this, 0, () => ScheduleForcedRemoteSave(successSet), realTime: true, id: ForcedSaveCall);
    }

    /// <summary>Returns the whole save as JSON, with all current values.</summary>
    public string GetCombinedPlayerSaveDataJson()
    {
        DoDataUpdatesPreSave();
        return JsonConvert.SerializeObject(new CombinedPlayerSaveData(playerProgressData, playerWorldData, playerAccountData), jsonSettings);
    }

    public int GetSessionCount() => playerProgressData.sessionCount;

    /// <summary>
    /// Records the hero's position in the open world. If he is dead, records the checkpoint instead. While he rides a rope or rail cart, keeps the position
    /// from before the ride, because he could drown or fall at the current one.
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

    /// <summary>Returns the position at which the hero revives.</summary>
    public Vector3 GetPlayerLastCheckpoint() =>
        ST.GameplayManager.ActiveMode?.Checkpoint
        ?? (playerWorldData.lastCheckpoint is [var x, var y, var z, ..] ? new Vector3(x, y, z) : Vector3.Zero);

    public void SetPlayerLastCheckpoint(Vector3 position) => playerWorldData.lastCheckpoint = [position.X, position.Y, position.Z];

    private void UpdateSessionCount() => playerProgressData.sessionCount++;

    private IEnumerator PeriodicUpdates()
    {
        int localTimer = 0, remoteTimer = 0;
        while (true)
        {
            yield return oneSecondInterval;
            UpdatePlayerTimeSpentPlaying();
            // If another save has just been written, wait until its cooldown is over.
            if (++localTimer >= SecondsBetweenLocalSaves && !SaveAllLocalOnCooldown)
            {
                SaveAll_Local(isForced: false);
                localTimer = 0;
            }
            if (++remoteTimer >= SecondsBetweenRemoteSaves && !SaveAllRemoteOnCooldown)
            {
                SaveAll_Remote(isForced: false);
                remoteTimer = 0;
            }
            CheckForProblem();
        }
    }

    /// <summary>Called every second. Repeats a save that the server hasn't stored, and warns the player if saving continues to fail.</summary>
    private void CheckForProblem()
    {
        string? current = Preferences.IsFailing ? "save_not_written" : isRemoteSaveFailing ? "save_not_on_server" : null;
        secondsWithProblem = current == problem ? secondsWithProblem + 1 : 0;
        problem = current;
        if (problem is null)
            return;
        if (isRemoteSaveFailing && secondsWithProblem % SecondsToRetry == SecondsToRetry - 1)
            ScheduleForcedRemoteSave(null);
        if (secondsWithProblem % SecondsBetweenWarnings == SecondsUntilWarning)
            Warn(problem);
    }

    private static void Warn(string key) => ST.UIManager.OrNull()?.AddNotification($"<color=red>{ST.Text(key)}</color>", NotificationType.System);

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
            isLocalSavePending = true;
            return;
        }
        SaveAllLocalOnCooldown = true;
        this.CallAfter(EndLocalSaveCooldown, localSaveSpamInterval, isTimeScaleDependent: false);
        // An ordinary save has always counted twice: here, and in GetCombinedPlayerSaveDataJson. This does no harm, because the count only has to grow.
        playerProgressData.saveCount++;
        WriteLocalCopy(GetCombinedPlayerSaveDataJson(), playerId);
    }

    private void EndLocalSaveCooldown()
    {
        SaveAllLocalOnCooldown = false;
        if (isLocalSavePending)
            SaveAll_Local(isForced: false);
    }

    private void SaveAll_Remote(bool isForced)
    {
        if (!OutsideServices.AreSet || !OutsideServices.Current.Accounts.IsAuthorized || (SaveAllRemoteOnCooldown && !isForced))
            return;
        StartRemoteSaveCooldown(remoteSaveSpamInterval);
        ForcedRemoteAndLocalSave();
    }

    private void StartRemoteSaveCooldown(float seconds)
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
        {
            if (!answerTimeout.IsWaiting)
                answerTimeout = Calls.After(this, MaxAnswerTime, () => isRemoteSaveFailing = true, realTime: true);
            server.SendSaveGame(text, OnAnswer: isStored =>
            {
                answerTimeout.Cancel();
                isRemoteSaveFailing = !isStored;
                successSet?.Invoke(isStored);
            });
        }
        else
            successSet?.Invoke(false);
        WriteLocalCopy(text, playerId);
    }

    private void DoDataUpdatesPreSave()
    {
        UpdatePlayerProgressDataBeforeSave();
        UpdatePlayerLastPositionKnown();
        if (ST.GameplayManager.OrNull() is { isLootRestored: true } hub)
            playerWorldData.lyingLoot = [.. ItemDropController.UncollectedLoot, .. hub.Owed];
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
