namespace Game;

/// <summary>A treasure chest that stands in the world.</summary>
[NotBuilt]
public partial class TreasureChestGroundPickUpController : Component
{
    public SphereCollider coll = null!;

    [NotAuthored] public bool onCooldown;
    [NotAuthored] public bool cantBePickedUp;

    /// <summary>Opens it and drops its loot.</summary>
    [NotBuilt]
    public void PickedUp() => NotBuilt.Report();
}
