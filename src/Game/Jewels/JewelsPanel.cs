using System.Collections;
using System.Numerics;

namespace Game;

/// <summary>The jewels page, with tabs for the collection, the global bonuses, carving and the shop.</summary>
public partial class JewelsPanel : Component
{
    // Keys of settings that are stored on this device.
    public const string PP_PreviewMaxed = "Jewels_PreviewMaxed", PP_MainFilter = "Jewels_MainFilter", PP_SubFilter = "Jewels_SubFilter",
        PP_OwnedOnly = "Jewels_OwnedOnly", PP_StatFilterIndex = "Jewels_StatFilterIndex", PP_QuickEquip = "Jewels_QuickEquip";

    private const float redDotInterval = 0.5f;

    private static readonly Stat[] statsWithoutFilter =
    [
        Stat.CurrentHp, Stat.Knockback, Stat.Execute, Stat.IncreasedDamageTaken, Stat.CurrentHpLimit, Stat.DamageReduction, Stat.MovementSpeedCapExceed,
    ];

    public enum JewelsPanelTab
    {
        Main = 0,
        GlobalBonus = 1,
        Carving = 2,
        Shop = 3,
    }

    public enum JewelsMainFilter
    {
        All = 0,
        Equipped = 1,
        Red = 2,
        Green = 3,
        Yellow = 4,
    }

    public enum JewelsSubFilter
    {
        All = 0,
        Tier5 = 1,
        Tier4 = 2,
        Tier3 = 3,
        Tier2 = 4,
        Tier1 = 5,
    }

    /// <summary>Blocks clicks during the carving animation.</summary>
    public SceneObject inputBlocker = null!;

    public OrderedDictionary<JewelsPanelTab, RectTransform> tabToPanel = [];
    public OrderedDictionary<JewelsPanelTab, GenericTabButton> tabButtons = [];

    public RectTransform tiersContainer = null!;
    public JewelTierGroup jewelTierGroupPrefab = null!;
    public Toggle quickEquipToggle = null!;

    /// <summary>One button for each <see cref="JewelsMainFilter"/>, in the same order.</summary>
    public GenericButton[] mainFilterButtons = [];

    /// <summary>One button for each <see cref="JewelsSubFilter"/>, in the same order.</summary>
    public GenericButton[] subFilterButtons = [];
    public Toggle ownedOnlyToggle = null!;
    public Toggle previewMaxedJewels = null!;
    public DropDown statFilterDropdown = null!;
    public Button openFilters = null!;
    public Button doneFilters = null!;
    public Button bgFilters = null!;
    public CanvasGroup filterGroup = null!;

    public StatLineController statLinePrefab = null!;
    public RectTransform globalBonusStatsContainer = null!;
    public SceneObject globalBonusEmpty = null!;
    public Label globalBonusHeroPowerText = null!;

    public ExtraShopDisplayer _shopDisplayer = null!;
    public SceneObject redDotShop = null!;

    private readonly List<JewelTierGroup> tierGroups = [];
    private readonly List<Stat> statOptions = [];
    private JewelsMainFilter activeMainFilter;
    private JewelsSubFilter activeSubFilter;
    private JewelsPanelTab? activeTab;
    private bool filterOwnedOnly;
    private Stat? filterStatOrNull;
    private float redDotTimer;

    private static JewelsData jewelsData => ST.SaveManager.playerProgressData.jewelsData;

    private static JewelsController Controller => ST.GameplayManager.jewelsController;

    protected override void Created()
    {
        foreach (var page in tabToPanel.Values)
            page.Object.Active = false;
        foreach (var tier in Controller.Config.jewelDefinitions.Keys)
        {
            var group = jewelTierGroupPrefab.Instantiate(tiersContainer);
            group.BindTier(tier);
            tierGroups.Add(group);
        }
    }

    protected override void FirstFrame()
    {
        SetUpCarving();
        openFilters.Click.Add(OpenFilters);
        foreach (var button in (ReadOnlySpan<Button>)[doneFilters, bgFilters])
            button.Click.Add(CloseFilters);
        WireMainFilterButtons();
        WireSubFilterButtons();
        SetupStatDropdown();
        LoadFilterPrefs();
        ownedOnlyToggle.Changed.Add(isOn =>
        {
            filterOwnedOnly = isOn;
            FilterChanged();
        });
        statFilterDropdown.Changed.Add(OnStatDropdownChanged);
        previewMaxedJewels.Changed.Add(_ => FilterChanged());
        quickEquipToggle.SetSilently(Preferences.GetInt(PP_QuickEquip) == 1);
        quickEquipToggle.Changed.Add(isOn =>
        {
            PlayClick();
            Preferences.SetInt(PP_QuickEquip, isOn ? 1 : 0);
        });
        jewelsData.OnJewelSocketedInAnItem += OnJewelSocketed;
        jewelsData.OnJewelRemovedFromAnItem += OnJewelRemoved;
        jewelsData.OnJewelUpgraded += OnJewelDataChanged;
        jewelsData.OnJewelUnlocked += OnJewelDataChanged;
        ST.GameplayManager.OnItemChanged += ItemChanged;
        foreach (var (tab, button) in tabButtons)
            button.button.Click.Add(() => SwitchToTab(tab));
        SwitchToTab(JewelsPanelTab.Main);
        UpdateRedBadges();
    }

    protected override void Frame()
    {
        redDotTimer += Time.Step;
        if (redDotTimer < redDotInterval)
            return;
        redDotTimer = 0;
        UpdateRedBadges();
    }

    protected override void Destroyed()
    {
        if (GameLoop.IsEnding || !ST.SaveManager.Alive())
            return;
        ST.UIManager.OrNull()?.disableCurrencyNotification = false;
    }

    private static void PlayClick() => ST.AudioManager.PlaySound("ClickSound", isForced: true);

    public void SwitchToTab(JewelsPanelTab tab)
    {
        if (activeTab == tab)
            return;
        PlayClick();
        activeTab = tab;
        foreach (var (key, page) in tabToPanel)
        {
            page.Object.Active = key == tab;
            tabButtons[key].SetSelected(key == tab);
        }
        var panel = tabToPanel[tab];
        Tweens.Stop(panel);
        panel.TweenScale(1, 0.5).From(new Vector3(1.05f));
        // The carving tab shows the rewards itself. Notifications would only repeat them.
        ST.UIManager.disableCurrencyNotification = tab == JewelsPanelTab.Carving;
        switch (tab)
        {
            case JewelsPanelTab.Main: ApplyFiltersAndUpdate(); break;
            case JewelsPanelTab.GlobalBonus: UpdateGlobalBonusStats(); break;
            case JewelsPanelTab.Carving: ShowCarving(); break;
            case JewelsPanelTab.Shop: _shopDisplayer.SetUp(ExtraShopType.JewelsShop); break;
        }
    }

    public void UpdateRedBadges()
    {
        redDotCarve.Active = JewelFeatureSettings.AnyCarveAvailable();
        redDotShop.Active = JewelFeatureSettings.AnyFreeClaimAvailable();
    }

    public void UpdateGlobalBonusStats()
    {
        globalBonusStatsContainer.DestroyAllChildren();
        var grade = ST.ContentManager.GetItemGradePresentationData(ItemRank.Basic);
        var bonuses = Controller.SumGlobalBonuses();
        foreach (var (stat, sum) in bonuses)
        {
            var line = statLinePrefab.Instantiate(globalBonusStatsContainer);
            string bonus = ContentDatabase.GetFormattedStatBonusText(stat, sum, includeIcon: false, justValue: false);
            line.mainLine.Text = $"<sprite index={grade.iconIndex}> {bonus}";
            line.mainLine.Color = grade.color;
        }
        globalBonusEmpty.Active = bonuses.Count == 0;
        globalBonusHeroPowerText.Text = ST.HeroPowerText(Controller.CalculateGlobalJewelHeroPower());
    }

    public void OpenFilters()
    {
        filterGroup.Object.Active = true;
        filterGroup.TweenAlpha(1, 0.25).From(0);
    }

    public void CloseFilters() => filterGroup.Object.Active = false;

    public void WireMainFilterButtons() =>
        WireFilterButtons(mainFilterButtons, () => (int)activeMainFilter, filter => activeMainFilter = (JewelsMainFilter)filter);

    public void WireSubFilterButtons() =>
        WireFilterButtons(subFilterButtons, () => (int)activeSubFilter, filter => activeSubFilter = (JewelsSubFilter)filter);

    private void WireFilterButtons(GenericButton[] buttons, Func<int> active, Action<int> choose)
    {
        for (int i = 0; i < buttons.Length; i++)
        {
            int index = i;
            buttons[i].SetButtonOnClick(_ =>
            {
                if (active() == index)
                    return;
                choose(index);
                FilterChanged();
            });
        }
    }

    public void SetupStatDropdown()
    {
        statOptions.AddRange(Enum.GetValues<Stat>().Except(statsWithoutFilter));
        statFilterDropdown.Options = [new(ST.Text("all")), .. statOptions.Select(stat => new DropDownOption(ST.ContentManager.GetStatName(stat)))];
    }

    /// <summary>Returns the stat at an index of the dropdown list, or null for the first entry, which stands for all stats.</summary>
    private Stat? StatAt(int index) => index < 1 ? null : statOptions[Math.Min(index, statOptions.Count) - 1];

    public void OnStatDropdownChanged(int index)
    {
        filterStatOrNull = StatAt(index);
        FilterChanged();
    }

    public void LoadFilterPrefs()
    {
        activeMainFilter = (JewelsMainFilter)Math.Clamp(Preferences.GetInt(PP_MainFilter), 0, mainFilterButtons.Length - 1);
        activeSubFilter = (JewelsSubFilter)Math.Clamp(Preferences.GetInt(PP_SubFilter), 0, subFilterButtons.Length - 1);
        filterOwnedOnly = Preferences.GetInt(PP_OwnedOnly) == 1;
        ownedOnlyToggle.SetSilently(filterOwnedOnly);
        statFilterDropdown.SetSilently(Preferences.GetInt(PP_StatFilterIndex));
        filterStatOrNull = StatAt(statFilterDropdown.Value);
        previewMaxedJewels.SetSilently(Preferences.GetInt(PP_PreviewMaxed) == 1);
    }

    private void FilterChanged()
    {
        PlayClick();
        SaveFilterPrefs();
        ApplyFiltersAndUpdate();
    }

    public void SaveFilterPrefs()
    {
        Preferences.SetInt(PP_MainFilter, (int)activeMainFilter);
        Preferences.SetInt(PP_SubFilter, (int)activeSubFilter);
        Preferences.SetInt(PP_OwnedOnly, filterOwnedOnly ? 1 : 0);
        Preferences.SetInt(PP_StatFilterIndex, statFilterDropdown.Value);
        Preferences.SetInt(PP_PreviewMaxed, previewMaxedJewels.IsOn ? 1 : 0);
    }

    public void ApplyFiltersAndUpdate()
    {
        RefreshMainFilterButtonVisuals();
        RefreshSubFilterButtonVisuals();
        ItemRank? tier = activeSubFilter == JewelsSubFilter.All ? null : JewelFeatureSettings.MapTierFilterToItemRank(activeSubFilter);
        var families = activeMainFilter > JewelsMainFilter.Equipped ? JewelFeatureSettings.MapColorFilterToJewelFamily(activeMainFilter) : null;
        foreach (var group in tierGroups)
        {
            group.Object.Active = tier is null || group.BoundTier == tier;
            if (group.Object.Active)
                group.ApplyFilter(activeMainFilter == JewelsMainFilter.Equipped, families, filterOwnedOnly, filterStatOrNull);
        }
        UpdatePanel();
        Run(DelayedRebuild());
    }

    public void UpdatePanel() => tierGroups.ForEach(static group => group.UpdateSelf());

    public void RefreshMainFilterButtonVisuals() => Mark(mainFilterButtons, (int)activeMainFilter);

    public void RefreshSubFilterButtonVisuals() => Mark(subFilterButtons, (int)activeSubFilter);

    private static void Mark(GenericButton[] buttons, int active)
    {
        for (int i = 0; i < buttons.Length; i++)
            buttons[i].SetButtonGenericType(i == active ? ButtonGenericTypes.Neutral : ButtonGenericTypes.Default);
    }

    private IEnumerator DelayedRebuild()
    {
        yield return Wait.EndOfFrame;
        tiersContainer.LayoutNow();
    }

    private void OnJewelSocketed(ItemRank rank, JewelFamily family, QVInventory.QVItemData item)
    {
        if (tierGroups.Find(group => group.BoundTier == rank)?.GetJewelDisplayer(family)?.Transform is { } displayer)
            displayer.TweenScale(displayer.LocalScale, 0.5).From(displayer.LocalScale * 1.5f).Ease(Ease.OutBack);
        ApplyFiltersAndUpdate();
    }

    private void OnJewelRemoved(ItemRank rank, JewelFamily family, QVInventory.QVItemData? item) => ApplyFiltersAndUpdate();

    private void ItemChanged(QVInventory.QVItemData item) => UpdatePanel();

    private void OnJewelDataChanged(ItemRank rank, JewelFamily family) => ApplyFiltersAndUpdate();
}
