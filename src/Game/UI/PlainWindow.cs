using System.Collections;

namespace Game;

/// <summary>A window in one piece, without a ground of its own: a full page, a celebration, a result. How its parts come is its own affair.</summary>
public abstract partial class PlainWindow : Window
{
    /// <summary>Seconds until it reacts to touches.</summary>
    protected virtual double Settle => 0;

    /// <summary>How long it fades, and its size at the end; without seconds it is gone at once.</summary>
    protected virtual (float Seconds, float Size) Exit => (0.3f, 1);

    protected override Button? Beside => null;

    protected override void Started()
    {
        if (!isDone)
            Run(Show());
    }

    protected override IEnumerator Appear()
    {
        if (Settle <= 0)
            yield break;
        Content.Interactable = false;
        yield return Pause(Settle);
    }

    protected override float Disappear()
    {
        var (seconds, size) = Exit;
        if (seconds <= 0)
            return 0;
        // The entrance may still be under way.
        Tweens.Stop(Content);
        Tweens.Stop(Content.Transform);
        Content.TweenAlpha(0, seconds).RealTime(IgnoreTimeScale);
        if (size != 1)
            Content.Transform.TweenScale(size, seconds).RealTime(IgnoreTimeScale);
        return seconds;
    }
}
