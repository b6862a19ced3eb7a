namespace Game;

/// <summary>The window of the Eternal Rift.</summary>
[NotBuilt]
public partial class EternalRiftInterfaceRework : Component
{
    [NotBuilt]
    public void SetHeroicToggle(bool heroic) => NotBuilt.Report();
}
