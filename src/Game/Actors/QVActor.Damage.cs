using System.Numerics;

namespace Game;

public partial class QVActor
{
    /// <summary>Strikes a target. The one road of all damage that somebody deals.</summary>
    /// <param name="amount">Below 0: the actor's own base damage.</param>
    /// <param name="damageSource">Names what has struck, for statistics.</param>
    /// <param name="ignoreDamageAmplifications">Neither slayer nor critical hits nor penetration.</param>
    /// <param name="penetrateActiveArmor">The target's armour does not count, and penetration raises the damage.</param>
    [NotBuilt]
    public void DealDamage(
        QVActor? target, float amount = -1, DamageInfo? damageInfo = null, bool triggerEvent = true, bool ignoreArmor = false, string? damageSource = null,
        bool ignoreDamageAmplifications = false, float amplificationEffectiveness = 1, DecayingDamageType? decayingDamageType = null,
        bool penetrateActiveArmor = false) => NotBuilt.Report();

    /// <summary>Takes a hit. Traps and hazards call it directly.</summary>
    [NotBuilt]
    public void TakeDamage(
        float amount, QVActor? damager = null, DamageInfo? damageInfo = null, bool isCrit = false, bool ignoreArmor = false,
        bool armorProcessedInDealDamage = false, bool ignoreFloatingText = false) => NotBuilt.Report();

    /// <summary>What this actor's armour leaves of the damage.</summary>
    [NotBuilt]
    public float ProcessArmor(float damage, float penetratedArmor, float overrideActiveArmor = -1)
    {
        NotBuilt.Report();
        return damage;
    }

    /// <summary>The end of a life.</summary>
    /// <param name="ignoreEvent">Skips what may still prevent the hero's death.</param>
    [NotBuilt]
    public virtual void Die(bool ignoreEvent = false) => NotBuilt.Report();

    /// <summary>Kills whatever protects the actor.</summary>
    [NotBuilt]
    public void InstantDeath() => NotBuilt.Report();

    [NotBuilt]
    public void KnockBack(
        Transform damagerTransform, float forceMagnitude, Vector3? extraForceDirection = null, float extraForceMagnitude = 1, bool overrideKnock = false) =>
        NotBuilt.Report();

    [NotBuilt]
    public void SetSlow(float slowPercent, float duration) => NotBuilt.Report();
}
