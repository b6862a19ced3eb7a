namespace Game;

// How items strike, so that the read-outs name them.
public partial class QVItem
{
    private string? sourceTag;

    /// <summary>By which the damage read-outs name the item.</summary>
    public string damageSourceTag => sourceTag ??= $"Item_{itemId}";

    /// <summary>The key of one effect of the item: its own name beside the item's picture.</summary>
    protected string SourceOf(string label) => $"{label}$$IconFrom++{damageSourceTag}";

    /// <summary>A hit of one of the item's effects, under a name of its own.</summary>
    protected void LabelledHit(QVActor target, string label, float amount, bool ignoreAmplifications = false) =>
        owner.DealDamage(target, amount, damageSource: SourceOf(label), ignoreDamageAmplifications: ignoreAmplifications);

    protected void Burn(QVActor target, float amount, float duration, float interval, DecayingDamageType type) =>
        target.coreAbilities.DecayingDamage(amount, duration, interval, type, owner, damageSourceTag);

    protected static void PlaySound(string key, float volume = 1, float lowestPitch = 1, float highestPitch = 1) =>
        ST.AudioManager.PlaySound(key, volume, lowestPitch == highestPitch ? highestPitch : Rng.Between(lowestPitch, highestPitch));
}
