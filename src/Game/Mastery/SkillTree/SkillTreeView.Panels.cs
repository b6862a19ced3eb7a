namespace Game;

// The panels with the remaining soul gems, hero power, stat bonuses and perks.
public partial class SkillTreeView
{
    private const int PerkLevels = 5;

    public Label? heroPowerText;
    public Label playerSoulGemsText = null!;
    public Label playerSoulGemsExpandedText = null!;
    public Label? redTotalText, yellowTotalText, greenTotalText;

    public GenericTabButton statBonusesTabButton = null!;
    public GenericTabButton specialitiesTabButton = null!;
    public RectTransform statsGroup = null!;
    public RectTransform specialitiesGroup = null!;
    public StatLineController statLinePrefab = null!;
    public RectTransform statLineContainer = null!;

    /// <summary>Shown while there are fewer than three stat bonuses.</summary>
    public SceneObject upgradeMoreText = null!;

    public GenericTabButton redSpecialitiesTabButton = null!;
    public GenericTabButton yellowSpecialitiesTabButton = null!;
    public GenericTabButton greenSpecialitiesTabButton = null!;
    public SpecialityLineController specialityLinePrefab = null!;
    public RectTransform specialityLineContainer = null!;
    public ScrollView? specialityLineScrollRect;

    [NotAuthored] public SkillTreeNodeType selectedSpecialityTabType = SkillTreeNodeType.Red;
    [NotAuthored] public TabGroupType selectedTabGroupType = TabGroupType.StatBonuses;

    public enum TabGroupType
    {
        StatBonuses = 0,
        Specialities = 1,
    }

    private SkillTreeColorCounts Counts => rules.CountColors(levels);

    private long Spent => Counts.TotalCost;

    private long GetRemainingBudget() => Math.Max(0, Data.playerEarnedSoulGems - Spent);

    private static string Gems(long amount) => $"<sprite name=\"soulGem\"> {amount:N0}";

    private void WireTabs()
    {
        statBonusesTabButton.GetButton().Click.Add(() => OnTabChange(TabGroupType.StatBonuses));
        specialitiesTabButton.GetButton().Click.Add(() => OnTabChange(TabGroupType.Specialities));
        foreach (var (tab, type) in ColorTabs)
            tab.GetButton().Click.Add(() =>
            {
                selectedSpecialityTabType = type;
                UpdateSpecialityLinesView();
            });
    }

    private (GenericTabButton Tab, SkillTreeNodeType Type)[] ColorTabs =>
    [
        (redSpecialitiesTabButton, SkillTreeNodeType.Red), (yellowSpecialitiesTabButton, SkillTreeNodeType.Yellow),
        (greenSpecialitiesTabButton, SkillTreeNodeType.Green),
    ];

    private void OnTabChange(TabGroupType type)
    {
        selectedTabGroupType = type;
        bool showsStats = type == TabGroupType.StatBonuses;
        statBonusesTabButton.SetSelected(showsStats);
        specialitiesTabButton.SetSelected(!showsStats);
        statsGroup.Object.Active = showsStats;
        specialitiesGroup.Object.Active = !showsStats;
        UpdateStatBonusesView();
        UpdateSpecialityLinesView();
    }

    private void RefreshPanelsSoon() => this.OnceSoon(RefreshPanels);

    private void RefreshPanels()
    {
        UpdateStatBonusesView();
        UpdateSpecialityLinesView();
        heroPowerText?.Text = ST.HeroPowerText(Data.CalculateHeroPowerForActiveTree());
        ST.GameplayManager.CalculatePlayerPower();
        _active.GetValueOrDefault(0)?.SetSpentDisplay(Spent);
    }

    public void UpdateTotalsUI()
    {
        var counts = Counts;
        redTotalText?.Text = counts.red.ToString();
        yellowTotalText?.Text = counts.yellow.ToString();
        greenTotalText?.Text = counts.green.ToString();
        playerSoulGemsText.Text = playerSoulGemsExpandedText.Text = Gems(GetRemainingBudget());
    }

    private void OnSoulGemsChanged()
    {
        UpdateTotalsUI();
        UpdateFastModeVisibility();
        // The player may now be able to afford the selected node.
        UpdateTooltipIfShowing(_tooltip.NodeIndex);
    }

    private void UpdateStatBonusesView()
    {
        if (selectedTabGroupType != TabGroupType.StatBonuses)
            return;
        statLineContainer.Object.DestroyChildren();
        var bonuses = Data.GetActivePresetStatBonuses();
        foreach (var (stat, amount) in bonuses.OrderBy(b => Order(SkillTreeNodePreset.TypeOf(b.Key))).ThenBy(b => b.Key.ToString(), StringComparer.Ordinal))
        {
            var color = SkillTreeNodePreset.TypeOf(stat);
            var line = statLinePrefab.Instantiate(statLineContainer);
            line.Object.Active = true;
            int icon = ST.ContentManager.GetItemGradePresentationData(RankFor(color)).iconIndex;
            line.mainLine.Text = $"<sprite index={icon}> {ContentDatabase.GetFormattedStatBonusText(stat, amount, includeIcon: false)}";
            line.mainLine.Color = SkillTreeNodePresets.GetSkillNodeColor(color);
        }
        upgradeMoreText.Active = bonuses.Count < 3;

        static int Order(SkillTreeNodeType type) => type switch
        {
            SkillTreeNodeType.Red => 0,
            SkillTreeNodeType.Yellow => 1,
            SkillTreeNodeType.Green => 2,
            _ => 3,
        };

        static ItemRank RankFor(SkillTreeNodeType type) => type switch
        {
            SkillTreeNodeType.Red => ItemRank.Divine,
            SkillTreeNodeType.Yellow => ItemRank.Ascended,
            SkillTreeNodeType.Green => ItemRank.Common,
            _ => ItemRank.Basic,
        };
    }

    private void UpdateSpecialityLinesView()
    {
        if (selectedTabGroupType != TabGroupType.Specialities)
            return;
        foreach (var (tab, type) in ColorTabs)
            tab.SetSelected(type == selectedSpecialityTabType);
        specialityLineContainer.Object.DestroyChildren();
        var perks = ST.GameplayManager.pathOfAscensionController;
        for (int level = 1; level <= PerkLevels; level++)
        {
            var line = specialityLinePrefab.Instantiate(specialityLineContainer);
            line.Object.Active = true;
            line.Setup(
                selectedSpecialityTabType, perks.GetRequirementForTypeLevel(selectedSpecialityTabType, level), level,
                perks.IsPerkActive(selectedSpecialityTabType, level));
        }
    }
}
