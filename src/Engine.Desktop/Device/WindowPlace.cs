using System.Globalization;
using System.Numerics;

namespace Engine.Desktop;

/// <summary>
/// Where the window stands while it is neither maximised nor full, and which of the three it is: "free", "max", "full". In pixels from the top left.
/// </summary>
public readonly record struct WindowPlace(int X, int Y, int Width, int Height, string State)
{
    /// <summary>What the desktop's own bars and the title take of a display at 100 %.</summary>
    private const float Bars = 96;

    /// <summary>A window that is lower than this at 100 % is too small to read when it has the shape of a page.</summary>
    private const float LowestPage = 900;
    internal const float TitleBar = 30;

    /// <summary>For somebody who has never moved it: the shape for which every screen was drawn, in the middle.</summary>
    public static WindowPlace First(Rect monitor, float scale)
    {
        float free = monitor.Height - Bars * scale, height = free * 0.92f, width = height * Canvas.ReferenceSize.X / Canvas.ReferenceSize.Y;
        var corner = monitor.Center - new Vector2(width, height) / 2;
        return new((int)corner.X, (int)corner.Y, (int)width, (int)height, free < LowestPage * scale ? "max" : "free");
    }

    /// <summary>
    /// As <see cref="ToString"/> writes it. Null for any other text, and when its title could no longer be reached, as after a monitor has gone.
    /// </summary>
    public static WindowPlace? Read(string text, IEnumerable<Rect> monitors, float scale)
    {
        if (text.Split(' ') is not [.. { Length: 4 } numbers, "free" or "max" or "full"])
            return null;
        Span<int> n = stackalloc int[4];
        for (int i = 0; i < 4; i++)
            if (!int.TryParse(numbers[i], NumberStyles.AllowLeadingSign, CultureInfo.InvariantCulture, out n[i]))
                return null;
        var title = new Vector2(n[0] + n[2] / 2f, n[1] - TitleBar * scale / 2);
        foreach (var monitor in monitors)
            if (monitor.Contains(title) && n[2] > 0 && n[3] > 0)
                return new(n[0], n[1], Math.Min(n[2], (int)monitor.Width), Math.Min(n[3], (int)monitor.Height), text[(text.LastIndexOf(' ') + 1)..]);
        return null;
    }

    public override string ToString() => string.Create(CultureInfo.InvariantCulture, $"{X} {Y} {Width} {Height} {State}");
}
