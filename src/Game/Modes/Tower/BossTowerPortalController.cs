namespace Game;

/// <summary>The entrance to the tower in the open world.</summary>
public class BossTowerPortalController : ModePortal
{
    protected override MapPoiType MapIcon => MapPoiType.Tower;

    protected override BottomPopUpController Offer() => ST.UIManager.ShowBottomPopUp(
        ST.Text("tower_portal_title"), ST.Text("tower_portal_desc"), ST.Text("continue"), ST.UIManager.OpenTheTowerPanel, "TheTowerLeaderboardIcon");
}
