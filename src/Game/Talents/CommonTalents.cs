namespace Game;

/// <summary>Abilities that talents of several masteries use.</summary>
public class CommonTalents : TalentFamily
{
    /// <summary>When the owner damages an enemy, has a chance to make it bleed.</summary>
    public void InflictBleed(TalentEffectParams parameters)
    {
        if (Rng.Percent(parameters.chance))
            Inflict(DecayingDamageType.Bleed, parameters);
    }

    /// <summary>When the owner damages an enemy, has a chance to poison it. Talents that define no chance always poison it.</summary>
    public void InflictPoison(TalentEffectParams parameters)
    {
        if (parameters.chance <= 0 || Rng.Percent(parameters.chance))
            Inflict(DecayingDamageType.Poison, parameters);
    }

    /// <summary>When an enemy hits the owner, has a chance to damage it.</summary>
    public void ThornsAura(TalentEffectParams parameters)
    {
        if (Rng.Percent(parameters.chance))
            Strike(parameters.OnGetHit_whoDidDamage, parameters.power, parameters.talentId, withoutCrit);
    }
}
