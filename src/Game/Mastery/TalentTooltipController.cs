using System.Numerics;

namespace Game;

/// <summary>What a talent does, and the buttons that change its points.</summary>
public sealed class TalentTooltipController : Component
{
    /// <summary>From this hero level on a talent can be filled at once.</summary>
    private const int FillFromLevel = 40;

    private const float HighlightShift = 33;

    /// <summary>Leaves the rank under a round slot free.</summary>
    private const float RoundHighlight = 212;

    public Button upgradeRankButton = null!;
    public Button closeButton = null!;
    public Button upgradeToMaxButton = null!;
    public Button removePointButton = null!;
    public Label title = null!;
    public Label rank = null!;
    public Label desc = null!;

    /// <summary>What is still missing for the next point.</summary>
    public Label req = null!;

    /// <summary>What can still be spent: the window may cover the tree's own line.</summary>
    public Label? left;

    /// <summary>The body that shakes with every change.</summary>
    public RectTransform groupRect = null!;

    /// <summary>The buttons; they change sides with the slot.</summary>
    public RectTransform horizontalGroup = null!;

    /// <summary>Around the slot.</summary>
    public Image slotHighlight = null!;

    public Sprite roundHighlight = null!;

    public Image arrow = null!;

    [NotAuthored] public TalentSlotController? bindedTalentSlot;

    /// <summary>Only tells: in the window of another mastery.</summary>
    [NotAuthored] public bool isReadOnly;

    private Color slotHighlightCacheColor;
    private Vector3 slotHighlightCache;
    private Vector2 slotHighlightPosCache, arrowPosCache, horizontalGroupPosCache;
    private Sprite? squareHighlight;
    private float squareHighlightSize, highlightAside;
    private Tween mySequence;

    public CanvasGroup group => field ??= Get<CanvasGroup>()!;

    public RectTransform rect => (RectTransform)Transform;

    protected override void Created()
    {
        (slotHighlightCacheColor, slotHighlightCache) = (slotHighlight.Color, slotHighlight.Rect.LocalScale);
        (slotHighlightPosCache, arrowPosCache) = (slotHighlight.Rect.AnchoredPosition, arrow.Rect.AnchoredPosition);
        horizontalGroupPosCache = horizontalGroup.AnchoredPosition;
        (squareHighlight, squareHighlightSize) = (slotHighlight.Sprite, slotHighlight.Rect.Width);
        highlightAside = (slotHighlight.Rect.Pivot.X - 0.5f) * squareHighlightSize;
        closeButton.Click.Add(() => ST.UIManager.MasteryTab?.ShowToolTip(false, false));
    }

    protected override void Activated() =>
        upgradeToMaxButton.Object.Active = !isReadOnly && ST.GameplayManager.playerLevelController.playerLevel >= FillFromLevel;

    public void SetForTalent(TalentSlotController setBindedTalentSlot, WeaponMasteryType masteryType)
    {
        bindedTalentSlot = setBindedTalentSlot;
        var masteries = ST.MasteryManager;
        int id = setBindedTalentSlot.bindedTalentId;
        var node = setBindedTalentSlot.bindedNode!;
        int points = masteries.GetMasteryTalentPoint(masteryType, id), most = node.maxLevel;

        Highlight(node.usingSpecialBorder);
        title.Text = MasteryManager.GetTalentName(id);
        desc.Text = masteries.GetTalentDescription(id, masteryType, points > 0 && points < most);
        rank.Text = $"{ST.Text("talent_rank")} {points} / {most}";
        string missing = Missing(masteryType, node, (int)setBindedTalentSlot.coordinates.X, points);
        req.Text = missing;
        int available = masteries.GetMasteryAvailablePoints(masteryType);
        left?.Text = !isReadOnly && missing.Length == 0 && available > 0 ? ST.Text("unspent_talent_points", available) : "";

        upgradeRankButton.Click.Clear();
        upgradeToMaxButton.Click.Clear();
        removePointButton.Click.Clear();
        if (isReadOnly)
            return;
        var tab = ST.UIManager.MasteryTab!;
        var talent = masteries.GetTalent(id)!;
        upgradeRankButton.Click.Add(() => Change(tab.TalentUpgradeOnClick));
        upgradeToMaxButton.Click.Add(() => Change(tab.TalentUpgradeMaxOnClick));
        removePointButton.Click.Add(() => Change(tab.TalentDowngradeOnClick));
        removePointButton.Interactable = points >= 1;
        upgradeRankButton.Interactable = upgradeToMaxButton.Interactable =
            points < most && missing.Length == 0 && available != 0;

        void Change(Action<TalentTooltipController> change)
        {
            change(this);
            NotifyStat(talent);
        }
    }

    public void SetReadOnly()
    {
        isReadOnly = true;
        foreach (var button in (ReadOnlySpan<Button>)[removePointButton, upgradeRankButton, upgradeToMaxButton])
        {
            button.Interactable = false;
            button.Object.Active = false;
        }
        arrow.Object.Active = slotHighlight.Object.Active = req.Object.Active = false;
        // The words get the room of the buttons.
        desc.Rect.Insets = desc.Rect.Insets with { W = 40 };
    }

    private void Highlight(bool isRound)
    {
        float size = isRound ? RoundHighlight : squareHighlightSize;
        slotHighlight.Sprite = isRound ? roundHighlight : squareHighlight;
        slotHighlight.Rect.Size = new(size);
        // Its middle stays: the pivot lies beside it, for the mirrored tooltip.
        slotHighlight.Rect.Pivot = new(0.5f + highlightAside / size, 0.5f);
    }

    /// <summary>Fits it to a slot on the left or on the right half of the tree.</summary>
    /// <param name="toSlot">For a tooltip that does not hang above its slot: the way from where the slot would be.</param>
    public void SetButtonSide(bool leftSide, Vector2? toSlot = null)
    {
        float side = leftSide ? 1 : -1;
        slotHighlight.Rect.AnchoredPosition = (toSlot ?? default) + (leftSide ? slotHighlightPosCache : slotHighlightPosCache - Vector2.UnitX * HighlightShift);
        if (!isReadOnly)
            arrow.Object.Active = toSlot is null;
        slotHighlight.Rect.LocalScale = slotHighlightCache * new Vector3(side, 1, 1);
        horizontalGroup.AnchoredPosition = horizontalGroupPosCache * new Vector2(side, 1);
        arrow.Rect.LocalScale = new(-0.3f * side, 0.5f, 1);
        arrow.Rect.AnchoredPosition = arrowPosCache * new Vector2(side, 1);
    }

    public void LevelUp()
    {
        Flash(new(0.55f, 1, 0.65f, 0.5f));
        ST.AudioManager.PlaySound("TalentUpgrade");
    }

    public void LevelDown() => Flash(new(1, 0.35f, 0.35f, 0.5f));

    /// <summary>Lets the hero's stats warn when a talent brings one near its cap.</summary>
    public void NotifyStat(TalentData talentData)
    {
        if (!SaveManager.options.showStatCapWarnings)
            return;
        foreach (var effect in talentData.statEffects)
        {
            if (effect.EffectStat() is Stat.CurrentHp or Stat.Luck or Stat.Execute or Stat.IncreasedDamageTaken or Stat.GoldDropBoost
                or Stat.CurrentHpLimit or Stat.DamageReduction or Stat.MovementSpeedCapExceed)
                return;
            ST.GameplayManager.player.stats.NotifyStatChange(effect.EffectStat());
        }
    }

    /// <summary>The lines that say what keeps the talent from its next point; empty when nothing does.</summary>
    private static string Missing(WeaponMasteryType mastery, TalentTreeNode node, int row, int points)
    {
        if (points >= node.maxLevel)
            return "";
        var masteries = ST.MasteryManager;
        string text = "";
        if (node.prequistedTalentId >= 0
            && masteries.GetMaxLevelOfTalent(node.prequistedTalentId)
                - masteries.GetMasteryTalentPoint(mastery, node.prequistedTalentId) is > 0 and var missing)
            text = ST.Text("talent_required", missing, MasteryManager.GetTalentName(node.prequistedTalentId));
        int spent = masteries.GetMasteryPointsSpent(mastery), needed = row * MasteryManager.levelPerRow;
        return needed > spent
            ? text + (text.Length > 0 ? "\n" : "") + ST.Text("talent_overall_point_required", needed - spent, MasteryManager.GetMasteryName(mastery))
            : text;
    }

    private void Flash(Color color)
    {
        const double Step = 0.225;
        slotHighlight.TweenColor(slotHighlightCacheColor, 0.5).From(color);
        Tweens.Stop(groupRect);
        mySequence.Stop();
        mySequence = Tweens.Sequence(groupRect)
            .Append(groupRect.TweenScale(new Vector3(1.075f, 0.925f, 1), Step * 0.4))
            .Append(groupRect.TweenScale(new Vector3(0.925f, 1.075f, 1), Step * 0.4))
            .Append(groupRect.TweenScale(1, Step * 0.6));
    }
}
