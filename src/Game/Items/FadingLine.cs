namespace Game;

/// <summary>A beam that thins out and fades as soon as it is there.</summary>
public sealed class FadingLine : Component
{
    public float seconds = 0.3f;

    private LineRenderer line = null!;
    private float width, endWidth, age;
    private Color color, endColor;

    protected override void Created()
    {
        line = Get<LineRenderer>()!;
        (width, endWidth, color, endColor) = (line.Width, line.EndWidth, line.Color, line.EndColor);
    }

    protected override void Frame()
    {
        float left = MathF.Max(0, 1 - (age += Time.Step) / seconds);
        (line.Width, line.EndWidth) = (width * left, endWidth * left);
        (line.Color, line.EndColor) = (color.WithAlpha(color.A * left), endColor.WithAlpha(endColor.A * left));
    }
}
