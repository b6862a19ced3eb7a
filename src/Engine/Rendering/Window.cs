namespace Engine;

/// <summary>What the game wishes of its window; without one it is only remembered.</summary>
public static class Window
{
    public static bool FullScreen { get; set; }

    /// <summary>Here and not beside the window: a long picture holds several steps, and keys went down in only one of them.</summary>
    internal static void Run()
    {
        // They are no field's keys.
        if (Keys.FieldWasPressed(Key.F11) || Keys.FieldWasPressed(Key.Enter) && Keys.IsWith(Key.Alt))
            FullScreen = !FullScreen;
    }
}
