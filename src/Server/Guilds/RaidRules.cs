namespace Server;

/// <summary>
/// Rules of the guild raid. The arrays have one value per raid level, starting with level 1. Beyond the last value, they grow by the factor
/// <see cref="Growth"/> per level.
/// </summary>
internal sealed record RaidRules
{
    public const int FightSeconds = GuildRaidStatus.FightSeconds;

    /// <summary>Seconds from the start of the countdown to the end of the fight.</summary>
    public const int DurationSeconds = 63;

    /// <summary>Number of members above which the boss doesn't get any stronger.</summary>
    private const int MaxCountedMembers = 18;

    /// <summary>Health of the boss, as a fraction of the damage that the members can deal if each of them fights once.</summary>
    private const double Share = 0.5;

    /// <summary>Damage per second that a player is expected to deal.</summary>
    public double[] DamagePerSecond { get; init; } = [1];

    /// <summary>Power that a simulated player needs to deal <see cref="DamagePerSecond"/>.</summary>
    public double[] SuggestedPower { get; init; } = [1];

    /// <summary>Power that a real hero needs to deal <see cref="HeroDamage"/> per second.</summary>
    public double HeroPower { get; init; } = 1;

    public double HeroDamage { get; init; } = 1;

    /// <summary>How many times a hero's damage doubles when his power doubles.</summary>
    public double HeroDoublings { get; init; } = 1;

    public double Growth { get; init; } = 1;

    public uint Bonds { get; init; }

    public uint BondsPerLevel { get; init; }

    public uint Xp { get; init; }

    public uint XpPerLevel { get; init; }

    public uint BondsOf(uint level) => Bonds + BondsPerLevel * level;

    public uint XpOf(uint level) => Xp + XpPerLevel * level;

    public double PowerFor(uint level) => At(SuggestedPower, level);

    /// <summary>Returns the power that a hero needs to do his share of the damage, rounded to hundreds so that it is easy to read.</summary>
    public uint PowerToWin(uint level)
    {
        double power = HeroPower * Math.Pow(At(DamagePerSecond, level) * Share / HeroDamage, 1 / HeroDoublings);
        return (uint)(Math.Round(power / 100) * 100);
    }

    /// <summary>Returns the highest level at which a hero with this power does his share of the damage, or 1 if there is none.</summary>
    public uint LevelFor(double power)
    {
        uint level = 1;
        while (level < GuildRaidStatus.MaxLevel && PowerToWin(level + 1) <= power)
            level++;
        return level;
    }

    /// <summary>
    /// Returns the boss's health for a guild whose members have these powers. A member with half the power of the strongest one adds only a
    /// quarter as much health, so weaker members don't make the raid harder.
    /// </summary>
    public long BossHp(uint level, IReadOnlyCollection<long> powers)
    {
        double highest = Math.Max(1, powers.DefaultIfEmpty().Max());
        return BossHp(level, powers.Sum(power => power / highest * (power / highest)));
    }

    public long BossHp(uint level, double members) =>
        (long)(At(DamagePerSecond, level) * FightSeconds * Share * Math.Clamp(members, 1, MaxCountedMembers));

    /// <summary>Returns the damage that a simulated player with this power deals in a whole fight.</summary>
    public double DamageOf(double power, uint level) => At(DamagePerSecond, level) * FightSeconds * Strength(power, level);

    /// <summary>Returns the damage that a real hero with this power deals in a whole fight.</summary>
    public double DamageOfHero(double power) => HeroDamage * Math.Pow(power / HeroPower, HeroDoublings) * FightSeconds;

    /// <summary>Returns the highest level that members with these powers can win if each of them fights once, or 0 if there is none.</summary>
    /// <param name="heroDamage">Damage that real heroes deal, who can be far stronger than simulated players with the same power.</param>
    public uint HighestWon(IReadOnlyCollection<long> powers, double heroDamage = 0)
    {
        uint level = 0;
        while (level < GuildRaidStatus.MaxLevel && heroDamage + powers.Sum(power => DamageOf(power, level + 1)) >= BossHp(level + 1, powers))
            level++;
        return level;
    }

    private double Strength(double power, uint level) => Math.Min(power / PowerFor(level), 1.2);

    private double At(double[] table, uint level) =>
        level <= table.Length ? table[level - 1] : table[^1] * Math.Pow(Growth, level - table.Length);
}
