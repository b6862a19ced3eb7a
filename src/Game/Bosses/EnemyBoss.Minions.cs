using System.Numerics;

namespace Game;

public partial class EnemyBoss
{
    /// <summary>Summons an enemy that joins the fight.</summary>
    /// <param name="minions">List that contains the enemy until it dies.</param>
    protected void Summon(EnemyType minionType, Vector3 position, float minionLevel, List<Enemy> minions)
    {
        var minion = ST.EnemyManager.InstantiateEnemy(
            minionType, position, Transform.Rotation, ST.WorldManager.world,
            (int)Math.Clamp(minionLevel, 1, 1000), chanceToSpawnGoblin: true, isSummoned: true);
        minions.Add(minion);
        minion.OnDeath += () => minions.Remove(minion);
        minion.InCombat(activeTarget, alsopullCloseEnemies: true);
    }

    /// <summary>Kills all enemies in the list.</summary>
    protected static void KillAll(List<Enemy> minions)
    {
        foreach (var minion in minions.ToArray())
            if (minion.Alive())
                minion.DieInstantly();
        minions.Clear();
    }
}
