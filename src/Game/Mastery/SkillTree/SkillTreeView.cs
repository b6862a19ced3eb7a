using System.Numerics;

namespace Game;

/// <summary>
/// The Path of Ascension window. The player can pan and zoom the tree, and spend soul gems on points for the active preset.
/// The window works on a copy of the preset's levels and writes every change back.
/// </summary>
public partial class SkillTreeView : Component
{
    private static readonly Vector3 FadeInScale = new(1.1f);

    public GenericPopUpBehaviourScaleDown popUpBehaviour = null!;

    // Detailed mode shows panels next to the tree. Expanded mode uses the whole window for the tree.
    public CanvasGroup expandedModeGroup = null!;
    public CanvasGroup detailedModeGroup = null!;
    public Button expandModeButton = null!;
    public Button detailModeButton = null!;
    public Button expandedCloseButton = null!;
    public Button expandedStatButton = null!;
    public Button detailedStatButton = null!;
    public Button expandedModeShopButton = null!;
    public Button detailedModeShopButton = null!;
    public Button resetActivePresetPointsButtonExpanded = null!;
    public Button resetActivePresetPointsButtonDetailed = null!;

    public PanZoomViewport panZoom = null!;
    public RectTransform nodesContainer = null!;
    public EdgesGraphic edgesGraphic = null!;
    public NodeView nodePrefab = null!;
    public NodeTooltipView _tooltip = null!;

    /// <summary>Restarted when the player switches to another preset or resets the current one.</summary>
    public SceneObject? bigChangeVfx;

    /// <summary>Distance from the visible area within which nodes are shown, in the tree's units.</summary>
    public float cullPadding = 200;
    public int initialPoolSize = 64;
    public Color baseEdgeColor = new(0.3f, 0.3f, 0.3f);
    public Color fullyUpgradedIncomingEdgeColor = new(0.5f, 1, 0.5f);
    public Color upgradeableEdgeColor = Color.White;
    public Color nodeColorInvested = Color.White;
    public Color nodeColorUpgradeableTint = new(0.6f, 0.6f, 0.6f);

    private readonly Dictionary<int, NodeView> _active = [];
    private readonly Queue<NodeView> _pool = new();
    private readonly List<int> hiddenNodes = [];
    private SkillTreeRules rules = null!;
    private int[] levels = [];
    private Vector2[] _positions = [];
    private float[] sizes = [];
    private int _selectedNodeIndex = -1;
    private TreeViewMode _currentViewMode = TreeViewMode.Detailed;

    public enum TreeViewMode
    {
        Expanded = 0,
        Detailed = 1,
    }

    private static PlayerSkillTreeData Data => ST.SaveManager.playerProgressData.playerSkillTreeData;

    private static SkillTreeNodePresets Presets => ContentDatabase.SkillTreeImmutableData;

    private static SkillTreeAsset Tree => Presets.activeSkillTreeAsset;

    private SkillTreeNodePreset KindOf(int node) => Presets.GetPreset(Tree.nodes[node].preset)!;

    protected override void Created()
    {
        panZoom.skillTreeView = this;
        BuildGraph();
        for (int i = 0; i < initialPoolSize; i++)
            _pool.Enqueue(CreateNode());
        _tooltip.OnValueChanged += value => OnTooltipValueChanged(_selectedNodeIndex, value);
        _tooltip.OnClosed += () => _selectedNodeIndex = -1;
        Wire();
        WirePresetUI();
        WireFastModeUI();
        Data.OnSoulGemsChanged += OnSoulGemsChanged;
        // PathOfAscensionController subscribed before this window, so it updates the perks before they are shown here.
        Data.OnPresetChanged += RefreshPanelsSoon;
        Data.OnPresetUpdated += RefreshPanelsSoon;
    }

    protected override void FirstFrame()
    {
        panZoom.OnViewChanged += RefreshVisible;
        FitBounds();
        ReloadFromActivePreset();
        RefreshPresetDropdown();
        SnapToFirstNode();
        ST.AudioManager.PlaySound("SkillTreeOpen");
        SetViewMode(TreeViewMode.Detailed, forced: true);
        OnTabChange(TabGroupType.StatBonuses);
    }

    private void Wire()
    {
        foreach (var shop in (ReadOnlySpan<Button>)[expandedModeShopButton, detailedModeShopButton])
            shop.Click.Add(static () => ST.UIManager.OpenExtraShopPanel(ExtraShopType.ProvingGroundsShop));
        foreach (var stats in (ReadOnlySpan<Button>)[expandedStatButton, detailedStatButton])
            stats.Click.Add(ST.UIManager.OpenCharStatsWindow);
        foreach (var reset in (ReadOnlySpan<Button>)[resetActivePresetPointsButtonExpanded, resetActivePresetPointsButtonDetailed])
            reset.Click.Add(ConfirmResetActivePreset);
        expandedCloseButton.Click.Add(popUpBehaviour.Close);
        expandModeButton.Click.Add(() => SetViewMode(TreeViewMode.Expanded, forced: false));
        detailModeButton.Click.Add(() => SetViewMode(TreeViewMode.Detailed, forced: false));
        WireTabs();
    }

    public ScrollView? GetScrollRect() => specialityLineScrollRect;

    public void SetViewMode(TreeViewMode mode, bool forced)
    {
        if (mode == _currentViewMode && !forced)
            return;
        _currentViewMode = mode;
        expandedModeGroup.Object.Active = mode == TreeViewMode.Expanded;
        detailedModeGroup.Object.Active = mode == TreeViewMode.Detailed;
        var group = mode == TreeViewMode.Expanded ? expandedModeGroup : detailedModeGroup;
        group.TweenAlpha(1, 0.25).From(0);
        group.Transform.TweenScale(1, 0.25).From(FadeInScale);
        FitTree();
    }

    /// <summary>Fits the tree into the space above the panel, or next to it in a wide game window.</summary>
    public void FitTree()
    {
        var panel = (RectTransform)detailedModeGroup.Transform;
        var space = _currentViewMode == TreeViewMode.Detailed ? panel.Size : Vector2.Zero;
        bool isBeside = panel.AnchorMin.X > 0;
        var view = panZoom.Viewport;
        view.Insets = view.Insets with { Z = isBeside ? space.X : 0, W = isBeside ? 0 : space.Y };
    }

    /// <summary>Calculates the centers and sizes of all nodes. The data contains their upper left corners, and its Y axis points down.</summary>
    private void BuildGraph()
    {
        rules = new(Presets);
        levels = new int[rules.Count];
        _positions = new Vector2[rules.Count];
        sizes = new float[rules.Count];
        float[] insets = new float[rules.Count];
        for (int i = 0; i < rules.Count; i++)
        {
            float size = sizes[i] = 40 + 20 * (int)KindOf(i).nodeTier;
            var corner = Tree.nodes[i].position;
            _positions[i] = new(corner.X + size / 2, -(corner.Y + size / 2));
            insets[i] = 0.35f * size;
        }
        edgesGraphic.nodePositions = _positions;
        edgesGraphic.nodeInsets = insets;
        foreach (var edge in Tree.connections)
            if (rules.Contains(edge.fromIndex) && rules.Contains(edge.toIndex))
            {
                edgesGraphic.edges.Add(new(edge.fromIndex, edge.toIndex));
                edgesGraphic.edgeColors.Add(baseEdgeColor);
            }
    }

    private void FitBounds()
    {
        Vector2 min = new(float.MaxValue), max = new(float.MinValue);
        for (int i = 0; i < rules.Count; i++)
        {
            min = Vector2.Min(min, _positions[i] - new Vector2(sizes[i] / 2));
            max = Vector2.Max(max, _positions[i] + new Vector2(sizes[i] / 2));
        }
        var bounds = new Rect(min.X, min.Y, max.X - min.X, max.Y - min.Y);
        edgesGraphic.SetContentBounds(bounds);
        panZoom.SetContentBounds(bounds);
    }

    /// <summary>Loads the levels of the active preset. Removes points that the tree or the player's soul gems don't allow.</summary>
    public void ApplyActivePresetFromSave()
    {
        var preset = Data.GetActivePreset();
        bool isChanged = Data.ValidatePreset(preset);
        if (rules.CountColors(rules.LevelsOf(preset)).TotalCost > Data.playerEarnedSoulGems)
        {
            PlayerSkillTreeData.ClampPresetToBudget(preset, Data.playerEarnedSoulGems);
            isChanged = true;
        }
        levels = rules.LevelsOf(preset);
        if (isChanged)
            Data.OnPresetUpdatedTrigger();
        foreach (int node in _active.Keys)
            UpdateViewUI(node);
    }

    public void ReloadFromActivePreset()
    {
        ApplyActivePresetFromSave();
        RecomputeVisuals();
        RefreshVisible();
        UpdateTotalsUI();
    }

    private void WriteBackToActivePreset()
    {
        SkillTreeRules.Store(levels, Data.GetActivePreset());
        Data.OnPresetUpdatedTrigger();
    }

    public void RecomputeVisuals()
    {
        for (int i = 0; i < edgesGraphic.edges.Count; i++)
        {
            var (parent, child) = edgesGraphic.edges[i];
            edgesGraphic.edgeColors[i] = !rules.IsFull(parent, levels) ? baseEdgeColor
                : rules.IsFull(child, levels) ? fullyUpgradedIncomingEdgeColor
                : upgradeableEdgeColor;
        }
        edgesGraphic.Rebuild();
        foreach (int node in _active.Keys)
            UpdateViewUI(node);
        RefreshPanelsSoon();
    }

    /// <summary>Shows the nodes in and near the visible area. The views of all others are reused.</summary>
    public void RefreshVisible()
    {
        var visible = panZoom.GetVisibleContentRect();
        Vector2 min = visible.Min - new Vector2(cullPadding), max = visible.Max + new Vector2(cullPadding);
        hiddenNodes.Clear();
        foreach (int node in _active.Keys)
            if (!IsSeen(node))
                hiddenNodes.Add(node);
        foreach (int node in hiddenNodes)
        {
            _active.Remove(node, out var view);
            view!.Object.Active = false;
            _pool.Enqueue(view);
        }
        for (int i = 0; i < rules.Count; i++)
            if (!_active.ContainsKey(i) && IsSeen(i))
                Spawn(i);

        bool IsSeen(int node)
        {
            var position = _positions[node];
            float half = sizes[node] / 2;
            return position.X + half > min.X && position.X - half < max.X && position.Y + half > min.Y && position.Y - half < max.Y;
        }
    }

    private NodeView CreateNode()
    {
        var view = nodePrefab.Instantiate(nodesContainer);
        view.OnClicked += OnNodeClicked;
        view.Object.Active = false;
        return view;
    }

    private void Spawn(int node)
    {
        var view = _pool.TryDequeue(out var free) ? free : CreateNode();
        view.Object.Active = true;
        view.Bind(node, _positions[node], new(sizes[node]), KindOf(node), levels[node]);
        _active[node] = view;
        UpdateViewUI(node);
        if (node == 0)
            view.SetSpentDisplay(Spent);
    }

    private void UpdateViewUI(int node)
    {
        if (!_active.TryGetValue(node, out var view))
            return;
        view.SetLevel(levels[node]);
        bool isOpen = levels[node] > 0 || rules.CanTakePoint(node, levels);
        view.icon.Grayscale = isOpen ? 0 : 1;
        view.icon.Color = levels[node] == 0 && isOpen ? nodeColorUpgradeableTint : nodeColorInvested;
    }

    private void PulseNode(int node, bool up) => _active.GetValueOrDefault(node)?.Pulse(up);

    private void CloseTooltipAndSelection()
    {
        _selectedNodeIndex = -1;
        _tooltip.Hide();
    }

    private void BigChangeVfxPlay()
    {
        bigChangeVfx?.Active = false;
        bigChangeVfx?.Active = true;
        SnapToFirstNode();
    }

    private void SnapToFirstNode() => panZoom.SnapToContentPoint(_positions[0]);
}
