namespace Game;

/// <summary>
/// How hard this world's own enemies are to beat, beside their level. Elsewhere the same kinds go without, and so does whoever is called into a fight.
/// <code>&lt;LocalStrength health="700" blows="0.8"&gt;&lt;bosses&gt;&lt;e type="BossZozivoda" armor="300" blows="0.8"/&gt;&lt;/bosses&gt;&lt;/LocalStrength&gt;</code>
/// </summary>
public sealed class LocalStrength : Component
{
    // Of normal enemies and elites.

    /// <summary>Added to theirs: 90 halves the damage that they take.</summary>
    public float armor;

    /// <summary>Multiple of their health.</summary>
    public float health = 1;

    /// <summary>Share of their usual damage.</summary>
    public float blows = 1;

    /// <summary>So many times harder the very first ones strike, whose own blows nobody would feel. It fades with their level.</summary>
    public float youngBlows = 1;

    /// <summary>The level at which nothing is left of <see cref="youngBlows"/>.</summary>
    public float grown = 18;

    public List<Boss> bosses = [];

    public sealed class Boss
    {
        public EnemyType type;

        /// <summary>Makes the fight longer: 90 doubles it.</summary>
        public float armor;

        /// <summary>Share of his usual damage.</summary>
        public float blows = 1;
    }

    protected override void Started() => ST.EnemyManager.OnEnemySpawn += Equip;

    protected override void Destroyed() => ST.EnemyManager.OrNull()?.OnEnemySpawn -= Equip;

    /// <summary>Before the enemy starts and works out its strength.</summary>
    private void Equip(Enemy enemy)
    {
        if (ST.GameplayManager.gameMode != GameMode.OpenWorld || enemy.isSummon)
            return;
        float worn = 0;
        if (enemy is EnemyBoss boss && bosses.Find(entry => entry.type == boss.type) is { } own)
        {
            worn = boss.localArmor = own.armor;
            boss.localBlows = own.blows;
        }
        else if (enemy.genericType is EnemyGenericType.NormalMob or EnemyGenericType.EliteMob)
        {
            worn = armor;
            enemy.localHealth = health;
            enemy.localBlows = BlowsAt(enemy.level);
        }
        if (worn > 0)
            enemy.stats.AddStat(Stat.Armor, worn);
    }

    /// <summary>Weight of a common enemy's blows.</summary>
    public float BlowsAt(int level)
    {
        float youth = MathF.Max(1 - level / grown, 0);
        return blows * (1 + (youngBlows - 1) * youth * youth);
    }
}
