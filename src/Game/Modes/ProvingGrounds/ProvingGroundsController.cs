using System.Collections;
using System.Numerics;
using static Game.ProvingGroundsController.ProvingGroundsFeatureSettings;

namespace Game;

/// <summary>Runs the proving grounds: three minutes against endless waves of enemies. A high combo skips waves.</summary>
public partial class ProvingGroundsController : Component
{
    private const float baseOffset = 4.75f, ringPadding = 2.25f, RestSeconds = 3;
    private const int maxRings = 5;

    public enum ProvingGroundsEndState
    {
        Failed = 0,
        TimeOut = 1,
        Exit = 2,
    }

    /// <summary>Number of enemies killed in the current wave, and in the whole run.</summary>
    [NotAuthored] public int activeWaveKillCount, activeTotalKillCount;

    /// <summary>Number of soul gems gained in this run.</summary>
    [NotAuthored] public long rewardGained;

    /// <summary>Whether a run has started. Stays true until the open world has loaded.</summary>
    [NotAuthored] public bool isActive;

    /// <summary>Whether enemies appear and the timer runs.</summary>
    [NotAuthored] public bool waveActive;

    /// <summary>Whether the run is over. The hero may still be there.</summary>
    [NotAuthored] public bool provingGroundsEnded;

    [NotAuthored] public int activeComboCount, currentWave;

    private int nextRing = 1, cachedPreviousHighestWave, cachedPreviousCheckPoint;
    private ProvingGroundsHeader? activeHeader;
    private List<AffixController.AffixType>? decidedHeroicModeAffixes;
    private SceneObject? loadingBlocker;
    private Call comboEnd;

    /// <summary>Raised when a run has ended for any reason, or has been swept.</summary>
    public Event OnProvingGroundsComplete = new();

    private static GameplayManager Hub => ST.GameplayManager;

    private static PlayerController player => Hub.player;

    private static UIManager UI => ST.UIManager;

    private static HeaderTimeLeftController timeLeftController => UI.headerController!.timeLeftController;

    private static ProvingGroundsData provingGroundsData => ST.SaveManager.playerProgressData.provingGroundsData;

    private static int currentAliveEnemies => ST.EnemyManager.GetActiveEnemyCount();

    /// <summary>Whether a run is in progress.</summary>
    public bool canExit => isActive && !provingGroundsEnded;

    /// <summary>Not used by the game.</summary>
    public int GetCurrentWave() => currentWave;

    public float GetWaveProgress() => (float)activeWaveKillCount / perWaveKillTargetCount;

    public List<EnemyType> GetEnemyTypes() => GetAllEnemyTypesForLoading();

    /// <summary>Counts a run that has ended or has been swept.</summary>
    public void ExternalProvingGroundsInvoke()
    {
        ST.SaveManager.playerProgressData.ProgressStatistics(Statistics.ProvingGroundsCompleted, 1);
        OnProvingGroundsComplete.Raise();
    }

    public void ShowStartUi()
    {
        loadingBlocker = UI.ShowGenericLoading("");
        player.HoldBody(this, true);
        this.CallAfter(ShowStartPage, 1.5f);
    }

    private void ShowStartPage()
    {
        // Keep the affixes if the player turns back. Otherwise they could enter again and again until they like the affixes.
        decidedHeroicModeAffixes = provingGroundsData.IsHeroicModeActive()
            ? provingGroundsData.drawnAffixes ??= Hub.affixController.GetRandomUniqueAffixTypes(randomAffixCount)
            : null;
        ST.SaveManager.SavePlayerProgressData();
        loadingBlocker.OrNull()?.Destroy();
        UI.UIPlayMode();
        Hub.regionController.HideRegionNotification();
        ST.ContentManager.InstantiatePrefabNonAsync("ProvingGroundsStartUi", parent: UI.OverlayCanvasRect)!.Get<ProvingGroundsStartUi>()!
            .Open(provingGroundsData.lastCheckPoint, decidedHeroicModeAffixes, () =>
            {
                player.HoldBody(this, false);
                ST.SaveManager.playerProgressData.UseLimit(LimitedUseageContent.ProvingGroundsDailyEntries);
                if (decidedHeroicModeAffixes is not null)
                    provingGroundsData.drawnAffixes = null;
                StartProvingGrounds();
            });
    }

    public void StartProvingGrounds()
    {
        if (Hub.gameMode != GameMode.ProvingGrounds || isActive)
            return;
        ResetRun();
        (cachedPreviousCheckPoint, cachedPreviousHighestWave) = (provingGroundsData.lastCheckPoint, provingGroundsData.highestWave);
        currentWave = cachedPreviousCheckPoint;
        isActive = true;
        activeHeader =
            ST.ContentManager.InstantiatePrefabNonAsync("ProvingGroundsHeader", parent: UI.headerController!.headerRect)!.Get<ProvingGroundsHeader>()!;
        activeHeader.Transform.SetAsFirstSibling();
        activeHeader.SetWaveText(currentWave);
        ShowProgress();
        StartSpawning();
        decidedHeroicModeAffixes?.ForEach(Hub.affixController.StartAffix);
        player.OnDeath += OnPlayerDeath;
        ST.EnemyManager.OnEnemyDeath += OnEnemyDeath;
        Reward(currentWave);
        UI.headerController!.ShowTimeLeft();
        timeLeftController.StartTimer(timeLimitInSeconds);
        timeLeftController.PauseTimer();
        timeLeftController.OnTimerFinished += OnTimeOut;
        ST.SaveManager.ForcedRemoteAndLocalSave();
    }

    private void StartSpawning()
    {
        if (!canExit || waveActive)
            return;
        UI.CountDownFrom((int)RestSeconds);
        ST.AudioManager.PlayMusic("ProvingGroundsMusic", changeMusic: true);
        this.CallAfter(() =>
        {
            if (!canExit)
                return;
            player.immunity.Set(this, false);
            waveActive = true;
            Run(Spawn());
            timeLeftController.ResumeTimer();
        }, RestSeconds);
    }

    private void StopSpawning()
    {
        if (!waveActive)
            return;
        timeLeftController.PauseTimer();
        ST.AudioManager.StopMusic();
        waveActive = false;
    }

    private IEnumerator Spawn()
    {
        while (waveActive)
        {
            if (currentAliveEnemies < maxConcurrentEnemyCount)
                SpawnWave(Math.Clamp(maxConcurrentEnemyCount - currentAliveEnemies, 1, maxSpawnEnemyClamp));
            yield return Wait.Seconds(enemySpawnTimer);
        }
    }

    /// <summary>Spawns a ring of enemies. The two outermost rings have twice as many.</summary>
    private void SpawnWave(int enemyCount)
    {
        const float poofHeight = 0.35f, spawnHeight = 0.23f, scale = 0.85f;
        if (nextRing > 1)
            enemyCount *= nextRing / 2;
        float radius = baseOffset + (nextRing - 1) * ringPadding;
        nextRing = nextRing % maxRings + 1;
        var positions = new Vector3[enemyCount];
        for (int i = 0; i < enemyCount; i++)
        {
            var (sin, cos) = MathF.SinCos(MathF.Tau / enemyCount * i);
            positions[i] = new(radius * cos, 0, radius * sin);
            ST.ContentManager.InstantiatePrefabNonAsync("EnemyAppearVfx", positions[i].WithY(poofHeight))?.Destroy(enemyFillTimer);
        }
        this.CallAfter(() =>
        {
            if (!waveActive || currentAliveEnemies >= maxConcurrentEnemyCount)
                return;
            foreach (var position in positions)
            {
                var enemy = ST.EnemyManager.InstantiateEnemy(
                    GetRandomEnemyTypeForWave(currentWave), position.WithY(spawnHeight), Rotations.Look(-position),
                    ST.WorldManager.world, GetEnemyLevelForWave(currentWave));
                enemy.performantMode = true;
                enemy.localDamage = GetDamageFactorForWave(currentWave);
                enemy.Transform.LocalScale *= scale;
                enemy.InCombat(player, alsopullCloseEnemies: false);
            }
        }, enemyFillTimer);
    }

    private void OnEnemyDeath(Enemy deadEnemy)
    {
        if (!canExit)
            return;
        activeWaveKillCount++;
        activeTotalKillCount++;
        ShowProgress();
        if (activeWaveKillCount >= perWaveKillTargetCount)
            ClearWave();
        else if (waveActive)
            HandleCombo();
    }

    private void ShowProgress()
    {
        activeHeader!.SetWaveProgress(GetWaveProgress());
        activeHeader.SetMissing(perWaveKillTargetCount - activeWaveKillCount);
    }

    private void HandleCombo()
    {
        activeComboCount++;
        if (activeComboCount >= comboStartShowingThreshold)
        {
            activeHeader!.SetComboCountText(activeComboCount);
            activeHeader.SetWaveBonus(activeComboCount / waveSkipPerCombo);
            activeHeader.ComboFlash();
        }
        comboEnd = this.OnceSoon(ResetCombo, comboDecayTime);
    }

    private void ResetCombo()
    {
        activeComboCount = 0;
        activeHeader.OrNull()?.ResetCombo();
    }

    private void ClearWave()
    {
        player.immunity.Set(this, true);
        comboEnd.Cancel();
        int advance = GetAdvance(activeComboCount);
        ST.AudioManager.PlaySound("ProvingGroundsEndWave");
        StopSpawning();
        ST.EnemyManager.Clear();
        IncreaseAndRewardWave(advance);
        activeHeader!.SetWaveText(currentWave);
        ShowProgress();
        UI.ShowAnimatedNotification(ST.Text("wave_cleared"), ST.Good, 2);
        if (decidedHeroicModeAffixes is not null)
            Hub.affixController.RestartAffixes(initialAppearDelayedUsed: false);
        if (advance > 1)
            UI.AddNotification(ST.Text("combo_bonus", advance), NotificationType.System);
        this.CallAfter(() =>
        {
            if (!canExit)
                return;
            ResetCombo();
            UI.ShowAnimatedNotification(ST.Text("wave_x_starting", currentWave), Theme.Current.Color("gold"), 2);
            StartSpawning();
        }, RestSeconds);
    }

    private void IncreaseAndRewardWave(int byWaves)
    {
        activeWaveKillCount = 0;
        currentWave += byWaves;
        int checkpoint = currentWave / checkPointPerWave * checkPointPerWave;
        if (checkpoint > provingGroundsData.lastCheckPoint)
        {
            provingGroundsData.lastCheckPoint = checkpoint;
            UI.AddNotification($"<color=green>{ST.Text("new_checkpoint")} {ST.Text("wave_x", checkpoint)}</color>", NotificationType.System);
        }
        if (currentWave > provingGroundsData.highestWave)
            provingGroundsData.highestWave = currentWave;
        Reward(byWaves);
        ST.SaveManager.ForcedRemoteAndLocalSave();
    }

    private void Reward(int waves)
    {
        long reward = CalculateTotalRewardForWave(waves);
        if (reward > 0)
            ST.CurrencyManager.AddAmount(rewardCurrencyType, reward);
        rewardGained += reward;
        activeHeader!.SetRewardText(rewardGained);
    }

    private void OnPlayerDeath() => Failed(ProvingGroundsEndState.Failed);

    private void OnTimeOut() => Failed(ProvingGroundsEndState.TimeOut);

    public void OnPlayerExitClick() => Failed(ProvingGroundsEndState.Exit);

    private void Failed(ProvingGroundsEndState endState)
    {
        const float resultDelay = 2.5f;
        if (!canExit)
            return;
        Hub.affixController.ResetAffixes();
        decidedHeroicModeAffixes = null;
        player.immunity.Set(this, true);
        provingGroundsEnded = true;
        StopSpawning();
        UI.StopCountdown();
        comboEnd.Cancel();
        ST.EnemyManager.Clear();
        ST.AudioManager.StopMusic();
        ST.AudioManager.PlaySound("GameModeFinish");
        if (endState == ProvingGroundsEndState.TimeOut)
            UI.ShowAnimatedNotification(ST.Text("time_is_up"), Theme.Current.Color("orange"));
        else
            UI.ShowAnimatedNotification(endState == ProvingGroundsEndState.Exit ? ST.Text("exiting_x", Title) : ST.Text("you_died"), ST.Bad, 2);
        if (provingGroundsData.IsHeroicModeActive())
            ST.GameServerManager.OrNull()?.SendUpdateLeaderboardScore(
                nameof(LeaderboardId.PlayerHeroicProvingGroundsScore), provingGroundsData.highestWave, ST.MasteryManager.GetMasterySpecForType());
        ExternalProvingGroundsInvoke();
        this.CallAfter(
            () => UI.OpenProvingGroundsEndUi(
                cachedPreviousHighestWave, currentWave, cachedPreviousCheckPoint, provingGroundsData.lastCheckPoint,
                (int)Math.Min(rewardGained, int.MaxValue), Hub.EndProvingGrounds),
            resultDelay);
    }

    /// <summary>Removes everything that belongs to the run. Called when the open world has loaded.</summary>
    public void EndProvingGrounds()
    {
        if (!isActive)
            return;
        ResetRun();
        ST.EnemyManager.Clear();
        ST.EnemyManager.OnEnemyDeath -= OnEnemyDeath;
        player.OnDeath -= OnPlayerDeath;
        timeLeftController.OnTimerFinished -= OnTimeOut;
    }

    private void ResetRun()
    {
        cachedPreviousHighestWave = cachedPreviousCheckPoint = activeComboCount = activeWaveKillCount = activeTotalKillCount = currentWave = 0;
        rewardGained = 0;
        isActive = waveActive = provingGroundsEnded = false;
        nextRing = 1;
        UI.headerController!.HideTimeLeft();
        timeLeftController.ResetTimer();
        activeHeader.OrNull()?.Object.Destroy();
        activeHeader = null;
    }

    protected override void Frame()
    {
        if (canExit)
            activeHeader.OrNull()?.SetVisible(UI.footer.OrNull() is not { } footer || footer.activeTabIndex == FooterController.World);
    }
}
