namespace Game;

/// <summary>A jewel's details.</summary>
[NotBuilt]
public partial class JewelPopUp : Component
{
    [NotBuilt]
    public void Bind(JewelProgress jewel) => NotBuilt.Report();
}
