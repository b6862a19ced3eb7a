using System.Numerics;

namespace Game;

/// <summary>Movements that many windows share.</summary>
internal static class UiMotions
{
    /// <summary>A window's springy entrance: wide, high, at rest.</summary>
    /// <param name="strength">How far it leaves its shape.</param>
    /// <param name="step">Seconds of each of the first two parts; the last takes half as long again.</param>
    public static void Squash(this Transform t, float strength, double step, bool realTime)
    {
        var rest = t.LocalScale;
        Tweens.Sequence(t)
            .Append(t.TweenScale(new Vector3(1 + strength, 1 - strength, 1), step))
            .Append(t.TweenScale(new Vector3(1 - strength, 1 + strength, 1), step))
            .Append(t.TweenScale(rest, step * 1.5))
            .Target(t)
            .RealTime(realTime);
    }

    /// <summary>A button gives way under the finger.</summary>
    /// <param name="size">How small it becomes.</param>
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
