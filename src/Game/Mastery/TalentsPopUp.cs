namespace Game;

/// <summary>Shows the talents of a mastery. They can't be changed here.</summary>
public sealed class TalentsPopUp : TalentTreeView
{
    public Image masteryIcon = null!;
    public Label masteryName = null!;
    public Label masteryLevel = null!;
    public Label masteryXp = null!;
    public Slider masteryXpSlider = null!;
    public TalentsWindow window = null!;
    [NotAuthored] public WeaponMasteryType bindedMasteryType;

    protected override WeaponMasteryType ShownMastery => bindedMasteryType;

    public void SetUp(WeaponMasteryType mastery)
    {
        bindedMasteryType = mastery;
        masteryName.Text = MasteryManager.GetMasteryName(mastery);
        masteryLevel.Text = ST.Text("level_x", Masteries.GetMasteryLevel(mastery));
        masteryIcon.Sprite = Masteries.GetMasteryPresentation(mastery).masteryIcon;
        MasteryProgress.Show(mastery, masteryXpSlider, masteryXp, MasteryProgress.InFull, "100%");

        tooltip.SetReadOnly();
        tooltip.closeButton.Click.Clear();
        tooltip.closeButton.Click.Add(() => ShowToolTip(active: false, ignoreAnimation: false));
        outsideTouchListener.Click.Add(() => ShowToolTip(active: false, ignoreAnimation: false));
        CreateSlots();
        ShowToolTip(active: false, ignoreAnimation: true);
    }

    public void Close() => window.Close();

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
