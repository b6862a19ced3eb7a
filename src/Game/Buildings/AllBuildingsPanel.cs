namespace Game;

/// <summary>The window that lists all of the player's buildings. A second tab sells building materials.</summary>
public class AllBuildingsPanel : Component
{
    public enum BuildingsPanelTab
    {
        Buildings = 0,
        Shop = 1,
    }

    /// <summary>The objects that are visible while a tab is selected.</summary>
    [Authored]
    public class TabPage
    {
        public List<SceneObject> parts = [];
    }

    /// <summary>Position of each currency in the currency row. Currencies that aren't listed come last.</summary>
    public static readonly OrderedDictionary<CurrencyType, int> CustomCurrencyOrder = new()
    {
        [CurrencyType.Stone] = 0,
        [CurrencyType.Oak] = 1,
        [CurrencyType.Willow] = 2,
        [CurrencyType.Yew] = 3,
        [CurrencyType.Magic] = 4,
        [CurrencyType.Elder] = 5,
        [CurrencyType.JewelDust] = 6,
        [CurrencyType.DuvivirovurEssence] = 7,
        [CurrencyType.Gold] = 8,
        [CurrencyType.Gem] = 9,
    };

    private const double FadeSeconds = 0.25;

    public GenericPopUpBehaviourScaleDown popUpBehaviour = null!;
    public BuildingCard buildingCardPrefab = null!;
    public RectTransform buildingCardContainer = null!;
    public CurrencyContainerController currencyContainerPrefab = null!;
    public RectTransform currencyContainer = null!;
    public StatLineController statLinePrefab = null!;
    public Button panelCloseButton = null!;
    public Button totalBonusButton = null!;
    public Button totalProductionButton = null!;
    public Label heroPowerText = null!;
    public SceneObject noBuildingsOwnedGroup = null!;
    public ExtraShopDisplayer extraShopDisplayer = null!;
    public SceneObject shopRedDot = null!;

    public CanvasGroup totalDetails = null!;
    public RectTransform totalDetailsContainer = null!;

    /// <summary>Shown while there are no totals.</summary>
    public SceneObject noTotals = null!;
    public Button totalDetailsBg = null!;
    public Label totalDetailsTitle = null!;

    public OrderedDictionary<BuildingsPanelTab, TabPage> tabToPanel = [];
    public OrderedDictionary<BuildingsPanelTab, GenericTabButton> tabButtons = [];

    [NotAuthored] public readonly List<BuildingCard> activeCards = [];
    [NotAuthored] public readonly OrderedDictionary<CurrencyType, CurrencyContainerController> activeCurrencyContainers = [];
    [NotAuthored] public bool ready;
    [NotAuthored] public BuildingsPanelTab? activeTab;
    private double _nextSortTime, _nextCurrencyTime;
    private bool isForced;

    private static OrderedDictionary<string, BuildingData> Owned => ST.SaveManager.playerWorldData.Buildings;

    protected override void FirstFrame()
    {
        SetUp();
        foreach (var (tab, button) in tabButtons)
        {
            button.GetButton().Click.Clear();
            button.GetButton().Click.Add(() => SwitchToTab(tab));
        }
        panelCloseButton.Click.Add(Close);
        totalBonusButton.Click.Add(OnTotalBonusButtonClick);
        totalProductionButton.Click.Add(OnTotalProductionButtonClick);
        totalDetailsBg.Click.Add(OnCloseTotalDetailsButtonClick);
        totalDetails.Object.Active = false;
        SwitchToTab(BuildingsPanelTab.Buildings);
    }

    protected override void Activated() => ST.CurrencyManager.OnCurrencyChange.While(this, OnCurrencyChange);

    private void OnCurrencyChange(CurrencyType currency, long before, long now) => UpdateSelf(forced: true);

    public void SetUp()
    {
        noBuildingsOwnedGroup.Active = Owned.Count == 0;
        if (Owned.Count == 0)
            return;
        foreach (var (uid, building) in Owned)
        {
            var card = buildingCardPrefab.Instantiate(buildingCardContainer);
            card.SetUp(uid, building, this);
            activeCards.Add(card);
        }
        SyncCurrencyContainers();
        SortBuildingCards();
        ready = true;
    }

    public void SwitchToTab(BuildingsPanelTab tab)
    {
        if (activeTab == tab)
            return;
        if (!tabToPanel.ContainsKey(tab))
            throw new ArgumentOutOfRangeException(nameof(tab), tab, null);
        ST.AudioManager.PlaySound("ClickSound", isForced: true);
        activeTab = tab;
        foreach (var (each, page) in tabToPanel)
            foreach (var part in page.parts)
            {
                part.Active = each == tab;
                if (part.Active)
                    part.Transform.TweenScale(1, 0.5).From(1.05f);
            }
        foreach (var (each, button) in tabButtons)
            button.SetSelected(each == tab);
        ST.UIManager.disableCurrencyNotification = false;
        if (tab == BuildingsPanelTab.Shop)
            extraShopDisplayer.SetUp(ExtraShopType.BuildingResources);
        else
            ST.AudioManager.PlaySound("ConstructionUi");
    }

    /// <summary>If <paramref name="forced"/>, the next frame refreshes all cards, not only those whose building has changed.</summary>
    public void UpdateSelf(bool forced) => isForced |= forced;

    protected override void Frame()
    {
        if (!ready)
            return;
        if (activeTab == BuildingsPanelTab.Buildings)
        {
            foreach (var card in activeCards)
                card.UpdateSelf(isForced);
            isForced = false;
            if (Time.Now >= _nextSortTime)
            {
                _nextSortTime = Time.Now + 1;
                UpdateHeroPower();
                SortBuildingCards();
            }
            if (Time.Now >= _nextCurrencyTime)
            {
                _nextCurrencyTime = Time.Now + 3;
                SyncCurrencyContainers();
            }
        }
        UpdateRedDotShop();
    }

    public void UpdateHeroPower() =>
        heroPowerText.Text = ST.HeroPowerText(ST.SaveManager.playerAccountData.totalBuildingPower);

    public void UpdateRedDotShop() =>
        shopRedDot.Active = ST.GameplayManager.extraShopController.OrNull()?.AnyFreePacksAvailableForClaim(ExtraShopType.BuildingResources) == true;

    /// <summary>Sorts the cards: income to collect, under construction, other buildings by descending level, fully upgraded, undiscovered.</summary>
    public void SortBuildingCards()
    {
        if (activeCards.Count < 2)
            return;
        var sorted = activeCards.OrderBy(static card => card.GetBoundBuilding() is var b
            ? (b.accumulatedTimes < 1, !b.isUnderConstruction, !b.isDiscovered, b.level >= BuildingFeatureSettings.maxBuildingLevel, -b.level) : default)
            .ToList();
        activeCards.Clear();
        activeCards.AddRange(sorted);
        for (int i = 0; i < activeCards.Count; i++)
            Place(activeCards[i].Transform, i);
    }

    /// <summary>Moves an item to a position in its list, unless it is already there. Every move triggers a new layout.</summary>
    private static void Place(Transform item, int index)
    {
        if (item.SiblingIndex != index)
            item.SiblingIndex = index;
    }

    /// <summary>Updates the currency row, which shows the player's gems and each currency that the next levels cost.</summary>
    public void SyncCurrencyContainers()
    {
        var needed = Owned.Values.SelectMany(static building => BuildingDialogs.NextPrice(building).Keys).Append(CurrencyType.Gem).Distinct()
            .OrderBy(static currency => CustomCurrencyOrder.GetValueOrDefault(currency, int.MaxValue))
            .ThenBy(static currency => currency.ToString(), StringComparer.Ordinal).ToList();
        foreach (var unneeded in activeCurrencyContainers.Keys.Except(needed).ToList())
        {
            activeCurrencyContainers[unneeded].Object.Destroy();
            activeCurrencyContainers.Remove(unneeded);
        }
        for (int i = 0; i < needed.Count; i++)
        {
            if (!activeCurrencyContainers.TryGetValue(needed[i], out var container))
            {
                container = activeCurrencyContainers[needed[i]] = currencyContainerPrefab.Instantiate(currencyContainer);
                container.SetUp(needed[i]);
            }
            Place(container.Transform, i);
        }
    }

    public void OnTotalProductionButtonClick()
    {
        OpenTotals("total_building_production");
        var sums = new OrderedDictionary<CurrencyType, long>();
        foreach (var building in Owned.Values)
            foreach (var (currency, amount) in BuildingFeatureSettings.GetGenerationAmountForLevel(building.presentationData, building.level))
                sums[currency] = sums.GetValueOrDefault(currency) + (long)amount * BuildingFeatureSettings.maxIntervalRepeatForGeneration;
        foreach (var (currency, amount) in sums)
            AddTotal($"<sprite name=\"{ST.CurrencyManager.GetCurrencyTag(currency)}\"> {ST.FormatNumber(amount)}").FontSize *= 1.25f;
    }

    public void OnTotalBonusButtonClick()
    {
        OpenTotals("total_building_stat_bonus");
        var sums = new OrderedDictionary<Stat, float>();
        foreach (var building in Owned.Values)
            foreach (var (stat, amount) in BuildingFeatureSettings.GetTotalStatBuffs(building.presentationData, building.level))
                sums[stat] = sums.GetValueOrDefault(stat) + amount;
        var basic = ST.ContentManager.GetItemGradePresentationData(ItemRank.Basic);
        foreach (var (stat, amount) in sums)
            AddTotal($"<sprite index={basic.iconIndex}> {ContentDatabase.GetFormattedStatBonusText(stat, amount, includeIcon: false)}").Color = basic.color;
    }

    private void OpenTotals(string titleKey)
    {
        totalDetailsContainer.DestroyAllChildren();
        noTotals.Active = true;
        totalDetailsTitle.Text = BuildingDialogs.BuildingsText(titleKey);
        totalDetails.Object.Active = true;
        totalDetails.TweenAlpha(1, FadeSeconds).From(0);
        totalDetails.Transform.TweenScale(1, FadeSeconds).From(1.05f);
    }

    private Label AddTotal(string text)
    {
        noTotals.Active = false;
        var line = statLinePrefab.Instantiate(totalDetailsContainer);
        line.Object.Active = true;
        line.mainLine.Text = text;
        return line.mainLine;
    }

    public void OnCloseTotalDetailsButtonClick()
    {
        Tweens.Stop(totalDetails);
        Tweens.Stop(totalDetails.Transform);
        totalDetails.Object.Active = false;
    }

    /// <summary>Switches from the shop tab back to the buildings. On the buildings tab, closes the window.</summary>
    public void Close()
    {
        if (activeTab == BuildingsPanelTab.Buildings)
            popUpBehaviour.Close();
        else
            SwitchToTab(BuildingsPanelTab.Buildings);
    }
}
