using System.Collections;
using System.Numerics;

namespace Game;

// The hero's level, power, health and experience.
public partial class HeaderController
{
    /// <summary>Fraction (0 to 1) of the maximum health at which the low health warning appears.</summary>
    private const float LowHealth = 0.25f;

    private readonly Gain levelGain = new(1.2f);
    private readonly Gain masteryGain = new(1.1f);

    public void UpdatePlayerInfo()
    {
        var level = Hub.playerLevelController;
        playerLevelMenu.Text = playerLevelGame.Text = ST.FormatNumber(level.playerLevel);
        Show(playerXpSliderMenu, level.currentXp, level.RequiredXpForNextLevel());
        Show(playerXpSliderGame, level.currentXp, level.RequiredXpForNextLevel());
        var masteries = ST.MasteryManager;
        playerMasteryLevel.Text = ST.FormatNumber(masteries.GetMasteryLevel());
        Show(playerMasterySliderGame, masteries.GetMasteryCurrentXp(), masteries.GetMasteryNextLevelXp());
        Show(playerMasterySliderMenu, masteries.GetMasteryCurrentXp(), masteries.GetMasteryNextLevelXp());
        attack.Text = Hub.GetCachedAttackPowerText();
        OnPlayerNameChange();
    }

    /// <summary>Shows the hero's new power.</summary>
    public void UpdatePlayerInfo(int before, int after) => attack.Text = Hub.GetCachedAttackPowerText();

    public void OnLevelUp(int level) => UpdatePlayerInfo();

    public void OnPlayerNameChange() => playerName.Text = RichText.Literal(ST.SaveManager.playerAccountData.playerName);

    public void OnPlayerStatChange(Stat type, float before, float after)
    {
        if (type is Stat.CurrentHp or Stat.MaxHp)
            UpdatePlayerHpBar();
    }

    public void UpdatePlayerHpBar()
    {
        if (Hub.player.OrNull()?.stats is not { } stats)
            return;
        float max = stats.GetActualStatCapped(Stat.MaxHp), current = stats.GetActualStatCapped(Stat.CurrentHp);
        bool isLow = current <= max * LowHealth;
        if (isLow != lowHpWarning.Active)
        {
            Tweens.Stop(lowHpGlow);
            lowHpWarning.Active = isLow;
            if (isLow)
                lowHpGlow.TweenAlpha(1, 0.5).From(0.1f).Loops(-1, LoopMode.BackAndForth);
        }
        hp.Text = $"{current:N0} / {max:N0}";
        Show(playerHpBar, current, max);
    }

    public void OnPlayerXpGain(float amount)
    {
        ShowGain(levelGain, levelXpText, amount);
        UpdatePlayerInfo();
    }

    public void OnMasteryXpGain(float amount)
    {
        ShowGain(masteryGain, masteryXpText, amount);
        UpdatePlayerInfo();
    }

    private static void Show(Slider bar, float value, float max)
    {
        bar.Max = max;
        bar.Value = value;
    }

    /// <summary>Shows how much experience the hero has gained. Gains in quick succession are added up.</summary>
    private void ShowGain(Gain gain, Label label, float amount)
    {
        gain.Sum += amount;
        label.Text = $"+{ST.FormatNumber(MathF.Ceiling(gain.Sum))} {ST.Text("xp").ToLower(TextCulture.Current)}";
        Tweens.Stop(label.Transform);
        label.Transform.TweenScale(1, FadeTime).From(new Vector3(gain.Pop));
        if (gain.End.IsWaiting)
            gain.End.Cancel();
        else
            label.TweenAlpha(1, FadeTime).From(0);
        // Don't use a routine, because it would stop when a cinematic hides the header. The text would then stay.
        gain.End = Calls.After(this, 1.5, () =>
        {
            label.TweenAlpha(0, FadeTime);
            gain.Sum = 0;
        });
    }

    /// <summary>State of a text such as "+12 xp".</summary>
    private sealed class Gain(float pop)
    {
        public readonly float Pop = pop;
        public float Sum;
        public Call End;
    }
}
