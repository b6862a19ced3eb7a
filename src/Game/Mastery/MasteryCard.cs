using System.Numerics;

namespace Game;

/// <summary>One mastery in the overview of all masteries.</summary>
public sealed class MasteryCard : Component
{
    public CanvasGroup canvasGroup = null!;
    public Image masteryIcon = null!;
    public Label masteryName = null!;
    public Label statBonusName = null!;
    public Label statBonusAmount = null!;
    public Label masteryLevel = null!;
    public Label masteryXp = null!;

    /// <summary>Shown instead of the numbers while the mastery is at level 1.</summary>
    public Label undiscovered = null!;

    public Slider masteryXpSlider = null!;
    public Image glowImage = null!;
    public Image stroke = null!;

    /// <summary>Shown for the mastery of the equipped weapon.</summary>
    public Image activeMastery = null!;

    public Button viewTalentsButton = null!;

    private Vector3 initialScale;

    protected override void Created() => initialScale = Transform.LocalScale;

    public void SetUpFor(WeaponMasteryType mastery)
    {
        var masteries = ST.MasteryManager;
        var entry = masteries.GetMasteryPresentation(mastery);
        int level = masteries.GetMasteryLevel(mastery);
        bool isActive = mastery == masteries.activeMasteryCache, isKnown = level > 1;

        foreach (var part in (ReadOnlySpan<Component>)[masteryLevel, masteryXpSlider, statBonusName, statBonusAmount, glowImage, viewTalentsButton])
            part.Object.Active = isKnown;
        undiscovered.Object.Active = !isKnown;
        activeMastery.Object.Active = stroke.Object.Active = isActive;
        canvasGroup.Alpha = isKnown ? 1 : 0.5f;
        glowImage.Rect.LocalScale = new(isActive ? 1 : 0.975f);
        glowImage.Color = entry.masteryColor.WithAlpha(isActive ? 0.7f : 0.35f);

        masteryIcon.Sprite = entry.masteryIcon;
        masteryName.Text = MasteryManager.GetMasteryName(mastery);
        statBonusName.Text = ST.ContentManager.GetStatName(entry.masteryStatBonus);
        statBonusAmount.Text = ContentDatabase.GetFormattedStatBonusText(
            entry.masteryStatBonus, entry.masteryStatBonusPerLevel * level, includeIcon: false, justValue: true);
        masteryLevel.Text = ST.Text("level_x", level);
        MasteryProgress.Show(mastery, masteryXpSlider, masteryXp, static (_, _, percent) => $"{percent:F1}%", "100%");

        viewTalentsButton.Click.Clear();
        viewTalentsButton.Click.Add(() =>
        {
            ClickEffect();
            ST.UIManager.ViewTalents(mastery);
        });
    }

    public void ClickEffect()
    {
        Tweens.Stop(Transform);
        Tweens.Sequence(this).Append(Transform.TweenScale(initialScale * 0.8f, 0.075)).Append(Transform.TweenScale(initialScale, 0.15)).Target(Transform);
    }
}
