using System.Numerics;

namespace Game;

/// <summary>A mastery's talents: 32 slots, bars between those that need each other, one tooltip that stays beside its slot.</summary>
public abstract class TalentTreeView : Component
{
    private const int Rows = 8;
    private const double FadeSeconds = 0.25;
    private const float BarDelay = 0.05f;

    // The tooltip's place, seen from its slot.
    private const float TooltipAside = 200;
    private const float TooltipAbove = 290;

    /// <summary>Over the page's lower edge, where it stands beside the tree.</summary>
    private const float TooltipOverFloor = 260;

    public TalentSlotController talentSlotPrefab = null!;
    public Slider preqTalentProgressBarPrefab = null!;

    /// <summary>Holds the slots and the bars.</summary>
    public GridGroup talentGrid = null!;

    public ScrollView _scrollRect = null!;

    /// <summary>Behind the slots: a tap there closes the tooltip.</summary>
    public Button outsideTouchListener = null!;

    public TalentTooltipController tooltip = null!;

    /// <summary>In reading order.</summary>
    public readonly List<TalentSlotController> talentSlots = [];

    /// <summary>Each slot's bar to the talent that it needs.</summary>
    public readonly List<Slider> talentSlotsPreqBars = [];

    /// <summary>Its slot may still be out of sight.</summary>
    [NotAuthored] public bool shouldShowTooltip;

    protected static MasteryManager Masteries => ST.MasteryManager;

    protected abstract WeaponMasteryType ShownMastery { get; }

    /// <summary>How far below the needed talent's middle its bar begins, and how far it ends above the other's.</summary>
    protected virtual (float Start, float End) BarGaps => (0, 0);

    protected abstract TalentSlotController.State StateOf(TalentTreeNode node, int row, int points);

    protected virtual void FillTooltip(TalentSlotController slot) => tooltip.SetForTalent(slot, ShownMastery);

    protected void CreateSlots()
    {
        for (int i = 0; i < Rows * TalentTreeNodeRow.Columns; i++)
        {
            var slot = talentSlotPrefab.Instantiate(talentGrid.Transform);
            slot.coordinates = new(i / TalentTreeNodeRow.Columns, i % TalentTreeNodeRow.Columns);
            talentSlots.Add(slot);
            var bar = preqTalentProgressBarPrefab.Instantiate(talentGrid.Transform);
            bar.Transform.SiblingIndex = 0;
            bar.Object.Active = false;
            talentSlotsPreqBars.Add(bar);
        }
        outsideTouchListener.Transform.SiblingIndex = 0;
        UpdateTalentTree();
    }

    /// <summary>Gives every slot its talent.</summary>
    public void UpdateTalentTree()
    {
        foreach (var slot in talentSlots)
            if (NodeOf(slot) is { talentData: { } talent })
            {
                slot.SetForTalent(talent.id);
                slot.SetButtonAction(() => TalentOnClick(slot));
            }
            else
                slot.SetState(TalentSlotController.State.None);
        UpdateTalentSlotStates();
    }

    public virtual void UpdateTalentSlotStates()
    {
        for (int i = 0; i < talentSlots.Count; i++)
        {
            var slot = talentSlots[i];
            talentSlotsPreqBars[i].Object.Active = false;
            if (slot.bindedTalentId < 0 || NodeOf(slot) is not { } node)
            {
                slot.SetState(TalentSlotController.State.None);
                continue;
            }
            int points = Masteries.GetMasteryTalentPoint(ShownMastery, slot.bindedTalentId);
            slot.bindedNode = node;
            if (node.usingSpecialBorder)
                slot.SetSpecialBorder();
            else
                slot.SetNormalBorder();
            slot.SetState(StateOf(node, (int)slot.coordinates.X, points));
            slot.UpdateCounter(points, node.maxLevel);
            if (node.prequistedTalentId >= 0 && talentSlots.Find(other => other.bindedTalentId == node.prequistedTalentId) is { } needed)
                ShowBar(talentSlotsPreqBars[i], needed, slot);
        }
    }

    /// <summary>Shows how full the needed talent is.</summary>
    private void ShowBar(Slider bar, TalentSlotController needed, TalentSlotController slot)
    {
        bar.Object.Active = true;
        bar.Max = Masteries.GetMaxLevelOfTalent(needed.bindedTalentId);
        int points = Masteries.GetMasteryTalentPoint(ShownMastery, needed.bindedTalentId);
        Tweens.Stop(bar);
        bar.TweenValue(points, FadeSeconds);
        var arms = bar.Get<TalentBar>()!;
        bool isAround = talentSlots.Exists(other => other.bindedTalentId >= 0 && other.coordinates.Y == slot.coordinates.Y
            && other.coordinates.X > needed.coordinates.X && other.coordinates.X < slot.coordinates.X);
        arms.Show(isAround, points > 0, points >= bar.Max);
        // The grid places its slots at the end of the frame.
        this.CallAfter(
            () =>
            {
                var gaps = isAround ? default : BarGaps;
                var start = needed.Transform.LocalPosition - Vector3.UnitY * gaps.Start;
                bar.Transform.LocalPosition = isAround ? start + Vector3.UnitX * arms.Aside : start;
                bar.Rect.Height = Vector3.Distance(start, slot.Transform.LocalPosition) - gaps.End;
            },
            BarDelay);
    }

    /// <summary>Opens a talent's tooltip, or closes it if it is open.</summary>
    public void TalentOnClick(TalentSlotController talentSlot)
    {
        if (shouldShowTooltip && tooltip.bindedTalentSlot == talentSlot)
        {
            ShowToolTip(false, false);
            return;
        }
        ShowToolTip(true, false);
        FillTooltip(talentSlot);
        TooltipOpened();
        ST.AudioManager.PlaySound("ButtonPositive");
        ViewAreaShouldSnap();
        SnapToSlot();
    }

    protected virtual void TooltipOpened() { }

    public void ShowToolTip(bool active, bool ignoreAnimation)
    {
        if (!active && tooltip.Object.Active)
            ST.AudioManager.PlaySound("ButtonNegative");
        tooltip.Object.Active = active;
        shouldShowTooltip = active;
        if (!active || ignoreAnimation)
            return;
        Tweens.Stop(tooltip.group);
        Tweens.Stop(tooltip.rect);
        tooltip.group.TweenAlpha(1, FadeSeconds).From(0);
        tooltip.rect.TweenScale(1, FadeSeconds).From(new Vector3(0.9f)).Ease(Ease.OutBack);
    }

    /// <summary>Scrolls a slot into view whose tooltip opens.</summary>
    public void ViewAreaShouldSnap()
    {
        if (tooltip.bindedTalentSlot is not { } slot || GetVisibilityPercentage(slot.rect, _scrollRect.Viewport) > 80 || Tweens.IsTweened(_scrollRect))
            return;
        float place = Math.Clamp(1 - (slot.coordinates.X + 1) * 0.125f, 0.1f, 1) + 0.1f;
        _scrollRect.Stop();
        Tweens.To(_scrollRect, () => _scrollRect.VerticalPosition, value => _scrollRect.VerticalPosition = value, place, FadeSeconds);
    }

    /// <summary>Puts the tooltip beside its slot, while the slot is in sight.</summary>
    public void SnapToSlot()
    {
        if (tooltip.bindedTalentSlot is not { } slot)
            return;
        var place = tooltip.rect.Parent!.InversePoint(slot.Transform.Position);
        // A wide window has no room above the tree, but beside it.
        bool isBesideTree = Canvas.IsWide;
        bool isLeft = isBesideTree || slot.coordinates.Y < TalentTreeNodeRow.Columns / 2;
        var hanging = place with { X = place.X + (isLeft ? TooltipAside : -TooltipAside), Y = place.Y + TooltipAbove };
        tooltip.rect.LocalPosition = isBesideTree ? BesideTree() : hanging;
        var moved = hanging - tooltip.rect.LocalPosition;
        tooltip.SetButtonSide(isLeft, isBesideTree ? new(moved.X, moved.Y) : null);
        // Where it only tells, it may as well hang below a slot that is too far up.
        if (tooltip.isReadOnly && tooltip.rect.ScreenArea.Max.Y > Screen.Height)
            tooltip.rect.LocalPosition -= Vector3.UnitY * (2 * TooltipAbove);
        tooltip.Object.Active = CheckVisibility(slot.rect, _scrollRect.Viewport) && shouldShowTooltip;
        if (isBesideTree && !Tweens.IsTweened(tooltip.group))
            tooltip.group.Alpha = 1;
        // Nothing cuts it at the tree's edge.
        tooltip.slotHighlight.Enabled = GetVisibilityPercentage(tooltip.slotHighlight.Rect, _scrollRect.Viewport) > 99;
        // What fades in while it is hidden would never end.
        if (!tooltip.Object.Active)
            Tweens.Stop(tooltip.group);
    }

    private Vector3 BesideTree()
    {
        var page = (RectTransform)tooltip.rect.Parent!;
        var tree = _scrollRect.Viewport;
        float edge = page.InversePoint(tree.Point(new(tree.Area.Min, 0))).X;
        return new((page.Area.Min.X + edge) / 2, page.Area.Min.Y + TooltipOverFloor, 0);
    }

    /// <summary>The tooltip goes along when the tree is scrolled.</summary>
    protected override void LateFrame()
    {
        if (shouldShowTooltip)
            SnapToSlot();
    }

    /// <summary>How much of the one rectangle lies in the other.</summary>
    public static float GetVisibilityPercentage(RectTransform child, RectTransform parent)
    {
        Span<Vector3> corners = stackalloc Vector3[4];
        child.WorldCorners(corners);
        Vector3 low = new(float.MaxValue), high = new(float.MinValue);
        foreach (var corner in corners)
        {
            var inside = parent.InversePoint(corner);
            (low, high) = (Vector3.Min(low, inside), Vector3.Max(high, inside));
        }
        var view = parent.Area;
        float width = MathF.Max(0, MathF.Min(high.X, view.Max.X) - MathF.Max(low.X, view.Min.X));
        float height = MathF.Max(0, MathF.Min(high.Y, view.Max.Y) - MathF.Max(low.Y, view.Min.Y));
        float whole = (high.X - low.X) * (high.Y - low.Y);
        return whole <= 0 ? 0 : width * height / whole * 100;
    }

    /// <summary>Lets the tooltip fade with its slot; false when that is as good as gone.</summary>
    public bool CheckVisibility(RectTransform child, RectTransform parent)
    {
        float visible = GetVisibilityPercentage(child, parent);
        if (!Tweens.IsTweened(tooltip.group))
            tooltip.group.Alpha = MathF.Min(1, visible / 50);
        return visible >= 5;
    }

    protected TalentTreeNode? NodeOf(TalentSlotController slot)
    {
        var rows = Masteries.GetMasteryPresentation(ShownMastery).talentTree.tree.rows;
        return slot.coordinates.X < rows.Count ? rows[(int)slot.coordinates.X].nodes[(int)slot.coordinates.Y] : null;
    }
}
