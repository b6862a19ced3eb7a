namespace Game;

/// <summary>Something in the world that the hero can use.</summary>
[NotBuilt]
public partial class WorldInteractableObjectController : Component
{
    /// <summary>Names the object in the save.</summary>
    public string uniqueID = "";
}
