using System.Numerics;

namespace Game;

/// <summary>One end of a rail. The ride starts when the hero touches it.</summary>
public class CartPointerController : RideStart
{
    public CartRailController cartRailController = null!;

    /// <summary>Whether the ride starts at the last point of the rail and ends at the first.</summary>
    public bool isBackwards;

    public override Vector3 End => cartRailController.railPoints[isBackwards ? 0 : ^1].Position;

    protected override float Length => LengthOf(cartRailController.railPoints);
}
