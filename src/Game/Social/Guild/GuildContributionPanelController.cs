namespace Game;

/// <summary>Lets members contribute currencies to their guild, and shows the daily bounties.</summary>
public class GuildContributionPanelController : Component
{
    public enum BountyTab
    {
        Personal = 0,
        Guild = 1,
    }

    public ContributionContainerController contributionPrefab = null!;
    public ContributerListItem memberPrefab = null!;
    public GuildBountyTracker personalBountyPrefab = null!;
    public GuildBountyTracker guildBountyPrefab = null!;
    public Sprite? tabSelectedSprite;
    public Sprite? tabUnselectedSprite;
    public RectTransform contributionsContainer = null!;
    public SceneObject contributionsLoading = null!;
    public Button personalTabButton = null!;
    public Button guildTabButton = null!;
    public SceneObject bountyGroup = null!;
    public RectTransform bountiesContainer = null!;
    public SceneObject bountyLoading = null!;
    public Button detailsButton = null!;
    public CanvasGroup detailsGroup = null!;
    public RectTransform membersContainer = null!;
    public SceneObject membersLoading = null!;
    public Button closeDetailsButton = null!;

    /// <summary>Rows in the server's order.</summary>
    [NotAuthored] public List<ContributionContainerController> contributionContainers = [];

    /// <summary>Whether the server's list of contributions has been received.</summary>
    [NotAuthored] public bool isReady;

    [NotAuthored] public BountyTab currentBountyTab;

    private uint viewingContributionPeriod;
    private DateTime viewingBountyPeriod;

    private static GameServerManager? Server => ST.GameServerManager.OrNull();

    private static GuildController Guild => ST.GameplayManager.guildController;

    private static DateTime BountyPeriod => Guild.personalBountyQuests?.periodStartDate ?? default;

    protected override void Created()
    {
        personalTabButton.Click.Add(() => OnBountyTabClick(BountyTab.Personal));
        guildTabButton.Click.Add(() => OnBountyTabClick(BountyTab.Guild));
        detailsButton.Click.Add(OnContributionDetailsButtonClick);
        closeDetailsButton.Click.Add(CloseContributionDetails);
        detailsGroup.Object.Active = false;
    }

    protected override void Activated()
    {
        Server?.OnSendGuildContributionSuccess.While(this, OnSendGuildContributionSuccess);
        Server?.OnGuildContributionUpdate.While(this, OnGuildContributionUpdate);
        Server?.OnViewGuildContribution.While(this, OnViewGuildContribution);
        Server?.OnServerTime.While(this, OnServerTime);
        Guild.OnGuildBountiesUpdate.While(this, OnViewGuildBounties);
        contributionsContainer.Object.Active = false;
        contributionsLoading.Active = true;
        viewingBountyPeriod = BountyPeriod;
        OnBountyTabClick(BountyTab.Personal);
        GetContributions();
    }

    protected override void Deactivated() => detailsGroup.Object.Active = false;

    protected override void Frame()
    {
        if (!isReady)
            return;
        Guild.CheckForPersonalBounties();
        if (viewingBountyPeriod == BountyPeriod)
            return;
        viewingBountyPeriod = BountyPeriod;
        OnViewGuildBounties();
    }

    public void GetContributions() => Server?.SendViewGuildContribution();

    public void OnContributeButtonClick(ContributionContainerController row)
    {
        if (row.GetContributionCurrency() is { } currency)
            Server?.Ask(this, server => server.SendGuildContribution(currency), refused: OnError, showWaiting: isWaiting => row.EnableButton(!isWaiting));
    }

    internal void OnViewGuildContribution(GuildContributionsData data)
    {
        contributionsLoading.Active = false;
        contributionsContainer.Object.Active = true;
        contributionContainers.Clear();
        contributionsContainer.DestroyAllChildren();
        foreach (var offer in data.Contributions)
        {
            var row = contributionPrefab.Instantiate(contributionsContainer);
            row.SetContributionData(offer, this);
            row.UpdateContributionData(isAnimated: false);
            contributionContainers.Add(row);
        }
        isReady = true;
        viewingContributionPeriod = data.ContributionPeriod;
    }

    /// <summary>Requests a new list at the start of a day, because the limits have been reset.</summary>
    private void OnServerTime(ServerTimeData data)
    {
        if (isReady && data.DailyPeriod != viewingContributionPeriod)
            GetContributions();
    }

    private void OnSendGuildContributionSuccess(GuildContributionSuccessData data) =>
        FindRow(data.ContributionPeriod, data.ContributionCurrency)?.UpdateProgress(data.PlayerContributionCount, data.GuildContributionCount);

    private void OnGuildContributionUpdate(GuildContributionUpdateData data)
    {
        FindRow(data.ContributionPeriod, data.ContributionCurrency)?.UpdateProgress(personal: null, data.GuildContributionCount);
        // Contributions also advance the guild's bounties.
        if (currentBountyTab == BountyTab.Guild)
            this.OnceSoon(static () => Server?.SendViewGuildBounties());
    }

    /// <summary>
    /// Returns the row for a currency, or null if there is none. If a new day has begun since the list was received, requests a new one and returns null.
    /// </summary>
    private ContributionContainerController? FindRow(uint period, CurrencyType currency)
    {
        if (period == viewingContributionPeriod)
            return contributionContainers.Find(row => row.GetContributionCurrency() == currency);
        GetContributions();
        return null;
    }

    private void OnError(ErrorData data)
    {
        ST.UIManager.ShowError(data.Message);
        GetContributions();
    }

    public void OnContributionDetailsButtonClick()
    {
        if (detailsGroup.Object.Active && detailsGroup.Interactable)
            return;
        membersContainer.DestroyAllChildren();
        membersLoading.Active = detailsGroup.Object.Active = detailsGroup.Interactable = true;
        Tweens.Stop(detailsGroup);
        detailsGroup.TweenAlpha(1, 0.2).From(0);
        detailsGroup.Transform.TweenScale(1, 0.3).From(new System.Numerics.Vector3(0.9f)).Ease(Ease.OutBack);
        Server?.Ask<GuildDailyContributionsMembersData>(this, static server => server.SendViewGuildContributionsMembers(), OnMembers);
    }

    public void CloseContributionDetails()
    {
        if (!detailsGroup.Interactable)
            return;
        detailsGroup.Interactable = false;
        Tweens.Stop(detailsGroup);
        detailsGroup.TweenAlpha(0, 0.2).OnEnd(() => detailsGroup.Object.Active = false);
        detailsGroup.Transform.TweenScale(0.9f, 0.2);
    }

    internal void OnMembers(GuildDailyContributionsMembersData data)
    {
        membersLoading.Active = false;
        membersContainer.DestroyAllChildren();
        List<ContributerListItem> rows = [];
        foreach (var member in data.Members)
        {
            var row = memberPrefab.Instantiate(membersContainer);
            row.SetData(member, data.Limits);
            rows.Add(row);
        }
        foreach (var row in rows.OrderByDescending(static row => row.contributionPoints))
            row.Transform.SetAsLastSibling();
    }

    public void OnBountyTabClick(BountyTab tab)
    {
        currentBountyTab = tab;
        personalTabButton.Normal = tab == BountyTab.Personal ? tabSelectedSprite : tabUnselectedSprite;
        guildTabButton.Normal = tab == BountyTab.Guild ? tabSelectedSprite : tabUnselectedSprite;
        if (tab == BountyTab.Personal)
        {
            OnViewGuildBounties();
            return;
        }
        bountyLoading.Active = true;
        bountyGroup.Active = false;
        Server?.SendViewGuildBounties();
    }

    public void OnViewGuildBounties()
    {
        bountyLoading.Active = false;
        bountyGroup.Active = true;
        bountiesContainer.DestroyAllChildren();
        if (currentBountyTab == BountyTab.Personal)
        {
            Guild.CheckForPersonalBounties();
            foreach (var quest in Guild.personalBountyQuests?.personalBountyQuests ?? [])
                personalBountyPrefab.Instantiate(bountiesContainer).SetBountyData(quest);
        }
        else
            foreach (var quest in Guild.GetGuildBounties()?.Bounties ?? [])
                guildBountyPrefab.Instantiate(bountiesContainer).SetBountyData(quest);
    }
}
