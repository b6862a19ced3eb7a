using static Game.GameProgressConfig;

namespace Game;

public partial class LabyrinthController
{
    /// <summary>Ends the run early.</summary>
    /// <param name="exitedCallback">Called with true when the hero is back in the open world.</param>
    public void ExitLabyrinth(Action<bool>? exitedCallback, bool exitingBecauseOfFailedLevel)
    {
        if (!labyrinthStarted || !labyrinthActive)
            return;
        canExit = false;
        Hub.affixController.ResetAffixes();
        FinishLabyrinth(exitedCallback, isTimeUp: false);
    }

    public void FinishLabyrinth(Action<bool>? exitedCallback, bool isTimeUp)
    {
        const float resultDelay = 2;
        if (activeLabyrinthEnded)
            return;
        activeLabyrinthEnded = true;
        UseUpBoosts();
        ST.AudioManager.StopMusic();
        playerController.HoldBody(this, true);
        SetPlayerState(true);
        if (isTimeUp)
        {
            OfferMoreTime();
            return;
        }
        ShowText(ST.Text("exiting_x", ST.Text("labyrinth")));
        if (activeBoss.OrNull() is { IsDead: false } boss)
            boss.ResetBoss(dead: false);
        ST.EnemyManager.Clear();
        this.CallAfter(() => ShowResult(exitedCallback), resultDelay);
    }

    private static void ShowText(string text)
    {
        UI.AddNotification(text, NotificationType.System);
        UI.ShowAnimatedNotification(text, ST.Bad, 2);
    }

    private void OfferMoreTime()
    {
        const string placement = "LabyrinthExtendTime";
        pauseTime = true;
        Time.Stopped.Set(this, true);
        string title = ST.Text("time_is_up");
        ShowText(title);
        bool isForVideo = extensionCount < 1 && ST.AdsManager.IsRewardedAdAvailable(placement);
        UI.ShowGenericPopUpForced(
            title, ST.Text(
                "game_mode_about_to_fail_timer", ST.Text("labyrinth"), activeLabyrinthLevel, $"<color=green>+{LabyrinthSettings.extensionSeconds}</color>"),
            [
                new(ST.Text("exit"), ButtonGenericTypes.Negative, DeclineMoreTime),
                isForVideo
                    ? new(ST.Text("add"), ButtonGenericTypes.Positive, ExtendTime, shouldTriggerRewarded: true, rewardedPlacementId: placement)
                    : GenericPopUp.PopUpButton.ForGems(ST.Text("add"), PriceOfMoreTime(extensionCount), ExtendTime),
            ],
            450, hideCloseButtons: true);
    }

    /// <summary>Returns the price of another extension in gems. It doubles from the third extension on.</summary>
    public static long PriceOfMoreTime(int extensions) => ST.Doubled(LabyrinthSettings.extensionGemCostAfterFree, Math.Clamp(extensions, 1, 100) - 1);

    private void ExtendTime()
    {
        extensionCount++;
        timeLeft += LabyrinthSettings.extensionSeconds;
        Resume();
        ST.AudioManager.PlayMusic(Music);
        ReleaseHero();
        canExit = true;
    }

    private void DeclineMoreTime()
    {
        Resume();
        Hub.affixController.ResetAffixes();
        FinishLabyrinth(exitedCallback: null, isTimeUp: false);
    }

    private void Resume()
    {
        activeLabyrinthEnded = pauseTime = false;
        Time.Stopped.Set(this, false);
    }

    private void ShowResult(Action<bool>? exitedCallback)
    {
        var panel = Show<LabyrinthEndUiController>("LabyrinthEndUi");
        panel.SetUpForLabyrinth(activeLabyrinthLevel, () => Hub.EndLabyrinth(exitedCallback));
        panel.ShowOutcome(Outcome(), bossKilled > 0);
        Hub.CollectAll();
        panel.ShowCollectedLoot(Hub.collectionRecorder.EndRecording());
    }

    private string Outcome()
    {
        const int neededVictories = LabyrinthSettings.nextLevelUnlockConditionAsCompletePreviousLevelTimes;
        int victories = ST.SaveManager.playerProgressData.labyrinthData.completedLevels.GetValueOrDefault(activeLabyrinthLevel);
        return bossKilled == 0 ? ST.Text("labyrinth_boss_waits")
            : victories <= neededVictories && Enum.IsDefined((LabyrinthEnvironment)activeLabyrinthLevel)
            ? ST.Text("labyrinth_victory_x", victories, neededVictories)
            : ST.Text("boss_defeated_game_mode");
    }

    /// <summary>Saves the victory immediately, so that it counts however the run ends.</summary>
    private void RecordVictory()
    {
        OnLabyrinthCompleted.Raise();
        var completed = ST.SaveManager.playerProgressData.labyrinthData.completedLevels;
        completed[activeLabyrinthLevel] = completed.GetValueOrDefault(activeLabyrinthLevel) + 1;
        ST.SaveManager.playerAccountData.shopData.heroPass.GainXp(GameProgressConfig.ShopSettings.HeroPass.heroPassXpPerLabCompletion);
        CountRun();
        ST.SaveManager.ForcedRemoteAndLocalSave();
    }

    private static void CountRun() => ST.SaveManager.playerProgressData.ProgressStatistics(Statistics.LabyrinthCompleted, 1);

    /// <summary>Removes everything that belongs to the run. Called when the hero is back in the open world.</summary>
    public void EndLabyrinth()
    {
        // Also count runs without a victory, unless the level couldn't be created or the player hasn't started.
        if (setUpComplete && labyrinthStarted && bossKilled == 0)
            CountRun();
        positionCircle.OrNull()?.Object.Destroy();
        loadingBlocker.OrNull()?.Destroy();
        playerController.stats.RemoveBonuses(chosenBonuses);
        Hub.collectionRecorder.EndRecording();
        canExit = isBossRevealed = isLedToFires = labyrinthActive = bossCheckpointSet = labyrinthStarted = setUpComplete = false;
        reviveCount = extensionCount = treasuresLeft = rewardsLeft = walkedNodes = bossKilled = 0;
        timeAccumulator = 0;
        activeLabyrinth = null;
        walls = null;
        activeBoss = null;
        positionCircle = null;
        sceneReferences = null!;
        // Clear the results of the last raycast, which would keep the whole level in memory.
        Array.Clear(raycastHits);
        hiddenTiles.Clear();
        undiscovered.Clear();
        wonders.Clear();
        spawnedRewards.Clear();
        cachedRandomPositions.Clear();
        ST.EnemyManager.Clear();
        Time.Stopped.Set(this, false);
        header.ResetAll();
        header.Object.Active = false;
        Unsubscribe();
        ST.SaveManager.ForcedRemoteAndLocalSave();
    }
}
