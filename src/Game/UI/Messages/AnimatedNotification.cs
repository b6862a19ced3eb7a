namespace Game;

/// <summary>A colored banner that opens, types out its message and closes again. Runs on real time.</summary>
public class AnimatedNotification : Component
{
    private const float OpenHeight = 120;
    public RectTransform resultRect = null!;
    public Image resultBgImage = null!;
    public Image resultBorderImage = null!;
    public Label resultText = null!;

    public void ShowNotification(string message, Color color, float duration)
    {
        var background = Color.Lerp(color, Color.Black, 0.65f).Alpha(0.45f);
        var border = color.Brightness(1.25f).LessSaturate(1.1f).Alpha();
        var textColor = Color.Lerp(color, Color.White, 0.7f);

        // Only animate the height. The banner is stretched horizontally, so the tweens expect its extra width instead of its total width.
        float width = resultRect.ExtraSize.X;
        resultRect.Height = 0;
        resultRect.TweenSize(new(width, OpenHeight), 0.15).Ease(Ease.OutBack).RealTime();
        resultBgImage.TweenColor(background, 0.15).From(Color.White).RealTime();
        resultBorderImage.TweenColor(border, 0.15).From(Color.White).RealTime();
        resultText.TweenColor(textColor, 0.15).From(Color.White).RealTime();
        resultText.TweenText(message, 0.75).RealTime();
        resultRect.TweenSize(new(width, 0), 0.5).Delay(duration).Ease(Ease.OutBack).RealTime().OnEnd(Object.Destroy);
    }
}
