namespace Game;

/// <summary>The bar at the top, with a view for play and one for menus.</summary>
[NotBuilt]
public partial class HeaderController : Component
{
    [NotBuilt]
    public void SwitchToGameView() => NotBuilt.Report();

    [NotBuilt]
    public void SwitchToMenuView() => NotBuilt.Report();
}
