namespace Protocol;

public sealed class LeaderboardData : PacketRecord
{
    public LeaderboardId IdEnum { get; set; }

    /// <summary>Name of <see cref="IdEnum"/>. All other records use it to identify the leaderboard.</summary>
    public string Id { get; set; } = "";

    public string NameKey { get; set; } = "";

    public string IconKey { get; set; } = "";

    public string IconKeySmall { get; set; } = "";

    /// <summary>Ids of the leaderboards for individual weapon specializations, or null if there are none.</summary>
    public Dictionary<LeaderboardSpec, string>? Specs { get; set; }

    public List<LeaderboardPeriod> Periods { get; set; } = [];
}

public sealed class LeaderboardsData : PacketRecord
{
    public List<LeaderboardData> Leaderboards { get; set; } = [];
}

public sealed class LeaderBoardUpdateData : PacketRecord
{
    /// <summary>Id of a main leaderboard, never of one for a weapon specialization.</summary>
    public string LeaderboardId { get; set; } = "";

    public long Score { get; set; }

    /// <summary>
    /// Weapon specialization the score was reached with. Null if the leaderboard has none, or if the hero changed his weapon mastery during
    /// the run.
    /// </summary>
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

    /// <summary>Score of the player, or of the player's guild on a guild leaderboard. Null if there is none.</summary>
    public long? Score { get; set; }

    /// <summary>Null if unranked.</summary>
    public long? Rank { get; set; }

    public LeaderboardEntityType EntityType { get; set; }

    /// <summary>Sorted by rank, best first.</summary>
    public List<LeaderboardEntityData> Entries { get; set; } = [];

    public List<LeaderboardRankReward> Rewards { get; set; } = [];
}

public sealed class LeaderboardEntityData : PacketRecord
{
    public string Id { get; set; } = "";

    public string Name { get; set; } = "";

    /// <summary>Set for players only.</summary>
    public uint? AvatarIndex { get; set; }

    /// <summary>Set for guilds only, like the icon index.</summary>
    public uint? EmblemIndex { get; set; }

    public uint? IconIndex { get; set; }

    public long Score { get; set; }

    /// <summary>Guild of a player, or null if there is none.</summary>
    public LeaderboardEntityParentData? Parent { get; set; }
}

public sealed class LeaderboardEntityParentData : PacketRecord
{
    public string Id { get; set; } = "";

    public string Name { get; set; } = "";
}

public sealed class LeaderboardRankReward : PacketRecord
{
    /// <summary>Best rank that gets this reward.</summary>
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
