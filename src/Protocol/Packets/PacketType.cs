using Newtonsoft.Json;
using Newtonsoft.Json.Converters;

namespace Protocol;

/// <summary>What a packet is. Each member names the record it carries; a request also the message that answers it.</summary>
[JsonConverter(typeof(StringEnumConverter))]
public enum PacketType
{
    /// <summary>The game never sends it.</summary>
    Ping = 0,

    /// <summary><see cref="GuildChatMessageData"/>, answered by <see cref="GuildChatMessageRelay"/>.</summary>
    GuildChatMessage = 1,

    /// <summary><see cref="LoginData"/>, answered by <see cref="LoginSuccess"/>.</summary>
    Login = 2,

    /// <summary><see cref="CreateGuildData"/>, answered by <see cref="GuildCreateSuccess"/>.</summary>
    CreateGuild = 3,

    /// <summary>Answered by <see cref="GuildMenu"/>.</summary>
    ViewGuildMenu = 4,

    /// <summary>Answered by <see cref="InboxMenu"/>.</summary>
    ViewInbox = 5,

    /// <summary>Answered by <see cref="GuildInvites"/>.</summary>
    ViewGuildInvites = 6,

    /// <summary><see cref="ReadInboxMessageData"/>.</summary>
    ReadInboxMessage = 7,

    /// <summary><see cref="DeleteInboxMessageData"/>, answered by <see cref="DeleteInboxMessageSuccess"/>.</summary>
    DeleteInboxMessage = 8,

    /// <summary><see cref="SendGuildInviteData"/>, answered by <see cref="GuildInviteSuccess"/>.</summary>
    SendGuildInvite = 9,

    /// <summary><see cref="AcceptGuildInviteData"/>, answered by <see cref="JoinGuildSuccess"/>.</summary>
    AcceptGuildInvite = 10,

    /// <summary><see cref="KickGuildMemberData"/>, answered by <see cref="KickGuildMemberSuccess"/>.</summary>
    KickGuildMember = 11,

    /// <summary><see cref="UpdateRegionData"/>, the game never sends it.</summary>
    UpdateRegion = 12,

    /// <summary><see cref="CancelGuildInviteData"/>, answered by <see cref="CancelGuildInviteSuccess"/>.</summary>
    CancelGuildInvite = 13,

    /// <summary><see cref="RenameGuildData"/>, answered by <see cref="RenameGuildSuccess"/>, the game never sends it.</summary>
    RenameGuild = 14,

    /// <summary><see cref="RenameGuildAbbreviationData"/>, answered by <see cref="RenameGuildAbbreviationSuccess"/>.</summary>
    RenameGuildAbbreviation = 15,

    /// <summary><see cref="EditGuildEmblemData"/>, answered by <see cref="EditGuildEmblemSuccess"/>.</summary>
    EditGuildEmblem = 16,

    /// <summary><see cref="EditGuildIconData"/>, answered by <see cref="EditGuildIconSuccess"/>.</summary>
    EditGuildIcon = 17,

    /// <summary><see cref="EditGuildLanguageData"/>, answered by <see cref="EditGuildLanguageSuccess"/>.</summary>
    EditGuildLanguage = 18,

    /// <summary><see cref="EditGuildMessageData"/>, answered by <see cref="EditGuildMessageSuccess"/>, the game never sends it.</summary>
    EditGuildMessage = 19,

    /// <summary><see cref="EditGuildDescriptionData"/>, answered by <see cref="EditGuildDescriptionSuccess"/>.</summary>
    EditGuildDescription = 20,

    /// <summary>Answered by <see cref="DiscordToken"/>.</summary>
    ViewDiscordToken = 21,

    /// <summary><see cref="PickupInboxLootData"/>, answered by <see cref="PickupInboxLootDataSuccess"/>.</summary>
    PickupInboxLoot = 22,

    /// <summary><see cref="SaveGameData"/>, answered by <see cref="SaveGameSuccess"/>.</summary>
    SaveGame = 23,

    /// <summary><see cref="GetServerTimeData"/>, answered by <see cref="ServerTime"/>.</summary>
    GetServerTime = 24,

    /// <summary><see cref="LeaderBoardUpdateData"/>, answered by <see cref="LeaderboardUpdateScoreSuccess"/>.</summary>
    AddLeaderboardScore = 25,

    /// <summary>Answered by <see cref="Leaderboards"/>, the game never sends it.</summary>
    GetLeaderboards = 26,

    /// <summary><see cref="ViewLeaderboardData"/>, answered by <see cref="LeaderboardScreen"/>.</summary>
    ViewLeaderboard = 27,

    /// <summary>Answered by <see cref="PlayerStatus"/>.</summary>
    GetPlayerStatus = 28,

    /// <summary><see cref="GetPlayerInspectData"/>, answered by <see cref="PlayerInspect"/>.</summary>
    GetPlayerInspect = 29,

    /// <summary><see cref="GuildJoinRequestData"/>, answered by <see cref="GuildJoinRequestSuccess"/>.</summary>
    SendGuildJoinRequest = 30,

    /// <summary>Answered by <see cref="GuildJoinRequests"/>.</summary>
    ViewGuildJoinRequests = 31,

    /// <summary><see cref="SearchGuildData"/>, answered by <see cref="SearchGuildResults"/>.</summary>
    SearchGuild = 32,

    /// <summary><see cref="SearchPlayerData"/>, answered by <see cref="SearchPlayerResults"/>.</summary>
    SearchPlayer = 33,

    /// <summary><see cref="SendGuildContributionData"/>, answered by <see cref="GuildContributionSuccess"/>.</summary>
    SendGuildContribution = 34,

    /// <summary>Answered by <see cref="GuildContributions"/>.</summary>
    ViewGuildContributions = 35,

    /// <summary>Answered by <see cref="GuildBounties"/>.</summary>
    ViewGuildBounties = 36,

    /// <summary><see cref="EnemiesKilledData"/>.</summary>
    EnemiesKilled = 37,
    BossKilled = 38,

    /// <summary><see cref="EternalRiftsCompletedData"/>.</summary>
    EternalRiftsCompleted = 39,

    /// <summary><see cref="HeroicRiftsCompletedData"/>.</summary>
    HeroicRiftsCompleted = 40,

    /// <summary><see cref="ProfessionsPerformedData"/>.</summary>
    ProfessionsPerformed = 41,
    LabyrinthCompleted = 42,

    /// <summary><see cref="OpenWorldTreasureChestData"/>.</summary>
    OpenWorldTreasureChest = 43,

    /// <summary><see cref="SpendGemsData"/>.</summary>
    SpendGems = 44,

    /// <summary><see cref="ItemsUpgradedData"/>.</summary>
    ItemsUpgraded = 45,
    ItemRefined = 46,

    /// <summary><see cref="ItemsSalvagedData"/>.</summary>
    ItemsSalvaged = 47,
    ItemForged = 48,

    /// <summary><see cref="AddGuildBoostData"/>, answered by <see cref="GuildBoostSuccess"/>.</summary>
    AddGuildBoost = 49,

    /// <summary>Answered by <see cref="GuildRaidInfo"/>.</summary>
    ViewGuildRaidInfo = 50,

    /// <summary><see cref="JoinGuildRaidData"/>, answered by <see cref="JoinGuildRaidSuccess"/>.</summary>
    JoinGuildRaid = 51,

    /// <summary><see cref="StartGuildRaidData"/>, answered by <see cref="StartGuildRaidSuccess"/>.</summary>
    StartGuildRaid = 52,

    /// <summary><see cref="UpdatePlayerGuildRaidStatusData"/>.</summary>
    UpdatePlayerGuildRaidStatus = 53,
    ExitGuildRaid = 54,

    /// <summary><see cref="ViewGuildRaidLevelInfoData"/>, answered by <see cref="GuildRaidLevelInfo"/>.</summary>
    ViewGuildRaidLevelInfo = 55,

    /// <summary>Answered by <see cref="GuildDailyContributionsMembers"/>.</summary>
    ViewGuildDailyContributionsMembers = 56,

    /// <summary><see cref="UpdateGuildMinimumAttackPowerData"/>, answered by <see cref="UpdateGuildMinimumAttackPowerSuccess"/>.</summary>
    UpdateGuildMinimumAttackPower = 57,

    /// <summary>Answered by <see cref="GuildHistory"/>.</summary>
    ViewGuildHistory = 58,

    /// <summary><see cref="GetGuildInspectData"/>, answered by <see cref="GuildInspect"/>.</summary>
    GetGuildInspect = 59,

    /// <summary><see cref="PurchaseData"/>.</summary>
    ProductPurchased = 60,

    /// <summary><see cref="GetLeaderboardScoreData"/>, answered by <see cref="LeaderboardScore"/>.</summary>
    GetLeaderboardScore = 61,

    /// <summary>Answered by <see cref="GameFeatures"/>.</summary>
    GetGameFeatures = 62,

    /// <summary><see cref="GuildChatMessageRelayData"/>.</summary>
    GuildChatMessageRelay = 63,

    /// <summary><see cref="InboxMessageData"/>.</summary>
    InboxMessage = 64,

    /// <summary><see cref="InboxMenuData"/>.</summary>
    InboxMenu = 65,
    DeleteInboxMessageSuccess = 66,
    Pong = 67,

    /// <summary><see cref="ErrorData"/>.</summary>
    Error = 68,

    /// <summary><see cref="LoginSuccessData"/>.</summary>
    LoginSuccess = 69,

    /// <summary><see cref="GuildCreateSuccessData"/>.</summary>
    GuildCreateSuccess = 70,

    /// <summary><see cref="GuildData"/>.</summary>
    GuildMenu = 71,

    /// <summary><see cref="GuildInvitesData"/>.</summary>
    GuildInvites = 72,
    GuildInviteSuccess = 73,

    /// <summary><see cref="GuildData"/>.</summary>
    JoinGuildSuccess = 74,
    KickGuildMemberSuccess = 75,
    CancelGuildInviteSuccess = 76,
    RenameGuildSuccess = 77,
    RenameGuildAbbreviationSuccess = 78,
    EditGuildMessageSuccess = 79,
    EditGuildDescriptionSuccess = 80,
    EditGuildEmblemSuccess = 81,
    EditGuildIconSuccess = 82,
    EditGuildLanguageSuccess = 83,

    /// <summary><see cref="DiscordTokenData"/>.</summary>
    DiscordToken = 84,

    /// <summary><see cref="PickupInboxLootSuccessData"/>.</summary>
    PickupInboxLootDataSuccess = 85,
    SaveGameSuccess = 86,

    /// <summary><see cref="UpdateDiscordIdData"/>.</summary>
    UpdateDiscordId = 87,

    /// <summary><see cref="ServerTimeData"/>.</summary>
    ServerTime = 88,

    /// <summary><see cref="KickData"/>.</summary>
    Kick = 89,

    /// <summary><see cref="LeaderboardUpdateScoreSuccessData"/>.</summary>
    LeaderboardUpdateScoreSuccess = 90,

    /// <summary><see cref="LeaderboardsData"/>.</summary>
    Leaderboards = 91,

    /// <summary><see cref="LeaderboardScreenData"/>.</summary>
    LeaderboardScreen = 92,

    /// <summary><see cref="PlayerStatusData"/>.</summary>
    PlayerStatus = 93,

    /// <summary><see cref="IngameMessageData"/>.</summary>
    IngameMessage = 94,

    /// <summary><see cref="PlayerInspectData"/>.</summary>
    PlayerInspect = 95,
    GuildJoinRequestSuccess = 96,

    /// <summary><see cref="GuildJoinRequestsData"/>.</summary>
    GuildJoinRequests = 97,

    /// <summary><see cref="RejectGuildJoinRequestData"/>, answered by <see cref="RejectGuildJoinRequestSuccess"/>.</summary>
    RejectGuildJoinRequest = 98,
    RejectGuildJoinRequestSuccess = 99,

    /// <summary><see cref="SearchGuildResultsData"/>.</summary>
    SearchGuildResults = 100,

    /// <summary><see cref="SearchPlayerResultsData"/>.</summary>
    SearchPlayerResults = 101,
    NewGuildJoinRequest = 102,

    /// <summary><see cref="GuildPlayerJoinData"/>.</summary>
    GuildPlayerJoin = 103,

    /// <summary><see cref="GuildPlayerLeaveData"/>.</summary>
    GuildPlayerLeave = 104,

    /// <summary><see cref="GuildPlayerOnlineData"/>.</summary>
    GuildPlayerOnline = 105,

    /// <summary><see cref="GuildPlayerOfflineData"/>.</summary>
    GuildPlayerOffline = 106,

    /// <summary><see cref="GuildContributionSuccessData"/>.</summary>
    GuildContributionSuccess = 107,

    /// <summary><see cref="GuildContributionUpdateData"/>.</summary>
    GuildContributionUpdate = 108,

    /// <summary><see cref="GuildContributionsData"/>.</summary>
    GuildContributions = 109,

    /// <summary><see cref="GuildProgressUpdateData"/>.</summary>
    GuildProgressUpdate = 110,

    /// <summary><see cref="GuildBountiesData"/>.</summary>
    GuildBounties = 111,

    /// <summary><see cref="GuildBountiesCompletedData"/>.</summary>
    GuildBountiesCompleted = 112,

    /// <summary><see cref="GuildBoostSuccessData"/>.</summary>
    GuildBoostSuccess = 113,

    /// <summary><see cref="GuildBoostedData"/>.</summary>
    GuildBoosted = 114,

    /// <summary><see cref="GuildRaidInfoData"/>.</summary>
    GuildRaidInfo = 115,

    /// <summary><see cref="JoinGuildRaidSuccessData"/>.</summary>
    JoinGuildRaidSuccess = 116,

    /// <summary><see cref="StartGuildRaidSuccessData"/>.</summary>
    StartGuildRaidSuccess = 117,

    /// <summary><see cref="GuildRaidStartedData"/>.</summary>
    GuildRaidStarted = 118,

    /// <summary><see cref="GuildRaidTickData"/>.</summary>
    GuildRaidTick = 119,

    /// <summary><see cref="PlayerJoinedGuildRaidData"/>.</summary>
    PlayerJoinedGuildRaid = 120,

    /// <summary><see cref="PlayerLeftGuildRaidData"/>.</summary>
    PlayerLeftGuildRaid = 121,

    /// <summary><see cref="GuildRaidCompletedData"/>.</summary>
    GuildRaidCompleted = 122,

    /// <summary><see cref="RemovedFromGuildRaidData"/>.</summary>
    RemovedFromGuildRaid = 123,

    /// <summary><see cref="GuildRaidLevelInfoData"/>.</summary>
    GuildRaidLevelInfo = 124,
    UpdateGuildMemberRankSuccess = 125,

    /// <summary><see cref="GuildDailyContributionsMembersData"/>.</summary>
    GuildDailyContributionsMembers = 126,
    UpdateGuildMinimumAttackPowerSuccess = 127,

    /// <summary><see cref="GuildHistoryData"/>.</summary>
    GuildHistory = 128,

    /// <summary><see cref="GuildInspectData"/>.</summary>
    GuildInspect = 129,

    /// <summary><see cref="LeaderboardScoreData"/>.</summary>
    LeaderboardScore = 130,

    /// <summary><see cref="GameFeaturesData"/>.</summary>
    GameFeatures = 131,

    /// <summary>Sent back as the answer.</summary>
    LeaveGuild = 132,

    /// <summary>Sent back as the answer.</summary>
    DisbandGuild = 133,

    /// <summary><see cref="UpdateGuildMemberRankData"/>, answered by <see cref="UpdateGuildMemberRankSuccess"/>.</summary>
    UpdateGuildMemberRank = 134,
}
