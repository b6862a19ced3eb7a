using System.Numerics;

namespace Game;

/// <summary>Shows the prestige tier in the main menu. A click opens the prestige window.</summary>
public class HeroPrestigeRibbon : Component
{
    public PrestigeRenderer prestigeRenderer = null!;
    public SceneObject redBadge = null!;
    public Button button = null!;
    public CanvasGroup group = null!;

    public void SetUp(string spriteKey, string prestigeName) => prestigeRenderer.SetUpPrestige(spriteKey, prestigeName);

    public void SetRedBadge(bool isActive)
    {
        redBadge.Active = isActive;
        if (!isActive)
            return;
        Tweens.Stop(redBadge.Transform);
        redBadge.Transform.TweenScale(1, 0.85).From(new Vector3(2.5f)).Ease(Ease.OutBack);
    }

    public void FadeIn() => group.TweenAlpha(1, 0.25).From(0);

    protected override void Created() => button.Click.Add(static () => ST.UIManager.OpenPrestigePanel());
}
