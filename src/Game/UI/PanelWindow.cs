using System.Collections;

namespace Game;

/// <summary>A window on a dark ground that grows out of the world and shrinks back.</summary>
public abstract partial class PanelWindow : Window
{
    /// <summary>What grows and shrinks.</summary>
    public RectTransform groupRect = null!;
    public CanvasGroup group = null!;
    public Image bg = null!;
    public Button? bgButton;

    protected override CanvasGroup Content => group;

    protected override Button? Beside => bgButton;

    protected virtual Pace Motion => Pace.Usual;

    /// <summary>Fills the window, before anything is seen.</summary>
    protected virtual void Opening() { }

    /// <summary>How it shows itself, once the world is dark.</summary>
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
        // The entrance may still be under way.
        Tweens.Stop(bg);
        Tweens.Stop(group);
        Tweens.Stop(groupRect);
        bg.TweenAlpha(0, Motion.Leave).RealTime(IgnoreTimeScale);
        group.TweenAlpha(0, Motion.Leave).RealTime(IgnoreTimeScale);
        groupRect.TweenScale(Motion.Shrink, Motion.Leave).RealTime(IgnoreTimeScale);
        return Motion.Gone;
    }

    /// <summary>Seconds, and shares of the darkness behind and of the size at the end.</summary>
    protected readonly record struct Pace(
        float Darkness, double Darken, double Wait, double Fade, double Settle, float Shrink, double Leave, float Gone)
    {
        public static readonly Pace Usual = new(0.9f, 0.25, 0.15, 0.35, 0.4, 0.9f, 0.2, 0.3f);

        /// <summary>For what is looked at often.</summary>
        public static readonly Pace Quick = new(0.95f, 0.2, 0.1, 0.25, 0.3, 0.925f, 0.15, 0.21f);
    }
}
