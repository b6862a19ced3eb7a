namespace Game;

/// <summary>A rail with its cart, which shows only while somebody rides it.</summary>
public partial class CartRailController : Component
{
    /// <summary>Its children are the points of the rail.</summary>
    public Transform railPointParent = null!;

    /// <summary>Travels along the rail.</summary>
    public Transform movingCart = null!;

    /// <summary>What is seen of the cart; it rattles.</summary>
    public Transform movingCartVisual = null!;

    [NotAuthored] public readonly List<Transform> railPoints = [];

    protected override void Created()
    {
        railPoints.Clear();
        railPoints.AddRange(railPointParent.Children);
    }
}
