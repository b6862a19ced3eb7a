namespace Game;

/// <summary>A talent that an actor has learned.</summary>
public sealed class Talent
{
    /// <summary>The talent's own copy.</summary>
    public TalentData data = null!;

    private List<TalentEffect>? cachedEffects;

    public List<TalentEffect> GetEffects() => cachedEffects ??= data.combinedEffects is { Count: > 0 } effects ? effects : [];

    public void ApplyEffect(QVActor receiver, int level)
    {
        foreach (var effect in GetEffects())
        {
            effect.talentId = data.id;
            (effect.cachedOwner, effect.level) = (receiver, level);
            effect.SubscribeToNeeded();
            effect.ApplyEffect();
        }
    }

    public void RemoveEffect()
    {
        foreach (var effect in GetEffects())
            if (effect.cachedOwner is not null)
                effect.RemoveEffect();
    }

    public void RefreshEffect()
    {
        foreach (var effect in GetEffects())
            if (effect.cachedOwner is not null)
                effect.RefreshEffect();
    }

    /// <summary>Tells the effects whose numbers they show, without applying them.</summary>
    public void SetEffectOwner(QVActor owner, int level)
    {
        foreach (var effect in GetEffects())
            (effect.cachedOwner, effect.level) = (owner, level);
    }
}
