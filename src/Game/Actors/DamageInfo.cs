namespace Game;

/// <summary>The options of one source of damage; shared by all its hits.</summary>
public sealed class DamageInfo(bool canCrit, bool canTriggerBloodVfx, bool canLifeSteal, bool canKnockback, FloatingTextType floatingTextType)
{
    public bool canCrit = canCrit;
    public bool canTriggerBloodVfx = canTriggerBloodVfx;
    public bool canLifeSteal = canLifeSteal;
    public bool canKnockback = canKnockback;
    public FloatingTextType floatingTextType = floatingTextType;
}
