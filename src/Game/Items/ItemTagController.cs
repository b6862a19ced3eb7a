namespace Game;

/// <summary>The name tag above a drop.</summary>
[NotBuilt]
public partial class ItemTagController : Component
{
}
