namespace Game;

/// <summary>One thing that a learned talent does for its owner. Every number comes from the level.</summary>
public class TalentEffect(TalentEffectType effectType)
{
    public TalentEffectConstruct properties = new();

    [Newtonsoft.Json.JsonIgnore] public int talentId;

    /// <summary>Points in the talent.</summary>
    [Newtonsoft.Json.JsonIgnore] public int level = 1;

    [Newtonsoft.Json.JsonIgnore] public QVActor? cachedOwner;

    [Newtonsoft.Json.JsonIgnore] public readonly TalentEffectType effectType = effectType;

    public TalentEffect() : this(TalentEffectType.StatEffect) { }

    /// <summary>Computes anew what has been given to the owner.</summary>
    public virtual void RefreshEffect() { }

    public virtual void ApplyEffect() { }

    public virtual void RemoveEffect() { }

    /// <summary>Listens to whatever fires the effect.</summary>
    public virtual void SubscribeToNeeded() { }

    /// <summary>A copy with the authored fields; nothing of what runs.</summary>
    public virtual TalentEffect DeepCopy() => CopyInto(new TalentEffect(effectType));

    protected T CopyInto<T>(T copy) where T : TalentEffect
    {
        copy.properties = properties.DeepCopy();
        copy.level = level;
        copy.cachedOwner = cachedOwner;
        return copy;
    }

    // The numbers at the present level.

    public float EffectPower() => CalculateAmountForProp(
        properties.effectBasePower, properties.effectBasePowerPercentIncreasePerLevel, isAdd: true, ignoreBoost: !CanBoostPower);

    public int EffectCount() => (int)Cap(
        CalculateAmountForProp(
            properties.effectBaseCount, properties.effectBaseCountPercentIncreasePerLevel, isAdd: true, properties.effectCountMasteryBoostDisabled),
        properties.effectCountCap);

    public float EffectDuration() => Cap(
        CalculateAmountForProp(properties.effectBaseDuration, properties.effectBaseDurationPercentIncreasePerLevel, isAdd: true, ignoreBoost: false),
        properties.effectDurationCap);

    /// <summary>May reach 0 and less at high levels: whoever steps by it takes at least <see cref="TalentAbilities.ShortestInterval"/>.</summary>
    public float EffectEveryXSeconds() => CalculateAmountForProp(
        properties.effectBaseEveryXSeconds, properties.effectBaseEveryXSecondsPercentIncreasePerLevel, isAdd: false, ignoreBoost: true);

    public float EffectChance() => Cap(
        CalculateAmountForProp(properties.effectBaseChance, properties.effectBaseChancePercentIncreasePerLevel, isAdd: true, ignoreBoost: false),
        properties.effectChanceCap);

    public float EffectCooldown() => CalculateAmountForProp(
        properties.effectBaseCooldown, properties.effectBaseCooldownPercentIncreasePerLevel, isAdd: false, ignoreBoost: true);

    public Stat EffectStat() => properties.effectStatType;

    /// <summary>What one hit of the effect is worth.</summary>
    public float EffectActualDamage() => ST.Percent(cachedOwner!.GetDamage(), EffectPower());

    public TalentEffectParams GetTalentEffectParams() => new()
    {
        talentId = talentId,
        power = EffectPower(),
        count = EffectCount(),
        duration = EffectDuration(),
        everyXSeconds = EffectEveryXSeconds(),
        chance = EffectChance(),
        cooldown = EffectCooldown(),
        stat = properties.effectStatType,
        effectOwner = cachedOwner!,
    };

    /// <summary>A base value at the present level. Only what grows is raised by the owner's <see cref="Stat.TalentBenefitBoost"/>.</summary>
    public float CalculateAmountForProp(float effectProp, float effectPropPerLevel, bool isAdd, bool ignoreBoost)
    {
        float step = ST.Percent(effectProp, (level - 1) * effectPropPerLevel);
        float value = isAdd ? effectProp + step : effectProp - step;
        return effectPropPerLevel > 0 && !ignoreBoost
            ? value + ST.Percent(value, cachedOwner!.stats.GetActualStatCapped(Stat.TalentBenefitBoost))
            : value;
    }

    private bool CanBoostPower => properties.effectStatType is not (
        Stat.ExtraAttackTargets or Stat.RangedAttackRicochet or Stat.TalentBenefitBoost or Stat.Resilience or Stat.CurrentHpLimit);

    private static float Cap(float value, float cap) => cap > 0 ? Math.Clamp(value, 0, cap) : value;
}

/// <summary>A lasting amount of a stat.</summary>
public sealed class StatBoostEffect() : TalentEffect(TalentEffectType.StatEffect)
{
    /// <summary>What the owner has now; 0 while not applied.</summary>
    [Newtonsoft.Json.JsonIgnore] public float alreadyAddedAmount;

    [Newtonsoft.Json.JsonIgnore] public CharStats? stats;

    public override void SubscribeToNeeded() => stats = cachedOwner!.stats;

    public override void ApplyEffect()
    {
        alreadyAddedAmount = GetAmount();
        stats?.AddStat(properties.effectStatType, alreadyAddedAmount);
    }

    public override void RemoveEffect()
    {
        stats?.RemoveStat(properties.effectStatType, alreadyAddedAmount);
        alreadyAddedAmount = 0;
    }

    public override void RefreshEffect()
    {
        RemoveEffect();
        ApplyEffect();
    }

    public float GetAmount() => alreadyAddedAmount != 0 ? alreadyAddedAmount : EffectPower();

    public override TalentEffect DeepCopy() => CopyInto(new StatBoostEffect());
}
