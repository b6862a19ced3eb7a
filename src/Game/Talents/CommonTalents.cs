namespace Game;

/// <summary>Talents that several masteries have.</summary>
public partial class CommonTalents : TalentFamily
{
    /// <summary>For damage done: lasting damage on whom the owner has struck.</summary>
    public void InflictBleed(TalentEffectParams parameters)
    {
        if (Passes(parameters.chance))
            Inflict(DecayingDamageType.Bleed, parameters);
    }

    /// <summary>As <see cref="InflictBleed"/>; without a chance always.</summary>
    public void InflictPoison(TalentEffectParams parameters)
    {
        if (parameters.chance <= 0 || parameters.chance > Rng.Value * 100)
            Inflict(DecayingDamageType.Poison, parameters);
    }

    /// <summary>For hits taken: strikes back.</summary>
    public void ThornsAura(TalentEffectParams parameters)
    {
        if (Passes(parameters.chance))
            Strike(parameters.OnGetHit_whoDidDamage, parameters.power, parameters.talentId, withoutCrit);
    }
}
