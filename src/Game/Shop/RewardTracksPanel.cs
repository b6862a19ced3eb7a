namespace Game;

/// <summary>The reward tracks, one page each. The server decides which pages are open.</summary>
public partial class RewardTracksPanel : PlainWindow
{
    private const string BadgeCall = "TrackCall";

    public enum RewardTrackPanels
    {
        HeroPass = 0,
        GrowthFund = 1,
        WeeklyLoginPanel = 2,
        MonthlyLoginPanel = 3,
    }

    [Authored]
    public class RewardTrackPanelSettings
    {
        /// <summary>Template of the page, and its name among the server's features.</summary>
        public string pageTemplateKey = "";
        public Color bgColor = Color.White;
        public Button button = null!;
        public SceneObject redBadge = null!;

        /// <summary>Shown while the page is.</summary>
        public SceneObject selected = null!;
    }

    public OrderedDictionary<RewardTrackPanels, RewardTrackPanelSettings> pageSettings = [];
    public CanvasGroup canvasGroup = null!;
    public Image bg = null!;
    public Image loadingIcon = null!;
    public Label loadingText = null!;

    [NotAuthored] public SceneObject? activePanel;

    /// <summary>The page that is shown or comes.</summary>
    [NotAuthored] public RewardTrackPanels? activeViewPanel;

    /// <summary>Waits for the server.</summary>
    [NotAuthored] public RewardTrackPanels? requestedPanel;
    [NotAuthored] public bool callMade;

    protected override CanvasGroup Content => canvasGroup;

    protected override (float Seconds, float Size) Exit => (0, 1);

    protected override string CloseSound => "ButtonNegative";

    protected override void Created()
    {
        ST.UIManager.activeRewardTrackPanel = this;
        ST.UIManager.coveredByWindow.While(this);
        foreach (var (page, settings) in pageSettings)
        {
            settings.button.Click.Clear();
            settings.button.Click.Add(() => OnTabClicked(page));
        }
        this.WhenDayBegins(UpdateRedBadge);
        if (ST.GameServerManager.OrNull() is not { } server)
            return;
        server.OnGetGameFeaturesData += OnGetGameFeaturesData;
        server.OnError += OnError;
    }

    protected override void Deactivated()
    {
        if (ST.GameServerManager.OrNull() is { } server)
        {
            server.OnGetGameFeaturesData -= OnGetGameFeaturesData;
            server.OnError -= OnError;
        }
        if (ST.UIManager.OrNull() is not { } ui)
            return;
        ui.activeRewardTrackPanel = null;
        ui.MainMenuView.OrNull()?.RefreshSpecificBadge(MenuButtonType.Rewards);
    }

    private void OnTabClicked(RewardTrackPanels page)
    {
        if (activeViewPanel == page)
            return;
        RemovePage();
        ST.AudioManager.PlaySound("ButtonPositive");
        ST.UIManager.OpenRewardTracksPanel(page);
    }

    /// <summary>Asks the server first. One page at a time.</summary>
    public void ShowPanel(RewardTrackPanels panel)
    {
        if (callMade)
            return;
        callMade = true;
        requestedPanel = panel;
        // It waits for the answer in the page's own light: without a colour the ground is a glaring white.
        bg.Color = pageSettings[panel].bgColor;
        ST.GameServerManager.OrNull()?.SendGetGameFeatures();
        loadingIcon.Object.Active = loadingText.Object.Active = true;
        loadingText.Text = ST.Text("loading");
        UpdateRedBadge();
    }

    public void OnGetGameFeaturesData(GameFeaturesData data)
    {
        if (!this.Alive() || requestedPanel is not { } requested)
            return;
        callMade = false;
        Unmark();
        activeViewPanel = null;
        loadingIcon.Object.Active = false;
        RemovePage();
        switch (data.Features.GetValueOrDefault(pageSettings[requested].pageTemplateKey))
        {
            case true:
                ShowPanelActual(requested);
                requestedPanel = null;
                break;
            case false:
                loadingText.Text = ST.Text("feature_not_available");
                break;
            default:
                loadingText.Text = ST.Text("loading_failed");
                break;
        }
    }

    public void OnError(ErrorData error)
    {
        if (!this.Alive())
            return;
        callMade = false;
        if (error.Code != ErrorPacketCode.GameFeaturesError)
            return;
        loadingIcon.Object.Active = false;
        loadingText.Text = ST.Text("loading_failed");
    }

    /// <summary>The page is open.</summary>
    public void ShowPanelActual(RewardTrackPanels panel)
    {
        loadingText.Object.Active = false;
        if (activeViewPanel == panel)
            return;
        Unmark();
        activeViewPanel = panel;
        RemovePage();
        var settings = pageSettings[panel];
        settings.selected.Active = true;
        loadingIcon.Object.Active = true;
        bg.Color = settings.bgColor;
        this.CallAfter(() => MakePage(panel).Forget(), 0, isTimeScaleDependent: false);
        ST.AudioManager.PlaySound("RewardTracksOpen");
        if (panel == RewardTrackPanels.HeroPass)
            ST.AudioManager.PlaySound("HeroPassOpen");
        UpdateRedBadge();
    }

    private async Task MakePage(RewardTrackPanels panel)
    {
        if (await ST.UIManager.InstantiatePrefabExternal(pageSettings[panel].pageTemplateKey, Transform) is not { } page)
            return;
        // Another page may have been chosen meanwhile.
        if (!this.Alive() || activeViewPanel != panel || activePanel.Alive())
        {
            page.DestroyNow();
            return;
        }
        activePanel = page;
        page.Active = true;
        page.Transform.SiblingIndex = 1;
        loadingIcon.Object.Active = false;
    }

    private void Unmark()
    {
        if (activeViewPanel is { } shown)
            pageSettings[shown].selected.Active = false;
    }

    private void RemovePage()
    {
        activePanel.OrNull()?.DestroyNow();
        activePanel = null;
    }

    /// <summary>All wishes of a frame cause one look.</summary>
    public void UpdateRedBadge() => this.OnceSoon(BadgeCall, ShowBadges);

    private void ShowBadges()
    {
        var shop = ST.SaveManager.playerAccountData.shopData;
        foreach (var (page, settings) in pageSettings)
            settings.redBadge.Active = page switch
            {
                RewardTrackPanels.HeroPass => shop.heroPass.AnyRewardAvailable(),
                RewardTrackPanels.GrowthFund => shop.growthFund.AnyRewardAvailable(),
                RewardTrackPanels.WeeklyLoginPanel => shop.signinTrackers.weekly.AnyRewardAvailable(),
                RewardTrackPanels.MonthlyLoginPanel => shop.signinTrackers.monthly.AnyRewardAvailable(),
                _ => false,
            };
    }
}
