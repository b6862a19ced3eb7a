namespace Game;

/// <summary>
/// Whoever lives in this world has a thick hide: normal enemies and elites, and the bosses that are named. Elsewhere the same kinds go without.
/// <code>&lt;WinterHides armor="1800"&gt;&lt;bosses&gt;&lt;glaciron key="BossGlaciron" value="4250"/&gt;&lt;/bosses&gt;&lt;/WinterHides&gt;</code>
/// </summary>
public sealed class WinterHides : Component
{
    public float armor = 1800;
    public OrderedDictionary<EnemyType, float> bosses = [];

    protected override void Started() => ST.EnemyManager.OnEnemySpawn += Dress;

    protected override void Destroyed() => ST.EnemyManager.OrNull()?.OnEnemySpawn -= Dress;

    private void Dress(Enemy enemy)
    {
        if (ST.GameplayManager.gameMode != GameMode.OpenWorld)
            return;
        float worn = enemy.genericType is EnemyGenericType.NormalMob or EnemyGenericType.EliteMob ? armor : bosses.GetValueOrDefault(enemy.type);
        if (worn > 0)
            enemy.stats.AddStat(Stat.Armor, worn);
    }
}
