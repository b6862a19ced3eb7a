namespace Game;

/// <summary>Searches for guilds to join, or for players to invite.</summary>
public class SearchController : Component
{
    public enum SearchType
    {
        Guild = 0,
        FindPlayersForGuildInvite = 1,

        // Not used by the game.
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

    private static GameServerManager? Server => ST.GameServerManager.OrNull();

    /// <summary>Sets the height of the list. Not needed in wide game windows, which have a separate place for it.</summary>
    public void FitResults()
    {
        if (!Canvas.IsWide)
            searchResultsRect.Height = searchType == SearchType.Guild ? searchGuildResultsRectSizeY : searchPlayerResultsRectSizeY;
    }

    public void SetUpSearch(SearchType type)
    {
        searchType = type;
        bool isGuild = type == SearchType.Guild;
        string keyPrefix = isGuild ? "clan" : "player";
        windowTitle.Text = GuildController.Clan(keyPrefix + "_search_title");
        searchTitle.Text = GuildController.Clan(keyPrefix + "_name_title");
        searchInputPlaceholderText.Text = ST.Text("tap_to_enter_text");
        ShowMessage(keyPrefix + "_search_msg");
        searchButton.Click.Add(Search);
        FitResults();
        languageDropdown.Object.Active = languageTitle.Active = isGuild;
        hideFullGuildsToggle.Object.Active = showSuggestedGuildsToggle.Object.Active = isGuild;
        loadingIcon.Active = false;
        if (isGuild)
        {
            languageDropdown.OnSelectedLanguageChange.While(this, OnLanguageChange);
            showSuggestedGuildsToggle.SetSilently(false);
            hideFullGuildsToggle.SetSilently(true);
            Send();
        }
        else
        {
            searchInput.Submitted.Clear();
            searchInput.Submitted.Add(_ => Search());
        }
        isReady = true;
    }

    /// <summary>Closes a search for guilds, because the player has joined one.</summary>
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

    private void Search() => Send(ShowWaiting);

    private void ShowWaiting(bool isWaiting)
    {
        loadingIcon.Active = isWaiting;
        searchButton.Interactable = !isWaiting;
        if (isWaiting)
            noResultsText.Object.Active = false;
        else
            // If the server has answered, its results replace this message immediately.
            Fail();
    }

    private void Send(Action<bool>? showWaiting = null)
    {
        if (searchType == SearchType.Guild)
            Server?.Ask<SearchGuildResultsData>(
                this,
                server => server.SendSearchGuild(
                    searchInput.Text, languageDropdown.selectedLanguage, hideFullGuildsToggle.IsOn, showSuggestedGuildsToggle.IsOn),
                OnSearchGuildResult, OnRefused, showWaiting);
        else
            Server?.Ask<SearchPlayerResultsData>(this, server => server.SendSearchPlayer(searchInput.Text), OnSearchPlayerResult, OnRefused, showWaiting);
    }

    private void ShowMessage(string key)
    {
        noResultsText.Object.Active = true;
        noResultsText.Text = GuildController.Clan(key);
    }

    private void OnAnswer()
    {
        searchResultsContainer.DestroyAllChildren();
        noResultsText.Object.Active = false;
    }

    internal void OnSearchGuildResult(SearchGuildResultsData data)
    {
        OnAnswer();
        if (data.Guilds.Count == 0)
            ShowMessage("no_clans_found");
        foreach (var guild in data.Guilds)
            guildSearchItemPrefab.Instantiate(searchResultsContainer).SetGuildData(guild);
    }

    private void OnSearchPlayerResult(SearchPlayerResultsData data)
    {
        OnAnswer();
        if (data.Players.Count == 0)
            ShowMessage("no_players_found");
        foreach (var player in data.Players)
            playerSearchItemPrefab.Instantiate(searchResultsContainer).SetPlayerData(player, searchType);
    }

    private void OnRefused(ErrorData error) => Fail();

    private void Fail()
    {
        OnAnswer();
        ShowMessage("no_result");
    }
}

/// <summary>Tells the player the result of an application to a guild.</summary>
internal static class GuildApplication
{
    public static void ShowSent()
    {
        var server = ST.GameServerManager;
        var message = ST.UIManager.ShowBasicPopUp(
            ST.Text("okay"), GuildController.Clan("application_sent"), GuildController.Clan("application_sent_msg"), 500);
        server?.OnJoinGuildSuccess += OnJoined;
        message.OnClose += () => server?.OnJoinGuildSuccess -= OnJoined;

        // Once the player has been accepted, the message is outdated.
        void OnJoined(GuildData guild) => message.Close();
    }

    public static void ShowRefused(ErrorData data) => ST.UIManager.ShowBasicPopUp(
        ST.Text("okay"), ST.Text("application_failed_title"), ST.Text("application_failed_info", data.Message), 450);
}
