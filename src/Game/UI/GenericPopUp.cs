namespace Game;

/// <summary>The modal pop-up.</summary>
[NotBuilt]
public partial class GenericPopUp : Component
{
}
