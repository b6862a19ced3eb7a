namespace Game;

/// <summary>The window of the reward tracks, with a tab for each. The server decides which of them are available.</summary>
public class RewardTracksPanel : PlainWindow
{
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
        /// <summary>Key of the page's template. The server uses the same name for the feature.</summary>
        public string pageTemplateKey = "";
        public Color bgColor = Color.White;
        public Button button = null!;
        public SceneObject redBadge = null!;

        /// <summary>Shown while this tab is selected.</summary>
        public SceneObject selected = null!;
    }

    public OrderedDictionary<RewardTrackPanels, RewardTrackPanelSettings> pageSettings = [];
    public CanvasGroup canvasGroup = null!;
    public Image bg = null!;
    public Image loadingIcon = null!;
    public Label loadingText = null!;

    [NotAuthored] public SceneObject? activePanel;

    /// <summary>Tab whose page is open or loading, or null if there is none.</summary>
    [NotAuthored] public RewardTrackPanels? activeViewPanel;

    /// <summary>Tab to open once the server has confirmed that it is available.</summary>
    [NotAuthored] public RewardTrackPanels? requestedPanel;
    [NotAuthored] public bool callMade;

    protected override CanvasGroup Content => canvasGroup;

    protected override (float Seconds, float Size) Exit => (0, 1);

    protected override string CloseSound => "ButtonNegative";

    protected override void Created()
    {
        ST.UIManager.activeRewardTrackPanel = this;
        foreach (var (page, settings) in pageSettings)
        {
            settings.button.Click.Clear();
            settings.button.Click.Add(() => OnTabClicked(page));
        }
        this.WhenDayBegins(UpdateRedBadge);
    }

    protected override void Destroyed() => ST.UIManager.OrNull()?.activeRewardTrackPanel = null;

    private void OnTabClicked(RewardTrackPanels page)
    {
        if (activeViewPanel == page)
            return;
        RemovePage();
        ST.AudioManager.PlaySound("ButtonPositive");
        ST.UIManager.OpenRewardTracksPanel(page);
    }

    /// <summary>Asks the server whether a tab is available, and then opens it. Does nothing while another request is pending.</summary>
    public void ShowPanel(RewardTrackPanels panel)
    {
        if (callMade)
            return;
        requestedPanel = panel;
        // Set the color now. Otherwise the background would be bright white until the server answers.
        bg.Color = pageSettings[panel].bgColor;
        ST.GameServerManager.OrNull()?.Ask<GameFeaturesData>(
            this, static server => server.SendGetGameFeatures(), OnGetGameFeaturesData, OnError, isWaiting => callMade = isWaiting);
        loadingIcon.Object.Active = loadingText.Object.Active = true;
        loadingText.Text = ST.Text("loading");
        UpdateRedBadge();
    }

    public void OnGetGameFeaturesData(GameFeaturesData data)
    {
        if (requestedPanel is not { } requested)
            return;
        DeselectTab();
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
        loadingIcon.Object.Active = false;
        loadingText.Text = ST.Text("loading_failed");
    }

    /// <summary>Opens a tab without asking the server.</summary>
    public void ShowPanelActual(RewardTrackPanels panel)
    {
        loadingText.Object.Active = false;
        if (activeViewPanel == panel)
            return;
        DeselectTab();
        activeViewPanel = panel;
        RemovePage();
        var settings = pageSettings[panel];
        settings.selected.Active = true;
        loadingIcon.Object.Active = true;
        bg.Color = settings.bgColor;
        this.CallAfter(() => CreatePage(panel).Forget(), 0);
        ST.AudioManager.PlaySound("RewardTracksOpen");
        if (panel == RewardTrackPanels.HeroPass)
            ST.AudioManager.PlaySound("HeroPassOpen");
        UpdateRedBadge();
    }

    private async Task CreatePage(RewardTrackPanels panel)
    {
        if (await ST.UIManager.InstantiatePrefabExternal(pageSettings[panel].pageTemplateKey, Transform) is not { } page)
            return;
        // The player may have selected another tab in the meantime.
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

    private void DeselectTab()
    {
        if (activeViewPanel is { } panel)
            pageSettings[panel].selected.Active = false;
    }

    private void RemovePage()
    {
        activePanel.OrNull()?.DestroyNow();
        activePanel = null;
    }

    /// <summary>Refreshes the badges of all tabs. Calls within the same frame are combined.</summary>
    public void UpdateRedBadge() => this.OnceSoon(ShowBadges);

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
