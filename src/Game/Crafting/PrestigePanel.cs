namespace Game;

/// <summary>The ladder on one page: its tiers in a strip, and what the chosen one asks for and gives.</summary>
public partial class PrestigePanel : Component
{
    private const string Green = "<color=green>{0}</color>";

    /// <summary>The number on a reward has to be read before blades and gems.</summary>
    internal const int QuantitySize = 38;

    public GenericPopUpBehaviour popUpBehaviour = null!;
    public Button promoteButton = null!;

    /// <summary>As long as the strip; shows how far the player has come.</summary>
    public Slider prestigeTierSlider = null!;
    public ScrollView horizontalPrestigeTierScrollRect = null!;
    public RectTransform prestigeTierContainer = null!;
    public PrestigeTierNode prestigeTierNodePrefab = null!;

    /// <summary>Bonuses beyond them aren't shown.</summary>
    public List<Label> prestigeTierStatBuffTexts = [];
    public RectTransform prestigeTierRewardContainer = null!;
    public SceneObject prestigeTierRewardsClaimedGroup = null!;

    public GenericMissionContainer taskContainerPrefab = null!;
    public RectTransform prestigeTierTaskContainer = null!;
    public SceneObject prestigeTierCompletedGroup = null!;
    public SceneObject prestigeTierLockedGroup = null!;
    public Label prestigeTierLockedText = null!;
    public Image prestigeTierLockedIcon = null!;

    private readonly List<PrestigeTierNode> prestigeTierNodes = [];
    private readonly List<GenericMissionContainer> activeTaskContainers = [];
    private int selectedPrestigeTier;

    private static PrestigeController Ladder => ST.GameplayManager.prestigeController;

    private static int Promoted => PrestigeController.PrestigeData.tier;

    protected override void Created()
    {
        Ladder.OnPrestigeTaskCompleted += OnPrestigeTaskCompleted;
        Ladder.OnPrestigeLevelUp += OnPrestigeLevelUp;
        SetUp();
    }

    protected override void Deactivated()
    {
        if (!ST.GameplayManager.Alive())
            return;
        Ladder.OnPrestigeTaskCompleted -= OnPrestigeTaskCompleted;
        Ladder.OnPrestigeLevelUp -= OnPrestigeLevelUp;
    }

    public void SetUp()
    {
        for (int i = 0; i <= Ladder.GetMaxTier(); i++)
        {
            var node = prestigeTierNodePrefab.Instantiate(prestigeTierContainer);
            int tier = i;
            node.SetUp(Ladder.GetPrestigeIconKey(tier, false), Ladder.GetPrestigeTierName(tier), tier);
            node.GetButton().Click.Add(() => SelectPrestigeTierNode(tier));
            prestigeTierNodes.Add(node);
        }
        // The strip has its length after the first layout.
        this.CallAfter(() => SnapSliderToNode(selectedPrestigeTier), 0);
        SelectPrestigeTierNode(Promoted + 1);
    }

    public void SelectPrestigeTierNode(int prestigeLevel)
    {
        int current = Promoted + 1;
        int tier = selectedPrestigeTier = Math.Min(prestigeLevel, Ladder.GetMaxTier());
        (prestigeTierSlider.Max, prestigeTierSlider.Value) = (prestigeTierNodes.Count, current);
        foreach (var node in prestigeTierNodes)
        {
            node.ArrowVisible(node.GetTierId() == tier);
            node.SetCompleted(node.GetTierId() <= Promoted);
            node.SetCurrentTier(node.GetTierId() == current);
        }
        bool isPromoted = Ladder.IsTierAlreadyPromoted(tier), isLocked = tier > current;
        prestigeTierCompletedGroup.Active = prestigeTierRewardsClaimedGroup.Active = isPromoted;
        prestigeTierLockedGroup.Active = isLocked;
        if (isLocked)
        {
            ST.UIManager.SetSpriteAsync(prestigeTierLockedIcon, Ladder.GetPrestigeIconKey(tier, false));
            prestigeTierLockedText.Text = ST.Text("prestige_tier_locked", string.Format(Green, Ladder.GetPrestigeTierName(tier)));
        }
        var level = Ladder.GetPrestigeLevel(tier)!;
        ShowBonuses(level);
        ShowTasks(isLocked ? null : level);
        ShowRewards(level);
        promoteButton.Click.Clear();
        promoteButton.Click.Add(() => OnPromoteButtonClick(tier));
        promoteButton.Object.Active = tier == current && Ladder.IsTierReadyToPromote(tier);
        SnapSliderToNode(tier);
        OrderTasks();
    }

    private void ShowBonuses(PrestigeSettings.PrestigeLevel level)
    {
        for (int i = 0; i < prestigeTierStatBuffTexts.Count; i++)
        {
            var line = prestigeTierStatBuffTexts[i];
            if (line.Object.Active = i < level.rewards.stats.Count)
                line.Text = ContentDatabase.GetFormattedStatBonusText(level.rewards.stats.GetAt(i).Key, level.rewards.stats.GetAt(i).Value, false, false);
        }
    }

    private void ShowTasks(PrestigeSettings.PrestigeLevel? level)
    {
        prestigeTierTaskContainer.DestroyAllChildren();
        activeTaskContainers.Clear();
        int tier = selectedPrestigeTier;
        for (int i = 0; i < level?.tasks.Count; i++)
        {
            var (id, task) = (i, level.tasks[i]);
            bool isClaimed = Ladder.IsTierAlreadyPromoted(tier) || Ladder.IsTaskCompleted(tier, id);
            int target = Ladder.GetTargetVisualValue(task);
            var row = taskContainerPrefab.Instantiate(prestigeTierTaskContainer);
            row.SetUp(
                Ladder.GetTaskText(task.type, task.target), isClaimed ? target : Ladder.GetTaskProgress(task), target,
                isClaimed, CurrencyType.Gem, level.perTaskGemReward, id);
            row.GetClaimButton().Click.Add(() => OnClaimButtonClick(tier, id));
            row.GetGoToButton().Click.Add(() => OnGoToButtonClick(task.type));
            activeTaskContainers.Add(row);
        }
    }

    private void ShowRewards(PrestigeSettings.PrestigeLevel level)
    {
        prestigeTierRewardContainer.DestroyAllChildren();
        foreach (var (currency, amount) in level.rewards.currencies)
            AddSlot(slot => slot.SetData(currency, amount));
        AddSlot(slot => slot.SetHeroPower(level.heroPower));

        void AddSlot(Action<ItemContainer> fill)
        {
            var slot = ItemContainer.AddTo(prestigeTierRewardContainer);
            fill(slot);
            slot.CompactModeQuantity(1.1f, -3.2f, 25);
            slot.SetBottomCenterQuantityText(1.1f, 25, 15, false);
            slot.SetQuantityFontSize(QuantitySize);
            slot.HideType();
        }
    }

    /// <summary>Brings a tier into the strip's window.</summary>
    public void SnapSliderToNode(int prestigeLevel)
    {
        int count = prestigeTierNodes.Count;
        float place = prestigeLevel == count - 1 ? 1 : prestigeLevel == 0 ? 0 : (float)prestigeLevel / count + (prestigeLevel > count / 2 ? 0.1f : 0);
        Tweens.Stop(horizontalPrestigeTierScrollRect);
        horizontalPrestigeTierScrollRect.TweenScrollX(place, 0.3);
    }

    /// <summary>What can be claimed stands first.</summary>
    public void OrderTasks()
    {
        activeTaskContainers.Sort(static (a, b) => (Order(a), a.missionId).CompareTo((Order(b), b.missionId)));
        for (int i = 0; i < activeTaskContainers.Count; i++)
        {
            var row = activeTaskContainers[i].Transform;
            row.SiblingIndex = i;
            row.TweenScale(1, 0.25).From(0).Delay(i * 0.025).Ease(Ease.OutBack);
        }

        static int Order(GenericMissionContainer row) => row.GetState() switch
        {
            GenericMissionContainer.ContainerState.Completed => 0,
            GenericMissionContainer.ContainerState.InProgress => 1,
            _ => 2,
        };
    }

    public void OnClaimButtonClick(int prestigeLevel, int taskId)
    {
        if (!Ladder.IsTaskCompleted(prestigeLevel, taskId))
            Ladder.CompleteTask(prestigeLevel, taskId);
    }

    public void OnGoToButtonClick(PrestigeController.PrestigeTaskType taskDetailsType)
    {
        popUpBehaviour.Close();
        Ladder.GoToTask(taskDetailsType);
    }

    public void OnPromoteButtonClick(int tierId)
    {
        if (!Ladder.IsTierAlreadyPromoted(tierId))
            Ladder.CompleteTier(tierId);
    }

    public void OnPrestigeTaskCompleted() => SelectPrestigeTierNode(selectedPrestigeTier);

    public void OnPrestigeLevelUp() => SelectPrestigeTierNode(Promoted + 1);
}
