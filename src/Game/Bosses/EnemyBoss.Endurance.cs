namespace Game;

/// <summary>
/// The first fight with a boss shall be worth having however strong the hero has become: it lets less and less through while it loses its health too soon, and
/// its blows are felt.
/// </summary>
public partial class EnemyBoss
{
    /// <summary>How steeply it hardens: once it has lost a fortieth of its health more than its time allows, only a third of a blow counts.</summary>
    private const float Hardening = 40;

    /// <summary>How much faster its time passes while it is off its balance, so that the hero gains something by that.</summary>
    private const float TiredByStagger = 2.5f;

    /// <summary>Seconds for which it withstands even the strongest hero; 0 lets its health alone decide.</summary>
    [NotAuthored] public float leastSeconds;

    /// <summary>Its plain blow costs the hero at least this share of his health.</summary>
    [NotAuthored] public float leastBlow;

    /// <summary>Globes of health that appear with each quarter of its own that is gone: what a long fight costs shall be made good.</summary>
    [NotAuthored] public int globes;

    private int quartersLost;

    /// <summary>Share of its time that has passed, and so of the health that it may have lost.</summary>
    private float tired;

    /// <summary>Its touch takes a share of his health anyway.</summary>
    protected virtual bool IsAlwaysFelt => false;

    /// <summary>Seconds that the first fight should last, long enough to see all that the boss can do.</summary>
    protected virtual float FirstFightSeconds => 60;

    /// <summary>For a mode's guardian whom the hero has never beaten, before he starts. Later fights are as short as he can make them.</summary>
    /// <param name="blow">See <see cref="leastBlow"/>.</param>
    /// <param name="longest">Where the time is counted, a short fight must do.</param>
    public void HoldOut(float blow = 0.06f, float longest = float.MaxValue) =>
        (leastSeconds, leastBlow, globes) = (MathF.Min(FirstFightSeconds, longest), blow, IsAlwaysFelt ? 2 : 1);

    private void BeginToEndure(QVActor hero)
    {
        tired = quartersLost = 0;
        float cost = leastBlow > 0 && !IsAlwaysFelt ? hero.ProcessArmor(GetDamage(), 0) / hero.stats.GetActualStatCapped(Stat.MaxHp) : 0;
        if (cost > 0 && cost < leastBlow)
            localBlows *= leastBlow / cost;
    }

    private void GrowTired()
    {
        if (leastSeconds > 0)
            tired += Time.Step / leastSeconds * (isStaggered ? TiredByStagger : 1);
    }

    private void LeaveGlobes()
    {
        const int quarters = 4;
        const float nearest = 5, farthest = 10;
        float left = stats.GetActualStatCapped(Stat.CurrentHp) / stats.GetActualStatCapped(Stat.MaxHp);
        if (globes == 0 || left <= 0 || quarters * (1 - left) < quartersLost + 1)
            return;
        quartersLost++;
        for (int i = 0; i < globes; i++)
            ST.GameplayManager.SpawnHealthGlobe(ST.GetRandomWalkablePosInRing(Transform.Position, nearest, farthest));
    }

    protected override float Endure(float damage)
    {
        if (leastSeconds <= 0)
            return damage;
        float all = stats.GetActualStatCapped(Stat.MaxHp), share = damage / all;
        float ahead = 1 - stats.GetActualStatCapped(Stat.CurrentHp) / all - tired;
        float free = Math.Clamp(-ahead, 0, share);
        // The sum that many small blows would have done, each weakened a little more than the one before.
        return all * (free + MathF.Log(1 + Hardening * (share - free) * MathF.Exp(-Hardening * MathF.Max(ahead, 0))) / Hardening);
    }
}
