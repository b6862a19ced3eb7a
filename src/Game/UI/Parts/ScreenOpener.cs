namespace Game;

/// <summary>
/// Lets a button open a template without code: <c>&lt;Button click="Open"&gt;&lt;ScreenOpener template="RedeemGiftCode"/&gt;&lt;/Button&gt;</c>.
/// </summary>
public sealed class ScreenOpener : Component
{
    public string template = "";

    /// <summary>Number of clicks needed to open the template. A higher number hides features that only few people need.</summary>
    public int touches = 1;

    private int clicks;

    public void Open()
    {
        if (++clicks < touches)
            return;
        clicks = 0;
        Templates.Get(template)?.Instantiate(ST.UIManager.OverlayCanvasRect);
    }
}
