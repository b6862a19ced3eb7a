using System.Numerics;

namespace Game;

/// <summary>
/// How hard this world's own enemies are to beat, beside their level. Elsewhere the same kinds go without.
/// <code>&lt;LocalStrength health="50 5, 60 9" blows="50 0.8"&gt;&lt;bosses&gt;&lt;e type="BossZozivoda" armor="300"
/// blows="0.8"/&gt;&lt;/bosses&gt;&lt;/LocalStrength&gt;</code>
/// </summary>
public sealed class LocalStrength : Component
{
    // Of normal enemies and elites: level and multiple there, in rising order; between two levels it goes over.

    /// <summary>The hero's blows grow with each new weapon, and faster than levels do.</summary>
    public Vector2[] health = [];

    /// <summary>Multiplies what their blows cost, in the same form. Without it the hero would hardly feel the very first ones.</summary>
    public Vector2[] blows = [];

    public List<Boss> bosses = [];

    /// <summary>Common enemies and elites with shares of their own: whose many blows add up, or who only stands there to be hit.</summary>
    public List<Boss> kinds = [];

    public sealed class Boss
    {
        public EnemyType type;

        /// <summary>The hero's level for which his strength is turned: his bar says this one, and frightens nobody with his own.</summary>
        public int meantFor;

        /// <summary>Makes the fight longer: 90 doubles it.</summary>
        public float armor;

        /// <summary>Share of his usual damage.</summary>
        public float blows = 1;

        /// <summary>Share of the usual health of a common enemy.</summary>
        public float health = 1;

        /// <summary>Until he has been beaten once he stands so long, whatever the hero strikes with.</summary>
        public float seconds;

        /// <summary>With each quarter of his health that is gone so many globes of health appear near him.</summary>
        public int globes;
    }

    protected override void Started() => ST.EnemyManager.OnEnemySpawn += Equip;

    protected override void Destroyed() => ST.EnemyManager.OrNull()?.OnEnemySpawn -= Equip;

    /// <summary>Before the enemy starts and works out its strength.</summary>
    private void Equip(Enemy enemy)
    {
        if (ST.GameplayManager.gameMode != GameMode.OpenWorld)
            return;
        if (enemy is EnemyBoss boss)
        {
            if (bosses.Find(entry => entry.type == boss.type) is not { } own)
                return;
            (boss.localArmor, boss.localBlows) = (own.armor, own.blows);
            boss.stats.AddStat(Stat.Armor, own.armor);
            boss.leastSeconds = ST.SaveManager.playerProgressData.GetWorldBossKillCount(boss.type) == 0 ? own.seconds : 0;
            boss.globes = own.globes;
            boss.shownLevel = own.meantFor;
        }
        else if (enemy.genericType is EnemyGenericType.NormalMob or EnemyGenericType.EliteMob)
        {
            var own = kinds.Find(entry => entry.type == enemy.type);
            enemy.localBlows = At(enemy.level, blows) * (own?.blows ?? 1);
            // Whoever is called into a fight must not decide it.
            enemy.localHealth = (enemy.isSummon ? 1 : At(enemy.level, health)) * (own?.health ?? 1);
        }
    }

    private static float At(int level, Vector2[] steps)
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
