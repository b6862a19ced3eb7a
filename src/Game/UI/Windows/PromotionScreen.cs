using System.Numerics;

namespace Game;

/// <summary>Base class of windows that celebrate a promotion, for example of a jewel. A click closes them.</summary>
public abstract class PromotionScreen : PlainWindow
{
    public CanvasGroup mainCanvasGroup = null!;
    public SceneObject newPrestigeVfx = null!;
    public SceneObject promotedVfx2 = null!;
    public Image shadowImage = null!;
    public SceneObject tapToClose = null!;
    public Button bg = null!;

    protected override CanvasGroup Content => mainCanvasGroup;

    protected override Button OutsideButton => bg;

    protected override string CloseSound => "ButtonPositive";

    protected override void Created() =>
        newPrestigeVfx.Active = promotedVfx2.Active = tapToClose.Active = false;

    /// <param name="reveal">Shows what has been promoted.</param>
    protected void Begin(Action reveal, Action? setCallOnEnd)
    {
        // Wait until this window has closed. Otherwise it would still be visible in front of the next one.
        OnClose += setCallOnEnd;
        Transform.TweenScale(1, 0.3).From(new Vector3(1.1f));
        mainCanvasGroup.TweenAlpha(1, 0.3).From(0);
        shadowImage.Transform.TweenScale(1, 0.3).From(new Vector3(0.1f));
        this.CallAfter(() =>
        {
            Play("Swing1");
            reveal();
            this.CallAfter(Strike, 0.4f);
        }, 0);
        ST.GameplayManager.hapticController.OrNull()?.Haptic();
    }

    protected static void SwingIn(Graphic part)
    {
        part.Object.Active = true;
        part.Transform.TweenScale(1, 0.5).From(new Vector3(2.25f)).Ease(Ease.OutBack).Delay(0.2);
        part.TweenAlpha(1, 0.5).From(0).Delay(0.2);
    }

    private void Strike()
    {
        Play("FireMagicHit");
        Transform.TweenScale(1, 0.2).From(new Vector3(1.05f));
        Play("SwordCling");
        newPrestigeVfx.Active = promotedVfx2.Active = tapToClose.Active = bg.IsYes = true;
    }

    private static void Play(string sound) => ST.AudioManager.PlaySound(sound, isForced: true);
}
