using Newtonsoft.Json;

namespace Protocol;

public sealed class PlayerPosition : PacketRecord
{
    public float X { get; set; }

    public float Y { get; set; }

    public float Z { get; set; }
}

public sealed class GuildRaidBoss : PacketRecord
{
    public long Hp { get; set; }

    public long MaxHp { get; set; }
}

public sealed class GuildRaidPlayer : PacketRecord
{
    public string Id { get; set; } = "";

    public long TotalDamage { get; set; }

    public uint Hp { get; set; }

    public uint MaxHp { get; set; }

    public uint SecondsSpentInside { get; set; }

    public PlayerPosition Position { get; set; } = new();
}

public sealed class GuildRaidStatus : PacketRecord
{
    public const uint MaxLevel = 100;

    /// <summary>Seconds each player has to fight the boss.</summary>
    public const int FightSeconds = 60;

    /// <summary>Seconds between two reports that a player's game sends during the fight.</summary>
    public const float ReportSeconds = 0.125f;

    public string Id { get; set; } = "";

    public uint Level { get; set; }

    /// <summary>Server day (days since 1970) on which the raid was started.</summary>
    public uint DailyPeriod { get; set; }

    public GuildRaidBoss Boss { get; set; } = new();

    /// <summary>All players who have taken part, by player id.</summary>
    public Dictionary<string, GuildRaidPlayer> PlayerStats { get; set; } = [];

    /// <summary>Ids of the players currently in the raid.</summary>
    public List<string> ActivePlayers { get; set; } = [];

    /// <summary>
    /// Returns whether a player can't enter the raid, because they are inside or their attempt is over. An attempt without damage doesn't
    /// count, and players who lost the connection can return for the rest of their time.
    /// </summary>
    public bool HasFought(string player) => PlayerStats.TryGetValue(player, out var record)
        && (ActivePlayers.Contains(player) || record.TotalDamage > 0 && (record.Hp == 0 || record.SecondsSpentInside >= FightSeconds));
}

public sealed class GuildRaidInfoData : PacketRecord
{
    /// <summary>The guild's latest raid, or null if there is none.</summary>
    public GuildRaidStatus? RaidStatus { get; set; }

    public uint HighestCompletedRaidLevel { get; set; }

    public uint CurrentDailyPeriod { get; set; }

    /// <summary>Whether the latest raid is from an earlier day.</summary>
    [JsonIgnore]
    public bool IsExpired => RaidStatus is not null && RaidStatus.DailyPeriod < CurrentDailyPeriod;

    /// <summary>Whether the guild has no raid today.</summary>
    [JsonIgnore]
    public bool IsRaidExistOrExpired => RaidStatus is null || IsExpired;
}

public sealed class ViewGuildRaidLevelInfoData : PacketRecord
{
    public uint RaidLevel { get; set; }
}

public sealed class GuildRaidLevelInfoData : PacketRecord
{
    public uint RaidLevel { get; set; }

    public long BossMaxHp { get; set; }

    public uint SuggestedPower { get; set; }

    public uint GuildBondsReward { get; set; }

    public uint GuildXpReward { get; set; }

    /// <summary>Seconds from the start of the countdown to the end of the fight.</summary>
    public long Duration { get; set; }
}

public sealed class StartGuildRaidData : PacketRecord
{
    public uint RaidLevel { get; set; }
}

public sealed class JoinGuildRaidData : PacketRecord
{
    public string RaidId { get; set; } = "";

    public uint MaxHp { get; set; }

    public PlayerPosition Position { get; set; } = new();
}

public sealed class UpdatePlayerGuildRaidStatusData : PacketRecord
{
    /// <summary>Damage dealt since the previous report.</summary>
    public long DamageDone { get; set; }

    public uint Hp { get; set; }

    public PlayerPosition Position { get; set; } = new();
}

public sealed class JoinGuildRaidSuccessData : PacketRecord
{
    public GuildRaidStatus RaidStatus { get; set; } = new();
}

public sealed class StartGuildRaidSuccessData : PacketRecord
{
    public GuildRaidStatus RaidStatus { get; set; } = new();
}

public sealed class GuildRaidStartedData : PacketRecord
{
    public GuildRaidStatus RaidStatus { get; set; } = new();
}

public sealed class GuildRaidCompletedData : PacketRecord
{
    public GuildRaidStatus RaidStatus { get; set; } = new();
}

public sealed class GuildRaidTickData : PacketRecord
{
    public long BossHp { get; set; }

    /// <summary>Players currently in the raid.</summary>
    public List<GuildRaidPlayer> ActivePlayers { get; set; } = [];
}

public sealed class PlayerJoinedGuildRaidData : PacketRecord
{
    public GuildRaidPlayer Player { get; set; } = new();
}

public sealed class PlayerLeftGuildRaidData : PacketRecord
{
    public string PlayerId { get; set; } = "";
}

public sealed class RemovedFromGuildRaidData : PacketRecord
{
    public GuildRaidRemoveReason Reason { get; set; }
}
