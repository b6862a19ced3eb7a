namespace Game;

/// <summary>Offers what lies behind it while the hero stands in it.</summary>
public abstract partial class Doorway : Component
{
    private BottomPopUpController? popUpController;

    protected abstract BottomPopUpController Offer();

    protected override void TriggerEntered(Collider other)
    {
        if (other.Object.Tag == "Player" && !popUpController.Alive()
            && ST.GameplayManager.OrNull() is { gameState: GameState.InGame, player.JustTeleported: false })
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

/// <summary>A door in the open world.</summary>
public abstract partial class ModePortal : Doorway, IMapPoi
{
    protected abstract MapPoiType MapIcon { get; }

    [NotAuthored] public MapPOI? bindedMapPOI { get; set; }

    Transform IMapPoi.transform => Transform;

    protected override void Started() => RegisterPoi();

    protected override void Deactivated() => ST.MapManager.OrNull()?.UnregisterPoi(this);

    public void RegisterPoi() => ST.MapManager.OrNull()?.RegisterPoi(this, MapIcon);

    public string GetPoiUid() => "";

    public PoiStatus? GetPoiStatus() => null;
}

/// <summary>The way home that opens where the boss of a run has fallen.</summary>
public sealed partial class WayHome : Doorway
{
    protected override BottomPopUpController Offer()
    {
        var mode = ST.GameplayManager.ActiveMode;
        // Nothing that lies here is left behind.
        ST.GameplayManager.LootAllItemsOnGround();
        return ST.UIManager.ShowBottomPopUp(ST.Text("way_home"), ST.Text("way_home_desc"), ST.Text("leave"), () =>
        {
            if (mode is { MayLeave: true })
                mode.Leave();
        }, "Labyrinth");
    }
}
