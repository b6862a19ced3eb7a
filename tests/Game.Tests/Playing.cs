namespace Game.Tests;

/// <summary>A running game without a window: the managers and controllers that formulas read.</summary>
internal static class Playing
{
    public static GameplayManager Start()
    {
        GameLoop.Reset();
        var managers = SceneObject.Create("Managers");
        managers.Add<SaveManager>();
        managers.Add<ContentDatabase>();
        managers.Add<UIManager>();
        managers.Add<AudioManager>();
        managers.Add<ConfigManager>();
        managers.Add<MasteryManager>();
        var hub = managers.Add<GameplayManager>();
        hub.playerLevelController = managers.Add<PlayerLevelController>();
        hub.eternalRiftController = managers.Add<EternalRiftController>();
        hub.labyrinthController = managers.Add<LabyrinthController>();
        hub.bossTowerController = managers.Add<BossTowerController>();
        hub.provingGroundsController = managers.Add<ProvingGroundsController>();
        return hub;
    }

    public static PlayerController AddHero(GameplayManager hub)
    {
        var hero = SceneObject.Create("Hero");
        hub.player = hero.Add<PlayerController>();
        return hub.player;
    }
}
