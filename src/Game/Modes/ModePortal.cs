namespace Game;

/// <summary>A door in the open world: it offers what lies behind it while the hero stands in it.</summary>
public abstract partial class ModePortal : Component, IMapPoi
{
    private BottomPopUpController? popUpController;

    protected abstract MapPoiType MapIcon { get; }

    [NotAuthored] public MapPOI? bindedMapPOI { get; set; }

    Transform IMapPoi.transform => Transform;

    protected abstract BottomPopUpController Offer();

    protected override void Started() => RegisterPoi();

    protected override void Deactivated() => ST.MapManager.OrNull()?.UnregisterPoi(this);

    public void RegisterPoi() => ST.MapManager.OrNull()?.RegisterPoi(this, MapIcon);

    public string GetPoiUid() => "";

    public PoiStatus? GetPoiStatus() => null;

    protected override void TriggerEntered(Collider other)
    {
        if (other.Object.Tag == "Player" && !popUpController.Alive()
            && RootManager.gameplayManager.OrNull() is { gameState: GameState.InGame, player.JustTeleported: false })
            popUpController = Offer();
    }

    protected override void TriggerLeft(Collider other)
    {
        if (other.Object.Tag != "Player")
            return;
        popUpController.OrNull()?.Close();
        popUpController = null;
    }
}
