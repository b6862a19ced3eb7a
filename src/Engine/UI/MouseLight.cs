namespace Engine;

/// <summary>Highlights the control that a mouse click would reach. Fingers can't hover, so they highlight nothing.</summary>
public static class MouseLight
{
    private const int FramesPerCheck = 4;
    private const float FadeSeconds = 0.1f;
    private static readonly List<Control> lit = [];

    /// <summary>
    /// The usable control under the mouse, or null if there is none.
    /// Controls as wide as the game window don't count, such as the dark background that closes a window when clicked.
    /// </summary>
    public static Control? Over { get; private set; }

    internal static void Run()
    {
        if (!Pointer.IsMouse)
            Over = null;
        // Check immediately when the mouse button is pressed. Otherwise code that handles the press could see the previous control.
        else if (Time.Frame % FramesPerCheck == 0 || Pointer.WasPressed)
            Over = Pointer.PartAt(Pointer.Position)?.GetInParents<Control>() is { Reacts: true } control && control.Rect.ScreenArea.Width < Screen.Width
                ? control
                : null;
        if (Over is { } over and not TextInput && !lit.Contains(over))
            lit.Add(over);
        for (int i = lit.Count - 1; i >= 0; i--)
        {
            var control = lit[i];
            control.Light = Maths.MoveTowards(control.Light, control == Over && !control.IsPressed ? 1 : 0, Time.RealStep / FadeSeconds);
            if (control.Light <= 0 && control != Over || !control.Alive())
                lit.RemoveAt(i);
        }
    }
}
