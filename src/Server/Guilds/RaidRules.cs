namespace Server;

/// <summary>The figures of the guild raid. The arrays are by raid level, from the first; beyond the last one everything grows evenly.</summary>
internal sealed record RaidRules
{
    public const int FightSeconds = GuildRaidStatus.FightSeconds;

    /// <summary>With the countdown before it.</summary>
    public const int DurationSeconds = 63;

    /// <summary>Beyond them more members do not make the boss stronger.</summary>
    private const int MostCountedMembers = 18;

    /// <summary>Half of what the members would deal in one fight each.</summary>
    private const double Share = 0.5;

    /// <summary>Damage that one raider deals in a second.</summary>
    public double[] DamagePerSecond { get; init; } = [1];

    /// <summary>With which an invented raider deals that.</summary>
    public double[] SuggestedPower { get; init; } = [1];

    /// <summary>A real hero of this power deals <see cref="HeroDamage"/> in a second.</summary>
    public double HeroPower { get; init; } = 1;

    public double HeroDamage { get; init; } = 1;

    /// <summary>How often his damage doubles while his power doubles once.</summary>
    public double HeroDoublings { get; init; } = 1;

    public double Growth { get; init; } = 1;

    public uint Bonds { get; init; }

    public uint BondsPerLevel { get; init; }

    public uint Xp { get; init; }

    public uint XpPerLevel { get; init; }

    public uint BondsOf(uint level) => Bonds + BondsPerLevel * level;

    public uint XpOf(uint level) => Xp + XpPerLevel * level;

    public double PowerFor(uint level) => At(SuggestedPower, level);

    /// <summary>Whoever has it does his share of the boss, rounded to what can be read at a glance.</summary>
    public uint PowerToWin(uint level)
    {
        double power = HeroPower * Math.Pow(At(DamagePerSecond, level) * Share / HeroDamage, 1 / HeroDoublings);
        return (uint)(Math.Round(power / 100) * 100);
    }

    /// <summary>The highest level at which a hero of that power does his share; the first for everybody.</summary>
    public uint LevelFor(double power)
    {
        uint level = 1;
        while (level < GuildRaidStatus.MostLevel && PowerToWin(level + 1) <= power)
            level++;
        return level;
    }

    /// <summary>Who has half the power of the strongest member adds a quarter, and so on: weak friends are welcome.</summary>
    public long BossHp(uint level, IReadOnlyCollection<long> powers)
    {
        double most = Math.Max(1, powers.DefaultIfEmpty().Max());
        return BossHp(level, powers.Sum(power => power / most * (power / most)));
    }

    public long BossHp(uint level, double members) =>
        (long)(At(DamagePerSecond, level) * FightSeconds * Share * Math.Clamp(members, 1, MostCountedMembers));

    /// <summary>What somebody of that power deals in a whole fight.</summary>
    public double DamageOf(double power, uint level) => At(DamagePerSecond, level) * FightSeconds * Strength(power, level);

    /// <summary>The last level that members of these powers win when each fights once.</summary>
    public uint HighestWon(double[] powers)
    {
        uint level = 0;
        while (level < GuildRaidStatus.MostLevel && powers.Sum(power => DamageOf(power, level + 1)) >= BossHp(level + 1, powers.Length))
            level++;
        return level;
    }

    private double Strength(double power, uint level) => Math.Min(power / PowerFor(level), 1.2);

    private double At(double[] table, uint level) =>
        level <= table.Length ? table[level - 1] : table[^1] * Math.Pow(Growth, level - table.Length);
}
