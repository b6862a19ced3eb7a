namespace Game;

/// <summary>Options for the damage from one source. All hits from the source share one instance.</summary>
public sealed class DamageInfo(bool canCrit, bool canTriggerBloodVfx, bool canLifeSteal, bool canKnockback, FloatingTextType floatingTextType)
{
    public bool canCrit = canCrit;
    public bool canTriggerBloodVfx = canTriggerBloodVfx;
    public bool canLifeSteal = canLifeSteal;
    public bool canKnockback = canKnockback;
    public FloatingTextType floatingTextType = floatingTextType;

    /// <summary>Whether this is a tick of damage over time.</summary>
    public bool IsOverTime => floatingTextType is FloatingTextType.Bleed or FloatingTextType.Poison or FloatingTextType.Fire;
}
