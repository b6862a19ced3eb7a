namespace Game;

/// <summary>A talent that an actor has learned.</summary>
public sealed class Talent
{
    /// <summary>A copy of the talent's data, used only by this actor.</summary>
    public TalentData data = null!;

    private List<TalentEffect>? cachedEffects;

    public List<TalentEffect> GetEffects() => cachedEffects ??= data.combinedEffects is { Count: > 0 } effects ? effects : [];

    public void ApplyEffect(QVActor receiver, int level)
    {
        foreach (var effect in GetEffects())
        {
            effect.talentId = data.id;
            effect.cachedOwner = receiver;
            effect.level = level;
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

    /// <summary>Not used by the game.</summary>
    public void RefreshEffect()
    {
        foreach (var effect in GetEffects())
            if (effect.cachedOwner is not null)
                effect.RefreshEffect();
    }

    /// <summary>Not used by the game: sets the owner and the level that the effects use to calculate their values. Doesn't apply the effects.</summary>
    public void SetEffectOwner(QVActor owner, int level)
    {
        foreach (var effect in GetEffects())
        {
            effect.cachedOwner = owner;
            effect.level = level;
        }
    }
}
