using System.Numerics;

namespace Game;

/// <summary>Through it every enemy comes into the world and leaves it.</summary>
public partial class EnemyManager : Component
{
    /// <summary>Beyond this squared distance enemies rest and spawners wait.</summary>
    public const float disableEnemiesDistance = 1700;

    private const float disableEnemiesInterval = 1;

    // Shared by all enemies: how long a blow stops them, and how long they look before they come.
    internal static readonly Wait wait_04 = Wait.Seconds(0.4);
    internal static readonly Wait wait_125 = Wait.Seconds(1.25);

    /// <summary>Bosses are seen from farther away.</summary>
    private const float BossDistance = 3.2f;

    private const float GlobeChance = 0.1f;
    private const float BodyLife = 3;
    private const float BossBodyLife = 6;

    /// <summary>Whom bounties may name.</summary>
    private static readonly EnemyType[] worldEnemyTypes =
    [
        EnemyType.Bud, EnemyType.Blooom, EnemyType.Blossom, EnemyType.Bomb, EnemyType.FrostBomb, EnemyType.DragonInferno, EnemyType.Wolf, EnemyType.Werewolf,
        EnemyType.GolemEarth, EnemyType.GolemFire, EnemyType.GolemIce, EnemyType.Scorpion, EnemyType.Skeleton, EnemyType.SkeletonGiant, EnemyType.SkeletonMage,
        EnemyType.SkeletonWizard, EnemyType.Gazy, EnemyType.Gazer, EnemyType.Gazmos, EnemyType.Gazmoth, EnemyType.Creep, EnemyType.Creeper, EnemyType.Creepster,
        EnemyType.Creepking, EnemyType.Spiderling, EnemyType.Spider, EnemyType.Arachne, EnemyType.Arachnid,
    ];

    /// <summary>All that were made and are neither dead nor removed.</summary>
    public readonly List<Enemy> activeEnemies = [];

    [NotAuthored] public AvailableEnemiesConfig enemyPrefabs = null!;

    /// <summary>Seconds of game time at which the manager began.</summary>
    [NotAuthored] public float startTime;

    // Levels added to the enemies of the first three worlds, set from afar.
    [NotAuthored] public int world1_enemy_level_adjustment;
    [NotAuthored] public int world2_enemy_level_adjustment;
    [NotAuthored] public int world3_enemy_level_adjustment;

    private float disableEnemiesTimer;

    /// <summary>The first to hear of a death.</summary>
    public event Action<Enemy>? OnEnemyDeath;

    public event Action<Enemy>? OnEnemySpawn;

    /// <summary>A goblin of the day's few.</summary>
    public event Action<Enemy>? OnLimitedGoblinSpawn;

    protected override void Created()
    {
        RootManager.enemyManager = this;
        enemyPrefabs = Data.Single<AvailableEnemiesConfig>();
        startTime = (float)Time.Now;
    }

    protected override void Started()
    {
        var config = ST.ConfigManager;
        world1_enemy_level_adjustment = config.GetConfigInt("w1_monster_level_modifier");
        world2_enemy_level_adjustment = config.GetConfigInt("w2_monster_level_modifier");
        world3_enemy_level_adjustment = config.GetConfigInt("w3_monster_level_modifier");
        LoadForGood().Forget();
    }

    /// <summary>Creates an enemy. Its type must have been loaded.</summary>
    public Enemy InstantiateEnemy(
        EnemyType enemyType, Vector3 position, Quaternion rotation, Transform? parent, int level, bool chanceToSpawnGoblin = true, bool isSummoned = false)
    {
        if (!loadedEnemyPrefabs.TryGetValue(enemyType, out var template))
            throw new InvalidOperationException($"The template of {enemyType} must be loaded before use.");
        var enemy = template.Object.Instantiate(position, rotation, parent).Get<Enemy>()!;
        enemy.level = AdjustLevel(enemy, enemyType, level);
        enemy.isSummon = isSummoned;
        activeEnemies.Add(enemy);
        if (chanceToSpawnGoblin && !isSummoned && !IsDummy(enemyType) && enemy.genericType is EnemyGenericType.NormalMob or EnemyGenericType.EliteMob)
            HandleLootGoblinSpawn(position, rotation);
        OnEnemySpawn?.Invoke(enemy);
        return enemy;
    }

    /// <summary>The open world's enemies can be made stronger or weaker from afar.</summary>
    private int AdjustLevel(Enemy enemy, EnemyType type, int level)
    {
        var hub = ST.GameplayManager;
        if (hub.gameMode != GameMode.OpenWorld || enemy.genericType is EnemyGenericType.Crate or EnemyGenericType.LootGoblin || IsDummy(type))
            return level;
        int change = hub.GetWorldLevel() switch
        {
            1 => world1_enemy_level_adjustment,
            2 => world2_enemy_level_adjustment,
            3 => world3_enemy_level_adjustment,
            _ => 0,
        };
        return change > 0 || level + change >= 1 ? level + change : level;
    }

    private static bool IsDummy(EnemyType type) => type is EnemyType.PracticeDummy or EnemyType.TargetDummy or EnemyType.TrainingDummy;

    protected override void Frame()
    {
        disableEnemiesTimer += Time.Step;
        if (disableEnemiesTimer < disableEnemiesInterval)
            return;
        disableEnemiesTimer = 0;
        HideFarEnemies();
    }

    private void HideFarEnemies()
    {
        var hub = ST.GameplayManager;
        for (int i = activeEnemies.Count - 1; i >= 0; i--)
        {
            var enemy = activeEnemies[i];
            if (!enemy.Alive())
                activeEnemies.RemoveAt(i);
            else if (enemy.genericType != EnemyGenericType.Crate && hub.player.Alive() && hub.gameMode == GameMode.OpenWorld)
            {
                float seen = enemy.genericType == EnemyGenericType.BossMob ? disableEnemiesDistance * BossDistance : disableEnemiesDistance;
                enemy.HideByDistance(Vector3.DistanceSquared(enemy.Transform.Position, hub.player.Transform.Position) > seen);
            }
        }
    }

    /// <summary>What follows a death: events, statistics, health, and the end of the body.</summary>
    public void HandleEnemyDeath(Enemy enemy)
    {
        OnEnemyDeath?.Invoke(enemy);
        var hub = ST.GameplayManager;
        hub.player.OrNull()?.OnEnemyKill?.Invoke(enemy);
        if (!enemy.isSummon)
        {
            ST.SaveManager.playerProgressData.ProgressStatistics(Statistics.EnemiesKilled, 1);
            DropHealth(hub, enemy.Transform.Position);
        }
        if (enemy.performantMode)
            enemy.Object.Destroy();
        else
            enemy.Object.Destroy(enemy.genericType == EnemyGenericType.BossMob ? BossBodyLife : BodyLife);
        activeEnemies.Remove(enemy);
    }

    /// <summary>A wounded hero may find health.</summary>
    private static void DropHealth(GameplayManager hub, Vector3 position)
    {
        if (Rng.Value > GlobeChance || !hub.Rules.dropsHealth || !hub.player.Alive())
            return;
        var stats = hub.player.stats;
        if (stats.GetActualStatCapped(Stat.CurrentHp) < stats.GetActualStatCapped(Stat.MaxHp))
            hub.SpawnHealthGlobe(position);
    }

    /// <summary>Takes an enemy away without a death.</summary>
    public void RemoveEnemy(Enemy enemy)
    {
        activeEnemies.Remove(enemy);
        if (enemy.Alive())
            enemy.Object.Destroy();
    }

    /// <summary>Takes all enemies away.</summary>
    public void Clear() => activeEnemies.DestroyAll();

    public int GetActiveEnemyCount() => activeEnemies.Count;

    // What enemies are called and look like.

    /// <param name="amount">For languages and texts that tell one from many.</param>
    public static string GetEnemyName(EnemyType type, int amount) => ST.GetLocalizedString(LocalizationTable.Enemy, $"Name_{type}", amount);

    public string GetEnemyIconKey(EnemyType type) => enemyPrefabs.enemyImageKeys[type];

    public Color GetEnemyColorTheme(EnemyType type) => enemyPrefabs.enemyColorTheme[type];

    /// <summary>For bounties.</summary>
    public EnemyType? GetRandomWorldEnemyType() => Rng.Pick(worldEnemyTypes);
}
