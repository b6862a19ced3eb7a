namespace Game;

/// <summary>Parameters for a talent's ability: its values at the learned level, and who triggered it.</summary>
public struct TalentEffectParams
{
    public int talentId;

    /// <summary>Strength of the ability. If it deals damage, the percentage of the owner's damage.</summary>
    public float power;

    public int count;

    // In seconds.
    public float duration;
    public float everyXSeconds;

    /// <summary>In percent.</summary>
    public float chance;

    /// <summary>In seconds.</summary>
    public float cooldown;

    public Stat stat;
    public QVActor effectOwner;

    /// <summary>The attacker, if a hit on the owner triggered the effect. Null otherwise, and for traps.</summary>
    public QVActor? OnGetHit_whoDidDamage;

    /// <summary>The damaged actor, if the owner's damage triggered the effect. Null otherwise.</summary>
    public QVActor? OnDamageDone_whoTookDamage;
}
