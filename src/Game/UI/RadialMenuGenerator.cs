namespace Game;

/// <summary>The ring of buttons around a group's own button.</summary>
[NotBuilt]
public partial class RadialMenuGenerator : Component
{
    [NotBuilt]
    public void GenerateMenu(List<MenuButtonType> buttons, MenuButtonType parentButton) => NotBuilt.Report();
}
