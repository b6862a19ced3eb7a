using System.Numerics;

namespace Game.Tests;

public class MovementTests
{
    private static readonly Vector2 north = new(0, 1);
    private static readonly Vector2 south = new(0, -1);

    private static Vector2 freeGround => Screen.Size * new Vector2(0.3f, 0.6f);

    /// <summary>Description, start, direction, number of seconds, expected states on the way, and expected end position.</summary>
    public static TheoryData<string, Vector3, Vector2, double, string, Vector3> Routes => new()
    {
        { "plain ground", new(0, 0, 0), north, 1, "Running", new(0, 0, 7.2f) },
        { "stairs", new(-8, 0, 5), north, 1.2, "Running", new(-8, 1.6f, 13.7f) },
        { "down the stairs", new(-8, 1.6f, 13), south, 1, "Running", new(-8, 0, 5.8f) },
        { "a slope of 35 degrees", new(14, 0, 8), north, 1, "Running", new(14, 3, 15.2f) },
        { "a slope of 60 degrees is a wall", new(22, 0, 8), north, 1, "Running", new(22, 0, 9.75f) },
        { "a wall", new(3, 0, -4), new(1, 0), 1, "Running", new(5.35f, 0, -4) },
        { "along a wall", new(3, 0, -6), new(1, 1), 0.8, "Running", new(5.35f, 0, -2) },
        { "a drop of 1.6 units", new(-8, 1.6f, 15), north, 1, "Running", new(-8, 0, 22.2f) },
        { "a ledge", new(-3, 0, 15.5f), north, 0.95, "Running Climbing Running", new(-3, 1.3f, 20) },
        { "a high wall", new(-3, 2.6f, 24.5f), north, 1.35, "Running Climbing Running", new(-3, 6, 28.6f) },
        { "off a terrace of 2 units", new(10, 2, 18), north, 1.6, "Running Jumping Running", new(10, 0, 29.6f) },
        { "off a tower", new(-3, 6, 28), north, 2.9, "Running Jumping Rolling Running", new(-3, 0, 49) },
        { "over a deadly gap", new(70, 0, 4), north, 1.9, "Running Jumping Rolling", new(70, 0, 17.5f) },
        { "to a deadly edge", new(70, 0, 17), north, 1.5, "Running", new(70, 0, 19.4f) },
        { "down to a small island", new(90, 8, 5), north, 3, "Running Jumping Rolling Running", new(90, 0, 13.4f) },
        { "along a deadly edge to its corner", new(67, 0, 17), new(0.6f, 1), 2, "Running", new(73.4f, 0, 19.4f) },
        { "through the pond", new(24, 0, -9), south, 5, "Running Swimming Running", new(24, 0, -41.3f) },
        { "down the rope", new(-3, 6, 27), new(-0.55f, 1), 2.5, "Running RopeSliding", new(-28, 2.3f, 35.6f) },
        { "in the cart", new(0, 0, -12), new(-1, 0), 6.8, "Running RailCarting Running", new(-19.8f, 0, 2) },
    };

    [Theory]
    [MemberData(nameof(Routes))]
    public void Hero_takes_the_expected_route(string description, Vector3 from, Vector2 direction, double seconds, string states, Vector3 to)
    {
        var hero = HeroGround.Enter(from);
        List<string> visited = [];
        hero.OnStateChange += (_, state) => visited.Add(NameOf(hero, state));
        HeroGround.Steer(direction);
        TestInput.Wait(seconds);

        string actualStates = string.Join(' ', visited.Where(s => s != "Standing"));
        Assert.Equal((description, states), (description, actualStates));
        var error = hero.Transform.Position - to;
        Assert.True(error.Flat().Length() < 0.8f && MathF.Abs(error.Y) < 0.12f, $"{description}: {hero.Transform.Position} instead of {to}");
    }

    [Fact]
    public void Running_hero_plays_the_clips_of_his_jump_and_roll()
    {
        var hero = HeroGround.Enter(new(-3, 6, 28));
        HeroGround.Steer(north);
        TestInput.WaitUntil(() => hero.currentState == hero.Jumping, 1);
        Assert.Equal("JumpHigh", hero.charTypeReferences.animatorComponent.CurrentState().Name);
        TestInput.WaitUntil(() => hero.currentState == hero.Rolling, 3);
        Assert.Equal("Roll", hero.charTypeReferences.animatorComponent.CurrentState().Name);
    }

    [Fact]
    public void Swimming_hero_stays_in_the_water_until_he_can_stand()
    {
        var hero = HeroGround.Enter(new(24, 0, -9));
        var hips = hero.GetInChildren<Skeleton>()!.SocketOf("Hips")!.Transform;
        HeroGround.Steer(south);
        TestInput.WaitUntil(() => hero.Transform.Position.Z < -25 && hero.activeWaterSurface - hero.Transform.Position.Y < 1.15f, 6);
        Assert.Equal(hero.Swimming, hero.currentState);
        Assert.InRange(hips.Position.Y - hero.activeWaterSurface, -0.5f, -0.2f);
    }

    [Fact]
    public void Swimming_hero_walks_up_a_steep_bank_as_soon_as_he_can_stand()
    {
        var hero = HeroGround.Enter(new(24, -2.2f, -22));
        TestInput.WaitUntil(() => hero.currentState == hero.Swimming, 1);
        HeroGround.Steer(south);
        TestInput.WaitUntil(() => hero.currentState != hero.Swimming, 4);
        Assert.InRange(hero.activeWaterSurface - hero.Transform.Position.Y, 0.8f, 1.1f);
    }

    /// <summary>The hero must not slowly rise until he falls off.</summary>
    [Fact]
    public void Hero_can_stand_on_an_edge()
    {
        var hero = HeroGround.Enter(new(10, 2, 16));
        hero.rb.Position = new(8.35f, 2, 16);
        TestInput.Wait(12);
        Assert.Equal(2, hero.Transform.Position.Y, 0.05f);
    }

    [Fact]
    public void Shadow_follows_the_hero_out_of_the_water()
    {
        var hero = HeroGround.Enter(new(24, -2.2f, -22));
        TestInput.WaitUntil(() => hero.currentState == hero.Swimming, 1);
        HeroGround.Steer(south);
        TestInput.Wait(3);
        Assert.Same(hero.Transform, hero.shadowParent!.Parent);
    }

    private static string NameOf(PlayerController hero, PlayerState state) =>
        state == hero.Standing ? "Standing" : state == hero.Running ? "Running" : state == hero.Jumping ? "Jumping" : state == hero.Climbing ? "Climbing"
        : state == hero.Rolling ? "Rolling" : state == hero.Swimming ? "Swimming" : state == hero.RopeSliding ? "RopeSliding" : "RailCarting";

    [Theory]
    [InlineData(-3, 6, 27, -0.55f, 1, 1.5, "RopeSliding")]
    [InlineData(0, 0, -12, -1, 0, 2, "RailCarting")]
    [InlineData(-3, 2.6f, 24.5f, 0, 1, 0.45, "Climbing")]
    public void Teleport_ends_climbing_and_riding(float x, float y, float z, float directionX, float directionZ, double seconds, string expectedState)
    {
        var hero = HeroGround.Enter(new(x, y, z));
        HeroGround.Steer(new(directionX, directionZ));
        TestInput.Wait(seconds);
        Assert.Equal(expectedState, NameOf(hero, hero.currentState));
        HeroGround.Steer(default);
        hero.Teleport(new(4, 0, -8), isWithLoading: false);
        TestInput.Wait(2.5);
        Assert.Equal((hero.Standing, false), (hero.currentState, hero.rb.IsKinematic));
        Assert.Equal(0, Vector3.Distance(new(4, 0, -8), hero.Transform.Position), 0.1f);
    }

    [Theory]
    [InlineData(-3, 6, 27, -0.55f, 1, 1.5)]
    [InlineData(0, 0, -12, -1, 0, 2)]
    public void Hero_restarts_where_he_got_on_if_the_game_ended_during_a_ride(float x, float y, float z, float directionX, float directionZ, double seconds)
    {
        var hero = HeroGround.Enter(new(x, y, z));
        HeroGround.Steer(new(directionX, directionZ));
        TestInput.WaitUntil(() => hero.IsCarried);
        var start = hero.Transform.Position;
        TestInput.Wait(seconds);
        Assert.True(hero.IsCarried);
        ST.SaveManager.UpdatePlayerLastPositionKnown();
        Assert.Equal(0, Vector3.Distance(start, ST.GameplayManager.GetValidPlayerSpawnPosition()), 2f);
    }

    [Fact]
    public void Hero_starts_and_stops_immediately_and_runs_at_constant_speed()
    {
        var hero = HeroGround.Enter();
        // The diagonal of the joystick is the z axis of the world.
        TestInput.HoldStick(new(1, 1));
        for (int i = 0; i < 3; i++)
            TestInput.Step();
        var position = hero.Transform.Position;
        Assert.True(position.Z > 0.01f, "The hero hasn't started to run after three frames.");
        for (int i = 0; i < 60; i++)
        {
            // A click must not interrupt his run.
            if (i == 20)
                TestInput.Press(freeGround);
            else if (i == 40)
                TestInput.Release(freeGround);
            TestInput.Step();
            var step = hero.Transform.Position - position;
            position = hero.Transform.Position;
            Assert.Equal(hero.MovementSpeed() / 60, step.Z, 0.005f);
            Assert.Equal(0, MathF.Abs(step.X) + MathF.Abs(step.Y), 0.002f);
        }
        TestInput.HoldStick(default);
        for (int i = 0; i < 3; i++)
            TestInput.Step();
        position = hero.Transform.Position;
        TestInput.Wait(0.5);
        Assert.Equal(0, Vector3.Distance(position, hero.Transform.Position), 0.002f);
        Assert.Equal(hero.Standing, hero.currentState);
    }

    [Fact]
    public void Click_on_the_ground_neither_moves_nor_turns_the_hero()
    {
        var hero = HeroGround.Enter(new(10, 2, 18));
        // The hero stands on the corner of a terrace, with his toes beyond the edge.
        Vector3 corner = new(8.3f, 2, 19.7f);
        hero.rb.Position = corner;
        TestInput.Press(freeGround);
        TestInput.Wait(0.5);
        Assert.Equal(0, Vector3.Distance(corner, hero.Transform.Position), 0.1f);
        TestInput.Release(freeGround);

        // The hero jumps over a gap.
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
    public void Hero_who_jumps_into_the_ring_of_a_cart_rides_it(float height)
    {
        var hero = HeroGround.Enter(new(-4, 2.5f, -12));
        hero.activeJumpHeight = height;
        hero.activeJumpDirection = default;
        hero.SwitchState(hero.Jumping);
        TestInput.WaitUntil(() => hero.currentState == hero.RailCarting, 3);
    }

    [Fact]
    public void Hero_who_dies_in_a_tilted_cart_is_not_tilted_afterward()
    {
        var hero = HeroGround.Enter(new(-3.1f, 0, -12));
        TestInput.WaitUntil(() => hero.currentState == hero.RailCarting, 3);
        hero.activeCartRail!.cartRailController.movingCart.Rotation = Rotations.FromEuler(25, 40, 0);
        hero.Die();
        TestInput.Wait(0.2);
        Assert.Equal(1, hero.Transform.Up.Y, 0.001f);
    }

    /// <summary>If the game was ended during a ride, the hero starts here. If he didn't ride on, he could run past the ring into the abyss.</summary>
    [Theory]
    [InlineData(-4, 6, 28.8f)]
    [InlineData(-3.1f, 0, -12)]
    public void Hero_who_lands_in_the_ring_of_a_rope_or_cart_rides_it(float x, float y, float z)
    {
        var hero = HeroGround.Enter();
        hero.Run(hero.HeroicLanding());
        hero.rb.Position = new(x, y, z);
        TestInput.WaitUntil(() => hero.IsCarried, 3);
    }

    [Fact]
    public void Hero_does_not_slide_down_a_slope()
    {
        var hero = HeroGround.Enter(new(14, 1.5f, 12.1f));
        TestInput.Wait(0.5);
        var position = hero.Transform.Position;
        TestInput.Wait(2);
        Assert.InRange(position.Y, 1, 2);
        Assert.Equal(0, Vector3.Distance(position, hero.Transform.Position), 0.02f);
    }

    [Fact]
    public void Moving_floor_carries_the_hero()
    {
        var hero = HeroGround.Enter();
        var floor = Templates.Get("TestStone")!.Instantiate(Vector3.Zero).Transform;
        floor.LocalScale = new(4, 0.5f, 4);
        hero.rb.Position = new(0, 0.6f, 0);
        TestInput.Wait(0.3);
        foreach (var position in (ReadOnlySpan<Vector3>)[new(6, 2, 0), new(0, 0, 3)])
        {
            floor.TweenPosition(position, 2);
            TestInput.Wait(2.2);
            Assert.Equal(0, Vector3.Distance(position + Vector3.UnitY * 0.5f, hero.Transform.Position), 0.02f);
        }
    }

    [Fact]
    public void Hero_faces_a_nearby_enemy_while_he_runs()
    {
        var hero = HeroGround.Enter();
        hero.targeter.targetDistance = 400;
        var enemy = TestGame.AddEnemy(new(-8, 0, 2));
        TestInput.Wait(0.2);
        HeroGround.Steer(north);
        TestInput.Wait(0.3);
        var body = hero.charTypeReferences.animatorComponent;
        Assert.Equal(270, hero.Transform.EulerAngles.Y, 12f);
        Assert.True(body.GetFloat("X") > 0.9f && MathF.Abs(body.GetFloat("Z")) < 0.4f, $"{body.GetFloat("X")} {body.GetFloat("Z")}");
        HeroGround.Steer(new(1, 0));
        TestInput.Wait(0.3);
        Assert.Equal("RunningBack", body.CurrentState().Name);

        enemy.Object.DestroyNow();
        TestInput.Wait(0.3);
        Assert.Equal((0, 1, "Running"), (body.GetFloat("X"), body.GetFloat("Z"), body.CurrentState().Name));
    }

    [Theory]
    [InlineData(60)]
    [InlineData(30)]
    public void Launcher_throws_the_hero_equally_high_at_any_frame_rate(int framesPerSecond)
    {
        var hero = HeroGround.Enter(new(-8, 0, -8));
        TestInput.FrameLength = 1.0 / framesPerSecond;
        try
        {
            HeroGround.Steer(new(-1, 0));
            TestInput.WaitUntil(() => hero.launchedInAir, 2);
            HeroGround.Steer(default);
            float maxHeight = 0;
            for (double end = Time.Now + 3; Time.Now < end; maxHeight = MathF.Max(maxHeight, hero.Transform.Position.Y))
                TestInput.Step();
            Assert.Equal(50, maxHeight, 1.5f);
        }
        finally
        {
            TestInput.FrameLength = 1.0 / 60;
        }
    }

    [Fact]
    public void Open_window_pauses_the_running_hero()
    {
        var hero = HeroGround.Enter();
        HeroGround.Steer(north);
        TestInput.Wait(0.5);
        ST.UIManager.PlayerDisabledByUiExternal = true;
        TestInput.Wait(0.1);
        var position = hero.Transform.Position;
        TestInput.Wait(0.5);
        Assert.Equal((position, true, 0), (hero.Transform.Position, hero.rb.IsKinematic, hero.animator.animatorComponent!.Speed));

        ST.UIManager.PlayerDisabledByUiExternal = false;
        TestInput.Wait(0.5);
        Assert.False(hero.rb.IsKinematic);
        Assert.Equal(position.Z + 3.6f, hero.Transform.Position.Z, 0.3f);
    }

    [Fact]
    public void Hero_is_released_after_a_window_closes_even_if_not_steered()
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
    public void Hero_above_an_abyss_climbs_a_wall_even_if_not_steered()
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
    public void Hero_who_climbs_diagonally_near_a_corner_reaches_the_top()
    {
        var hero = HeroGround.Enter(new(70.8f, 0, 2));
        HeroGround.Steer(new(-0.8f, -1));
        TestInput.WaitUntil(() => hero.Transform.Position.Y > 4.4f && hero.currentState != hero.Climbing, 4);
        HeroGround.Steer(default);
        TestInput.Wait(1.2);
        Assert.Equal(5, hero.Transform.Position.Y, 0.1f);
    }

    /// <summary>Depending on the start position, the hero stops before the edge, on it, or during his jump.</summary>
    [Theory]
    [InlineData(60, 0)]
    [InlineData(15, 0)]
    [InlineData(60, 1)]
    [InlineData(15, 1)]
    public void Hero_who_stops_or_turns_at_a_deadly_edge_does_not_fall(int framesPerSecond, float sideways)
    {
        var hero = HeroGround.Enter();
        TestInput.FrameLength = 1.0 / framesPerSecond;
        try
        {
            for (float start = 2; start < 3; start += 0.1f)
            {
                hero.rb.Position = new(70, 0, start);
                HeroGround.Steer(south);
                TestInput.Wait(0.4);
                HeroGround.Steer(new(sideways, 0));
                TestInput.Wait(2.5);
                Assert.False(hero.isDead, $"The hero fell after starting at z = {start:0.0}.");
            }
        }
        finally
        {
            TestInput.FrameLength = 1.0 / 60;
        }
    }

    /// <summary>The ground behind the gap is 5 units long, and a roll covers 4 of them.</summary>
    [Theory]
    [InlineData(6)]
    [InlineData(60)]
    public void Hero_who_lands_without_being_steered_does_not_roll_off_the_far_side(int speed)
    {
        var hero = HeroGround.Enter();
        hero.stats.SetStat(Stat.MovementSpeed, speed);
        for (double steeredSeconds = 0.9; steeredSeconds < 1.7; steeredSeconds += 0.2)
        {
            hero.rb.Position = new(70, 0, 4);
            HeroGround.Steer(north);
            TestInput.Wait(steeredSeconds);
            HeroGround.Steer(default);
            TestInput.Wait(2.5);
            Assert.False(hero.isDead, $"The hero fell after being steered for {steeredSeconds:0.0} seconds.");
            Assert.True(hero.Transform.Position.Z > 15, "The hero hasn't jumped.");
        }
    }

    [Fact]
    public void Hero_who_rolls_without_being_steered_does_not_roll_into_a_gap()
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
    public void Hero_jumps_over_a_deadly_gap_even_if_there_is_ground_next_to_it()
    {
        var hero = HeroGround.Enter(new(70, 0, 4));
        AddStone(new(71.5f, -4, 10), 2);
        HeroGround.Steer(north);
        TestInput.Wait(1.9);
        Assert.Equal(18, hero.Transform.Position.Z, 1f);
    }

    [Fact]
    public void Hero_steered_over_a_corner_between_two_abysses_does_not_jitter()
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
                var position = hero.Transform.Position;
                TestInput.Step();
                stepsBack += hero.Transform.Position.Z < position.Z - 0.02f ? 1 : 0;
            }
            Assert.True(stepsBack < 3, $"Starting at x = {start:0.0}, the hero moved back {stepsBack} times.");
            HeroGround.Steer(default);
            TestInput.Wait(0.1);
        }
    }

    [Fact]
    public void Hero_who_stops_partly_beyond_an_edge_steps_back_onto_it()
    {
        var hero = HeroGround.Enter(new(73.9f, 0, 1));
        AddStone(new(76, -4, 12), 4);
        HeroGround.Steer(new(0.05f, 1));
        TestInput.WaitUntil(() => hero.Transform.Position.Z > 5.7f, 2);
        HeroGround.Steer(default);
        TestInput.Wait(0.5);
        Assert.InRange(hero.Transform.Position.X, 73, 74.05f);
    }

    /// <summary>The wall consists of two blocks. His feet touch the seam between them, which is as high as the ground.</summary>
    [Fact]
    public void Hero_who_cannot_climb_does_not_slide_along_a_wall_into_an_abyss()
    {
        var hero = HeroGround.Enter(new(71, 0, 5));
        ST.SaveManager.playerWorldData.climbUnlocked = false;
        foreach (float height in (float[])[-4, 0])
            Templates.Get("TestClimb")!.Instantiate(new Vector3(74, height, 10)).Transform.LocalScale = new(8, 4, 4);
        HeroGround.Steer(new(1, 1));
        TestInput.Wait(2);
        Assert.InRange(hero.Transform.Position.X, 73, 74);
    }

    private static void AddStone(Vector3 position, float width) => Templates.Get("TestStone")!.Instantiate(position).Transform.LocalScale = new(width, 4, 4);

    [Fact]
    public void Hero_falls_with_boards_that_give_way()
    {
        var hero = HeroGround.Enter(new(71, 0, 4));
        Templates.Get("LooseBoards")!.Instantiate(new Vector3(75.25f, 0, 4));
        HeroGround.Steer(new(1, 0));
        TestInput.Wait(0.5);
        HeroGround.Steer(default);
        TestInput.WaitUntil(() => hero.isDead, 4);
    }

    [Fact]
    public void Locked_skills_show_a_notification_and_deep_water_is_deadly()
    {
        var hero = HeroGround.Enter(new(-3, 0, 15.5f));
        var world = ST.SaveManager.playerWorldData;
        world.climbUnlocked = world.swimUnlocked = false;
        HeroGround.Steer(north);
        TestInput.Wait(1);
        Assert.True(hero.notificationActive);
        Assert.Equal(0, hero.Transform.Position.Y, 0.1f);

        // The hero stops where the water gets deep. He drowns if the player keeps steering him into it.
        hero.rb.Position = new(24, 0, -9);
        hero.notificationActive = false;
        HeroGround.Steer(south);
        TestInput.Wait(2.5);
        Assert.Equal((true, false), (hero.notificationActive, hero.isDead));
        TestInput.WaitUntil(() => hero.isDead, 8);
    }

    [Fact]
    public void Hero_who_cannot_swim_does_not_slide_off_a_boulder_into_deep_water()
    {
        var hero = HeroGround.Enter();
        ST.SaveManager.playerWorldData.swimUnlocked = false;
        hero.rb.Position = new(32.27f, -1.25f, -25);
        var boulder = SceneObject.Create("Boulder");
        boulder.Layer = Layer.Obstacle;
        boulder.Transform.Position = new(33.4f, 0, -22);
        var boulderCollider = boulder.Add<CapsuleCollider>();
        boulderCollider.Radius = 0.8f;
        boulderCollider.Height = 5;
        TestInput.Wait(0.1);
        HeroGround.Steer(north);
        TestInput.Wait(2);
        Assert.False(hero.isDead);
    }

    [Fact]
    public void Hero_who_cannot_swim_can_walk_out_of_deep_water()
    {
        var hero = HeroGround.Enter();
        ST.SaveManager.playerWorldData.swimUnlocked = false;
        Physics.RayCast(new(24, 9, -22), -Vector3.UnitY, out var pond, mask: LayerMask.Of(Layer.Water));
        var bed = SceneObject.Create("Bed");
        bed.Layer = Layer.Ground;
        bed.Transform.Position = pond.Point - Vector3.UnitY;
        bed.Add<BoxCollider>().Size = new(12, 0, 12);
        hero.rb.Position = bed.Transform.Position;
        TestInput.Wait(0.1);
        HeroGround.Steer(north);
        TestInput.Wait(0.5);
        Assert.InRange(hero.Transform.Position.Z, -21, 0);
    }
}
