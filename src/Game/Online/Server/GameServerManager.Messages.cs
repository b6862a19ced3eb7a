namespace Game;

// Messages from the server. Each kind of message raises its own event.
public partial class GameServerManager
{
    // Events about the login, the player and the account.

    public event Action? OnPong;
    public event Action<ErrorData>? OnError;
    public event Action<LoginSuccessData>? OnLoginSuccess;
    public event Action<DiscordTokenData>? OnDiscordToken;
    public event Action? OnSaveGameSuccess;
    public event Action<UpdateDiscordIdData>? OnUpdateDiscordId;
    public event Action<ServerTimeData>? OnServerTime;
    public event Action<KickData>? OnKick;
    public event Action<PlayerStatusData>? OnPlayerStatus;
    public event Action<IngameMessageData>? OnIngameMessage;
    public event Action<GameFeaturesData>? OnGetGameFeaturesData;

    // Events about mail.

    public event Action<InboxMessageData>? OnInboxMessage;
    public event Action<InboxMenuData>? OnInboxMenu;
    public event Action? OnDeleteInboxMessageSuccess;
    public event Action<PickupInboxLootSuccessData>? OnPickupInboxLootDataSuccess;

    // Events about leaderboards, inspected players and guilds, and searches.

    public event Action<LeaderboardUpdateScoreSuccessData>? LeaderboardUpdateScoreSuccess;
    public event Action<LeaderboardsData>? OnLeaderboards;
    public event Action<LeaderboardScreenData>? OnLeaderboardScreen;
    public event Action<LeaderboardScoreData>? OnGetLeaderboardScoreData;
    public event Action<PlayerInspectData>? OnPlayerInspect;
    public event Action<GuildInspectData>? OnGuildInspect;
    public event Action<SearchGuildResultsData>? OnSearchGuildResult;
    public event Action<SearchPlayerResultsData>? OnSearchPlayerResult;

    // Events about guild members, chat and settings.

    public event Action<GuildChatMessageRelayData>? OnGuildChatMessageRelay;
    public event Action<GuildCreateSuccessData>? OnGuildCreateSuccess;
    public event Action<GuildData>? OnGuildMenu;
    public event Action<GuildInvitesData>? OnGuildInvites;
    public event Action? OnGuildInviteSuccess;
    public event Action<GuildData>? OnJoinGuildSuccess;
    public event Action? OnKickGuildMemberSuccess;
    public event Action? OnCancelGuildInviteSuccess;
    public event Action? OnRenameGuildSuccess;
    public event Action? OnRenameGuildAbbreviationSuccess;
    public event Action? OnEditGuildMessageSuccess;
    public event Action? OneEditGuildDescriptionSuccess;
    public event Action? OnEditGuildEmblemSuccess;
    public event Action? OnEditGuildIconSuccess;
    public event Action? OnEditGuildLanguageSuccess;
    public event Action? OnEditGuildMinimumAttackPowerSuccess;
    public event Action? OnGuildJoinRequestSuccess;
    public event Action<GuildJoinRequestsData>? OnViewGuildJoinRequests;
    public event Action? OnRejectGuildJoinRequestSuccess;
    public event Action? OnNewGuildJoinRequest;
    public event Action<GuildPlayerJoinData>? OnGuildPlayerJoin;
    public event Action<GuildPlayerLeaveData>? OnGuildPlayerLeave;
    public event Action<GuildPlayerOnlineData>? OnGuildPlayerOnline;
    public event Action<GuildPlayerOfflineData>? OnGuildPlayerOffline;
    public event Action? OnUpdateGuildMemberRankSuccess;
    public event Action<UpdateGuildMemberRankData>? OnGuildMemberRankUpdated;
    public event Action? OnLeaveGuild;
    public event Action? OnDisbandGuild;

    // Events about the guild's economy and raid.

    public event Action<GuildContributionSuccessData>? OnSendGuildContributionSuccess;
    public event Action<GuildContributionUpdateData>? OnGuildContributionUpdate;
    public event Action<GuildContributionsData>? OnViewGuildContribution;
    public event Action<GuildProgressUpdateData>? OnGuildProgressUpdate;
    public event Action<GuildBountiesData>? OnViewGuildBounties;
    public event Action<GuildBountiesCompletedData>? OnGuildBountiesCompleted;
    public event Action<GuildBoostSuccessData>? OnGuildBoostSuccess;
    public event Action<GuildBoostedData>? OnGuildBoosted;
    public event Action<GuildDailyContributionsMembersData>? OnGuildDailyMemberContributionsUpdate;
    public event Action<GuildHistoryData>? OnGuildHistory;
    public event Action<GuildRaidInfoData>? OnGuildRaidInfo;
    public event Action<JoinGuildRaidSuccessData>? OnJoinGuildRaidSuccess;
    public event Action<StartGuildRaidSuccessData>? OnStartGuildRaidSuccess;
    public event Action<GuildRaidStartedData>? OnGuildRaidStarted;
    public event Action<GuildRaidTickData>? OnGuildRaidTick;
    public event Action<PlayerJoinedGuildRaidData>? OnPlayerJoinedGuildRaid;
    public event Action<PlayerLeftGuildRaidData>? OnPlayerLeftGuildRaid;
    public event Action<GuildRaidCompletedData>? OnGuildRaidCompleted;
    public event Action<RemovedFromGuildRaidData>? OnRemovedFromGuildRaid;
    public event Action<GuildRaidLevelInfoData>? OnGuildRaidLevelInfo;

    private readonly MessageTable messages;

    public GameServerManager() => messages = new()
    {
        { PacketType.Pong, () => OnPong },
        { PacketType.Error, () => (Action<ErrorData>)HandleError },
        { PacketType.LoginSuccess, () => (Action<LoginSuccessData>)HandleLoginSuccess },
        { PacketType.DiscordToken, () => OnDiscordToken },
        { PacketType.SaveGameSuccess, () => OnSaveGameSuccess },
        { PacketType.UpdateDiscordId, () => OnUpdateDiscordId },
        { PacketType.ServerTime, () => OnServerTime },
        { PacketType.Kick, () => OnKick },
        { PacketType.PlayerStatus, () => OnPlayerStatus },
        { PacketType.IngameMessage, () => OnIngameMessage },
        { PacketType.GameFeatures, () => OnGetGameFeaturesData },
        { PacketType.InboxMessage, () => OnInboxMessage },
        { PacketType.InboxMenu, () => OnInboxMenu },
        { PacketType.DeleteInboxMessageSuccess, () => OnDeleteInboxMessageSuccess },
        { PacketType.PickupInboxLootDataSuccess, () => OnPickupInboxLootDataSuccess },
        { PacketType.LeaderboardUpdateScoreSuccess, () => LeaderboardUpdateScoreSuccess },
        { PacketType.Leaderboards, () => OnLeaderboards },
        { PacketType.LeaderboardScreen, () => OnLeaderboardScreen },
        { PacketType.LeaderboardScore, () => OnGetLeaderboardScoreData },
        { PacketType.PlayerInspect, () => OnPlayerInspect },
        { PacketType.GuildInspect, () => OnGuildInspect },
        { PacketType.SearchGuildResults, () => OnSearchGuildResult },
        { PacketType.SearchPlayerResults, () => OnSearchPlayerResult },
        { PacketType.GuildChatMessageRelay, () => OnGuildChatMessageRelay },
        { PacketType.GuildCreateSuccess, () => OnGuildCreateSuccess },
        { PacketType.GuildMenu, () => OnGuildMenu },
        { PacketType.GuildInvites, () => OnGuildInvites },
        { PacketType.GuildInviteSuccess, () => OnGuildInviteSuccess },
        { PacketType.JoinGuildSuccess, () => OnJoinGuildSuccess },
        { PacketType.KickGuildMemberSuccess, () => OnKickGuildMemberSuccess },
        { PacketType.CancelGuildInviteSuccess, () => OnCancelGuildInviteSuccess },
        { PacketType.RenameGuildSuccess, () => OnRenameGuildSuccess },
        { PacketType.RenameGuildAbbreviationSuccess, () => OnRenameGuildAbbreviationSuccess },
        { PacketType.EditGuildMessageSuccess, () => OnEditGuildMessageSuccess },
        { PacketType.EditGuildDescriptionSuccess, () => OneEditGuildDescriptionSuccess },
        { PacketType.EditGuildEmblemSuccess, () => OnEditGuildEmblemSuccess },
        { PacketType.EditGuildIconSuccess, () => OnEditGuildIconSuccess },
        { PacketType.EditGuildLanguageSuccess, () => OnEditGuildLanguageSuccess },
        { PacketType.UpdateGuildMinimumAttackPowerSuccess, () => OnEditGuildMinimumAttackPowerSuccess },
        { PacketType.GuildJoinRequestSuccess, () => OnGuildJoinRequestSuccess },
        { PacketType.GuildJoinRequests, () => OnViewGuildJoinRequests },
        { PacketType.RejectGuildJoinRequestSuccess, () => OnRejectGuildJoinRequestSuccess },
        { PacketType.NewGuildJoinRequest, () => OnNewGuildJoinRequest },
        { PacketType.GuildPlayerJoin, () => OnGuildPlayerJoin },
        { PacketType.GuildPlayerLeave, () => OnGuildPlayerLeave },
        { PacketType.GuildPlayerOnline, () => OnGuildPlayerOnline },
        { PacketType.GuildPlayerOffline, () => OnGuildPlayerOffline },
        { PacketType.UpdateGuildMemberRankSuccess, () => OnUpdateGuildMemberRankSuccess },
        { PacketType.UpdateGuildMemberRank, () => OnGuildMemberRankUpdated },
        { PacketType.LeaveGuild, () => OnLeaveGuild },
        { PacketType.DisbandGuild, () => OnDisbandGuild },
        { PacketType.GuildContributionSuccess, () => OnSendGuildContributionSuccess },
        { PacketType.GuildContributionUpdate, () => OnGuildContributionUpdate },
        { PacketType.GuildContributions, () => OnViewGuildContribution },
        { PacketType.GuildProgressUpdate, () => OnGuildProgressUpdate },
        { PacketType.GuildBounties, () => OnViewGuildBounties },
        { PacketType.GuildBountiesCompleted, () => OnGuildBountiesCompleted },
        { PacketType.GuildBoostSuccess, () => OnGuildBoostSuccess },
        { PacketType.GuildBoosted, () => OnGuildBoosted },
        { PacketType.GuildDailyContributionsMembers, () => OnGuildDailyMemberContributionsUpdate },
        { PacketType.GuildHistory, () => OnGuildHistory },
        { PacketType.GuildRaidInfo, () => OnGuildRaidInfo },
        { PacketType.JoinGuildRaidSuccess, () => OnJoinGuildRaidSuccess },
        { PacketType.StartGuildRaidSuccess, () => OnStartGuildRaidSuccess },
        { PacketType.GuildRaidStarted, () => OnGuildRaidStarted },
        { PacketType.GuildRaidTick, () => OnGuildRaidTick },
        { PacketType.PlayerJoinedGuildRaid, () => OnPlayerJoinedGuildRaid },
        { PacketType.PlayerLeftGuildRaid, () => OnPlayerLeftGuildRaid },
        { PacketType.GuildRaidCompleted, () => OnGuildRaidCompleted },
        { PacketType.RemovedFromGuildRaid, () => OnRemovedFromGuildRaid },
        { PacketType.GuildRaidLevelInfo, () => OnGuildRaidLevelInfo },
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

    /// <summary>Maps each packet type to a function that returns the current handlers of its event. Handlers can therefore be added at any time.</summary>
    private sealed class MessageTable : Dictionary<PacketType, Action<Packet>>
    {
        public void Add(PacketType type, Func<Action?> listeners) => Add(type, _ => listeners()?.Invoke());

        /// <summary>Adds an event with data. The data is read even if the event has no handlers, so that invalid data always appears in the log.</summary>
        public void Add<T>(PacketType type, Func<Action<T>?> listeners) where T : PacketRecord => Add(type, packet =>
        {
            var record = packet.Record<T>();
            listeners()?.Invoke(record);
        });

        public bool Raise(Packet packet)
        {
            if (!TryGetValue(packet.Type, out var raise))
                return false;
            raise(packet);
            return true;
        }
    }
}
