namespace Game;

/// <summary>An anvil in the world. Offers transfusion when the hero comes near.</summary>
public class TransfuserWorldObjectController : Component, IMapPoi
{
    private BottomPopUpController? popUpController;

    [NotAuthored] public MapPOI? bindedMapPOI { get; set; }

    Transform IMapPoi.transform => Transform;

    protected override void Activated() => RegisterPoi();

    public void RegisterPoi() => ST.MapManager.OrNull()?.RegisterPoi(this, MapPoiType.Anvil);

    public string GetPoiUid() => "";

    public PoiStatus? GetPoiStatus() => null;

    protected override void TriggerEntered(Collider other)
    {
        if (!other.Object.IsHero() || ST.GameplayManager.OrNull() is not { gameState: GameState.InGame })
            return;
        popUpController.OrNull()?.Close();
        popUpController = ST.UIManager.ShowBottomPopUp(
            ST.Text("transfusion"), ST.Text("transfusion_found"), ST.Text("continue"), ST.UIManager.OpenTransfusionPanel, "Transfusion");
    }

    protected override void TriggerLeft(Collider other)
    {
        if (other.Object.IsHero())
            popUpController.OrNull()?.Close();
    }
}
