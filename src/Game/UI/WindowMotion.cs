using System.Collections;

namespace Game;

/// <summary>How windows come and go: the world behind them darkens, and they grow out of it.</summary>
public static class WindowMotion
{
    /// <summary>For a routine: what follows it happens in the open window.</summary>
    /// <param name="darkness">Of the world behind.</param>
    public static IEnumerator Open(
        Image bg, CanvasGroup group, RectTransform groupRect, bool realTime, float darkness = 0.9f, float squash = 0.075f, double squashSeconds = 0.09)
    {
        bg.TweenAlpha(darkness, 0.25).From(0).RealTime(realTime);
        yield return Pause(0.15, realTime);

        group.Object.Active = true;
        group.TweenAlpha(1, 0.35).From(0).RealTime(realTime);
        groupRect.Squash(squash, squashSeconds, realTime);
        yield return Pause(0.4, realTime);
    }

    /// <summary>Returns the last motion, for what is to follow.</summary>
    public static Tween Close(Image bg, CanvasGroup group, RectTransform groupRect, bool realTime = false, float scale = 0.9f, double seconds = 0.2)
    {
        bg.TweenAlpha(0, seconds).RealTime(realTime);
        Tweens.Stop(groupRect);
        groupRect.TweenScale(scale, seconds).RealTime(realTime);
        return group.TweenAlpha(0, seconds).RealTime(realTime);
    }

    private static Wait Pause(double seconds, bool realTime) => realTime ? Wait.RealSeconds(seconds) : Wait.Seconds(seconds);
}
