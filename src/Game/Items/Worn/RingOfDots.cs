namespace Game;

/// <summary>A ring that increases damage over time. At rank Eternal, each tick of fire damage has a chance to hit a second time.</summary>
public sealed class RingOfDots : QVJewelry
{
    /// <summary>Chance of each tick to hit again, in percent.</summary>
    public float chance = 5;

    /// <summary>Damage of the second hit, as a percentage of the tick's damage.</summary>
    public float boostDamage = 125;

    public DecayingDamageType reqDotType = DecayingDamageType.Fire;

    [NotAuthored] public bool applied;

    /// <summary>Activates the effect once the ring has reached rank Eternal, which can happen while it is equipped.</summary>
    protected override void ItemChanged()
    {
        if (applied || itemRank < ItemRank.Eternal)
            return;
        applied = true;
        owner.OnDecayingDamageDone += OnTick;
    }

    private void OnTick(DecayingDamageType type, float damage, string source, QVActor target)
    {
        if (target.Alive() && !target.isDead && type == reqDotType && Rng.Percent(chance))
            owner.DealDamage(target, ST.Percent(damage, boostDamage), damageSource: damageSourceTag, ignoreDamageAmplifications: true);
    }
}
