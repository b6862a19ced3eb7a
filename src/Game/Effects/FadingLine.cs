namespace Game;

/// <summary>Shows a line immediately, then makes it thinner and fades it.</summary>
public sealed class FadingLine : TimedEffect
{
    public float seconds = 0.3f;

    /// <summary>Seconds until the line starts to fade.</summary>
    public float stays;

    private LineRenderer line = null!;
    private float width, endWidth;
    private Color color, endColor;

    protected override void Created()
    {
        line = Get<LineRenderer>()!;
        width = line.Width;
        endWidth = line.EndWidth;
        color = line.Color;
        endColor = line.EndColor;
    }

    protected override void Show()
    {
        float remaining = Age < 0 ? 0 : Math.Clamp(1 - (Age - stays) / seconds, 0, 1);
        line.Width = width * remaining;
        line.EndWidth = endWidth < 0 ? endWidth : endWidth * remaining;
        (line.Color, line.EndColor) = (color.WithAlpha(color.A * remaining), endColor.WithAlpha(endColor.A * remaining));
    }
}
