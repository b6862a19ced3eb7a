using System.Numerics;

namespace Game;

/// <summary>A portal to the Eternal Rift. Shows a prompt when the hero is near.</summary>
public class EternalRiftPortalController : Component, IMapPoi
{
    /// <summary>The first quest that leads into the rift. Until it has started, portals show no prompt.</summary>
    private const int OpeningQuest = 18;

    /// <summary>Squared distance within which the portal shows its prompt.</summary>
    private const float PromptDistanceSquared = 40;

    /// <summary>Whether the portal leads to heroic runs.</summary>
    public bool openUiWithHeroicMode;

    [NotAuthored] public bool isActive;
    [NotAuthored] public BottomPopUpController? popUpController;

    [NotAuthored] public MapPOI? bindedMapPOI { get; set; }

    Transform IMapPoi.transform => Transform;

    protected override void FirstFrame()
    {
        ST.GameplayManager.eternalRiftController.UpdateAvailablePortals(this);
        RegisterPoi();
    }

    public void RegisterPoi() => ST.MapManager.OrNull()?.RegisterPoi(this, openUiWithHeroicMode ? MapPoiType.EternalRiftHeroic : MapPoiType.EternalRift);

    public string GetPoiUid() => "";

    public PoiStatus? GetPoiStatus() => null;

    protected override void Frame()
    {
        if (ST.GameplayManager.OrNull() is not { gameState: GameState.InGame } hub || !hub.player.Alive() || !IsOpen)
            return;
        bool isNear = Vector3.DistanceSquared(hub.player.Transform.Position, Transform.Position) < PromptDistanceSquared;
        if (isNear != isActive)
            StartTransition(isNear);
    }

    private static bool IsOpen => ST.QuestManager.IsQuestActiveOrCompleted(OpeningQuest);

    public void StartTransition(bool active)
    {
        isActive = active;
        if (!active)
        {
            popUpController.OrNull()?.Close();
            return;
        }
        string key = openUiWithHeroicMode ? "heroic_rift_portal" : "rift_portal";
        popUpController = ST.UIManager.ShowBottomPopUp(
            ST.Text(key + "_title"), ST.Text(key + "_desc"), ST.Text("continue"), () => ST.UIManager.OpenEternalRiftPanel(openUiWithHeroicMode),
            openUiWithHeroicMode ? "HeroicRiftPortal" : "EternalRiftPortal");
    }
}
