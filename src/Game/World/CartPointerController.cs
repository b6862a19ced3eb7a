namespace Game;

/// <summary>One end of a rail that carts run on.</summary>
[NotBuilt]
public partial class CartPointerController : Component
{
}
