using System.Numerics;

namespace Game;

/// <summary>Creates enemies, keeps the list of the living and tells of deaths.</summary>
public partial class EnemyManager : Component
{
    /// <summary>Beyond this squared distance enemies rest and spawners wait.</summary>
    public const float disableEnemiesDistance = 1700;

    /// <summary>All that were made and are neither dead nor removed.</summary>
    public readonly List<Enemy> activeEnemies = [];

    /// <summary>The first to hear of a death.</summary>
    public event Action<Enemy>? OnEnemyDeath;

    public event Action<Enemy>? OnEnemySpawn;

    /// <summary>A goblin of the day's few.</summary>
    public event Action<Enemy>? OnLimitedGoblinSpawn;

    protected override void Created() => RootManager.enemyManager = this;

    /// <summary>Makes a type ready for <see cref="InstantiateEnemy"/>, with those it calls.</summary>
    [NotBuilt]
    public Task LoadEnemyPrefab(EnemyType type)
    {
        NotBuilt.Report();
        return Task.CompletedTask;
    }

    [NotBuilt]
    public Task LoadEnemyPrefabList(List<EnemyType> types)
    {
        NotBuilt.Report();
        return Task.CompletedTask;
    }

    /// <summary>Removes all enemies and forgets their templates.</summary>
    [NotBuilt]
    public void UnloadAllEnemyPrefabs() => NotBuilt.Report();

    [NotBuilt]
    public void UnloadEnemyType(EnemyType type) => NotBuilt.Report();

    /// <summary>Creates an enemy. Its type must have been loaded.</summary>
    [NotBuilt]
    public Enemy InstantiateEnemy(
        EnemyType enemyType, Vector3 position, Quaternion rotation, Transform? parent, int level, bool chanceToSpawnGoblin = true, bool isSummoned = false) =>
        throw new InvalidOperationException($"The template of {enemyType} must be loaded before use.");

    /// <summary>What follows a death: events, statistics, health, and the end of the body.</summary>
    [NotBuilt]
    public void HandleEnemyDeath(Enemy enemy) => OnEnemyDeath?.Invoke(enemy);

    /// <summary>Takes an enemy away without a death.</summary>
    [NotBuilt]
    public void RemoveEnemy(Enemy enemy) => NotBuilt.Report();

    /// <summary>Takes all enemies away.</summary>
    [NotBuilt]
    public void Clear() => NotBuilt.Report();

    public static string GetEnemyName(EnemyType type, int amount) => ST.GetLocalizedString(LocalizationTable.Enemy, $"Name_{type}", amount);

    [NotBuilt]
    public string GetEnemyIconKey(EnemyType type)
    {
        NotBuilt.Report();
        return "Skull";
    }

    [NotBuilt]
    public Color GetEnemyColorTheme(EnemyType type)
    {
        NotBuilt.Report();
        return Color.White;
    }

    public int GetActiveEnemyCount() => activeEnemies.Count;

    /// <summary>For bounties.</summary>
    [NotBuilt]
    public EnemyType? GetRandomWorldEnemyType()
    {
        NotBuilt.Report();
        return null;
    }

    /// <summary>May send a goblin with treasure beside a new enemy.</summary>
    [NotBuilt]
    public void HandleLootGoblinSpawn(Vector3 spawnPosition, Quaternion rotation) => NotBuilt.Report();
}
