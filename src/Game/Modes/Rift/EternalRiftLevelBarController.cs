using System.Numerics;

namespace Game;

/// <summary>Shows the progress of a run in the header: level and experience, floor, time, speed, and upgrades.</summary>
public class EternalRiftLevelBarController : Component
{
    private const float barHeight = 60, barWidthAtZero = 20, barWidthAtMax = 875;
    private const string RainbowId = "RainbowColorEffect";

    private static readonly Color magenta = new(1, 0, 1), on = new(0.5f, 1, 0.5f), off = new(0.05f, 0.118f, 0.175f);
    private static readonly Color[] rainbow = [magenta, new(0, 0, 1), new(0, 1, 1), Color.Green, new(1, 1, 0), Color.Red];

    public RectTransform temporaryUpgradeContainer = null!;
    public PickedTemporaryUpgrade pickedTemporaryUpgradePrefab = null!;
    public Color defaultXpBarColor = Color.White;
    public Image barFillBg = null!;
    public Image barFillProgress = null!;

    /// <summary>Shows the hero's level in this run.</summary>
    public Label levelText = null!;

    /// <summary>Shows the rift level and the floor.</summary>
    public Label levelInfoText = null!;
    public CanvasGroup canvasGroup = null!;
    public Label timeRemainingText = null!;
    public Button speedButton = null!;
    public Image speedButtonIcon = null!;
    public Image speedButtonStateIcon = null!;
    public Label speedButtonText = null!;

    /// <summary>Hidden while the health bar of a boss is visible.</summary>
    public List<SceneObject> disableOnBossFight = [];

    /// <summary>Parent of everything below the experience bar.</summary>
    public RectTransform belowBar = null!;

    /// <summary>Chosen upgrades in display order.</summary>
    [NotAuthored] public List<PickedTemporaryUpgrade> pickedTemporaryUpgrades = [];

    private static EternalRiftController Rift => ST.GameplayManager.eternalRiftController;

    protected override void Created() => speedButton.Click.Add(static () => Rift.OnSpeedButtonClicked());

    protected override void Activated()
    {
        Tweens.Stop(canvasGroup);
        canvasGroup.TweenAlpha(1, 0.5).From(0).RealTime();
        var position = ((RectTransform)Transform).AnchoredPosition;
        Tweens.Finish(Transform);
        ((RectTransform)Transform).TweenAnchored(position, 0.5).From(position - new Vector2(0, 50)).Ease(Ease.OutCubic).RealTime();
        Rift.temporaryAbilityController.OnTemporaryUpgradePicked.While(this, OnTemporaryUpgradePicked);
    }

    protected override void Deactivated() => Tweens.Finish(Transform);

    public void UpdateBar(int level, float xp, float xpToNextLevel, string floorText, int riftLevel)
    {
        levelText.Text = level.ToString(System.Globalization.CultureInfo.InvariantCulture);
        levelInfoText.Text = $"{ST.Text("level_x", riftLevel)}   {floorText}";
        Tweens.Stop(barFillBg);
        barFillBg.TweenColor(defaultXpBarColor, 0.075).From(Color.Lerp(defaultXpBarColor, Color.White, 0.95f)).RealTime();
        Tweens.Stop(barFillProgress.Rect);
        barFillProgress.Rect.TweenSize(new(WidthAt(xp / xpToNextLevel), barHeight), 0.15).Ease(Ease.OutCubic);
    }

    public static float WidthAt(float share) => barWidthAtZero + (barWidthAtMax - barWidthAtZero) * Math.Clamp(share, 0, 1);

    /// <summary>Fills the bar completely and keeps changing its color while the player chooses an upgrade.</summary>
    public void EnableBarLevelUpEffect()
    {
        StopBar();
        barFillProgress.Rect.Size = new(barWidthAtMax, barHeight);
        barFillBg.TweenColor(magenta, 0.2).RealTime();
        var colors = Tweens.Sequence(barFillBg).Id(RainbowId).RealTime();
        foreach (var color in rainbow)
            colors.Append(barFillBg.TweenColor(color, 0.2));
        colors.Loops(-1);
    }

    public void ResetBar()
    {
        StopBar();
        barFillBg.TweenColor(defaultXpBarColor, 0.5);
        barFillProgress.Rect.TweenSize(new(barWidthAtZero, barHeight), 0.075).RealTime();
    }

    private void StopBar()
    {
        Tweens.StopId(RainbowId);
        Tweens.Stop(barFillBg);
        Tweens.Stop(barFillProgress.Rect);
    }

    /// <summary>Prepares the header for a new run.</summary>
    public void ResetAll()
    {
        ResetBar();
        pickedTemporaryUpgrades.DestroyAll();
        timeRemainingText.Text = "";
        timeRemainingText.Color = Color.White;
    }

    public void OnTemporaryUpgradePicked(EternalRiftTemporaryUpgrade upgrade)
    {
        var pickedUpgrade = pickedTemporaryUpgrades.Find(picked => picked.temporaryUpgrade == upgrade);
        if (pickedUpgrade is null)
        {
            pickedUpgrade = pickedTemporaryUpgradePrefab.Instantiate(temporaryUpgradeContainer);
            pickedUpgrade.Show(upgrade);
            pickedTemporaryUpgrades.Add(pickedUpgrade);
        }
        pickedUpgrade.level.Text = (++pickedUpgrade.upgradeLevel).ToString(System.Globalization.CultureInfo.InvariantCulture);
        pickedTemporaryUpgrades = [.. pickedTemporaryUpgrades.OrderBy(static picked => picked.temporaryUpgradeType)
            .ThenByDescending(static picked => picked.upgradeLevel)];
        for (int i = 0; i < pickedTemporaryUpgrades.Count; i++)
            pickedTemporaryUpgrades[i].Transform.SiblingIndex = i;
    }

    public void ShowSpeedButton() => speedButton.Object.Active = true;

    public void HideSpeedButton() => speedButton.Object.Active = false;

    public void SetSpeedToggleText(string text) => speedButtonText.Text = text;

    public void SpeedToggledOn() => Tint(on, on);

    public void SpeedToggledOff() => Tint(off, Color.White);

    private void Tint(Color state, Color signs)
    {
        foreach (var (part, color) in ((Graphic, Color)[])[(speedButtonStateIcon, state), (speedButtonIcon, signs), (speedButtonText, signs)])
        {
            Tweens.Stop(part);
            part.TweenColor(color, 0.5);
        }
    }

    /// <param name="current">Remaining seconds.</param>
    public void SetTimeRemainingText(int current)
    {
        const int urgentSeconds = 10;
        timeRemainingText.Text = $"<sprite name=timeIcon> {current / 60:00}:{current % 60:00}";
        timeRemainingText.Color = current < urgentSeconds ? Color.Red : Color.White;
    }

    public void SetTimeVisible(bool visible) => timeRemainingText.Object.Active = visible;

    /// <summary>Makes room for the health bar of a boss, or restores the header after the fight.</summary>
    public void OnBossFight(bool inBossFight)
    {
        // Leave room for the boss's state, which is shown below his health bar.
        const float stateHeight = 56;
        disableOnBossFight.ForEach(part => part.Active = !inBossFight);
        belowBar.AnchoredPosition = new(0, inBossFight ? -stateHeight : 0);
    }
}
