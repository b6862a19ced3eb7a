namespace Game;

/// <summary>Makes a rectangle as high as several others together, plus a margin.</summary>
public sealed class RectSizeSetter : Component
{
    private const float Margin = 225;
    public RectTransform[] rects = [];
    public RectTransform rect = null!;
    private float last;

    protected override void Frame()
    {
        float total = 0;
        foreach (var part in rects)
            total += part.Height;
        if (total == last)
            return;
        last = total;
        rect.Height = total + Margin;
    }
}
