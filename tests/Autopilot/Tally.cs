namespace Autopilot;

/// <summary>Measures how long fights in the open world last and how much health they cost. Fights against bosses aren't included.</summary>
internal sealed class Tally
{
    /// <summary>Distance to the hero within which enemies take part in the fight.</summary>
    private const float FightRange = 16;

    private readonly PlayerController hero;
    private readonly Sum normal = new(), elite = new();

    private double startTime;
    private float lostHealth;
    private QVActor? attacker;
    private bool wasFighting;
    private int kills, eliteKills;

    public Tally(PlayerController hero)
    {
        this.hero = hero;
        ST.EnemyManager.OnEnemyDeath += Count;
        hero.OnGetHit += enemy => attacker = enemy;
        hero.OnGetHitProvidesDamage += damage => AddDamage(damage / hero.stats.GetActualStatCapped(Stat.MaxHp));
    }

    private void AddDamage(float share)
    {
        lostHealth += share;
        if (ST.GameplayManager.gameMode != GameMode.OpenWorld
            || attacker is not Enemy { genericType: EnemyGenericType.NormalMob or EnemyGenericType.EliteMob } enemy)
            return;
        var kind = enemy.genericType == EnemyGenericType.EliteMob ? elite : normal;
        kind.WorstHit = MathF.Max(kind.WorstHit, share);
    }

    /// <summary>Call this every frame. A fight lasts as long as there are wounded enemies near the hero.</summary>
    public void Watch()
    {
        bool isFighting = ST.GameplayManager.gameMode == GameMode.OpenWorld && ST.EnemyManager.activeEnemies.Exists(IsFighting);
        if (isFighting == wasFighting)
            return;
        wasFighting = isFighting;
        if (isFighting)
        {
            startTime = Time.Now;
            lostHealth = 0;
            kills = 0;
            eliteKills = 0;
        }
        else if (kills + eliteKills > 0)
            (eliteKills > 0 ? elite : normal).Add(kills + eliteKills, Time.Now - startTime, lostHealth);
    }

    /// <summary>Returns the results since the last call.</summary>
    public (string Common, string Strong) Take() => (normal.Take(), elite.Take());

    private bool IsFighting(Enemy enemy) =>
        enemy.Alive() && !enemy.isDead && enemy.genericType is EnemyGenericType.NormalMob or EnemyGenericType.EliteMob && !enemy.isTestDummy
            && enemy.stats.GetActualStatCapped(Stat.CurrentHp) < enemy.stats.GetActualStatCapped(Stat.MaxHp)
            && Vector3.Distance(enemy.Transform.Position, hero.Transform.Position) < FightRange;

    private void Count(Enemy enemy)
    {
        if (enemy.genericType == EnemyGenericType.NormalMob)
            kills++;
        else if (enemy.genericType == EnemyGenericType.EliteMob)
            eliteKills++;
    }

    private sealed class Sum
    {
        private int fights, enemies;
        private double seconds, lives;

        /// <summary>Largest fraction (0 to 1) of the hero's health that a single hit has cost.</summary>
        public float WorstHit { get; set; }

        public void Add(int kills, double lasted, float lostHealth)
        {
            fights++;
            enemies += kills;
            seconds += lasted;
            lives += lostHealth;
        }

        /// <summary>Describes the average fight and resets the values.</summary>
        public string Take()
        {
            string text = fights == 0 ? "" : $"{(double)enemies / fights:N0} in {seconds / fights:N0} s for {lives / fights:P0}";
            if (WorstHit > 0)
                text += $" ({WorstHit:P0})";
            fights = 0;
            enemies = 0;
            seconds = 0;
            lives = 0;
            WorstHit = 0;
            return text;
        }
    }
}
