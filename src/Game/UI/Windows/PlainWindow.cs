using System.Collections;

namespace Game;

/// <summary>
/// Base class of windows without a separate background, such as full pages, celebrations and results. Derived classes animate their own parts.
/// </summary>
public abstract class PlainWindow : Window
{
    /// <summary>Seconds until the window can be used.</summary>
    protected virtual double Settle => 0;

    /// <summary>How long the window takes to fade out, in seconds, and its scale at the end. With 0 seconds, it closes immediately.</summary>
    protected virtual (float Seconds, float Size) Exit => (0.3f, 1);

    protected override Button? OutsideButton => null;

    protected override void FirstFrame()
    {
        if (!isDone)
            Run(Show());
    }

    protected override IEnumerator Appear()
    {
        if (Settle <= 0)
            yield break;
        Content.Interactable = false;
        yield return Wait.Seconds(Settle);
    }

    protected override float Disappear()
    {
        var (seconds, size) = Exit;
        if (seconds <= 0)
            return 0;
        // The window may still be opening.
        Tweens.Stop(Content);
        Tweens.Stop(Content.Transform);
        Content.TweenAlpha(0, seconds);
        if (size != 1)
            Content.Transform.TweenScale(size, seconds);
        return seconds;
    }
}
