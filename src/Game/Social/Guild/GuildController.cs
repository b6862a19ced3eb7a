namespace Game;

/// <summary>
/// The player's guild, as last described by the server. Windows send their requests directly to the server. The answers update this component first, and
/// its events tell the windows when to refresh.
/// </summary>
public partial class GuildController : Component
{
    public enum ClanNotificationType
    {
        /// <summary>News about the guild.</summary>
        Info = 0,

        /// <summary>A message or action of a member.</summary>
        Message = 1,
    }

    private const int PowerPerLevel = 160;

    /// <summary>Members by player ID. These are the same objects as in the guild's data, so changes apply to both.</summary>
    private readonly OrderedDictionary<string, PublicPlayerDataSmall> _guildMembersData = [];

    /// <summary>Whether the chat is open. New messages then don't need a notification.</summary>
    [NotAuthored] public bool inChatMenu;

    /// <summary>Whether the guild has been set up after the hero has spawned. Nothing is updated before that.</summary>
    [NotAuthored] public bool playerReady;

    public string clanMessageColor = "#3BFF38";
    public string clanInfoColor = "#FFD700";

    /// <summary>Raised when the player has joined, founded or lost a guild, and when the guild has been boosted.</summary>
    public Event OnGuildDataUpdate = new();

    public Event OnGuildMemberRoleUpdate = new();
    public Event OnGuildLevelUp = new();

    /// <summary>Raised when the number of pending applications has changed.</summary>
    public Event OnGuildApplicationCountUpdate = new();

    public Event<GuildChatMessageRelayData> OnNewGuildMessage = new();

    /// <summary>Raised every frame while the player is in a guild.</summary>
    public Event OnGuildControllerUpdate = new();

    private static GameplayManager Hub => ST.GameplayManager;

    private static GameServerManager Server => ST.GameServerManager!;

    internal static string? OwnId => OutsideServices.Current?.Accounts.PlayerId;

    /// <summary>The guild's data, or null if the player isn't in a guild. Stored in the player's status, so that a new status replaces it.</summary>
    private static GuildData? _playerGuildData
    {
        get => Hub.playerClientData.playerStatusData?.Guild;
        set => (Hub.playerClientData.playerStatusData ??= new()).Guild = value;
    }

    public bool IsPlayerInGuild() => _playerGuildData is not null;

    public GuildData? GetPlayerGuildData() => _playerGuildData;

    public string? GetPlayerGuildId() => _playerGuildData?.GuildId;

    public string? GetGuildMasterId() => _playerGuildData?.GuildMasterId;

    public bool IsGuildLeader() => _playerGuildData is { } guild && guild.GuildMasterId == OwnId;

    /// <summary>Returns whether the player is an officer. The leader isn't one.</summary>
    public bool IsGuildOfficer() => IsPlayerInGuild() && OwnId is { } own && GetGuildMemberData(own)?.Guild?.GuildRank == PlayerGuildRank.Officer;

    public bool IsGuildBoostActive() => _playerGuildData?.GuildBoostEndDate > ZavikTimeManager.ServerTime;

    public PublicPlayerDataSmall? GetGuildMemberData(string playerId) => _guildMembersData.GetValueOrDefault(playerId);

    public bool IsMemberExists(string playerId) => _guildMembersData.ContainsKey(playerId);

    public int GetGuildMemberCount() => _guildMembersData.Count;

    public List<PublicPlayerDataSmall> GetGuildMembersList() => [.. _guildMembersData.Values];

    /// <summary>Returns the hero power that the guild contributes.</summary>
    public int GetTotalClanHeroPowerContribution() => (int)(_playerGuildData?.GuildProgress.Level ?? 0) * PowerPerLevel;

    public void AddGuildMemberData(PublicPlayerDataSmall member) => _guildMembersData[member.PlayerId] = member;

    public void RemoveGuildMemberData(string playerId) => _guildMembersData.Remove(playerId);

    /// <summary>Call this after an application has been accepted or rejected.</summary>
    public void GuildApplicationCountDrop()
    {
        if (_playerGuildData is not { } guild)
            return;
        if (guild.GuildPendingJoinRequestCount > 0)
            guild.GuildPendingJoinRequestCount--;
        OnGuildApplicationCountUpdate.Raise();
    }

    /// <summary>Rebuilds the list of members from the guild's data.</summary>
    public void OnGuildDataUpdateHandler()
    {
        _guildMembersData.Clear();
        if (_playerGuildData is not { } guild)
        {
            ForgetGuildBounties();
            return;
        }
        foreach (var member in guild.GuildMembers)
            AddGuildMemberData(member);
    }

    /// <summary>
    /// Called after the server has sent a new player status. Members, ranks or the guild itself may have changed while the connection was lost.
    /// </summary>
    internal void OnStatusReplaced(GuildData? previousGuild)
    {
        if (isFoundingRefused && !IsPlayerInGuild())
            ST.SaveManager.playerAccountData.guildToPay = null;
        PayForGuild();
        if (GetPlayerGuildId() == previousGuild?.GuildId)
        {
            OnGuildDataUpdateHandler();
            OnGuildMemberRoleUpdate.Raise();
            if (playerReady && _playerGuildData?.GuildProgress.Level != previousGuild?.GuildProgress.Level)
                ResetPathOfGrowthBuffs();
            return;
        }
        OnGuildDataUpdate.Raise();
        ResetPathOfGrowthBuffs();
        if (IsPlayerInGuild())
            PrepareBounties();
    }

    protected override void Created()
    {
        // Tests and previews may have no server.
        if (Server.Alive())
            Subscribe(Server);

        // Subscribe before any window does, so that the list of members is up to date when the windows read it.
        OnGuildDataUpdate += OnGuildDataUpdateHandler;
    }

    protected override void FirstFrame() => this.WhenHeroIsHere(HeroSpawnOrder.Strength, () => this.CallAfter(OnHeroSpawned, 1.5f));

    protected override void Frame()
    {
        if (!playerReady || !IsPlayerInGuild())
            return;
        OnGuildControllerUpdate.Raise();
        SendStatistics();
    }

    internal static string Clan(string key, params ReadOnlySpan<object?> args) => ST.GetLocalizedString(LocalizationTable.Clan, key, args);

    /// <summary>Returns a member's name as plain text, so that it can't contain tags.</summary>
    private static string NameOf(PublicPlayerDataSmall? member) => RichText.Literal(member?.PlayerName ?? "");

    internal void Subscribe(GameServerManager server)
    {
        server.OnGuildMenu += OnGuildMenu;
        server.OnGuildCreateSuccess += OnGuildCreateSuccess;
        server.OnError += OnGuildRefused;
        server.OnJoinGuildSuccess += OnJoinGuild;
        server.OnLeaveGuild += OnLeaveGuild;
        server.OnDisbandGuild += OnGuildDisband;
        server.OnNewGuildJoinRequest += OnNewGuildJoinRequest;
        server.OnGuildChatMessageRelay += OnGuildChatMessageRelay;
        server.OnGuildPlayerJoin += OnNewMemberJoin;
        server.OnGuildPlayerLeave += OnGuildPlayerLeave;
        server.OnSendGuildContributionSuccess += OnSendGuildContributionSuccess;
        server.OnViewGuildContribution += OnContributions;
        server.OnGuildProgressUpdate += OnGuildProgressUpdate;
        server.OnGuildContributionUpdate += OnGuildContributionUpdate;
        server.OnViewGuildBounties += OnViewGuildBounties;
        server.OnServerTime += OnServerTime;
        server.OnGuildBountiesCompleted += OnGuildBountiesCompleted;
        server.OnGuildBoosted += OnGuildBoosted;
        server.OnGuildBoostSuccess += OnGuildBoostSuccess;
        server.OnGuildPlayerOnline += OnGuildPlayerOnline;
        server.OnGuildPlayerOffline += OnGuildPlayerOffline;
        server.OnGuildMemberRankUpdated += OnGuildMemberRankUpdated;
        Hub.playerLevelController.OnPlayerLevelUp += OnPlayerLevelUp;
        SubscribeToRaid(server);
    }

    private void OnHeroSpawned()
    {
        PayForGuild();
        // If the player isn't in a guild, the last attempt to found one has failed, so there is nothing to pay.
        if (!IsPlayerInGuild())
            ST.SaveManager.playerAccountData.guildToPay = null;
        foreach (var voucher in PendingVouchers)
            AskForBoost(voucher);
        if (IsPlayerInGuild())
        {
            ApplyPathOfGrowthBuffs();
            PrepareBounties();
        }
        SubscribeToBountyQuestProgressEvents();
        playerReady = true;
    }

    private void ClanNotification(string message, ClanNotificationType type)
    {
        string color = type == ClanNotificationType.Info ? clanInfoColor : clanMessageColor;
        ST.UIManager.AddNotification($"<color={color}><b>[{ST.Text("clan")}] </b>{message}</color>", NotificationType.Clan);
    }
}
