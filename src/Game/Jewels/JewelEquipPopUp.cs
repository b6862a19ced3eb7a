namespace Game;

/// <summary>Puts a jewel into a socket.</summary>
[NotBuilt]
public partial class JewelEquipPopUp : Component
{
    [NotBuilt]
    public void Bind(JewelProgress jewel) => NotBuilt.Report();
}
