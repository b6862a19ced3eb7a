namespace Game.Tests;

/// <summary>A running game without a window: the managers and controllers that formulas read.</summary>
internal static class Playing
{
    public static GameplayManager Start()
    {
        GameLoop.Reset();
        var managers = SceneObject.Create("Managers");
        managers.Add<SaveManager>();
        var hub = managers.Add<GameplayManager>();
        hub.playerLevelController = managers.Add<PlayerLevelController>();
        hub.eternalRiftController = managers.Add<EternalRiftController>();
        hub.labyrinthController = managers.Add<LabyrinthController>();
        hub.bossTowerController = managers.Add<BossTowerController>();
        hub.provingGroundsController = managers.Add<ProvingGroundsController>();
        return hub;
    }
}
