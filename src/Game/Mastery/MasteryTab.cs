using Settings = Game.GameProgressConfig.PlayerLevelingSettings;

namespace Game;

/// <summary>The mastery page. One tab lets the player change the talents of the equipped weapon, and the other shows all masteries.</summary>
public sealed partial class MasteryTab : TalentTreeView
{
    /// <summary>Maximum number of points that can be removed without a confirmation.</summary>
    private const int MaxPointsWithoutConfirmation = 10;

    private const double ViewSeconds = 0.1;
    private const float HighlightX = 215;

    public enum Views
    {
        None = 0,
        ActiveMastery = 0,
        AllMasteries = 1,
    }

    /// <summary>Sources of talent points.</summary>
    public enum SkillPointGroup
    {
        Level = 0,
        Tome = 1,
        Shrine = 2,
    }

    [NotAuthored] public Views currentView;

    /// <summary>Marks the selected tab.</summary>
    public RectTransform activeTabHighlight = null!;

    public Button activeMasteryTab = null!;
    public Button allMasteriesTab = null!;
    public readonly Dictionary<SkillPointGroup, MasteryPointContainer> skillPointContainers = [];
    public Button buyTomesButton = null!;
    public GenericButton resetButton = null!;
    public Button statsButton = null!;
    public CanvasGroup activeMasteryTabView = null!;
    public MasteryContainerController activeMasteryDetails = null!;
    public SceneObject unspentPointsGroup = null!;
    public SceneObject tomeRedBadge = null!;
    public Button useTomeButton = null!;
    public Label unspentPointsText = null!;

    private bool isTransition;
    private WeaponMasteryType? masteryInTree;

    /// <summary>Raised when the player has opened the tooltip of a talent.</summary>
    public Event OnTalentPopUp = new();

    public Event OnTabChange = new();

    protected override WeaponMasteryType ShownMastery => Masteries.activeMasteryCache;

    protected override (float Start, float End) BarGaps => (60, 70);

    protected override void Created()
    {
        foreach (var box in Object.GetAllInChildren<MasteryPointContainer>())
            skillPointContainers[box.source] = box;
        activeMasteryTab.Click.Add(() => SetView(Views.ActiveMastery));
        allMasteriesTab.Click.Add(() => SetView(Views.AllMasteries));
        statsButton.Click.Add(static () => ST.UIManager.OpenCharStatsWindow());
        detailedBonusStats.Click.Add(ShowDetailedStats);
        closeTotalBonus.Click.Add(() => ShowTotalBonusWindow(false));
        outsideTouchListener.Click.Add(() => ShowToolTip(active: false, ignoreAnimation: false));
        buyTomesButton.Click.Add(OnBuyTomeClick);
        useTomeButton.Click.Add(OnUseTomeClick);
        SetUp();
    }

    protected override void FirstFrame()
    {
        ST.CurrencyManager.OnCurrencyChange += OnCurrencyChange;
        Masteries.OnMasteryGainXp += OnMasteryXpGain;
        Masteries.OnMasteryLevelUp += OnMasteryUpdate;
        Masteries.OnActiveTalentsUpdate += OnMasteryUpdate;
        Masteries.OnMasteryChange += OnMasteryUpdate;
        resetButton.WhenPaid(() =>
        {
            ST.AudioManager.PlaySound("ButtonNegative");
            ResetPointsOnTree();
        });
    }

    protected override void Activated()
    {
        if (ST.UIManager.masteryTabUnSpentPointNotification is { } notification && notification.Alive())
            notification.Object.Active = false;
        ShowToolTip(active: false, ignoreAnimation: false);
        UpdateContents();
        SetView(Views.ActiveMastery);
    }

    public void SetUp()
    {
        Masteries.ValidateTalentPoints();
        CreateCards();
        activeMasteryDetails.UpdateForMastery(ShownMastery);
        CreateSlots();
    }

    public void UpdateContents()
    {
        UpdateAllMasteries();
        UpdateActiveMastery();
    }

    public void UpdateActiveMastery()
    {
        activeMasteryDetails.UpdateForMastery(ShownMastery);
        UpdateTalentTree();
        if (masteryInTree == ShownMastery)
            return;
        masteryInTree = ShownMastery;
        _scrollRect.VerticalPosition = 1;
    }

    public void OnMasteryUpdate()
    {
        if (!Object.ActiveInHierarchy)
            return;
        ShowToolTip(shouldShowTooltip, ignoreAnimation: true);
        UpdateContents();
    }

    public void OnMasteryXpGain(float amount) => OnMasteryUpdate();

    public void OnCurrencyChange(CurrencyType currency, long before, long after)
    {
        if (currency == CurrencyType.TomeOfKnowledge)
            UpdateContents();
    }

    /// <summary>Fades to the other tab. Does nothing while a change of tabs is in progress.</summary>
    public void SetView(Views view)
    {
        if (view == currentView || isTransition)
            return;
        isTransition = true;
        currentView = view;
        bool showsAll = view == Views.AllMasteries;
        var (hidden, shown) = showsAll ? (activeMasteryTabView, allMasteriesTabView) : (allMasteriesTabView, activeMasteryTabView);
        ShowToolTip(active: false, ignoreAnimation: true);
        hidden.TweenAlpha(0, ViewSeconds).From(1).OnEnd(() =>
        {
            hidden.Object.Active = false;
            shown.Object.Active = true;
            shown.TweenAlpha(1, ViewSeconds).From(0).OnEnd(() => isTransition = false);
        });
        activeTabHighlight.TweenAnchored(
            activeTabHighlight.AnchoredPosition with { X = showsAll ? HighlightX : -HighlightX }, showsAll ? ViewSeconds : 2 * ViewSeconds);
        ST.AudioManager.PlaySound("ClickSound");
        OnTabChange.Raise();
    }

    public override void UpdateTalentSlotStates()
    {
        var mastery = Masteries.GetMastery(ShownMastery);
        int available = Masteries.GetMasteryAvailablePoints(ShownMastery);
        resetButton.Object.Active = Masteries.GetMasteryPointsSpent(ShownMastery) > 0;
        unspentPointsGroup.Active = available >= 1;
        unspentPointsText.Text = ST.Text("unspent_talent_points", available);
        foreach (var (group, box) in skillPointContainers)
        {
            var (points, max) = Masteries.GetMasteryPointsFor(ShownMastery, group);
            box.SetText(points, max);
            box.SetState(points > 0 || group == SkillPointGroup.Tome && CanUseTome);
            box.IsMaxed(points >= max);
        }
        tomeRedBadge.Active = CanUseTome;
        buyTomesButton.Object.Active = mastery.tomesUsed < Settings.maxMasteryTomeCount;
        base.UpdateTalentSlotStates();
        // A tome or a new level may have made another point available.
        if (shouldShowTooltip && tooltip.bindedTalentSlot is { bindedNode: not null } slot)
            tooltip.SetForTalent(slot, ShownMastery);
    }

    protected override TalentSlotController.State StateOf(TalentTreeNode node, int row, int points)
    {
        if (points >= node.maxLevel)
            return TalentSlotController.State.FullyUpgraded;
        if (Masteries.GetMasteryAvailablePoints(ShownMastery) < 1 || Masteries.GetMasteryPointsSpent(ShownMastery) < MasteryManager.levelPerRow * row)
            return points < 1 ? TalentSlotController.State.Default : TalentSlotController.State.NotUpgradeable;
        if (node.prequistedTalentId >= 0
            && Masteries.GetMasteryTalentPoint(ShownMastery, node.prequistedTalentId) < Masteries.GetMaxLevelOfTalent(node.prequistedTalentId))
            return TalentSlotController.State.Default;
        return points < 1 ? TalentSlotController.State.UpgradeableButNotPointsGiven : TalentSlotController.State.Upgradeable;
    }

    /// <summary>Whether there are unspent points and a talent that can take one.</summary>
    internal bool CanSpendPoints =>
        talentSlots.Exists(static slot => slot.state is TalentSlotController.State.Upgradeable or TalentSlotController.State.UpgradeableButNotPointsGiven);

    protected override void TooltipOpened() => OnTalentPopUp.Raise();

    public void TalentUpgradeOnClick(TalentTooltipController openTooltip) => Upgrade(openTooltip, 1);

    /// <summary>Adds points until the talent is maxed out or no points are left.</summary>
    public void TalentUpgradeMaxOnClick(TalentTooltipController openTooltip) => Upgrade(openTooltip, 99);

    public void TalentDowngradeOnClick(TalentTooltipController openTooltip)
    {
        int id = openTooltip.bindedTalentSlot!.bindedTalentId;
        if (Masteries.GetMasteryTalentPoint(ShownMastery, id) < 1)
            return;
        int lost = Masteries.EstimateCascadePointsIfRemoveOne(ShownMastery, id);
        if (lost <= MaxPointsWithoutConfirmation)
            DoTalentDowngrade(openTooltip);
        else
            ST.UIManager.ShowGenericPopUpForced(
                ST.Text("confirmation"), ST.Text("will_reset_points", lost),
                [No, new(ST.Text("yes") + "  ", ButtonGenericTypes.Positive, () => DoTalentDowngrade(openTooltip)) { NeedsClick = true }], 365);
    }

    public void DoTalentDowngrade(TalentTooltipController openTooltip)
    {
        var (slot, mastery) = (openTooltip.bindedTalentSlot!, ShownMastery);
        Masteries.RemoveMasteryTalentPoints(mastery, slot.bindedTalentId, 1);
        UpdateTalentSlotStates();
        Masteries.ApplyPlayerTalents(validateFirst: false);
        openTooltip.LevelDown();
        openTooltip.SetForTalent(slot, mastery);
        ST.AudioManager.PlaySound("ButtonNegative");
    }

    public void ResetPointsOnTree() => ST.UIManager.ShowGenericPopUp(
        ST.Text("reset_talents_title"), ST.Text("reset_talents_desc"),
        [
            No,
            new(ST.Text("yes"), ButtonGenericTypes.Positive, () =>
            {
                ShowToolTip(active: false, ignoreAnimation: false);
                ST.AudioManager.PlaySound("ButtonPositive");
                ST.AudioManager.PlaySound("TalentReset");
                Masteries.ResetActiveMasteryPoints();
                UpdateActiveMastery();
            }) { NeedsClick = true },
        ]);

    private bool CanUseTome =>
        Masteries.GetMastery(ShownMastery).tomesUsed < Settings.maxMasteryTomeCount && ST.CurrencyManager.GetAmount(CurrencyType.TomeOfKnowledge) > 0;

    public void OnBuyTomeClick() => ST.UIManager.OpenTomeOfKnowledgePopUp();

    public void OnUseTomeClick()
    {
        if (!CanUseTome)
            return;
        string icon = $"<sprite name=\"{ST.CurrencyManager.GetCurrencyTag(CurrencyType.TomeOfKnowledge)}\">";
        ST.UIManager.ShowGenericPopUpForced(
            ST.Text("confirmation"),
            $"{ST.Text("tome_use_confirmation", icon)}\n\n<size=29><color=red>{ST.Text("action_cannot_be_undone")}</color></size>",
            [
                No,
                new(
                    ST.Text("yes") + "  ", ButtonGenericTypes.Positive, UseTome,
                    currencyType: CurrencyType.TomeOfKnowledge, currencyAmount: 1, isCurrencySpender: true),
            ],
            420);

        void UseTome()
        {
            Masteries.UseTomeOfKnowledge();
            UpdateTalentSlotStates();
            ST.AudioManager.PlaySound("GenericClaimSuccess", isForced: true);
        }
    }

    /// <summary>Returns the slot of the first talent that isn't maxed out, from the top left, or null if there is none.</summary>
    public RectTransform? GetFirstAvailableTalentSlot()
    {
        foreach (var slot in talentSlots)
            if (slot.bindedTalentId >= 0
                && Masteries.GetMasteryTalentPoint(ShownMastery, slot.bindedTalentId) < Masteries.GetMaxLevelOfTalent(slot.bindedTalentId))
                return slot.rect;
        return null;
    }

    private void Upgrade(TalentTooltipController openTooltip, int count)
    {
        if (openTooltip.bindedTalentSlot is not
            { state: TalentSlotController.State.Upgradeable or TalentSlotController.State.UpgradeableButNotPointsGiven } slot)
            return;
        Masteries.AddMasteryTalentPoints(ShownMastery, slot.bindedTalentId, count);
        UpdateTalentSlotStates();
        Masteries.ApplyPlayerTalents(validateFirst: false);
        openTooltip.LevelUp();
        openTooltip.SetForTalent(slot, ShownMastery);
    }

    private static GenericPopUp.PopUpButton No => new(ST.Text("no"), ButtonGenericTypes.Negative);
}
