using static Game.GameProgressConfig;

namespace Game;

// The time is over, or the player leaves; what the run has brought.
public partial class LabyrinthController
{
    /// <summary>Leaves a run early.</summary>
    /// <param name="exitedCallback">Hears whether it was left.</param>
    public void ExitLabyrinth(Action<bool>? exitedCallback, bool exitingBecauseOfFailedLevel)
    {
        if (!labyrinthStarted || !labyrinthActive)
            return;
        canExit = false;
        Hub.affixController.ResetAffixes();
        FinishLabyrinth(exitedCallback, false);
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
        Tell(ST.Text("exiting_x", ST.Text("labyrinth")));
        if (activeBoss.OrNull() is { IsDead: false } boss)
            boss.ResetBoss(false);
        ST.EnemyManager.Clear();
        this.CallAfter(() => ShowResult(exitedCallback), resultDelay);
    }

    private static void Tell(string text)
    {
        UI.AddNotification(text, NotificationType.System);
        UI.ShowAnimatedNotification(text, ST.Bad, 2);
    }

    // One more minute.

    private void OfferMoreTime()
    {
        const string placement = "LabyrinthExtendTime";
        pauseTime = true;
        Time.Stopped.Set(this, true);
        string title = ST.Text("time_is_up");
        Tell(title);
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

    /// <summary>It doubles with each extension of a run after the first.</summary>
    public static long PriceOfMoreTime(int extensions) => ST.Doubled(LabyrinthSettings.extensionGemCostAfterFree, Math.Clamp(extensions, 1, 100) - 1);

    private void ExtendTime()
    {
        extensionCount++;
        timeLeft += LabyrinthSettings.extensionSeconds;
        GoOn();
        ST.AudioManager.PlayMusic(Music);
        GiveBackHero();
        canExit = true;
    }

    private void DeclineMoreTime()
    {
        GoOn();
        Hub.affixController.ResetAffixes();
        FinishLabyrinth(null, false);
    }

    private void GoOn()
    {
        activeLabyrinthEnded = pauseTime = false;
        Time.Stopped.Set(this, false);
    }

    // The result.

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
        const int needed = LabyrinthSettings.nextLevelUnlockConditionAsCompletePreviousLevelTimes;
        int victories = ST.SaveManager.playerProgressData.labyrinthData.completedLevels.GetValueOrDefault(activeLabyrinthLevel);
        return bossKilled == 0 ? ST.Text("labyrinth_boss_waits")
            : victories <= needed && Enum.IsDefined((LabyrinthEnvironment)activeLabyrinthLevel) ? ST.Text("labyrinth_victory_x", victories, needed)
            : ST.Text("boss_defeated_game_mode");
    }

    /// <summary>The boss is dead, and that counts, whatever becomes of the run.</summary>
    private void BookVictory()
    {
        OnLabyrinthCompleted?.Invoke();
        var completed = ST.SaveManager.playerProgressData.labyrinthData.completedLevels;
        completed[activeLabyrinthLevel] = completed.GetValueOrDefault(activeLabyrinthLevel) + 1;
        ST.SaveManager.playerAccountData.shopData.heroPass.GainXp(GameProgressConfig.ShopSettings.HeroPass.heroPassXpPerLabCompletion);
        CountRun();
        ST.SaveManager.ForcedRemoteAndLocalSave();
    }

    private static void CountRun() => ST.SaveManager.playerProgressData.ProgressStatistics(Statistics.LabyrinthCompleted, 1);

    /// <summary>The world is there again, and nothing of the run is left.</summary>
    public void EndLabyrinth()
    {
        // A level that could not be made was no run, nor one that was never begun.
        if (setUpComplete && labyrinthStarted && bossKilled == 0)
            CountRun();
        positionCircle.OrNull()?.Object.Destroy();
        loadingBlocker.OrNull()?.Destroy();
        if (isSpeedBoostActive)
            playerController.stats.AddStat(Stat.MovementSpeed, -LabyrinthSettings.labyrinthSpeedBoostAmount);
        Hub.collectionRecorder.EndRecording();
        canExit = isSpeedBoostActive = isBossRevealed = isLedToFires = labyrinthActive = bossCheckpointSet = labyrinthStarted = setUpComplete = false;
        reviveCount = extensionCount = treasuresLeft = rewardsLeft = walkedNodes = bossKilled = 0;
        timeAccumulator = 0;
        (activeLabyrinth, walls, activeBoss, positionCircle, sceneReferences) = (null, null, null, null, null!);
        // What the camera last met would keep the whole level in memory.
        Array.Clear(results);
        hiddenTiles.Clear();
        undiscovered.Clear();
        wonders.Clear();
        spawnedRewards.Clear();
        cachedRandomPositions.Clear();
        ST.EnemyManager.Clear();
        playerController.HoldBody(this, false);
        Time.Stopped.Set(this, false);
        header.ResetAll();
        header.Object.Active = false;
        UI.MainMenuView.OrNull()?.RefreshSpecificBadge(MenuButtonType.Adventure);
        Listen(false);
        ST.SaveManager.ForcedRemoteAndLocalSave();
    }
}
