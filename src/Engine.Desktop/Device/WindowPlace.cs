using System.Globalization;
using System.Numerics;

namespace Engine.Desktop;

public enum WindowState
{
    Free,
    Maximized,
    Full,
}

/// <summary>Position and size of the window in its normal state, in pixels from the top left, and its current state.</summary>
public readonly record struct WindowPlace(int X, int Y, int Width, int Height, WindowState State)
{
    /// <summary>Names of the states in the preferences.</summary>
    private static readonly string[] stateNames = ["free", "max", "full"];

    /// <summary>Height in pixels of the desktop's bars and the title bar, at a scale of 100%.</summary>
    private const float Bars = 96;

    /// <summary>
    /// Minimum size of the display for a new window that isn't maximized: the width of a landscape display, and the height of any display
    /// without its bars. In pixels, at a scale of 100%.
    /// </summary>
    private const float MinWidth = 1600, MinFreeHeight = 900;

    private const float WideShape = 16f / 9;

    /// <summary>Share of the display's width and height that a new window may take up, unless it is maximized.</summary>
    private const float Share = 5f / 6;
    internal const float TitleBar = 30;

    /// <summary>Returns the position of a new window: centered, and in portrait format if the display is higher than wide.</summary>
    public static WindowPlace First(Rect monitor, float scale)
    {
        bool isWide = monitor.Width > monitor.Height;
        float shape = isWide ? WideShape : Canvas.ReferenceSize.X / Canvas.ReferenceSize.Y, free = monitor.Height - Bars * scale;
        bool isSmall = free < MinFreeHeight * scale || isWide && monitor.Width < MinWidth * scale;
        var space = isSmall ? new Vector2(monitor.Width, free) : new Vector2(monitor.Width, monitor.Height) * Share;
        float height = MathF.Min(space.Y, space.X / shape), width = height * shape;
        var corner = monitor.Center - new Vector2(width, height) / 2;
        return new((int)corner.X, (int)corner.Y, (int)MathF.Round(width), (int)MathF.Round(height), isSmall ? WindowState.Maximized : WindowState.Free);
    }

    /// <summary>
    /// Reads a position that <see cref="ToString"/> has written. Returns null for any other text, and if the title bar would be out of reach,
    /// for example because a monitor was removed.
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
