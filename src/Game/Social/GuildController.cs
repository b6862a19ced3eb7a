namespace Game;

/// <summary>
/// The player's guild as the server last described it. Nothing here changes the guild: the screens ask the server themselves, and what it
/// answers arrives here first. They read through the queries and redraw on the events.
/// </summary>
public partial class GuildController : Component
{
    /// <summary>What a notice of the guild is about.</summary>
    public enum ClanNotificationType
    {
        /// <summary>The guild.</summary>
        Info = 0,

        /// <summary>What a member has said or done.</summary>
        Message = 1,
    }

    private const int PowerPerLevel = 160;

    /// <summary>The member records are those of the guild record, so a change shows in both.</summary>
    private readonly OrderedDictionary<string, PublicPlayerDataSmall> _guildMembersData = [];

    /// <summary>The chat is open: what is said there needs no notice.</summary>
    [NotAuthored] public bool inChatMenu;

    /// <summary>The hero has been in the world for a moment; from then on the guild's work of each frame is done.</summary>
    [NotAuthored] public bool playerReady;

    public string clanMessageColor = "#3BFF38";
    public string clanInfoColor = "#FFD700";

    /// <summary>The guild was joined, founded, left or disbanded, or its boost has changed.</summary>
    public event Action? OnGuildDataUpdate;

    public event Action? OnGuildMemberRoleUpdate;
    public event Action? OnGuildLevelUp;

    /// <summary>The count of open applications.</summary>
    public event Action? OnGuildApplicationCountUpdate;

    public event Action<GuildChatMessageRelayData>? OnNewGuildMessage;

    /// <summary>Every frame while the player is in a guild.</summary>
    public event Action? OnGuildControllerUpdate;

    private static GameplayManager Hub => ST.GameplayManager;

    private static GameServerManager Server => ST.GameServerManager!;

    internal static string? OwnId => OutsideServices.Current?.Accounts.PlayerId;

    /// <summary>Part of the player status, so that a new status replaces it.</summary>
    private static GuildData? _playerGuildData
    {
        get => Hub.playerClientData.playerStatusData?.Guild;
        set => (Hub.playerClientData.playerStatusData ??= new()).Guild = value;
    }

    // What screens ask.

    public bool IsPlayerInGuild() => _playerGuildData is not null;

    public GuildData? GetPlayerGuildData() => _playerGuildData;

    public string? GetPlayerGuildId() => _playerGuildData?.GuildId;

    public string? GetGuildMasterId() => _playerGuildData?.GuildMasterId;

    public bool IsGuildLeader() => _playerGuildData is { } guild && guild.GuildMasterId == OwnId;

    /// <summary>False for the leader.</summary>
    public bool IsGuildOfficer() => IsPlayerInGuild() && OwnId is { } own && GetGuildMemberData(own)?.Guild?.GuildRank == PlayerGuildRank.Officer;

    public bool IsGuildBoostActive() => _playerGuildData?.GuildBoostEndDate > ZavikTimeManager.ServerTime;

    public PublicPlayerDataSmall? GetGuildMemberData(string playerId) => _guildMembersData.GetValueOrDefault(playerId);

    public bool IsMemberExists(string playerId) => _guildMembersData.ContainsKey(playerId);

    public int GetGuildMemberCount() => _guildMembersData.Count;

    public List<PublicPlayerDataSmall> GetGuildMembersList() => [.. _guildMembersData.Values];

    /// <summary>Its part of the hero's power.</summary>
    public int GetTotalClanHeroPowerContribution() => (int)(_playerGuildData?.GuildProgress.Level ?? 0) * PowerPerLevel;

    // What screens tell.

    public void AddGuildMemberData(PublicPlayerDataSmall member) => _guildMembersData[member.PlayerId] = member;

    public void RemoveGuildMemberData(string playerId) => _guildMembersData.Remove(playerId);

    /// <summary>An application was answered.</summary>
    public void GuildApplicationCountDrop()
    {
        if (_playerGuildData is not { } guild)
            return;
        if (guild.GuildPendingJoinRequestCount > 0)
            guild.GuildPendingJoinRequestCount--;
        OnGuildApplicationCountUpdate?.Invoke();
    }

    /// <summary>Takes the members over from the guild's record.</summary>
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

    /// <summary>After a lost line much may have changed: members, ranks, or whether there is a guild at all.</summary>
    internal void OnStatusReplaced(GuildData? before)
    {
        if (isFoundingRefused && !IsPlayerInGuild())
            ST.SaveManager.playerAccountData.guildToPay = null;
        PayForGuild();
        if (GetPlayerGuildId() == before?.GuildId)
        {
            OnGuildDataUpdateHandler();
            OnGuildMemberRoleUpdate?.Invoke();
            if (pathOfGrowthBuffsApplied && _playerGuildData?.GuildProgress.Level != before?.GuildProgress.Level)
                ResetPathOfGrowthBuffs();
            return;
        }
        OnGuildDataUpdate?.Invoke();
        ResetPathOfGrowthBuffs();
        if (IsPlayerInGuild())
            FindBounties();
    }

    protected override void Created()
    {
        // Stages and tests have no server.
        if (Server.Alive())
            Listen(Server);

        // Before any screen, so that they find the new members.
        OnGuildDataUpdate += OnGuildDataUpdateHandler;
    }

    protected override void Started() => this.WhenHeroIsHere(HeroStep.Strength, () => this.CallAfter(JoinHero, 1.5f));

    protected override void Frame()
    {
        if (!playerReady || !IsPlayerInGuild())
            return;
        OnGuildControllerUpdate?.Invoke();
        SendStatistics();
    }

    internal static string Clan(string key, params ReadOnlySpan<object?> args) => ST.GetLocalizedString(LocalizationTable.Clan, key, args);

    /// <summary>A member's name, which is shown as it is and never acts as a tag.</summary>
    private static string NameOf(PublicPlayerDataSmall? member) => RichText.Literal(member?.PlayerName ?? "");

    internal void Listen(GameServerManager server)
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
        server.OnError += OnBoostRefused;
        server.OnGuildPlayerOnline += OnGuildPlayerOnline;
        server.OnGuildPlayerOffline += OnGuildPlayerOffline;
        server.OnGuildMemberRankUpdated += OnGuildMemberRankUpdated;
        Hub.playerLevelController.OnPlayerLevelUp += OnPlayerLevelUp;
        ListenToRaid(server);
    }

    private void JoinHero()
    {
        PayForGuild();
        // What the last game asked for, and did not get, is asked for anew.
        if (!IsPlayerInGuild())
            ST.SaveManager.playerAccountData.guildToPay = null;
        // One a start: a refusal does not say which it means.
        if (OpenBoosts is [var open, ..])
            AskForBoost(open);
        if (IsPlayerInGuild())
        {
            ApplyPathOfGrowthBuffs();
            FindBounties();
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
