namespace Engine;

/// <summary>What a click of the mouse would reach lights up. A finger hovers over nothing.</summary>
public static class MouseLight
{
    private const int FramesPerLook = 4;
    private const float Seconds = 0.1f;
    private static readonly List<Control> lit = [];

    /// <summary>The control under the mouse, if it reacts. The dark ground around a window closes it, but is none to the eye.</summary>
    public static Control? Over { get; private set; }

    internal static void Run()
    {
        if (!Pointer.IsMouse)
            Over = null;
        // At once for a press: who asks what was pressed would find it only afterwards.
        else if (Time.Frame % FramesPerLook == 0 || Pointer.WasPressed)
            Over = Pointer.PartAt(Pointer.Position)?.GetInParents<Control>() is { Reacts: true } control && control.Rect.ScreenArea.Width < Screen.Width
                ? control
                : null;
        if (Over is { } over and not TextInput && !lit.Contains(over))
            lit.Add(over);
        for (int i = lit.Count - 1; i >= 0; i--)
        {
            var control = lit[i];
            control.Light = Maths.MoveTowards(control.Light, control == Over && !control.IsPressed ? 1 : 0, Time.RealStep / Seconds);
            if (control.Light <= 0 && control != Over || !control.Alive())
                lit.RemoveAt(i);
        }
    }

    internal static void Reset()
    {
        lit.Clear();
        Over = null;
    }
}
