using System.Collections;

namespace Game;

/// <summary>Base class of windows that grow in front of a dark background, and shrink when they close.</summary>
public abstract class PanelWindow : Window
{
    /// <summary>The part that grows and shrinks.</summary>
    public RectTransform groupRect = null!;
    public CanvasGroup group = null!;
    public Image bg = null!;
    public Button? bgButton;

    protected override CanvasGroup Content => group;

    protected override Button? OutsideButton => bgButton;

    protected virtual Pace Motion => Pace.Usual;

    /// <summary>Whether the window opens in its first frame. Otherwise, run <see cref="Window.Show"/> to open it.</summary>
    protected virtual bool OpensItself => true;

    /// <summary>Fills the window before it is visible. Use this instead of <see cref="FirstFrame"/>.</summary>
    protected virtual void Opening() { }

    /// <summary>Plays the opening animation of <see cref="groupRect"/>, after the background has started to darken.</summary>
    protected virtual void Grow() => groupRect.Squash(0.075f, 0.09);

    protected override void Created()
    {
        bg.Alpha = 0;
        group.Object.Active = false;
        group.Interactable = false;
    }

    protected sealed override void FirstFrame()
    {
        if (OpensItself)
            Run(Show());
    }

    protected override IEnumerator Appear()
    {
        Opening();
        bg.TweenAlpha(Motion.BackgroundOpacity, Motion.Darken).From(0);
        yield return Wait.Seconds(Motion.Wait);

        if (isDone)
            yield break;
        group.Object.Active = true;
        group.TweenAlpha(1, Motion.FadeIn).From(0);
        Grow();
        yield return Wait.Seconds(Motion.Settle);
    }

    protected override float Disappear()
    {
        // The window may still be opening.
        Tweens.Stop(bg);
        Tweens.Stop(group);
        Tweens.Stop(groupRect);
        bg.TweenAlpha(0, Motion.FadeOut);
        group.TweenAlpha(0, Motion.FadeOut);
        groupRect.TweenScale(Motion.EndScale, Motion.FadeOut);
        return Motion.Remove;
    }

    /// <summary>Settings for the animations of a window. All durations are in seconds.</summary>
    /// <param name="BackgroundOpacity">Opacity (0 to 1) of the dark background.</param>
    /// <param name="Wait">Delay between the start of the background's animation and that of the window.</param>
    /// <param name="Settle">How long the window takes to open, once it is visible. The player can use it afterward.</param>
    /// <param name="EndScale">Scale to which the window shrinks when it closes.</param>
    /// <param name="Remove">How long after closing the window is destroyed.</param>
    protected readonly record struct Pace(
        float BackgroundOpacity, double Darken, double Wait, double FadeIn, double Settle, float EndScale, double FadeOut, float Remove)
    {
        public static readonly Pace Usual = new(
            BackgroundOpacity: 0.9f, Darken: 0.25, Wait: 0.15, FadeIn: 0.35, Settle: 0.4, EndScale: 0.9f, FadeOut: 0.2, Remove: 0.3f);

        /// <summary>For windows that are opened often.</summary>
        public static readonly Pace Quick = new(
            BackgroundOpacity: 0.95f, Darken: 0.2, Wait: 0.1, FadeIn: 0.25, Settle: 0.3, EndScale: 0.925f, FadeOut: 0.15, Remove: 0.21f);
    }
}
