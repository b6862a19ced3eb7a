using System.Numerics;

namespace Game;

/// <summary>Shows a mastery's talents in 32 slots. Bars connect talents with those they require, and a tooltip describes the selected talent.</summary>
public abstract class TalentTreeView : Component
{
    private const int Rows = 8;
    private const double FadeSeconds = 0.25;
    private const float BarDelay = 0.05f;

    // Distance of the tooltip from its slot.
    private const float TooltipOffsetX = 200;
    private const float TooltipOffsetY = 290;

    /// <summary>Height of the tooltip above the bottom of the page if it is shown next to the tree.</summary>
    private const float TooltipHeight = 260;

    public TalentSlotController talentSlotPrefab = null!;
    public Slider preqTalentProgressBarPrefab = null!;

    /// <summary>Contains the slots and the bars.</summary>
    public GridGroup talentGrid = null!;

    public ScrollView _scrollRect = null!;

    /// <summary>Area behind the slots. A click on it closes the tooltip.</summary>
    public Button outsideTouchListener = null!;

    public TalentTooltipController tooltip = null!;

    /// <summary>All slots, row by row.</summary>
    public readonly List<TalentSlotController> talentSlots = [];

    /// <summary>For each slot, the bar from the talent it requires.</summary>
    public readonly List<Slider> talentSlotsPreqBars = [];

    /// <summary>Whether the tooltip is open. It is hidden while its slot is scrolled out of view.</summary>
    [NotAuthored] public bool shouldShowTooltip;

    protected static MasteryManager Masteries => ST.MasteryManager;

    protected abstract WeaponMasteryType ShownMastery { get; }

    /// <summary>
    /// Gaps between the ends of a bar and the centers of the two talents it connects. Start: at the required talent. End: at the talent that requires it.
    /// </summary>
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

    /// <summary>Assigns the mastery's talents to the slots.</summary>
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
            if (node.prequistedTalentId >= 0 && talentSlots.Find(other => other.bindedTalentId == node.prequistedTalentId) is { } required)
                ShowBar(talentSlotsPreqBars[i], required, slot);
        }
    }

    /// <summary>Shows the bar between two talents. It is filled in proportion to the points in the required talent.</summary>
    private void ShowBar(Slider bar, TalentSlotController required, TalentSlotController slot)
    {
        bar.Object.Active = true;
        bar.Max = Masteries.GetMaxLevelOfTalent(required.bindedTalentId);
        int points = Masteries.GetMasteryTalentPoint(ShownMastery, required.bindedTalentId);
        Tweens.Stop(bar);
        bar.TweenValue(points, FadeSeconds);
        var ends = bar.Get<TalentBar>()!;
        bool hasDetour = talentSlots.Exists(other => other.bindedTalentId >= 0 && other.coordinates.Y == slot.coordinates.Y
            && other.coordinates.X > required.coordinates.X && other.coordinates.X < slot.coordinates.X);
        ends.Show(hasDetour, points > 0, points >= bar.Max);
        // The grid positions its slots at the end of the frame.
        this.CallAfter(
            () =>
            {
                var gaps = hasDetour ? default : BarGaps;
                var start = required.Transform.LocalPosition - Vector3.UnitY * gaps.Start;
                bar.Transform.LocalPosition = hasDetour ? start + Vector3.UnitX * ends.DetourOffset : start;
                bar.Rect.Height = Vector3.Distance(start, slot.Transform.LocalPosition) - gaps.End;
            },
            BarDelay);
    }

    /// <summary>Opens a talent's tooltip, or closes it if it is open.</summary>
    public void TalentOnClick(TalentSlotController talentSlot)
    {
        if (shouldShowTooltip && tooltip.bindedTalentSlot == talentSlot)
        {
            ShowToolTip(active: false, ignoreAnimation: false);
            return;
        }
        ShowToolTip(active: true, ignoreAnimation: false);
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

    /// <summary>Scrolls to the selected slot if it isn't fully visible.</summary>
    public void ViewAreaShouldSnap()
    {
        if (tooltip.bindedTalentSlot is not { } slot || GetVisibilityPercentage(slot.rect, _scrollRect.Viewport) > 80 || Tweens.IsTweened(_scrollRect))
            return;
        float position = Math.Clamp(1 - (slot.coordinates.X + 1) * 0.125f, 0.1f, 1) + 0.1f;
        _scrollRect.TweenScrollY(position, FadeSeconds);
    }

    /// <summary>Positions the tooltip for the selected slot. Hides it while the slot is out of view.</summary>
    public void SnapToSlot()
    {
        if (tooltip.bindedTalentSlot is not { } slot)
            return;
        var position = tooltip.rect.Parent!.InversePoint(slot.Transform.Position);
        // In a wide game window, there is space next to the tree, but not above it.
        bool isBesideTree = Canvas.IsWide;
        bool isLeft = isBesideTree || slot.coordinates.Y < TalentTreeNodeRow.Columns / 2;
        var aboveSlot = position with { X = position.X + (isLeft ? TooltipOffsetX : -TooltipOffsetX), Y = position.Y + TooltipOffsetY };
        tooltip.rect.LocalPosition = isBesideTree ? BesideTree() : aboveSlot;
        var offset = aboveSlot - tooltip.rect.LocalPosition;
        tooltip.SetButtonSide(isLeft, isBesideTree ? new(offset.X, offset.Y) : null);
        // A read-only tooltip has no arrow, so it can be below its slot if there is no space above.
        if (tooltip.isReadOnly && tooltip.rect.ScreenArea.Max.Y > Screen.Height)
            tooltip.rect.LocalPosition -= Vector3.UnitY * (2 * TooltipOffsetY);
        tooltip.Object.Active = CheckVisibility(slot.rect, _scrollRect.Viewport) && shouldShowTooltip;
        if (isBesideTree && !Tweens.IsTweened(tooltip.group))
            tooltip.group.Alpha = 1;
        // The highlight isn't clipped at the edge of the tree. Hide it there instead.
        tooltip.slotHighlight.Enabled = GetVisibilityPercentage(tooltip.slotHighlight.Rect, _scrollRect.Viewport) > 99;
        // End the fade-in. Otherwise it could override the opacity that CheckVisibility sets when the slot is scrolled back into view.
        if (!tooltip.Object.Active)
            Tweens.Stop(tooltip.group);
    }

    private Vector3 BesideTree()
    {
        var page = (RectTransform)tooltip.rect.Parent!;
        var tree = _scrollRect.Viewport;
        float edge = page.InversePoint(tree.Point(new(tree.Area.Min, 0))).X;
        return new((page.Area.Min.X + edge) / 2, page.Area.Min.Y + TooltipHeight, 0);
    }

    // Keeps the tooltip at its slot while the player scrolls.
    protected override void LateFrame()
    {
        if (shouldShowTooltip)
            SnapToSlot();
    }

    /// <summary>Returns the percentage of the child's area that is inside the parent.</summary>
    public static float GetVisibilityPercentage(RectTransform child, RectTransform parent)
    {
        Span<Vector3> corners = stackalloc Vector3[4];
        child.WorldCorners(corners);
        Vector3 min = new(float.MaxValue), max = new(float.MinValue);
        foreach (var corner in corners)
        {
            var point = parent.InversePoint(corner);
            (min, max) = (Vector3.Min(min, point), Vector3.Max(max, point));
        }
        var view = parent.Area;
        float width = MathF.Max(0, MathF.Min(max.X, view.Max.X) - MathF.Max(min.X, view.Min.X));
        float height = MathF.Max(0, MathF.Min(max.Y, view.Max.Y) - MathF.Max(min.Y, view.Min.Y));
        float area = (max.X - min.X) * (max.Y - min.Y);
        return area <= 0 ? 0 : width * height / area * 100;
    }

    /// <summary>Fades the tooltip as its slot is scrolled out of view. Returns false if the slot is almost out of view.</summary>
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
