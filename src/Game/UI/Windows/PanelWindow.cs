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

    protected override Button? Beside => bgButton;

    protected virtual Pace Motion => Pace.Usual;

    /// <summary>Fills the window before it is visible.</summary>
    protected virtual void Opening() { }

    /// <summary>Plays the opening animation of <see cref="groupRect"/>, after the background has started to darken.</summary>
    protected virtual void Grow() => groupRect.Squash(0.075f, 0.09, IgnoreTimeScale);

    protected override void Created()
    {
        bg.Alpha = 0;
        group.Object.Active = false;
        group.Interactable = false;
    }

    protected override void Started() => Run(Show());

    protected override IEnumerator Appear()
    {
        Opening();
        bg.TweenAlpha(Motion.Darkness, Motion.Darken).From(0).RealTime(IgnoreTimeScale);
        yield return Pause(Motion.Wait);

        if (isDone)
            yield break;
        group.Object.Active = true;
        group.TweenAlpha(1, Motion.Fade).From(0).RealTime(IgnoreTimeScale);
        Grow();
        yield return Pause(Motion.Settle);
    }

    protected override float Disappear()
    {
        // The window may still be opening.
        Tweens.Stop(bg);
        Tweens.Stop(group);
        Tweens.Stop(groupRect);
        bg.TweenAlpha(0, Motion.Leave).RealTime(IgnoreTimeScale);
        group.TweenAlpha(0, Motion.Leave).RealTime(IgnoreTimeScale);
        groupRect.TweenScale(Motion.Shrink, Motion.Leave).RealTime(IgnoreTimeScale);
        return Motion.Gone;
    }

    /// <summary>Durations of the animations in seconds, the opacity (0 to 1) of the dark background, and the scale to which the window shrinks.</summary>
    protected readonly record struct Pace(
        float Darkness, double Darken, double Wait, double Fade, double Settle, float Shrink, double Leave, float Gone)
    {
        public static readonly Pace Usual = new(0.9f, 0.25, 0.15, 0.35, 0.4, 0.9f, 0.2, 0.3f);

        /// <summary>For windows that are opened often.</summary>
        public static readonly Pace Quick = new(0.95f, 0.2, 0.1, 0.25, 0.3, 0.925f, 0.15, 0.21f);
    }
}
