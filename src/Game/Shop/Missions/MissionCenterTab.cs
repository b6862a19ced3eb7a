using static Game.PlayerLoyaltyData;

namespace Game;

/// <summary>Shows the daily and weekly missions, the milestones for their points, and the weekly vault.</summary>
public partial class MissionCenterTab : Component
{
    private const string Medal = "<sprite name=\"LoyaltyMedal\">";
    private const float BubbleSeconds = 1.5f, InactiveTabScale = 0.9f;

    [Authored]
    public class TabGroup
    {
        public Button tabChangeButton = null!;
        public SceneObject tabContent = null!;
        public SceneObject redDot = null!;
        public RectTransform missionGrid = null!;

        /// <summary>Explains why there are no missions. Hidden while there are any.</summary>
        public SceneObject emptyLine = null!;

        /// <summary>Points gained today (on the daily tab) or this week.</summary>
        public Label loyaltyPointsGained = null!;
        public Label refreshIntervalText = null!;
        public LoyaltyMilestoneGroup milestoneGroup = null!;

        [NotAuthored] public string loyaltyType = "";
        [NotAuthored] public List<MissionContainerController> missionContainers = [];
    }

    public TabGroup dailyTab = null!;
    public TabGroup weeklyTab = null!;
    public MissionContainerController missionPrefab = null!;
    public Button shopButton = null!;
    public Button infoButton = null!;
    public Sprite defaultTabButtonSprite = null!;
    public Sprite activeTabButtonSprite = null!;
    public Label thisWeekEarned = null!;
    public Label loyaltyPointsHaveText = null!;

    [NotAuthored] public TabGroup? activeTab;
    [NotAuthored] public bool isSetup;

    private static PlayerLoyaltyData Saved => ST.SaveManager.playerProgressData.loyaltyData;

    private static LoyaltyController? Missions => ST.GameplayManager.OrNull()?.loyaltyController.OrNull();

    protected override void FirstFrame()
    {
        dailyTab.tabChangeButton.Click.Add(() => SwitchTab(dailyTab));
        weeklyTab.tabChangeButton.Click.Add(() => SwitchTab(weeklyTab));
        shopButton.Click.Add(OpenLoyaltyShop);
        infoButton.Click.Add(static () => ST.UIManager.Explain("tasks_info_title", "tasks_info_message", 800));
        (dailyTab.loyaltyType, weeklyTab.loyaltyType) = (LoyaltyController.dailyKey, LoyaltyController.weeklyKey);
        weeklyTab.tabContent.Active = false;
        UpdateCurrentLoyaltyPointTexts();
        SetUpMilestoneGroup(dailyTab);
        SetUpMilestoneGroup(weeklyTab);
        SwitchTab(dailyTab);
        Subscribe();
        isSetup = true;
    }

    protected override void Activated()
    {
        if (!isSetup)
            return;
        Subscribe();
        UpdateCurrentLoyaltyPointTexts();
        UpdateTab(activeTab!);
    }

    private void Subscribe()
    {
        ST.CurrencyManager.OnCurrencyChange.While(this, OnCurrencyChange);
        Missions?.OnMissionProgress.While(this, OnMissionProgress);
        Missions?.OnLoyaltyDataReset.While(this, LoyaltyDataReset);
    }

    private void OnMissionProgress(MissionType type) => UpdateTab(activeTab!);

    private void OnCurrencyChange(CurrencyType currency, long before, long now)
    {
        if (currency != CurrencyType.LoyaltyPoint)
            return;
        UpdateCurrentLoyaltyPointTexts();
        UpdateTab(activeTab!);
    }

    public void UpdateCurrentLoyaltyPointTexts()
    {
        thisWeekEarned.Text = Medal + ST.FormatNumber(Saved.loyaltyPointsGained.Value);
        loyaltyPointsHaveText.Text = Medal + ST.FormatNumber(ST.CurrencyManager.GetAmount(CurrencyType.LoyaltyPoint));
        UpdateVault();
    }

    public void OpenLoyaltyShop() => ST.UIManager.OpenVendorWindow(VendorType.LoyaltyVendor).Forget();

    public void SwitchTab(TabGroup group)
    {
        if (activeTab == group)
            return;
        if (activeTab is { } previousTab)
        {
            previousTab.tabContent.Active = false;
            previousTab.tabChangeButton.Normal = defaultTabButtonSprite;
            previousTab.tabChangeButton.Transform.TweenScale(InactiveTabScale, 0.1).Ease(Ease.OutBack);
        }
        ST.AudioManager.PlaySound("ClickSound");
        group.tabContent.Active = true;
        group.tabChangeButton.Normal = activeTabButtonSprite;
        group.tabChangeButton.Transform.TweenScale(1, 0.1).Ease(Ease.OutBack);
        group.tabChangeButton.Transform.SetAsLastSibling();
        activeTab = group;
        UpdateTab(group);
    }

    /// <summary>Refreshes a tab. Claimed missions stay in the list, and the next mission of the same type is added.</summary>
    public void UpdateTab(TabGroup group)
    {
        var data = Saved.GetLoyaltyData(group.loyaltyType)!;
        foreach (var type in Enum.GetValues<MissionType>())
        {
            if (LoyaltyController.GetMission(type, data, includeCompletedButNotClaimed: true) is not { } mission
                || group.missionContainers.Exists(
                    row => row.bindMission is { } other && other.missionTypeId == mission.missionTypeId && other.missionLevel == mission.missionLevel))
                continue;
            var row = missionPrefab.Instantiate(group.missionGrid);
            row.SetUpForMission(mission, group.loyaltyType);
            group.missionContainers.Add(row);
        }
        group.emptyLine.Active = group.missionContainers.Count == 0;
        if (group.emptyLine.Active)
            group.emptyLine.GetInChildren<Label>()!.Text = Missions?.isUnlocked == true
                ? ST.Text("missions_done")
                : ST.Text("unlock_at_level_x", LoyaltyController.RequiredLevel);
        foreach (var row in group.missionContainers)
            row.UpdateSelf();
        UpdateMilestoneGroup(group);
        CheckForRedDot();
        OrderMissionsByProgressPercentAndState(group);
    }

    public void CheckForRedDot()
    {
        foreach (var group in new[] { dailyTab, weeklyTab })
            group.redDot.Active = Saved.AnyRewardAvailable(group.loyaltyType);
    }

    /// <summary>
    /// Sorts the missions: first those with a reward to claim, then those in progress, starting with the most advanced, and finally the claimed ones.
    /// </summary>
    public void OrderMissionsByProgressPercentAndState(TabGroup group)
    {
        group.missionContainers =
        [
            .. group.missionContainers
                .OrderByDescending(static row => row.bindMission!.IsFinished)
                .ThenBy(static row => row.bindMission!.isRewardClaimed.Value)
                .ThenByDescending(static row => (float)row.bindMission!.progress.Value / row.bindMission.targetProgress.Value),
        ];
        for (int i = 0; i < group.missionContainers.Count; i++)
            group.missionContainers[i].Transform.SiblingIndex = i;
    }

    /// <summary>Replaces the missions of both tabs after the end of a day or week.</summary>
    public void LoyaltyDataReset()
    {
        foreach (var group in new[] { dailyTab, weeklyTab })
        {
            foreach (var row in group.missionContainers)
                row.Object.DestroyNow();
            foreach (var cell in group.milestoneGroup.rewards)
                cell.Object.DestroyNow();
            group.missionContainers.Clear();
            group.milestoneGroup.rewards.Clear();
        }
        UpdateTab(dailyTab);
        UpdateTab(weeklyTab);
        UpdateCurrentLoyaltyPointTexts();
    }

    protected override void Frame() => UpdateRefreshIntervalTexts();

    public void UpdateRefreshIntervalTexts()
    {
        string weekly = GetTimeLeft(weeklyTab);
        dailyTab.refreshIntervalText.Text = ST.Text("refresh_in", GetTimeLeft(dailyTab));
        weeklyTab.refreshIntervalText.Text = ST.Text("refresh_in", weekly);
        revealRewardsText.Text = ST.Text("reveal_in", weekly);

        // GetLoyaltyData starts a new period if the old one is over, so the remaining time is never negative.
        static string GetTimeLeft(TabGroup group) => ST.FormatSeconds(
            (int)(Saved.GetLoyaltyData(group.loyaltyType)!.nextResetDate - ZavikTimeManager.ServerTime).TotalSeconds, includeWeek: false, includeSeconds: true);
    }

    public void SetUpMilestoneGroup(TabGroup group)
    {
        var cells = group.milestoneGroup;
        cells.milestoneSlider.WholeNumbers = false;
        cells.milestoneSlider.Max = 1;
        cells.milestoneSlider.Value = 0;
        foreach (int milestone in GameProgressConfig.LoyaltySettings.GetLoyaltyPointMilestones(group.loyaltyType)!)
        {
            var cell = cells.rewardPrefab.Instantiate(cells.rewardGrid);
            cell.milestoneText.Text = ST.FormatNumber(milestone);
            cells.rewards.Add(cell);
        }
        UpdateMilestoneGroup(group);
    }

    public void UpdateMilestoneGroup(TabGroup group)
    {
        if (group.milestoneGroup.rewards.Count == 0)
        {
            SetUpMilestoneGroup(group);
            return;
        }
        var data = Saved.GetLoyaltyData(group.loyaltyType)!;
        int[] milestones = GameProgressConfig.LoyaltySettings.GetLoyaltyPointMilestones(group.loyaltyType)!;
        int[] gems = GameProgressConfig.LoyaltySettings.GetLoyaltyPointMilestonesGemRewards(group.loyaltyType)!;
        int points = data.loyaltyPointsGained, claimed = data.loyaltyMilestoneRewardsClaimed;
        group.loyaltyPointsGained.Text = ST.FormatNumber(points);
        for (int i = 0; i < milestones.Length; i++)
        {
            var cell = group.milestoneGroup.rewards[i];
            bool isReached = points >= milestones[i], isClaimed = isReached && i < claimed;
            cell.rewardClaimedIcon.Active = isClaimed;
            cell.redDot.Active = isReached && !isClaimed;
            cell.claimButton.Click.Clear();
            string gemsText = $"{gems[i]} {ST.CurrencyManager.GetCurrencyName(CurrencyType.Gem, gems[i])}";
            if (isReached && !isClaimed)
                cell.claimButton.Click.Add(() => ClaimMilestone(group));
            else
                cell.claimButton.Click.Add(() => Bubble(cell.Transform, isClaimed ? ST.Text("claimed") : gemsText));
        }
        group.milestoneGroup.milestoneSlider.Value = MapValueToSlider(points, milestones, dontAddZero: false);
    }

    /// <summary>Claims the next milestone. Milestones are claimed in order, no matter which one the player has clicked.</summary>
    private void ClaimMilestone(TabGroup group)
    {
        var data = Saved.GetLoyaltyData(group.loyaltyType)!;
        int next = data.loyaltyMilestoneRewardsClaimed;
        int[] milestones = GameProgressConfig.LoyaltySettings.GetLoyaltyPointMilestones(group.loyaltyType)!;
        // There may be nothing left to claim, because the period may have ended since the last refresh.
        if (next >= milestones.Length || data.loyaltyPointsGained < milestones[next])
            return;
        int amount = GameProgressConfig.LoyaltySettings.GetLoyaltyPointMilestonesGemRewards(group.loyaltyType)![next];
        ST.AudioManager.PlaySound("GenericClaimSuccess", isForced: true);
        ST.AudioManager.PlaySound("ButtonPositive", isForced: true);
        data.loyaltyMilestoneRewardsClaimed++;
        ST.UIManager.RewardsClaimed(new RewardCollection().Grant(CurrencyType.Gem, amount));
        UpdateTab(group);
    }

    /// <summary>Returns how far (0 to 1) to fill a bar on which the milestones are evenly spaced.</summary>
    /// <param name="dontAddZero">Whether the bar starts at the first milestone instead of at 0.</param>
    public static float MapValueToSlider(long value, int[] milestones, bool dontAddZero)
    {
        int[] marks = dontAddZero ? milestones : [0, .. milestones];
        if (value <= marks[0])
            return 0;
        if (value >= marks[^1] || marks.Length < 2)
            return 1;
        int i = Array.FindLastIndex(marks, mark => mark <= value);
        return (i + (float)(value - marks[i]) / (marks[i + 1] - marks[i])) / (marks.Length - 1);
    }

    private static void Bubble(Transform target, string text) =>
        ST.UIManager.BubbleNotification(target, text, BubbleSeconds);
}
