using System.Numerics;

namespace Engine;

/// <summary>The drawing surface of the game window, in pixels. Positions start at the bottom left, and y points up.</summary>
public static class Screen
{
    private static Vector2 size = new(1080, 1920);

    /// <summary>The area that isn't covered by notches or rounded corners.</summary>
    public static Rect SafeArea { get; private set; } = new(0, 0, 1080, 1920);

    public static Vector2 Size => size;

    public static float Width => size.X;

    public static float Height => size.Y;

    /// <summary>Scale of the display's content: 1.5 if the desktop shows everything at 150%.</summary>
    public static float Scale { get; set; } = 1;

    /// <summary>Sets the size. Called by the game window, and by tests that need another shape.</summary>
    public static void Resize(float width, float height, Rect? safeArea = null)
    {
        var newSize = new Vector2(MathF.Max(1, width), MathF.Max(1, height));
        var newArea = safeArea ?? new Rect(0, 0, newSize.X, newSize.Y);
        if (newSize == size && newArea == SafeArea)
            return;
        size = newSize;
        SafeArea = newArea;
    }

    internal static void Reset()
    {
        Scale = 1;
        Resize(1080, 1920);
    }
}
