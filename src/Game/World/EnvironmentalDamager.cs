namespace Game;

/// <summary>Hurts the hero for as long as he is inside.</summary>
public partial class EnvironmentalDamager : Component
{
    /// <summary>Share of his full health.</summary>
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
