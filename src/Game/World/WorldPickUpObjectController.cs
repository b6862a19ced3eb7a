namespace Game;

/// <summary>
/// Something that can be picked up once: gear, a key, a relic. What it does stands in <see cref="GlobalCallController"/>; it names the handlers.
/// </summary>
public partial class WorldPickUpObjectController : Component, IMapPoi
{
    /// <summary>Off the map, and without effect.</summary>
    public bool disabled;

    /// <summary>Handler that hides what was taken before.</summary>
    public string OnStartMethodName = "";

    /// <summary>Handler of the touch.</summary>
    public string OnPickUpMethodName = "";

    /// <summary>The name above it.</summary>
    public ItemTagController? tag;

    public string tutorialKey = "";

    /// <summary>What its tutorial shows next.</summary>
    public string markedObjectId = "";

    /// <summary>Names it in the save.</summary>
    public string uniqueID = "";

    /// <summary>Taken, and about to go.</summary>
    [NotAuthored] public bool picked;

    [NotAuthored] public MapPOI? bindedMapPOI { get; set; }

    Transform IMapPoi.transform => Transform;

    protected override void Started()
    {
        if (disabled)
            return;
        ST.GameplayManager.globalCallController.Call(OnStartMethodName, this);
        if (this.Alive() && !picked && !disabled)
            RegisterPoi();
    }

    protected override void Deactivated() => ST.MapManager.OrNull()?.UnregisterPoi(this);

    protected override void TriggerEntered(Collider other)
    {
        if (picked || disabled || OnPickUpMethodName.Length == 0 || !other.Object.IsHero()
            || ST.GameplayManager.OrNull() is not { gameState: GameState.InGame } hub || !hub.player.Alive() || hub.player.heroicLanding)
            return;
        ST.MapManager.UnregisterPoi(this);
        hub.globalCallController.Call(OnPickUpMethodName, this);
    }

    public string GetPoiUid() => uniqueID;

    public void RegisterPoi() => ST.MapManager.RegisterPoi(this, MapPoiType.WorldPickUpObject);

    public PoiStatus? GetPoiStatus() => new(false, 0, tag.OrNull()?.GetTitle() ?? "");
}
