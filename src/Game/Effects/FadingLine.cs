namespace Game;

/// <summary>A beam that is there at once, then thins out and fades.</summary>
public sealed class FadingLine : TimedEffect
{
    public float seconds = 0.3f;

    /// <summary>Seconds until it begins to.</summary>
    public float stays;

    private LineRenderer line = null!;
    private float width, endWidth;
    private Color color, endColor;

    protected override void Created()
    {
        line = Get<LineRenderer>()!;
        (width, endWidth, color, endColor) = (line.Width, line.EndWidth, line.Color, line.EndColor);
    }

    protected override void Show()
    {
        float left = Age < 0 ? 0 : Math.Clamp(1 - (Age - stays) / seconds, 0, 1);
        (line.Width, line.EndWidth) = (width * left, endWidth < 0 ? endWidth : endWidth * left);
        (line.Color, line.EndColor) = (color.WithAlpha(color.A * left), endColor.WithAlpha(endColor.A * left));
    }
}
