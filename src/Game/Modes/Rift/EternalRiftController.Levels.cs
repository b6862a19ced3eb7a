using System.Numerics;

namespace Game;

// The levels: their layouts, environments and enemies.
public partial class EternalRiftController
{
    /// <summary>How many levels the hero should be above a rift level before it is offered. The enemies can be up to 15 levels above the rift level.</summary>
    private const int HeroLead = 18;

    /// <summary>Number of the hero's normal hits that a boss must survive to be a match for him.</summary>
    private const float MatchHits = 150;

    private const int HeroicLevels = GameProgressConfig.EternalRiftSettings.heroicEquivalentNormalLevelOffset;

    /// <summary>Number of consecutive levels with the same environment.</summary>
    private const int LevelsPerEnvironment = GameProgressConfig.EternalRiftSettings.changeEnvironmentEveryLevel;

    /// <summary>Number of environments that levels can have. The two vaults don't count.</summary>
    private static readonly int environmentCount = Enum.GetValues<EternalRiftLevelEnvironment>().Length - 2;

    /// <summary>Enemies that can appear in any run: crates, and the creatures in vaults.</summary>
    private static readonly EnemyType[] commonEnemies =
    [
        EnemyType.EternalRiftCrate, EnemyType.GoldCreatureLarge, EnemyType.GoldCreatureMedium, EnemyType.GoldCreatureSmall,
        EnemyType.DustCreatureLarge, EnemyType.DustCreatureMedium, EnemyType.DustCreatureSmall,
    ];

    [NotAuthored] public EnvironmentSetting levelEnvironmentSetting = new();

    /// <summary>Remaining floors of the run. The first one is the current floor.</summary>
    [NotAuthored] public LevelLayout levelLayout = new([]);

    /// <summary>Loaded templates of the rift, by key.</summary>
    public readonly Dictionary<string, SceneObject> eternalRiftPrefabs = [];

    public EternalRiftSettingsData EternalRiftData => Data.Single<EternalRiftSettingsData>();

    /// <summary>Returns a random layout for the difficulty of the level.</summary>
    public EternalRiftLevelData GetEternalRiftLevelDataFor(int level) => Rng.Pick(EternalRiftData.LevelLayoutPresets[
        level % GameProgressConfig.EternalRiftSettings.everyHardLevel == 0 ? EternalRiftLevelType.Hard
        : level % GameProgressConfig.EternalRiftSettings.everyMediumLevel == 0 ? EternalRiftLevelType.Medium
        : EternalRiftLevelType.Easy]);

    public EternalRiftLevelEnvironment GetLevelEnvironment(int level) => (EternalRiftLevelEnvironment)((level - 1) / LevelsPerEnvironment % environmentCount);

    public EnvironmentSetting GetEnvironmentSettingFor(int level) => GetEnvironmentSettingFor(GetLevelEnvironment(level));

    public EnvironmentSetting GetEnvironmentSettingFor(EternalRiftLevelEnvironment environment) => EternalRiftData.EnvironmentPresets[environment];

    public EternalRiftLevelEnvironment GetActiveEnvironment() => GetLevelEnvironment(activeLevel);

    public EnemyType GetBossTypeForLevel(int level) => GetEnvironmentSettingFor(level).enemies[EternalRiftEnemyClass.Boss][0];

    /// <summary>Returns all enemies that can appear in a run of this level.</summary>
    public List<EnemyType> GetAllEnemiesForLevel(int level)
    {
        Log.Info($"ER GetAllEnemiesForLevel: {level}");
        return [.. GetEnvironmentSettingFor(level).enemies.Values.SelectMany(static pool => pool), .. commonEnemies];
    }

    /// <summary>Returns the highest level that the player can enter.</summary>
    /// <param name="heroic">True for heroic runs, false for normal ones, and null for the mode of the current run.</param>
    public int GetMaxLevelSkippable(bool? heroic = null)
    {
        var record = ST.SaveManager.playerProgressData.eternalRiftData;
        return record.GetHighest(heroic ?? heroicModeOn) / LevelsPerEnvironment * LevelsPerEnvironment + LevelsPerEnvironment;
    }

    /// <summary>Returns whether the player has never completed this level, and its enemies are far above the hero's level.</summary>
    public static bool IsDeadly(int level, bool heroic) =>
        level > ST.SaveManager.playerProgressData.eternalRiftData.GetHighest(heroic)
            && EternalRiftWaveSpawner.EnemyLevelAt(level, 1, heroic) > 1.5f * Hub.playerLevelController.playerLevel;

    public ERTemporaryAbilityData GetTemporaryUpgradeData(EternalRiftTemporaryUpgrade upgrade) => EternalRiftData.temporaryAbilityDatas[upgrade];

    /// <summary>
    /// Returns the level that is selected when the window opens. This is normally the player's next level. In normal mode, levels whose boss would be too weak
    /// for the hero are skipped, unless the next one can't be entered yet or is too high for him.
    /// </summary>
    public int GetOfferedLevel(bool heroic)
    {
        var record = ST.SaveManager.playerProgressData.eternalRiftData;
        int level = record.GetNext(heroic), highest = record.GetHighest(heroic);
        if (heroic || highest == 0 || level <= highest || !Hub.player.Alive())
            return level;
        float minHealth = MatchFor(Hub.player);
        // Don't skip so many levels that ordinary enemies have a higher level than the hero.
        int maxLevel = Math.Min(GetMaxLevelSkippable(heroic: false), Hub.playerLevelController.playerLevel - HeroLead);
        while (level < maxLevel && GuardianHealth(level) < minHealth)
            level++;
        return level;
    }

    /// <summary>Returns the health at which a boss is a match for the hero.</summary>
    internal static float MatchFor(QVActor hero) => hero.GetDamage() * MatchHits;

    internal static float GuardianHealth(int level) =>
        HealthAt(level, EnemyGenericType.BossMob, GameProgressConfig.BaseMobHp(EnemyGenericType.BossMob, level))
            * GameProgressConfig.EnemySettings.GlobalMobHpMultiplier;

    /// <summary>Prepares a new run.</summary>
    public void SetUpForLevel(int selectedLevel)
    {
        activeLevel = selectedLevel;
        levelLayout = GetEternalRiftLevelDataFor(selectedLevel + (heroicModeOn ? HeroicLevels : 0)).DeepCopy();
        levelEnvironmentSetting = GetEnvironmentSettingFor(selectedLevel);
    }

    /// <summary>Prepares to continue an interrupted run.</summary>
    public void SetupForPreviousSession(ActiveRiftData session)
    {
        activeRiftData = session;
        levelLayout = GetEternalRiftLevelDataFor(activeLevel).DeepCopy();
        levelEnvironmentSetting = GetEnvironmentSettingFor(activeLevel);
    }

    public async Task LoadEternalRiftPrefabs() => await Task.WhenAll(
        EternalRiftData.addressableEternalRiftPrefabs.Where(reference => !eternalRiftPrefabs.ContainsKey(reference.Key)).Select(Load));

    private async Task Load(TemplateReference reference)
    {
        if (reference.IsValid && await reference.Load() is { } template)
        {
            template.GetOrAdd<StepsBack>();
            eternalRiftPrefabs[reference.Key] = template;
        }
        else
            Log.Error($"[Eternal Rift] The template {reference.Key} can't be loaded.");
    }

    public void UnloadEternalRiftPrefabs() => eternalRiftPrefabs.Clear();

    public SceneObject? GetEternalRiftPrefab(string key)
    {
        if (eternalRiftPrefabs.TryGetValue(key, out var template))
            return template;
        Log.Error($"[Eternal Rift] The template {key} isn't loaded.");
        return null;
    }

    public SceneObject? InstantiateEternalRiftPrefab(string key, Vector3 position, Quaternion? rotation = null, Transform? parent = null) =>
        GetEternalRiftPrefab(key)?.Instantiate(position, rotation, parent);
}
