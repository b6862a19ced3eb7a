using System.Numerics;

namespace Game;

/// <summary>Animations that many windows use.</summary>
internal static class UiMotions
{
    /// <summary>Makes a window bounce when it opens: it becomes wide, then tall, then returns to its normal size.</summary>
    /// <param name="strength">Change in width and height, as a fraction of the normal scale.</param>
    /// <param name="step">How long each of the first two movements takes, in seconds. The last one takes 1.5 times as long.</param>
    public static void Squash(this Transform t, float strength, double step)
    {
        var rest = t.LocalScale;
        Tweens.Sequence(t)
            .Append(t.TweenScale(new Vector3(1 + strength, 1 - strength, 1), step))
            .Append(t.TweenScale(new Vector3(1 - strength, 1 + strength, 1), step))
            .Append(t.TweenScale(rest, step * 1.5))
            .Target(t);
    }

    /// <summary>Shrinks a button for a moment when it is clicked.</summary>
    /// <param name="size">Smallest scale of the button.</param>
    public static void ClickEffect(this Transform button, float size = 0.8f)
    {
        Tweens.Stop(button);
        Tweens.Sequence(button)
            .Append(button.TweenScale(size, 0.075).From(1))
            .Append(button.TweenScale(1, 0.15))
            .Target(button)
            .RealTime();
    }
}
