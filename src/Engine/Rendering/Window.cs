namespace Engine;

/// <summary>What the game wishes of its window; without one it is only remembered.</summary>
public static class Window
{
    public static bool FullScreen { get; set; }
}
