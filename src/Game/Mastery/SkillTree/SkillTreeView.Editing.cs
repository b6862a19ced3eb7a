namespace Game;

// Selecting nodes, and adding and removing their points.
public partial class SkillTreeView
{
    public const string FastModePrefsKey = "SkillTreeFastMode";

    /// <summary>Number of soul gems that the player must have earned before they can max out nodes with one click.</summary>
    public const long FastModeThreshold = 200000;

    /// <summary>Removing a point requires a confirmation if at least this many other points depend on it.</summary>
    private const int LargeCascade = 6;

    private const string SaveTag = "DelayedSaveSkillTree";

    public SceneObject fastModeGroup = null!;
    public Toggle fastModeToggle = null!;
    public SceneObject fastModeGroup2 = null!;
    public Toggle fastModeToggleExpanded = null!;

    private static bool FastModeEnabled
    {
        get => Preferences.GetInt(FastModePrefsKey) == 1;
        set => Preferences.SetInt(FastModePrefsKey, value ? 1 : 0);
    }

    private static bool IsFastModeOffered => Data.playerEarnedSoulGems >= FastModeThreshold;

    /// <summary>
    /// Whether a click maxes out a node. Ignores the setting if its toggle is hidden, because another player on this device may have turned it on.
    /// </summary>
    private static bool IsFast => FastModeEnabled && IsFastModeOffered;

    private void WireFastModeUI()
    {
        UpdateFastModeVisibility();
        foreach (var toggle in (ReadOnlySpan<Toggle>)[fastModeToggle, fastModeToggleExpanded])
            toggle.Changed.Add(isOn =>
            {
                FastModeEnabled = isOn;
                ST.AudioManager.PlaySound("ClickSound", isForced: true);
                fastModeToggle.SetSilently(isOn);
                fastModeToggleExpanded.SetSilently(isOn);
            });
    }

    private void UpdateFastModeVisibility()
    {
        fastModeGroup.Active = fastModeGroup2.Active = IsFastModeOffered;
        fastModeToggle.SetSilently(FastModeEnabled);
        fastModeToggleExpanded.SetSilently(FastModeEnabled);
    }

    private void OnNodeClicked(NodeView view)
    {
        int node = view.NodeIndex;
        if (panZoom.ShouldSuppressUIClick)
            return;
        if (IsFast)
            TryMaxNode(node);
        else if (IsShown(node))
            _tooltip.Hide();
        else
            Select(node);
    }

    private void Select(int node)
    {
        ST.AudioManager.PlaySound("SkillTreeSelect");
        _selectedNodeIndex = node;
        SnapToNode(node);
        var kind = KindOf(node);
        _tooltip.Show(
            panZoom, node, _positions[node], kind.nodeType, kind.nodeTier,
            ST.Text(kind.nodeTier.ToString().ToLowerInvariant() + "_node_name", ST.ContentManager.GetStatName(kind.statType)),
            BonusText(node), BuildCostTextForNode(node), Data.BuildHeroPerPointText(node, levels[node]), 0, MaxLevelNow(node), levels[node]);
        _tooltip.SetUpgradeButtonVisible(CanAffordNextUpgrade(node));
    }

    public void SnapToNode(int node) => panZoom.SnapToContentPoint(_positions[node]);

    private bool IsShown(int node) => _tooltip.IsVisible && _tooltip.NodeIndex == node;

    private void UpdateTooltipIfShowing(int node)
    {
        if (!IsShown(node))
            return;
        _tooltip.UpdateValues(0, MaxLevelNow(node), levels[node], BuildCostTextForNode(node), BonusText(node), Data.BuildHeroPerPointText(node, levels[node]));
        _tooltip.SetUpgradeButtonVisible(CanAffordNextUpgrade(node));
    }

    private string BonusText(int node) => ContentDatabase.GetFormattedStatBonusText(KindOf(node).statType, KindOf(node).GetValue(levels[node]));

    /// <summary>Returns the highest level that the tooltip offers. This is the current one if the node can't take points.</summary>
    private int MaxLevelNow(int node) => rules.CanTakePoint(node, levels) ? rules.MaxPoints[node] : levels[node];

    private bool CanAffordNextUpgrade(int node) => rules.CanTakePoint(node, levels) && GetRemainingBudget() >= Counts.NextCost(rules.Colors[node]);

    private string BuildCostTextForNode(int node)
    {
        if (levels[node] >= rules.MaxPoints[node])
            return ST.Text("max");
        string cost = Gems(Counts.NextCost(rules.Colors[node]));
        return CanAffordNextUpgrade(node) ? cost : $"<color=red>{cost}</color>";
    }

    private void OnTooltipValueChanged(int node, float newValue)
    {
        if (!rules.Contains(node))
            return;
        int target = (int)MathF.Round(newValue);
        for (int before = -1; levels[node] < target && levels[node] != before;)
        {
            before = levels[node];
            TryAddPoint(node);
        }
        for (int before = -1; levels[node] > target && levels[node] != before;)
        {
            before = levels[node];
            TryRemovePoint(node);
        }
        UpdateTooltipIfShowing(node);
    }

    public void TryAddPoint(int node)
    {
        if (!rules.Contains(node) || !rules.CanTakePoint(node, levels))
            return;
        if (!CanAffordNextUpgrade(node))
        {
            FlashSoulGemsCantAfford();
            ST.UIManager.AddMessage(ST.Text("cant_afford"), dontDestroy: false, compact: true);
            UpdateTooltipIfShowing(node);
            return;
        }
        levels[node]++;
        OnPointsChanged(node, up: true);
        if (!AutoSelectNextIfMaxed(node))
            PulseIfSelected(node, up: true);
        ST.GameplayManager.OnPathOfAscensionUpgrade.Raise();
        DelayedSave();
    }

    private void OnPointsChanged(int node, bool up)
    {
        RecomputeVisuals();
        UpdateTotalsUI();
        WriteBackToActivePreset();
        ST.AudioManager.PlaySound(up ? "SkillTreeUp" : "SkillTreeDown");
        ST.GameplayManager.player.stats.NotifyStatChange(KindOf(node).statType);
    }

    private void PulseIfSelected(int node, bool up)
    {
        if (!IsShown(node))
            return;
        _tooltip.Pulse(up);
        PulseNode(node, up);
        UpdateTooltipIfShowing(node);
    }

    /// <summary>If the selected node is maxed out, selects the first node that it has unlocked. Returns whether it has selected one.</summary>
    private bool AutoSelectNextIfMaxed(int node)
    {
        if (IsFast || node != _selectedNodeIndex || !rules.IsFull(node, levels))
            return false;
        int next = rules.Children[node].FindIndex(child => rules.CanTakePoint(child, levels));
        if (next < 0)
            return false;
        int selected = rules.Children[node][next];
        Select(selected);
        PulseNode(selected, up: true);
        return true;
    }

    private void TryMaxNode(int node)
    {
        for (int before = -1; levels[node] != before && rules.CanTakePoint(node, levels);)
        {
            before = levels[node];
            TryAddPoint(node);
        }
        PulseNode(node, up: true);
    }

    public void TryRemovePoint(int node)
    {
        if (!rules.Contains(node) || levels[node] < 1)
            return;
        int[] after = [.. levels];
        int dependentPoints = RemovePoint(node, after);
        if (dependentPoints < LargeCascade)
            Remove();
        else
            Ask("will_reset_points", dependentPoints, 360, Remove);

        void Remove()
        {
            if (levels[node] < 1)
                return;
            RemovePoint(node, levels);
            OnPointsChanged(node, up: false);
            PulseIfSelected(node, up: false);
        }
    }

    /// <summary>Removes a point, and all points that depended on it. Returns the number of dependent points.</summary>
    private int RemovePoint(int node, int[] from)
    {
        bool wasFull = rules.IsFull(node, from);
        from[node]--;
        return wasFull ? RemoveDependents(node) : 0;

        int RemoveDependents(int parent)
        {
            int sum = 0;
            foreach (int child in rules.Children[parent])
                if (from[child] > 0 && !rules.IsOpen(child, from))
                {
                    sum += from[child];
                    from[child] = 0;
                    sum += RemoveDependents(child);
                }
            return sum;
        }
    }

    private static void Ask(string key, object? value, float height, Action yes) => ST.UIManager.ShowGenericPopUpForced(
        ST.Text("confirmation"), ST.Text(key, value),
        [new(ST.Text("no"), ButtonGenericTypes.Negative), new(ST.Text("yes") + "  ", ButtonGenericTypes.Positive, yes) { NeedsClick = true }],
        height);

    private void FlashSoulGemsCantAfford()
    {
        foreach (var (label, id) in new[] { (playerSoulGemsText, "CantAffordSoulGems"), (playerSoulGemsExpandedText, "CantAffordSoulGems2") })
        {
            Tweens.StopId(id);
            label.Transform.LocalScale = System.Numerics.Vector3.One;
            label.Color = Color.White;
            Tweens.Sequence(label).Id(id).RealTime()
                .Append(label.Transform.TweenScale(1.35f, 0.25).Ease(Ease.OutBack)).Join(label.TweenColor(Color.Red, 0.25))
                .Wait(0.05)
                .Append(label.Transform.TweenScale(1, 0.2).Ease(Ease.OutBack)).Join(label.TweenColor(Color.White, 0.2));
        }
    }

    /// <summary>Saves two seconds after the last added point, even if the window has been closed.</summary>
    private static void DelayedSave()
    {
        Calls.Cancel(SaveTag);
        Calls.After(ST.SaveManager, 2, () => ST.SaveManager.ForcedRemoteAndLocalSave(), realTime: true, id: SaveTag);
    }
}
