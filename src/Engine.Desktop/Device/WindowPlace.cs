using System.Globalization;
using System.Numerics;

namespace Engine.Desktop;

public enum WindowState
{
    Free,
    Maximized,
    Full,
}

/// <summary>Where the window stands while it is free, in pixels from the top left, and whether it is.</summary>
public readonly record struct WindowPlace(int X, int Y, int Width, int Height, WindowState State)
{
    /// <summary>The states as the preferences keep them.</summary>
    private static readonly string[] stateNames = ["free", "max", "full"];

    /// <summary>What the desktop's own bars and the title take of a display at 100 %.</summary>
    private const float Bars = 96;

    /// <summary>On smaller displays, at 100 %, it needs all the room there is.</summary>
    private const float LeastWidth = 1600, LeastFreeHeight = 900;

    private const float WideShape = 16f / 9;

    /// <summary>What a free window takes of the display.</summary>
    private const float Share = 5f / 6;
    internal const float TitleBar = 30;

    /// <summary>For somebody who has never moved it: wide and in the middle, or upright on a display that stands upright.</summary>
    public static WindowPlace First(Rect monitor, float scale)
    {
        bool isWide = monitor.Width > monitor.Height;
        float shape = isWide ? WideShape : Canvas.ReferenceSize.X / Canvas.ReferenceSize.Y, free = monitor.Height - Bars * scale;
        bool isSmall = free < LeastFreeHeight * scale || isWide && monitor.Width < LeastWidth * scale;
        var room = isSmall ? new Vector2(monitor.Width, free) : new Vector2(monitor.Width, monitor.Height) * Share;
        float height = MathF.Min(room.Y, room.X / shape), width = height * shape;
        var corner = monitor.Center - new Vector2(width, height) / 2;
        return new((int)corner.X, (int)corner.Y, (int)MathF.Round(width), (int)MathF.Round(height), isSmall ? WindowState.Maximized : WindowState.Free);
    }

    /// <summary>
    /// As <see cref="ToString"/> writes it. Null for any other text, and when its title could no longer be reached, as after a monitor has gone.
    /// </summary>
    public static WindowPlace? Read(string text, IEnumerable<Rect> monitors, float scale)
    {
        if (text.Split(' ') is not [.. { Length: 4 } numbers, var stateName] || Array.IndexOf(stateNames, stateName) is not (>= 0 and var state))
            return null;
        Span<int> n = stackalloc int[4];
        for (int i = 0; i < 4; i++)
            if (!int.TryParse(numbers[i], NumberStyles.AllowLeadingSign, CultureInfo.InvariantCulture, out n[i]))
                return null;
        var title = new Vector2(n[0] + n[2] / 2f, n[1] - TitleBar * scale / 2);
        foreach (var monitor in monitors)
            if (monitor.Contains(title) && n[2] > 0 && n[3] > 0)
                return new(n[0], n[1], Math.Min(n[2], (int)monitor.Width), Math.Min(n[3], (int)monitor.Height), (WindowState)state);
        return null;
    }

    public override string ToString() => string.Create(CultureInfo.InvariantCulture, $"{X} {Y} {Width} {Height} {stateNames[(int)State]}");
}
