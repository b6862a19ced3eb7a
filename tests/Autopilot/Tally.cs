namespace Autopilot;

/// <summary>What fights in the open world are like between two rewards: how long they last and how much health they cost. Bosses are told elsewhere.</summary>
internal sealed class Tally
{
    /// <summary>Beyond it nobody belongs to the fight.</summary>
    private const float Near = 16;

    private readonly PlayerController hero;
    private readonly Sum common = new(), strong = new();

    private double began;
    private float lost;
    private QVActor? striker;
    private bool isFight;
    private int fallen, fallenStrong;

    public Tally(PlayerController hero)
    {
        this.hero = hero;
        ST.EnemyManager.OnEnemyDeath += Count;
        hero.OnGetHit += foe => striker = foe;
        hero.OnGetHitProvidesDamage += damage => Lose(damage / hero.stats.GetActualStatCapped(Stat.MaxHp));
    }

    private void Lose(float share)
    {
        lost += share;
        if (ST.GameplayManager.gameMode != GameMode.OpenWorld
            || striker is not Enemy { genericType: EnemyGenericType.NormalMob or EnemyGenericType.EliteMob } enemy)
            return;
        var kind = enemy.genericType == EnemyGenericType.EliteMob ? strong : common;
        kind.Hardest = MathF.Max(kind.Hardest, share);
    }

    /// <summary>Each frame. A fight is from the first wound to the last.</summary>
    public void Watch()
    {
        bool isOn = ST.GameplayManager.gameMode == GameMode.OpenWorld && ST.EnemyManager.activeEnemies.Exists(IsFighting);
        if (isOn == isFight)
            return;
        isFight = isOn;
        if (isOn)
            (began, lost, fallen, fallenStrong) = (Time.Now, 0, 0, 0);
        else if (fallen + fallenStrong > 0)
            (fallenStrong > 0 ? strong : common).Add(fallen + fallenStrong, Time.Now - began, lost);
    }

    /// <summary>Begins anew.</summary>
    public (string Common, string Strong) Take() => (common.Take(), strong.Take());

    private bool IsFighting(Enemy enemy) =>
        enemy.Alive() && !enemy.isDead && enemy.genericType is EnemyGenericType.NormalMob or EnemyGenericType.EliteMob && !enemy.isTestDummy
            && enemy.stats.GetActualStatCapped(Stat.CurrentHp) < enemy.stats.GetActualStatCapped(Stat.MaxHp)
            && Vector3.Distance(enemy.Transform.Position, hero.Transform.Position) < Near;

    private void Count(Enemy enemy)
    {
        if (enemy.genericType == EnemyGenericType.NormalMob)
            fallen++;
        else if (enemy.genericType == EnemyGenericType.EliteMob)
            fallenStrong++;
    }

    private sealed class Sum
    {
        private int fights, enemies;
        private double seconds, lives;

        /// <summary>The worst blow of such an enemy, in or out of a fight.</summary>
        public float Hardest { get; set; }

        public void Add(int fallen, double lasted, float lost)
        {
            fights++;
            enemies += fallen;
            seconds += lasted;
            lives += lost;
        }

        /// <summary>The average fight.</summary>
        public string Take()
        {
            string text = fights == 0 ? "" : $"{(double)enemies / fights:N0} in {seconds / fights:N0} s for {lives / fights:P0}";
            if (Hardest > 0)
                text += $" ({Hardest:P0})";
            (fights, enemies, seconds, lives, Hardest) = (0, 0, 0, 0, 0);
            return text;
        }
    }
}
