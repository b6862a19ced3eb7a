using System.Numerics;

namespace Game;

/// <summary>One end of a rail: who touches it rides the cart.</summary>
public partial class CartPointerController : RideStart
{
    public CartRailController cartRailController = null!;

    /// <summary>From the last point to the first.</summary>
    public bool isBackwards;

    public override Vector3 End => cartRailController.railPoints[isBackwards ? 0 : ^1].Position;
}
