namespace Game;

// Damage that statistics attribute to the item.
public partial class QVItem
{
    private string? sourceTag;

    /// <summary>Identifies the item as the source of damage, bonuses and cooldowns.</summary>
    public string damageSourceTag => sourceTag ??= $"Item_{itemId}";

    /// <summary>Returns the damage source key for one effect of the item. Statistics show the effect's own name with the item's icon.</summary>
    protected string SourceOf(string label) => $"{label}$$IconFrom++{damageSourceTag}";

    /// <summary>Deals damage that statistics list under its own name.</summary>
    protected void LabeledHit(QVActor target, string label, float amount, bool ignoreAmplifications = false) =>
        owner.DealDamage(target, amount, damageSource: SourceOf(label), ignoreDamageAmplifications: ignoreAmplifications);

    protected void DealDamageOverTime(QVActor target, float amount, float duration, float interval, DecayingDamageType type) =>
        target.coreAbilities.DecayingDamage(amount, duration, interval, type, owner, damageSourceTag);

    protected static void PlaySound(string key, float volume = 1, float lowestPitch = 1, float highestPitch = 1) =>
        ST.AudioManager.PlaySound(key, volumeScale: volume, doPitch: lowestPitch == highestPitch ? highestPitch : Rng.Between(lowestPitch, highestPitch));
}
