using System.Collections;
using System.Numerics;

namespace Game;

// What the header tells of the hero.
public partial class HeaderController
{
    /// <summary>Health at or below this share of the maximum calls for attention.</summary>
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

    /// <summary>The hero's power has changed.</summary>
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
        float most = stats.GetActualStatCapped(Stat.MaxHp), current = stats.GetActualStatCapped(Stat.CurrentHp);
        bool isLow = current <= most * LowHealth;
        if (isLow != lowHpWarning.Active)
        {
            Tweens.Stop(lowHpGlow);
            lowHpWarning.Active = isLow;
            if (isLow)
                lowHpGlow.TweenAlpha(1, 0.5).From(0.1f).Loops(-1, LoopMode.BackAndForth);
        }
        hp.Text = $"{current:N0} / {most:N0}";
        Show(playerHpBar, current, most);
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

    private static void Show(Slider bar, float value, float most)
    {
        bar.Max = most;
        bar.Value = value;
    }

    /// <summary>Gains that come shortly one after the other are told as their sum.</summary>
    private void ShowGain(Gain gain, Label label, float amount)
    {
        gain.Sum += amount;
        label.Text = $"+{ST.FormatNumber(MathF.Ceiling(gain.Sum))} {ST.Text("xp").ToLower(TextCulture.Current)}";
        Tweens.Stop(label.Transform);
        label.Transform.TweenScale(1, FadeTime).From(new Vector3(gain.Pop));
        if (gain.End is { } running)
            running.Stop();
        else
            label.TweenAlpha(1, FadeTime).From(0);
        gain.End = Run(End());

        IEnumerator End()
        {
            yield return Wait.Seconds(1.5);
            label.TweenAlpha(0, FadeTime);
            (gain.Sum, gain.End) = (0, null);
        }
    }

    /// <summary>A floating "+N xp".</summary>
    private sealed class Gain(float pop)
    {
        public readonly float Pop = pop;
        public float Sum;
        public Routine? End;
    }
}
