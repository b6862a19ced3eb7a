using System.Numerics;
using Protocol;

namespace Game;

/// <summary>Finds guilds to join, or players to invite.</summary>
public partial class SearchController : Component
{
    public enum SearchType
    {
        Guild = 0,
        FindPlayersForGuildInvite = 1,
        FindPlayersForInviteToParty = 2,
        FindPlayersForAddFriend = 3,
        ApplicationsResults = 4,
        PendingInvite = 5,
    }

    private const float searchGuildResultsRectSizeY = 810, searchPlayerResultsRectSizeY = 988;

    public GenericPopUpBehaviour popUp = null!;
    public SearchPlayerResultItemController playerSearchItemPrefab = null!;
    public SearchGuildResultItemController guildSearchItemPrefab = null!;
    public LanguageDropdownController languageDropdown = null!;
    public SceneObject loadingIcon = null!;
    public SceneObject languageTitle = null!;
    public Label windowTitle = null!;
    public Label searchTitle = null!;
    public Label searchInputPlaceholderText = null!;
    public Label noResultsText = null!;
    public TextInput searchInput = null!;
    public RectTransform searchResultsContainer = null!;
    public RectTransform searchResultsRect = null!;
    public Button searchButton = null!;
    public Toggle hideFullGuildsToggle = null!;
    public Toggle showSuggestedGuildsToggle = null!;

    [NotAuthored] public bool isReady;
    [NotAuthored] public SearchType searchType;

    private static GameServerManager? Server => ST.GameServerManager;

    protected override void Deactivated()
    {
        Server?.OnError -= OnError;
        Server?.OnSearchGuildResult -= OnSearchGuildResult;
        Server?.OnSearchPlayerResult -= OnSearchPlayerResult;
        languageDropdown.OnSelectedLanguageChange -= OnLanguageChange;
    }

    public void SetUpSearch(SearchType type)
    {
        searchType = type;
        bool isGuild = type == SearchType.Guild;
        string what = isGuild ? "clan" : "player";
        Server?.OnError += OnError;
        windowTitle.Text = GuildController.Clan(what + "_search_title");
        searchTitle.Text = GuildController.Clan(what + "_name_title");
        searchInputPlaceholderText.Text = ST.Text("tap_to_enter_text");
        Say(what + "_search_msg");
        searchButton.Click.Add(Search);
        // In a wide window they have its other half.
        if (!Canvas.IsWide)
            searchResultsRect.Height = isGuild ? searchGuildResultsRectSizeY : searchPlayerResultsRectSizeY;
        languageDropdown.Object.Active = languageTitle.Active = isGuild;
        hideFullGuildsToggle.Object.Active = showSuggestedGuildsToggle.Object.Active = isGuild;
        loadingIcon.Active = false;
        if (isGuild)
        {
            Server?.OnSearchGuildResult += OnSearchGuildResult;
            languageDropdown.OnSelectedLanguageChange += OnLanguageChange;
            showSuggestedGuildsToggle.SetSilently(false);
            hideFullGuildsToggle.SetSilently(true);
            Send();
        }
        else
        {
            Server?.OnSearchPlayerResult += OnSearchPlayerResult;
            searchInput.Submitted.Clear();
            searchInput.Submitted.Add(_ => Search());
        }
        isReady = true;
    }

    /// <summary>The player has a guild now.</summary>
    internal void CloseGuildSearch()
    {
        if (searchType == SearchType.Guild)
            popUp.Close();
    }

    private void OnLanguageChange()
    {
        if (isReady)
            Send();
    }

    private void Search()
    {
        noResultsText.Object.Active = false;
        loadingIcon.Active = true;
        searchButton.Interactable = false;
        Send();
    }

    private void Send()
    {
        if (searchType == SearchType.Guild)
            Server?.SendSearchGuild(searchInput.Text, languageDropdown.selectedLanguage, hideFullGuildsToggle.IsOn, showSuggestedGuildsToggle.IsOn);
        else
            Server?.SendSearchPlayer(searchInput.Text);
    }

    private void Say(string key)
    {
        noResultsText.Object.Active = true;
        noResultsText.Text = GuildController.Clan(key);
    }

    private void Answered()
    {
        loadingIcon.Active = false;
        searchButton.Interactable = true;
        searchResultsContainer.DestroyAllChildren();
        noResultsText.Object.Active = false;
    }

    internal void OnSearchGuildResult(SearchGuildResultsData data)
    {
        Answered();
        if (data.Guilds.Count == 0)
            Say("no_clans_found");
        foreach (var guild in data.Guilds)
            guildSearchItemPrefab.Instantiate(searchResultsContainer).SetGuildData(guild);
    }

    private void OnSearchPlayerResult(SearchPlayerResultsData data)
    {
        Answered();
        if (data.Players.Count == 0)
            Say("no_players_found");
        foreach (var player in data.Players)
            playerSearchItemPrefab.Instantiate(searchResultsContainer).SetPlayerData(player, searchType);
    }

    private void OnError(ErrorData data)
    {
        if (data.Code != (searchType == SearchType.Guild ? ErrorPacketCode.SearchGuildError : ErrorPacketCode.SearchPlayerError))
            return;
        Answered();
        Say("no_result");
    }
}

/// <summary>A guild that was found.</summary>
public partial class SearchGuildResultItemController : Component
{
    public Button inspectButton = null!;
    public Button applyButton = null!;
    public Label guildNameText = null!;
    public Label guildLevelText = null!;
    public Label guildLeaderNameText = null!;
    public Label guildMemberCountText = null!;
    public Label guildLanguageText = null!;
    public Label applyButtonText = null!;
    public Label clanPowerText = null!;
    public Label requiredPowerText = null!;
    public Image guildLeaderAvatarImage = null!;
    public GuildEmblemController guildEmblem = null!;
    public SceneObject boostedGuild = null!;

    /// <summary>Into the room of the missing button.</summary>
    private const float RoomOfApply = 50;

    [NotAuthored] public string guildId = "";

    private static GameServerManager? Server => ST.GameServerManager;

    protected override void Deactivated() => StopListening();

    public void SetGuildData(PublicGuildDataSmall guildData)
    {
        guildId = guildData.GuildId;
        guildNameText.Text = RichText.Literal($"{guildData.GuildName} [{guildData.GuildAbbreviation}]");
        guildLevelText.Text = ST.Text("level_x", guildData.GuildLevel);
        var language = ST.UIManager.languagePresentationData.GetLanguagePresentation(guildData.GuildLanguage);
        guildLanguageText.Text = $"<sprite name=\"{language.textIconTag}\"> {language.languageTitle}";
        guildLeaderNameText.Text = RichText.Literal(guildData.GuildMaster.PlayerName);
        guildLeaderAvatarImage.Sprite = ST.UIManager.GetAvatarSprite((int)guildData.GuildMaster.PlayerAvatarIndex);
        bool hasRoom = guildData.GuildMemberCount < guildData.GuildMaxMemberCount;
        guildMemberCountText.Text = $"<color={(hasRoom ? "white" : "red")}>{guildData.GuildMemberCount} / {guildData.GuildMaxMemberCount}</color>";
        clanPowerText.Text = $"<sprite name=heroPower> {ST.FormatNumber(guildData.GuildTotalAttackPower)}";

        uint required = guildData.GuildMinimumAttackPowerToApply;
        bool isStrong = ST.SaveManager.playerAccountData.maxHeroPower >= required;
        requiredPowerText.Object.Active = required > 1;
        requiredPowerText.Text = "<sprite name=heroPower> " + GuildController.Clan("power_required", ST.FormatNumber((long)required));
        requiredPowerText.Color = isStrong ? Color.White : Color.Red;

        guildEmblem.SetEmblem((int)guildData.GuildEmblemIndex);
        guildEmblem.SetIcon((int)guildData.GuildIconIndex);
        boostedGuild.Active = guildData.GuildBoostEndDate > ZavikTimeManager.ServerTime;
        inspectButton.Click.Clear();
        inspectButton.Click.Add(() => ST.UIManager.OpenGuildInspect(guildId));
        applyButton.Click.Clear();
        applyButton.Click.Add(Apply);
        applyButtonText.Text = GuildController.Clan("apply_to_clan");
        applyButton.Object.Active = !ST.GameplayManager.guildController.IsPlayerInGuild() && hasRoom && isStrong;
        if (!applyButton.Object.Active)
            inspectButton.Rect.AnchoredPosition += new Vector2(RoomOfApply, 0);
    }

    private void Apply()
    {
        Server?.OnGuildJoinRequestSuccess += OnSuccess;
        Server?.OnError += OnError;
        Server?.SendGuildApplication(guildId);
        applyButton.Interactable = false;
        applyButtonText.Text = GuildController.Clan("applied_to_clan");
    }

    private void StopListening()
    {
        Server?.OnGuildJoinRequestSuccess -= OnSuccess;
        Server?.OnError -= OnError;
    }

    private void OnSuccess()
    {
        StopListening();
        GuildApplication.ShowSent();
    }

    private void OnError(ErrorData data)
    {
        if (data.Code != ErrorPacketCode.SendGuildJoinRequestError)
            return;
        StopListening();
        applyButton.Interactable = true;
        applyButtonText.Text = GuildController.Clan("apply_to_clan");
        GuildApplication.ShowRefused(data);
    }
}

/// <summary>What the player hears of his application.</summary>
internal static class GuildApplication
{
    public static void ShowSent()
    {
        var server = ST.GameServerManager;
        var message = ST.UIManager.ShowBasicPopUp(
            ST.Text("okay"), GuildController.Clan("application_sent"), GuildController.Clan("application_sent_msg"), 500);
        server?.OnJoinGuildSuccess += Answered;
        message.OnClose += () => server?.OnJoinGuildSuccess -= Answered;

        // Accepted, it has nothing left to say.
        void Answered(GuildData guild) => message.Close();
    }

    public static void ShowRefused(ErrorData data) => ST.UIManager.ShowBasicPopUp(
        ST.Text("okay"), "Application Error!", "An error occurred while sending your application. Please try again later.<br><br>Error: " + data.Message, 450);
}

/// <summary>A player who was found, has applied, or was invited.</summary>
public partial class SearchPlayerResultItemController : Component
{
    public Button inspectButton = null!;
    public Button applyButton = null!;
    public Button rejectButton = null!;
    public Label playerNameText = null!;
    public Label playerLevelText = null!;
    public Label playerOnlineText = null!;
    public Label applyButtonText = null!;
    public Image applyButtonIcon = null!;
    public Image playerAvatarImage = null!;

    /// <summary>Where a player is accepted: beside the button that rejects him.</summary>
    public Vector2 applyButtonPositionOnApplicationView = new(-95.4f, 8.3f);
    public Vector2 applyButtonRectOnApplicationView = new(153, 211.44f);

    /// <summary>Into the room of a missing button.</summary>
    private const float RoomOfAccept = 75;

    [NotAuthored] public string playerId = "";

    private string name = "";

    private static GameServerManager? Server => ST.GameServerManager;

    private static GuildController Guild => ST.GameplayManager.guildController;

    protected override void Deactivated() => StopListening();

    public void SetPlayerData(PublicPlayerDataSmall playerData, SearchController.SearchType searchType)
    {
        playerId = playerData.PlayerId;
        name = RichText.Literal(playerData.PlayerName);
        playerNameText.Text = name;
        playerLevelText.Text = ST.Text("level_x", playerData.PlayerLevel);
        playerOnlineText.Text = GuildMemberListItemController.Presence(playerData.IsOnline, playerData.LastLoginDate);
        playerAvatarImage.Sprite = ST.UIManager.GetAvatarSprite((int)playerData.PlayerAvatarIndex);
        inspectButton.Click.Clear();
        inspectButton.Click.Add(() => ST.UIManager.OpenPlayerInspect(playerId));
        applyButton.Click.Clear();
        rejectButton.Click.Clear();
        bool isApplication = searchType == SearchController.SearchType.ApplicationsResults, isInvited = searchType == SearchController.SearchType.PendingInvite;
        applyButton.Object.Active = !isInvited;
        rejectButton.Object.Active = isApplication || isInvited;
        applyButtonIcon.Object.Active = isApplication;
        applyButtonText.Object.Active = !isApplication;
        if (isApplication)
        {
            (applyButton.Rect.AnchoredPosition, applyButton.Rect.Size) = (applyButtonPositionOnApplicationView, applyButtonRectOnApplicationView);
            applyButton.Click.Add(AcceptApplication);
            rejectButton.Click.Add(RejectApplication);
        }
        else if (isInvited)
        {
            rejectButton.Rect.AnchoredPosition += new Vector2(RoomOfAccept, 0);
            inspectButton.Rect.AnchoredPosition += new Vector2(RoomOfAccept, 0);
            rejectButton.Click.Add(CancelInvitation);
        }
        else
            ShowInvitation(playerData);
    }

    private void ShowInvitation(PublicPlayerDataSmall player)
    {
        bool isMember = Guild.IsMemberExists(playerId), isElsewhere = !string.IsNullOrEmpty(player.Guild?.GuildId);
        applyButtonText.Text = isMember ? GuildController.Clan("already_a_member")
            : isElsewhere ? GuildController.Clan("already_in_a_clan") : GuildController.Clan("invite");
        applyButton.Interactable = !isMember && !isElsewhere;
        applyButton.Click.Add(Invite);
    }

    private void Invite()
    {
        Server?.OnError += OnError;
        Server?.SendGuildInvite(playerId);
        applyButton.Interactable = false;
        applyButtonText.Text = ST.Text("invited");
    }

    private void AcceptApplication()
    {
        applyButton.Interactable = rejectButton.Interactable = false;
        Server?.OnGuildInviteSuccess += OnAccepted;
        Server?.OnError += OnError;
        Server?.SendGuildInvite(playerId);
    }

    private void RejectApplication()
    {
        applyButton.Interactable = rejectButton.Interactable = false;
        Server?.OnRejectGuildJoinRequestSuccess += OnRejected;
        Server?.SendRejectApplication(playerId);
    }

    private void CancelInvitation()
    {
        rejectButton.Interactable = false;
        Server?.OnCancelGuildInviteSuccess += OnCancelled;
        Server?.SendCancelGuildInvite(playerId);
    }

    private void OnAccepted() => Finish("application_accepted", true);

    private void OnRejected() => Finish("application_rejected", true);

    private void OnCancelled() => Finish("invite_cancelled", false);

    private void Finish(string key, bool wasApplication)
    {
        StopListening();
        ST.UIManager.ShowBasicPopUp(ST.Text("okay"), GuildController.Clan(key), GuildController.Clan(key + "_msg", name), 450);
        if (wasApplication)
            Guild.GuildApplicationCountDrop();
        Object.Destroy();
    }

    private void OnError(ErrorData data)
    {
        if (data.Code != ErrorPacketCode.GuildInviteError)
            return;
        Server?.OnError -= OnError;
        Server?.OnGuildInviteSuccess -= OnAccepted;
        ST.UIManager.ShowBasicPopUp(ST.Text("okay"), ST.Text("error"), data.Message, 400);
        applyButton.Interactable = true;
    }

    private void StopListening()
    {
        Server?.OnError -= OnError;
        Server?.OnGuildInviteSuccess -= OnAccepted;
        Server?.OnRejectGuildJoinRequestSuccess -= OnRejected;
        Server?.OnCancelGuildInviteSuccess -= OnCancelled;
    }
}
