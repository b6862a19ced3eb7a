using static Game.BossTowerController.BossTowerFeatureSettings;

namespace Game;

/// <summary>One level of the boss tower: the way in, the fight against the clock, the chests, the way out.</summary>
public partial class BossTowerController : Component
{
    /// <summary>What makes a level of the tower special.</summary>
    public enum AnomalyType
    {
        OrbRush = 0,
        BeamPillar = 1,
    }

    private const int AnvilLevel = 10;
    private const float ChestSize = 3;
    private const string PauseHold = "bossTower";

    /// <summary>The level being played; kept after its end.</summary>
    [NotAuthored] public BossTowerLevelSetup? currentLevelSetup;

    [NotAuthored] public EnemyBoss? currentBoss;
    [NotAuthored] public BossArenaReferences? currentBossArenaReferences;

    /// <summary>The one revive, and the one extension of this level, are used.</summary>
    [NotAuthored] public bool revivedOnce, timerExtendedOnce;

    /// <summary>From closing the entrance until the boss dies or the level ends.</summary>
    [NotAuthored] public bool isFightStarted;

    /// <summary>Seconds that the fight has taken.</summary>
    [NotAuthored] public int elapsedSeconds;

    private BossTowerEndUI.BossTowerResults standing = new();
    private Action? stopAsking;
    private SceneObject? loadingBlocker;
    private int requiredChestsForExit;
    private bool isSpeedBoostActive, isDamageBoostActive, isTimerRunning;

    /// <summary>The boss has fallen: whatever happens on the way out, the level stays won.</summary>
    private bool isWon;

    /// <summary>A level was won, or swept.</summary>
    public event Action? OnBossTowerComplete;

    private static GameplayManager Hub => ST.GameplayManager;

    private static PlayerController player => Hub.player;

    private static HeaderController Header => ST.UIManager.headerController!;

    private static HeaderTimeLeftController Timer => Header.timeLeftController;

    private static BossTowerConfig Config => Data.Single<BossTowerConfig>();

    private int Level => currentLevelSetup!.level;

    /// <summary>The level being played, from 1; 0 before the first.</summary>
    public int GetActiveTowerLevel() => currentLevelSetup is { } setUp ? setUp.level + 1 : 0;

    public bool IsRevivedOnce() => revivedOnce;

    public bool IsFightStarted() => isFightStarted;

    public BossTowerLevelSetup? GetCurrentLevelSetup() => currentLevelSetup;

    // The way in.

    public BossTowerLevelSetup SetUpForLevel(int level) => currentLevelSetup = GetBossTowerLevelSetupFor(level);

    public Task LoadBossTowerPrefabs() => Task.CompletedTask;

    public void UnloadBossTowerPrefabs() => (currentBossArenaReferences, currentBoss) = (null, null);

    /// <summary>The scene has loaded: builds the arena and lets the hero in.</summary>
    public void StartBossTower()
    {
        var arena = Templates.Get(Config.bossTowerSettings[currentLevelSetup!.bossType].levelPrefab)!.Instantiate().Get<BossArenaReferences>()!;
        currentBossArenaReferences = arena;
        PathService.Active?.Scan();
        Hub.LandAt(arena.playerStartPoint.Position);
        player.Transform.Rotation = arena.playerStartPoint.Rotation;
        loadingBlocker = ST.UIManager.ShowGenericLoading("");
        player.HoldBody(this, true);
        SpawnBoss();
        arena.SetStartingState();
        arena.openTheGateTrigger.OnTouchTriggered += OpenTheGate;
        arena.closeTheEntranceTrigger.OnTouchTriggered += CloseTheEntrance;
        player.OnDeath += OnPlayerDeath;
        player.OnRevive += OnPlayerRevive;
        standing = new();
        stopAsking = OwnStandings.Ask(LeaderboardDataFactory.bossTowerData, (isAll, data) =>
        {
            if (isAll)
                (standing.current_allSpecScore, standing.current_allSpecRank) = ((int?)data.Score, (int?)data.Rank);
            else
                (standing.current_masterySpecScore, standing.current_masterySpecRank) = ((int?)data.Score, (int?)data.Rank);
        }, null);
        this.CallAfter(Board, 1.5f);
    }

    private void SpawnBoss()
    {
        var place = currentBossArenaReferences!.bossSpawnPoint;
        currentBoss = (EnemyBoss)ST.EnemyManager.InstantiateEnemy(
            currentLevelSetup!.bossType, place.Position, place.Rotation, null, GetBossLevelForLevel(Level), chanceToSpawnGoblin: false);
        HoldBoss(true);
        currentBoss.localArmor = GetBossArmorForLevel(Level);
        (currentBoss.localBlows, currentBoss.globes) = GetBossBlowsForLevel(Level);
        currentBoss.stats.AddStat(Stat.Armor, currentBoss.localArmor);
        float health = GetBossHealthForLevel(Level);
        // Two passes later, because the boss first gives itself the health of its level.
        this.CallAfter(() => this.CallAfter(() =>
        {
            currentBoss.OrNull()?.stats.SetStat(Stat.MaxHp, health);
            currentBoss.OrNull()?.stats.SetStat(Stat.CurrentHp, health);
        }, 0), 0);
        currentBoss.OnStagger += Cheer;
        currentBoss.OnDeath += OnBossDeath;
        currentBoss.OnBigAbility += OnBossBigAbility;
    }

    private static void Cheer() => ST.AudioManager.PlaySound("Cheer", 1, Rng.Between(0.9f, 1.1f));

    private void HoldBoss(bool isHeld)
    {
        if (currentBoss.OrNull() is not { } boss)
            return;
        boss.cantBeTargeted = isHeld;
        // Beside his own shield, which may still stand afterwards.
        boss.immunity.Set(this, isHeld);
    }

    private void Board()
    {
        loadingBlocker.OrNull()?.Destroy();
        ST.UIManager.UIPlayMode();
        Hub.regionController.HideRegionNotification();
        ST.UIManager.OpenBossTowerStartingUi(Level, () =>
        {
            player.HoldBody(this, false);
            ST.SaveManager.playerProgressData.UseLimit(LimitedUseageContent.BossTower);
            ST.SaveManager.ForcedRemoteAndLocalSave();
        });
    }

    private void OpenTheGate(QVActor actor)
    {
        if (actor != player || !currentBossArenaReferences!.openTheGateTrigger.Object.Active)
            return;
        ST.AudioManager.PlaySound("GateOpen");
        currentBossArenaReferences.OnPlayerOpenTheGate();
        PlayLevelMusic();
    }

    private void CloseTheEntrance(QVActor actor)
    {
        if (actor != player || isFightStarted)
            return;
        currentBossArenaReferences!.OnPlayerCloseTheEntrance();
        // Until now his pets found their ways before it; from now on no boss looks for a place there.
        PathService.Active?.Grid?.IsOneArea = true;
        Hub.ForceUpdateGraph();
        StartHazards();
        Announce("get_ready", Theme.Current.Color("green"));
        SetFighting(true);
        ST.AudioManager.PlaySound("GetReady");
        this.CallAfter(() =>
        {
            currentBossArenaReferences.OrNull()?.OpenTheCage();
            ST.AudioManager.PlaySound("CageOpen");
        }, 2);
        this.CallAfter(BeginFight, 3);
    }

    private void BeginFight()
    {
        HoldBoss(false);
        Header.ShowTimeLeft();
        isTimerRunning = true;
        Timer.StartTimer(bossTowerTimeLimitInSeconds);
        Timer.OnTimerFinished += OnTimeLeftFinished;
        Timer.OnSecondTick += CountSecond;
        currentBoss.OrNull()?.InCombat(player, false);
    }

    private void CountSecond(int left) => elapsedSeconds++;

    private void SetFighting(bool isOn)
    {
        isFightStarted = isOn;
        ST.UIManager.MainMenuView.OrNull()?.ShouldShowQuickSwapButton();
    }

    private void StartHazards()
    {
        StartAnomalies();
        currentLevelSetup!.affixes?.ForEach(Hub.affixController.StartAffix);
    }

    private void ResetHazards()
    {
        ResetAnomalies(true);
        Hub.affixController.ResetAffixes();
    }

    public void PlayLevelMusic() => ST.AudioManager.PlayMusic(Config.bossTowerSettings[currentLevelSetup!.bossType].musicKey);

    private static void Announce(string key, Color color) => ST.UIManager.ShowAnimatedNotification(ST.Text(key), color, 1.75f);

    // Time, death and defeat.

    private void OnTimeLeftFinished()
    {
        if (timerExtendedOnce)
        {
            OnLevelFail(null);
            return;
        }
        Time.Stopped.Set(this, true);
        Announce("time_is_up", ST.Bad);
        ST.AudioManager.PlaySound("GameModeFinish");
        HoldBoss(true);
        DisablePlayer(true);
        string more = $"<color=green>+{bossTowerTimeExtensionInSeconds:0}</color>";
        ST.UIManager.ShowGenericPopUpForced(
            ST.Text("time_is_up"), ST.Text("game_mode_about_to_fail_timer", ST.Text("the_tower"), Level + 1, more),
            [
                new(ST.Text("exit"), ButtonGenericTypes.Negative, () => OnLevelFail(null)),
                GenericPopUp.PopUpButton.ForGems(ST.Text("add"), extensionGemCost, ExtendTime),
            ],
            450, hideCloseButtons: true);
    }

    private void ExtendTime()
    {
        timerExtendedOnce = true;
        Time.Stopped.Set(this, false);
        HoldBoss(false);
        DisablePlayer(false);
        Timer.StartTimer(bossTowerTimeExtensionInSeconds);
        player.EnableResImmunity();
    }

    private void DisablePlayer(bool isDisabled)
    {
        if (isDisabled)
            ST.UIManager.joyStick.OrNull()?.OnPointerUp();
        player.Disable(PauseHold, isDisabled);
        player.immunity.Set(PauseHold, isDisabled);
        player.HolsterWeapons(isDisabled);
    }

    private void OnPlayerDeath()
    {
        ResetHazards();
        Timer.PauseTimer();
        HoldBoss(true);
    }

    private void OnPlayerRevive()
    {
        if (isWon)
            return;
        revivedOnce = true;
        // The clock goes on when he can fight again, unless the level was won meanwhile.
        this.CallAfter(() =>
        {
            if (isFightStarted)
                Timer.ResumeTimer();
        }, 4);
        StartHazards();
        HoldBoss(false);
    }

    /// <param name="exitedCallback">Hears whether the tower was left.</param>
    public void OnLevelFail(Action<bool>? exitedCallback)
    {
        ResetHazards();
        Time.Stopped.Set(this, false);
        Announce("level_failed", ST.Bad);
        ST.AudioManager.PlaySound("GameModeFinish");
        HoldBoss(true);
        DisablePlayer(true);
        ST.UIManager.OpenBossTowerEndUi(BossTowerEndUI.TheTowerEndUIState.Defeat, new() { towerLevel = Level, exitedCallback = exitedCallback }, null);
    }

    // Victory.

    private void OnBossDeath()
    {
        int level = Level;
        var progress = ST.SaveManager.playerProgressData;
        RemoveBoosts();
        SetFighting(false);
        isWon = true;
        requiredChestsForExit = 0;
        player.EnableResImmunity();
        ResetHazards();
        Timer.PauseTimer();
        int score = CalculateScore();
        var spec = ST.MasteryManager.GetMasterySpecForType();
        ST.GameServerManager.OrNull()?.SendUpdateLeaderboardScore(nameof(LeaderboardId.PlayerBossTowerScore), score, spec);
        progress.ProgressStatistics(Statistics.TowerCompleted, 1);
        currentBossArenaReferences!.StopTraps();
        this.CallAfter(() =>
        {
            Announce("victory", Theme.Current.Color("green"));
            ST.AudioManager.PlaySound("GameModeFinish");
            currentBossArenaReferences.OrNull()?.OnPlayerWin();
        }, 0.5f);
        ST.SaveManager.playerAccountData.shopData.heroPass.GainXp(GameProgressConfig.ShopSettings.HeroPass.heroPassXpPerTowerCompletion);
        (standing.lastLevelScore, standing.towerLevel, standing.cachedLeaderboardSpec) = (score, level, spec);
        bool isFirstTime = level > progress.bossTowerData.highestCompletedLevel;
        var extra = isFirstTime ? Owe(GetFirstTimeClearRewardsForLevel(level + 1)) : null;
        var usual = Owe(GetDefaultRewardsForLevel(level + 1));
        this.CallAfter(() => ST.UIManager.OpenBossTowerEndUi(BossTowerEndUI.TheTowerEndUIState.Win, standing, () => SummonChests(level, extra, usual)), 1);
        if (isFirstTime)
            (progress.bossTowerData.highestCompletedLevel, progress.bossTowerData.lastLevel) = (level, null);
        else
            progress.bossTowerData.lastLevel = level;
        ST.AudioManager.StopMusic();
        OnBossTowerComplete?.Invoke();
        ST.SaveManager.ForcedRemoteAndLocalSave();
    }

    private OwedLoot Owe(OrderedDictionary<CurrencyType, int> rewards) => Hub.Owe("the_tower", () =>
    {
        foreach (var (currency, amount) in rewards)
            Hub.Drop(currency, amount, player.Transform.Position);
    });

    /// <param name="extra">For the first victory.</param>
    private void SummonChests(int level, OwedLoot? extra, OwedLoot usual)
    {
        // The clock would hang in front of the chests.
        Header.HideTimeLeft();
        var arena = currentBossArenaReferences!;
        if (extra is not null)
            Summon(arena.firstTimeRewardPosition, true, extra);
        Summon(arena.defaultRewardPosition, false, usual);
        if (level + 1 >= AnvilLevel)
            arena.ShowAnvilNpc();
    }

    private void Summon(Transform place, bool isEpic, OwedLoot content)
    {
        requiredChestsForExit++;
        Hub.SummonTreasureChestOnGround(place.Position, isEpic, place.Rotation, () =>
        {
            if (--requiredChestsForExit > 0)
                return;
            Announce("exit_platform_revealed", Theme.Current.Color("green"));
            currentBossArenaReferences!.BringExit();
            ST.SaveManager.ForcedRemoteAndLocalSave();
        }, ChestSize, content: content);
    }

    /// <summary>Counts a level that was swept.</summary>
    public void ExternalTowerCompleteInvoke()
    {
        ST.SaveManager.playerProgressData.ProgressStatistics(Statistics.TowerCompleted, 1);
        OnBossTowerComplete?.Invoke();
    }

    // The way out.

    /// <summary>The world is there again: nothing of the level is left.</summary>
    public void EndBossTower()
    {
        RemoveBoosts();
        Hub.ResetBossHealthBar();
        ResetHazards();
        revivedOnce = timerExtendedOnce = isWon = false;
        elapsedSeconds = 0;
        SetFighting(false);
        Header.HideTimeLeft();
        Timer.ResetTimer();
        if (isTimerRunning)
        {
            Timer.OnTimerFinished -= OnTimeLeftFinished;
            Timer.OnSecondTick -= CountSecond;
            isTimerRunning = false;
        }
        stopAsking?.Invoke();
        player.OnDeath -= OnPlayerDeath;
        player.OnRevive -= OnPlayerRevive;
        player.HoldBody(this, false);
        DisablePlayer(false);
        Time.Stopped.Set(this, false);
        (currentBoss, currentBossArenaReferences) = (null, null);
    }

    // What the player bought for this level.

    public void EnableSpeedBoost() => Boost(ref isSpeedBoostActive, true, Stat.MovementSpeed, BossTowerSpeedBoostAmount);

    public void EnableDamageBoost() => Boost(ref isDamageBoostActive, true, Stat.Slayer, BossTowerDamageBoostAmount);

    private void RemoveBoosts()
    {
        Boost(ref isSpeedBoostActive, false, Stat.MovementSpeed, -BossTowerSpeedBoostAmount);
        Boost(ref isDamageBoostActive, false, Stat.Slayer, -BossTowerDamageBoostAmount);
    }

    private static void Boost(ref bool isOn, bool newState, Stat stat, float amount)
    {
        if (isOn == newState)
            return;
        isOn = newState;
        player.stats.AddStat(stat, amount);
    }
}

/// <summary>The arena and the music of each boss.</summary>
[DataFolder("bosstower")]
public sealed class BossTowerConfig : DataAsset
{
    public Dictionary<EnemyType, BossTowerSetting> bossTowerSettings = [];

    public sealed class BossTowerSetting
    {
        /// <summary>A template's key.</summary>
        public string levelPrefab = "";
        public string musicKey = "";
    }
}
