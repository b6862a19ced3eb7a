using System.Numerics;
using static Game.GameProgressConfig;

namespace Game;

public partial class EternalRiftController : IGameMode
{
    private const int MaxGold = 50_000;

    private bool continuesSession;

    public string Title => ST.Text("eternal_rift");

    public GameMode Kind => GameMode.EternalRift;

    public ST.AssetLoadType Assets => ST.AssetLoadType.EternalRift;

    /// <param name="continueSession">Whether to continue the interrupted run, if there is one.</param>
    public PreparedRun PrepareRun(int selectedLevel, bool heroic, bool continueSession)
    {
        eternalRiftActive = true;
        var session = continueSession ? ST.SaveManager.playerProgressData.eternalRiftData.lastSavedSession : null;
        continuesSession = session is not null;
        if (session is not null)
            SetupForPreviousSession(session);
        else
        {
            activeRiftData = new();
            SetHeroicMode(heroic);
            SetUpForLevel(selectedLevel);
            activeRiftData.environmentSettingIndex = Rng.Index(levelEnvironmentSetting.scenes.Count);
        }
        return new(levelEnvironmentSetting.scenes[activeRiftData!.environmentSettingIndex], GetAllEnemiesForLevel(activeLevel), ST.Text("rift_tip"));
    }

    public Task LoadTemplates() => LoadEternalRiftPrefabs();

    public void UnloadTemplates() => UnloadEternalRiftPrefabs();

    public Task<bool> Arrive()
    {
        Hub.LandAt(Vector3.Zero);
        StartEternalRift(continuesSession, startWithSpeedMode: false);
        Hub.ShowArrival();
        return Task.FromResult(true);
    }

    public void OnLeft() => EndEternalRift();

    public Vector3? Checkpoint => Vector3.Zero;

    public string Music => levelEnvironmentSetting.musicKey;

    public bool MayLeave => canExit && !activeRiftEnded;

    public void Leave() => ExitEternalRift(exitedCallback: null);

    public void GainTime() => AddToTimer(10);

    public DeathOffer? OfferAfterDeath(PlayerController hero)
    {
        if (activeRiftData is null)
        {
            Log.Error("activeRiftData is NULL in Die() when gameMode is GameMode.EternalRift   2");
            return DeathOffer.Plain;
        }
        bool isHeroic = IsHeroicMode();
        string name = ST.Text(isHeroic ? "heroic_rift" : "eternal_rift"), message = DeathOffer.AboutToFail(name, activeLevel);
        if (isHeroic && reviveCount > 0)
            return DeathOffer.Lost(name, activeLevel, 350);
        // Don't offer a revival to players who have never completed a heroic run if the enemies are far above the hero. He would die again within seconds.
        if (isHeroic && floorCount <= 1 && Progress.GetHighest(heroic: true) == 0 && IsDeadly(activeLevel, heroic: true))
            return new(ST.Text("game_mode_failed", name, activeLevel), 350);
        return isHeroic
            ? new(message + "<br>" + ST.Text("can_revive_only_once", name), 450, DeathOffer.ForGems(hero, EternalRiftSettings.heroicReviveGemCost))
            : new(message, 400, DeathOffer.ForVideoOrGems(hero, reviveCount, "EternalRiftRevive", EternalRiftSettings.reviveGemCostAfterFree));
    }

    public bool Revive(PlayerController hero, bool continuesRun)
    {
        if (continuesRun)
        {
            reviveCount++;
            ST.AudioManager.PlayMusic(Hub.IsInBossFight() ? Hub.MusicOf(Hub.activeBossFight!) : Music);
            hero.RevivePlayer(respawnAtCheckPoint: false, enableResImmunity: true, ignoreMusic: true);
        }
        else
            ExitEternalRift(hero.ReviveAfterExit, exitingBecauseOfFailedLevel: true);
        return true;
    }

    /// <summary>Level that determines the rewards. Heroic runs count as higher levels.</summary>
    private int LevelOfRewards => activeLevel + (heroicModeOn ? EternalRiftSettings.heroicEquivalentNormalLevelOffset : 0);

    public bool ScansPaths(PathService paths)
    {
        const int gridSize = 30;
        if (paths.Grid is { } grid && (grid.Columns != gridSize || grid.Rows != gridSize))
        {
            grid.Columns = gridSize;
            grid.Rows = gridSize;
            grid.NodeSize = 1.5f;
            grid.Center = new(0, -6, 0);
            paths.Scan();
        }
        return true;
    }

    public float EnemyHealth(EnemyGenericType kind, float usual) => HealthAt(activeLevel, kind, usual);

    private static float HealthAt(int level, EnemyGenericType kind, float usual)
    {
        float health = kind != EnemyGenericType.BossMob ? usual : level * EnemySettings.Boss_EternalRiftHp_Cumulative + usual * level switch
        {
            10 => 3,
            20 => 3.6f,
            30 => 4.2f,
            40 => 4.8f,
            50 => 5.4f,
            _ => EnemySettings.Boss_EternalRiftHp_Multiplier,
        };
        return level switch
        {
            >= 200 => health * ((level - 200) / 50 + 2),
            <= 50 => health * 0.5f,
            _ => health,
        };
    }

    public bool IsEasy => !heroicModeOn;

    public void BossFight(bool isOn) => UI.headerController.OrNull()?.eternalRiftHeader.OrNull()?.OnBossFight(isOn);

    public bool DropsLoot() => Rng.Value <= EternalRiftSettings.normalMobLootDropChanceDuringEternalRift;

    public ItemRefinementQuality Refinement(ItemRefinementQuality drawn, float luck) =>
        Rng.Value <= EternalRiftSettings.itemNormalRefinementDropChance * (1 + luck / 100) ? ItemRefinementQuality.Normal : drawn;

    public int BoostGold(int amount) => (int)(amount + ST.Percent(amount, EternalRiftSettings.GetGoldBoostPercentForLevel(LevelOfRewards, heroicModeOn)));

    public int CrateGold => Math.Clamp((int)(activeLevel / 15f * EternalRiftSettings.crateGoldAmount), 1, MaxGold);

    public int CrateDust => Math.Clamp((int)(LevelOfRewards / 40f * EternalRiftSettings.crateDustAmount), 1, 150);

    public (PowerUpType Kind, int Amount) DrawPowerUp() => (heroicModeOn && Rng.Value <= 0.5f ? PowerUpType.Time : PowerUpType.Magnet, 1);

    public int CreatureGold => RaiseIfHeroic(Math.Clamp((int)(LevelOfRewards / 15f * 2000), 1, MaxGold));

    public int CreatureDust => RaiseIfHeroic(Math.Clamp((int)(LevelOfRewards / 40f * EternalRiftSettings.crateDustAmount), 1, 125));

    private int RaiseIfHeroic(int amount) => heroicModeOn ? (int)(amount * 1.2f) : amount;

    public float RelicXp(int? level, bool? isHeroic)
    {
        float forLevel = (level ?? activeLevel) / 100f;
        if (forLevel > 0 && (isHeroic ?? heroicModeOn))
            forLevel += ST.Percent(forLevel, 25);
        return forLevel + 0.5f * RelicSettings.relicPerBossXp;
    }

    public bool CountsForQuests(QuestObjectiveType type) => QuestManager.objectiveDefinitions[type].CountsInRift;

    /// <summary>Returns the number of flying icons to show when the hero gets a currency. There are fewer in vaults, where this happens all the time.</summary>
    public int FlyingIcons(int count) => inVaultFloor ? count / 6 : count;
}
