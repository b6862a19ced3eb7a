namespace Engine;

/// <summary>Settings of the game window. Without a window they have no effect.</summary>
public static class WindowSettings
{
    public static bool FullScreen { get; set; }

    /// <summary>
    /// Handles the keys for full screen. This must run every game frame: a rendered frame can contain several, and a key press belongs to only one of them.
    /// </summary>
    internal static void Run()
    {
        // Read the keys directly, so that they also work while a text field has the focus.
        if (Keys.FieldWasPressed(Key.F11) || Keys.FieldWasPressed(Key.Enter) && Keys.IsWith(Key.Alt))
            FullScreen = !FullScreen;
    }
}
