namespace Game;

// Messages from the server. Each kind of message raises its own event.
public partial class GameServerManager
{
    // Events about the login, the player and the account.

    public Event OnPong = new();
    public Event<ErrorData> OnError = new();
    public Event<LoginSuccessData> OnLoginSuccess = new();
    public Event<DiscordTokenData> OnDiscordToken = new();
    public Event OnSaveGameSuccess = new();
    public Event<UpdateDiscordIdData> OnUpdateDiscordId = new();
    public Event<ServerTimeData> OnServerTime = new();
    public Event<KickData> OnKick = new();
    public Event<PlayerStatusData> OnPlayerStatus = new();
    public Event<IngameMessageData> OnIngameMessage = new();
    public Event<GameFeaturesData> OnGetGameFeaturesData = new();

    // Events about mail.

    public Event<InboxMessageData> OnInboxMessage = new();
    public Event<InboxMenuData> OnInboxMenu = new();
    public Event OnDeleteInboxMessageSuccess = new();
    public Event<PickupInboxLootSuccessData> OnPickupInboxLootDataSuccess = new();

    // Events about leaderboards, inspected players and guilds, and searches.

    public Event<LeaderboardUpdateScoreSuccessData> LeaderboardUpdateScoreSuccess = new();
    public Event<LeaderboardsData> OnLeaderboards = new();
    public Event<LeaderboardScreenData> OnLeaderboardScreen = new();
    public Event<LeaderboardScoreData> OnGetLeaderboardScoreData = new();
    public Event<PlayerInspectData> OnPlayerInspect = new();
    public Event<GuildInspectData> OnGuildInspect = new();
    public Event<SearchGuildResultsData> OnSearchGuildResult = new();
    public Event<SearchPlayerResultsData> OnSearchPlayerResult = new();

    // Events about guild members, chat and settings.

    public Event<GuildChatMessageRelayData> OnGuildChatMessageRelay = new();
    public Event<GuildCreateSuccessData> OnGuildCreateSuccess = new();
    public Event<GuildData> OnGuildMenu = new();
    public Event<GuildInvitesData> OnGuildInvites = new();
    public Event OnGuildInviteSuccess = new();
    public Event<GuildData> OnJoinGuildSuccess = new();
    public Event OnKickGuildMemberSuccess = new();
    public Event OnCancelGuildInviteSuccess = new();
    public Event OnRenameGuildSuccess = new();
    public Event OnRenameGuildAbbreviationSuccess = new();
    public Event OnEditGuildMessageSuccess = new();
    public Event OneEditGuildDescriptionSuccess = new();
    public Event OnEditGuildEmblemSuccess = new();
    public Event OnEditGuildIconSuccess = new();
    public Event OnEditGuildLanguageSuccess = new();
    public Event OnEditGuildMinimumAttackPowerSuccess = new();
    public Event OnGuildJoinRequestSuccess = new();
    public Event<GuildJoinRequestsData> OnViewGuildJoinRequests = new();
    public Event OnRejectGuildJoinRequestSuccess = new();
    public Event OnNewGuildJoinRequest = new();
    public Event<GuildPlayerJoinData> OnGuildPlayerJoin = new();
    public Event<GuildPlayerLeaveData> OnGuildPlayerLeave = new();
    public Event<GuildPlayerOnlineData> OnGuildPlayerOnline = new();
    public Event<GuildPlayerOfflineData> OnGuildPlayerOffline = new();
    public Event OnUpdateGuildMemberRankSuccess = new();
    public Event<UpdateGuildMemberRankData> OnGuildMemberRankUpdated = new();
    public Event OnLeaveGuild = new();
    public Event OnDisbandGuild = new();

    // Events about the guild's economy and raid.

    public Event<GuildContributionSuccessData> OnSendGuildContributionSuccess = new();
    public Event<GuildContributionUpdateData> OnGuildContributionUpdate = new();
    public Event<GuildContributionsData> OnViewGuildContribution = new();
    public Event<GuildProgressUpdateData> OnGuildProgressUpdate = new();
    public Event<GuildBountiesData> OnViewGuildBounties = new();
    public Event<GuildBountiesCompletedData> OnGuildBountiesCompleted = new();
    public Event<GuildBoostSuccessData> OnGuildBoostSuccess = new();
    public Event<GuildBoostedData> OnGuildBoosted = new();
    public Event<GuildDailyContributionsMembersData> OnGuildDailyMemberContributionsUpdate = new();
    public Event<GuildHistoryData> OnGuildHistory = new();
    public Event<GuildRaidInfoData> OnGuildRaidInfo = new();
    public Event<JoinGuildRaidSuccessData> OnJoinGuildRaidSuccess = new();
    public Event<StartGuildRaidSuccessData> OnStartGuildRaidSuccess = new();
    public Event<GuildRaidStartedData> OnGuildRaidStarted = new();
    public Event<GuildRaidTickData> OnGuildRaidTick = new();
    public Event<PlayerJoinedGuildRaidData> OnPlayerJoinedGuildRaid = new();
    public Event<PlayerLeftGuildRaidData> OnPlayerLeftGuildRaid = new();
    public Event<GuildRaidCompletedData> OnGuildRaidCompleted = new();
    public Event<RemovedFromGuildRaidData> OnRemovedFromGuildRaid = new();
    public Event<GuildRaidLevelInfoData> OnGuildRaidLevelInfo = new();

    private readonly MessageTable messages;

    public GameServerManager() => messages = new()
    {
        { PacketType.Pong, OnPong },
        { PacketType.Error, (Action<ErrorData>)HandleError },
        { PacketType.LoginSuccess, (Action<LoginSuccessData>)HandleLoginSuccess },
        { PacketType.DiscordToken, OnDiscordToken },
        { PacketType.SaveGameSuccess, OnSaveGameSuccess },
        { PacketType.UpdateDiscordId, OnUpdateDiscordId },
        { PacketType.ServerTime, OnServerTime },
        { PacketType.Kick, OnKick },
        { PacketType.PlayerStatus, OnPlayerStatus },
        { PacketType.IngameMessage, OnIngameMessage },
        { PacketType.GameFeatures, OnGetGameFeaturesData },
        { PacketType.InboxMessage, OnInboxMessage },
        { PacketType.InboxMenu, OnInboxMenu },
        { PacketType.DeleteInboxMessageSuccess, OnDeleteInboxMessageSuccess },
        { PacketType.PickupInboxLootDataSuccess, OnPickupInboxLootDataSuccess },
        { PacketType.LeaderboardUpdateScoreSuccess, LeaderboardUpdateScoreSuccess },
        { PacketType.Leaderboards, OnLeaderboards },
        { PacketType.LeaderboardScreen, OnLeaderboardScreen },
        { PacketType.LeaderboardScore, OnGetLeaderboardScoreData },
        { PacketType.PlayerInspect, OnPlayerInspect },
        { PacketType.GuildInspect, OnGuildInspect },
        { PacketType.SearchGuildResults, OnSearchGuildResult },
        { PacketType.SearchPlayerResults, OnSearchPlayerResult },
        { PacketType.GuildChatMessageRelay, OnGuildChatMessageRelay },
        { PacketType.GuildCreateSuccess, OnGuildCreateSuccess },
        { PacketType.GuildMenu, OnGuildMenu },
        { PacketType.GuildInvites, OnGuildInvites },
        { PacketType.GuildInviteSuccess, OnGuildInviteSuccess },
        { PacketType.JoinGuildSuccess, OnJoinGuildSuccess },
        { PacketType.KickGuildMemberSuccess, OnKickGuildMemberSuccess },
        { PacketType.CancelGuildInviteSuccess, OnCancelGuildInviteSuccess },
        { PacketType.RenameGuildSuccess, OnRenameGuildSuccess },
        { PacketType.RenameGuildAbbreviationSuccess, OnRenameGuildAbbreviationSuccess },
        { PacketType.EditGuildMessageSuccess, OnEditGuildMessageSuccess },
        { PacketType.EditGuildDescriptionSuccess, OneEditGuildDescriptionSuccess },
        { PacketType.EditGuildEmblemSuccess, OnEditGuildEmblemSuccess },
        { PacketType.EditGuildIconSuccess, OnEditGuildIconSuccess },
        { PacketType.EditGuildLanguageSuccess, OnEditGuildLanguageSuccess },
        { PacketType.UpdateGuildMinimumAttackPowerSuccess, OnEditGuildMinimumAttackPowerSuccess },
        { PacketType.GuildJoinRequestSuccess, OnGuildJoinRequestSuccess },
        { PacketType.GuildJoinRequests, OnViewGuildJoinRequests },
        { PacketType.RejectGuildJoinRequestSuccess, OnRejectGuildJoinRequestSuccess },
        { PacketType.NewGuildJoinRequest, OnNewGuildJoinRequest },
        { PacketType.GuildPlayerJoin, OnGuildPlayerJoin },
        { PacketType.GuildPlayerLeave, OnGuildPlayerLeave },
        { PacketType.GuildPlayerOnline, OnGuildPlayerOnline },
        { PacketType.GuildPlayerOffline, OnGuildPlayerOffline },
        { PacketType.UpdateGuildMemberRankSuccess, OnUpdateGuildMemberRankSuccess },
        { PacketType.UpdateGuildMemberRank, OnGuildMemberRankUpdated },
        { PacketType.LeaveGuild, OnLeaveGuild },
        { PacketType.DisbandGuild, OnDisbandGuild },
        { PacketType.GuildContributionSuccess, OnSendGuildContributionSuccess },
        { PacketType.GuildContributionUpdate, OnGuildContributionUpdate },
        { PacketType.GuildContributions, OnViewGuildContribution },
        { PacketType.GuildProgressUpdate, OnGuildProgressUpdate },
        { PacketType.GuildBounties, OnViewGuildBounties },
        { PacketType.GuildBountiesCompleted, OnGuildBountiesCompleted },
        { PacketType.GuildBoostSuccess, OnGuildBoostSuccess },
        { PacketType.GuildBoosted, OnGuildBoosted },
        { PacketType.GuildDailyContributionsMembers, OnGuildDailyMemberContributionsUpdate },
        { PacketType.GuildHistory, OnGuildHistory },
        { PacketType.GuildRaidInfo, OnGuildRaidInfo },
        { PacketType.JoinGuildRaidSuccess, OnJoinGuildRaidSuccess },
        { PacketType.StartGuildRaidSuccess, OnStartGuildRaidSuccess },
        { PacketType.GuildRaidStarted, OnGuildRaidStarted },
        { PacketType.GuildRaidTick, OnGuildRaidTick },
        { PacketType.PlayerJoinedGuildRaid, OnPlayerJoinedGuildRaid },
        { PacketType.PlayerLeftGuildRaid, OnPlayerLeftGuildRaid },
        { PacketType.GuildRaidCompleted, OnGuildRaidCompleted },
        { PacketType.RemovedFromGuildRaid, OnRemovedFromGuildRaid },
        { PacketType.GuildRaidLevelInfo, OnGuildRaidLevelInfo },
    };

    /// <summary>
    /// Passes an answer on to its request, and then raises the message's event. Exceptions are logged, so that they don't affect other messages.
    /// </summary>
    public void HandlePacket(Packet packet)
    {
        Try(answer => Answer(answer.Request, answer));
        Try(Raise);

        void Try(Action<Packet> handle)
        {
            try
            {
                handle(packet);
            }
            catch (Exception e)
            {
                Log.Exception(e, packet.Type);
            }
        }
    }

    private void Raise(Packet packet)
    {
        // An answer needs no event if only its request uses it.
        if (!messages.Raise(packet) && packet.Request is null)
            Log.Warning("Unhandled packet type: " + packet.Type);
    }

    /// <summary>Says which event is raised, or which method is called, for each packet type.</summary>
    private sealed class MessageTable : Dictionary<PacketType, Action<Packet>>
    {
        public void Add(PacketType type, Event message) => Add(type, _ => message.Raise());

        public void Add<T>(PacketType type, Event<T> message) where T : PacketRecord => Add<T>(type, message.Raise);

        public void Add<T>(PacketType type, Action<T> handle) where T : PacketRecord => Add(type, packet => handle(packet.Record<T>()));

        public bool Raise(Packet packet)
        {
            if (!TryGetValue(packet.Type, out var raise))
                return false;
            raise(packet);
            return true;
        }
    }
}
