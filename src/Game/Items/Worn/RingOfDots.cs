namespace Game;

/// <summary>An eternal one lets the ticks of the wearer's fire strike again.</summary>
public sealed class RingOfDots : QVJewelry
{
    /// <summary>In percent, for each tick.</summary>
    public float chance = 5;

    /// <summary>Percent of the tick's damage.</summary>
    public float boostDamage = 125;

    public DecayingDamageType reqDotType = DecayingDamageType.Fire;

    [NotAuthored] public bool applied;

    protected override void Started()
    {
        base.Started();
        if (!IsWorn)
            return;
        itemData.OnUpdate += Apply;
        Apply();
    }

    protected override void Destroyed()
    {
        if (GameLoop.IsEnding)
            return;
        if (owner.Alive())
            owner.OnDecayingDamageDone -= OnTick;
        itemData?.OnUpdate -= Apply;
        base.Destroyed();
    }

    /// <summary>Also when the ring becomes eternal while it is worn.</summary>
    private void Apply()
    {
        if (applied || itemRank < ItemRank.Eternal)
            return;
        applied = true;
        itemData.OnUpdate -= Apply;
        owner.OnDecayingDamageDone += OnTick;
    }

    private void OnTick(DecayingDamageType type, float damage, string source, QVActor target)
    {
        if (target.Alive() && !target.isDead && type == reqDotType && Rng.Value * 100 <= chance)
            owner.DealDamage(target, ST.Percent(damage, boostDamage), damageSource: damageSourceTag, ignoreDamageAmplifications: true);
    }
}
