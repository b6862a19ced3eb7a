using System.Numerics;

namespace Game.Tests;

/// <summary>What happens around the hero without him asking for it.</summary>
public class VillageTests
{
    private static QVNpc General => ST.QuestManager.activeQuestNpcs.Find(npc => npc.npcId == WorldNpcType.GeneralDidoved)!;

    internal static TestGround Open(int questsDone, bool takesQuests, string world = "World1")
    {
        Workbench.Open();
        GameLoop.Reset();
        Log.Clear();
        var start = SceneObject.Create("Start");
        start.Active = false;
        start.Transform.Position = new(8.78f, 0.2f, -9.62f);
        var ground = start.Add<TestGround>();
        (ground.opensWorld, ground.withLanding, ground.questsDone, ground.takesQuests) = (world, false, questsDone, takesQuests);
        start.Active = true;
        Playing.Run(0.5);
        return ground;
    }

    [Fact]
    public void A_flower_bites_straw_flies_and_the_third_man_holds_a_hen()
    {
        // The inn stands between him and the general.
        Open(questsDone: -1, takesQuests: true).StandAt(new(2.2f, -11.6f));
        ST.TutorialManager.QueueTutorial([new(null, TutorialTargetType.TransformWorld, "", default, default, StepEnd.Tap)], "OnBoardingTutorial");
        ST.TutorialManager.ForceFinishActiveTutorialSequence();
        Playing.RunUntil(() => ST.EnemyManager.activeEnemies.Exists(enemy => enemy.type == EnemyType.Bud), maxSeconds: 5);
        var flower = ST.EnemyManager.activeEnemies.Find(static enemy => enemy.type == EnemyType.Bud)!;
        Assert.False(Physics.CheckSphere(flower.Transform.Position + Vector3.UnitY, 0.3f, LayerMask.Of(Layer.Obstacle)));

        ST.EnemyManager.LoadEnemyPrefabList([EnemyType.PracticeDummy]).Forget();
        Playing.Run(0.5);
        for (int i = 0; i < 3; i++)
        {
            Assert.Null(Scene.FindFirst<HenFlight>());
            ST.EnemyManager.InstantiateEnemy(EnemyType.PracticeDummy, new(3 + 3 * i, 0.2f, 12), Quaternion.Identity, ST.WorldManager.world, 1).DieInstantly();
            Playing.Run(0.2);
        }

        Assert.True(General.bubbleText.Object.Active);
        Assert.NotNull(Scene.FindFirst<HenFlight>());
    }

    /// <summary>The camera is on its way to the general when the last words are skipped.</summary>
    [Fact]
    public void Whoever_skips_the_first_lesson_sees_his_hero()
    {
        Open(questsDone: -1, takesQuests: false).StandAt(new(2.2f, -11.6f));
        ST.SaveManager.playerProgressData.tutorialProgressData.Clear();
        ST.GameplayManager.CheckForOnBoardingTutorial();
        var steps = ST.TutorialManager.activeTutorialSequence;
        Playing.RunUntil(() =>
        {
            if (steps.Count > 1)
                ST.TutorialManager.OnCompleteTutorialStep(steps[0]);
            return steps.Count == 1;
        });
        ST.TutorialManager.ForceFinishActiveTutorialSequence();

        Playing.Run(1.5);

        Assert.Same(ST.GameplayManager.player.Transform, ST.CameraManager.Camera(ST.CameraManager.currentCameraState).Follow);
    }

    [Theory]
    [InlineData(23, "WoodAtNight")]
    [InlineData(24, "WoodAtDawn")]
    public void Each_region_has_its_own_air(int questsDone, string expected)
    {
        var ground = Open(questsDone, takesQuests: false);
        ground.StandAt(new(-118, 152));

        Playing.Run(2.5);

        Assert.Equal([expected], Scene.FindAll<RegionAtmosphere>().Where(air => air.weather!.Active).Select(air => air.Object.Name));
    }

    [Fact]
    public void Who_leaps_off_the_pier_stands_in_shallow_water()
    {
        var ground = Open(questsDone: 5, takesQuests: false);
        ST.SaveManager.playerWorldData.swimUnlocked = false;
        ground.StandAt(new(-2, -76));
        HeroGround.Steer(new(1, 0));
        Playing.Run(1.3);
        HeroGround.Steer(default);
        Playing.Run(0.5);
        Assert.False(ground.player.isDead);
        Assert.True(ground.player.isWading);
        Assert.InRange(ground.player.Transform.Position.Y, -2.1f, -1.05f);
    }

    /// <summary>Boulders stand in it, and push whoever runs along the shore. He wades in wherever he can stand, and is held back from the deep.</summary>
    [Fact]
    public void Nobody_who_cannot_swim_runs_into_the_deep_of_the_Black_Mere()
    {
        const float ankles = -1;
        var ground = Open(questsDone: 20, takesQuests: false);
        var (hero, middle) = (ground.player, new Vector3(-192, 0, 209));
        ST.SaveManager.playerWorldData.swimUnlocked = false;
        ground.Spare();
        for (int turn = 0; turn < 360; turn += 45)
        {
            var inwards = Vector3.UnitZ.RotateVector(turn);
            var shore = middle - inwards * 70;
            while (Terrain.HeightAt(shore) > ankles)
                shore += inwards * 0.5f;
            foreach (float slant in (float[])[-65, 65])
            {
                ST.EnemyManager.Clear();
                var start = shore - inwards * 3;
                ground.StandAt(new(start.X, start.Z));
                Playing.Run(0.2);
                var way = inwards.RotateVector(slant);
                HeroGround.Steer(new(way.X, way.Z));
                Playing.Run(2.5);
                HeroGround.Steer(default);
                Assert.False(hero.isDead, $"He drowned at {hero.Transform.Position:0}, on his way from {start:0} to {way:0.0}.");
            }
        }
    }

    /// <summary>Only whoever strikes somebody there can test his armour.</summary>
    [Fact]
    public void The_straw_men_stand_on_the_practice_ground()
    {
        Open(questsDone: 5, takesQuests: false);
        var men = ST.WorldManager.activeWorldSpawners.Find(static pack => pack.spawnerList is [{ enemyType: EnemyType.PracticeDummy }])!;
        var regions = ST.GameplayManager.regionController;
        var practice = regions.GetRegionDataByStringId(CombatDetailsController.TestRegion)!;
        foreach (var side in (Vector3[])[Vector3.UnitX, -Vector3.UnitX, Vector3.UnitZ, -Vector3.UnitZ])
            Assert.True(regions.IsPositionInRegion(practice, men.Transform.Position + side * 6), $"{side}");
    }

    [Theory]
    [InlineData("World1")]
    [InlineData("World2")]
    [InlineData("World3")]
    public void Balls_wait_for_the_hero(string world)
    {
        Open(questsDone: 99, takesQuests: false, world);

        Playing.Run(40);

        Assert.Empty(ST.SaveManager.playerWorldData.mapToyStates);
        Assert.All(
            Scene.FindAll<BallSystem>(),
            toy => Assert.InRange(Vector3.Distance(toy.activeBall!.Transform.Position, toy.ballSpawnPoint.Transform.Position), 0, 3));
    }
}
