namespace Game;

/// <summary>A tab's button in the footer.</summary>
[NotBuilt]
public partial class NavigationTabButton : Component
{
    public Image icon = null!;
}
