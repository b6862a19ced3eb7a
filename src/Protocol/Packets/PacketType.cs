using Newtonsoft.Json;
using Newtonsoft.Json.Converters;

namespace Protocol;

/// <summary>Type of a packet. Each member names the record in <see cref="Packet.Data"/>, and for requests the type of the answer.</summary>
[JsonConverter(typeof(StringEnumConverter))]
public enum PacketType
{
    /// <summary>Answer: <see cref="Pong"/>. Never sent by the game.</summary>
    Ping = 0,

    /// <summary>Data: <see cref="GuildChatMessageData"/>. Answer: <see cref="GuildChatMessageRelay"/>.</summary>
    GuildChatMessage = 1,

    /// <summary>Data: <see cref="LoginData"/>. Answer: <see cref="LoginSuccess"/>.</summary>
    Login = 2,

    /// <summary>Data: <see cref="CreateGuildData"/>. Answer: <see cref="GuildCreateSuccess"/>.</summary>
    CreateGuild = 3,

    /// <summary>Answer: <see cref="GuildMenu"/>.</summary>
    ViewGuildMenu = 4,

    /// <summary>Answer: <see cref="InboxMenu"/>.</summary>
    ViewInbox = 5,

    /// <summary>Answer: <see cref="GuildInvites"/>.</summary>
    ViewGuildInvites = 6,

    /// <summary>Data: <see cref="ReadInboxMessageData"/>.</summary>
    ReadInboxMessage = 7,

    /// <summary>Data: <see cref="DeleteInboxMessageData"/>. Answer: <see cref="DeleteInboxMessageSuccess"/>.</summary>
    DeleteInboxMessage = 8,

    /// <summary>Data: <see cref="SendGuildInviteData"/>. Answer: <see cref="GuildInviteSuccess"/>.</summary>
    SendGuildInvite = 9,

    /// <summary>Data: <see cref="AcceptGuildInviteData"/>. Answer: <see cref="JoinGuildSuccess"/>.</summary>
    AcceptGuildInvite = 10,

    /// <summary>Data: <see cref="KickGuildMemberData"/>. Answer: <see cref="KickGuildMemberSuccess"/>.</summary>
    KickGuildMember = 11,

    /// <summary>Data: <see cref="UpdateRegionData"/>. Never sent by the game.</summary>
    UpdateRegion = 12,

    /// <summary>Data: <see cref="CancelGuildInviteData"/>. Answer: <see cref="CancelGuildInviteSuccess"/>.</summary>
    CancelGuildInvite = 13,

    /// <summary>Data: <see cref="RenameGuildData"/>. Answer: <see cref="RenameGuildSuccess"/>. Never sent by the game.</summary>
    RenameGuild = 14,

    /// <summary>Data: <see cref="RenameGuildAbbreviationData"/>. Answer: <see cref="RenameGuildAbbreviationSuccess"/>.</summary>
    RenameGuildAbbreviation = 15,

    /// <summary>Data: <see cref="EditGuildEmblemData"/>. Answer: <see cref="EditGuildEmblemSuccess"/>.</summary>
    EditGuildEmblem = 16,

    /// <summary>Data: <see cref="EditGuildIconData"/>. Answer: <see cref="EditGuildIconSuccess"/>.</summary>
    EditGuildIcon = 17,

    /// <summary>Data: <see cref="EditGuildLanguageData"/>. Answer: <see cref="EditGuildLanguageSuccess"/>.</summary>
    EditGuildLanguage = 18,

    /// <summary>Data: <see cref="EditGuildMessageData"/>. Answer: <see cref="EditGuildMessageSuccess"/>. Never sent by the game.</summary>
    EditGuildMessage = 19,

    /// <summary>Data: <see cref="EditGuildDescriptionData"/>. Answer: <see cref="EditGuildDescriptionSuccess"/>.</summary>
    EditGuildDescription = 20,

    /// <summary>Answer: <see cref="DiscordToken"/>.</summary>
    ViewDiscordToken = 21,

    /// <summary>Data: <see cref="PickupInboxLootData"/>. Answer: <see cref="PickupInboxLootDataSuccess"/>.</summary>
    PickupInboxLoot = 22,

    /// <summary>Data: <see cref="SaveGameData"/>. Answer: <see cref="SaveGameSuccess"/>.</summary>
    SaveGame = 23,

    /// <summary>Data: <see cref="GetServerTimeData"/>. Answer: <see cref="ServerTime"/>.</summary>
    GetServerTime = 24,

    /// <summary>Data: <see cref="LeaderBoardUpdateData"/>. Answer: <see cref="LeaderboardUpdateScoreSuccess"/>.</summary>
    AddLeaderboardScore = 25,

    /// <summary>Answer: <see cref="Leaderboards"/>. Never sent by the game.</summary>
    GetLeaderboards = 26,

    /// <summary>Data: <see cref="ViewLeaderboardData"/>. Answer: <see cref="LeaderboardScreen"/>.</summary>
    ViewLeaderboard = 27,

    /// <summary>Answer: <see cref="PlayerStatus"/>.</summary>
    GetPlayerStatus = 28,

    /// <summary>Data: <see cref="GetPlayerInspectData"/>. Answer: <see cref="PlayerInspect"/>.</summary>
    GetPlayerInspect = 29,

    /// <summary>Data: <see cref="GuildJoinRequestData"/>. Answer: <see cref="GuildJoinRequestSuccess"/>.</summary>
    SendGuildJoinRequest = 30,

    /// <summary>Answer: <see cref="GuildJoinRequests"/>.</summary>
    ViewGuildJoinRequests = 31,

    /// <summary>Data: <see cref="SearchGuildData"/>. Answer: <see cref="SearchGuildResults"/>.</summary>
    SearchGuild = 32,

    /// <summary>Data: <see cref="SearchPlayerData"/>. Answer: <see cref="SearchPlayerResults"/>.</summary>
    SearchPlayer = 33,

    /// <summary>Data: <see cref="SendGuildContributionData"/>. Answer: <see cref="GuildContributionSuccess"/>.</summary>
    SendGuildContribution = 34,

    /// <summary>Answer: <see cref="GuildContributions"/>.</summary>
    ViewGuildContributions = 35,

    /// <summary>Answer: <see cref="GuildBounties"/>.</summary>
    ViewGuildBounties = 36,

    /// <summary>Data: <see cref="EnemiesKilledData"/>.</summary>
    EnemiesKilled = 37,
    BossKilled = 38,

    /// <summary>Data: <see cref="EternalRiftsCompletedData"/>.</summary>
    EternalRiftsCompleted = 39,

    /// <summary>Data: <see cref="HeroicRiftsCompletedData"/>.</summary>
    HeroicRiftsCompleted = 40,

    /// <summary>Data: <see cref="ProfessionsPerformedData"/>.</summary>
    ProfessionsPerformed = 41,
    LabyrinthCompleted = 42,

    /// <summary>Data: <see cref="OpenWorldTreasureChestData"/>.</summary>
    OpenWorldTreasureChest = 43,

    /// <summary>Data: <see cref="SpendGemsData"/>.</summary>
    SpendGems = 44,

    /// <summary>Data: <see cref="ItemsUpgradedData"/>.</summary>
    ItemsUpgraded = 45,
    ItemRefined = 46,

    /// <summary>Data: <see cref="ItemsSalvagedData"/>.</summary>
    ItemsSalvaged = 47,
    ItemForged = 48,

    /// <summary>Data: <see cref="AddGuildBoostData"/>. Answer: <see cref="GuildBoostSuccess"/>.</summary>
    AddGuildBoost = 49,

    /// <summary>Answer: <see cref="GuildRaidInfo"/>.</summary>
    ViewGuildRaidInfo = 50,

    /// <summary>Data: <see cref="JoinGuildRaidData"/>. Answer: <see cref="JoinGuildRaidSuccess"/>.</summary>
    JoinGuildRaid = 51,

    /// <summary>Data: <see cref="StartGuildRaidData"/>. Answer: <see cref="StartGuildRaidSuccess"/>.</summary>
    StartGuildRaid = 52,

    /// <summary>Data: <see cref="UpdatePlayerGuildRaidStatusData"/>.</summary>
    UpdatePlayerGuildRaidStatus = 53,
    ExitGuildRaid = 54,

    /// <summary>Data: <see cref="ViewGuildRaidLevelInfoData"/>. Answer: <see cref="GuildRaidLevelInfo"/>.</summary>
    ViewGuildRaidLevelInfo = 55,

    /// <summary>Answer: <see cref="GuildDailyContributionsMembers"/>.</summary>
    ViewGuildDailyContributionsMembers = 56,

    /// <summary>Data: <see cref="UpdateGuildMinimumAttackPowerData"/>. Answer: <see cref="UpdateGuildMinimumAttackPowerSuccess"/>.</summary>
    UpdateGuildMinimumAttackPower = 57,

    /// <summary>Answer: <see cref="GuildHistory"/>.</summary>
    ViewGuildHistory = 58,

    /// <summary>Data: <see cref="GetGuildInspectData"/>. Answer: <see cref="GuildInspect"/>.</summary>
    GetGuildInspect = 59,

    /// <summary>Data: <see cref="PurchaseData"/>.</summary>
    ProductPurchased = 60,

    /// <summary>Data: <see cref="GetLeaderboardScoreData"/>. Answer: <see cref="LeaderboardScore"/>.</summary>
    GetLeaderboardScore = 61,

    /// <summary>Answer: <see cref="GameFeatures"/>.</summary>
    GetGameFeatures = 62,

    /// <summary>Data: <see cref="GuildChatMessageRelayData"/>.</summary>
    GuildChatMessageRelay = 63,

    /// <summary>Data: <see cref="InboxMessageData"/>.</summary>
    InboxMessage = 64,

    /// <summary>Data: <see cref="InboxMenuData"/>.</summary>
    InboxMenu = 65,
    DeleteInboxMessageSuccess = 66,
    Pong = 67,

    /// <summary>Data: <see cref="ErrorData"/>.</summary>
    Error = 68,

    /// <summary>Data: <see cref="LoginSuccessData"/>.</summary>
    LoginSuccess = 69,

    /// <summary>Data: <see cref="GuildCreateSuccessData"/>.</summary>
    GuildCreateSuccess = 70,

    /// <summary>Data: <see cref="GuildData"/>.</summary>
    GuildMenu = 71,

    /// <summary>Data: <see cref="GuildInvitesData"/>.</summary>
    GuildInvites = 72,
    GuildInviteSuccess = 73,

    /// <summary>Data: <see cref="GuildData"/>.</summary>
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

    /// <summary>Data: <see cref="DiscordTokenData"/>.</summary>
    DiscordToken = 84,

    /// <summary>Data: <see cref="PickupInboxLootSuccessData"/>.</summary>
    PickupInboxLootDataSuccess = 85,
    SaveGameSuccess = 86,

    /// <summary>Data: <see cref="UpdateDiscordIdData"/>.</summary>
    UpdateDiscordId = 87,

    /// <summary>Data: <see cref="ServerTimeData"/>.</summary>
    ServerTime = 88,

    /// <summary>Data: <see cref="KickData"/>.</summary>
    Kick = 89,

    /// <summary>Data: <see cref="LeaderboardUpdateScoreSuccessData"/>.</summary>
    LeaderboardUpdateScoreSuccess = 90,

    /// <summary>Data: <see cref="LeaderboardsData"/>.</summary>
    Leaderboards = 91,

    /// <summary>Data: <see cref="LeaderboardScreenData"/>.</summary>
    LeaderboardScreen = 92,

    /// <summary>Data: <see cref="PlayerStatusData"/>.</summary>
    PlayerStatus = 93,

    /// <summary>Data: <see cref="IngameMessageData"/>.</summary>
    IngameMessage = 94,

    /// <summary>Data: <see cref="PlayerInspectData"/>.</summary>
    PlayerInspect = 95,
    GuildJoinRequestSuccess = 96,

    /// <summary>Data: <see cref="GuildJoinRequestsData"/>.</summary>
    GuildJoinRequests = 97,

    /// <summary>Data: <see cref="RejectGuildJoinRequestData"/>. Answer: <see cref="RejectGuildJoinRequestSuccess"/>.</summary>
    RejectGuildJoinRequest = 98,
    RejectGuildJoinRequestSuccess = 99,

    /// <summary>Data: <see cref="SearchGuildResultsData"/>.</summary>
    SearchGuildResults = 100,

    /// <summary>Data: <see cref="SearchPlayerResultsData"/>.</summary>
    SearchPlayerResults = 101,
    NewGuildJoinRequest = 102,

    /// <summary>Data: <see cref="GuildPlayerJoinData"/>.</summary>
    GuildPlayerJoin = 103,

    /// <summary>Data: <see cref="GuildPlayerLeaveData"/>.</summary>
    GuildPlayerLeave = 104,

    /// <summary>Data: <see cref="GuildPlayerOnlineData"/>.</summary>
    GuildPlayerOnline = 105,

    /// <summary>Data: <see cref="GuildPlayerOfflineData"/>.</summary>
    GuildPlayerOffline = 106,

    /// <summary>Data: <see cref="GuildContributionSuccessData"/>.</summary>
    GuildContributionSuccess = 107,

    /// <summary>Data: <see cref="GuildContributionUpdateData"/>.</summary>
    GuildContributionUpdate = 108,

    /// <summary>Data: <see cref="GuildContributionsData"/>.</summary>
    GuildContributions = 109,

    /// <summary>Data: <see cref="GuildProgressUpdateData"/>.</summary>
    GuildProgressUpdate = 110,

    /// <summary>Data: <see cref="GuildBountiesData"/>.</summary>
    GuildBounties = 111,

    /// <summary>Data: <see cref="GuildBountiesCompletedData"/>.</summary>
    GuildBountiesCompleted = 112,

    /// <summary>Data: <see cref="GuildBoostSuccessData"/>.</summary>
    GuildBoostSuccess = 113,

    /// <summary>Data: <see cref="GuildBoostedData"/>.</summary>
    GuildBoosted = 114,

    /// <summary>Data: <see cref="GuildRaidInfoData"/>.</summary>
    GuildRaidInfo = 115,

    /// <summary>Data: <see cref="JoinGuildRaidSuccessData"/>.</summary>
    JoinGuildRaidSuccess = 116,

    /// <summary>Data: <see cref="StartGuildRaidSuccessData"/>.</summary>
    StartGuildRaidSuccess = 117,

    /// <summary>Data: <see cref="GuildRaidStartedData"/>.</summary>
    GuildRaidStarted = 118,

    /// <summary>Data: <see cref="GuildRaidTickData"/>.</summary>
    GuildRaidTick = 119,

    /// <summary>Data: <see cref="PlayerJoinedGuildRaidData"/>.</summary>
    PlayerJoinedGuildRaid = 120,

    /// <summary>Data: <see cref="PlayerLeftGuildRaidData"/>.</summary>
    PlayerLeftGuildRaid = 121,

    /// <summary>Data: <see cref="GuildRaidCompletedData"/>.</summary>
    GuildRaidCompleted = 122,

    /// <summary>Data: <see cref="RemovedFromGuildRaidData"/>.</summary>
    RemovedFromGuildRaid = 123,

    /// <summary>Data: <see cref="GuildRaidLevelInfoData"/>.</summary>
    GuildRaidLevelInfo = 124,
    UpdateGuildMemberRankSuccess = 125,

    /// <summary>Data: <see cref="GuildDailyContributionsMembersData"/>.</summary>
    GuildDailyContributionsMembers = 126,
    UpdateGuildMinimumAttackPowerSuccess = 127,

    /// <summary>Data: <see cref="GuildHistoryData"/>.</summary>
    GuildHistory = 128,

    /// <summary>Data: <see cref="GuildInspectData"/>.</summary>
    GuildInspect = 129,

    /// <summary>Data: <see cref="LeaderboardScoreData"/>.</summary>
    LeaderboardScore = 130,

    /// <summary>Data: <see cref="GameFeaturesData"/>.</summary>
    GameFeatures = 131,

    /// <summary>Answer: the same type. The server also sends it to a member who has been removed.</summary>
    LeaveGuild = 132,

    /// <summary>Answer: the same type. The server also sends it to all other members.</summary>
    DisbandGuild = 133,

    /// <summary>
    /// Data: <see cref="UpdateGuildMemberRankData"/>. Answer: <see cref="UpdateGuildMemberRankSuccess"/>. The server also sends it to all
    /// members.
    /// </summary>
    UpdateGuildMemberRank = 134,
}
