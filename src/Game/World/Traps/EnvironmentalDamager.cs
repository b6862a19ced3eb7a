namespace Game;

/// <summary>Damages the hero repeatedly while he is in its trigger.</summary>
public class EnvironmentalDamager : Component
{
    /// <summary>Fraction (0 to 1) of the hero's maximum health that each hit costs.</summary>
    public float hpPercentage = 0.1f;
    public float damageInterval = 0.5f;
    [NotAuthored] public bool damageOnCooldown;

    protected override void TriggerStayed(Collider other)
    {
        if (damageOnCooldown || other.Get<PlayerController>() is not { } hero)
            return;
        hero.TakeEnvironmentalDamage(hpPercentage);
        damageOnCooldown = true;
        this.CallAfter(() => damageOnCooldown = false, damageInterval);
    }
}
