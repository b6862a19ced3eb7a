namespace Game;

/// <summary>The window of one building. Shows its 3D model, its income and bonuses, and the next upgrade.</summary>
public class BuildingsPanel : PlainWindow
{
    public enum InspectDetailsTab
    {
        Stats = 0,
        Income = 1,
        ConstructionTime = 2,
        ConstructionCost = 3,
    }

    private const int IncomeMinutes = BuildingFeatureSettings.generationInterval / 60;
    private const float StatGroupYAtMaxLevel = -62;
    private const float LightIntensity = 3.25f;
    private const double FadeSeconds = 0.25;

    /// <summary>Maximum height of the 3D model. Taller buildings are scaled down.</summary>
    private const float MaxModelHeight = 5.6f;

    private const int SparkCount = 70;

    public CanvasGroup canvasGroup = null!;
    public Button infoButton = null!;
    public Button inspectStatsButton = null!;
    public Button inspectNextLevelButton = null!;
    public Button constructionStartButton = null!;
    public Button skipDurationButton = null!;

    public Label nameText = null!;
    public Label currentIncomeText = null!;
    public Label nextIncomeText = null!;
    public Label nextLevelTitle = null!;
    public Label nextIncomeTitle = null!;
    public Label constructionTimeText = null!;
    public Label constructionCostText = null!;
    public Label constructionStartText = null!;
    public Label heroPowerText = null!;
    public SceneObject maxLevelText = null!;
    public SceneObject nextLevelGroup = null!;
    public RectTransform statGroup = null!;
    public RectTransform statContainer = null!;
    public StatLineController statLinePrefab = null!;

    /// <summary>Shown while the building is under construction.</summary>
    public SceneObject contructingText = null!;
    public SceneObject progressGroup = null!;
    public Slider progressSlider = null!;
    public Label progressText = null!;
    public Label timeLeftText = null!;
    public Label constructionInProgressText = null!;

    /// <summary>Parent of the building's 3D model.</summary>
    public Transform stageParent = null!;
    public Image stageLight = null!;
    public UiSparks appearVfx = null!;
    public UiSparks completeVfx = null!;
    public UiSparks constructionVfx = null!;

    public CanvasGroup inspectDetails = null!;
    public Button inspectDetailsCloseButton = null!;
    public Button inspectDetailsBg = null!;
    public ScrollView inspectDetailsScroll = null!;
    public RectTransform inspectDetailsContainer = null!;
    public SceneObject separatorPrefab = null!;
    public StatLineController detailLinePrefab = null!;

    /// <summary>Tabs of the level overview, in the order of <see cref="InspectDetailsTab"/>.</summary>
    public List<Button> tabButtons = [];
    public Sprite tabSelectedSprite = null!;
    public Sprite tabUnselectedSprite = null!;

    /// <summary>Text color of levels that the building has reached. On the income tab, only its current level has this color.</summary>
    public Color availableColor = new(1, 0.775f, 0.6f);

    public Color disabledColor = new(0.125f, 0.2f, 0.27f);

    /// <summary>Whether closing this window opens the list of all buildings again.</summary>
    [NotAuthored] public bool openAllBuildingsPanelOnClose;

    [NotAuthored] public BuildingData? viewBuildingData;
    [NotAuthored] public WorldBuildingType viewBuildingType;
    [NotAuthored] public SceneObject? currentBuildingPrefab;
    private System.Numerics.Vector3 parentInitialScale;
    private InspectDetailsTab inspectedTab;

    private static UIManager UI => ST.UIManager;

    private static BuildingsController Buildings => ST.GameplayManager.buildingsController;

    private WorldBuildingPresentationData Kind => Buildings.GetBuildingPresentation(viewBuildingType);

    protected override CanvasGroup Content => canvasGroup;

    /// <summary>Closes immediately, because the 3D model can't fade out.</summary>
    protected override (float Seconds, float Size) Exit => (0, 1);

    protected override string CloseSound => "ButtonNegative";

    protected override void Created()
    {
        infoButton.Click.Add(() => OpenInspectDetails(InspectDetailsTab.Income, ignoreAnim: false));
        inspectNextLevelButton.Click.Add(() => OpenInspectDetails(InspectDetailsTab.Income, ignoreAnim: false));
        inspectStatsButton.Click.Add(() => OpenInspectDetails(InspectDetailsTab.Stats, ignoreAnim: false));
        inspectDetailsCloseButton.Click.Add(CloseInspectDetails);
        inspectDetailsBg.Click.Add(CloseInspectDetails);
        foreach (var tab in Enum.GetValues<InspectDetailsTab>())
            tabButtons[(int)tab].Click.Add(() => OpenInspectDetails(tab, ignoreAnim: true));
        skipDurationButton.Click.Add(OnSkipDurationClick);
        constructionStartButton.ExplainLock(() => viewBuildingData is { } building ? BuildingDialogs.WhatLacks(building) : null);
        inspectDetails.Object.Active = false;
        parentInitialScale = stageParent.LocalScale;
    }

    protected override void FirstFrame()
    {
        base.FirstFrame();
        ST.CurrencyManager.OnCurrencyChange += OnCurrencyChange;
        UI.HideOverlayCanvas(true);
        UI.UnHideHeaderCanvas();
        UI.headerController.OrNull()?.SwitchToMenuView();
        UI.UnHideOverlayCanvas();
        ST.AudioManager.PlaySound("ConstructionUi");
        appearVfx.Burst(SparkCount);
        AnimateModel();
    }

    private void AnimateModel()
    {
        Tweens.Stop(stageParent);
        stageParent.TweenScale(parentInitialScale, 0.75).From(parentInitialScale * 1.2f).Ease(Ease.OutBounce);
        Tweens.Stop(stageLight);
        stageLight.TweenAlpha(LightIntensity / 4, 1).From(0);
    }

    public void ShowBuildingsPanel(string buildingId, WorldBuildingType type)
    {
        Subscribe(false);
        viewBuildingData = ST.SaveManager.playerWorldData.Buildings.GetValueOrDefault(buildingId);
        viewBuildingType = type;
        Subscribe(true);
        viewBuildingData?.isDiscovered = true;
        UpdateSelf();
    }

    private void Subscribe(bool subscribe)
    {
        if (viewBuildingData is not { } building)
            return;
        if (subscribe)
        {
            building.OnConstructionStart += ConstructionStarted;
            building.OnConstructionComplete += ConstructionCompleted;
            return;
        }
        building.OnConstructionStart -= ConstructionStarted;
        building.OnConstructionComplete -= ConstructionCompleted;
    }

    private void ConstructionStarted()
    {
        appearVfx.Burst(SparkCount);
        ST.AudioManager.PlaySound("ConstructionUi");
        ST.AudioManager.PlaySound("ConstructionStart");
        AnimateModel();
        UpdateSelf();
    }

    private void ConstructionCompleted()
    {
        completeVfx.Burst(SparkCount * 2);
        ST.AudioManager.PlaySound("ConstructionComplete");
        AnimateModel();
        UpdateSelf();
        // Also show the new level in the overview of all levels, unless it is closed or closing.
        if (inspectDetails is { Object.Active: true, Interactable: true })
            OpenInspectDetails(inspectedTab, ignoreAnim: true);
    }

    private void OnCurrencyChange(CurrencyType currency, long before, long now) => UpdateSelf();

    /// <summary>Refreshes the window. Calls within the same frame are combined.</summary>
    public void UpdateSelf() => this.OnceSoon(Refresh);

    private void Refresh()
    {
        if (viewBuildingData is not { } building)
            return;
        int level = building.level;
        bool isBuilt = level >= 1, isLast = level >= BuildingFeatureSettings.maxBuildingLevel, isBeingBuilt = building.isUnderConstruction;

        currentBuildingPrefab.OrNull()?.Destroy();
        currentBuildingPrefab = BuildingFeatureSettings.GetBuildingPrefab(Kind, level).Instantiate(stageParent);
        currentBuildingPrefab.SetLayerOfTree(Layer.UI);
        if (currentBuildingPrefab.GetInChildren<MeshRenderer>() is { LocalBounds: var bounds })
        {
            float scale = MathF.Min(1, MaxModelHeight / bounds.Size.Y);
            currentBuildingPrefab.Transform.LocalScale *= scale;
            // Center the model. Some buildings are wider on one side, and would be cut off.
            currentBuildingPrefab.Transform.LocalPosition = -scale * bounds.Center with { Y = 0 };
        }

        constructionVfx.Rate = isBeingBuilt ? 14 : 0;
        contructingText.Active = progressGroup.Active = isBeingBuilt;
        constructionStartButton.Object.Active = !isBeingBuilt && !isLast;
        if (isBeingBuilt)
            ShowProgress(building);
        constructionInProgressText.Text = BuildingDialogs.BuildingsText("construction_in_progress");

        maxLevelText.Active = isLast;
        nextLevelGroup.Active = !isLast;
        if (isLast)
            statGroup.AnchoredPosition = statGroup.AnchoredPosition with { Y = StatGroupYAtMaxLevel };
        else
            OfferConstruction(building);

        currentIncomeText.Text = isBuilt ? Income(level) : "-";
        nextIncomeText.Text = Income(level + 1);
        constructionCostText.Text = BuildingDialogs.Amounts(BuildingDialogs.NextPrice(building), marksMissing: !isBeingBuilt);
        constructionTimeText.Text = ST.FormatSecondsNoZero(BuildingFeatureSettings.GetBuildDurationForLevel(level + 1));
        nextLevelTitle.Text = isBuilt
            ? $"{BuildingDialogs.BuildingsText("next_level_details")} ({level + 1})"
            : BuildingDialogs.BuildingsText("construction_details");
        nextIncomeTitle.Text = ST.Text(isBuilt ? "next_income" : "income");
        heroPowerText.Text = ST.HeroPowerText(isBuilt ? Buildings.GetBuildingPower(building) : (long)BuildingFeatureSettings.baseBuildingPower);
        nameText.Text = ST.ContentManager.GetBuildingName(viewBuildingType) + (isBuilt ? $" {ST.Text("level")} {level}" : "")
            + (isBeingBuilt ? $" -> {level + 1}" : "");
        ShowStats(level);
    }

    private string Income(int level) => $"{Amounts(level)} /{ST.FormatToMinutes(BuildingFeatureSettings.generationInterval, abbreviated: true)}";

    private string Amounts(int level) => BuildingDialogs.Amounts(BuildingFeatureSettings.GetGenerationAmountForLevel(Kind, level));

    private void OfferConstruction(BuildingData building)
    {
        bool canPay = BuildingDialogs.CanPay(building);
        constructionStartButton.Interactable = canPay;
        constructionStartButton.Click.Clear();
        if (canPay)
            constructionStartButton.Click.Add(OnConstructionStartClick);
        constructionStartText.Text = BuildingDialogs.BuildingsText(
            !canPay ? "building_not_enough_resources" : building.level >= 1 ? "upgrade_the_building" : "start_the_construction");
    }

    private void ShowStats(int level)
    {
        statContainer.DestroyAllChildren();
        var reached = BuildingFeatureSettings.GetTotalStatBuffs(Kind, level);
        foreach (var (stat, buff) in Kind.buildingStatBuffs)
        {
            bool isReached = reached.TryGetValue(stat, out float amount);
            string text = Bonus(stat, isReached ? amount : buff.baseAmount, isReached);
            AddLine(
                statLinePrefab, statContainer, $"{ST.Text("level")} {Math.Max(1, buff.afterLevel)}: {text}", isReached ? availableColor : disabledColor);
        }
    }

    /// <summary>Returns the text for a stat bonus. The amount is green only if the building has reached the level.</summary>
    private static string Bonus(Stat stat, float amount, bool isReached)
    {
        string text = ContentDatabase.GetFormattedStatBonusText(stat, amount, includeIcon: false);
        return isReached ? text : text.Replace("<color=green>", "").Replace("</color>", "");
    }

    private static void AddLine(StatLineController template, Transform list, string text, Color color)
    {
        var line = template.Instantiate(list);
        line.Object.Active = true;
        line.mainLine.Text = text;
        line.mainLine.Color = color;
    }

    protected override void Frame()
    {
        if (viewBuildingData is { isUnderConstruction: true } building)
            ShowProgress(building);
    }

    private void ShowProgress(BuildingData building)
    {
        float progress = 1 - building.GetRemainingTimeNormalized();
        progressSlider.Value = progress;
        progressText.Text = $"{progress * 100:F0}%";
        timeLeftText.Text = ST.FormatSeconds(building.GetRemainingTime());
        skipDurationButton.Interactable = building.CanSkip;
    }

    public void OnConstructionStartClick() => BuildingDialogs.AskToBuild(viewBuildingData);

    public void OnSkipDurationClick()
    {
        if (viewBuildingData is { } building)
            BuildingDialogs.AskToSpeedUp(building, UpdateSelf);
    }

    /// <summary>Opens the overview of all levels, or switches it to another tab.</summary>
    public void OpenInspectDetails(InspectDetailsTab tab, bool ignoreAnim)
    {
        if (!Enum.IsDefined(tab))
            throw new ArgumentOutOfRangeException(nameof(tab), tab, null);
        inspectedTab = tab;
        Tweens.Stop(inspectDetails);
        Tweens.Stop(inspectDetails.Transform);
        inspectDetails.Object.Active = inspectDetails.Interactable = true;
        inspectDetails.Alpha = 1;
        inspectDetails.Transform.LocalScale = System.Numerics.Vector3.One;
        if (!ignoreAnim)
        {
            inspectDetails.TweenAlpha(1, FadeSeconds).From(0);
            inspectDetails.Transform.TweenScale(1, FadeSeconds).From(0.9f);
        }
        for (int i = 0; i < tabButtons.Count; i++)
            tabButtons[i].Normal = i == (int)tab ? tabSelectedSprite : tabUnselectedSprite;
        inspectDetailsContainer.DestroyAllChildren();
        inspectDetailsScroll.VerticalPosition = 1;

        int level = viewBuildingData?.level ?? 0;
        for (int each = 1; each <= BuildingFeatureSettings.maxBuildingLevel; each++)
        {
            string gap = tab == InspectDetailsTab.ConstructionTime ? "   " : "  ";
            AddLine(
                detailLinePrefab, inspectDetailsContainer, $"<b>{ST.Text("level_x", each)}:</b>{gap}{Describe(tab, each, level)}", ColorOf(tab, each, level));
        }
        separatorPrefab.Instantiate(inspectDetailsContainer).Active = true;
        AddLine(detailLinePrefab, inspectDetailsContainer, Total(tab), Color.White);
    }

    private Color ColorOf(InspectDetailsTab tab, int each, int level) => tab switch
    {
        InspectDetailsTab.Income => each == level ? availableColor : disabledColor,
        InspectDetailsTab.ConstructionTime or InspectDetailsTab.ConstructionCost when each == level + 1 => Color.White,
        _ => each <= level ? availableColor : disabledColor,
    };

    private string Describe(InspectDetailsTab tab, int each, int level)
    {
        switch (tab)
        {
            case InspectDetailsTab.Income:
                return $"{Amounts(each)} / {ST.Text("time_label_minutes", IncomeMinutes)}";
            case InspectDetailsTab.Stats:
                return string.Join(
                    "   ", BuildingFeatureSettings.GetBuildingStatBuffs(Kind, each).Select(buff => Bonus(buff.Key, buff.Value, each <= level) + "   "));
            default:
                string text = tab == InspectDetailsTab.ConstructionTime
                    ? ST.FormatSecondsNoZero(BuildingFeatureSettings.GetBuildDurationForLevel(each))
                    : BuildingDialogs.Amounts(BuildingFeatureSettings.GetConstructionCostForLevel(Kind, each));
                return each <= level ? $"<s>{text}</s>" : each == level + 1 ? $"{text} ({ST.Text("next_level")})" : text;
        }
    }

    private string Total(InspectDetailsTab tab)
    {
        var levels = Enumerable.Range(1, BuildingFeatureSettings.maxBuildingLevel);
        switch (tab)
        {
            case InspectDetailsTab.Income:
                return BuildingDialogs.BuildingsText(
                    "buildings_max_cap_hour", BuildingFeatureSettings.generationInterval * BuildingFeatureSettings.maxIntervalRepeatForGeneration / 3600);
            case InspectDetailsTab.ConstructionTime:
                return Titled("total_construction_time", ST.FormatSecondsNoZero(levels.Sum(BuildingFeatureSettings.GetBuildDurationForLevel)));
            case InspectDetailsTab.ConstructionCost:
                var costs = new OrderedDictionary<CurrencyType, long>();
                foreach (int each in levels)
                    foreach (var (currency, amount) in BuildingFeatureSettings.GetConstructionCostForLevel(Kind, each))
                        costs[currency] = costs.GetValueOrDefault(currency) + amount;
                return Titled("total_construction_cost", BuildingDialogs.Amounts(costs));
            default:
                var stats = BuildingFeatureSettings.GetTotalStatBuffs(Kind, BuildingFeatureSettings.maxBuildingLevel);
                return Titled("total_at_max_level", string.Join("   ", stats.Select(static buff => Bonus(buff.Key, buff.Value, isReached: true))));
        }

        static string Titled(string key, string text) => $"<b>{BuildingDialogs.BuildingsText(key)}:</b>  {text}";
    }

    public void CloseInspectDetails()
    {
        inspectDetails.Interactable = false;
        inspectDetails.Transform.TweenScale(0.9f, FadeSeconds);
        inspectDetails.TweenAlpha(0, FadeSeconds).OnEnd(() => inspectDetails.Object.Active = false);
    }

    protected override void Closing()
    {
        UI.HideOverlayCanvas(false);
        if (openAllBuildingsPanelOnClose)
            UI.OpenAllBuildingsPanel();
    }
}
