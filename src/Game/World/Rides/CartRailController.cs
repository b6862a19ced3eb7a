namespace Game;

/// <summary>A rail with the cart that the hero rides. The cart is only visible during a ride.</summary>
public class CartRailController : Component
{
    /// <summary>Parent of the points of the rail.</summary>
    public Transform railPointParent = null!;

    /// <summary>The part that travels along the rail.</summary>
    public Transform movingCart = null!;

    /// <summary>The visible part of the cart. It shakes during the ride.</summary>
    public Transform movingCartVisual = null!;

    [NotAuthored] public readonly List<Transform> railPoints = [];

    protected override void Created()
    {
        railPoints.Clear();
        railPoints.AddRange(railPointParent.Children);
    }
}
