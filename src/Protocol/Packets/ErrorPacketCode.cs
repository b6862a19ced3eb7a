using Newtonsoft.Json;
using Newtonsoft.Json.Converters;

namespace Protocol;

/// <summary>Identifies the request that failed, or the kind of error.</summary>
[JsonConverter(typeof(StringEnumConverter))]
public enum ErrorPacketCode
{
    LoginError = 0,
    GuildCreateError = 1,
    RateLimitError = 2,
    FailedToHandlePacketError = 3,
    FailedToReadPacketError = 4,
    DeleteInboxMessageError = 5,
    InboxMessageError = 6,
    GuildChatMessageError = 7,
    GuildMenuError = 8,
    GuildInviteError = 9,
    JoinGuildError = 10,
    KickGuildMemberError = 11,
    CancelGuildInviteError = 12,

    /// <summary>Not used by the game.</summary>
    RenameGuildError = 13,
    RenameGuildAbbreviationError = 14,

    /// <summary>Not used by the game.</summary>
    EditGuildMessageError = 15,
    EditGuildDescriptionError = 16,
    EditGuildEmblemError = 17,
    EditGuildIconError = 18,
    EditGuildLanguageError = 19,
    LeaveGuildError = 20,
    DisbandGuildError = 21,
    ViewGuildInvitesError = 22,
    PickupInboxLootError = 23,
    SaveGameError = 24,
    GetServerTimeError = 25,
    LeaderboardUpdateScoreError = 26,

    /// <summary>Not used by the game.</summary>
    GetLeaderboardsError = 27,
    ViewLeaderboardError = 28,
    GetPlayerStatusError = 29,
    GetPlayerInspectError = 30,
    SendGuildJoinRequestError = 31,
    RejectGuildJoinRequestError = 32,
    ViewGuildJoinRequestsError = 33,
    SearchGuildError = 34,
    SearchPlayerError = 35,
    SendGuildContributionError = 36,
    AddGuildBoostError = 37,
    ViewGuildRaidInfoError = 38,
    JoinGuildRaidError = 39,
    StartGuildRaidError = 40,
    UpdatePlayerGuildRaidStatusError = 41,
    ViewGuildRaidLevelInfoError = 42,
    UpdateGuildMemberRankError = 43,
    UpdateGuildMinimumAttackPowerError = 44,
    GetGuildInspectError = 45,
    GetLeaderboardScoreError = 46,
    GameFeaturesError = 47,
}
