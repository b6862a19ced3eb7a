using System.Numerics;

namespace Game;

/// <summary>Shows a leaderboard, with tabs for periods and weapons, and the rank of the player or their guild.</summary>
public class LeaderboardController : PanelWindow
{
    /// <summary>Height of the list if there are no weapon tabs below it.</summary>
    private const float Height = 1150;

    /// <summary>How much black is mixed into the text color of selected tabs (0 to 1).</summary>
    private const float TabDarkness = 0.75f;

    /// <summary>Distance from which the trophy drops when the window opens.</summary>
    private const float TrophyDrop = 150;

    public Color defaultColor = Color.White;
    public LeaderboardTabButton leaderboardTabButtonPrefab = null!;
    public LeaderboardListItemController leaderboardListItemPrefab = null!;
    public Sprite? tabButtonSelectedSprite;
    public Sprite? tabButtonUnselectedSprite;
    public Image leaderBoardIcon = null!;
    public Image leaderBoardIconSmallLeft = null!;
    public Image leaderBoardIconSmallRight = null!;
    public Label windowTitleText = null!;
    public Label rankTitleText = null!;
    public Label playerNameTitleText = null!;
    public Label playerScoreTitleText = null!;

    // Column headers above the second column, for wide game windows.
    public Label rankTitleBeside = null!;
    public Label playerNameTitleBeside = null!;
    public Label playerScoreTitleBeside = null!;

    public RectTransform leaderboardListContainer = null!;
    public RectTransform leaderboardTypeTabButtonsContainer = null!;
    public RectTransform leaderboardMasteryTabButtonsContainer = null!;

    /// <summary>Contains the list. Becomes taller if there are no weapon tabs.</summary>
    public RectTransform mainGroup = null!;

    /// <summary>Shows the rank of the player or their guild.</summary>
    public LeaderboardListItemController youGroup = null!;
    public Button rewardsPopupButton = null!;
    public SceneObject rewardsPopUpGroup = null!;
    public SceneObject loadingIcon = null!;
    public SceneObject raycastBlocker = null!;
    public SceneObject emptyText = null!;
    public RectTransform leafLeft = null!;
    public RectTransform leafRight = null!;
    public RectTransform leafCenter = null!;
    public RectTransform trophy = null!;

    [NotAuthored] public LeaderboardPeriod? currentLeaderboardPeriod = LeaderboardPeriod.Daily;

    /// <summary>Selected weapon, or null for all weapons.</summary>
    [NotAuthored] public LeaderboardSpec? currentLeaderboardSpec;
    [NotAuthored] public LeaderboardData assignedLeaderboardData = null!;

    private readonly List<LeaderboardTabButton> periodTabButtons = [], specTabButtons = [];
    private LeaderboardTabButton? previousPeriodTabButton, previousSpecTabButton;

    private static PlayerAccountData Account => ST.SaveManager.playerAccountData;

    private static string? OwnId => OutsideServices.Current.Accounts.PlayerId;

    protected override Pace Motion => Pace.Usual with { Darken = 0.5, Settle = 0.5, Remove = 0.21f };

    protected override string? CloseSound => "ButtonNegative";

    protected override void Created()
    {
        base.Created();
        rewardsPopUpGroup.Active = youGroup.Object.Active = false;
    }

    protected override void Grow()
    {
        groupRect.Squash(0.05f, 0.12);
        Unfold(leafLeft, 0, 0.85);
        Unfold(leafRight, 0, 0.85);
        Unfold(leafCenter, TrophyDrop, 0.85);
        Unfold(trophy, TrophyDrop, 1.7);

        static void Unfold(RectTransform part, float startOffset, double seconds) =>
            part.TweenAnchored(part.AnchoredPosition, seconds).From(new Vector2(0, part.AnchoredPosition.Y + startOffset)).Ease(Ease.OutBack);
    }

    protected override void Frame()
    {
        if (previousPeriodTabButton is { textBelow: { Object.Active: true } countdown })
            ShowNextReset(countdown, currentLeaderboardPeriod!.Value);
    }

    public void ShowLeaderboard(LeaderboardData leaderboardData)
    {
        assignedLeaderboardData = leaderboardData;
        AddTabButton(leaderboardMasteryTabButtonsContainer, leaderboardSpec: null, period: null, isSpecButton: true);
        foreach (var period in leaderboardData.Periods!)
            AddTabButton(leaderboardTypeTabButtonsContainer, leaderboardSpec: null, period, isSpecButton: false);
        foreach (var spec in leaderboardData.Specs!.Keys)
            AddTabButton(leaderboardMasteryTabButtonsContainer, spec, period: null, isSpecButton: true);
        ST.UIManager.SetSpriteAsync(leaderBoardIcon, leaderboardData.IconKey!);
        ST.UIManager.SetSpriteAsync(leaderBoardIconSmallLeft, leaderboardData.IconKeySmall!);
        ST.UIManager.SetSpriteAsync(leaderBoardIconSmallRight, leaderboardData.IconKeySmall!);
        windowTitleText.Text = LeaderboardDataFactory.GetLeaderboardName(leaderboardData.IdEnum, currentLeaderboardSpec: null);
        previousPeriodTabButton = periodTabButtons[0];
        previousSpecTabButton = specTabButtons[0];
        currentLeaderboardPeriod = leaderboardData.Periods[0];
        bool hasPeriods = leaderboardData.Periods.Count > 1;
        OnTabButtonClicked(hasPeriods ? previousSpecTabButton : previousPeriodTabButton, leaderboardSpec: null, leaderboardData.Periods[0], hasPeriods);
        ShowSelected(previousPeriodTabButton, true);
        ShowSelected(previousSpecTabButton, true);
        if (leaderboardData.Specs.Count > 1)
            return;
        leaderboardMasteryTabButtonsContainer.Object.Active = false;
        FitList();
    }

    /// <summary>Makes the list taller if there are no weapon tabs below it. In wide game windows, the tabs are above it.</summary>
    public void FitList()
    {
        if (!Canvas.IsWide && !leaderboardMasteryTabButtonsContainer.Object.Active)
            mainGroup.Height = Height;
    }

    private void AddTabButton(RectTransform container, LeaderboardSpec? leaderboardSpec, LeaderboardPeriod? period, bool isSpecButton)
    {
        var tab = leaderboardTabButtonPrefab.Instantiate(container);
        (isSpecButton ? specTabButtons : periodTabButtons).Add(tab);
        tab.SetProperties(leaderboardSpec, period);
        ShowSelected(tab, false);
        tab.textBelow.Object.Active = false;
        tab.icon.Object.Active = leaderboardSpec is not null;
        tab.text.Object.Active = leaderboardSpec is null;
        if (leaderboardSpec is { } spec)
            tab.icon.Sprite = ST.MasteryManager.GetMasteryIconForSpec(spec);
        else
        {
            string name = ST.Text(period?.ToString().ToLowerInvariant() ?? "all");
            tab.text.Text = char.ToUpper(name[0], TextCulture.Current) + name[1..];
        }
        tab.button.Click.Add(() => OnTabButtonClicked(tab, leaderboardSpec, period, isSpecButton));
    }

    private void ShowSelected(LeaderboardTabButton tab, bool isSelected)
    {
        tab.bg.Sprite = isSelected ? tabButtonSelectedSprite : tabButtonUnselectedSprite;
        tab.text.Style = isSelected ? "TabInk" : "TabChosen";
        tab.text.Color = isSelected ? Color.Lerp(defaultColor, Color.Black, TabDarkness) : Color.White;
    }

    private void ShowWaiting(bool isWaiting) => loadingIcon.Active = raycastBlocker.Active = isWaiting;

    private void OnTabButtonClicked(LeaderboardTabButton tabButton, LeaderboardSpec? leaderboardSpec, LeaderboardPeriod? period, bool isSpecButton)
    {
        emptyText.Active = false;
        leaderboardListContainer.DestroyAllChildren();
        ref var previous = ref isSpecButton ? ref previousSpecTabButton : ref previousPeriodTabButton;
        if (previous is { } previousTab)
        {
            ShowSelected(previousTab, false);
            previousTab.textBelow.Object.Active = false;
        }
        previous = tabButton;
        ShowSelected(tabButton, true);
        if (isSpecButton)
            currentLeaderboardSpec = leaderboardSpec;
        else if (period is { } newPeriod)
        {
            currentLeaderboardPeriod = newPeriod;
            ShowNextReset(tabButton.textBelow, newPeriod);
        }
        string id = currentLeaderboardSpec is { } spec ? assignedLeaderboardData.Specs![spec] : assignedLeaderboardData.Id!;
        var selection = (currentLeaderboardSpec, currentLeaderboardPeriod);
        ST.GameServerManager.OrNull()?.Ask<LeaderboardScreenData>(
            this, server => server.SendViewLeaderboard(id, currentLeaderboardPeriod!.Value), OnAnswer, showWaiting: ShowWaiting);

        void OnAnswer(LeaderboardScreenData data)
        {
            // Ignore a late answer if the player has selected another tab in the meantime.
            if (selection == (currentLeaderboardSpec, currentLeaderboardPeriod))
                LeaderboardViewDataReceived(data);
        }
    }

    private static void ShowNextReset(Label text, LeaderboardPeriod period)
    {
        text.Object.Active = period != LeaderboardPeriod.AllTime;
        if (period == LeaderboardPeriod.AllTime)
            return;
        var timeLeft = GetNextReset(period, ZavikTimeManager.ServerTime) - ZavikTimeManager.ServerTime;
        text.Text = ST.Text("refresh_in", "<br>" + ST.FormatSeconds((int)timeLeft.TotalSeconds, includeWeek: false, includeSeconds: true));
    }

    /// <summary>Returns the start of the next day, week or month. Weeks start on Monday.</summary>
    public static DateTime GetNextReset(LeaderboardPeriod period, DateTime now) => period switch
    {
        LeaderboardPeriod.Daily => now.Date.AddDays(1),
        LeaderboardPeriod.Weekly => now.Date.AddDays((8 - (int)now.DayOfWeek) % 7 is var days and > 0 ? days : 7),
        _ => new DateTime(now.Year, now.Month, 1).AddMonths(1),
    };

    public void LeaderboardViewDataReceived(LeaderboardScreenData data)
    {
        if (!Enum.IsDefined(data.EntityType))
            return;
        leaderboardListContainer.DestroyAllChildren();
        bool isGuild = data.EntityType == LeaderboardEntityType.Guild;
        var board = assignedLeaderboardData.IdEnum;
        rankTitleText.Text = rankTitleBeside.Text = ST.Text("leaderboard_rank_name");
        playerNameTitleText.Text = playerNameTitleBeside.Text = ST.Text(isGuild ? "clan" : "player");
        playerScoreTitleText.Text = playerScoreTitleBeside.Text = LeaderboardDataFactory.GetLeaderboardScoreName(board);
        windowTitleText.Text = LeaderboardDataFactory.GetLeaderboardName(board, currentLeaderboardSpec);
        youGroup.Object.Active = true;
        if (isGuild)
            FillForGuild(data);
        else
            FillForPlayer(data);
        emptyText.Active = data.Entries.Count == 0;
    }

    private void FillForPlayer(LeaderboardScreenData data)
    {
        string own = $"{RichText.Literal(Account.playerName)} ({ST.Text("you")})";
        youGroup.Fill((int?)data.Rank ?? -1, own, $"{data.Score:N0}", isOwn: true, () => Inspect(OwnId));
        youGroup.ShowAvatar(Account.avatarIndex);
        rewardsPopupButton.Click.Clear();
        rewardsPopUpGroup.Active = data.Rewards is { Count: > 0 };
        rewardsPopupButton.Click.Add(() =>
        {
            rewardsPopupButton.Transform.ClickEffect();
            ST.UIManager.OpenLeaderboardRewards(data.Rewards!, data.Name ?? "", assignedLeaderboardData);
        });
        foreach (var (i, entry) in data.Entries.Index())
        {
            bool isOwn = entry.Id == OwnId;
            var row = leaderboardListItemPrefab.Instantiate(leaderboardListContainer);
            row.Fill(i + 1, isOwn ? own : RichText.Literal(entry.Name), $"{entry.Score:N0}", isOwn, () => Inspect(entry.Id));
            row.ShowAvatar(isOwn ? Account.avatarIndex : (int)(entry.AvatarIndex ?? 0));
        }
    }

    private void FillForGuild(LeaderboardScreenData data)
    {
        var guild = ST.GameplayManager.guildController.GetPlayerGuildData();
        string name = $"{(guild is null ? "---" : RichText.Literal(guild.GuildName))} ({ST.Text("your_clan")})";
        youGroup.Fill(
            guild is null ? -1 : (int?)data.Rank ?? -1, name, guild is null ? "---" : $"{data.Score:N0}", isOwn: true,
            guild is null ? null : () => ST.UIManager.OpenGuildInspect(guild.GuildId));
        youGroup.ShowEmblem((int)(guild?.GuildEmblemIndex ?? 0), (int)(guild?.GuildIconIndex ?? 0));
        foreach (var (i, entry) in data.Entries.Index())
        {
            var row = leaderboardListItemPrefab.Instantiate(leaderboardListContainer);
            row.Fill(
                i + 1, RichText.Literal(entry.Name), ST.FormatNumber(entry.Score), entry.Id == guild?.GuildId, () => ST.UIManager.OpenGuildInspect(entry.Id));
            row.ShowEmblem((int)(entry.EmblemIndex ?? 0), (int)(entry.IconIndex ?? 0));
        }
    }

    private static void Inspect(string? player)
    {
        if (player is not null)
            ST.UIManager.OpenPlayerInspect(player);
    }
}

/// <summary>Shows a gold, silver or bronze trophy for the first three ranks, and a gray outline for all others.</summary>
internal static class LeaderboardTrophies
{
    public static void Show(Image image, int rank) =>
        image.Icon = rank switch { 1 => "Trophy:gold", 2 => "Trophy:steel", 3 => "Trophy:bronze", _ => "TrophyOutline:dim" };
}
