using System.Globalization;
using System.Numerics;

namespace Game;

/// <summary>Shows the progress of a run in the header: wave, soul gems, kills and combo.</summary>
public class ProvingGroundsHeader : Component
{
    public Label waveText = null!;
    public Label rewardText = null!;
    public Label comboCountText = null!;

    /// <summary>Shows how many waves the combo skips.</summary>
    public Label waveRewardText = null!;

    /// <summary>Shows how many kills the current wave still needs, and says that only cleared waves pay out.</summary>
    public Label missingText = null!;
    public Slider waveProgressSlider = null!;
    public Slider comboDecaySlider = null!;
    public Image comboGlowImage = null!;
    public CanvasGroup headerGroup = null!;
    public CanvasGroup comboGroup = null!;
    public Transform comboScaleTransform = null!;

    [NotAuthored] public bool isHiding;

    protected override void Created()
    {
        waveText.Text = rewardText.Text = missingText.Text = "";
        waveProgressSlider.Value = 0;
        ResetCombo();
    }

    protected override void Activated()
    {
        headerGroup.TweenAlpha(1, 0.5).From(0).RealTime();
        var position = ((RectTransform)Transform).AnchoredPosition;
        ((RectTransform)Transform).TweenAnchored(position, 0.5).From(position - new Vector2(0, 50)).Ease(Ease.OutCubic).RealTime();
    }

    /// <summary>Shows or hides the header. It is hidden while a page of the menu covers the world.</summary>
    public void SetVisible(bool isVisible)
    {
        if (isVisible != isHiding)
            return;
        isHiding = !isVisible;
        headerGroup.BlocksTouches = isVisible;
        // Otherwise a slow fade-in that is still running would show the header again.
        Tweens.Stop(headerGroup);
        headerGroup.TweenAlpha(isVisible ? 1 : 0, isVisible ? 0.5 : 0.1).RealTime();
    }

    public void SetWaveText(int waveIndex) => waveText.Text = ST.Text("wave_x", waveIndex);

    public void SetRewardText(long amount) => rewardText.Text = $"<sprite name=\"soulGem\">{amount.ToString(CultureInfo.CurrentCulture)}";

    public void SetComboCountText(int count) => comboCountText.Text = $"x{count}";

    public void SetWaveBonus(int waveSkip) => waveRewardText.Text = waveSkip < 1 ? "" : "+" + ST.Text("x_waves", waveSkip);

    public void SetWaveProgress(float progress) => waveProgressSlider.Value = progress;

    public void SetMissing(int kills) => missingText.Text = ST.Text("wave_missing", kills);

    public void ComboFlash()
    {
        StopCombo();
        comboGroup.Alpha = 1;
        comboScaleTransform.TweenScale(1, 0.2).From(1.2f).Ease(Ease.OutBack);
        comboGlowImage.TweenAlpha(0, 0.15).From(1);
        Tweens.To(
            comboDecaySlider, () => comboDecaySlider.Value, value => comboDecaySlider.Value = value, 0,
            ProvingGroundsController.ProvingGroundsFeatureSettings.comboDecayTime)
            .From(1).Ease(Ease.Linear).OnEnd(() => comboGroup.Alpha = 0);
    }

    public void ResetCombo()
    {
        StopCombo();
        comboCountText.Text = waveRewardText.Text = "";
        comboDecaySlider.Value = 1;
        comboGlowImage.Alpha = comboGroup.Alpha = 0;
    }

    private void StopCombo()
    {
        Tweens.Stop(comboDecaySlider);
        Tweens.Stop(comboGlowImage);
        Tweens.Stop(comboScaleTransform);
    }
}
