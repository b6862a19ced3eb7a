namespace Game;

/// <summary>The way into the proving grounds, and to what their soul gems buy.</summary>
public partial class ProvingGroundsPortalController : Component, IMapPoi
{
    private BottomPopUpController? popUpController;

    [NotAuthored] public MapPOI? bindedMapPOI { get; set; }

    Transform IMapPoi.transform => Transform;

    protected override void Started() => RegisterPoi();

    protected override void Deactivated() => ST.MapManager.OrNull()?.UnregisterPoi(this);

    public void RegisterPoi() => ST.MapManager.OrNull()?.RegisterPoi(this, MapPoiType.ProvingGrounds);

    public string GetPoiUid() => "";

    public PoiStatus? GetPoiStatus() => null;

    protected override void TriggerEntered(Collider other)
    {
        if (other.Object.Tag != "Player" || popUpController.Alive() || RootManager.gameplayManager.OrNull() is not { gameState: GameState.InGame } hub || hub.player.JustTeleported)
            return;
        popUpController = ST.UIManager.ShowBottomPopUp(
            ST.Text("proving_grounds"), ST.Text("proving_grounds_portal_desc"),
            [(ST.Text("proving_grounds"), ST.UIManager.OpenProvingGroundsPanel, ButtonGenericTypes.Orange), (ST.Text("ascension"), ST.UIManager.OpenBigSkillTreePanel, ButtonGenericTypes.Positive)],
            "proving_grounds", false);
    }

    protected override void TriggerLeft(Collider other)
    {
        if (other.Object.Tag != "Player")
            return;
        popUpController.OrNull()?.Close();
        popUpController = null;
    }
}
