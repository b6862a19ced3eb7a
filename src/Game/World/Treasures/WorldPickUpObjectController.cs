namespace Game;

/// <summary>An object that can be picked up once, such as gear, a key or a relic. Its effects are in <see cref="GlobalCallController"/>.</summary>
public class WorldPickUpObjectController : Component, IMapPoi
{
    /// <summary>Whether the object has no effect and isn't on the map.</summary>
    public bool disabled;

    /// <summary>Name of the handler that removes the object if it has already been taken.</summary>
    public string OnStartMethodName = "";

    /// <summary>Name of the handler that is called when the hero touches the object.</summary>
    public string OnPickUpMethodName = "";

    /// <summary>Shows the name of the object.</summary>
    public ItemTagController? tag;

    public string tutorialKey = "";

    /// <summary>Key of the <see cref="WorldObjectMarker"/> that the tutorial shows next. Empty for none.</summary>
    public string markedObjectId = "";

    /// <summary>Identifies the object in the save.</summary>
    public string uniqueID = "";

    /// <summary>Whether the object has been taken and is about to disappear.</summary>
    [NotAuthored] public bool picked;

    [NotAuthored] public MapPOI? bindedMapPOI { get; set; }

    Transform IMapPoi.transform => Transform;

    protected override void FirstFrame()
    {
        if (disabled)
            return;
        ST.GameplayManager.globalCallController.Call(OnStartMethodName, this);
        if (this.Alive() && !picked && !disabled)
            RegisterPoi();
    }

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

    public PoiStatus? GetPoiStatus() => new(isDepleted: false, 0, tag.OrNull()?.GetTitle() ?? "");
}
