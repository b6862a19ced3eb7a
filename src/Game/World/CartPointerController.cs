namespace Game;

/// <summary>One end of a rail: who touches it rides the cart.</summary>
public partial class CartPointerController : Component
{
    public CartRailController cartRailController = null!;

    /// <summary>From the last point to the first.</summary>
    public bool isBackwards;
}
