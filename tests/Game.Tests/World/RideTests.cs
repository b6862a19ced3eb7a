using System.Numerics;

namespace Game.Tests;

/// <summary>Checks that ropes, carts and geysers bring the hero to their end, and that he stays there.</summary>
public class RideTests
{
    /// <summary>Seconds per frame.</summary>
    private const double Frame = 1 / 25.0;

    [Theory]
    [InlineData("World1", 37)]
    [InlineData("World2", 52)]
    [InlineData("World3", 66)]
    [InlineData("World4", 98)]
    public void Every_ride_arrives_and_the_hero_gets_off_next_to_its_end(string world, int questsDone)
    {
        const double maxSeconds = 70;
        var ground = OpenWorldTests.LoadWorld(questsDone, takesQuests: false, world);
        var hero = ground.player;
        hero.immunity.Set(this, true);
        ST.GameplayManager.pointerController.AddPointer(targetTransform: null, new(0, 900, 0));
        var wrong = new List<string>();
        foreach (var (name, from, to) in Rides())
        {
            if (!Physics.RayCast(from + Vector3.UnitY, -Vector3.UnitY, 2.7f, LayerMask.Of(Layer.Ground, Layer.Climbable), triggers: false))
                wrong.Add($"{name} starts too high above the ground at {from}.");
            MoveAway(ground);
            hero.rb.Position = from + new Vector3(0, 0.3f, 0);
            GameLoop.Step(Frame);
            GameLoop.Step(Frame);
            double since = Time.Now;
            bool showsArrow = false, isUnderground = false;
            while (Time.Now - since < maxSeconds && (hero.IsCarried || Vector3.Distance(hero.Transform.Position, to) > 6))
            {
                GameLoop.Step(Frame);
                showsArrow |= hero.IsCarried && Scene.FindFirst<PointerArrowController>() is not null;
                isUnderground |= hero.IsCarried && (name == "Rail" ? hero.Transform.Parent! : hero.Transform).Position is var lowest
                    && lowest.Y < Terrain.HeightAt(lowest) - 0.2f;
            }
            var arrived = hero.Transform.Position;
            for (int i = 0; i < 75; i++)
                GameLoop.Step(Frame);
            var settled = hero.Transform.Position;
            if (Time.Now - since >= maxSeconds || showsArrow || isUnderground || !hero.isGrounded || hero.IsCarried
                || Vector3.Distance(arrived, settled) > 0.3f || (settled - to).Flat().Length() is < 1.9f or > 3)
                wrong.Add(
                    $"{name} from {from} to {to}: after {Time.Now - since:0} s at {arrived}, then {settled}{(showsArrow ? ", with an arrow on the way" : "")}"
                    + (isUnderground ? ", through the ground" : ""));
        }
        Check.None(wrong);
    }

    [Fact]
    public void Hero_who_starts_a_ride_at_the_goal_of_an_objective_completes_it()
    {
        var ground = OpenWorldTests.LoadWorld(questsDone: 43, takesQuests: false, "World2");
        var quest = ST.QuestManager.GetQuestById(44)!;
        quest.state = QuestState.InProgress;
        ST.QuestManager.GetPlayerQuestSaveData().activeQuests.Add(quest);
        var bell = quest.objectives.Find(static task => task.targetItemName == "w2_drowned_bell")!;
        MoveAway(ground);
        ground.player.rb.Position = Rides().MinBy(ride => Vector3.Distance(ride.From, bell.targetPosition)).From;
        while (!ground.player.IsCarried)
            GameLoop.Step(Frame);
        Assert.Equal(1, bell.activeAmount);
    }

    [Fact]
    public void No_vegetation_grows_on_rails()
    {
        TestGame.Reset();
        SceneObject.Create("Camera").Add<GameCamera>();
        var growth = Create<Vegetation>(static growth => (growth.Land, growth.Sorts) = (Land.Usual, [new() { models = ["Rock"], apart = 1 }]));
        Create<Railway>(static line => line.points = [new(-20, 0.9f, 0), new(20, 0.9f, 0)]);
        Create<Terrain>(static land => land.Hills = 0);
        GameLoop.Step(Frame);
        GameLoop.Step(Frame);
        var rocks = growth.Transform.Children.SelectMany(static cell => cell.Children).Where(static rock => MathF.Abs(rock.Position.X) < 18).ToList();
        Assert.True(rocks.Count > 100);
        Assert.All(rocks, static rock => Assert.True(MathF.Abs(rock.Position.Z) > 1.5f));
    }

    [Fact]
    public void Rails_along_a_slope_stand_on_both_feet()
    {
        GameLoop.Reset();
        Create<Terrain>(static land => (land.Hills, land.Shelves) =
            (0, [new() { height = 6, skirt = 12, outline = [new(-30, -30), new(30, -30), new(30, 0), new(-30, 0)] }]));
        var line = Create<Railway>(static line => line.points = [new(-20, 8, 6), new(20, 8, 6)]);
        var legs = line.Transform.Children.SelectMany(static part => part.Children).Where(static part => part.Object.Name == "TrestleLeg").ToList();
        Assert.NotEmpty(legs);
        Assert.All(legs.SelectMany(static leg => new[] { leg.Point(new(-1.15f, -4, 0)), leg.Point(new(1.15f, -4, 0)) }),
            static foot => Assert.True(foot.Y < Terrain.HeightAt(foot)));
    }

    private static T Create<T>(Action<T> set) where T : Component, new()
    {
        var created = SceneObject.Create(typeof(T).Name);
        created.Active = false;
        set(created.Add<T>());
        created.Active = true;
        return created.Get<T>()!;
    }

    /// <summary>Moves the hero away and waits, so that the previous ride or climb has no effect on the next one.</summary>
    private static void MoveAway(TestGround ground)
    {
        ground.StandAt(new(9, -10));
        for (int i = 0; i < 50; i++)
            GameLoop.Step(Frame);
    }

    private static List<(string Name, Vector3 From, Vector3 To)> Rides()
    {
        var rides = new List<(string, Vector3, Vector3)>();
        foreach (var end in Scene.FindAll<ZiplineController>())
            if (end.ziplineRope.path is [var first, .., var last])
                rides.Add(("Rope", end.Transform.Position, (end.startingPositionOnZipline <= 0.5f ? first : last).Position));
        foreach (var cart in Scene.FindAll<CartPointerController>())
            if (cart.cartRailController.railPoints is [var first, .., var last])
                rides.Add(("Rail", cart.Transform.Position, (cart.isBackwards ? first : last).Position));
        return rides;
    }

    /// <summary>Places that the hero can get up to without help: name, position in front of the place, direction to walk, and minimum height gain.</summary>
    private static readonly (string Name, Vector2 From, Vector2 Direction, float Height)[] climbs =
    [
        ("the ledge with the lever", new(183, 395), new(0, 1), 4.5f),
        ("the end of the tail", new(80, 469), new(0, 1), 3.5f),
        ("the crag with the rope", new(-136, 149), new(0, 1), 12),
        ("the step on the isle", new(-196, 217), new(0, 1), 5),
        ("Gull Rock, from the beach", new(50, -73), new(0, -1), 1),
        ("Moss Isle, out of the mere", new(-190, 180), new(0, 1), 2),
        ("the island in the slag", new(330, 691), new(0, 1), 2),
        ("the southern geyser", new(-290, 374), new(-1, 0), 7),
        ("the northern geyser", new(-290, 408), new(-1, 0), 7),
    ];

    [Fact]
    public void Hero_can_get_up_to_high_places_without_help()
    {
        var ground = OpenWorldTests.LoadWorld(questsDone: 37, takesQuests: false);
        ground.player.immunity.Set(this, true);
        Assert.All(climbs, climb => Climb(ground, climb.From, climb.Direction, climb.Height));
    }

    [Fact]
    public void Ride_starts_when_the_hero_climbs_up_to_it()
    {
        var ground = OpenWorldTests.LoadWorld(questsDone: 37, takesQuests: false);
        ground.player.immunity.Set(this, true);
        ground.StandAt(new(-196.4f, 229));
        TestInput.Wait(0.5);
        HeroGround.Steer(new(0, -1));
        for (double end = Time.Now + 8; Time.Now < end && !ground.player.IsCarried;)
            GameLoop.Step(Frame);
        HeroGround.Steer(default);
        Assert.True(ground.player.IsCarried, $"The hero is still at {ground.player.Transform.Position}.");
    }

    [Fact]
    public void Ride_starts_after_a_window_is_closed_that_was_open_when_the_hero_arrived()
    {
        var hero = OpenWorldTests.LoadWorld(questsDone: 52, takesQuests: false, "World2").player;
        hero.immunity.Set(this, true);
        ST.UIManager.coveredByWindow.Set(this, true);
        hero.rb.Position = Rides()[0].From + new Vector3(0, 0.3f, 0);
        TestInput.Wait(1);
        Assert.False(hero.IsCarried);
        ST.UIManager.coveredByWindow.Set(this, false);
        TestInput.Wait(1);
        Assert.True(hero.IsCarried);
    }

    /// <summary>The goal of a quest may be right at the end of a ride.</summary>
    [Fact]
    public void Hero_who_steps_back_to_the_end_of_a_ride_is_not_carried_back()
    {
        var hero = OpenWorldTests.LoadWorld(questsDone: 52, takesQuests: false, "World2").player;
        hero.immunity.Set(this, true);
        var (_, from, to) = Rides().Find(static ride => Vector3.Distance(ride.To, new(16, 3, 8)) < 3);
        hero.rb.Position = from + new Vector3(0, 0.3f, 0);
        TestInput.WaitUntil(() => hero.IsCarried);
        TestInput.WaitUntil(() => !hero.IsCarried, 20);
        hero.rb.Position = to.WithY(hero.Transform.Position.Y);
        TestInput.Wait(4);
        Assert.False(hero.IsCarried);
    }

    [Fact]
    public void Hero_gets_off_toward_his_next_objective()
    {
        var hero = OpenWorldTests.LoadWorld(questsDone: 54, takesQuests: false, "World3").player;
        hero.immunity.Set(this, true);
        var quest = ST.QuestManager.GetQuestById(55)!;
        quest.state = QuestState.InProgress;
        ST.QuestManager.GetPlayerQuestSaveData().activeQuests.Add(quest);
        quest.objectives[0].activeAmount = 1;
        var (_, from, to) = Rides().Find(static ride => Vector3.Distance(ride.To, new(289, 6, 28)) < 3);
        hero.rb.Position = from + new Vector3(0, 0.3f, 0);
        TestInput.WaitUntil(() => hero.IsCarried);
        TestInput.WaitUntil(() => !hero.IsCarried, 20);
        Assert.True(Vector3.Dot((hero.Transform.Position - to).Flat(), (quest.objectives[1].targetPosition - to).Flat()) > 0);
    }

    /// <summary>Otherwise a hero who is put back at the start of the ride after a restart would ride again.</summary>
    [Fact]
    public void Position_after_a_ride_is_saved_immediately()
    {
        using var game = new OnlineGame();
        game.SignIn();
        var hero = OpenWorldTests.LoadWorld(questsDone: 54, takesQuests: false, "World3").player;
        hero.immunity.Set(this, true);
        hero.rb.Position = Rides().Find(static ride => Vector3.Distance(ride.To, new(302, 6, 133)) < 3).From + new Vector3(0, 0.3f, 0);
        TestInput.WaitUntil(() => hero.IsCarried);
        TestInput.WaitUntil(() => !hero.IsCarried, 20);
        TestInput.Wait(1);
        var saved = ST.SaveManager.playerWorldData.lastPosition;
        Assert.True(Vector3.Distance(new(saved[0], saved[1], saved[2]), hero.Transform.Position) < 1);
    }

    /// <summary>Many players open the map during a long ride.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Hero_stays_where_he_got_off_if_a_window_is_open(bool holdsJoystick)
    {
        var hero = OpenWorldTests.LoadWorld(questsDone: 52, takesQuests: false, "World2").player;
        hero.immunity.Set(this, true);
        hero.rb.Position = Rides().Find(static ride => Vector3.Distance(ride.To, new(16, 3, 8)) < 3).From + new Vector3(0, 0.3f, 0);
        TestInput.WaitUntil(() => hero.IsCarried);
        TestInput.Wait(1);
        if (holdsJoystick)
            HeroGround.Steer(new(0, 1));
        ST.UIManager.coveredByWindow.Set(this, true);
        TestInput.WaitUntil(() => !hero.IsCarried, 20);
        var position = hero.Transform.Position;
        TestInput.Wait(5);
        HeroGround.Steer(default);
        Assert.True(Vector3.Distance(hero.Transform.Position, position) < 0.2f, $"The hero moved from {position} to {hero.Transform.Position}.");
    }

    /// <summary>Ids of the chests that the hero can only reach by jumping.</summary>
    internal static readonly string[] ChestsReachedByJumping = ["w2_chest_201", "w3_chest_105"];

    [Theory]
    [InlineData("World2", -284, 466, "w2_chest_201")]
    [InlineData("World3", 128, 690, "w3_chest_105")]
    public void Hero_can_jump_to_a_chest(string world, float x, float z, string chest)
    {
        var ground = OpenWorldTests.LoadWorld(questsDone: 66, takesQuests: false, world);
        var hero = ground.player;
        hero.immunity.Set(this, true);
        ground.StandAt(new(x, z));
        TestInput.Wait(0.5);
        var position = Scene.FindAll<TreasureChestGroundPickUpController>().Find(each => each.uniqueID == chest)!.Transform.Position;
        var camera = GameCamera.World!.Transform;
        for (double end = Time.Now + 15; Time.Now < end && !(hero.isGrounded && Vector3.Distance(hero.Transform.Position, position) < 3);)
        {
            var toChest = (position - hero.Transform.Position).Flat();
            TestInput.HoldStick(
                toChest.Length() < 1 ? default : new(Vector3.Dot(toChest, camera.Right.Flat().Unit()), Vector3.Dot(toChest, camera.Forward.Flat().Unit())));
            GameLoop.Step(Frame);
        }
        TestInput.HoldStick(default);
        Assert.True(Vector3.Distance(hero.Transform.Position, position) < 3, $"The hero is at {hero.Transform.Position}, the chest at {position}.");
    }

    private static void Climb(TestGround ground, Vector2 from, Vector2 direction, float height)
    {
        MoveAway(ground);
        ground.StandAt(from);
        TestInput.Wait(0.5);
        float before = ground.player.Transform.Position.Y, highest = before;
        var camera = GameCamera.World!.Transform;
        var worldDirection = new Vector3(direction.X, 0, direction.Y);
        for (double end = Time.Now + 12; Time.Now < end && !(ground.player.isGrounded && ground.player.Transform.Position.Y > before + height);)
        {
            TestInput.HoldStick(new(Vector3.Dot(worldDirection, camera.Right.Flat().Unit()), Vector3.Dot(worldDirection, camera.Forward.Flat().Unit())));
            GameLoop.Step(Frame);
            highest = MathF.Max(highest, ground.player.Transform.Position.Y);
        }
        TestInput.HoldStick(default);
        Assert.True(
            ground.player.isGrounded && ground.player.Transform.Position.Y > before + height,
            $"The hero started at height {before}, got up to {highest}, and is now at {ground.player.Transform.Position}.");
    }
}
