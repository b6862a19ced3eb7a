using static Game.BossTowerController.BossTowerFeatureSettings;

namespace Game;

/// <summary>Runs a level of the boss tower, from the hero's arrival until he is back in the open world.</summary>
public partial class BossTowerController : Component
{
    /// <summary>Events that make the boss fight of a level special.</summary>
    public enum AnomalyType
    {
        OrbRush = 0,
        BeamPillar = 1,
    }

    private const int AnvilLevel = 10;
    private const float ChestSize = 3;

    /// <summary>The current level, or the last one after the hero has left. Null before the first.</summary>
    [NotAuthored] public BossTowerLevelSetup? currentLevelSetup;

    [NotAuthored] public EnemyBoss? currentBoss;
    [NotAuthored] public BossArenaReferences? currentBossArenaReferences;

    /// <summary>Whether the hero has been revived in this level, and whether its time has been extended. Each is possible only once.</summary>
    [NotAuthored] public bool revivedOnce, timerExtendedOnce;

    /// <summary>Whether the fight is in progress. It starts when the entrance closes, and ends when the boss dies or the hero leaves.</summary>
    [NotAuthored] public bool isFightStarted;

    /// <summary>Seconds since the start of the fight, without pauses.</summary>
    [NotAuthored] public int elapsedSeconds;

    private BossTowerEndUI.BossTowerResults results = new();
    private SceneObject? loadingBlocker;
    private int requiredChestsForExit;
    private bool isTimerRunning;

    /// <summary>Bonuses that the player has chosen at the start of the level.</summary>
    private readonly Dictionary<Stat, float> chosenBonuses = [];

    /// <summary>Whether the boss is defeated. The level then stays won, even if the hero dies before he leaves.</summary>
    private bool isWon;

    /// <summary>Raised when a level has been won or swept.</summary>
    public Event OnBossTowerComplete = new();

    private static GameplayManager Hub => ST.GameplayManager;

    private static PlayerController player => Hub.player;

    private static HeaderController Header => ST.UIManager.headerController!;

    private static HeaderTimeLeftController Timer => Header.timeLeftController;

    private static BossTowerConfig Config => Data.Single<BossTowerConfig>();

    private int Level => currentLevelSetup!.level;

    /// <summary>Returns the current or last level as the player sees it, starting from 1. Returns 0 before the first one.</summary>
    public int GetActiveTowerLevel() => currentLevelSetup is { } setUp ? setUp.level + 1 : 0;

    /// <summary>Not used by the game.</summary>
    public bool IsRevivedOnce() => revivedOnce;

    /// <summary>Not used by the game.</summary>
    public bool IsFightStarted() => isFightStarted;

    /// <summary>Not used by the game.</summary>
    public BossTowerLevelSetup? GetCurrentLevelSetup() => currentLevelSetup;

    public BossTowerLevelSetup SetUpForLevel(int level) => currentLevelSetup = GetBossTowerLevelSetupFor(level);

    public Task LoadBossTowerPrefabs() => Task.CompletedTask;

    public void UnloadBossTowerPrefabs()
    {
        currentBossArenaReferences = null;
        currentBoss = null;
    }

    /// <summary>Creates the arena and moves the hero there. The scene must have loaded.</summary>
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
        var newResults = results = new();
        OwnLeaderboardScores.Request(this, LeaderboardDataFactory.bossTowerData, (isAll, data) =>
        {
            if (isAll)
            {
                newResults.current_allSpecScore = (int?)data.Score;
                newResults.current_allSpecRank = (int?)data.Rank;
            }
            else
            {
                newResults.current_masterySpecScore = (int?)data.Score;
                newResults.current_masterySpecRank = (int?)data.Rank;
            }
        });
        this.CallAfter(ShowStartPage, 1.5f);
    }

    private void SpawnBoss()
    {
        var place = currentBossArenaReferences!.bossSpawnPoint;
        currentBoss = (EnemyBoss)ST.EnemyManager.InstantiateEnemy(
            currentLevelSetup!.bossType, place.Position, place.Rotation, parent: null, GetBossLevelForLevel(Level), chanceToSpawnGoblin: false);
        HoldBoss(true);
        currentBoss.localArmor = GetBossArmorForLevel(Level);
        (currentBoss.localDamage, currentBoss.globes) = GetBossDamageFactorForLevel(Level);
        currentBoss.stats.AddStat(Stat.Armor, currentBoss.localArmor);
        float health = GetBossHealthForLevel(Level);
        // Delay this by two frames. Otherwise the boss would overwrite it with the normal health for his level.
        this.CallAfter(() => this.CallAfter(() =>
        {
            currentBoss.OrNull()?.stats.SetStat(Stat.MaxHp, health);
            currentBoss.OrNull()?.stats.SetStat(Stat.CurrentHp, health);
        }, 0), 0);
        currentBoss.OnStagger += Cheer;
        currentBoss.OnDeath += OnBossDeath;
        currentBoss.OnBigAbility += OnBossBigAbility;
    }

    private static void Cheer() => ST.AudioManager.PlaySound("Cheer", volumeScale: 1, doPitch: Rng.Between(0.9f, 1.1f));

    private void HoldBoss(bool isHeld)
    {
        if (currentBoss.OrNull() is not { } boss)
            return;
        boss.cantBeTargeted = isHeld;
        // Use this controller as the holder, because the boss's own shield may keep him immune for longer.
        boss.immunity.Set(this, isHeld);
    }

    private void ShowStartPage()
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
        // From now on, only the arena is walkable, so that the boss can't choose a position outside it. Until now, the hero's followers needed paths there.
        PathService.Active?.Grid?.IsOneArea = true;
        Hub.ForceUpdateGraph();
        StartHazards();
        Announce("get_ready", Theme.Current.Color("green"));
        isFightStarted = true;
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
        if (!isFightStarted)
            return;
        // Hazards may have killed the hero meanwhile.
        if (player.IsDead)
        {
            this.CallAfter(BeginFight, 1);
            return;
        }
        HoldBoss(false);
        Header.ShowTimeLeft();
        isTimerRunning = true;
        Timer.StartTimer(bossTowerTimeLimitInSeconds);
        Timer.OnTimerFinished += OnTimeLeftFinished;
        Timer.OnSecondTick += CountSecond;
        currentBoss.OrNull()?.InCombat(player, alsopullCloseEnemies: false);
    }

    private void CountSecond(int remaining) => elapsedSeconds++;

    private void StartHazards()
    {
        StartAnomalies();
        currentLevelSetup!.affixes?.ForEach(Hub.affixController.StartAffix);
    }

    private void ResetHazards()
    {
        ResetAnomalies(includingBuffs: true);
        Hub.affixController.ResetAffixes();
    }

    public void PlayLevelMusic() => ST.AudioManager.PlayMusic(Config.bossTowerSettings[currentLevelSetup!.bossType].musicKey);

    private static void Announce(string key, Color color) => ST.UIManager.ShowAnimatedNotification(ST.Text(key), color, 1.75f);

    private void OnTimeLeftFinished()
    {
        // The hero has won at the last moment: a boss without health dies in this frame. If the hero dies first, the boss survives. The time must then end
        // again after the hero's revival.
        if (currentBoss is { CurrentHealthPercent: 0 })
        {
            Timer.StartTimer(0.1f);
            return;
        }
        if (timerExtendedOnce)
        {
            OnLevelFail(null);
            return;
        }
        Time.Stopped.Set(this, true);
        Announce("time_is_up", ST.Bad);
        ST.AudioManager.PlaySound("GameModeFinish");
        HoldBoss(true);
        player.Suspend(this);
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
        player.Release(this);
        Timer.StartTimer(bossTowerTimeExtensionInSeconds);
        player.EnableResImmunity();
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
        // Continue the timer when the hero can fight again, unless he has won in the meantime.
        this.CallAfter(() =>
        {
            if (isFightStarted)
                Timer.ResumeTimer();
        }, 4);
        StartHazards();
        HoldBoss(false);
    }

    /// <param name="exitedCallback">Called with true when the hero is back in the open world.</param>
    public void OnLevelFail(Action<bool>? exitedCallback)
    {
        ResetHazards();
        Time.Stopped.Set(this, false);
        Announce("level_failed", ST.Bad);
        ST.AudioManager.PlaySound("GameModeFinish");
        HoldBoss(true);
        player.Suspend(this);
        ST.UIManager.OpenBossTowerEndUi(
            BossTowerEndUI.TheTowerEndUIState.Defeat, new() { towerLevel = Level, exitedCallback = exitedCallback }, callback: null);
    }

    private void OnBossDeath()
    {
        int level = Level;
        var progress = ST.SaveManager.playerProgressData;
        player.stats.RemoveBonuses(chosenBonuses);
        isFightStarted = false;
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
        results.lastLevelScore = score;
        results.towerLevel = level;
        results.cachedLeaderboardSpec = spec;
        bool isFirstTime = level > progress.bossTowerData.highestCompletedLevel;
        var extra = isFirstTime ? Owe(GetFirstTimeClearRewardsForLevel(level + 1)) : null;
        var usual = Owe(GetDefaultRewardsForLevel(level + 1));
        this.CallAfter(() => ST.UIManager.OpenBossTowerEndUi(BossTowerEndUI.TheTowerEndUIState.Win, results, () => SummonChests(level, extra, usual)), 1);
        if (isFirstTime)
        {
            progress.bossTowerData.highestCompletedLevel = level;
            progress.bossTowerData.lastLevel = null;
        }
        else
            progress.bossTowerData.lastLevel = level;
        ST.AudioManager.StopMusic();
        OnBossTowerComplete.Raise();
        ST.SaveManager.ForcedRemoteAndLocalSave();
    }

    private OwedLoot Owe(OrderedDictionary<CurrencyType, int> rewards) => Hub.Owe("the_tower", () =>
    {
        foreach (var (currency, amount) in rewards)
            Hub.Drop(currency, amount, player.Transform.Position);
    });

    /// <param name="extra">Additional rewards for the first victory, or null.</param>
    private void SummonChests(int level, OwedLoot? extra, OwedLoot usual)
    {
        // Hide the timer, which would cover the chests.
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

    /// <summary>Counts a swept level as won. Players who sweep a level get its rewards without a fight.</summary>
    public void ExternalTowerCompleteInvoke()
    {
        ST.SaveManager.playerProgressData.ProgressStatistics(Statistics.TowerCompleted, 1);
        OnBossTowerComplete.Raise();
    }

    /// <summary>Removes everything that belongs to the level. Called when the open world has loaded.</summary>
    public void EndBossTower()
    {
        player.stats.RemoveBonuses(chosenBonuses);
        Hub.ResetBossHealthBar();
        ResetHazards();
        revivedOnce = timerExtendedOnce = isWon = false;
        elapsedSeconds = 0;
        isFightStarted = false;
        Header.HideTimeLeft();
        Timer.ResetTimer();
        if (isTimerRunning)
        {
            Timer.OnTimerFinished -= OnTimeLeftFinished;
            Timer.OnSecondTick -= CountSecond;
            isTimerRunning = false;
        }
        player.OnDeath -= OnPlayerDeath;
        player.OnRevive -= OnPlayerRevive;
        Time.Stopped.Set(this, false);
        currentBoss = null;
        currentBossArenaReferences = null;
    }

    public void EnableSpeedBoost() => player.stats.SetBonus(Stat.MovementSpeed, BossTowerSpeedBoostAmount, chosenBonuses);

    public void EnableDamageBoost() => player.stats.SetBonus(Stat.Slayer, BossTowerDamageBoostAmount, chosenBonuses);
}

/// <summary>The arena and music for each boss.</summary>
[DataFolder("bosstower")]
public sealed class BossTowerConfig : DataAsset
{
    public Dictionary<EnemyType, BossTowerSetting> bossTowerSettings = [];

    public sealed class BossTowerSetting
    {
        /// <summary>Key of the arena's template.</summary>
        public string levelPrefab = "";
        public string musicKey = "";
    }
}
