using System.Numerics;

namespace Game;

/// <summary>The tooltip of a talent, with buttons to add and remove points.</summary>
public sealed class TalentTooltipController : Component
{
    /// <summary>Minimum hero level at which the player can max out a talent with one click.</summary>
    private const int FillButtonLevel = 40;

    private const float HighlightShift = 33;

    /// <summary>Size of the highlight around round slots. Small enough not to cover the rank below the slot.</summary>
    private const float RoundHighlightSize = 212;

    public Button upgradeRankButton = null!;
    public Button closeButton = null!;
    public Button upgradeToMaxButton = null!;
    public Button removePointButton = null!;
    public Label title = null!;
    public Label rank = null!;
    public Label desc = null!;

    /// <summary>Unmet requirements for the next point.</summary>
    public Label req = null!;

    /// <summary>Number of unspent points. Repeated here because the tooltip may cover the number on the page.</summary>
    public Label? left;

    /// <summary>The part that is animated when the points change.</summary>
    public RectTransform groupRect = null!;

    /// <summary>Contains the buttons. Its position depends on which half of the tree the slot is in.</summary>
    public RectTransform horizontalGroup = null!;

    /// <summary>Highlight around the slot.</summary>
    public Image slotHighlight = null!;

    public Sprite roundHighlight = null!;

    public Image arrow = null!;

    [NotAuthored] public TalentSlotController? bindedTalentSlot;

    /// <summary>Whether the tooltip only describes the talent and has no buttons.</summary>
    [NotAuthored] public bool isReadOnly;

    private Color slotHighlightCacheColor;
    private Vector3 slotHighlightCache;
    private Vector2 slotHighlightPosCache, arrowPosCache, horizontalGroupPosCache;
    private Sprite? squareHighlight;
    private float squareHighlightSize, pivotOffset;
    private Tween mySequence;

    public CanvasGroup group => field ??= Get<CanvasGroup>()!;

    public RectTransform rect => (RectTransform)Transform;

    protected override void Created()
    {
        (slotHighlightCacheColor, slotHighlightCache) = (slotHighlight.Color, slotHighlight.Rect.LocalScale);
        (slotHighlightPosCache, arrowPosCache) = (slotHighlight.Rect.AnchoredPosition, arrow.Rect.AnchoredPosition);
        horizontalGroupPosCache = horizontalGroup.AnchoredPosition;
        (squareHighlight, squareHighlightSize) = (slotHighlight.Sprite, slotHighlight.Rect.Width);
        pivotOffset = (slotHighlight.Rect.Pivot.X - 0.5f) * squareHighlightSize;
        closeButton.Click.Add(() => ST.UIManager.MasteryTab?.ShowToolTip(active: false, ignoreAnimation: false));
    }

    protected override void Activated() =>
        upgradeToMaxButton.Object.Active = !isReadOnly && ST.GameplayManager.playerLevelController.playerLevel >= FillButtonLevel;

    public void SetForTalent(TalentSlotController setBindedTalentSlot, WeaponMasteryType masteryType)
    {
        bindedTalentSlot = setBindedTalentSlot;
        var masteries = ST.MasteryManager;
        int id = setBindedTalentSlot.bindedTalentId;
        var node = setBindedTalentSlot.bindedNode!;
        int points = masteries.GetMasteryTalentPoint(masteryType, id), max = node.maxLevel;

        Highlight(node.usingSpecialBorder);
        title.Text = MasteryManager.GetTalentName(id);
        desc.Text = masteries.GetTalentDescription(id, masteryType, points > 0 && points < max);
        rank.Text = $"{ST.Text("talent_rank")} {points} / {max}";
        string unmet = UnmetRequirements(masteryType, node, (int)setBindedTalentSlot.coordinates.X, points);
        req.Text = unmet;
        int available = masteries.GetMasteryAvailablePoints(masteryType);
        left?.Text = !isReadOnly && unmet.Length == 0 && available > 0 ? ST.Text("unspent_talent_points", available) : "";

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
            points < max && unmet.Length == 0 && available != 0;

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
        // The description can use the space of the hidden buttons.
        desc.Rect.Insets = desc.Rect.Insets with { W = 40 };
    }

    private void Highlight(bool isRound)
    {
        float size = isRound ? RoundHighlightSize : squareHighlightSize;
        slotHighlight.Sprite = isRound ? roundHighlight : squareHighlight;
        slotHighlight.Rect.Size = new(size);
        // The pivot is outside the highlight, so that the highlight can be mirrored. Adjust it to keep the center in place.
        slotHighlight.Rect.Pivot = new(0.5f + pivotOffset / size, 0.5f);
    }

    /// <summary>Adjusts the tooltip to a slot in the left or right half of the tree.</summary>
    /// <param name="toSlot">Offset from the tooltip to its usual position above the slot. Null if it is there.</param>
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

    /// <summary>Warns the player about stats of this talent that are close to their maximum.</summary>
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

    /// <summary>Returns the unmet requirements for the next point, one per line, or an empty string if there are none.</summary>
    private static string UnmetRequirements(WeaponMasteryType mastery, TalentTreeNode node, int row, int points)
    {
        if (points >= node.maxLevel)
            return "";
        var masteries = ST.MasteryManager;
        string text = "";
        if (node.prequistedTalentId >= 0
            && masteries.GetMaxLevelOfTalent(node.prequistedTalentId)
                - masteries.GetMasteryTalentPoint(mastery, node.prequistedTalentId) is > 0 and var unmet)
            text = ST.Text("talent_required", unmet, MasteryManager.GetTalentName(node.prequistedTalentId));
        int spent = masteries.GetMasteryPointsSpent(mastery), needed = row * MasteryManager.levelPerRow;
        return needed > spent
            ? text + (text.Length > 0 ? "\n" : "") + ST.Text("talent_overall_point_required", needed - spent, MasteryManager.GetMasteryName(mastery))
            : text;
    }

    private void Flash(Color color)
    {
        const double stepSeconds = 0.225;
        slotHighlight.TweenColor(slotHighlightCacheColor, 0.5).From(color);
        Tweens.Stop(groupRect);
        mySequence.Stop();
        mySequence = Tweens.Sequence(groupRect)
            .Append(groupRect.TweenScale(new Vector3(1.075f, 0.925f, 1), stepSeconds * 0.4))
            .Append(groupRect.TweenScale(new Vector3(0.925f, 1.075f, 1), stepSeconds * 0.4))
            .Append(groupRect.TweenScale(1, stepSeconds * 0.6));
    }
}
