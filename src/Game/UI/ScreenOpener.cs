namespace Game;

/// <summary>
/// For a menu button whose screen no code opens:
/// <c>&lt;Button click="Open"&gt;&lt;ScreenOpener template="RedeemGiftCode"/&gt;&lt;/Button&gt;</c>.
/// </summary>
public sealed class ScreenOpener : Component
{
    public string template = "";

    /// <summary>So many touches open it. What only some people need is no button for everybody.</summary>
    public int touches = 1;

    private int touched;

    public void Open()
    {
        if (++touched < touches)
            return;
        touched = 0;
        if (Templates.Get(template)?.Instantiate(ST.UIManager.OverlayCanvasRect) is { } page)
            UIManager.WaitFor(page.Transform);
    }
}
