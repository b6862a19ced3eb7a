namespace Game;

/// <summary>The prestige window. Shows all tiers in a row, and the tasks and rewards of the selected one.</summary>
public class PrestigePanel : Component
{
    private const string Green = "<color=green>{0}</color>";

    /// <summary>Font size of a reward's quantity. Large enough to be readable in front of the icon.</summary>
    internal const int QuantitySize = 38;

    public GenericPopUpBehaviour popUpBehaviour = null!;
    public Button promoteButton = null!;

    /// <summary>Shows the player's progress along the row of tiers.</summary>
    public Slider prestigeTierSlider = null!;
    public ScrollView horizontalPrestigeTierScrollRect = null!;
    public RectTransform prestigeTierContainer = null!;
    public PrestigeTierNode prestigeTierNodePrefab = null!;

    /// <summary>One line for each stat bonus. If a tier has more bonuses than lines, the rest aren't shown.</summary>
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

    private static PrestigeController Prestige => ST.GameplayManager.prestigeController;

    private static int ReachedTier => PrestigeController.PrestigeData.tier;

    protected override void Created()
    {
        Prestige.OnPrestigeTaskCompleted += OnPrestigeTaskCompleted;
        Prestige.OnPrestigeLevelUp += OnPrestigeLevelUp;
        ST.GameplayManager.OnHeroPowerChange += OnHeroPowerChange;
        SetUp();
    }

    public void SetUp()
    {
        for (int i = 0; i <= Prestige.GetMaxTier(); i++)
        {
            var node = prestigeTierNodePrefab.Instantiate(prestigeTierContainer);
            int tier = i;
            node.SetUp(Prestige.GetPrestigeIconKey(tier, isBig: false), Prestige.GetPrestigeTierName(tier), tier);
            node.GetButton().Click.Add(() => SelectPrestigeTierNode(tier));
            prestigeTierNodes.Add(node);
        }
        // Wait for the first layout, because the row doesn't have its width yet.
        this.CallAfter(() => SnapSliderToNode(selectedPrestigeTier), 0);
        SelectPrestigeTierNode(ReachedTier + 1);
    }

    public void SelectPrestigeTierNode(int prestigeLevel)
    {
        int current = ReachedTier + 1;
        int tier = selectedPrestigeTier = Math.Min(prestigeLevel, Prestige.GetMaxTier());
        prestigeTierSlider.Max = prestigeTierNodes.Count;
        prestigeTierSlider.Value = current;
        foreach (var node in prestigeTierNodes)
        {
            node.ArrowVisible(node.GetTierId() == tier);
            node.SetCompleted(node.GetTierId() <= ReachedTier);
            node.SetCurrentTier(node.GetTierId() == current);
        }
        bool isPromoted = Prestige.IsTierAlreadyPromoted(tier), isLocked = tier > current;
        prestigeTierCompletedGroup.Active = prestigeTierRewardsClaimedGroup.Active = isPromoted;
        prestigeTierLockedGroup.Active = isLocked;
        if (isLocked)
        {
            ST.UIManager.SetSpriteAsync(prestigeTierLockedIcon, Prestige.GetPrestigeIconKey(tier, isBig: false));
            prestigeTierLockedText.Text = ST.Text("prestige_tier_locked", string.Format(Green, Prestige.GetPrestigeTierName(tier)));
        }
        var level = Prestige.GetPrestigeLevel(tier)!;
        ShowBonuses(level);
        ShowTasks(isLocked ? null : level);
        ShowRewards(level);
        promoteButton.Click.Clear();
        promoteButton.Click.Add(() => OnPromoteButtonClick(tier));
        promoteButton.Object.Active = tier == current && Prestige.IsTierReadyToPromote(tier);
        SnapSliderToNode(tier);
        OrderTasks();
    }

    private void ShowBonuses(PrestigeSettings.PrestigeLevel level)
    {
        for (int i = 0; i < prestigeTierStatBuffTexts.Count; i++)
        {
            var line = prestigeTierStatBuffTexts[i];
            line.Object.Active = i < level.rewards.stats.Count;
            if (line.Object.Active)
                line.Text = ContentDatabase.GetFormattedStatBonusText(
                    level.rewards.stats.GetAt(i).Key, level.rewards.stats.GetAt(i).Value, includeIcon: false, justValue: false);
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
            bool isClaimed = Prestige.IsTierAlreadyPromoted(tier) || Prestige.IsTaskCompleted(tier, id);
            int target = Prestige.GetTargetVisualValue(task);
            var row = taskContainerPrefab.Instantiate(prestigeTierTaskContainer);
            row.SetUp(
                Prestige.GetTaskText(task.type, task.target), isClaimed ? target : Prestige.GetTaskProgress(task), target,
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
            slot.CompactModeQuantity(iconScale: 1.1f, iconY: -3.2f, quantityFontSize: 25);
            slot.SetBottomCenterQuantityText(scaleMultiplier: 1.1f, fontSize: 25, addAnchorPosY: 15, hideQuantityIfOne: false);
            slot.SetQuantityFontSize(QuantitySize);
            slot.HideType();
        }
    }

    /// <summary>Scrolls to a tier.</summary>
    public void SnapSliderToNode(int prestigeLevel)
    {
        int count = prestigeTierNodes.Count;
        float position = prestigeLevel == count - 1 ? 1 : prestigeLevel == 0 ? 0 : (float)prestigeLevel / count + (prestigeLevel > count / 2 ? 0.1f : 0);
        Tweens.Stop(horizontalPrestigeTierScrollRect);
        horizontalPrestigeTierScrollRect.TweenScrollX(position, 0.3);
    }

    /// <summary>Sorts the tasks. Those whose reward can be claimed come first.</summary>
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
        if (!Prestige.IsTaskCompleted(prestigeLevel, taskId))
            Prestige.CompleteTask(prestigeLevel, taskId);
    }

    public void OnGoToButtonClick(PrestigeController.PrestigeTaskType taskDetailsType)
    {
        popUpBehaviour.Close();
        Prestige.GoToTask(taskDetailsType);
    }

    public void OnPromoteButtonClick(int tierId)
    {
        if (!Prestige.IsTierAlreadyPromoted(tierId))
            Prestige.CompleteTier(tierId);
    }

    public void OnPrestigeTaskCompleted() => SelectPrestigeTierNode(selectedPrestigeTier);

    public void OnPrestigeLevelUp() => SelectPrestigeTierNode(ReachedTier + 1);

    private void OnHeroPowerChange(int before, int after) => SelectPrestigeTierNode(selectedPrestigeTier);
}
