namespace Game;

/// <summary>A stat, an aura or an ability while something holds, or when it happens.</summary>
public sealed class ConditionalEffect() : HandlerEffect(TalentEffectType.ConditionalEffect)
{
    public ConditionalEffectCondition condition;

    /// <summary>
    /// The aura or the ability of the core that is watched; for conditions of health and targets an aura that the owner has meanwhile.
    /// </summary>
    public string conditionTarget = "";

    [Newtonsoft.Json.JsonIgnore] public bool isTriggered;

    /// <summary>What the owner's stat has now.</summary>
    [Newtonsoft.Json.JsonIgnore] public float alreadyAddedAmount;

    /// <summary>Seconds gathered towards the next look at the targets.</summary>
    [Newtonsoft.Json.JsonIgnore] public float updateThrottleTimer;

    [NotBuilt]
    public void EffectTrigger() => NotBuilt.Report();

    [NotBuilt]
    public void EffectFinish() => NotBuilt.Report();

    public float GetAmount() => alreadyAddedAmount != 0 ? alreadyAddedAmount : EffectPower();

    public override TalentEffect DeepCopy()
    {
        var copy = CopyHandler(new ConditionalEffect());
        copy.condition = condition;
        copy.conditionTarget = conditionTarget;
        return copy;
    }
}
