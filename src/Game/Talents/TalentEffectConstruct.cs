namespace Game;

/// <summary>The values of an effect at level 1, and how they change with each additional level.</summary>
public sealed class TalentEffectConstruct
{
    public float effectBasePower;
    public int effectBaseCount;

    // In seconds.
    public float effectBaseDuration;
    public float effectBaseEveryXSeconds;

    /// <summary>In percent.</summary>
    public float effectBaseChance;

    /// <summary>In seconds.</summary>
    public float effectBaseCooldown;

    /// <summary>The stat that the effect increases. For effects that can work without a stat, <see cref="Stat.CurrentHp"/> stands for none.</summary>
    public Stat effectStatType;

    // Increase per level, as a percentage of the value at level 1. Intervals and cooldowns decrease instead.
    public float effectBasePowerPercentIncreasePerLevel = 100;
    public int effectBaseCountPercentIncreasePerLevel = 100;
    public float effectBaseDurationPercentIncreasePerLevel = 15;
    public float effectBaseEveryXSecondsPercentIncreasePerLevel = 25;
    public float effectBaseChancePercentIncreasePerLevel = 50;
    public float effectBaseCooldownPercentIncreasePerLevel;

    // Maximum values, or 0 for no limit.
    public float effectChanceCap;
    public float effectCountCap;
    public float effectDurationCap;

    /// <summary>Whether the owner's <see cref="Stat.TalentBenefitBoost"/> doesn't increase the count.</summary>
    public bool effectCountMasteryBoostDisabled;

    public TalentEffectConstruct DeepCopy() => (TalentEffectConstruct)MemberwiseClone();
}
