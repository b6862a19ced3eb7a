namespace Game;

// What the server says: one event for every kind of message.
public partial class GameServerManager
{
    // Login, player and account.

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

    // Mail.

    public event Action<InboxMessageData>? OnInboxMessage;
    public event Action<InboxMenuData>? OnInboxMenu;
    public event Action? OnDeleteInboxMessageSuccess;
    public event Action<PickupInboxLootSuccessData>? OnPickupInboxLootDataSuccess;

    // Leaderboards, inspection and search.

    public event Action<LeaderboardUpdateScoreSuccessData>? LeaderboardUpdateScoreSuccess;
    public event Action<LeaderboardsData>? OnLeaderboards;
    public event Action<LeaderboardScreenData>? OnLeaderboardScreen;
    public event Action<LeaderboardScoreData>? OnGetLeaderboardScoreData;
    public event Action<PlayerInspectData>? OnPlayerInspect;
    public event Action<GuildInspectData>? OnGuildInspect;
    public event Action<SearchGuildResultsData>? OnSearchGuildResult;
    public event Action<SearchPlayerResultsData>? OnSearchPlayerResult;

    // Guild membership, chat and settings.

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

    // Guild economy and raid.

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

    /// <summary>Hands a message to the listeners. What fails here ends the handling of this one message only.</summary>
    public void HandlePacket(Packet packet)
    {
        try
        {
            Raise(packet);
        }
        catch (Exception e)
        {
            ST.CustomDebugLogError(packet.Type + ": " + e.Message);
            Log.Exception(e, packet.Type);
        }
    }

    private void Raise(Packet packet)
    {
        switch (packet.Type)
        {
            case PacketType.Pong:
                OnPong?.Invoke();
                break;
            case PacketType.Error:
                HandleError(packet.Record<ErrorData>());
                break;
            case PacketType.LoginSuccess:
                HandleLoginSuccess(packet);
                break;
            case PacketType.DiscordToken:
                OnDiscordToken?.Invoke(packet.Record<DiscordTokenData>());
                break;
            case PacketType.SaveGameSuccess:
                OnSaveGameSuccess?.Invoke();
                break;
            case PacketType.UpdateDiscordId:
                OnUpdateDiscordId?.Invoke(packet.Record<UpdateDiscordIdData>());
                break;
            case PacketType.ServerTime:
                OnServerTime?.Invoke(packet.Record<ServerTimeData>());
                break;
            case PacketType.Kick:
                OnKick?.Invoke(packet.Record<KickData>());
                break;
            case PacketType.PlayerStatus:
                OnPlayerStatus?.Invoke(packet.Record<PlayerStatusData>());
                break;
            case PacketType.IngameMessage:
                OnIngameMessage?.Invoke(packet.Record<IngameMessageData>());
                break;
            case PacketType.GameFeatures:
                OnGetGameFeaturesData?.Invoke(packet.Record<GameFeaturesData>());
                break;
            case PacketType.InboxMessage:
                OnInboxMessage?.Invoke(packet.Record<InboxMessageData>());
                break;
            case PacketType.InboxMenu:
                OnInboxMenu?.Invoke(packet.Record<InboxMenuData>());
                break;
            case PacketType.DeleteInboxMessageSuccess:
                OnDeleteInboxMessageSuccess?.Invoke();
                break;
            case PacketType.PickupInboxLootDataSuccess:
                OnPickupInboxLootDataSuccess?.Invoke(packet.Record<PickupInboxLootSuccessData>());
                break;
            case PacketType.LeaderboardUpdateScoreSuccess:
                LeaderboardUpdateScoreSuccess?.Invoke(packet.Record<LeaderboardUpdateScoreSuccessData>());
                break;
            case PacketType.Leaderboards:
                OnLeaderboards?.Invoke(packet.Record<LeaderboardsData>());
                break;
            case PacketType.LeaderboardScreen:
                OnLeaderboardScreen?.Invoke(packet.Record<LeaderboardScreenData>());
                break;
            case PacketType.LeaderboardScore:
                OnGetLeaderboardScoreData?.Invoke(packet.Record<LeaderboardScoreData>());
                break;
            case PacketType.PlayerInspect:
                OnPlayerInspect?.Invoke(packet.Record<PlayerInspectData>());
                break;
            case PacketType.GuildInspect:
                OnGuildInspect?.Invoke(packet.Record<GuildInspectData>());
                break;
            case PacketType.SearchGuildResults:
                OnSearchGuildResult?.Invoke(packet.Record<SearchGuildResultsData>());
                break;
            case PacketType.SearchPlayerResults:
                OnSearchPlayerResult?.Invoke(packet.Record<SearchPlayerResultsData>());
                break;
            case PacketType.GuildChatMessageRelay:
                OnGuildChatMessageRelay?.Invoke(packet.Record<GuildChatMessageRelayData>());
                break;
            case PacketType.GuildCreateSuccess:
                OnGuildCreateSuccess?.Invoke(packet.Record<GuildCreateSuccessData>());
                break;
            case PacketType.GuildMenu:
                OnGuildMenu?.Invoke(packet.Record<GuildData>());
                break;
            case PacketType.GuildInvites:
                OnGuildInvites?.Invoke(packet.Record<GuildInvitesData>());
                break;
            case PacketType.GuildInviteSuccess:
                OnGuildInviteSuccess?.Invoke();
                break;
            case PacketType.JoinGuildSuccess:
                OnJoinGuildSuccess?.Invoke(packet.Record<GuildData>());
                break;
            case PacketType.KickGuildMemberSuccess:
                OnKickGuildMemberSuccess?.Invoke();
                break;
            case PacketType.CancelGuildInviteSuccess:
                OnCancelGuildInviteSuccess?.Invoke();
                break;
            case PacketType.RenameGuildSuccess:
                OnRenameGuildSuccess?.Invoke();
                break;
            case PacketType.RenameGuildAbbreviationSuccess:
                OnRenameGuildAbbreviationSuccess?.Invoke();
                break;
            case PacketType.EditGuildMessageSuccess:
                OnEditGuildMessageSuccess?.Invoke();
                break;
            case PacketType.EditGuildDescriptionSuccess:
                OneEditGuildDescriptionSuccess?.Invoke();
                break;
            case PacketType.EditGuildEmblemSuccess:
                OnEditGuildEmblemSuccess?.Invoke();
                break;
            case PacketType.EditGuildIconSuccess:
                OnEditGuildIconSuccess?.Invoke();
                break;
            case PacketType.EditGuildLanguageSuccess:
                OnEditGuildLanguageSuccess?.Invoke();
                break;
            case PacketType.UpdateGuildMinimumAttackPowerSuccess:
                OnEditGuildMinimumAttackPowerSuccess?.Invoke();
                break;
            case PacketType.GuildJoinRequestSuccess:
                OnGuildJoinRequestSuccess?.Invoke();
                break;
            case PacketType.GuildJoinRequests:
                OnViewGuildJoinRequests?.Invoke(packet.Record<GuildJoinRequestsData>());
                break;
            case PacketType.RejectGuildJoinRequestSuccess:
                OnRejectGuildJoinRequestSuccess?.Invoke();
                break;
            case PacketType.NewGuildJoinRequest:
                OnNewGuildJoinRequest?.Invoke();
                break;
            case PacketType.GuildPlayerJoin:
                OnGuildPlayerJoin?.Invoke(packet.Record<GuildPlayerJoinData>());
                break;
            case PacketType.GuildPlayerLeave:
                OnGuildPlayerLeave?.Invoke(packet.Record<GuildPlayerLeaveData>());
                break;
            case PacketType.GuildPlayerOnline:
                OnGuildPlayerOnline?.Invoke(packet.Record<GuildPlayerOnlineData>());
                break;
            case PacketType.GuildPlayerOffline:
                OnGuildPlayerOffline?.Invoke(packet.Record<GuildPlayerOfflineData>());
                break;
            case PacketType.UpdateGuildMemberRankSuccess:
                OnUpdateGuildMemberRankSuccess?.Invoke();
                break;
            case PacketType.UpdateGuildMemberRank:
                OnGuildMemberRankUpdated?.Invoke(packet.Record<UpdateGuildMemberRankData>());
                break;
            case PacketType.LeaveGuild:
                OnLeaveGuild?.Invoke();
                break;
            case PacketType.DisbandGuild:
                OnDisbandGuild?.Invoke();
                break;
            case PacketType.GuildContributionSuccess:
                OnSendGuildContributionSuccess?.Invoke(packet.Record<GuildContributionSuccessData>());
                break;
            case PacketType.GuildContributionUpdate:
                OnGuildContributionUpdate?.Invoke(packet.Record<GuildContributionUpdateData>());
                break;
            case PacketType.GuildContributions:
                OnViewGuildContribution?.Invoke(packet.Record<GuildContributionsData>());
                break;
            case PacketType.GuildProgressUpdate:
                OnGuildProgressUpdate?.Invoke(packet.Record<GuildProgressUpdateData>());
                break;
            case PacketType.GuildBounties:
                OnViewGuildBounties?.Invoke(packet.Record<GuildBountiesData>());
                break;
            case PacketType.GuildBountiesCompleted:
                OnGuildBountiesCompleted?.Invoke(packet.Record<GuildBountiesCompletedData>());
                break;
            case PacketType.GuildBoostSuccess:
                OnGuildBoostSuccess?.Invoke(packet.Record<GuildBoostSuccessData>());
                break;
            case PacketType.GuildBoosted:
                OnGuildBoosted?.Invoke(packet.Record<GuildBoostedData>());
                break;
            case PacketType.GuildDailyContributionsMembers:
                OnGuildDailyMemberContributionsUpdate?.Invoke(packet.Record<GuildDailyContributionsMembersData>());
                break;
            case PacketType.GuildHistory:
                OnGuildHistory?.Invoke(packet.Record<GuildHistoryData>());
                break;
            case PacketType.GuildRaidInfo:
                OnGuildRaidInfo?.Invoke(packet.Record<GuildRaidInfoData>());
                break;
            case PacketType.JoinGuildRaidSuccess:
                OnJoinGuildRaidSuccess?.Invoke(packet.Record<JoinGuildRaidSuccessData>());
                break;
            case PacketType.StartGuildRaidSuccess:
                OnStartGuildRaidSuccess?.Invoke(packet.Record<StartGuildRaidSuccessData>());
                break;
            case PacketType.GuildRaidStarted:
                OnGuildRaidStarted?.Invoke(packet.Record<GuildRaidStartedData>());
                break;
            case PacketType.GuildRaidTick:
                OnGuildRaidTick?.Invoke(packet.Record<GuildRaidTickData>());
                break;
            case PacketType.PlayerJoinedGuildRaid:
                OnPlayerJoinedGuildRaid?.Invoke(packet.Record<PlayerJoinedGuildRaidData>());
                break;
            case PacketType.PlayerLeftGuildRaid:
                OnPlayerLeftGuildRaid?.Invoke(packet.Record<PlayerLeftGuildRaidData>());
                break;
            case PacketType.GuildRaidCompleted:
                OnGuildRaidCompleted?.Invoke(packet.Record<GuildRaidCompletedData>());
                break;
            case PacketType.RemovedFromGuildRaid:
                OnRemovedFromGuildRaid?.Invoke(packet.Record<RemovedFromGuildRaidData>());
                break;
            case PacketType.GuildRaidLevelInfo:
                OnGuildRaidLevelInfo?.Invoke(packet.Record<GuildRaidLevelInfoData>());
                break;
            default:
                ST.CustomDebugLogError("Unhandled packet type: " + packet.Type);
                break;
        }
    }
}
