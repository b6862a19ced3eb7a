namespace Game;

/// <summary>The guild's window: for members hub, chat and settings, for others the way into a guild.</summary>
public partial class GuildPanelController : Component
{
    private const int HubTab = 1;

    public CanvasGroup generalCanvasGroup = null!;
    public SceneObject loadingPanel = null!;

    /// <summary>Way out, hub, chat, settings.</summary>
    public NavigationTabButton[] navigationTabs = [];

    /// <summary>Where the page lies.</summary>
    public RectTransform behindFooter = null!;

    /// <summary>Where the page's windows lie.</summary>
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

    /// <summary>-1 before the first choice.</summary>
    [NotAuthored] public int activeTabIndex = -1;

    private static GuildController Guild => ST.GameplayManager.guildController;

    private static GameServerManager? Server => ST.GameServerManager;

    public CanvasGroup GetCanvasGroup() => generalCanvasGroup;

    public RectTransform GetFrontOfFooter() => frontOfFooter;

    public RectTransform GetBehindFooter() => behindFooter;

    public SearchController GetSearchPanelPrefab() => searchPanel;

    public SceneObject? GetActivePanel() => activePanel;

    protected override void Activated()
    {
        ST.UIManager.coveredByWindow.While(this);
        ShowFooter(false);
        Guild.OnGuildDataUpdate += Refresh;
        Server?.OnGuildMenu += OnGuildMenu;
    }

    protected override void Deactivated()
    {
        ShowFooter(true);
        Guild.OnGuildDataUpdate -= Refresh;
        Server?.OnGuildMenu -= OnGuildMenu;
    }

    /// <summary>This page has a bar of its own, which is narrower in a low window.</summary>
    private static void ShowFooter(bool isShown) => ST.UIManager.OrNull()?.footer.OrNull()?.Get<CanvasGroup>()?.Alpha = isShown ? 1 : 0;

    protected override void Started() => Refresh();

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
            navigationTabs[activeTabIndex].SetNotSelected(false);
        navigationTabs[i].SetSelected(false);
        activeTabIndex = i;
        // The way out first: a page may change it when it opens.
        UpdateExitButton(ST.Text("exit"), null);
        Show(i switch { HubTab => clanHubPanel, 2 => clanChatPanel, _ => clanSettingsPanel });
    }

    public void UpdateExitButton(string text, Action? action)
    {
        var exit = navigationTabs[0];
        exit.title.Text = text;
        exit.button.Click.Clear();
        exit.button.Click.Add(action ?? Close);
    }

    /// <summary>The raid's page needs the room.</summary>
    public void ShowHubHeader(bool active) => activePanel.OrNull()?.Get<GuildHubPanelController>()?.ShowHeader(active);

    public void Close()
    {
        ST.UIManager.footer.OrNull()?.BackFromClanPanel();
        generalCanvasGroup.Interactable = false;
        Object.Destroy();
    }

    private void OnGuildMenu(GuildData data) => ShowHub();

    /// <summary>Unless he is on a page already: a boost or a late answer must not take away what he reads or writes.</summary>
    internal void ShowHub()
    {
        if (activeTabIndex == -1)
        {
            PrepareTabs();
            ChangeTab(HubTab);
        }
        loadingPanel.OrNull()?.Destroy();
    }

    /// <summary>Joined, founded, left, or a boost has begun.</summary>
    private void Refresh()
    {
        if (Guild.IsPlayerInGuild())
        {
            if (activeTabIndex == -1)
                PrepareTabs();
            // Accepted while he was still looking for a guild.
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
    }

    private void PrepareTabs()
    {
        UpdateExitButton(ST.Text("exit"), null);
        for (int i = HubTab; i < navigationTabs.Length; i++)
        {
            int index = i;
            var tab = navigationTabs[i];
            tab.button.Click.Clear();
            if (i != activeTabIndex)
                tab.SetNotSelected(true);
            if (Guild.IsPlayerInGuild())
                tab.button.Click.Add(() => ChangeTab(index));
            else
                tab.SetLocked();
        }
    }
}
