namespace Game;

// The first fight against a boss should be interesting even for very strong heroes. If the boss loses its health too quickly, it takes less and less damage.
// Its normal hits also cost the hero at least a certain fraction of his health.
public partial class EnemyBoss
{
    /// <summary>
    /// Determines how quickly damage is reduced. When the boss has lost 1/40 of its health more than planned, only about a third of the damage counts.
    /// </summary>
    private const float Hardening = 40;

    /// <summary>How many times as fast the minimum duration passes while the boss is staggered. Staggers therefore shorten the fight.</summary>
    private const float StaggerTimeFactor = 2.5f;

    /// <summary>Minimum duration of the fight in seconds, even against the strongest heroes. 0 for none.</summary>
    [NotAuthored] public float minFightSeconds;

    /// <summary>Minimum fraction (0 to 1) of the hero's health that a normal hit costs.</summary>
    [NotAuthored] public float minHitShare;

    /// <summary>Number of health globes that appear each time the boss has lost a quarter of its health, to make up for a long fight.</summary>
    [NotAuthored] public int globes;

    private int quartersLost;

    /// <summary>Fraction of the minimum duration that has elapsed. Damage is only reduced while the boss has lost a larger fraction of its health.</summary>
    private float elapsedShare;

    /// <summary>Whether the boss's hits always cost a fixed percentage of the hero's health, so that they don't need to be adjusted.</summary>
    protected virtual bool IsAlwaysFelt => false;

    /// <summary>Minimum duration of the first fight in seconds. Long enough to see all attacks.</summary>
    protected virtual float FirstFightSeconds => 60;

    /// <summary>
    /// Sets the minimum duration and damage for the first fight against a boss in a game mode. Call this before the fight if the hero has never defeated the
    /// boss.
    /// </summary>
    /// <param name="hitShare">See <see cref="minHitShare"/>.</param>
    /// <param name="maxSeconds">Upper limit for the minimum duration, for game modes with a time limit.</param>
    public void ProlongFirstFight(float hitShare = 0.06f, float maxSeconds = float.MaxValue)
    {
        minFightSeconds = MathF.Min(FirstFightSeconds, maxSeconds);
        minHitShare = hitShare;
        globes = IsAlwaysFelt ? 2 : 1;
    }

    private void StartEndurance(QVActor hero)
    {
        elapsedShare = quartersLost = 0;
        float cost = minHitShare > 0 && !IsAlwaysFelt ? hero.ProcessArmor(GetDamage(), 0) / hero.stats.GetActualStatCapped(Stat.MaxHp) : 0;
        if (cost > 0 && cost < minHitShare)
            localDamage *= minHitShare / cost;
    }

    private void UpdateEndurance()
    {
        if (minFightSeconds > 0)
            elapsedShare += Time.Step / minFightSeconds * (isStaggered ? StaggerTimeFactor : 1);
    }

    private void DropGlobes()
    {
        const int quarters = 4;
        const float minDistance = 5, maxDistance = 10;
        float remaining = stats.GetActualStatCapped(Stat.CurrentHp) / stats.GetActualStatCapped(Stat.MaxHp);
        if (globes == 0 || remaining <= 0 || quarters * (1 - remaining) < quartersLost + 1)
            return;
        quartersLost++;
        for (int i = 0; i < globes; i++)
            ST.GameplayManager.SpawnHealthGlobe(ST.GetRandomWalkablePosInRing(Transform.Position, minDistance, maxDistance));
    }

    protected override float Endure(float damage)
    {
        if (minFightSeconds <= 0)
            return damage;
        float maxHealth = stats.GetActualStatCapped(Stat.MaxHp), share = damage / maxHealth;
        float excessLoss = 1 - stats.GetActualStatCapped(Stat.CurrentHp) / maxHealth - elapsedShare;
        float unreduced = Math.Clamp(-excessLoss, 0, share);
        // Calculated as if the damage came in many small hits, each reduced a little more than the one before.
        return maxHealth * (unreduced + MathF.Log(1 + Hardening * (share - unreduced) * MathF.Exp(-Hardening * MathF.Max(excessLoss, 0))) / Hardening);
    }
}
