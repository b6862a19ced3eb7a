using static Protocol.GuildProgressData;

namespace Server;

internal sealed record Guild
{
    /// <summary>Power that a member gains for each guild level.</summary>
    public const uint PowerPerLevel = 160;

    private const uint InitialMaxMembers = 20;
    private const uint LevelsPerExtraMember = 5;
    private const uint XpLimitAtMaxLevel = 9_999_999;

    public required string Id { get; init; }

    public required string Name { get; init; }

    public required string Tag { get; init; }

    public string Description { get; init; } = "";

    public uint Icon { get; init; }

    public uint Emblem { get; init; }

    public IngameLanguage Language { get; init; }

    public DateTime Created { get; init; }

    public uint Level { get; init; } = 1;

    /// <summary>Experience toward the next level.</summary>
    public uint Xp { get; init; }

    public DateTime? BoostEnd { get; init; }

    public uint HighestRaid { get; init; }

    public uint MinimumPower { get; init; }

    public uint MaxMembers => InitialMaxMembers + Level / LevelsPerExtraMember;

    public GuildProgressData Progress => new() { Level = Level, Xp = Xp, XpLimit = Level >= MaxLevel ? XpLimitAtMaxLevel : XpOfLevel(Level) };

    public bool IsBoosted(DateTime now) => BoostEnd > now;

    /// <summary>Returns the guild after it has gained experience. It may rise by several levels.</summary>
    public Guild Grown(uint gained)
    {
        ulong xp = (ulong)Xp + gained;
        uint level = Level;
        while (level < MaxLevel && xp >= XpOfLevel(level))
            xp -= XpOfLevel(level++);
        return this with { Level = level, Xp = level >= MaxLevel ? 0 : (uint)xp };
    }

    private static uint XpOfLevel(uint level) => (uint)Math.Round(1000 * Math.Pow(1.1, level - 1));
}

internal sealed record Member(string Player, string Guild, PlayerGuildRank Rank, DateTime Joined, uint Contributed)
{
    public bool IsMaster => Rank == PlayerGuildRank.Master;

    /// <summary>Whether the member may decide who belongs to the guild. True for masters and officers.</summary>
    public bool MayInvite => Rank is PlayerGuildRank.Master or PlayerGuildRank.Officer;
}
