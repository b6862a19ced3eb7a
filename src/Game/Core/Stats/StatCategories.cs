namespace Game;

/// <summary>Groups of stats, as shown in windows.</summary>
public static class StatCategories
{
    public static readonly IReadOnlyList<Stat> UtilityStats =
        [Stat.MovementSpeed, Stat.XPBuff, Stat.GoldDropBoost, Stat.Luck, Stat.PickUpRange, Stat.IncreasedDamageTaken];

    public static readonly IReadOnlyList<Stat> AttackStats =
    [
        Stat.AllDamage, Stat.MeleeDamage, Stat.RangedDamage, Stat.AttackSpeed, Stat.CriticalChance, Stat.CriticalDamage,
        Stat.TalentBenefitBoost, Stat.Overkill, Stat.Slayer, Stat.AttackRange, Stat.ExtraAttackTargets, Stat.RangedAttackRicochet,
        Stat.FireDotDamage, Stat.BleedDamage, Stat.PoisonDamage, Stat.ArmorPenetration, Stat.AllyDamage,
    ];

    public static readonly IReadOnlyList<Stat> DefensiveStats =
        [Stat.MaxHp, Stat.Armor, Stat.LifeSteal, Stat.Dodge, Stat.HpRegen, Stat.Resilience];

    public static readonly HashSet<Stat> UtilityStatSet = [.. UtilityStats];
    public static readonly HashSet<Stat> AttackStatSet = [.. AttackStats];
    public static readonly HashSet<Stat> DefensiveStatSet = [.. DefensiveStats];

    public static bool IsAttackStat(Stat stat) => AttackStatSet.Contains(stat);

    public static bool IsUtilityStat(Stat stat) => UtilityStatSet.Contains(stat);

    public static bool IsDefensiveStat(Stat stat) => DefensiveStatSet.Contains(stat);
}
