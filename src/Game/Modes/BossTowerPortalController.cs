namespace Game;

/// <summary>The tower's door in the open world.</summary>
public partial class BossTowerPortalController : Component, IMapPoi
{
    private BottomPopUpController? popUpController;

    [NotAuthored] public MapPOI? bindedMapPOI { get; set; }

    Transform IMapPoi.transform => Transform;

    protected override void Started() => RegisterPoi();

    protected override void Deactivated() => ST.MapManager.OrNull()?.UnregisterPoi(this);

    public void RegisterPoi() => ST.MapManager.OrNull()?.RegisterPoi(this, MapPoiType.Tower);

    public string GetPoiUid() => "";

    public PoiStatus? GetPoiStatus() => null;

    protected override void TriggerEntered(Collider other)
    {
        if (other.Object.Tag != "Player" || popUpController.Alive() || RootManager.gameplayManager.OrNull() is not { gameState: GameState.InGame } hub || hub.player.JustTeleported)
            return;
        popUpController = ST.UIManager.ShowBottomPopUp(
            ST.Text("tower_portal_title"), ST.Text("tower_portal_desc"), ST.Text("continue"), ST.UIManager.OpenTheTowerPanel, "TheTowerLeaderboardIcon");
    }

    protected override void TriggerLeft(Collider other)
    {
        if (other.Object.Tag != "Player")
            return;
        popUpController.OrNull()?.Close();
        popUpController = null;
    }
}
