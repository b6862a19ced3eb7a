using Newtonsoft.Json;
using Newtonsoft.Json.Converters;

namespace Protocol;

[JsonConverter(typeof(StringEnumConverter))]
public enum PlayerGuildRank
{
    Member = 0,
    Officer = 1,
    Master = 2,
}

[JsonConverter(typeof(StringEnumConverter))]
public enum GuildLeaveReason
{
    PlayerLeft = 0,
    Kicked = 1,
}

/// <summary>Duration of a guild boost: 7 or 30 days.</summary>
[JsonConverter(typeof(StringEnumConverter))]
public enum GuildBoostPeriod
{
    Weekly = 0,
    Monthly = 1,
}

[JsonConverter(typeof(StringEnumConverter))]
public enum GuildRaidRemoveReason
{
    Exit = 0,
    RaidCompleted = 1,
    Timeout = 2,
    GuildDisbanded = 3,
    PlayerLeftGuild = 4,
    PeriodExpired = 5,
}

/// <summary>Objectives of guild bounties.</summary>
public enum BountyQuestType
{
    CompleteEternalRift = 0,
    CompleteLabyrinth = 1,
    DefeatBosses = 2,
    DefeatMonsters = 3,
    OpenWorldChests = 4,
    SpendGems = 5,
    GuildContribution = 6,
    ItemUpgrade = 7,
    ItemSalvage = 8,
    ForgeItem = 9,
    RefineItem = 10,
    CompleteHeroicRift = 11,
    PerformProfession = 12,
}
