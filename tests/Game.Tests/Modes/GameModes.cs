namespace Game.Tests;

/// <summary>Helpers for tests that play a game mode.</summary>
internal static class GameModes
{
    /// <summary>Returns a hero in the open world. He and the managers survive the scene changes of the modes.</summary>
    public static PlayerController CreateHero(int level)
    {
        var hero = ArmedHero.Create();
        TestGame.AddWorld();
        hero.Object.Add<CapsuleCollider>().Height = 2;
        hero.Object.Tag = "Player";
        foreach (var root in Scene.Roots)
            root.SurvivesSceneLoads = true;
        ST.GameplayManager.playerLevelController.playerLevel = level;
        return hero;
    }

    /// <param name="entry">Name of the entry that leaves the mode, in the menu in the corner.</param>
    public static void LeaveByMenu(string entry)
    {
        TestInput.Click("BreadCrumbButtonGame");
        TestInput.Wait(1.5);
        TestInput.Click(entry);
        TestInput.Wait(1);
        TestInput.Click(Scene.FindFirst<GenericPopUp>()!.buttons[1].button.Object);
    }

    public static void WaitForOpenWorld()
    {
        TestInput.WaitUntil(() => ST.GameplayManager.gameMode == GameMode.OpenWorld, 60);
        TestInput.Wait(1);
        Assert.Empty(ST.EnemyManager.activeEnemies);
        // After a revival, the hero stays immune for a few seconds.
        TestInput.WaitUntil(() => !ST.GameplayManager.player.isImmune, 8);
    }
}
