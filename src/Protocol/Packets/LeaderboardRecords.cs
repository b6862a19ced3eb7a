namespace Protocol;

public sealed class LeaderboardData : PacketRecord
{
    public LeaderboardId IdEnum { get; set; }

    /// <summary>The name of <see cref="IdEnum"/>, which stands for the board in all other records.</summary>
    public string Id { get; set; } = "";

    public string NameKey { get; set; } = "";

    public string IconKey { get; set; } = "";

    public string IconKeySmall { get; set; } = "";

    /// <summary>The boards of single weapon specialisations.</summary>
    public Dictionary<LeaderboardSpec, string>? Specs { get; set; }

    public List<LeaderboardPeriod> Periods { get; set; } = [];
}

public sealed class LeaderboardsData : PacketRecord
{
    public List<LeaderboardData> Leaderboards { get; set; } = [];
}

public sealed class LeaderBoardUpdateData : PacketRecord
{
    /// <summary>A base board, never that of a specialisation.</summary>
    public string LeaderboardId { get; set; } = "";

    public long Score { get; set; }

    /// <summary>Null for boards without specialisations, and when the hero changed his mastery on the way.</summary>
    public LeaderboardSpec? Spec { get; set; }
}

public sealed class LeaderboardUpdateScoreSuccessData : PacketRecord
{
    public string LeaderboardId { get; set; } = "";
}

public sealed class ViewLeaderboardData : PacketRecord
{
    public string LeaderboardId { get; set; } = "";

    public LeaderboardPeriod Period { get; set; }
}

public sealed class LeaderboardScreenData : PacketRecord
{
    public string? Name { get; set; }

    public string? ScoreName { get; set; }

    /// <summary>The player's, or his guild's.</summary>
    public long? Score { get; set; }

    /// <summary>Null when unranked.</summary>
    public long? Rank { get; set; }

    public LeaderboardEntityType EntityType { get; set; }

    /// <summary>In the order of their ranks.</summary>
    public List<LeaderboardEntityData> Entries { get; set; } = [];

    public List<LeaderboardRankReward> Rewards { get; set; } = [];
}

public sealed class LeaderboardEntityData : PacketRecord
{
    public string Id { get; set; } = "";

    public string Name { get; set; } = "";

    /// <summary>Players only.</summary>
    public uint? AvatarIndex { get; set; }

    /// <summary>Guilds only, like the icon.</summary>
    public uint? EmblemIndex { get; set; }

    public uint? IconIndex { get; set; }

    public long Score { get; set; }

    /// <summary>A player's guild.</summary>
    public LeaderboardEntityParentData? Parent { get; set; }
}

public sealed class LeaderboardEntityParentData : PacketRecord
{
    public string Id { get; set; } = "";

    public string Name { get; set; } = "";
}

public sealed class LeaderboardRankReward : PacketRecord
{
    /// <summary>The best rank of the band.</summary>
    public int MinRank { get; set; }

    public int MaxRank { get; set; }

    public LootData Reward { get; set; } = new();
}

public sealed class GetLeaderboardScoreData : PacketRecord
{
    public string LeaderboardId { get; set; } = "";

    public LeaderboardPeriod Period { get; set; }
}

public sealed class LeaderboardScoreData : PacketRecord
{
    public string LeaderboardId { get; set; } = "";

    public long? Score { get; set; }

    public long? Rank { get; set; }
}
