using System.Numerics;

namespace Game;

public partial class EnemyBoss
{
    /// <summary>Summons an enemy that joins the fight.</summary>
    /// <param name="band">Contains the enemy until it dies.</param>
    protected void Summon(EnemyType minionType, Vector3 place, float minionLevel, List<Enemy> band)
    {
        var minion = ST.EnemyManager.InstantiateEnemy(
            minionType, place, Transform.Rotation, ST.WorldManager.world,
            (int)Math.Clamp(minionLevel, 1, 1000), chanceToSpawnGoblin: true, isSummoned: true);
        band.Add(minion);
        minion.OnDeath += () => band.Remove(minion);
        minion.InCombat(activeTarget, true);
    }

    /// <summary>Kills all enemies in the list.</summary>
    protected static void Dismiss(List<Enemy> band)
    {
        foreach (var minion in band.ToArray())
            if (minion.Alive())
                minion.DieInstantly();
        band.Clear();
    }
}
