namespace Game;

/// <summary>The guild window. Members see the hub, the chat and the settings. Other players can join or create a guild.</summary>
public class GuildPanelController : Component
{
    private const int HubTab = 1;

    public CanvasGroup generalCanvasGroup = null!;
    public SceneObject loadingPanel = null!;

    /// <summary>Buttons for the exit, the hub, the chat and the settings, in this order.</summary>
    public NavigationTabButton[] navigationTabs = [];

    /// <summary>Contains the current page.</summary>
    public RectTransform behindFooter = null!;

    /// <summary>Contains the windows that the page opens.</summary>
    public RectTransform frontOfFooter = null!;
    public GuildJoinOrCreateController guildJoinOrCreatePanel = null!;
    public CreateGuildController createGuildPanel = null!;
    public SceneObject clanHubPanel = null!;
    public SceneObject clanChatPanel = null!;
    public SceneObject clanSettingsPanel = null!;
    public SearchController searchPanel = null!;
    public GuildApplicationsController applicationsPanel = null!;
    public MemberManagementController memberManagementPrefab = null!;

    [NotAuthored] public SceneObject? activePanel;

    /// <summary>Index of the open tab, or -1 if there is none.</summary>
    [NotAuthored] public int activeTabIndex = -1;

    private static GuildController Guild => ST.GameplayManager.guildController;

    private static GameServerManager? Server => ST.GameServerManager.OrNull();

    /// <summary>Not used by the game.</summary>
    public CanvasGroup GetCanvasGroup() => generalCanvasGroup;

    /// <summary>Not used by the game.</summary>
    public RectTransform GetFrontOfFooter() => frontOfFooter;

    /// <summary>Not used by the game.</summary>
    public RectTransform GetBehindFooter() => behindFooter;

    /// <summary>Not used by the game.</summary>
    public SearchController GetSearchPanelPrefab() => searchPanel;

    /// <summary>Not used by the game.</summary>
    public SceneObject? GetActivePanel() => activePanel;

    protected override void Activated()
    {
        ShowFooter(false);
        Guild.OnGuildDataUpdate.While(this, Refresh);
        Guild.OnGuildLevelUp.While(this, Refresh);
        Server?.OnGuildMenu.While(this, OnGuildMenu);
    }

    protected override void Deactivated() => ShowFooter(true);

    /// <summary>Shows or hides the default footer. The guild window has its own, which may be narrower.</summary>
    private static void ShowFooter(bool isShown) => ST.UIManager.OrNull()?.footer.OrNull()?.Get<CanvasGroup>()?.Alpha = isShown ? 1 : 0;

    protected override void FirstFrame() => Refresh();

    protected override void Frame() => ST.UIManager.TriggerCloseBottomPopUps();

    public CreateGuildController ShowCreateGuildPanel() => createGuildPanel.Instantiate(frontOfFooter);

    public SearchController ShowJoinGuildPanel()
    {
        var search = searchPanel.Instantiate(frontOfFooter);
        search.SetUpSearch(SearchController.SearchType.Guild);
        return search;
    }

    public GuildApplicationsController ShowApplicationsPanel() => applicationsPanel.Instantiate(frontOfFooter);

    public void ChangeTab(int i)
    {
        if (i == activeTabIndex)
            return;
        if (activeTabIndex != -1)
            navigationTabs[activeTabIndex].SetNotSelected(skipAnimation: false);
        navigationTabs[i].SetSelected(skipAnimation: false);
        activeTabIndex = i;
        // Reset the exit button first, because the new page may change it.
        UpdateExitButton(ST.Text("exit"), action: null);
        Show(i switch { HubTab => clanHubPanel, 2 => clanChatPanel, _ => clanSettingsPanel });
    }

    public void UpdateExitButton(string text, Action? action)
    {
        var exit = navigationTabs[0];
        exit.title.Text = text;
        exit.button.Click.Clear();
        exit.button.Click.Add(action ?? Close);
    }

    /// <summary>Shows or hides the header of the hub. The raid page needs its space.</summary>
    public void ShowHubHeader(bool active) => activePanel.OrNull()?.Get<GuildHubPanelController>()?.ShowHeader(active);

    public void Close()
    {
        // While this page slides in, the footer can't open another one. The tab would stay open, but empty.
        if (ST.UIManager.OrNull() is { uiHidden: false, footer: { inTransition: true } })
            return;
        ST.UIManager.footer.OrNull()?.BackFromClanPanel();
        generalCanvasGroup.Interactable = false;
        Object.Destroy();
    }

    private void OnGuildMenu(GuildData data) => ShowHub();

    /// <summary>
    /// Opens the hub, unless the player is already using a tab. A boost or a late answer must not interrupt what they are reading or writing.
    /// </summary>
    internal void ShowHub()
    {
        if (activeTabIndex == -1)
        {
            PrepareTabs();
            ChangeTab(HubTab);
        }
        loadingPanel.OrNull()?.Destroy();
    }

    private void Refresh()
    {
        if (Guild.IsPlayerInGuild())
        {
            if (activeTabIndex == -1)
                PrepareTabs();
            // The player may have been accepted while searching for a guild.
            frontOfFooter.Object.GetInChildren<SearchController>()?.CloseGuildSearch();
            Server?.SendGuildMenu();
            return;
        }
        activeTabIndex = -1;
        PrepareTabs();
        loadingPanel.OrNull()?.Destroy();
        Show(guildJoinOrCreatePanel.Object);
    }

    private void Show(SceneObject page)
    {
        activePanel.OrNull()?.Destroy();
        activePanel = page.Instantiate(behindFooter);
        activePanel.Get<GuildHubPanelController>()?.SetUp();
    }

    private void PrepareTabs()
    {
        UpdateExitButton(ST.Text("exit"), action: null);
        for (int i = HubTab; i < navigationTabs.Length; i++)
        {
            int index = i;
            var tab = navigationTabs[i];
            tab.button.Click.Clear();
            if (i != activeTabIndex)
                tab.SetNotSelected(skipAnimation: true);
            if (Guild.IsPlayerInGuild())
                tab.button.Click.Add(() => ChangeTab(index));
            else
                tab.SetLocked();
        }
    }
}
