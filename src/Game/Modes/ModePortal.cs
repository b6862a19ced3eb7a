namespace Game;

/// <summary>An entrance to a game mode in the open world.</summary>
public abstract class ModePortal : ProximityPrompt, IMapPoi
{
    protected abstract MapPoiType MapIcon { get; }

    [NotAuthored] public MapPOI? bindedMapPOI { get; set; }

    Transform IMapPoi.transform => Transform;

    protected override void FirstFrame() => RegisterPoi();

    public void RegisterPoi() => ST.MapManager.OrNull()?.RegisterPoi(this, MapIcon);

    public string GetPoiUid() => "";

    public PoiStatus? GetPoiStatus() => null;
}
