namespace Game;

public partial class PlayerProgressData
{
    public void ProgressStatistics(Statistics key, int amount) => statistics[key] = GetStatistics(key) + amount;

    public int GetStatistics(Statistics key) => statistics.GetValueOrDefault(key);

    public void ProgressWorldBossKillCount(EnemyType key, int amount) => worldBossKillCount[key] = GetWorldBossKillCount(key) + amount;

    public int GetWorldBossKillCount(EnemyType key) => worldBossKillCount.GetValueOrDefault(key);

    /// <summary>Returns whether a loadout contains the item.</summary>
    public bool LoadoutContainsUniqueId(string uniqueId) =>
        loadouts.Values.Any(loadout => loadout.equipmentUniqueIds.Values.Contains(uniqueId));
}
