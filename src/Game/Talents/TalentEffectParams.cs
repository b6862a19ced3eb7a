namespace Game;

/// <summary>What a talent's ability is told when it fires: its numbers at the learned level.</summary>
public struct TalentEffectParams
{
    public int talentId;

    /// <summary>For abilities that strike: percent of the owner's damage.</summary>
    public float power;

    public int count;

    // Seconds.
    public float duration;
    public float everyXSeconds;

    /// <summary>Percent.</summary>
    public float chance;

    /// <summary>Seconds.</summary>
    public float cooldown;

    public Stat stat;
    public QVActor effectOwner;

    /// <summary>The attacker, when a hit on the owner has fired the effect.</summary>
    public QVActor? OnGetHit_whoDidDamage;

    /// <summary>The struck one, when the owner's damage has fired the effect.</summary>
    public QVActor? OnDamageDone_whoTookDamage;
}
