using System.Numerics;

namespace Game.Tests;

public class RouteMapTests
{
    /// <summary>Two areas with a gap in between, and a bridge near its upper end.</summary>
    private static readonly string[] land =
    [
        "....................",
        "........====........",
        "........    ........",
        "........    ........",
        "........    ........",
        "........    ........",
        "........    ........",
        "........    ........",
        "........    ........",
        "........    ........",
    ];

    private readonly RouteMap map = new(CreateImage(land, 4), default);

    [Theory]
    [InlineData(4, 4, 150, 4, 60, 70)]
    [InlineData(4, 38, 60, 38, 60, 38)]
    [InlineData(62, 72, 150, 4, 102, 72)]
    [InlineData(4, 4, 12, 8, 12, 8)]
    public void Arrow_leads_over_the_bridge(float x, float z, float toX, float toZ, float nearX, float nearZ)
    {
        Vector3 hero = new(x, 0, z), goal = new(toX, 0, toZ);
        WaitForPath(map, hero, goal);
        var heading = map.Toward(hero, goal);
        Assert.True(Vector3.Distance(heading, new(nearX, 0, nearZ)) < 14, $"The arrow leads to {heading:N0}.");
    }

    [Fact]
    public void Arrow_keeps_its_direction_while_its_goal_moves_a_little()
    {
        Vector3 hero = new(4, 0, 4), goal = new(150, 0, 4);
        WaitForPath(map, hero, goal);
        var heading = map.Toward(hero, goal);
        for (int step = 0; step < 8; step++)
            Assert.Equal(heading, map.Toward(hero, goal += new Vector3(0, 0, 2)));
    }

    [Fact]
    public void Arrow_leads_around_a_gate_until_it_is_lowered()
    {
        TestGame.Start();
        var gate = SceneObject.Create("Gate").Transform;
        gate.SetPose(new(44, 0, 28), Rotations.Yaw(90));
        gate.Object.Add<LeverGate>();
        GameLoop.Step(0.1);
        var ring = new RouteMap(CreateImage(["...........", "..... .....", "..... .....", "..........."], 4), default);
        Vector3 hero = new(20, 0, 28), goal = new(70, 0, 28);
        WaitForPath(ring, hero, goal);
        Assert.True(ring.Toward(hero, goal).Z < 12);
        gate.Position -= new Vector3(0, 4.7f, 0);
        GameLoop.Step(0.1);
        Assert.Equal(goal, ring.Toward(hero, goal));
    }

    /// <summary>
    /// The lamp is at the railing of a bridge, in a square that belongs neither to the bridge nor to the ground below it. The hero is on the ground next to the
    /// bridge, below the bridge, and right below the lamp.
    /// </summary>
    [Theory]
    [InlineData(9, 1)]
    [InlineData(9, 7)]
    [InlineData(20, 1)]
    public void Arrow_to_an_object_on_a_bridge_does_not_lead_below_it(float x, float z)
    {
        TestGame.Start();
        AddBox(Layer.Ground, new(30, -1, 2), new(60, 2, 4));
        AddBox(Layer.Ground, new(30, 8, 7), new(60, 2, 2));
        GameLoop.Step(0.1);
        var wayMap = new RouteMap(CreateImage([new('.', 30), new string(' ', 29) + '.', new('.', 30), new('.', 30)], 1), default);
        Vector3 hero = new(x, 0, z), lamp = new(21, 9, 5.8f);
        WaitForPath(wayMap, hero, lamp);
        Assert.True(wayMap.Toward(hero, lamp).X > 50);
    }

    /// <summary>The way around is much longer than the direct one. The hero can jump over a low obstacle, but not over a wall.</summary>
    [Theory]
    [InlineData(false, 4)]
    [InlineData(true, 100)]
    public void Arrow_leads_around_a_wall_even_if_the_way_is_long(bool isWall, float expectedZ)
    {
        TestGame.Start();
        AddBox(Layer.Obstacle, new(36, 0, 50), new(2, isWall ? 20 : 2, 100));
        GameLoop.Step(0.1);
        var wayMap = new RouteMap(CreateImage([".........", .. Enumerable.Repeat(".... ....", 13)], 4), default);
        Vector3 hero = new(28, 0, 4), goal = new(48, 0, 4), slope = hero + new Vector3(0, 6, 4);
        WaitForPath(wayMap, hero, goal);
        Assert.Equal(goal, wayMap.Toward(slope, goal));
        Assert.InRange(wayMap.Toward(hero, goal).Z, expectedZ - 1, expectedZ + 12);
        // The arrow must keep its direction when the hero reaches the slope. Otherwise it would lead him back and forth.
        Assert.InRange(wayMap.Toward(slope, goal).Z, expectedZ - 1, expectedZ + 12);
    }

    /// <summary>The hero is between a path and the cliff above it. The goal is on the cliff, and the path leads there in a wide curve.</summary>
    [Fact]
    public void Arrow_leads_a_hero_next_to_a_path_back_to_it_instead_of_up_the_cliff()
    {
        TestGame.Start();
        AddBox(Layer.Ground, new(30, -1, 10), new(60, 2, 20));
        AddBox(Layer.Ground, new(30, 4, 14), new(60, 8, 12));
        GameLoop.Step(0.1);
        string path = new('.', 30), cliff = new string(' ', 29) + '.';
        var wayMap = new RouteMap(CreateImage([path, path, path, cliff, cliff, path, path], 1), default);
        Vector3 hero = new(20, 0, 7), goal = new(40, 8, 13);
        WaitForPath(wayMap, hero, goal);
        Assert.InRange(wayMap.Toward(hero, goal).Z, 0, 6);
    }

    /// <summary>The goal is below the bridge, and the path leads there in a wide curve.</summary>
    [Fact]
    public void Arrow_leads_a_hero_at_the_end_of_a_broken_bridge_down_instead_of_back_onto_it()
    {
        TestGame.Start();
        AddBox(Layer.Ground, new(30, -1, 10), new(60, 2, 20));
        AddBox(Layer.Ground, new(30, 10, 4), new(60, 20, 8));
        GameLoop.Step(0.1);
        string path = new('.', 30), edge = new string(' ', 29) + '.';
        var wayMap = new RouteMap(CreateImage([path, path, path, edge, path, path, path], 1), default);
        Vector3 hero = new(20, 20, 7), goal = new(40, 0, 13);
        WaitForPath(wayMap, hero, goal);
        Assert.Equal(goal, wayMap.Toward(hero, goal));
    }

    /// <summary>They are smaller than the squares of the map: a thin railing, two stones with a gap that is too narrow, a ledge, a house, and a beam at head height.</summary>
    /// <param name="delay">Number of steps that the hero still takes in the old direction when the arrow turns. Players don't react immediately.</param>
    [Theory]
    [InlineData(0)]
    [InlineData(8)]
    public void Arrow_leads_around_small_obstacles(int delay)
    {
        TestGame.Start();
        AddBox(Layer.Ground, new(30, -1, 30), new(60, 2, 60));
        AddBox(Layer.Obstacle, new(31, 1, 16), new(6, 2, 0.3f));
        AddBox(Layer.Obstacle, new(29.4f, 1, 24), new(1, 2, 1));
        AddBox(Layer.Obstacle, new(30.6f, 1, 24), new(1, 2, 1));
        AddBox(Layer.Ground, new(29, 0.3f, 32), new(6, 0.6f, 1));
        AddBox(Layer.Ground, new(31, 2.5f, 39), new(4, 5, 3));
        AddBox(Layer.Obstacle, new(29, 1.7f, 46), new(4, 0.8f, 0.3f));
        GameLoop.Step(0.1);
        var plain = new RouteMap(CreateImage(["."], 30), default);
        Vector3 hero = new(30, 0, 8), goal = new(30, 0, 58);
        var directions = new Queue<Vector3>(Enumerable.Repeat(Vector3.UnitZ, delay));
        for (int step = 0; step < 400 && hero.Z < 50; step++)
        {
            directions.Enqueue((plain.Toward(hero, goal) - hero).Unit());
            var way = directions.Dequeue() * 0.2f;
            // The hero slides along obstacles.
            hero += Array.Find([way, way with { Z = 0 }, way with { X = 0 }], part => IsFree(hero + part));
        }
        Assert.True(hero.Z >= 50, $"The hero is held at {hero:N1}.");

        static bool IsFree(Vector3 hero) => !Physics.CheckSphere(hero + 0.8f * Vector3.UnitY, 0.25f) && !Physics.CheckSphere(hero + 1.4f * Vector3.UnitY, 0.25f);
    }

    [Fact]
    public void Arrow_points_straight_ahead_when_the_hero_has_passed_an_obstacle_on_the_other_side()
    {
        TestGame.Start();
        AddBox(Layer.Ground, new(30, -1, 30), new(60, 2, 60));
        AddBox(Layer.Obstacle, new(31, 1, 14), new(4, 2, 0.3f));
        GameLoop.Step(0.1);
        var plain = new RouteMap(CreateImage(["."], 30), default);
        var goal = new Vector3(30, 0, 58);
        Assert.InRange(plain.Toward(new(30, 0, 12), goal).X, 27, 29);
        Assert.Equal(goal, plain.Toward(new(33.6f, 0, 15), goal));
    }

    /// <summary>Asks for the way to the goal, and waits until a background task has calculated the distances.</summary>
    private static void WaitForPath(RouteMap map, Vector3 hero, Vector3 goal)
    {
        map.Toward(hero, goal);
        SpinWait.SpinUntil(() => map.Knows(goal), 10_000);
    }

    private static void AddBox(Layer layer, Vector3 middle, Vector3 size)
    {
        var box = SceneObject.Create("Box");
        box.Layer = layer;
        box.Transform.Position = middle;
        box.Add<BoxCollider>().Size = size;
    }

    [Fact]
    public void Even_a_small_island_counts_as_cut_off()
    {
        TestGame.Start();
        var wayMap = new RouteMap(CreateImage([.. Enumerable.Repeat(".........  .  ", 14)], 4), default);
        Assert.True(SpinWait.SpinUntil(() => wayMap.IsCutOff(new(20, 0, 50), new(92, 0, 50)), 10_000));
        Assert.False(wayMap.IsCutOff(new(20, 0, 50), new(60, 0, 50)));
    }

    [Fact]
    public void Arrow_leads_from_an_island_to_its_ferry()
    {
        TestGame.Start();
        var ferry = SceneObject.Create("Ferry");
        ferry.Transform.Position = new(28, 0, 4);
        ferry.Add<Ferry>();
        GameLoop.Step(0.1);
        var lake = new RouteMap(CreateImage(["....    ...................."], 4), default);
        Vector3 hero = new(4, 0, 4), goal = new(150, 0, 4);
        WaitForPath(lake, hero, goal);
        Assert.Equal(ferry.Transform.Position, lake.Toward(hero, goal));
        ferry.DestroyNow();
        Assert.Equal(goal, lake.Toward(hero + new Vector3(3, 0, 0), goal));
    }

    /// <summary>The hero survives only seven seconds in ice water, which isn't enough to cross it without a break.</summary>
    [Theory]
    [InlineData(44, 4)]
    [InlineData(15, 12)]
    public void Arrow_through_ice_water_leads_over_an_ice_floe(float x, float z)
    {
        var lake = new RouteMap(CreateImage(["..~~~..~~~..", "..~~~~~~~~.."], 4), default);
        Vector3 hero = new(x, 0, z), goal = new(92, 0, 4);
        for (int i = 0; i < 2; i++)
            WaitForPath(lake, hero, goal);
        var heading = lake.Toward(hero, goal);
        Assert.InRange(heading.X, 40, 56);
        Assert.InRange(heading.Z, 8, 16);
    }

    /// <summary>The hero's square counts as water there, but he is standing on the bridge.</summary>
    [Fact]
    public void Arrow_does_not_lead_into_the_water_from_the_edge_of_a_bridge()
    {
        TestGame.Start();
        AddBox(Layer.Ground, new(18, -0.5f, 3), new(20, 1, 5));
        GameLoop.Step(0.1);
        var lake = new RouteMap(CreateImage(["....~~~~~~~~~~....", "..................", "....~~~~~~~~~~...."], 1), default);
        Vector3 hero = new(17, 0, 5), goal = new(35, 0, 3);
        for (int i = 0; i < 2; i++)
            WaitForPath(lake, hero, goal);
        Assert.Equal(new(17, 0, 3), lake.Toward(hero, goal));
    }

    /// <summary>There is a way back and around through ice water, but the hero is meant to jump.</summary>
    [Fact]
    public void Arrow_leads_straight_across_a_broken_bridge()
    {
        var gorge = new RouteMap(CreateImage(["~~~~~~~~~~~~", "~         ~~", "~....   ...."], 4), default);
        Vector3 hero = new(36, 20, 4), goal = new(68, 0, 4);
        for (int i = 0; i < 2; i++)
            WaitForPath(gorge, hero, goal);
        Assert.Equal(goal, gorge.Toward(hero, goal));
    }

    [Fact]
    public void Arrow_to_a_high_place_first_leads_to_its_door()
    {
        TestGame.Start();
        var door = SceneObject.Create("Door");
        door.Transform.Position = new(44, 0, 50);
        door.Add<WayUp>().end = new(52, 30, 4);
        GameLoop.Step(0.1);
        var wayMap = new RouteMap(CreateImage([.. Enumerable.Repeat(".............", 14)], 4), default);
        Vector3 lamp = new(56, 30, 6);
        Assert.Equal(door.Transform.Position, wayMap.Toward(new(4, 0, 4), lamp));
        Assert.Equal(lamp, wayMap.Toward(new(44, 30, 4), lamp));
        Assert.Equal(new(52, 30, 4), wayMap.Toward(door.Transform.Position, lamp));
    }

    /// <summary>The ferry goes from 28 to 200. It saves time if the hero doesn't have to go back too far.</summary>
    [Theory]
    [InlineData(4, 220, true)]
    [InlineData(36, 220, true)]
    [InlineData(80, 220, false)]
    [InlineData(4, 130, false)]
    public void Arrow_leads_to_a_ride_only_if_it_saves_time(float x, float goalX, bool isByRide)
    {
        TestGame.Start();
        var ferry = AddStart<Ferry>();
        ferry.end.X = 200;
        var plain = new RouteMap(CreateImage([new('.', 30), new('.', 30)], 4), default);
        Vector3 hero = new(x, 0, 4), goal = new(goalX, 0, 4);
        RideStart? fastest = null;
        Assert.True(SpinWait.SpinUntil(
            () => plain.TryFindRide(hero, goal, [ferry], out fastest) && plain.Knows(goal) && plain.Knows(ferry.Transform.Position), 10_000));
        Assert.True(plain.TryFindRide(hero, goal, [ferry], out fastest));
        Assert.Equal(isByRide ? ferry : null, fastest);
        ferry.Object.DestroyNow();
    }

    /// <summary>They would carry the hero away.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Arrow_leads_around_rides_and_portals(bool isPortal)
    {
        TestGame.Start();
        Component ride = isPortal ? AddStart<WorldPortalController>() : AddStart<Ferry>();
        var start = ride.Transform.Position;
        var plain = new RouteMap(CreateImage([new('.', 30), new('.', 30)], 4), default);
        Vector3 hero = new(8, 0, 4), goal = new(60, 0, 4);
        WaitForPath(plain, hero, goal);
        Assert.InRange(plain.Toward(hero, goal).Z, 6, 12);
        Assert.Equal(start, plain.Toward(hero, start));
        ride.Object.DestroyNow();
    }

    private static T AddStart<T>() where T : Component, new()
    {
        var start = SceneObject.Create("Start");
        start.Transform.Position = new(28, 0, 4);
        start.Add<BoxCollider>().IsTrigger = true;
        var component = start.Add<T>();
        GameLoop.Step(0.1);
        return component;
    }

    private sealed class Ferry : RideStart
    {
        public Vector3 end = new(70, 0, 4);

        public override Vector3 End => end;
    }

    /// <summary>Creates the image of a map. Each character stands for <c>size</c> x <c>size</c> squares: ~ is ice water, a space is impassable.</summary>
    private static Texture CreateImage(string[] rows, int size)
    {
        int width = rows[0].Length * size, height = rows.Length * size;
        var image = new Texture(width, height, gray: true);
        for (int y = 0; y < height; y++)
            for (int x = 0; x < width; x++)
                image.Pixels[y * width + x] = (byte)(StepTo(RouteMap.ToRight, At(x, y), At(x + 1, y)) + StepTo(RouteMap.ToAbove, At(x, y), At(x, y + 1)));
        return image;

        char At(int x, int y) => x < width && y < height ? rows[rows.Length - 1 - y / size][x / size] : ' ';

        static int StepTo(byte side, char from, char to) => from == ' ' || to == ' ' ? 0 : from == '~' || to == '~' ? side >> RouteMap.SwimShift : side;
    }
}
