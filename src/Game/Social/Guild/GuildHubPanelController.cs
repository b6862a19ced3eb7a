using System.Numerics;

namespace Game;

/// <summary>The guild's main page. Shows the state of the guild, and leads to the pages for members, contributions, growth, shop and raid.</summary>
public class GuildHubPanelController : Component
{
    public enum HubTab
    {
        Default = 0,
        Lobby = 1,
        Contributions = 2,
        PathOfGrowth = 3,
        GuildShop = 4,
        GuildRaid = 5,
    }

    /// <summary>Colors of a tab's background and glow.</summary>
    public sealed class TabBgColor
    {
        public Color bg = Color.White;
        public Color glow = Color.White;
    }

    /// <summary>Maximum distance that clouds drift to each side, and the minimum and maximum number of seconds they need for it.</summary>
    private const float MaxDrift = 125, MinDriftSeconds = 8, MaxDriftSeconds = 20;
    private const float InitialCloudScale = 2.15f;

    private static readonly Color activeColor = new(0, 1, 0.5f), inactiveColor = new(1, 0.5f, 0.5f);

    public CanvasGroup canvasGroup = null!;
    public Graphic hubBackground = null!;
    public Label membersTextAboveLobby = null!;
    public Label levelTextAbovePathOfGrowth = null!;
    public Label currencyTextAboveGuildShop = null!;
    public Label infoTextAboveGuildRaid = null!;
    public Label activeTextAboveGuildRaid = null!;
    public SceneObject contributionsRedDot = null!;
    public SceneObject raidRedDot = null!;
    public SceneObject applicationsRedDot = null!;

    /// <summary>Pages by tab. Tabs without a page can't be opened.</summary>
    public Dictionary<HubTab, SceneObject> tabGroups = [];
    public Dictionary<HubTab, Button> tabButtons = [];

    public Image bg = null!;
    public Image[] glow = [];
    public TabBgColor hubDefault = new();
    public TabBgColor hubLobby = new();
    public TabBgColor hubContributions = new();
    public TabBgColor hubPathOfGrowth = new();
    public TabBgColor hubGuildShop = new();
    public TabBgColor hubGuildRaid = new();
    public RectTransform[] upAndDownClouds = [];
    public RectTransform[] leftAndRightClouds = [];

    public SceneObject headerGroup = null!;
    public GuildEmblemController emblemController = null!;
    public Label guildNameText = null!;
    public Label guildLevelText = null!;
    public Label guildLanguageText = null!;
    public Label guildXpText = null!;
    public Slider guildXpSlider = null!;
    public Button guildHistoryButton = null!;
    public Button guildPowerLeaderboardButton = null!;
    public Button applicationsButton = null!;
    public Button guildBoostButton = null!;
    public Button guildBoostPromoButton = null!;
    public SceneObject guildBoostEffect = null!;

    [NotAuthored] public HubTab? activeTab;

    /// <summary>Whether information about the raid has been received since the default tab was last opened.</summary>
    [NotAuthored] public bool loadedRaidInfo;

    private readonly Dictionary<RectTransform, Vector2> cloudPositions = [];
    private float updateTimer;

    private static GuildController Guild => ST.GameplayManager.guildController;

    private static GameServerManager? Server => ST.GameServerManager.OrNull();

    private static GuildPanelController? Menu => ST.UIManager.activeGuildMenu.OrNull();

    public Vector3 GetXpBar() => UIManager.CenterOf(guildXpSlider.Rect);

    public void ShowHeader(bool active) => headerGroup.Active = active;

    protected override void Created()
    {
        foreach (var group in tabGroups.Values)
            group.Active = false;
        foreach (var (tab, button) in tabButtons)
            button.Click.Add(() => ChangeTab(tab));
        guildBoostPromoButton.Click.Add(static () => ST.UIManager.ShowClanBoostPromotion());
        guildPowerLeaderboardButton.Click.Add(static () => ST.UIManager.OpenLeaderboard(LeaderboardDataFactory.guildAttackPowerData));
        guildHistoryButton.Click.Add(RequestHistory);
        guildBoostButton.Click.Add(ShowBoostTime);
        foreach (var cloud in upAndDownClouds.Concat(leftAndRightClouds))
            cloudPositions[cloud] = cloud.AnchoredPosition;
    }

    protected override void Activated()
    {
        Guild.OnGuildDataUpdate.While(this, UpdateInfo);
        Guild.OnGuildRaidInfoReceived.While(this, OnRaidInfo);
        Guild.OnGuildApplicationCountUpdate.While(this, UpdateApplications);
        Server?.OnGuildProgressUpdate.While(this, OnProgress);
        Server?.OnViewGuildContribution.While(this, OnContributions);
        Server?.OnServerTime.While(this, OnServerTime);
        Server?.OnGuildRaidCompleted.While(this, OnRaidCompleted);
        ST.CurrencyManager.OnCurrencyChange.While(this, OnCurrency);
    }

    /// <summary>
    /// Fills the page and opens its default tab. Call this once, right after creating the page. Otherwise the player would first see it empty.
    /// </summary>
    public void SetUp()
    {
        if (!Guild.IsPlayerInGuild())
        {
            canvasGroup.Alpha = 0;
            return;
        }
        UpdateInfo();
        applicationsButton.Click.Add(OpenApplications);
        UpdateApplications();
        ChangeTab(HubTab.Default);
    }

    protected override void Frame()
    {
        updateTimer += Time.Step;
        if (updateTimer < 1)
            return;
        updateTimer = 0;
        UpdateInfo();
    }

    public void OpenApplications() => Menu?.ShowApplicationsPanel();

    public void UpdateInfo()
    {
        if (Guild.GetPlayerGuildData() is not { } guild)
            return;
        emblemController.SetEmblem((int)guild.GuildEmblemIndex);
        emblemController.SetIcon((int)guild.GuildIconIndex);
        guildNameText.Text = RichText.Literal($"{guild.GuildName} [{guild.GuildAbbreviation}]");
        ShowLevel(guild.GuildProgress, guildLevelText, guildXpText, guildXpSlider);
        levelTextAbovePathOfGrowth.Text = ST.Text("level_x", Math.Min(guild.GuildProgress.Level, GameProgressConfig.GuildSettings.maxGuildLevel));
        applicationsButton.Object.Active = Guild.IsGuildLeader() || Guild.IsGuildOfficer();
        bool isBoosted = Guild.IsGuildBoostActive();
        guildBoostButton.Object.Active = guildBoostEffect.Active = isBoosted;
        guildBoostPromoButton.Object.Active = !isBoosted;
        guildLanguageText.Text = ST.UIManager.languagePresentationData.GetLanguageTitleWithFlag(guild.GuildLanguage);
        membersTextAboveLobby.Text = GuildController.Clan("members_x_of_y", Guild.GetGuildMemberCount(), guild.GuildMaxMemberCount);
        ShowBonds();
        UpdateRaid();
    }

    private void OnCurrency(CurrencyType changed, long before, long now)
    {
        if (changed == CurrencyType.ClanBond)
            ShowBonds();
    }

    private void ShowBonds() => currencyTextAboveGuildShop.Text =
        $"<sprite name={ST.CurrencyManager.GetCurrencyTag(CurrencyType.ClanBond)}> {ST.FormatNumber(ST.CurrencyManager.GetAmount(CurrencyType.ClanBond))}";

    /// <summary>Shows a guild's level and experience in the given labels and slider.</summary>
    internal static void ShowLevel(GuildProgressData progress, Label level, Label xp, Slider bar)
    {
        bool isHighest = progress.Level >= GameProgressConfig.GuildSettings.maxGuildLevel;
        level.Text = isHighest ? ST.Text("max") : ST.Text("level_x", progress.Level);
        xp.Text = isHighest
            ? ""
            : string.Create(TextCulture.Current, $"{progress.Xp} / {progress.XpLimit} ({progress.Xp / (double)Math.Max(1, progress.XpLimit) * 100:F1}%)");
        bar.Max = Math.Max(1, progress.XpLimit);
        bar.Value = isHighest ? bar.Max : progress.Xp;
    }

    private void UpdateRaid()
    {
        var info = Guild.GetActiveRaidInfo();
        if (!loadedRaidInfo)
        {
            (activeTextAboveGuildRaid.Text, infoTextAboveGuildRaid.Text) = ("", ST.Text("loading"));
            raidRedDot.Active = false;
        }
        else if (info.IsRaidExistOrExpired)
        {
            activeTextAboveGuildRaid.Text = ST.Text("not_started");
            activeTextAboveGuildRaid.Color = inactiveColor;
            infoTextAboveGuildRaid.Text = GuildController.Clan("waiting_for_raid");
            raidRedDot.Active = Guild.IsGuildLeader();
        }
        else
        {
            var raid = info.RaidStatus!;
            bool isWon = raid.Boss.Hp < 1;
            activeTextAboveGuildRaid.Text = ST.Text(isWon ? "boss_defeated_game_mode" : "started");
            activeTextAboveGuildRaid.Color = activeColor;
            infoTextAboveGuildRaid.Text = RefreshIn();
            raidRedDot.Active = !isWon && GuildController.OwnId is { } own && !raid.PlayerStats.ContainsKey(own);
        }
    }

    /// <summary>Returns a text with the time until the next day (server time).</summary>
    internal static string RefreshIn()
    {
        var now = ZavikTimeManager.ServerTime;
        return ST.Text("refresh_in", ST.FormatSeconds((int)(now.Date.AddDays(1) - now).TotalSeconds));
    }

    public void ChangeTab(HubTab tab)
    {
        if (activeTab == tab || !tabGroups.TryGetValue(tab, out var group))
            return;
        if (activeTab is { } previousTab)
            tabGroups[previousTab].Active = false;
        activeTab = tab;
        group.Active = true;
        ShowColors(tab);
        if (tab != HubTab.Default)
        {
            Menu?.UpdateExitButton(ST.Text("back"), () => ChangeTab(HubTab.Default));
            return;
        }
        Menu?.UpdateExitButton(ST.Text("exit"), action: null);
        AnimateIn();
        loadedRaidInfo = false;
        RequestDailyData();
    }

    private void RequestDailyData()
    {
        Server?.SendViewGuildContribution();
        Server?.SendViewGuildRaidInfo();
    }

    /// <summary>Requests the new day's raid and contributions. The other tabs do this themselves.</summary>
    private void OnServerTime(ServerTimeData data)
    {
        if (activeTab == HubTab.Default && loadedRaidInfo && data.DailyPeriod != Guild.GetActiveRaidInfo().CurrentDailyPeriod)
            RequestDailyData();
    }

    private void ShowColors(HubTab tab)
    {
        var colors = tab switch
        {
            HubTab.Lobby => hubLobby,
            HubTab.Contributions => hubContributions,
            HubTab.PathOfGrowth => hubPathOfGrowth,
            HubTab.GuildShop => hubGuildShop,
            HubTab.GuildRaid => hubGuildRaid,
            _ => hubDefault,
        };
        FadeTo(bg, colors.bg);
        foreach (var image in glow)
            FadeTo(image, colors.glow);

        static void FadeTo(Image image, Color color)
        {
            Tweens.Stop(image);
            image.TweenColor(color, 0.25);
        }
    }

    /// <summary>Shrinks the page and its clouds to their normal size, and then makes the clouds drift.</summary>
    private void AnimateIn()
    {
        hubBackground.Transform.TweenScale(1, 0.25).From(new Vector3(1.1f));
        foreach (var (cloud, position) in cloudPositions)
        {
            Tweens.Stop(cloud);
            cloud.AnchoredPosition = position;
            cloud.TweenScale(1, 0.35).From(new Vector3(InitialCloudScale)).Ease(Ease.InOutSine);
            float distance = (Random.Shared.NextSingle() * 2 - 1) * MaxDrift;
            cloud.TweenAnchored(
                position + (upAndDownClouds.Contains(cloud) ? new Vector2(0, distance) : new(distance, 0)),
                MinDriftSeconds + Random.Shared.NextSingle() * (MaxDriftSeconds - MinDriftSeconds))
                .Delay(0.35).Ease(Ease.InOutSine).Loops(-1, LoopMode.BackAndForth);
        }
    }

    private void OnProgress(GuildProgressUpdateData data) => UpdateInfo();

    private void OnRaidInfo()
    {
        loadedRaidInfo = true;
        UpdateInfo();
    }

    /// <summary>Requests the result of a raid that other members have won. The raid page shows the answer as well.</summary>
    private void OnRaidCompleted(GuildRaidCompletedData data) => Server?.SendViewGuildRaidInfo();

    private void OnContributions(GuildContributionsData data) =>
        contributionsRedDot.Active = data.Contributions.Exists(static offer => offer.PlayerContributionCount < offer.PlayerLimit);

    private void UpdateApplications() => applicationsRedDot.Active = Guild.GetPlayerGuildData()?.GuildPendingJoinRequestCount > 0;

    private void ShowBoostTime()
    {
        if (Guild.GetPlayerGuildData()?.GuildBoostEndDate is { } end)
            ST.UIManager.BubbleNotification(
                guildBoostButton.Transform, ST.Text("ends_in", ST.FormatSeconds((int)(end - ZavikTimeManager.ServerTime).TotalSeconds)), offset: new(0, 30, 0));
    }

    private void RequestHistory() => Server?.Ask<GuildHistoryData>(
        this, static server => server.SendViewGuildHistory(), static data => ST.UIManager.ShowGuildHistoryPanel(data),
        showWaiting: isWaiting => guildHistoryButton.Interactable = !isWaiting);
}
