using Protocol;

namespace Game;

/// <summary>Who belongs to the guild.</summary>
public partial class GuildLobbyPanelController : Component
{
    public GuildMemberListItemController memberListItemPrefab = null!;
    public Label membersText = null!;
    public Label leaderText = null!;
    public Label clanPowerText = null!;
    public Label clanDescriptionText = null!;
    public RectTransform membersContainer = null!;
    public RectTransform membersContainerParent = null!;
    public RectTransform[] icons = [];
    public RectTransform[] infoContainers = [];

    private static GameServerManager? Server => ST.GameServerManager;

    private static GuildController Guild => ST.GameplayManager.guildController;

    private EntranceOfFacts entrance = null!;

    protected override void Created() => entrance = new(infoContainers, membersContainerParent);

    protected override void Activated()
    {
        Guild.OnGuildMemberRoleUpdate += UpdateLobby;
        Server?.OnGuildPlayerJoin += OnJoin;
        Server?.OnGuildPlayerLeave += OnLeave;
        UpdateLobby();
        entrance.Play();
        foreach (var icon in icons)
            icon.TweenScale(1, 0.5).From(System.Numerics.Vector3.Zero).Ease(Ease.OutBack);
        leaderText.TweenText(leaderText.Text, 1);
        membersText.TweenText(membersText.Text, 1);
        clanPowerText.TweenText(clanPowerText.Text, 1);
    }

    protected override void Deactivated()
    {
        Guild.OnGuildMemberRoleUpdate -= UpdateLobby;
        Server?.OnGuildPlayerJoin -= OnJoin;
        Server?.OnGuildPlayerLeave -= OnLeave;
    }

    private void OnJoin(GuildPlayerJoinData data)
    {
        Guild.AddGuildMemberData(data.Player);
        UpdateLobby();
    }

    private void OnLeave(GuildPlayerLeaveData data)
    {
        Guild.RemoveGuildMemberData(data.PlayerId);
        UpdateLobby();
    }

    public void UpdateLobby()
    {
        if (Guild.GetPlayerGuildData() is not { } guild)
            return;
        leaderText.Text = RichText.Literal(guild.GuildMembers.Find(member => member.PlayerId == guild.GuildMasterId)?.PlayerName ?? "");
        membersText.Text = $"{Guild.GetGuildMemberCount()} / {guild.GuildMaxMemberCount}";
        clanPowerText.Text = $"<sprite name=heroPower> {ST.FormatNumber(guild.GuildTotalAttackPower)}";
        clanDescriptionText.Text = RichText.Literal(guild.GuildDescription ?? "");
        membersContainer.DestroyAllChildren();
        foreach (var member in Sort(Guild.GetGuildMembersList(), guild.GuildMasterId))
            memberListItemPrefab.Instantiate(membersContainer).SetPlayerData(member, false, false);
    }

    internal static IEnumerable<PublicPlayerDataSmall> Sort(List<PublicPlayerDataSmall> members, string masterId) => members
        .OrderByDescending(static m => m.IsOnline).ThenByDescending(m => m.PlayerId == masterId)
        .ThenByDescending(static m => m.PlayerLevel).ThenByDescending(static m => m.MaxAttackPower);
}

/// <summary>A guild's facts slide in, and the list of its members below them.</summary>
internal sealed class EntranceOfFacts(RectTransform[] facts, RectTransform members)
{
    private float[] heights = [.. facts.Select(static box => box.AnchoredPosition.Y)];
    private float listHeight = members.AnchoredPosition.Y;
    private bool isWide = Canvas.IsWide;

    public void Play()
    {
        // Another shape of the window has put them elsewhere.
        if (isWide != Canvas.IsWide)
            (heights, listHeight, isWide) = ([.. facts.Select(static box => box.AnchoredPosition.Y)], members.AnchoredPosition.Y, Canvas.IsWide);
        foreach (var (i, box) in facts.Index())
            box.TweenAnchoredY(heights[i], 0.35).From(-100);
        members.TweenAnchoredY(listHeight, 0.5).From(-50);
    }
}

/// <summary>A member of a guild.</summary>
public partial class GuildMemberListItemController : Component
{
    public Button inspectButton = null!;
    public Button? manageButton;
    public Image playerAvatarImage = null!;
    public Image leaderIcon = null!;
    public Image officerIcon = null!;
    public Label playerNameText = null!;
    public Label playerLevelText = null!;
    public Label playerOnlineText = null!;
    public Label playerAttackPower = null!;
    public Label playerContributions = null!;
    public CanvasGroup canvasGroup = null!;
    public SceneObject prestigeGroup = null!;
    public PrestigeRenderer prestigeRenderer = null!;

    [NotAuthored] public string playerId = "";

    private static GuildController Guild => ST.GameplayManager.guildController;

    private static bool IsManager => Guild.IsGuildLeader() || Guild.IsGuildOfficer();

    internal static string Presence(bool isOnline, DateTime lastLogin) =>
        isOnline ? $"<color=green>{ST.Text("online")}</color>" : $"{ST.Text("last_seen")} {ST.GetRelativeTime(lastLogin)}";

    public void SetPlayerData(PublicPlayerDataSmall playerData, bool ignoreCanvasGroup, bool readOnly)
    {
        playerId = playerData.PlayerId;
        bool isOwn = playerId == GuildController.OwnId, isOnline = playerData.IsOnline || isOwn;
        leaderIcon.Object.Active = playerData.Guild?.GuildRank == PlayerGuildRank.Master;
        officerIcon.Object.Active = playerData.Guild?.GuildRank == PlayerGuildRank.Officer;
        playerNameText.Text = RichText.Literal(playerData.PlayerName) + (playerData.AccountDisabled ? " (Ban)" : "");
        if (playerData.AccountDisabled)
            playerNameText.Color = Color.Red;
        playerLevelText.Text = ST.Text("level_x", playerData.PlayerLevel);
        playerOnlineText.Text = Presence(isOnline, playerData.LastLoginDate);
        playerOnlineText.Color = Color.White.WithAlpha(isOnline ? 1 : 0.75f);
        canvasGroup.Alpha = isOnline || ignoreCanvasGroup ? 1 : 0.4f;
        playerAvatarImage.Sprite = ST.UIManager.GetAvatarSprite((int)playerData.PlayerAvatarIndex);
        playerAttackPower.Text = $"<sprite name=heroPower> {ST.FormatNumber((long)playerData.MaxAttackPower)}";
        playerContributions.Text = playerData.Guild is { } guild ? $"<sprite name=\"ClanContribution\"> {ST.FormatNumber((long)guild.GuildContributedXp)}" : "";
        prestigeGroup.Active = playerData.PrestigeLevel is >= 0 and < Game.InspectPlayer.PrestigeTiers;
        if (prestigeGroup.Active)
            prestigeRenderer.SetUpPrestige(playerData.PrestigeLevel!.Value);
        inspectButton.Click.Clear();
        inspectButton.Click.Add(InspectPlayer);
        if (manageButton.OrNull() is not { } manage)
            return;
        manage.Click.Clear();
        manage.Click.Add(() => ManagePlayer(playerData));
        manage.Object.Active = !readOnly && !isOwn && IsManager;
    }

    public void InspectPlayer() => ST.UIManager.OpenPlayerInspect(playerId);

    public void ManagePlayer(PublicPlayerDataSmall playerData)
    {
        if (IsManager && ST.UIManager.activeGuildMenu.OrNull() is { } menu)
            menu.memberManagementPrefab.Instantiate(menu.frontOfFooter).SetPlayerData(playerData);
    }
}

/// <summary>Removes a member, or changes what he may do.</summary>
public partial class MemberManagementController : Component
{
    public GenericPopUpBehaviour popUp = null!;
    public GuildMemberListItemController memberDetails = null!;
    public Button kickButton = null!;

    /// <summary>What the line of a member has and this window does not need.</summary>
    public SceneObject[] disableParts = [];
    public SceneObject roleGroup = null!;
    public Toggle memberToggle = null!;
    public Toggle officerToggle = null!;

    private PublicPlayerDataSmall _viewingPlayerData = new();
    private SceneObject? RaycastBlocker;

    private static GameServerManager? Server => ST.GameServerManager;

    private static GuildController Guild => ST.GameplayManager.guildController;

    private PlayerGuildRank Rank => _viewingPlayerData.Guild?.GuildRank ?? PlayerGuildRank.Member;

    private string MemberName => RichText.Literal(_viewingPlayerData.PlayerName);

    protected override void Activated()
    {
        Server?.OnError += OnError;
        Server?.OnKickGuildMemberSuccess += OnKicked;
        Server?.OnUpdateGuildMemberRankSuccess += Unblock;
    }

    protected override void Deactivated()
    {
        Server?.OnError -= OnError;
        Server?.OnKickGuildMemberSuccess -= OnKicked;
        Server?.OnUpdateGuildMemberRankSuccess -= Unblock;
        Unblock();
    }

    public void SetPlayerData(PublicPlayerDataSmall playerData)
    {
        _viewingPlayerData = playerData;
        memberDetails.SetPlayerData(playerData, true, false);
        kickButton.Click.Clear();
        kickButton.Click.Add(KickPlayer);
        kickButton.Object.Active = Rank switch
        {
            PlayerGuildRank.Member => Guild.IsGuildLeader() || Guild.IsGuildOfficer(),
            PlayerGuildRank.Officer => Guild.IsGuildLeader(),
            _ => false,
        };
        roleGroup.Active = Guild.IsGuildLeader();
        ShowRank();
        memberToggle.Changed.Add(isOn => ChangeRank(isOn, PlayerGuildRank.Member));
        officerToggle.Changed.Add(isOn => ChangeRank(isOn, PlayerGuildRank.Officer));
        foreach (var part in disableParts)
            part.Active = false;
    }

    public void KickPlayer() => ST.UIManager.ShowGenericPopUp(
        GuildController.Clan("kick_member_popup_title"), GuildController.Clan("kick_member_popup_desc", MemberName),
        [
            new(ST.Text("no"), ButtonGenericTypes.Negative),
            new(ST.Text("yes"), ButtonGenericTypes.Positive, () => Server?.SendKickGuildMember(_viewingPlayerData.PlayerId)) { NeedsClick = true },
        ]);

    private void ShowRank()
    {
        memberToggle.SetSilently(Rank == PlayerGuildRank.Member);
        officerToggle.SetSilently(Rank == PlayerGuildRank.Officer);
    }

    private void ChangeRank(bool isOn, PlayerGuildRank rank)
    {
        if (!isOn || rank == Rank || RaycastBlocker.Alive())
            return;
        RaycastBlocker = ST.UIManager.ShowGenericLoading(null);
        Server?.SendGuildChangeMemberRank(_viewingPlayerData.PlayerId, rank);
    }

    private void Unblock()
    {
        RaycastBlocker.OrNull()?.Destroy();
        RaycastBlocker = null;
    }

    private void OnKicked()
    {
        ST.UIManager.ShowBasicPopUp(ST.Text("okay"), GuildController.Clan("success"), GuildController.Clan("kicked_member", MemberName));
        popUp.Close();
    }

    private void OnError(ErrorData data)
    {
        if (data.Code is not (ErrorPacketCode.KickGuildMemberError or ErrorPacketCode.UpdateGuildMemberRankError))
            return;
        bool isRank = data.Code == ErrorPacketCode.UpdateGuildMemberRankError;
        ST.UIManager.ShowBasicPopUp(ST.Text("okay"), ST.Text("error"), data.Message, isRank ? 400 : 350);
        if (!isRank)
            return;
        ShowRank();
        Unblock();
    }
}

/// <summary>Who wants to join, and whom the guild has asked.</summary>
public partial class GuildApplicationsController : Component
{
    public enum ViewType
    {
        Applications = 0,
        Invitations = 1,
    }

    private const float scrollRectHeightForApplications = 753, scrollRectHeightForInvitations = 605;

    public Sprite? tabSelectedSprite;
    public Sprite? tabUnselectedSprite;
    public RectTransform scrollRect = null!;
    public GenericPopUpBehaviour popUp = null!;
    public SearchPlayerResultItemController playerSearchItemPrefab = null!;
    public Button searchPlayersButton = null!;
    public Button applicationsTabButton = null!;
    public Button invitationsTabButton = null!;
    public SceneObject loadingIcon = null!;
    public Label pendingRequestsText = null!;
    public RectTransform resultsContainer = null!;

    [NotAuthored] public ViewType? currentViewType;

    private static GameServerManager? Server => ST.GameServerManager;

    private static GuildController Guild => ST.GameplayManager.guildController;

    protected override void Started()
    {
        applicationsTabButton.Click.Add(() => ChangeTab(ViewType.Applications));
        invitationsTabButton.Click.Add(() => ChangeTab(ViewType.Invitations));
        searchPlayersButton.Click.Add(static () =>
        {
            var menu = ST.UIManager.activeGuildMenu!;
            menu.searchPanel.Instantiate(menu.frontOfFooter).SetUpSearch(SearchController.SearchType.FindPlayersForGuildInvite);
        });
        ChangeTab(ViewType.Applications);
    }

    protected override void Deactivated() => StopListening();

    public void ChangeTab(ViewType viewType)
    {
        if (currentViewType == viewType)
            return;
        currentViewType = viewType;
        bool isApplications = viewType == ViewType.Applications;
        applicationsTabButton.Normal = isApplications ? tabSelectedSprite : tabUnselectedSprite;
        invitationsTabButton.Normal = isApplications ? tabUnselectedSprite : tabSelectedSprite;
        scrollRect.Height = isApplications ? scrollRectHeightForApplications : scrollRectHeightForInvitations;
        searchPlayersButton.Object.Active = !isApplications;
        pendingRequestsText.Text = "";
        StopListening();
        if (isApplications)
        {
            Server?.OnViewGuildJoinRequests += OnRequests;
            Guild.OnGuildApplicationCountUpdate += Refresh;
        }
        else
        {
            Server?.OnCancelGuildInviteSuccess += Refresh;
            Server?.OnGuildInviteSuccess += Refresh;
            Server?.OnGuildInvites += OnInvites;
            // Whoever has accepted is invited no more.
            Server?.OnGuildPlayerJoin += OnJoined;
        }
        Refresh();
    }

    private void Refresh()
    {
        loadingIcon.Active = true;
        resultsContainer.DestroyAllChildren();
        if (currentViewType == ViewType.Applications)
            Server?.SendViewGuildJoinRequests();
        else
            Server?.SendViewGuildInvites();
    }

    internal void OnRequests(GuildJoinRequestsData data) => Show(data.Requests, "requests", SearchController.SearchType.ApplicationsResults);

    private void OnInvites(GuildInvitesData data) =>
        Show([.. data.Invites.Select(static invite => invite.Player)], "invites", SearchController.SearchType.PendingInvite);

    private void OnJoined(GuildPlayerJoinData data) => Refresh();

    private void Show(List<PublicPlayerDataSmall> players, string what, SearchController.SearchType kind)
    {
        loadingIcon.Active = false;
        resultsContainer.DestroyAllChildren();
        pendingRequestsText.Text = players.Count == 0
            ? GuildController.Clan("no_pending_" + what)
            : GuildController.Clan("clan_pending_" + what, players.Count);
        foreach (var player in players)
            playerSearchItemPrefab.Instantiate(resultsContainer).SetPlayerData(player, kind);
    }

    private void StopListening()
    {
        Server?.OnViewGuildJoinRequests -= OnRequests;
        Guild.OnGuildApplicationCountUpdate -= Refresh;
        Server?.OnCancelGuildInviteSuccess -= Refresh;
        Server?.OnGuildInviteSuccess -= Refresh;
        Server?.OnGuildInvites -= OnInvites;
        Server?.OnGuildPlayerJoin -= OnJoined;
    }
}
