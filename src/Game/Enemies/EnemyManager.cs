using System.Numerics;

namespace Game;

/// <summary>Creates and removes all enemies.</summary>
public partial class EnemyManager : Component
{
    /// <summary>Squared distance from the hero beyond which enemies are hidden and spawners are inactive.</summary>
    public const float disableEnemiesDistance = 1700;

    private const float disableEnemiesInterval = 1;

    // Shared by all enemies: the pause after a hit, and the delay between noticing the hero and attacking him.
    internal static readonly Wait wait_04 = Wait.Seconds(0.4);
    internal static readonly Wait wait_125 = Wait.Seconds(1.25);

    /// <summary>Factor for <see cref="disableEnemiesDistance"/> that applies to bosses. They are visible from farther away.</summary>
    private const float BossDistance = 3.2f;

    private const float GlobeChance = 0.1f;
    private const float BodySeconds = 3;
    private const float BossBodySeconds = 6;

    /// <summary>Enemies that bounties can ask for.</summary>
    private static readonly EnemyType[] worldEnemyTypes =
    [
        EnemyType.Bud, EnemyType.Blooom, EnemyType.Blossom, EnemyType.Bomb, EnemyType.FrostBomb, EnemyType.DragonInferno, EnemyType.Wolf, EnemyType.Werewolf,
        EnemyType.GolemEarth, EnemyType.GolemFire, EnemyType.GolemIce, EnemyType.Scorpion, EnemyType.Skeleton, EnemyType.SkeletonGiant, EnemyType.SkeletonMage,
        EnemyType.SkeletonWizard, EnemyType.Gazy, EnemyType.Gazer, EnemyType.Gazmos, EnemyType.Gazmoth, EnemyType.Creep, EnemyType.Creeper, EnemyType.Creepster,
        EnemyType.Creepking, EnemyType.Spiderling, EnemyType.Spider, EnemyType.Arachne, EnemyType.Arachnid,
    ];

    /// <summary>All enemies that have been created and are neither dead nor removed.</summary>
    public readonly List<Enemy> activeEnemies = [];

    [NotAuthored] public AvailableEnemiesConfig enemyPrefabs = null!;

    /// <summary>Game time at which the manager was created, in seconds.</summary>
    [NotAuthored] public float startTime;

    // Levels added to the enemies of the first three worlds. Set by the remote configuration.
    [NotAuthored] public int world1_enemy_level_adjustment;
    [NotAuthored] public int world2_enemy_level_adjustment;
    [NotAuthored] public int world3_enemy_level_adjustment;

    private float disableEnemiesTimer;

    /// <summary>Raised when an enemy has died, before the death is counted in the statistics.</summary>
    public Event<Enemy> OnEnemyDeath = new();

    public Event<Enemy> OnEnemySpawn = new();

    /// <summary>Raised when a loot goblin has appeared next to a new enemy. Only a few appear in this way each day.</summary>
    public Event<Enemy> OnLimitedGoblinSpawn = new();

    protected override void Created()
    {
        RootManager.enemyManager = this;
        enemyPrefabs = Data.Single<AvailableEnemiesConfig>();
        startTime = (float)Time.Now;
    }

    protected override void FirstFrame()
    {
        var config = ST.ConfigManager;
        world1_enemy_level_adjustment = config.GetConfigInt("w1_monster_level_modifier");
        world2_enemy_level_adjustment = config.GetConfigInt("w2_monster_level_modifier");
        world3_enemy_level_adjustment = config.GetConfigInt("w3_monster_level_modifier");
        LoadPermanentTypes().Forget();
    }

    /// <summary>Creates an enemy. Its type must already be loaded: see <see cref="LoadEnemyPrefab"/>.</summary>
    public Enemy InstantiateEnemy(
        EnemyType enemyType, Vector3 position, Quaternion rotation, Transform? parent, int level, bool chanceToSpawnGoblin = true, bool isSummoned = false)
    {
        if (!loadedEnemyPrefabs.TryGetValue(enemyType, out var template))
            throw new InvalidOperationException($"The template of {enemyType} must be loaded before use. Call LoadEnemyPrefab first.");
        var enemy = template.Object.Instantiate(position, rotation, parent).Get<Enemy>()!;
        enemy.level = AdjustLevel(enemy, enemyType, level);
        enemy.isSummon = isSummoned;
        activeEnemies.Add(enemy);
        if (chanceToSpawnGoblin && !isSummoned && !IsDummy(enemyType) && enemy.genericType is EnemyGenericType.NormalMob or EnemyGenericType.EliteMob)
            HandleLootGoblinSpawn(position, rotation);
        OnEnemySpawn.Raise(enemy);
        return enemy;
    }

    /// <summary>Returns the level of an enemy. In the open world, the remote configuration can change it.</summary>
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
                float maxSquaredDistance = enemy.IsBoss ? disableEnemiesDistance * BossDistance : disableEnemiesDistance;
                enemy.HideByDistance(Vector3.DistanceSquared(enemy.Transform.Position, hub.player.Transform.Position) > maxSquaredDistance);
            }
        }
    }

    /// <summary>Handles what follows an enemy's death: events, statistics, dropped health, and the removal of the body.</summary>
    public void HandleEnemyDeath(Enemy enemy)
    {
        OnEnemyDeath.Raise(enemy);
        var hub = ST.GameplayManager;
        hub.player.OrNull()?.OnEnemyKill.Raise(enemy);
        if (!enemy.isSummon)
        {
            ST.SaveManager.playerProgressData.ProgressStatistics(Statistics.EnemiesKilled, 1);
            DropHealth(hub, enemy.Transform.Position);
        }
        if (enemy.performantMode)
            enemy.Object.Destroy();
        else
            enemy.Object.Destroy(enemy.IsBoss ? BossBodySeconds : BodySeconds);
        activeEnemies.Remove(enemy);
    }

    /// <summary>Sometimes drops a health globe if the hero is wounded.</summary>
    private static void DropHealth(GameplayManager hub, Vector3 position)
    {
        if (Rng.Value > GlobeChance || !hub.Rules.dropsHealth || !hub.player.Alive())
            return;
        var stats = hub.player.stats;
        if (stats.GetActualStatCapped(Stat.CurrentHp) < stats.GetActualStatCapped(Stat.MaxHp))
            hub.SpawnHealthGlobe(position);
    }

    /// <summary>Removes an enemy without killing it.</summary>
    public void RemoveEnemy(Enemy enemy)
    {
        activeEnemies.Remove(enemy);
        if (enemy.Alive())
            enemy.Object.Destroy();
    }

    /// <summary>Removes all enemies without killing them.</summary>
    public void Clear() => activeEnemies.DestroyAll();

    public int GetActiveEnemyCount() => activeEnemies.Count;

    /// <param name="amount">Selects the singular or plural form.</param>
    public static string GetEnemyName(EnemyType type, int amount) => ST.GetLocalizedString(LocalizationTable.Enemy, $"Name_{type}", amount);

    public string GetEnemyIconKey(EnemyType type) => enemyPrefabs.enemyImageKeys[type];

    public Color GetEnemyColorTheme(EnemyType type) => enemyPrefabs.enemyColorTheme[type];

    /// <summary>Returns a random enemy type for a bounty.</summary>
    public EnemyType? GetRandomWorldEnemyType() => Rng.Pick(worldEnemyTypes);
}
