namespace Game;

/// <summary>A place of the world where a profession can be plied.</summary>
[NotBuilt]
public partial class ProfessionInteractable : Component
{
}
