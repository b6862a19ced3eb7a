using System.Numerics;

namespace Game;

/// <summary>
/// Adjusts the strength of the enemies in this world, in addition to their level. The same enemies are unchanged in other worlds and in the game modes.
/// <code>&lt;LocalStrength health="50 5, 60 9" blows="50 0.8"&gt;&lt;bosses&gt;&lt;e type="BossZozivoda" armor="300"
/// blows="0.8"/&gt;&lt;/bosses&gt;&lt;/LocalStrength&gt;</code>
/// </summary>
public sealed class LocalStrength : Component
{
    // For normal enemies and elites: pairs of enemy level and factor, in ascending order. Between two levels, the factor is interpolated.

    /// <summary>Factors for the enemies' health. The hero's damage grows faster than his level, because he also gets better weapons.</summary>
    public Vector2[] health = [];

    /// <summary>Factors for the enemies' damage. Without them, the hero would hardly notice the hits of the first enemies.</summary>
    public Vector2[] blows = [];

    public List<Adjustment> bosses = [];

    /// <summary>Additional factors for some types of normal enemies and elites, such as those that attack very often or not at all.</summary>
    public List<Adjustment> kinds = [];

    public sealed class Adjustment
    {
        public EnemyType type;

        /// <summary>The hero level this boss is balanced for. His health bar shows it instead of his own, higher level.</summary>
        public int meantFor;

        /// <summary>Additional armor, which prolongs the fight. 90 makes it twice as long.</summary>
        public float armor;

        /// <summary>Factor for the damage.</summary>
        public float blows = 1;

        /// <summary>Factor for the health of normal enemies and elites. Ignored for bosses.</summary>
        public float health = 1;

        /// <summary>Minimum duration of the fight in seconds, however strong the hero is. Applies until the boss has been beaten once.</summary>
        public float seconds;

        /// <summary>Number of health globes that appear near the boss whenever he has lost another quarter of his health.</summary>
        public int globes;
    }

    protected override void FirstFrame() => ST.EnemyManager.OnEnemySpawn += Adjust;

    // Called before the enemy starts, because the enemy then calculates its strength from these values.
    private void Adjust(Enemy enemy)
    {
        if (ST.GameplayManager.gameMode != GameMode.OpenWorld)
            return;
        if (enemy is EnemyBoss boss)
        {
            if (bosses.Find(entry => entry.type == boss.type) is not { } own)
                return;
            boss.localArmor = own.armor;
            boss.localDamage = own.blows;
            boss.stats.AddStat(Stat.Armor, own.armor);
            boss.minFightSeconds = ST.SaveManager.playerProgressData.GetWorldBossKillCount(boss.type) == 0 ? own.seconds : 0;
            boss.globes = own.globes;
            boss.shownLevel = own.meantFor;
        }
        else if (enemy.genericType is EnemyGenericType.NormalMob or EnemyGenericType.EliteMob)
        {
            var own = kinds.Find(entry => entry.type == enemy.type);
            enemy.localDamage = FactorAt(enemy.level, blows) * (own?.blows ?? 1);
            // Summoned enemies keep their normal health. Otherwise they would decide the fight.
            enemy.localHealth = (enemy.isSummon ? 1 : FactorAt(enemy.level, health)) * (own?.health ?? 1);
        }
    }

    private static float FactorAt(int level, Vector2[] steps)
    {
        if (steps is [])
            return 1;
        int next = Array.FindIndex(steps, step => step.X > level);
        if (next <= 0)
            return steps[next < 0 ? ^1 : 0].Y;
        var (from, to) = (steps[next - 1], steps[next]);
        return float.Lerp(from.Y, to.Y, (level - from.X) / (to.X - from.X));
    }
}
