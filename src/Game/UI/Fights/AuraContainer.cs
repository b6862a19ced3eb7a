using System.Numerics;

namespace Game;

/// <summary>An icon of the <see cref="AuraTracker"/>. It shows an active effect or a cooldown.</summary>
public class AuraContainer : Component
{
    public Color cooldownBorder = Color.White;
    public Color buffBorder = Color.White;
    public Image border = null!;
    public Image icon = null!;

    /// <summary>Covers the icon at the start of a cooldown and shrinks until the cooldown is over.</summary>
    public Image cooldownFill = null!;
    public Button button = null!;
    public Label stacks = null!;
    public Label cooldown = null!;

    [NotAuthored] public AuraType? auraType;

    public void SetIcon(Sprite? iconSprite, string? iconFallbackString)
    {
        if (iconSprite is not null)
            icon.Sprite = iconSprite;
        else if (iconFallbackString is not null)
            ST.UIManager.SetSpriteAsync(icon, iconFallbackString);
    }

    public void SetStackText(int stack) => stacks.Text = stack < 2 ? "" : ST.FormatNumber(stack);

    public void SetCooldownText(int seconds, float percent, bool updateAnimation, bool isRealTime)
    {
        cooldown.Text = seconds < 1 ? "" : ST.FormatToMinutes(seconds, abbreviated: true);
        if (auraType == AuraType.Cooldown && !updateAnimation && seconds > 0)
            return;
        Tweens.Stop(cooldownFill);
        cooldownFill.FillAmount = auraType == AuraType.Cooldown && seconds > 0 ? percent : 0;
        if (cooldownFill.FillAmount > 0)
            cooldownFill.TweenFill(0, seconds).Ease(Ease.Linear).RealTime(isRealTime);
    }

    public void SetAuraType(AuraType type)
    {
        auraType = type;
        border.Color = type == AuraType.Buff ? buffBorder : cooldownBorder;
    }

    /// <summary>Sets the text that appears in a bubble when the icon is clicked. If the text is empty, a click does nothing.</summary>
    public void SetBubbleText(string title)
    {
        button.Click.Clear();
        if (title.Length > 0)
            button.Click.Add(() => ST.UIManager.BubbleNotification(button.Transform, title, offset: new Vector3(0, 20, 0)));
    }
}
