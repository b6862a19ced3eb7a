using System.Numerics;

namespace Game;

// What a level is made of.
public partial class EternalRiftController
{
    /// <summary>Levels by which the hero should be ahead of the rift: enemies of its waves stand up to 15 above it.</summary>
    private const int CrowdAhead = 18;

    /// <summary>A guardian who stands so many plain blows of the hero is worth the way.</summary>
    private const float BlowsOfAMatch = 150;

    private const int HeroicLevels = GameProgressConfig.EternalRiftSettings.heroicEquivalentNormalLevelOffset;

    /// <summary>Levels in a row that have the same surroundings.</summary>
    private const int LevelsOfALook = GameProgressConfig.EternalRiftSettings.changeEnvironmentEveryLevel;

    /// <summary>Vaults are no look of a level.</summary>
    private static readonly int looks = Enum.GetValues<EternalRiftLevelEnvironment>().Length - 2;

    /// <summary>Crates and both kinds of vaults can come in any run.</summary>
    private static readonly EnemyType[] everywhere =
    [
        EnemyType.EternalRiftCrate, EnemyType.GoldCreatureLarge, EnemyType.GoldCreatureMedium, EnemyType.GoldCreatureSmall,
        EnemyType.DustCreatureLarge, EnemyType.DustCreatureMedium, EnemyType.DustCreatureSmall,
    ];

    [NotAuthored] public EnvironmentSetting levelEnvironmentSetting = new();

    /// <summary>What is left of the run; its first floor is the present one.</summary>
    [NotAuthored] public LevelLayout levelLayout = new([]);

    /// <summary>The loaded templates of the abilities.</summary>
    public readonly Dictionary<string, SceneObject> eternalRiftPrefabs = [];

    public EternalRiftSettingsData EternalRiftData => Data.Single<EternalRiftSettingsData>();

    /// <summary>Another one at each call.</summary>
    public EternalRiftLevelData GetEternalRiftLevelDataFor(int level) => Rng.Pick(EternalRiftData.LevelLayoutPresets[
        level % GameProgressConfig.EternalRiftSettings.everyHardLevel == 0 ? EternalRiftLevelType.Hard
        : level % GameProgressConfig.EternalRiftSettings.everyMediumLevel == 0 ? EternalRiftLevelType.Medium
        : EternalRiftLevelType.Easy]);

    public EternalRiftLevelEnvironment GetLevelEnvironment(int level) => (EternalRiftLevelEnvironment)((level - 1) / LevelsOfALook % looks);

    public EnvironmentSetting GetEnvironmentSettingFor(int level) => GetEnvironmentSettingFor(GetLevelEnvironment(level));

    public EnvironmentSetting GetEnvironmentSettingFor(EternalRiftLevelEnvironment environment) => EternalRiftData.EnvironmentPresets[environment];

    public EternalRiftLevelEnvironment GetActiveEnvironment() => GetLevelEnvironment(activeLevel);

    public EnemyType GetBossTypeForLevel(int level) => GetEnvironmentSettingFor(level).enemies[EternalRiftEnemyClass.Boss][0];

    /// <summary>Everybody who can come in a run of the level.</summary>
    public List<EnemyType> GetAllEnemiesForLevel(int level)
    {
        Log.Info($"ER GetAllEnemiesForLevel: {level}");
        return [.. GetEnvironmentSettingFor(level).enemies.Values.SelectMany(static pool => pool), .. everywhere];
    }

    /// <summary>The highest level that the player may enter. Without an answer, in the mode of the run.</summary>
    public int GetMaxLevelSkippable(bool? heroic = null)
    {
        var record = ST.SaveManager.playerProgressData.eternalRiftData;
        return record.GetHighest(heroic ?? heroicModeOn) / LevelsOfALook * LevelsOfALook + LevelsOfALook;
    }

    /// <summary>Its enemies stand far above the hero, and he has never won it.</summary>
    public static bool IsDeadly(int level, bool heroic) =>
        level > ST.SaveManager.playerProgressData.eternalRiftData.GetHighest(heroic)
            && EternalRiftWaveSpawner.EnemyLevelAt(level, 1, heroic) > 1.5f * Hub.playerLevelController.playerLevel;

    public ERTemporaryAbilityData GetTemporaryUpgradeData(EternalRiftTemporaryUpgrade upgrade) => EternalRiftData.temporaryAbilityDatas[upgrade];

    /// <summary>
    /// What the screen shows first: where the player goes on. Whoever would fell that guardian in a moment is led to the first who is a match for him, as far
    /// as he may go.
    /// </summary>
    public int GetOfferedLevel(bool heroic)
    {
        var record = ST.SaveManager.playerProgressData.eternalRiftData;
        int level = record.GetNext(heroic), highest = record.GetHighest(heroic);
        if (heroic || highest == 0 || level <= highest || !Hub.player.Alive())
            return level;
        float easy = MatchFor(Hub.player);
        // Its crowd shall not be above him.
        int last = Math.Min(GetMaxLevelSkippable(false), Hub.playerLevelController.playerLevel - CrowdAhead);
        while (level < last && GuardianHealth(level) < easy)
            level++;
        return level;
    }

    /// <summary>Health that lasts for a fight with him.</summary>
    internal static float MatchFor(QVActor hero) => hero.GetDamage() * BlowsOfAMatch;

    internal static float GuardianHealth(int level) =>
        HealthAt(level, EnemyGenericType.BossMob, GameProgressConfig.BaseMobHp(EnemyGenericType.BossMob, level))
            * GameProgressConfig.EnemySettings.GlobalMobHpMultiplier;

    /// <summary>For the run that the hub has just begun.</summary>
    public void SetUpForLevel(int selectedLevel)
    {
        activeLevel = selectedLevel;
        levelLayout = GetEternalRiftLevelDataFor(selectedLevel + (heroicModeOn ? HeroicLevels : 0)).DeepCopy();
        levelEnvironmentSetting = GetEnvironmentSettingFor(selectedLevel);
    }

    /// <summary>Goes on with a run that was interrupted.</summary>
    public void SetupForPreviousSession(ActiveRiftData session)
    {
        activeRiftData = session;
        levelLayout = GetEternalRiftLevelDataFor(activeLevel).DeepCopy();
        levelEnvironmentSetting = GetEnvironmentSettingFor(activeLevel);
    }

    // Templates.

    public async Task LoadEternalRiftPrefabs() => await Task.WhenAll(
        EternalRiftData.addressableEternalRiftPrefabs.Where(wanted => !eternalRiftPrefabs.ContainsKey(wanted.Key)).Select(Load));

    private async Task Load(TemplateReference wanted)
    {
        if (wanted.IsValid && await wanted.Load() is { } template)
            eternalRiftPrefabs[wanted.Key] = template;
        else
            Log.Error($"[Eternal Rift] The template {wanted.Key} cannot be loaded.");
    }

    public void UnloadEternalRiftPrefabs() => eternalRiftPrefabs.Clear();

    public SceneObject? GetEternalRiftPrefab(string key)
    {
        if (eternalRiftPrefabs.TryGetValue(key, out var template))
            return template;
        Log.Error($"[Eternal Rift] The template {key} is not loaded.");
        return null;
    }

    public SceneObject? InstantiateEternalRiftPrefab(string key, Vector3 position, Quaternion? rotation = null, Transform? parent = null) =>
        GetEternalRiftPrefab(key)?.Instantiate(position, rotation, parent);
}
