namespace Game.Tests;

/// <summary>What players do the same way in all modes.</summary>
internal static class InMode
{
    /// <summary>A strong hero in the open world, whom the scenes of the modes will not throw away.</summary>
    public static PlayerController Hero()
    {
        var hero = Armed.Hero();
        var world = SceneObject.Create("World");
        world.Add<WorldManager>().world = world.Transform;
        hero.Object.Add<CapsuleCollider>().Height = 2;
        hero.Object.Tag = "Player";
        foreach (var root in Scene.Roots)
            root.SurvivesSceneLoads = true;
        ST.GameplayManager.playerLevelController.playerLevel = 60;
        ST.UIManager.loading.Object.Active = false;
        return hero;
    }

    /// <param name="entry">Of the menu in the corner.</param>
    public static void LeaveByMenu(string entry)
    {
        TestInput.Click("BreadCrumbButtonGame");
        TestInput.Wait(1.5);
        TestInput.Click(entry);
        TestInput.Wait(1);
        TestInput.Click(Scene.FindFirst<GenericPopUp>()!.buttons[1].button.Object);
    }

    public static void ComeHome()
    {
        TestInput.WaitUntil(() => ST.GameplayManager.gameMode == GameMode.OpenWorld, 60);
        TestInput.Wait(1);
        Assert.Empty(ST.EnemyManager.activeEnemies);
        // What he bought may protect him for a few seconds more.
        TestInput.WaitUntil(() => !ST.GameplayManager.player.isImmune, 8);
    }
}
