namespace Server;

internal sealed record Guild
{
    public const uint MostLevel = 50;

    /// <summary>What each level adds to a member's power.</summary>
    public const uint PowerPerLevel = 160;

    private const uint FirstRoom = 20;
    private const uint LevelsPerPlace = 5;
    private const uint XpLimitAtTheTop = 9_999_999;

    public required string Id { get; init; }

    public required string Name { get; init; }

    public required string Tag { get; init; }

    public string Description { get; init; } = "";

    public uint Icon { get; init; }

    public uint Emblem { get; init; }

    public IngameLanguage Language { get; init; }

    public DateTime Created { get; init; }

    public uint Level { get; init; } = 1;

    /// <summary>Towards the next level.</summary>
    public uint Xp { get; init; }

    public DateTime? BoostEnd { get; init; }

    public uint HighestRaid { get; init; }

    public uint MinimumPower { get; init; }

    public uint Room => FirstRoom + Level / LevelsPerPlace;

    public GuildProgressData Progress => new() { Level = Level, Xp = Xp, XpLimit = Level >= MostLevel ? XpLimitAtTheTop : XpOfLevel(Level) };

    public bool IsBoosted(DateTime now) => BoostEnd > now;

    /// <summary>With more experience; one gain can cross several levels.</summary>
    public Guild Grown(uint gained)
    {
        ulong xp = (ulong)Xp + gained;
        uint level = Level;
        while (level < MostLevel && xp >= XpOfLevel(level))
            xp -= XpOfLevel(level++);
        return this with { Level = level, Xp = level >= MostLevel ? 0 : (uint)xp };
    }

    private static uint XpOfLevel(uint level) => (uint)Math.Round(1000 * Math.Pow(1.1, level - 1));
}

internal sealed record Member(string Player, string Guild, PlayerGuildRank Rank, DateTime Joined, uint Contributed)
{
    public bool IsMaster => Rank == PlayerGuildRank.Master;

    /// <summary>Masters and officers decide who belongs.</summary>
    public bool MayInvite => Rank is PlayerGuildRank.Master or PlayerGuildRank.Officer;
}
