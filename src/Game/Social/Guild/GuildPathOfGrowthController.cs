using System.Numerics;

namespace Game;

/// <summary>Shows the guild's levels from bottom to top, and what each of them gives.</summary>
public class GuildPathOfGrowthController : Component
{
    private const float perSlotHeightDifference = 220, specialUnlockAnchoredPositionX = 165, topPadding = 500, Overhang = 15;
    private const int TooltipTag = 777665;

    private static readonly Vector2 initialSlotAnchoredPosition = new(-165, 825);

    public PathOfGrowthSlotController slotPrefab = null!;
    public Image connectionPrefab = null!;
    public GrowthPanelTooltipController tooltipPrefab = null!;
    public StatLineController statLinePrefab = null!;
    public Sprite? connectionLocked;
    public Sprite? connectionUnlocked;
    public ScrollView scrollView = null!;
    public RectTransform slotsContainer = null!;
    public RectTransform slotsParent = null!;
    public RectTransform currentStandingBar = null!;
    public Slider progressSlider = null!;
    public RectTransform summaryBox = null!;
    public RectTransform statLinesContainer = null!;
    public Label heroPowerText = null!;
    public CanvasGroup scrollToBottomGroup = null!;
    public Button scrollToBottomButton = null!;
    public Transform scrollToBottomArrow = null!;
    public RectTransform[] leaves = [];

    private readonly List<PathOfGrowthSlotController> slots = [];

    /// <summary>Lines to the levels that unlock a feature, by level.</summary>
    private readonly Dictionary<int, Image> connections = [];
    private readonly OrderedDictionary<Stat, float> statAmounts = [];
    private float[] originalLeavesPositions = [];
    private float summaryHeight;
    private int stepCount, lastLevel;
    private bool isSetup, isAnimatingScroll, scrollToBottomButtonVisible, scrollToBottomDisabled, waitForTooltipDestroy;
    private GrowthPanelTooltipController? currentTooltip;

    private static GuildController Guild => ST.GameplayManager.guildController;

    private static int GuildLevel => (int)(Guild.GetPlayerGuildData()?.GuildProgress.Level ?? 0);

    /// <summary>Scroll position of the highest level that the guild has reached.</summary>
    private float CurrentLevelPosition => ScrollPositionOf(lastLevel);

    private static int RequiredPlayerLevel(int level) => level * GameProgressConfig.GuildSettings.requiredPlayerLevelForPathOfGrowthMultiplier;

    private static bool IsPlayerReady(int level) => ST.GameplayManager.playerLevelController.playerLevel >= RequiredPlayerLevel(level);

    /// <summary>Returns whether the hero gets a level's bonuses. Both the guild's level and the hero's level must be high enough.</summary>
    private static bool AreBonusesActive(int level) => GuildLevel >= level && IsPlayerReady(level);

    private static float HeightOf(int level) => initialSlotAnchoredPosition.Y + (level - 1) * perSlotHeightDifference;

    private float ScrollPositionOf(int level) => Math.Clamp((level - 1f) / (stepCount - 1), 0, 1);

    protected override void Created()
    {
        originalLeavesPositions = [.. leaves.Select(static leaf => leaf.AnchoredPosition.Y)];
        summaryHeight = summaryBox.AnchoredPosition.Y;
    }

    protected override void Activated()
    {
        if (!Guild.IsPlayerInGuild())
            return;
        isAnimatingScroll = true;
        if (isSetup)
            UpdatePanel();
        else
            SetUpSlots();
        Guild.OnGuildLevelUp.While(this, UpdatePanel);
        ST.GameplayManager.playerLevelController.OnPlayerLevelUp.While(this, OnPlayerLevelUp);
        AnimateIn();
    }

    protected override void Frame()
    {
        if (!isSetup || scrollToBottomDisabled)
            return;
        float distance = CurrentLevelPosition - scrollView.VerticalPosition;
        if (MathF.Abs(distance) > 0.1f && !scrollToBottomButtonVisible)
        {
            scrollToBottomButtonVisible = scrollToBottomGroup.Object.Active = true;
            Tweens.Stop(scrollToBottomGroup);
            scrollToBottomGroup.TweenAlpha(1, 0.5);
            scrollToBottomArrow.LocalRotation = Quaternion.CreateFromAxisAngle(Vector3.UnitZ, distance > 0 ? MathF.PI : 0);
        }
        else if (MathF.Abs(distance) < 0.1f && scrollToBottomButtonVisible)
            scrollToBottomButtonVisible = scrollToBottomGroup.Object.Active = false;
    }

    private void SetUpSlots()
    {
        var data = Guild.GetPathOfGrowthData();
        var features = data.GetFeatures();
        slotsParent.DestroyAllChildren();
        slots.Clear();
        connections.Clear();
        stepCount = data.GetStatBonuses().Count;
        foreach (var (level, bonus) in data.GetStatBonuses())
        {
            float height = HeightOf(level);
            bool isLocked = GuildLevel < level;
            if (features.TryGetValue(level, out var feature))
            {
                var connection = connectionPrefab.Instantiate(slotsParent);
                connection.Rect.AnchoredPosition = new(0, height);
                connection.Sprite = isLocked ? connectionLocked : connectionUnlocked;
                connections[level] = connection;
                Add(specialUnlockAnchoredPositionX).SetUp(feature, isLocked, level);
            }
            Add(initialSlotAnchoredPosition.X).SetUp(bonus, isLocked || !IsPlayerReady(level), level);
            if (!isLocked)
                lastLevel = level;

            PathOfGrowthSlotController Add(float x)
            {
                var slot = slotPrefab.Instantiate(slotsParent);
                slot.Rect.AnchoredPosition = new(x, height);
                slot.button.Click.Add(() => OpenTooltip(slot));
                slots.Add(slot);
                return slot;
            }
        }
        float last = HeightOf(data.GetStatBonuses().Keys.Last()), bottom = initialSlotAnchoredPosition.Y - perSlotHeightDifference;
        progressSlider.Max = stepCount;
        progressSlider.Rect.AnchoredPosition = new(initialSlotAnchoredPosition.X, bottom);
        progressSlider.Rect.Size = new(60, last - bottom + Overhang);
        slotsContainer.Height = last + topPadding;
        scrollView.Changed.Add(_ => CloseTooltip());
        scrollToBottomButton.Click.Add(ScrollToLastUnlockedLevel);
        isSetup = true;
        ShowStanding();
    }

    private void OnPlayerLevelUp(int level) => UpdatePanel();

    public void UpdatePanel()
    {
        lastLevel = 0;
        foreach (var slot in slots)
        {
            bool isReached = GuildLevel >= slot.level;
            if (isReached)
                lastLevel = slot.level;
            slot.Locked(!isReached || !IsPlayerReady(slot.level));
            if (slot.feature)
                connections[slot.level].Sprite = isReached ? connectionUnlocked : connectionLocked;
        }
        ShowStanding();
    }

    private void ShowStanding()
    {
        progressSlider.Value = GuildLevel;
        currentStandingBar.Height = HeightOf(Math.Max(1, lastLevel)) + Overhang;
        heroPowerText.Text = ST.HeroPowerText(Guild.GetTotalClanHeroPowerContribution());
        UpdateStats();
        ScrollToLastUnlockedLevel();
    }

    private void UpdateStats()
    {
        statLinesContainer.DestroyAllChildren();
        statAmounts.Clear();
        foreach (var (level, presentation) in Guild.GetPathOfGrowthData().GetStatBonuses())
            if (AreBonusesActive(level))
                foreach (var bonus in presentation.bonuses)
                    statAmounts[bonus.type] = statAmounts.GetValueOrDefault(bonus.type) + bonus.value;
        int icon = ST.ContentManager.GetItemGradePresentationData(ItemRank.Basic).iconIndex;
        foreach (var (stat, amount) in statAmounts)
        {
            var line = statLinePrefab.Instantiate(statLinesContainer).mainLine;
            line.Text = $"<sprite index={icon}> {ContentDatabase.GetFormattedStatBonusText(stat, amount, includeIcon: false)}";
            line.TweenAlpha(1, 0.5).From(0);
        }
        CloseTooltip();
    }

    public void OpenTooltip(PathOfGrowthSlotController slot)
    {
        if (currentTooltip.OrNull() is { } open)
        {
            open.Object.Destroy();
            currentTooltip = null;
            if (open.level == slot.level && open.feature == slot.feature)
                return;
        }
        // Opening a tooltip scrolls the list, and scrolling closes tooltips. Prevent that for a moment.
        this.StopCall(TooltipTag);
        waitForTooltipDestroy = true;
        this.CallAfter(() => waitForTooltipDestroy = false, 0.75f, TooltipTag, isTimeScaleDependent: false);

        var data = Guild.GetPathOfGrowthData();
        int level = slot.level;
        var tooltip = currentTooltip = tooltipPrefab.Instantiate(slotsContainer);
        tooltip.level = level;
        tooltip.feature = slot.feature;
        string missing = GuildLevel < level ? GuildController.Clan("requires_clan_level_x", level) : "";
        if (slot.feature)
        {
            var feature = data.GetFeatures()[level];
            tooltip.SetUp(GuildController.Clan(feature.nameLocaleKey, feature.tier), GuildController.Clan(feature.descriptionLocaleKey), missing, 35);
            tooltip.SetCheckmark(GuildLevel >= level);
        }
        else
        {
            var bonus = data.GetStatBonuses()[level];
            if (!IsPlayerReady(level))
                missing += (missing.Length > 0 ? "<br>" : "") + GuildController.Clan("requires_player_level_x", RequiredPlayerLevel(level));
            string bonusText = string.Concat(bonus.bonuses.Select(static stat => ContentDatabase.GetFormattedStatBonusText(stat.type, stat.value) + "\n"));
            tooltip.SetUp(GuildController.Clan(bonus.nameLocaleKey, bonus.tier), bonusText, missing, 42);
            tooltip.SetCheckmark(AreBonusesActive(level));
        }
        var position = slot.Rect.AnchoredPosition;
        tooltip.Rect.AnchoredPosition = position + new Vector2(slot.feature ? -80 : 80, 250);
        ScrollToSpecificLevel(level);
    }

    public void CloseTooltip()
    {
        if (waitForTooltipDestroy)
            return;
        currentTooltip.OrNull()?.Object.Destroy();
        currentTooltip = null;
    }

    public void ScrollToSpecificLevel(int level)
    {
        Tweens.Stop(scrollView);
        scrollView.TweenScrollY(ScrollPositionOf(level), 0.5);
    }

    public void ScrollToLastUnlockedLevel()
    {
        Tweens.Stop(scrollToBottomGroup);
        scrollToBottomGroup.TweenAlpha(0, 0.5);
        Tweens.Stop(scrollView);
        if (isAnimatingScroll)
        {
            isAnimatingScroll = false;
            scrollView.Viewport.LayoutNow();
            scrollView.VerticalPosition = CurrentLevelPosition + 0.075f;
            scrollView.TweenScrollY(CurrentLevelPosition, 0.65);
        }
        else
            scrollView.TweenScrollY(CurrentLevelPosition, 0.5);
        scrollToBottomButtonVisible = scrollToBottomGroup.Object.Active = false;
        scrollToBottomDisabled = true;
        this.CallAfter(() => scrollToBottomDisabled = false, 0.5f, isTimeScaleDependent: false);
    }

    private void AnimateIn()
    {
        summaryBox.TweenAnchoredY(summaryHeight, 0.75).From(summaryHeight + 300).Ease(Ease.OutBack);
        for (int i = 0; i < leaves.Length; i++)
            leaves[i].TweenAnchoredY(originalLeavesPositions[i], 0.65).From(-100);
    }
}
