using Protocol;
using static Game.GameProgressConfig.GuildSettings;

namespace Game;

/// <summary>What members give to their guild, and the bounties of the day.</summary>
public partial class GuildContributionPanelController : Component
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

    /// <summary>In the server's order.</summary>
    [NotAuthored] public List<ContributionContainerController> contributionContainers = [];

    /// <summary>The first list has come.</summary>
    [NotAuthored] public bool isReady;

    [NotAuthored] public BountyTab currentBountyTab;

    private uint viewingContributionPeriod;
    private DateTime viewingBountyPeriod;

    private static GameServerManager? Server => ST.GameServerManager;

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
        Server?.OnSendGuildContributionSuccess += OnSendGuildContributionSuccess;
        Server?.OnGuildContributionUpdate += OnGuildContributionUpdate;
        Server?.OnViewGuildContribution += OnViewGuildContribution;
        Server?.OnServerTime += OnServerTime;
        Server?.OnError += OnError;
        Guild.OnGuildBountiesUpdate += OnViewGuildBounties;
        contributionsContainer.Object.Active = false;
        contributionsLoading.Active = true;
        viewingBountyPeriod = BountyPeriod;
        OnBountyTabClick(BountyTab.Personal);
        GetContributions();
    }

    protected override void Deactivated()
    {
        Server?.OnSendGuildContributionSuccess -= OnSendGuildContributionSuccess;
        Server?.OnGuildContributionUpdate -= OnGuildContributionUpdate;
        Server?.OnViewGuildContribution -= OnViewGuildContribution;
        Server?.OnServerTime -= OnServerTime;
        Server?.OnGuildDailyMemberContributionsUpdate -= OnMembers;
        Server?.OnError -= OnError;
        Guild.OnGuildBountiesUpdate -= OnViewGuildBounties;
        detailsGroup.Object.Active = false;
    }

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

    // Contributions.

    public void GetContributions() => Server?.SendViewGuildContribution();

    public void OnContributeButtonClick(ContributionContainerController row)
    {
        if (row.GetContributionCurrency() is not { } currency)
            return;
        row.EnableButton(false);
        row.CallAfter(() => row.EnableButton(true), GuildController.AnswerLimit, isTimeScaleDependent: false);
        Server?.SendGuildContribution(currency);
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
            row.UpdateContributionData(false);
            contributionContainers.Add(row);
        }
        isReady = true;
        viewingContributionPeriod = data.ContributionPeriod;
    }

    /// <summary>A new day, and everybody may give again.</summary>
    private void OnServerTime(ServerTimeData data)
    {
        if (isReady && data.DailyPeriod != viewingContributionPeriod)
            GetContributions();
    }

    private void OnSendGuildContributionSuccess(GuildContributionSuccessData data)
    {
        if (Row(data.ContributionPeriod, data.ContributionCurrency) is not { } row)
            return;
        row.UpdateProgress(data.PlayerContributionCount, data.GuildContributionCount);
        row.EnableButton(true);
    }

    private void OnGuildContributionUpdate(GuildContributionUpdateData data) =>
        Row(data.ContributionPeriod, data.ContributionCurrency)?.UpdateProgress(null, data.GuildContributionCount);

    /// <summary>The day may have changed since the list came: then it is asked for again.</summary>
    private ContributionContainerController? Row(uint period, CurrencyType currency)
    {
        if (period == viewingContributionPeriod)
            return contributionContainers.Find(row => row.GetContributionCurrency() == currency);
        GetContributions();
        return null;
    }

    private void OnError(ErrorData data)
    {
        if (data.Code != ErrorPacketCode.SendGuildContributionError)
            return;
        ST.UIManager.ShowBasicPopUp(ST.Text("okay"), ST.Text("error"), data.Message);
        GetContributions();
    }

    // Who has given what today.

    public void OnContributionDetailsButtonClick()
    {
        if (detailsGroup.Object.Active && detailsGroup.Interactable)
            return;
        membersContainer.DestroyAllChildren();
        membersLoading.Active = detailsGroup.Object.Active = detailsGroup.Interactable = true;
        Tweens.Stop(detailsGroup);
        detailsGroup.TweenAlpha(1, 0.2).From(0);
        detailsGroup.Transform.TweenScale(1, 0.3).From(new System.Numerics.Vector3(0.9f)).Ease(Ease.OutBack);
        Server?.OnGuildDailyMemberContributionsUpdate += OnMembers;
        Server?.SendViewGuildContributionsMembers();
    }

    public void CloseContributionDetails()
    {
        if (!detailsGroup.Interactable)
            return;
        Server?.OnGuildDailyMemberContributionsUpdate -= OnMembers;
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

    // Bounties.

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

/// <summary>One thing that members can give, several times a day.</summary>
public partial class ContributionContainerController : Component
{
    private const double Seconds = 0.25;

    public Image currencyIcon = null!;
    public Label costText = null!;
    public Slider personalSlider = null!;
    public Slider guildSlider = null!;
    public Label personalText = null!;
    public Label guildText = null!;
    public SceneObject personalCompletedIcon = null!;
    public SceneObject guildCompletedIcon = null!;
    public Label bondsText = null!;
    public Label xpText = null!;
    public Button contributeButton = null!;
    public Button bondsInfoButton = null!;
    public Button xpInfoButton = null!;
    public UiSparks vfxClanBonds = null!;
    public UiSparks vfxClanXp = null!;

    [NotAuthored] public GuildContributionData? contributionData;

    private GuildContributionPanelController? panel;

    protected override void Created()
    {
        bondsInfoButton.Click.Add(() => TellBonds(bondsInfoButton));
        xpInfoButton.Click.Add(() => TellXp(xpInfoButton));
    }

    protected override void Activated()
    {
        ST.CurrencyManager.OnCurrencyChange += OnCurrencyChange;
        ST.GameServerManager?.OnSendGuildContributionSuccess += OnContributed;
        ST.GameServerManager?.OnError += OnError;
    }

    protected override void Deactivated()
    {
        ST.CurrencyManager.OnCurrencyChange -= OnCurrencyChange;
        ST.GameServerManager?.OnSendGuildContributionSuccess -= OnContributed;
        ST.GameServerManager?.OnError -= OnError;
    }

    internal static void TellBonds(Button at) =>
        Tell(at, $"{ST.CurrencyManager.GetCurrencyName(CurrencyType.ClanBond, 1)}, {ST.CurrencyManager.GetCurrencyDesc(CurrencyType.ClanBond)}");

    internal static void TellXp(Button at) => Tell(at, GuildController.Clan("clan_xp"));

    private static void Tell(Button at, string text) =>
        ST.UIManager.BubbleNotification(at.Transform, text, 3, targetType: TutorialTargetType.RectTransformSSOverlay, offset: new(0, 120, 0));

    public void SetContributionData(GuildContributionData data, GuildContributionPanelController owner) => (contributionData, panel) = (data, owner);

    public CurrencyType? GetContributionCurrency() => contributionData?.ContributionCurrency;

    public void EnableButton(bool enable) => contributeButton.Object.Active = enable;

    public void UpdateProgress(uint? personal, uint guild)
    {
        if (contributionData is null)
            return;
        contributionData.PlayerContributionCount = personal ?? contributionData.PlayerContributionCount;
        contributionData.GuildContributionCount = guild;
        UpdateContributionData(true);
    }

    public void UpdateContributionData(bool isAnimated)
    {
        if (contributionData is not { } offer)
            return;
        currencyIcon.Sprite = ST.CurrencyManager.GetCurrencyIcon(offer.ContributionCurrency);
        Show(personalSlider, personalText, personalCompletedIcon, offer.PlayerContributionCount, offer.PlayerLimit, isAnimated);
        Show(guildSlider, guildText, guildCompletedIcon, offer.GuildContributionCount, offer.GuildLimit, isAnimated);
        bondsText.Text = $"{offer.GuildBondsReward}";
        xpText.Text = $"{offer.GuildXpReward}";
        UpdateContributionButtonAndCost();
    }

    private static void Show(Slider bar, Label text, SceneObject mark, uint count, uint limit, bool isAnimated)
    {
        bar.Max = limit;
        text.Text = $"{count}/{limit}";
        mark.Active = count >= limit;
        Tweens.Stop(bar);
        if (!isAnimated)
        {
            bar.Value = count;
            return;
        }
        if (MathF.Abs(bar.Value - count) > 0.001f)
            bar.Filling?.TweenColor(Color.White, Seconds).From(Color.Green);
        bar.TweenValue(count, Seconds);
    }

    public void UpdateContributionButtonAndCost()
    {
        if (contributionData is not { } offer)
            return;
        costText.Text = $"<sprite name=\"{ST.CurrencyManager.GetCurrencyTag(offer.ContributionCurrency)}\"> {ST.FormatNumber((long)offer.ContributionCost)}";
        bool isAffordable = ST.CurrencyManager.GetAmount(offer.ContributionCurrency) >= offer.ContributionCost;
        costText.Color = isAffordable ? Color.White : Color.Red;
        bool isOpen = isAffordable && offer.GuildContributionCount < offer.GuildLimit && offer.PlayerContributionCount < offer.PlayerLimit;
        contributeButton.Interactable = isOpen;
        contributeButton.Click.Clear();
        if (isOpen)
            contributeButton.Click.Add(() => panel!.OnContributeButtonClick(this));
    }

    private void OnCurrencyChange(CurrencyType type, long before, long now)
    {
        if (type == GetContributionCurrency())
            UpdateContributionButtonAndCost();
    }

    private void OnContributed(GuildContributionSuccessData data)
    {
        if (contributionData is not { } offer || data.ContributionCurrency != offer.ContributionCurrency)
            return;
        vfxClanBonds.Burst(12);
        vfxClanXp.Burst(12);
        var ui = ST.UIManager;
        ui.CurrencyAnimation(
            CurrencyType.ClanBond, UIManager.CentreOf(bondsInfoButton.Rect), offer.GuildBondsReward / 3, speedUp: 1.5f, overrideTargetPos: ui.AvatarPlace);
        if (ui.activeGuildMenu.OrNull()?.activePanel.OrNull()?.Get<GuildHubPanelController>() is { } hub)
            ui.CurrencyAnimation(
                CurrencyType.None, UIManager.CentreOf(xpInfoButton.Rect), offer.GuildXpReward, speedUp: 1.5f,
                overrideTargetPos: hub.GetXpBar(), overrideSprite: Sprite.Icon("ClanXp"));
    }

    private void OnError(ErrorData data)
    {
        if (data.Code == ErrorPacketCode.SendGuildContributionError)
            EnableButton(true);
    }
}

/// <summary>What a member has given today.</summary>
public partial class ContributerListItem : Component
{
    public Label playerNameText = null!;
    public Image playerAvatarImage = null!;
    public Image raidStatusImage = null!;
    public Sprite? joinedRaid;
    public Sprite? notJoinedRaid;
    public Button inspectButton = null!;
    public Label pointsText = null!;

    /// <summary>What the row has room for.</summary>
    public OrderedDictionary<CurrencyType, ContributionTypeData> contributionTypes = [];

    /// <summary>Guild experience of the day.</summary>
    [NotAuthored] public uint contributionPoints;

    public void SetData(DailyGuildMemberContributions data, Dictionary<CurrencyType, GuildDailyContributionLimits> limits)
    {
        var guild = ST.GameplayManager.guildController;
        if (guild.GetGuildMemberData(data.PlayerId) is not { } member)
            return;
        playerNameText.Text = RichText.Literal(member.PlayerName);
        playerAvatarImage.Sprite = ST.UIManager.GetAvatarSprite((int)member.PlayerAvatarIndex);
        raidStatusImage.Sprite = guild.GetActiveRaidStatus()?.PlayerStats.ContainsKey(data.PlayerId) == true ? joinedRaid : notJoinedRaid;
        contributionPoints = 0;
        foreach (var (currency, shown) in contributionTypes)
        {
            if (!limits.TryGetValue(currency, out var limit))
                continue;
            uint count = data.Contributions?.GetValueOrDefault(currency)?.ContributionCount ?? 0;
            shown.progressBar.Max = limit.PlayerLimit;
            shown.progressBar.Value = count;
            shown.progressText.Text = $"{count}/{limit.PlayerLimit}";
            shown.completedIcon.Active = count >= limit.PlayerLimit;
            contributionPoints += count * limit.GuildXpReward;
        }
        pointsText.Text = $"{contributionPoints}";
        inspectButton.Click.Clear();
        inspectButton.Click.Add(() => ST.UIManager.OpenPlayerInspect(data.PlayerId));
    }
}

/// <summary>One currency in the row of a member.</summary>
public sealed partial class ContributionTypeData : Component
{
    public Slider progressBar = null!;
    public Label progressText = null!;
    public SceneObject completedIcon = null!;
}

/// <summary>A bounty, the player's own or the guild's.</summary>
public partial class GuildBountyTracker : Component
{
    public Slider progressBar = null!;
    public Label bountyText = null!;
    public Label progressText = null!;
    public Label rewardText = null!;
    public SceneObject completedIcon = null!;
    public SceneObject completedIconReward = null!;
    public Button rewardButton = null!;

    /// <summary>The guild's bounties pay by themselves.</summary>
    public Button? claimButton;
    public UiSparks? rewardParticles;

    private GuildController.GuildPersonalBountyQuestData? _personalBountyData;
    private bool initialSet;

    private static GuildController Guild => ST.GameplayManager.guildController;

    /// <summary>The guild's boost doubles it.</summary>
    private static uint Reward(GuildController.GuildPersonalBountyQuestData bounty) =>
        Guild.IsGuildBoostActive() ? (uint)(bounty.BountyQuestReward * guildBoostMultiplier) : bounty.BountyQuestReward;

    protected override void Deactivated()
    {
        _personalBountyData?.OnProgressUpdate -= OnProgressUpdate;
        initialSet = false;
    }

    public void SetBountyData(GuildController.GuildPersonalBountyQuestData personalBounty)
    {
        _personalBountyData = personalBounty;
        bool isReached = personalBounty.BountyQuestProgress >= personalBounty.BountyQuestTarget, isClaimed = personalBounty.IsRewardClaimed;
        Show(personalBounty.BountyQuestProgress, personalBounty.BountyQuestTarget, Reward(personalBounty), GuildController.GetBountyDescription(
            personalBounty.BountyQuestType, personalBounty.BountyQuestTarget, personalBounty.SpecificRegionId,
            personalBounty.SpecificEnemyType, personalBounty.SpecificProfessionType));
        completedIconReward.Active = isClaimed;
        claimButton!.Object.Active = !isClaimed;
        claimButton.Interactable = !isClaimed && isReached;
        claimButton.Click.Clear();
        if (claimButton.Interactable)
            claimButton.Click.Add(OnClaimPersonalBountyButtonClick);
        rewardButton.Click.Clear();
        rewardButton.Click.Add(() => ContributionContainerController.TellBonds(rewardButton));
        if (initialSet)
            return;
        initialSet = true;
        personalBounty.OnProgressUpdate += OnProgressUpdate;
    }

    public void SetBountyData(GuildBountyQuestData guildBounty)
    {
        string? region = guildBounty.RegionId is { } id ? ST.GameplayManager.regionController.GetRegionDataByEnumId(id)?.id : null;
        Show(guildBounty.QuestProgress, guildBounty.QuestTarget, guildBounty.QuestReward, GuildController.GetBountyDescription(
            guildBounty.QuestType, guildBounty.QuestTarget, region, guildBounty.EnemyType, guildBounty.ProfessionType));
        completedIconReward.Active = completedIcon.Active;
        rewardButton.Click.Clear();
        rewardButton.Click.Add(() => ContributionContainerController.TellXp(rewardButton));
    }

    private void Show(uint progress, uint target, uint reward, string description)
    {
        progressBar.Max = target;
        progressBar.Value = progress;
        bountyText.Text = description;
        progressText.Text = $"{progress}/{target}";
        completedIcon.Active = progress >= target;
        rewardText.Text = $"{reward}";
    }

    public void OnProgressUpdate()
    {
        if (_personalBountyData is { } bounty)
            SetBountyData(bounty);
    }

    public void OnClaimPersonalBountyButtonClick()
    {
        if (_personalBountyData is not { IsRewardClaimed: false } bounty)
            return;
        bounty.IsRewardClaimed = true;
        completedIcon.Active = completedIconReward.Active = true;
        claimButton!.Object.Active = false;
        rewardParticles?.Burst(16);
        ST.UIManager.CurrencyAnimation(
            CurrencyType.ClanBond, UIManager.CentreOf(rewardButton.Rect), bounty.BountyQuestReward / 4,
            speedUp: 1.5f, overrideTargetPos: ST.UIManager.AvatarPlace);
        ST.CurrencyManager.AddAmount(CurrencyType.ClanBond, Reward(bounty));
        ST.SaveManager.ForcedRemoteAndLocalSave();
    }
}
