namespace Game;

/// <summary>An anvil in the world. Offers transfusion when the hero comes near.</summary>
public partial class TransfuserWorldObjectController : Component, IMapPoi
{
    private BottomPopUpController? popUpController;

    /// <summary>Whether the prompt has been shown since the hero came near. He may have closed it.</summary>
    private bool isOffered;

    [NotAuthored] public MapPOI? bindedMapPOI { get; set; }

    Transform IMapPoi.transform => Transform;

    protected override void Activated() => RegisterPoi();

    protected override void Deactivated() => ST.MapManager.OrNull()?.UnregisterPoi(this);

    public void RegisterPoi() => ST.MapManager.OrNull()?.RegisterPoi(this, MapPoiType.Anvil);

    public string GetPoiUid() => "";

    public PoiStatus? GetPoiStatus() => null;

    protected override void TriggerEntered(Collider other)
    {
        if (other.Object.IsHero())
            isOffered = false;
    }

    // Not `TriggerEntered`, because the hero may already be standing here when the game starts.
    protected override void TriggerStayed(Collider other)
    {
        if (isOffered || !other.Object.IsHero() || ST.GameplayManager.OrNull() is not { gameState: GameState.InGame })
            return;
        isOffered = true;
        popUpController = ST.UIManager.ShowBottomPopUp(
            ST.Text("transfusion"), ST.Text("transfusion_found"), ST.Text("continue"), ST.UIManager.OpenTransfusionPanel, "Transfusion");
    }

    protected override void TriggerLeft(Collider other)
    {
        if (!other.Object.IsHero())
            return;
        popUpController.OrNull()?.Close();
    }
}
