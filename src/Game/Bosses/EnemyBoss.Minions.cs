using System.Numerics;

namespace Game;

/// <summary>Those who fight at a boss's side.</summary>
public partial class EnemyBoss
{
    /// <summary>Somebody joins the fight and belongs to a band until he falls.</summary>
    protected void Summon(EnemyType minionType, Vector3 place, float minionLevel, List<Enemy> band)
    {
        var minion = ST.EnemyManager.InstantiateEnemy(
            minionType, place, Transform.Rotation, ST.WorldManager.world,
            (int)Math.Clamp(minionLevel, 1, 1000), chanceToSpawnGoblin: true, isSummoned: true);
        band.Add(minion);
        minion.OnDeath += () => band.Remove(minion);
        minion.InCombat(activeTarget, true);
    }

    /// <summary>All of a band fall at once.</summary>
    protected static void Dismiss(List<Enemy> band)
    {
        foreach (var minion in band.ToArray())
            if (minion.Alive())
                minion.DieInstantly();
        band.Clear();
    }
}
