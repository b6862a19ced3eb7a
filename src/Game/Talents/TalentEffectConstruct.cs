namespace Game;

/// <summary>The authored numbers of an effect at level 1, and how they change with every level above it.</summary>
public sealed class TalentEffectConstruct
{
    public float effectBasePower;
    public int effectBaseCount;

    // Seconds.
    public float effectBaseDuration;
    public float effectBaseEveryXSeconds;

    /// <summary>Percent.</summary>
    public float effectBaseChance;

    /// <summary>Seconds.</summary>
    public float effectBaseCooldown;

    /// <summary><see cref="Stat.CurrentHp"/> stands for no stat where an effect may do without.</summary>
    public Stat effectStatType;

    // Growth per level, in percent of the base. Intervals and cooldowns shrink by theirs.
    public float effectBasePowerPercentIncreasePerLevel = 100;
    public int effectBaseCountPercentIncreasePerLevel = 100;
    public float effectBaseDurationPercentIncreasePerLevel = 15;
    public float effectBaseEveryXSecondsPercentIncreasePerLevel = 25;
    public float effectBaseChancePercentIncreasePerLevel = 50;
    public float effectBaseCooldownPercentIncreasePerLevel;

    // Upper bounds; 0 has none.
    public float effectChanceCap;
    public float effectCountCap;
    public float effectDurationCap;

    /// <summary>The count ignores the owner's <see cref="Stat.TalentBenefitBoost"/>.</summary>
    public bool effectCountMasteryBoostDisabled;

    public TalentEffectConstruct DeepCopy() => (TalentEffectConstruct)MemberwiseClone();
}
