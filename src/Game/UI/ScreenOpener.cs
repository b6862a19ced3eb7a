namespace Game;

/// <summary>
/// For a menu button whose screen no code opens:
/// <c>&lt;Button click="Open"&gt;&lt;ScreenOpener template="RedeemGiftCode"/&gt;&lt;/Button&gt;</c>.
/// </summary>
public sealed class ScreenOpener : Component
{
    public string template = "";

    public void Open() => Templates.Get(template)?.Instantiate(ST.UIManager.OverlayCanvasRect);
}
