using System.Numerics;
using Settings = Game.GameProgressConfig.PlayerLevelingSettings;

namespace Game;

/// <summary>How many talent points one source has given.</summary>
public sealed class MasteryPointContainer : Component
{
    private static readonly Color full = new(0.6f, 1, 0.6f);

    public MasteryTab.SkillPointGroup source;
    public CanvasGroup canvasGroup = null!;
    public Image bgGlow = null!;
    public SceneObject checkMark = null!;
    public Label levelText = null!;
    public Label titleText = null!;

    public void SetText(int level, int maxLevel) => levelText.Text = $"{level}/{maxLevel}";

    public void SetState(bool isActive)
    {
        canvasGroup.Alpha = isActive ? 1 : 0.5f;
        bgGlow.Enabled = isActive;
    }

    public void IsMaxed(bool maxed)
    {
        levelText.Color = maxed ? full : Color.White;
        checkMark.Active = maxed;
        titleText.Object.Active = !maxed;
    }
}

/// <summary>A mastery among all others.</summary>
public sealed class MasteryCard : Component
{
    public CanvasGroup canvasGroup = null!;
    public Image masteryIcon = null!;
    public Label masteryName = null!;
    public Label statBonusName = null!;
    public Label statBonusAmount = null!;
    public Label masteryLevel = null!;
    public Label masteryXp = null!;

    /// <summary>Instead of all numbers, as long as the weapon was hardly used.</summary>
    public Label undiscovered = null!;

    public Slider masteryXpSlider = null!;
    public Image glowImage = null!;
    public Image stroke = null!;

    /// <summary>Marks the worn weapon's.</summary>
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
        statBonusAmount.Text = ContentDatabase.GetFormattedStatBonusText(entry.masteryStatBonus, entry.masteryStatBonusPerLevel * level, false, true);
        masteryLevel.Text = ST.Text("level_x", level);
        MasteryProgress.Show(mastery, masteryXpSlider, masteryXp, static (_, _, percent) => $"{percent:F1}%", "100%");

        viewTalentsButton.Click.Clear();
        viewTalentsButton.Click.Add(() =>
        {
            ST.AudioManager.PlaySound("ButtonPositive");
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

/// <summary>Level and experience of one mastery.</summary>
public sealed class MasteryContainerController : Component
{
    public CanvasGroup? group;
    public Label title = null!;
    public Label level = null!;
    public Label? desc;
    public Label currentProgress = null!;

    /// <summary>Shown while another weapon is worn.</summary>
    public Label? condition;

    public Slider xpBar = null!;
    public Image masteryIcon = null!;
    [NotAuthored] public WeaponMasteryType type;

    /// <summary>Milliseconds.</summary>
    public int transitionDuration = 250;

    public void UpdateForMastery(WeaponMasteryType shown)
    {
        type = shown;
        var masteries = ST.MasteryManager;
        masteryIcon.Sprite = masteries.GetMasteryPresentation(type).masteryIcon;
        title.Text = MasteryManager.GetMasteryName(type);
        desc?.Text = "";
        level.Text = ST.Text("level_x", masteries.GetMasteryLevel(type));
        condition?.Object.Active = type != masteries.activeMasteryCache;
        MasteryProgress.Show(type, xpBar, currentProgress, MasteryProgress.InFull, ST.Text("max_level_reached"));
    }

    public void FadeIn(bool isInstant)
    {
        if (group is null)
            return;
        Tweens.Stop(group);
        Object.Active = true;
        if (isInstant)
            group.Alpha = 1;
        else
            group.TweenAlpha(1, transitionDuration / 1000.0).From(0);
    }

    public void FadeOut(bool isInstant)
    {
        if (group is null)
            return;
        Tweens.Stop(group);
        if (isInstant)
        {
            group.Alpha = 0;
            Object.Active = false;
        }
        else
            group.TweenAlpha(0, transitionDuration / 1000.0).From(1).OnEnd(() => Object.Active = false);
    }
}

/// <summary>The way to a mastery's next level, as all screens show it.</summary>
internal static class MasteryProgress
{
    /// <param name="words">Makes a text of experience, need and percent.</param>
    public static void Show(WeaponMasteryType type, Slider bar, Label label, Func<float, float, float, string> words, string atLastLevel)
    {
        float xp = ST.MasteryManager.GetMasteryCurrentXp(type), next = ST.MasteryManager.GetMasteryNextLevelXp(type);
        bool isLast = ST.MasteryManager.GetMasteryLevel(type) >= Settings.maxMasteryLevelCap;
        bar.Max = next;
        bar.Value = isLast ? next : xp;
        label.Text = isLast ? atLastLevel : words(xp, next, xp / next * 100);
    }

    public static string InFull(float xp, float next, float percent) =>
        $"{ST.FormatNumber(MathF.Floor(xp))} / {ST.FormatNumber(MathF.Ceiling(next))}   {percent:F1}%";
}
