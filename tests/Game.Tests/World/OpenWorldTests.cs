using System.Numerics;

namespace Game.Tests;

/// <summary>Tests events and places in the open world that the hero comes across without a quest objective.</summary>
public class OpenWorldTests
{
    private static QVNpc General => ST.QuestManager.activeQuestNpcs.Find(npc => npc.npcId == WorldNpcType.GeneralDidoved)!;

    internal static TestGround LoadWorld(int questsDone, bool takesQuests, string world = "World1")
    {
        TestGame.Reset();
        Log.Clear();
        var start = SceneObject.Create("Start");
        start.Active = false;
        start.Transform.Position = new(8.78f, 0.2f, -9.62f);
        var ground = start.Add<TestGround>();
        ground.opensWorld = world;
        ground.withLanding = false;
        ground.questsDone = questsDone;
        ground.takesQuests = takesQuests;
        start.Active = true;
        TestInput.Wait(0.5);
        return ground;
    }

    [Fact]
    public void Enemy_appears_after_the_first_tutorial_and_a_hen_after_the_third_practice_dummy()
    {
        // The inn is between the hero and the general.
        LoadWorld(questsDone: -1, takesQuests: true).StandAt(new(2.2f, -11.6f));
        ST.TutorialManager.QueueTutorial([new(target: null, TutorialTargetType.TransformWorld, "", default, default, StepEnd.Tap)], "OnBoardingTutorial");
        ST.TutorialManager.ForceFinishActiveTutorialSequence();
        TestInput.WaitUntil(() => ST.EnemyManager.activeEnemies.Exists(enemy => enemy.type == EnemyType.Bud), atMost: 5);
        var flower = ST.EnemyManager.activeEnemies.Find(static enemy => enemy.type == EnemyType.Bud)!;
        Assert.False(Physics.CheckSphere(flower.Transform.Position + Vector3.UnitY, 0.3f, LayerMask.Of(Layer.Obstacle)));

        ST.EnemyManager.LoadEnemyPrefabList([EnemyType.PracticeDummy]).Forget();
        TestInput.Wait(0.5);
        for (int i = 0; i < 3; i++)
        {
            Assert.Null(Scene.FindFirst<HenFlight>());
            ST.EnemyManager.InstantiateEnemy(EnemyType.PracticeDummy, new(3 + 3 * i, 0.2f, 12), Quaternion.Identity, ST.WorldManager.world, 1).DieInstantly();
            TestInput.Wait(0.2);
        }

        Assert.True(General.bubbleText.Object.Active);
        Assert.NotNull(Scene.FindFirst<HenFlight>());
    }

    /// <summary>The camera is moving to the general when the player skips the last step.</summary>
    [Fact]
    public void Camera_returns_to_the_hero_after_the_first_tutorial_is_skipped()
    {
        LoadWorld(questsDone: -1, takesQuests: false).StandAt(new(2.2f, -11.6f));
        ST.SaveManager.playerProgressData.tutorialProgressData.Clear();
        ST.GameplayManager.CheckForOnBoardingTutorial();
        var steps = ST.TutorialManager.activeTutorialSequence;
        TestInput.WaitUntil(() =>
        {
            if (steps.Count > 1)
                ST.TutorialManager.OnCompleteTutorialStep(steps[0]);
            return steps.Count == 1;
        });
        ST.TutorialManager.ForceFinishActiveTutorialSequence();

        TestInput.Wait(1.5);

        Assert.Same(ST.GameplayManager.player.Transform, ST.CameraManager.Camera(ST.CameraManager.currentCameraState).Follow);
    }

    [Theory]
    [InlineData(23, "WoodAtNight")]
    [InlineData(24, "WoodAtDawn")]
    public void Region_shows_only_its_own_weather(int questsDone, string expected)
    {
        var ground = LoadWorld(questsDone, takesQuests: false);
        ground.StandAt(new(-118, 152));

        TestInput.Wait(2.5);

        Assert.Equal([expected], Scene.FindAll<RegionAtmosphere>().Where(air => air.weather!.Active).Select(air => air.Object.Name));
    }

    [Fact]
    public void Hero_can_stand_in_the_water_next_to_the_pier()
    {
        var ground = LoadWorld(questsDone: 5, takesQuests: false);
        ground.StandAt(new(-2, -76));
        HeroGround.Steer(new(1, 0));
        TestInput.Wait(1.3);
        HeroGround.Steer(default);
        TestInput.Wait(0.5);
        Assert.False(ground.player.isDead);
        Assert.True(ground.player.isWading);
        Assert.InRange(ground.player.Transform.Position.Y, -2.1f, -1.05f);
    }

    /// <summary>
    /// Boulders in the lake can push a hero who runs along the shore. He may wade where he can stand, but must be kept out of deep water.
    /// </summary>
    [Fact]
    public void Hero_who_cannot_swim_is_kept_out_of_the_deep_water_of_the_Black_Mere()
    {
        const float wadingHeight = -1;
        var ground = LoadWorld(questsDone: 20, takesQuests: false);
        var (hero, middle) = (ground.player, new Vector3(-192, 0, 209));
        ground.MakeImmune();
        for (int angle = 0; angle < 360; angle += 45)
        {
            var inward = Vector3.UnitZ.RotateVector(angle);
            var shore = middle - inward * 70;
            while (Terrain.HeightAt(shore) > wadingHeight)
                shore += inward * 0.5f;
            foreach (float slant in (float[])[-65, 65])
            {
                ST.EnemyManager.Clear();
                var start = shore - inward * 3;
                ground.StandAt(new(start.X, start.Z));
                TestInput.Wait(0.2);
                var direction = inward.RotateVector(slant);
                HeroGround.Steer(new(direction.X, direction.Z));
                TestInput.Wait(2.5);
                HeroGround.Steer(default);
                Assert.False(hero.isDead, $"The hero drowned at {hero.Transform.Position:0}. He started at {start:0} in the direction {direction:0.0}.");
            }
        }
    }

    /// <summary>Quest 24 leads up the crag. The other climbing gear is far away, in the desert.</summary>
    [Fact]
    public void Hero_who_cannot_climb_finds_climbing_gear_at_the_crag_in_the_Gloomwood()
    {
        var ground = LoadWorld(questsDone: 22, takesQuests: false);
        WorldWalk.CompleteQuest(23);
        // The place of the objective to find the zipline gear.
        ground.StandAt(new(-124, 150));
        TestInput.Wait(1);
        Assert.True(PlayerController.canClimb);
    }

    /// <summary>The stairs are closed, so a hero who has left the pit has to jump from the bridge again.</summary>
    [Fact]
    public void Arrow_into_the_pit_of_the_Lampwell_leads_onto_the_broken_bridge()
    {
        var ground = LoadWorld(questsDone: 49, takesQuests: false, world: "World2");
        ST.GameplayManager.playerLevelController.playerLevel = 60;
        ST.QuestManager.OnOpenWorldSceneLoaded();
        ST.QuestManager.StartQuestById(50);
        var objectives = ST.QuestManager.GetActiveQuestById(50)!.objectives;
        objectives[0].activeAmount = 1;
        Vector3 bridge = new(45, 18.2f, 232);
        Assert.Equal(bridge, NextPositionFrom(new(68, 196)));
        Assert.Equal(new Vector3(12, -10.8f, 246), NextPositionFrom(new(20, 250)));
        // The map of the ways can contain a gap in the wall of the pit after it has been baked.
        var ways = ST.MapManager.GetActiveMapData()!.ways!;
        Assert.True(SpinWait.SpinUntil(() => ways.IsCutOff(new(-118, 18, 290), new(12, -10.8f, 246)), 10_000));
        // The cart on the edge of the pit also brings the hero nearer to the next objective, but not down to it.
        objectives[1].activeAmount = 1;
        Assert.Equal(bridge, NextPositionFrom(new(34, 183)));
        Assert.Equal(bridge, NextPositionFrom(new(-59, 41)));

        Vector3? NextPositionFrom(Vector2 hero)
        {
            ground.StandAt(hero);
            return ST.QuestManager.GetNextPosition(ST.Hero!.Transform.Position);
        }
    }

    /// <summary>Quest 87 asks for chieftains and then for the winch. An arrow to the chieftain above the gate would lead nowhere.</summary>
    [Fact]
    public void Fields_above_the_Long_Stair_are_cut_off_until_the_winch_opens_the_gate()
    {
        LoadWorld(questsDone: 86, takesQuests: false, "World4");
        var ways = ST.MapManager.GetActiveMapData()!.ways!;
        Assert.True(SpinWait.SpinUntil(() => ways.IsCutOff(new(-200, 30, 158), new(-96, 44, 234)), 10_000));
    }

    /// <summary>Players can only test their armor in this region, and only during a fight. So they need dummies there.</summary>
    [Fact]
    public void Practice_dummies_are_inside_the_practice_ground()
    {
        LoadWorld(questsDone: 5, takesQuests: false);
        var dummies = ST.WorldManager.activeWorldSpawners.Find(static pack => pack.spawnerList is [{ enemyType: EnemyType.PracticeDummy }])!;
        var regions = ST.GameplayManager.regionController;
        var practice = regions.GetRegionDataByStringId(CombatDetailsController.TestRegion)!;
        foreach (var side in (Vector3[])[Vector3.UnitX, -Vector3.UnitX, Vector3.UnitZ, -Vector3.UnitZ])
            Assert.True(regions.IsPositionInRegion(practice, dummies.Transform.Position + side * 6), $"{side}");
    }

    [Theory]
    [InlineData("World1")]
    [InlineData("World2")]
    [InlineData("World3")]
    public void Balls_do_not_move_before_the_hero_arrives(string world)
    {
        LoadWorld(questsDone: 99, takesQuests: false, world);

        TestInput.Wait(40);

        Assert.Empty(ST.SaveManager.playerWorldData.mapToyStates);
        Assert.All(
            Scene.FindAll<BallSystem>(),
            toy => Assert.InRange(Vector3.Distance(toy.activeBall!.Transform.Position, toy.ballSpawnPoint.Transform.Position), 0, 3));
    }
}
