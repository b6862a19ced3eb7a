using Newtonsoft.Json;
using Newtonsoft.Json.Converters;

namespace Protocol;

/// <summary>A currency that members can contribute. Limits and counts apply to the current day.</summary>
public sealed class GuildContributionData : PacketRecord
{
    [JsonConverter(typeof(StringEnumConverter))]
    public CurrencyType ContributionCurrency { get; set; }

    public uint ContributionCost { get; set; }

    public uint PlayerLimit { get; set; }

    public uint PlayerContributionCount { get; set; }

    public uint GuildLimit { get; set; }

    public uint GuildContributionCount { get; set; }

    public uint GuildBondsReward { get; set; }

    public uint GuildXpReward { get; set; }
}

public sealed class GuildContributionsData : PacketRecord
{
    public uint ContributionPeriod { get; set; }

    public List<GuildContributionData> Contributions { get; set; } = [];
}

public sealed class SendGuildContributionData : PacketRecord
{
    [JsonConverter(typeof(StringEnumConverter))]
    public CurrencyType ContributionCurrency { get; set; }
}

/// <summary>Confirms a contribution. The game then charges the player and adds the guild bonds.</summary>
public sealed class GuildContributionSuccessData : PacketRecord
{
    public uint ContributionPeriod { get; set; }

    [JsonConverter(typeof(StringEnumConverter))]
    public CurrencyType ContributionCurrency { get; set; }

    public uint ContributionCost { get; set; }

    public uint PlayerContributionCount { get; set; }

    public uint GuildContributionCount { get; set; }

    public uint GuildBondsReward { get; set; }
}

public sealed class GuildContributionUpdateData : PacketRecord
{
    public string PlayerId { get; set; } = "";

    public uint ContributionPeriod { get; set; }

    [JsonConverter(typeof(StringEnumConverter))]
    public CurrencyType ContributionCurrency { get; set; }

    public uint GuildContributionCount { get; set; }

    public uint GuildContributedXp { get; set; }
}

public sealed class GuildDailyContributionsMembersData : PacketRecord
{
    public List<DailyGuildMemberContributions> Members { get; set; } = [];

    public Dictionary<CurrencyType, GuildDailyContributionLimits> Limits { get; set; } = [];
}

public sealed class DailyGuildMemberContributions : PacketRecord
{
    public string PlayerId { get; set; } = "";

    /// <summary>Today's contributions by currency, or null if there are none.</summary>
    public Dictionary<CurrencyType, DailyGuildContribution>? Contributions { get; set; }
}

public sealed class DailyGuildContribution : PacketRecord
{
    public uint ContributionCount { get; set; }
}

public sealed class GuildDailyContributionLimits : PacketRecord
{
    public uint PlayerLimit { get; set; }

    public uint GuildXpReward { get; set; }
}

public sealed class AddGuildBoostData : PacketRecord
{
    public GuildBoostPeriod GuildBoostPeriod { get; set; }
}

public sealed class GuildBoostSuccessData : PacketRecord
{
    public DateTime GuildBoostEndDate { get; set; }

    public GuildBoostPeriod GuildBoostPeriod { get; set; }
}

public sealed class GuildBoostedData : PacketRecord
{
    public DateTime GuildBoostEndDate { get; set; }

    public GuildBoostPeriod GuildBoostPeriod { get; set; }

    public string PlayerId { get; set; } = "";
}

public sealed class GuildBountyQuestData : PacketRecord
{
    [JsonConverter(typeof(StringEnumConverter))]
    public BountyQuestType QuestType { get; set; }

    public string QuestId { get; set; } = "";

    public bool IsCompleted { get; set; }

    public uint QuestProgress { get; set; }

    public uint QuestTarget { get; set; }

    public uint QuestReward { get; set; }

    /// <summary>Enemies to defeat, or null for any.</summary>
    public EnemyType? EnemyType { get; set; }

    /// <summary>Region where progress counts, or null for all regions.</summary>
    [JsonConverter(typeof(StringEnumConverter))]
    public RegionId? RegionId { get; set; }

    /// <summary>Profession to perform, or null for any.</summary>
    [JsonConverter(typeof(StringEnumConverter))]
    public ProfessionType? ProfessionType { get; set; }
}

public sealed class GuildBountiesData : PacketRecord
{
    /// <summary>Server day (days since 1970) the bounties belong to.</summary>
    public uint BountyPeriod { get; set; }

    public List<GuildBountyQuestData> Bounties { get; set; } = [];
}

public sealed class GuildBountiesCompletedData : PacketRecord
{
    public List<GuildBountyQuestData> CompletedQuests { get; set; } = [];
}

public sealed class GuildHistoryData : PacketRecord
{
    public List<GuildHistoryLogMessage> Logs { get; set; } = [];
}

public sealed class GuildHistoryLogMessage : PacketRecord
{
    public string Text { get; set; } = "";

    public DateTime Date { get; set; }
}
