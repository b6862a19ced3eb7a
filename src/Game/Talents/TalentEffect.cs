namespace Game;

/// <summary>An effect of a learned talent. Its values depend on the talent's level.</summary>
public class TalentEffect(TalentEffectType effectType)
{
    public TalentEffectConstruct properties = new();

    [Newtonsoft.Json.JsonIgnore] public int talentId;

    /// <summary>Number of points spent on the talent.</summary>
    [Newtonsoft.Json.JsonIgnore] public int level = 1;

    [Newtonsoft.Json.JsonIgnore] public QVActor? cachedOwner;

    [Newtonsoft.Json.JsonIgnore] public readonly TalentEffectType effectType = effectType;

    public TalentEffect() : this(TalentEffectType.StatEffect) { }

    /// <summary>Not used by the game: recalculates the owner's bonuses.</summary>
    public virtual void RefreshEffect() { }

    public virtual void ApplyEffect() { }

    public virtual void RemoveEffect() { }

    /// <summary>Subscribes to the events that trigger the effect.</summary>
    public virtual void SubscribeToNeeded() { }

    /// <summary>Returns a copy with the same settings, level and owner, but without active bonuses.</summary>
    public virtual TalentEffect DeepCopy() => CopyInto(new TalentEffect(effectType));

    protected T CopyInto<T>(T copy) where T : TalentEffect
    {
        copy.properties = properties.DeepCopy();
        copy.level = level;
        copy.cachedOwner = cachedOwner;
        return copy;
    }

    // Values at the current level.

    public float EffectPower() => CalculateAmountForProp(
        properties.effectBasePower, properties.effectBasePowerPercentIncreasePerLevel, isAdd: true, ignoreBoost: !CanBoostPower);

    public int EffectCount() => (int)Cap(
        CalculateAmountForProp(
            properties.effectBaseCount, properties.effectBaseCountPercentIncreasePerLevel, isAdd: true, properties.effectCountMasteryBoostDisabled),
        properties.effectCountCap);

    public float EffectDuration() => Cap(
        CalculateAmountForProp(properties.effectBaseDuration, properties.effectBaseDurationPercentIncreasePerLevel, isAdd: true, ignoreBoost: false),
        properties.effectDurationCap);

    /// <summary>Can be 0 or negative at high levels. Abilities must use at least <see cref="TalentAbilities.MinInterval"/>.</summary>
    public float EffectEveryXSeconds() => CalculateAmountForProp(
        properties.effectBaseEveryXSeconds, properties.effectBaseEveryXSecondsPercentIncreasePerLevel, isAdd: false, ignoreBoost: true);

    public float EffectChance() => Cap(
        CalculateAmountForProp(properties.effectBaseChance, properties.effectBaseChancePercentIncreasePerLevel, isAdd: true, ignoreBoost: false),
        properties.effectChanceCap);

    public float EffectCooldown() => CalculateAmountForProp(
        properties.effectBaseCooldown, properties.effectBaseCooldownPercentIncreasePerLevel, isAdd: false, ignoreBoost: true);

    public Stat EffectStat() => properties.effectStatType;

    /// <summary>Returns the damage of a hit by the effect.</summary>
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

    /// <summary>
    /// Returns a value at the current level. If it changes with the level, it also grows with the owner's <see cref="Stat.TalentBenefitBoost"/>, unless
    /// <paramref name="ignoreBoost"/> is set.
    /// </summary>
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

/// <summary>A bonus to a stat that lasts as long as the talent is active.</summary>
public sealed class StatBoostEffect() : TalentEffect(TalentEffectType.StatEffect)
{
    /// <summary>Bonus that the owner currently has, or 0 if it isn't applied. Stored so that it can be removed later.</summary>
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
