namespace Game;

/// <summary>What every actor shares: regeneration, lasting damage, healing, life steal, dodge, freezing.</summary>
public partial class CoreAbilities : Component
{
    [NotAuthored] public QVActor? owner;

    /// <summary>Told with "Crit", "LifeSteal", "Heal" or "Dodge".</summary>
    [NotAuthored] public Action<string>? OnStatAbilityTrigger;

    /// <summary>A talent lets every hit miss until it clears this.</summary>
    [NotAuthored] public bool guaranteedDodge;

    /// <summary>Damage at intervals. One kind from one source never stacks: a stronger one replaces, a weaker one renews the time.</summary>
    [NotBuilt]
    public void DecayingDamage(float amount, float duration, float everyXSeconds, DecayingDamageType type, QVActor source, string? damageSource = null) =>
        NotBuilt.Report();

    [NotBuilt]
    public void RemoveAllDecayingDamages() => NotBuilt.Report();

    [NotBuilt]
    public void Heal(float amount, bool shouldVfx = false, bool shouldSfx = false, bool justText = false) => NotBuilt.Report();

    /// <summary>Heals by a part of the owner's most health.</summary>
    [NotBuilt]
    public void HealPercentage(float amount, bool shouldVfx = false, bool shouldSfx = false) => NotBuilt.Report();

    [NotBuilt]
    public void ProcessLifeSteal() => NotBuilt.Report();

    [NotBuilt]
    public bool TryDodge()
    {
        NotBuilt.Report();
        return false;
    }

    [NotBuilt]
    public void Freeze(float duration) => NotBuilt.Report();

    /// <summary>How many percent of a hit an armour takes away.</summary>
    [NotBuilt]
    public float CalculatePercentReduction(float armor)
    {
        NotBuilt.Report();
        return 0;
    }
}
