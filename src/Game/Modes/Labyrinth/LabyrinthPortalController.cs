using System.Numerics;

namespace Game;

/// <summary>The entrance to the labyrinth in the open world.</summary>
public class LabyrinthPortalController : Component, IMapPoi
{
    private const int OpeningQuest = 30;

    /// <summary>Squared distance within which the portal shows its prompt.</summary>
    private const float PromptDistanceSquared = 40;

    private BottomPopUpController? popUpController;
    private bool isActive;

    [NotAuthored] public MapPOI? bindedMapPOI { get; set; }

    Transform IMapPoi.transform => Transform;

    protected override void FirstFrame()
    {
        ST.GameplayManager.labyrinthController.UpdateAvailablePortals(this);
        RegisterPoi();
    }

    public void RegisterPoi() => ST.MapManager.OrNull()?.RegisterPoi(this, MapPoiType.Labyrinth);

    public string GetPoiUid() => "";

    public PoiStatus? GetPoiStatus() => null;

    protected override void Frame()
    {
        if (ST.GameplayManager.OrNull() is not { gameState: GameState.InGame } hub || !hub.player.Alive() || hub.player.JustTeleported
            || !ST.QuestManager.IsQuestCompleted(OpeningQuest))
            return;
        bool isNear = Vector3.DistanceSquared(hub.player.Transform.Position, Transform.Position) < PromptDistanceSquared;
        if (isNear != isActive)
            StartTransition(isNear);
    }

    public void StartTransition(bool active)
    {
        isActive = active;
        if (active)
            popUpController = ST.UIManager.ShowBottomPopUp(
                ST.Text("labyrinth_portal_title"), ST.Text("labyrinth_portal_desc"), ST.Text("continue"), ST.UIManager.OpenLabyrinthPanel, "Labyrinth");
        else
            popUpController.OrNull()?.Close();
    }
}
