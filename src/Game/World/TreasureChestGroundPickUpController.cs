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

    public WorldTreasureType treasureType;

    /// <summary>Placed by a mode's end or a puzzle.</summary>
    [NotAuthored] public bool summonedChest;

    /// <summary>It pays nothing by itself.</summary>
    [NotAuthored] public bool lootDropDisabled;

    [NotAuthored] public Action? onOpenAction;

    /// <summary>The opening's effect.</summary>
    [NotBuilt]
    public void PlayVfx() => NotBuilt.Report();
}
