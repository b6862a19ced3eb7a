namespace Game;

/// <summary>Canvases, pop-ups, notices and the opening of screens.</summary>
public partial class UIManager : Component
{
    protected override void Created() => RootManager.uiManager = this;
}
