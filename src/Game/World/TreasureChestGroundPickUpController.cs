using System.Numerics;

namespace Game;

/// <summary>A treasure chest that stands in the world.</summary>
[NotBuilt]
public partial class TreasureChestGroundPickUpController : Component, IMapPoi
{
    public SphereCollider coll = null!;
    public WorldTreasureType treasureType;

    /// <summary>Names the chest in the save and on the map. None for chests that were summoned.</summary>
    public string uniqueID = "";

    [NotAuthored] public bool onCooldown;
    [NotAuthored] public bool pickedUp;
    [NotAuthored] public bool cantBePickedUp;

    /// <summary>Placed by a mode's end or a puzzle.</summary>
    [NotAuthored] public bool summonedChest;

    /// <summary>It pays nothing by itself.</summary>
    [NotAuthored] public bool lootDropDisabled;

    [NotAuthored] public Action? onOpenAction;

    [NotAuthored] public MapPOI? bindedMapPOI { get; set; }

    Transform IMapPoi.transform => Transform;

    public SphereCollider Coll => coll;

    public string GetPoiUid() => uniqueID;

    /// <summary>Opens it and drops its loot.</summary>
    [NotBuilt]
    public void PickedUp() => NotBuilt.Report();

    /// <summary>The opening's effect.</summary>
    [NotBuilt]
    public void PlayVfx() => NotBuilt.Report();

    public void RegisterPoi() => ST.MapManager.OrNull()?.RegisterPoi(this, ChestTypeToMapPoiType());

    public MapPoiType ChestTypeToMapPoiType() => treasureType switch
    {
        WorldTreasureType.Epic => MapPoiType.TreasureEpic,
        WorldTreasureType.Legendary => MapPoiType.TreasureLegendary,
        WorldTreasureType.Mythic => MapPoiType.TreasureMythic,
        _ => MapPoiType.TreasureBasic,
    };

    [NotBuilt]
    public PoiStatus? GetPoiStatus()
    {
        NotBuilt.Report();
        return null;
    }
}
