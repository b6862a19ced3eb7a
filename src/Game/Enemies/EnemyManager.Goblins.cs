using System.Numerics;
using static Game.GameProgressConfig;

namespace Game;

// Occasionally, a loot goblin appears next to a new enemy. This happens only a few times a day, and only if the hero's level is high enough.
public partial class EnemyManager
{
    [NotAuthored] public bool lootGoblinOnCooldown;

    /// <summary>Sometimes spawns a loot goblin near a new enemy.</summary>
    public void HandleLootGoblinSpawn(Vector3 spawnPosition, Quaternion rotation)
    {
        var hub = ST.GameplayManager;
        int heroLevel = hub.playerLevelController.playerLevel;
        float chance = hub.Rules.goblinChance;
        if (lootGoblinOnCooldown || chance == 0 || heroLevel < EnemySettings.Min_PlayerLevelFor_LootGoblin || !hub.player.Alive())
            return;
        if (hub.player.stats.GetActualStatCapped(Stat.Luck) is > 0 and var luck)
            chance += ST.Percent(chance, luck);
        if (Rng.Value > chance || Time.Now - startTime < EnemySettings.LootGoblin_MinTimePassedSince_StartUp || !UseDailyGoblin())
            return;
        var offset = Rng.InSphere() * 2;
        ST.AudioManager.PlaySound("GoblinSpawn");
        var goblin = InstantiateEnemy(
            EnemyType.LootGoblin, spawnPosition + offset.Flat(), rotation, parent: null,
            (int)(heroLevel * EnemySettings.LootGoblin_HP_LevelMultiplier), chanceToSpawnGoblin: false);
        string name = GetEnemyName(EnemyType.LootGoblin, 1);
        hub.pointerController.AddPointer(goblin.Transform, destroyOnReach: false, textAbove: name);
        ST.UIManager.AddNotification($"<color=#FFD700>{ST.Text("x_appeared", name)}</color>", NotificationType.System);
        OnLimitedGoblinSpawn.Raise(goblin);
        lootGoblinOnCooldown = true;
        this.CallAfter(() => lootGoblinOnCooldown = false, EnemySettings.LootGoblin_MinTimePassedSince_NextGoblin);
    }

    private static bool UseDailyGoblin()
    {
        const LimitedUseageContent counter = LimitedUseageContent.LootGoblinAppearance;
        var progress = ST.SaveManager.playerProgressData;
        progress.AddOrUpdateLimit(counter, EnemySettings.Max_LootGoblin_SpawnDaily, ResetType.IntervalInDailyMidnight, 0, 1);
        if (progress.GetUsedLimit(counter) >= EnemySettings.Max_LootGoblin_SpawnDaily)
            return false;
        progress.UseLimit(counter);
        return true;
    }
}
