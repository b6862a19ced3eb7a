using System.Numerics;

namespace Game;

/// <summary>The talents of any mastery, to look at.</summary>
public sealed class TalentsPopUp : TalentTreeView
{
    public Image masteryIcon = null!;
    public Label masteryName = null!;
    public Label masteryLevel = null!;
    public Label masteryXp = null!;
    public Slider masteryXpSlider = null!;
    public CanvasGroup group = null!;
    public Image bg = null!;
    public Button bgButton = null!;
    public Button closeButton = null!;
    [NotAuthored] public WeaponMasteryType bindedMasteryType;

    protected override WeaponMasteryType ShownMastery => bindedMasteryType;

    public void SetUp(WeaponMasteryType mastery)
    {
        bindedMasteryType = mastery;
        bg.TweenAlpha(0.95f, 0.25).From(0);
        group.Transform.TweenScale(group.Transform.LocalScale, 0.2).From(group.Transform.LocalScale * 1.05f);
        group.TweenAlpha(1, 0.25).From(0);
        bgButton.Click.Add(Close);
        closeButton.Click.Add(Close);

        masteryName.Text = MasteryManager.GetMasteryName(mastery);
        masteryLevel.Text = ST.Text("level_x", Masteries.GetMasteryLevel(mastery));
        masteryIcon.Sprite = Masteries.GetMasteryPresentation(mastery).masteryIcon;
        MasteryProgress.Show(mastery, masteryXpSlider, masteryXp, MasteryProgress.InFull, "100%");

        tooltip.SetReadOnly();
        tooltip.closeButton.Click.Clear();
        tooltip.closeButton.Click.Add(() => ShowToolTip(false, false));
        outsideTouchListener.Click.Add(() => ShowToolTip(false, false));
        CreateSlots();
        ShowToolTip(false, true);
    }

    public void Close()
    {
        ST.AudioManager.PlaySound("ButtonNegative", isForced: true);
        bg.TweenAlpha(0, 0.2);
        group.Transform.TweenScale(0.9f, 0.2);
        group.TweenAlpha(0, 0.2);
        group.Interactable = false;
        ShowToolTip(false, false);
        this.CallAfter(Object.Destroy, 0.3f);
    }

    protected override TalentSlotController.State StateOf(TalentTreeNode node, int row, int points) =>
        points >= node.maxLevel ? TalentSlotController.State.FullyUpgraded
        : points < 1 ? TalentSlotController.State.Default
        : TalentSlotController.State.NotUpgradeable;

    protected override void FillTooltip(TalentSlotController slot)
    {
        base.FillTooltip(slot);
        tooltip.SetReadOnly();
    }
}
