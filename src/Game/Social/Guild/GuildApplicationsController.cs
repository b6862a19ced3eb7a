namespace Game;

/// <summary>Lists the players who have applied to the guild, and those who have been invited.</summary>
public class GuildApplicationsController : Component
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

    /// <summary>Not used by the code.</summary>
    public GenericPopUpBehaviour popUp = null!;
    public SearchPlayerResultItemController playerSearchItemPrefab = null!;
    public Button searchPlayersButton = null!;
    public Button applicationsTabButton = null!;
    public Button invitationsTabButton = null!;
    public SceneObject loadingIcon = null!;
    public Label pendingRequestsText = null!;
    public RectTransform resultsContainer = null!;

    [NotAuthored] public ViewType? currentViewType;

    private static GameServerManager? Server => ST.GameServerManager.OrNull();

    private static GuildController Guild => ST.GameplayManager.guildController;

    protected override void FirstFrame()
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
        Unsubscribe();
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
            // Players who have accepted an invitation disappear from the list.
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

    private void Show(List<PublicPlayerDataSmall> players, string keySuffix, SearchController.SearchType searchType)
    {
        loadingIcon.Active = false;
        resultsContainer.DestroyAllChildren();
        pendingRequestsText.Text = players.Count == 0
            ? GuildController.Clan("no_pending_" + keySuffix)
            : GuildController.Clan("clan_pending_" + keySuffix, players.Count);
        foreach (var player in players)
            playerSearchItemPrefab.Instantiate(resultsContainer).SetPlayerData(player, searchType);
    }

    private void Unsubscribe()
    {
        Server?.OnViewGuildJoinRequests -= OnRequests;
        Guild.OnGuildApplicationCountUpdate -= Refresh;
        Server?.OnCancelGuildInviteSuccess -= Refresh;
        Server?.OnGuildInviteSuccess -= Refresh;
        Server?.OnGuildInvites -= OnInvites;
        Server?.OnGuildPlayerJoin -= OnJoined;
    }
}
