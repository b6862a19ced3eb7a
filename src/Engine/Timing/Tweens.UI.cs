using System.Numerics;

namespace Engine;

/// <summary>Tweens for UI elements.</summary>
public static class UiTweens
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

    /// <summary>Tweens the scroll position. On both axes it ranges from 0 (left or bottom) to 1 (right or top).</summary>
    public static Tween TweenScroll(this ScrollView view, Vector2 to, double seconds) =>
        Tweens.Make(view, view, static o => ((ScrollView)o).Position, static (o, v) => ((ScrollView)o).Position = v.Vector2, to, seconds);

    public static Tween TweenScrollX(this ScrollView view, float to, double seconds) =>
        Tweens.Make(view, view, static o => ((ScrollView)o).HorizontalPosition, static (o, v) => ((ScrollView)o).HorizontalPosition = v.Float, to, seconds);

    public static Tween TweenScrollY(this ScrollView view, float to, double seconds) =>
        Tweens.Make(view, view, static o => ((ScrollView)o).VerticalPosition, static (o, v) => ((ScrollView)o).VerticalPosition = v.Float, to, seconds);

    public static Tween TweenLetterSpacing(this Label label, float to, double seconds) =>
        Tweens.Make(label, label, static o => ((Label)o).LetterSpacing, static (o, v) => ((Label)o).LetterSpacing = v.Float, to, seconds);

    /// <summary>Reveals a text character by character. Tags apply immediately and don't count as characters.</summary>
    /// <param name="onCharacter">Called whenever more characters appear, with the number of visible characters.</param>
    public static Tween TweenText(this Label label, string text, double seconds, Action<int>? onCharacter = null)
    {
        label.Text = text;
        label.VisibleCharacters = 0;
        return Tweens.Progress(label, seconds, progress =>
        {
            int count = (int)MathF.Round(label.CharacterCount * progress);
            if (count == label.VisibleCharacters)
                return;
            label.VisibleCharacters = count;
            onCharacter?.Invoke(count);
        }).Ease(Ease.Linear).OnEnd(() => label.VisibleCharacters = -1);
    }
}

/// <summary>Tweens for the speed of game time.</summary>
public static class TimeTweens
{
    /// <summary>Tweens <see cref="Time.Scale"/>. Uses real time. Otherwise it would slow itself down. Does nothing while the scale is 0.</summary>
    public static Tween TweenScale(float to, double seconds) =>
        Tweens.Make(typeof(Time), typeof(Time), static _ => Time.Scale, static (_, v) =>
        {
            if (Time.Scale > 0)
                Time.Scale = v.Float;
        }, to, seconds).RealTime();
}
