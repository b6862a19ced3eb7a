using System.Numerics;

namespace Game.Tests;

public class WayMapTests
{
    /// <summary>Two lands with a bridge at the upper end of the gap.</summary>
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

    private readonly WayMap map = new(Sheet(land, 4), default);

    [Theory]
    [InlineData(4, 4, 150, 4, 60, 70)]
    [InlineData(4, 38, 60, 38, 60, 38)]
    [InlineData(62, 72, 150, 4, 102, 72)]
    [InlineData(4, 4, 12, 8, 12, 8)]
    public void An_arrow_leads_over_the_bridge(float x, float z, float toX, float toZ, float nearX, float nearZ)
    {
        Vector3 hero = new(x, 0, z), goal = new(toX, 0, toZ);
        map.Toward(hero, goal);
        // Another core counts the way.
        SpinWait.SpinUntil(() => map.Knows(goal), 10_000);
        var heading = map.Toward(hero, goal);
        Assert.True(Vector3.Distance(heading, new(nearX, 0, nearZ)) < 14, $"He is sent to {heading:N0}.");
    }

    [Fact]
    public void It_stays_calm_while_its_goal_runs_about()
    {
        Vector3 hero = new(4, 0, 4), goal = new(150, 0, 4);
        map.Toward(hero, goal);
        SpinWait.SpinUntil(() => map.Knows(goal), 10_000);
        var heading = map.Toward(hero, goal);
        for (int step = 0; step < 8; step++)
            Assert.Equal(heading, map.Toward(hero, goal += new Vector3(0, 0, 2)));
    }

    [Fact]
    public void It_leads_around_a_gate_until_that_is_lowered()
    {
        Playing.Start();
        var gate = SceneObject.Create("Gate").Transform;
        gate.SetPose(new(44, 0, 28), Rotations.Yaw(90));
        gate.Object.Add<LeverGate>();
        GameLoop.Step(0.1);
        var ring = new WayMap(Sheet(["...........", "..... .....", "..... .....", "..........."], 4), default);
        Vector3 hero = new(20, 0, 28), goal = new(70, 0, 28);
        ring.Toward(hero, goal);
        SpinWait.SpinUntil(() => ring.Knows(goal), 10_000);
        Assert.True(ring.Toward(hero, goal).Z < 12);
        gate.Position -= new Vector3(0, 4.7f, 0);
        GameLoop.Step(0.1);
        Assert.Equal(goal, ring.Toward(hero, goal));
    }

    /// <summary>A bridge above a land, and one square beside it that belongs to neither: there the lamp stands at its rail.</summary>
    [Fact]
    public void What_stands_on_a_bridge_is_not_looked_for_below()
    {
        Playing.Start();
        foreach (var (middle, size) in ((Vector3, Vector3)[])[(new(30, -1, 2), new(60, 2, 4)), (new(30, 8, 7), new(60, 2, 2))])
        {
            var ground = SceneObject.Create("Ground");
            (ground.Layer, ground.Transform.Position) = (Layer.Ground, middle);
            ground.Add<BoxCollider>().Size = size;
        }
        GameLoop.Step(0.1);
        var way = new WayMap(Sheet([new('.', 30), new string(' ', 29) + '.', new('.', 30), new('.', 30)], 1), default);
        Vector3 hero = new(9, 0, 1), lamp = new(21, 9, 5.8f);
        way.Toward(hero, lamp);
        SpinWait.SpinUntil(() => way.Knows(lamp), 10_000);
        Assert.True(way.Toward(hero, lamp).X > 50);
    }

    /// <summary>The way around is far longer than the straight one. Over a ditch he would jump.</summary>
    [Theory]
    [InlineData(false, 4)]
    [InlineData(true, 100)]
    public void No_arrow_leads_into_a_wall_because_the_way_around_it_is_long(bool isWall, float headsFor)
    {
        Playing.Start();
        var wall = SceneObject.Create("Wall");
        (wall.Layer, wall.Transform.Position) = (Layer.Obstacle, new(36, 0, 50));
        wall.Add<BoxCollider>().Size = new(2, isWall ? 20 : 2, 100);
        GameLoop.Step(0.1);
        var way = new WayMap(Sheet([".........", .. Enumerable.Repeat(".... ....", 13)], 4), default);
        Vector3 hero = new(28, 0, 4), goal = new(48, 0, 4), slope = hero + new Vector3(0, 6, 4);
        way.Toward(hero, goal);
        SpinWait.SpinUntil(() => way.Knows(goal), 10_000);
        Assert.Equal(goal, way.Toward(slope, goal));
        Assert.InRange(way.Toward(hero, goal).Z, headsFor - 1, headsFor + 12);
        // Else he would run to and fro.
        Assert.InRange(way.Toward(slope, goal).Z, headsFor - 1, headsFor + 12);
    }

    [Fact]
    public void No_way_leads_to_an_islet_however_small()
    {
        Playing.Start();
        var way = new WayMap(Sheet([.. Enumerable.Repeat(".........  .  ", 14)], 4), default);
        Assert.True(SpinWait.SpinUntil(() => way.IsCutOff(new(20, 0, 50), new(92, 0, 50)), 10_000));
        Assert.False(way.IsCutOff(new(20, 0, 50), new(60, 0, 50)));
    }

    [Fact]
    public void Whoever_stands_on_an_island_is_led_to_its_ferry()
    {
        Playing.Start();
        var ferry = SceneObject.Create("Ferry");
        ferry.Transform.Position = new(28, 0, 4);
        ferry.Add<Ferry>();
        GameLoop.Step(0.1);
        var lake = new WayMap(Sheet(["....    ...................."], 4), default);
        Vector3 hero = new(4, 0, 4), goal = new(150, 0, 4);
        lake.Toward(hero, goal);
        SpinWait.SpinUntil(() => lake.Knows(goal), 10_000);
        Assert.Equal(ferry.Transform.Position, lake.Toward(hero, goal));
        ferry.DestroyNow();
        Assert.Equal(goal, lake.Toward(hero + new Vector3(3, 0, 0), goal));
    }

    /// <summary>He has seven seconds there: too few to cross it at once.</summary>
    [Theory]
    [InlineData(44, 4)]
    [InlineData(15, 12)]
    public void Through_ice_water_an_arrow_leads_over_the_floe(float x, float z)
    {
        var lake = new WayMap(Sheet(["..~~~..~~~..", "..~~~~~~~~.."], 4), default);
        Vector3 hero = new(x, 0, z), goal = new(92, 0, 4);
        for (int i = 0; i < 2; i++)
        {
            lake.Toward(hero, goal);
            SpinWait.SpinUntil(() => lake.Knows(goal), 10_000);
        }
        var heading = lake.Toward(hero, goal);
        Assert.InRange(heading.X, 40, 56);
        Assert.InRange(heading.Z, 8, 16);
    }

    /// <summary>His square is one of water there, but he stands on the planks.</summary>
    [Fact]
    public void At_the_side_of_a_bridge_nobody_is_sent_swimming()
    {
        Playing.Start();
        var planks = SceneObject.Create("Planks");
        (planks.Layer, planks.Transform.Position) = (Layer.Ground, new(18, -0.5f, 3));
        planks.Add<BoxCollider>().Size = new(20, 1, 5);
        GameLoop.Step(0.1);
        var lake = new WayMap(Sheet(["....~~~~~~~~~~....", "..................", "....~~~~~~~~~~...."], 1), default);
        Vector3 hero = new(17, 0, 5), goal = new(35, 0, 3);
        for (int i = 0; i < 2; i++)
        {
            lake.Toward(hero, goal);
            SpinWait.SpinUntil(() => lake.Knows(goal), 10_000);
        }
        Assert.Equal(new(17, 0, 3), lake.Toward(hero, goal));
    }

    /// <summary>Behind him there is a way around through ice water, but he is to jump.</summary>
    [Fact]
    public void At_the_end_of_a_broken_bridge_nobody_is_turned_back()
    {
        var gorge = new WayMap(Sheet(["~~~~~~~~~~~~", "~         ~~", "~....   ...."], 4), default);
        Vector3 hero = new(36, 20, 4), goal = new(68, 0, 4);
        for (int i = 0; i < 2; i++)
        {
            gorge.Toward(hero, goal);
            SpinWait.SpinUntil(() => gorge.Knows(goal), 10_000);
        }
        Assert.Equal(goal, gorge.Toward(hero, goal));
    }

    [Fact]
    public void To_what_stands_high_an_arrow_leads_by_its_door()
    {
        Playing.Start();
        var door = SceneObject.Create("Door");
        door.Transform.Position = new(44, 0, 50);
        door.Add<WayUp>().end = new(52, 30, 4);
        GameLoop.Step(0.1);
        var way = new WayMap(Sheet([.. Enumerable.Repeat(".............", 14)], 4), default);
        Vector3 lamp = new(56, 30, 6);
        Assert.Equal(door.Transform.Position, way.Toward(new(4, 0, 4), lamp));
        Assert.Equal(lamp, way.Toward(new(44, 30, 4), lamp));
        Assert.Equal(lamp, way.Toward(door.Transform.Position, lamp));
    }

    private sealed class Ferry : RideStart
    {
        public override Vector3 End => new(70, 0, 4);
    }

    /// <summary>Each letter becomes so many squares in both directions.</summary>
    private static Texture Sheet(string[] rows, int size)
    {
        int across = rows[0].Length * size, along = rows.Length * size;
        var sheet = new Texture(across, along, gray: true);
        for (int y = 0; y < along; y++)
            for (int x = 0; x < across; x++)
                sheet.Pixels[y * across + x] = (byte)(StepTo(WayMap.ToRight, At(x, y), At(x + 1, y)) + StepTo(WayMap.ToAbove, At(x, y), At(x, y + 1)));
        return sheet;

        char At(int x, int y) => x < across && y < along ? rows[rows.Length - 1 - y / size][x / size] : ' ';

        static int StepTo(byte side, char from, char to) => from == ' ' || to == ' ' ? 0 : from == '~' || to == '~' ? side >> WayMap.SwimShift : side;
    }
}
