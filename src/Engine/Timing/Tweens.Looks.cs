using System.Numerics;

namespace Engine;

/// <summary>Tweens of widgets and other things to look at.</summary>
public static class LookTweens
{
    public static Tween TweenAlpha(this CanvasGroup group, float to, double seconds) =>
        Tweens.Make(group, group, static o => ((CanvasGroup)o).Alpha, static (o, v) => ((CanvasGroup)o).Alpha = v.Float, to, seconds);

    public static Tween TweenAlpha(this Graphic graphic, float to, double seconds) =>
        Tweens.Make(graphic, graphic, static o => ((Graphic)o).Alpha, static (o, v) => ((Graphic)o).Alpha = v.Float, to, seconds);

    public static Tween TweenColor(this Graphic graphic, Color to, double seconds) =>
        Tweens.Make(graphic, graphic, static o => ((Graphic)o).Color, static (o, v) => ((Graphic)o).Color = v.Color, to, seconds);

    public static Tween TweenFill(this Image image, float to, double seconds) =>
        Tweens.Make(image, image, static o => ((Image)o).FillAmount, static (o, v) => ((Image)o).FillAmount = v.Float, to, seconds);

    public static Tween TweenValue(this Slider slider, float to, double seconds) =>
        Tweens.Make(slider, slider, static o => ((Slider)o).Value, static (o, v) => ((Slider)o).Value = v.Float, to, seconds);

    /// <summary>0..1 on both axes; the top is 1.</summary>
    public static Tween TweenScroll(this ScrollView view, Vector2 to, double seconds) =>
        Tweens.Make(view, view, static o => ((ScrollView)o).Position, static (o, v) => ((ScrollView)o).Position = v.Vector2, to, seconds);

    public static Tween TweenScrollX(this ScrollView view, float to, double seconds) =>
        Tweens.Make(view, view, static o => ((ScrollView)o).HorizontalPosition, static (o, v) => ((ScrollView)o).HorizontalPosition = v.Float, to, seconds);

    public static Tween TweenScrollY(this ScrollView view, float to, double seconds) =>
        Tweens.Make(view, view, static o => ((ScrollView)o).VerticalPosition, static (o, v) => ((ScrollView)o).VerticalPosition = v.Float, to, seconds);

    public static Tween TweenLetterSpacing(this Label label, float to, double seconds) =>
        Tweens.Make(label, label, static o => ((Label)o).LetterSpacing, static (o, v) => ((Label)o).LetterSpacing = v.Float, to, seconds);

    /// <summary>Shows a text sign by sign. Tags work from the first sign on and are not counted.</summary>
    /// <param name="onSign">After each further sign, with the number shown.</param>
    public static Tween TweenText(this Label label, string text, double seconds, Action<int>? onSign = null)
    {
        label.Text = text;
        label.VisibleCharacters = 0;
        return Tweens.Share(label, seconds, share =>
        {
            int shown = (int)MathF.Round(label.CharacterCount * share);
            if (shown == label.VisibleCharacters)
                return;
            label.VisibleCharacters = shown;
            onSign?.Invoke(shown);
        }).Ease(Ease.Linear).OnEnd(() => label.VisibleCharacters = -1);
    }
}

/// <summary>Tweens of the clock itself.</summary>
public static class TimeTweens
{
    /// <summary>Runs on real time, or it would slow itself down. Leaves the scale alone while it is 0.</summary>
    public static Tween TweenScale(float to, double seconds) =>
        Tweens.Make(typeof(Time), typeof(Time), static _ => Time.Scale, static (_, v) =>
        {
            if (Time.Scale > 0)
                Time.Scale = v.Float;
        }, to, seconds).RealTime();
}
