using System.Numerics;

namespace Game.Tests;

public class MovementTests
{
    private static readonly Vector2 north = new(0, 1);
    private static readonly Vector2 south = new(0, -1);

    private static Vector2 freeGround => Screen.Size * new Vector2(0.3f, 0.6f);

    /// <summary>From where, where to, for how long; the ways to move that this takes, and where it ends.</summary>
    public static TheoryData<string, Vector3, Vector2, double, string, Vector3> Ways => new()
    {
        { "plain ground", new(0, 0, 0), north, 1, "Running", new(0, 0, 7.2f) },
        { "stairs", new(-8, 0, 5), north, 1.2, "Running", new(-8, 1.6f, 13.7f) },
        { "down the stairs", new(-8, 1.6f, 13), south, 1, "Running", new(-8, 0, 5.8f) },
        { "a slope of 35 degrees", new(14, 0, 8), north, 1, "Running", new(14, 3, 15.2f) },
        { "60 degrees are a wall", new(22, 0, 8), north, 1, "Running", new(22, 0, 9.75f) },
        { "a wall", new(3, 0, -4), new(1, 0), 1, "Running", new(5.35f, 0, -4) },
        { "along a wall", new(3, 0, -6), new(1, 1), 0.8, "Running", new(5.35f, 0, -2) },
        { "a drop of 1.6 is walked down", new(-8, 1.6f, 15), north, 1, "Running", new(-8, 0, 22.2f) },
        { "a ledge", new(-3, 0, 15.5f), north, 0.95, "Running Climbing Running", new(-3, 1.3f, 20) },
        { "a high wall", new(-3, 2.6f, 24.5f), north, 1.35, "Running Climbing Running", new(-3, 6, 28.6f) },
        { "off a terrace of 2", new(10, 2, 18), north, 1.6, "Running Jumping Running", new(10, 0, 29.6f) },
        { "off a tower", new(-3, 6, 28), north, 2.9, "Running Jumping Rolling Running", new(-3, 0, 49) },
        { "over a deadly gap", new(70, 0, 4), north, 1.9, "Running Jumping Rolling", new(70, 0, 17.5f) },
        { "to a deadly edge", new(70, 0, 17), north, 1.5, "Running", new(70, 0, 19.4f) },
        { "down to a small island", new(90, 8, 5), north, 3, "Running Jumping Rolling Running", new(90, 0, 13.4f) },
        { "along a deadly edge to its corner", new(67, 0, 17), new(0.6f, 1), 2, "Running", new(73.4f, 0, 19.4f) },
        { "through the pond", new(24, 0, -9), south, 5, "Running Swimming Running", new(24, 0, -40.5f) },
        { "down the rope", new(-3, 6, 27), new(-0.55f, 1), 2.5, "Running RopeSliding", new(-28, 2.3f, 35.6f) },
        { "in the cart", new(0, 0, -12), new(-1, 0), 6.8, "Running RailCarting Running", new(-19.8f, 0, 2) },
    };

    [Theory]
    [MemberData(nameof(Ways))]
    public void The_hero_takes(string what, Vector3 from, Vector2 way, double seconds, string states, Vector3 to)
    {
        var hero = HeroGround.Enter(from);
        List<string> passed = [];
        hero.OnStateChange += (_, state) => passed.Add(NameOf(hero, state));
        HeroGround.Steer(way);
        TestInput.Wait(seconds);

        string taken = string.Join(' ', passed.Where(s => s != "Standing"));
        Assert.Equal((what, states), (what, taken));
        var missed = hero.Transform.Position - to;
        Assert.True(missed.Flat().Length() < 0.8f && MathF.Abs(missed.Y) < 0.12f, $"{what}: {hero.Transform.Position} instead of {to}");
    }

    private static string NameOf(PlayerController hero, PlayerState state) =>
        state == hero.Standing ? "Standing" : state == hero.Running ? "Running" : state == hero.Jumping ? "Jumping" : state == hero.Climbing ? "Climbing"
        : state == hero.Rolling ? "Rolling" : state == hero.Swimming ? "Swimming" : state == hero.RopeSliding ? "RopeSliding" : "RailCarting";

    [Theory]
    [InlineData(-3, 6, 27, -0.55f, 1, 1.5, "RopeSliding")]
    [InlineData(0, 0, -12, -1, 0, 2, "RailCarting")]
    [InlineData(-3, 2.6f, 24.5f, 0, 1, 0.45, "Climbing")]
    public void A_teleport_ends_a_ride_for_good(float x, float y, float z, float wayX, float wayZ, double seconds, string way)
    {
        var hero = HeroGround.Enter(new(x, y, z));
        HeroGround.Steer(new(wayX, wayZ));
        TestInput.Wait(seconds);
        Assert.Equal(way, NameOf(hero, hero.currentState));
        HeroGround.Steer(default);
        hero.Teleport(new(4, 0, -8), isWithLoading: false);
        TestInput.Wait(2.5);
        Assert.Equal((hero.Standing, false), (hero.currentState, hero.rb.IsKinematic));
        Assert.Equal(0, Vector3.Distance(new(4, 0, -8), hero.Transform.Position), 0.1f);
    }

    [Theory]
    [InlineData(-3, 6, 27, -0.55f, 1, 1.5)]
    [InlineData(0, 0, -12, -1, 0, 2)]
    public void Who_ends_the_game_on_a_ride_goes_on_where_he_got_on(float x, float y, float z, float wayX, float wayZ, double seconds)
    {
        var hero = HeroGround.Enter(new(x, y, z));
        HeroGround.Steer(new(wayX, wayZ));
        TestInput.WaitUntil(() => hero.IsCarried);
        var start = hero.Transform.Position;
        TestInput.Wait(seconds);
        Assert.True(hero.IsCarried);
        ST.SaveManager.UpdatePlayerLastPositionKnown();
        Assert.Equal(0, Vector3.Distance(start, ST.GameplayManager.GetValidPlayerSpawnPosition()), 2f);
    }

    [Fact]
    public void He_answers_at_once_runs_evenly_and_stops_at_once()
    {
        var hero = HeroGround.Enter();
        // The stick's diagonal is the world's z.
        TestInput.HoldStick(new(1, 1));
        for (int i = 0; i < 3; i++)
            TestInput.Step();
        var place = hero.Transform.Position;
        Assert.True(place.Z > 0.01f, "He has not begun to run after three frames.");
        for (int i = 0; i < 60; i++)
        {
            // A click does not cost him a step.
            if (i == 20)
                TestInput.Press(freeGround);
            else if (i == 40)
                TestInput.Release(freeGround);
            TestInput.Step();
            var step = hero.Transform.Position - place;
            place = hero.Transform.Position;
            Assert.Equal(hero.MovementSpeed() / 60, step.Z, 0.005f);
            Assert.Equal(0, MathF.Abs(step.X) + MathF.Abs(step.Y), 0.002f);
        }
        TestInput.HoldStick(default);
        for (int i = 0; i < 3; i++)
            TestInput.Step();
        place = hero.Transform.Position;
        TestInput.Wait(0.5);
        Assert.Equal(0, Vector3.Distance(place, hero.Transform.Position), 0.002f);
        Assert.Equal(hero.Standing, hero.currentState);
    }

    [Fact]
    public void A_press_on_the_ground_neither_drops_nor_turns_him()
    {
        var hero = HeroGround.Enter(new(10, 2, 18));
        // Over the corner of a terrace with his toes.
        Vector3 corner = new(8.3f, 2, 19.7f);
        hero.rb.Position = corner;
        TestInput.Press(freeGround);
        TestInput.Wait(0.5);
        Assert.Equal(0, Vector3.Distance(corner, hero.Transform.Position), 0.1f);
        TestInput.Release(freeGround);

        // Over a gap.
        hero.rb.Position = new(70, 0, 16);
        HeroGround.Steer(south);
        TestInput.WaitUntil(() => hero.currentState == hero.Jumping);
        HeroGround.Steer(default);
        TestInput.Step();
        var flight = hero.rb.Velocity.Flat();
        TestInput.Press(freeGround);
        TestInput.Wait(0.3);
        Assert.Equal(0, Vector3.Distance(flight, hero.rb.Velocity.Flat()), 0.1f);
    }

    [Theory]
    [InlineData(1)]
    [InlineData(3)]
    public void Who_jumps_into_the_ring_of_a_cart_rides(float height)
    {
        var hero = HeroGround.Enter(new(-4, 2.5f, -12));
        (hero.activeJumpHeight, hero.activeJumpDirection) = (height, default);
        hero.SwitchState(hero.Jumping);
        TestInput.WaitUntil(() => hero.currentState == hero.RailCarting, 3);
    }

    [Fact]
    public void Who_dies_in_a_cart_on_a_slope_does_not_rise_aslant()
    {
        var hero = HeroGround.Enter(new(-3.1f, 0, -12));
        TestInput.WaitUntil(() => hero.currentState == hero.RailCarting, 3);
        hero.activeCartRail!.cartRailController.movingCart.Rotation = Rotations.FromEuler(25, 40, 0);
        hero.Die();
        TestInput.Wait(0.2);
        Assert.Equal(1, hero.Transform.Up.Y, 0.001f);
    }

    /// <summary>There he begins who ended the game on a ride, and he would run past it into the depth.</summary>
    [Theory]
    [InlineData(-4, 6, 28.8f)]
    [InlineData(-3.1f, 0, -12)]
    public void Who_lands_in_the_ring_of_a_ride_rides(float x, float y, float z)
    {
        var hero = HeroGround.Enter();
        hero.Run(hero.HeroicLanding());
        hero.rb.Position = new(x, y, z);
        TestInput.WaitUntil(() => hero.IsCarried, 3);
    }

    [Fact]
    public void On_a_slope_he_stands_still()
    {
        var hero = HeroGround.Enter(new(14, 1.5f, 12.1f));
        TestInput.Wait(0.5);
        var place = hero.Transform.Position;
        TestInput.Wait(2);
        Assert.InRange(place.Y, 1, 2);
        Assert.Equal(0, Vector3.Distance(place, hero.Transform.Position), 0.02f);
    }

    [Fact]
    public void A_moving_floor_carries_him_up_sideways_and_down()
    {
        var hero = HeroGround.Enter();
        var floor = Templates.Get("TestStone")!.Instantiate(Vector3.Zero).Transform;
        floor.LocalScale = new(4, 0.5f, 4);
        hero.rb.Position = new(0, 0.6f, 0);
        TestInput.Wait(0.3);
        foreach (var place in (ReadOnlySpan<Vector3>)[new(6, 2, 0), new(0, 0, 3)])
        {
            floor.TweenPosition(place, 2);
            TestInput.Wait(2.2);
            Assert.Equal(0, Vector3.Distance(place + Vector3.UnitY * 0.5f, hero.Transform.Position), 0.02f);
        }
    }

    [Fact]
    public void With_an_enemy_near_he_runs_sideways()
    {
        var hero = HeroGround.Enter();
        hero.targeter.targetDistance = 400;
        var foe = Playing.AddEnemy(new(-8, 0, 2));
        TestInput.Wait(0.2);
        HeroGround.Steer(north);
        TestInput.Wait(0.3);
        var body = hero.charTypeReferences.animatorComponent;
        Assert.Equal(270, hero.Transform.EulerAngles.Y, 12f);
        Assert.True(body.GetFloat("X") > 0.9f && MathF.Abs(body.GetFloat("Z")) < 0.4f, $"{body.GetFloat("X")} {body.GetFloat("Z")}");

        foe.Object.DestroyNow();
        TestInput.Wait(0.3);
        Assert.Equal((0, 1), (body.GetFloat("X"), body.GetFloat("Z")));
    }

    [Theory]
    [InlineData(60)]
    [InlineData(30)]
    public void A_launcher_throws_him_equally_high_at_any_frame_rate(int frames)
    {
        var hero = HeroGround.Enter(new(-8, 0, -8));
        TestInput.FrameLength = 1.0 / frames;
        try
        {
            HeroGround.Steer(new(-1, 0));
            TestInput.WaitUntil(() => hero.launchedInAir, 2);
            HeroGround.Steer(default);
            float highest = 0;
            for (double end = Time.Now + 3; Time.Now < end; highest = MathF.Max(highest, hero.Transform.Position.Y))
                TestInput.Step();
            Assert.Equal(50, highest, 1.5f);
        }
        finally
        {
            TestInput.FrameLength = 1.0 / 60;
        }
    }

    [Fact]
    public void A_covering_screen_stops_him_in_his_step_and_lets_him_go_on()
    {
        var hero = HeroGround.Enter();
        HeroGround.Steer(north);
        TestInput.Wait(0.5);
        ST.UIManager.PlayerDisabledByUiExternal = true;
        TestInput.Wait(0.1);
        var place = hero.Transform.Position;
        TestInput.Wait(0.5);
        Assert.Equal((place, true, 0), (hero.Transform.Position, hero.rb.IsKinematic, hero.animator.animatorComponent!.Speed));

        ST.UIManager.PlayerDisabledByUiExternal = false;
        TestInput.Wait(0.5);
        Assert.False(hero.rb.IsKinematic);
        Assert.Equal(place.Z + 3.6f, hero.Transform.Position.Z, 0.3f);
    }

    [Fact]
    public void After_a_screen_he_wakes_also_when_nobody_steers_him()
    {
        var hero = HeroGround.Enter();
        HeroGround.Steer(north);
        TestInput.Wait(0.5);
        ST.UIManager.PlayerDisabledByUiExternal = true;
        TestInput.Wait(0.1);
        HeroGround.Steer(default);
        TestInput.Wait(0.5);
        ST.UIManager.PlayerDisabledByUiExternal = false;
        TestInput.Wait(0.1);
        Assert.Equal((false, 1), (hero.rb.IsKinematic, hero.animator.animatorComponent!.Speed));
    }

    [Fact]
    public void Over_an_abyss_he_holds_on_to_a_wall_though_nobody_steers_him()
    {
        var hero = HeroGround.Enter(new(70, 0, 2));
        HeroGround.Steer(south);
        TestInput.WaitUntil(() => hero.currentState == hero.Jumping, 1);
        TestInput.Wait(0.2);
        HeroGround.Steer(default);
        TestInput.Wait(2);
        Assert.Equal((false, 5), (hero.isDead, MathF.Round(hero.Transform.Position.Y)));
    }

    [Fact]
    public void Who_climbs_aslant_beside_a_corner_comes_out_on_the_wall()
    {
        var hero = HeroGround.Enter(new(70.8f, 0, 2));
        HeroGround.Steer(new(-0.8f, -1));
        TestInput.WaitUntil(() => hero.Transform.Position.Y > 4.4f && hero.currentState != hero.Climbing, 4);
        HeroGround.Steer(default);
        TestInput.Wait(1.2);
        Assert.Equal(5, hero.Transform.Position.Y, 0.1f);
    }

    /// <summary>Wherever he is at that moment: before the edge, on it, or in his leap.</summary>
    [Theory]
    [InlineData(60, 0)]
    [InlineData(15, 0)]
    [InlineData(60, 1)]
    [InlineData(15, 1)]
    public void Who_lets_go_or_turns_at_a_deadly_edge_does_not_fall_at_any_frame_rate(int frames, float aside)
    {
        var hero = HeroGround.Enter();
        TestInput.FrameLength = 1.0 / frames;
        try
        {
            for (float start = 2; start < 3; start += 0.1f)
            {
                hero.rb.Position = new(70, 0, start);
                HeroGround.Steer(south);
                TestInput.Wait(0.4);
                HeroGround.Steer(new(aside, 0));
                TestInput.Wait(2.5);
                Assert.False(hero.isDead, $"He fell who began to run {start:0.0} before it.");
            }
        }
        finally
        {
            TestInput.FrameLength = 1.0 / 60;
        }
    }

    /// <summary>The land behind the gap is five steps long, and he rolls four.</summary>
    [Theory]
    [InlineData(6)]
    [InlineData(60)]
    public void Who_lets_go_in_a_leap_does_not_roll_off_the_other_side(int speed)
    {
        var hero = HeroGround.Enter();
        hero.stats.SetStat(Stat.MovementSpeed, speed);
        for (double held = 0.9; held < 1.7; held += 0.2)
        {
            hero.rb.Position = new(70, 0, 4);
            HeroGround.Steer(north);
            TestInput.Wait(held);
            HeroGround.Steer(default);
            TestInput.Wait(2.5);
            Assert.False(hero.isDead, $"He fell who let go after {held:0.0} seconds.");
            Assert.True(hero.Transform.Position.Z > 15, "He has not leapt.");
        }
    }

    [Fact]
    public void Who_lets_go_in_a_roll_does_not_roll_into_a_gap_that_he_could_leap_over()
    {
        var hero = HeroGround.Enter();
        AddStone(new(70, -4, 28), 8);
        hero.stats.SetStat(Stat.MovementSpeed, 30);
        hero.rb.Position = new(70, 0, 4);
        HeroGround.Steer(north);
        TestInput.WaitUntil(() => hero.currentState == hero.Rolling, 3);
        TestInput.Wait(0.2);
        HeroGround.Steer(default);
        TestInput.Wait(2);
        Assert.False(hero.isDead);
        Assert.InRange(hero.Transform.Position.Z, 15, 20);
    }

    [Fact]
    public void Over_a_deadly_gap_he_leaps_also_where_there_is_land_beside_him()
    {
        var hero = HeroGround.Enter(new(70, 0, 4));
        AddStone(new(71.5f, -4, 10), 2);
        HeroGround.Steer(north);
        TestInput.Wait(1.9);
        Assert.Equal(18, hero.Transform.Position.Z, 1f);
    }

    [Fact]
    public void Who_is_steered_over_a_corner_between_two_abysses_does_not_shake()
    {
        var hero = HeroGround.Enter();
        AddStone(new(64, -4, 10), 4);
        for (float start = 67; start < 69; start += 0.2f)
        {
            hero.rb.Position = new(start, 0, 6.2f);
            HeroGround.Steer(new(-1, 1));
            int stepsBack = 0;
            for (int i = 0; i < 60; i++)
            {
                var place = hero.Transform.Position;
                TestInput.Step();
                stepsBack += hero.Transform.Position.Z < place.Z - 0.02f ? 1 : 0;
            }
            Assert.True(stepsBack < 3, $"From {start:0.0} he stepped back {stepsBack} times.");
            HeroGround.Steer(default);
            TestInput.Wait(0.1);
        }
    }

    [Fact]
    public void Who_lets_go_while_he_runs_with_his_soles_on_an_edge_steps_back_onto_it()
    {
        var hero = HeroGround.Enter(new(73.9f, 0, 1));
        AddStone(new(76, -4, 12), 4);
        HeroGround.Steer(new(0.05f, 1));
        TestInput.WaitUntil(() => hero.Transform.Position.Z > 5.7f, 2);
        HeroGround.Steer(default);
        TestInput.Wait(0.5);
        Assert.InRange(hero.Transform.Position.X, 73, 74.05f);
    }

    private static void AddStone(Vector3 place, float width) => Templates.Get("TestStone")!.Instantiate(place).Transform.LocalScale = new(width, 4, 4);

    [Fact]
    public void Who_stands_on_boards_that_give_way_falls_with_them()
    {
        var hero = HeroGround.Enter(new(71, 0, 4));
        Templates.Get("LooseBoards")!.Instantiate(new Vector3(75.25f, 0, 4));
        HeroGround.Steer(new(1, 0));
        TestInput.Wait(0.5);
        HeroGround.Steer(default);
        TestInput.WaitUntil(() => hero.isDead, 4);
    }

    [Fact]
    public void Locked_skills_are_told_or_deadly()
    {
        var hero = HeroGround.Enter(new(-3, 0, 15.5f));
        var world = ST.SaveManager.playerWorldData;
        world.climbUnlocked = world.swimUnlocked = false;
        HeroGround.Steer(north);
        TestInput.Wait(1);
        Assert.True(hero.notificationActive);
        Assert.Equal(0, hero.Transform.Position.Y, 0.1f);

        // He stops where it gets deep; who pushes on, drowns.
        hero.rb.Position = new(24, 0, -9);
        hero.notificationActive = false;
        HeroGround.Steer(south);
        TestInput.Wait(2.5);
        Assert.Equal((true, false), (hero.notificationActive, hero.isDead));
        TestInput.WaitUntil(() => hero.isDead, 8);
    }

    [Fact]
    public void Nobody_slides_off_a_boulder_into_water_in_which_he_cannot_swim()
    {
        var hero = HeroGround.Enter();
        ST.SaveManager.playerWorldData.swimUnlocked = false;
        hero.rb.Position = new(32.27f, -1.25f, -25);
        var boulder = SceneObject.Create("Boulder");
        (boulder.Layer, boulder.Transform.Position) = (Layer.Obstacle, new(33.4f, 0, -22));
        var shape = boulder.Add<CapsuleCollider>();
        (shape.Radius, shape.Height) = (0.8f, 5);
        TestInput.Wait(0.1);
        HeroGround.Steer(north);
        TestInput.Wait(2);
        Assert.False(hero.isDead);
    }

    [Fact]
    public void Whoever_stands_deeper_than_he_would_wade_is_not_held_there()
    {
        var hero = HeroGround.Enter();
        ST.SaveManager.playerWorldData.swimUnlocked = false;
        Physics.RayCast(new(24, 9, -22), -Vector3.UnitY, out var pond, mask: LayerMask.Of(Layer.Water));
        var bed = SceneObject.Create("Bed");
        (bed.Layer, bed.Transform.Position) = (Layer.Ground, pond.Point - Vector3.UnitY);
        bed.Add<BoxCollider>().Size = new(12, 0, 12);
        hero.rb.Position = bed.Transform.Position;
        TestInput.Wait(0.1);
        HeroGround.Steer(north);
        TestInput.Wait(0.5);
        Assert.InRange(hero.Transform.Position.Z, -21, 0);
    }
}
