namespace Game;

/// <summary>
/// How hard this world's own enemies are to beat, beside their level. Elsewhere the same kinds go without.
/// <code>&lt;LocalStrength armor="1800"&gt;&lt;bosses&gt;&lt;e type="BossZozivoda" armor="300" blows="0.8"/&gt;&lt;/bosses&gt;&lt;/LocalStrength&gt;</code>
/// </summary>
public sealed class LocalStrength : Component
{
    /// <summary>Of normal enemies and elites.</summary>
    public float armor;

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

    private void Equip(Enemy enemy)
    {
        if (ST.GameplayManager.gameMode != GameMode.OpenWorld)
            return;
        float worn = enemy.genericType is EnemyGenericType.NormalMob or EnemyGenericType.EliteMob ? armor : 0;
        if (enemy is EnemyBoss boss && bosses.Find(entry => entry.type == boss.type) is { } own)
        {
            worn = boss.localArmor = own.armor;
            boss.localBlows = own.blows;
        }
        if (worn > 0)
            enemy.stats.AddStat(Stat.Armor, worn);
    }
}
