using System.Numerics;

namespace Engine.Tests;

public class NavigationTests
{
    private readonly PathService service;

    public NavigationTests()
    {
        GameLoop.Reset();
        Box("Ground", new(0, -0.5f, 0), new(40, 1, 40), Layer.Ground);
        service = SceneObject.Create("Paths").Add<PathService>();
        service.Grid!.Columns = 30;
        service.Grid.Rows = 20;
        service.Grid.NodeSize = 1;
    }

    private static SceneObject Box(string name, Vector3 position, Vector3 size, Layer layer)
    {
        var o = SceneObject.Create(name);
        o.Layer = layer;
        o.Transform.Position = position;
        o.Add<BoxCollider>().Size = size;
        return o;
    }

    private static PathAgent Agent(Vector3 position, bool? kinematic)
    {
        var o = SceneObject.Create("Agent");
        o.Layer = Layer.Enemy;
        o.Transform.Position = position;
        if (kinematic is { } isKinematic)
        {
            o.Add<CapsuleCollider>().Center = Vector3.UnitY;
            var body = o.Add<Body>();
            body.IsKinematic = isKinematic;
            body.Frozen = Freeze.Turn;
        }
        var agent = o.Add<PathAgent>();
        agent.MaxSpeed = 5;
        return agent;
    }

    private static void Run(double seconds, Action? each = null)
    {
        for (double t = 0; t < seconds; t += 0.02)
        {
            GameLoop.Step(0.02);
            each?.Invoke();
        }
    }

    [Fact]
    public void New_wall_affects_the_grid_after_the_next_scan()
    {
        var grid = service.Grid!;
        Assert.Null(service.Nearest(Vector3.Zero));
        grid.Scan();
        Assert.Equal((600, 600), (grid.WalkableNodes.Count, grid.Node(29, 19)!.Index + 1));
        var middle = grid.Nearest(new(0.4f, 0, 0.4f))!;
        Assert.Equal((10 * 30 + 15, new Vector3(0.5f, 0, 0.5f)), (middle.Index, middle.Position));

        Box("Wall", new(0.5f, 1, 0), new(1, 2, 20), Layer.Obstacle);
        Assert.True(middle.Walkable);
        grid.Scan();
        Assert.False(middle.Walkable);
        Assert.NotEqual(middle, grid.Nearest(middle.Position));
        Assert.NotEqual(grid.Node(0, 0)!.Area, grid.Node(29, 0)!.Area);
        // The wall separates the smaller, right part from the rest.
        Assert.True(grid.Nearest(new(14, 0, 0), connected: true)!.Position.X < 0);
        Assert.Null(grid.Nearest(new(100, 0, 0), limit: 10));

        grid.Columns = 10;
        grid.Scan();
        Assert.True(middle.Destroyed);
    }

    [Theory]
    [InlineData(null)]
    [InlineData(true)]
    [InlineData(false)]
    public void Agent_walks_around_a_wall_and_arrives(bool? kinematic)
    {
        Box("Wall", new(0, 1, -2), new(1, 2, 14), Layer.Obstacle);
        service.Scan();
        var agent = Agent(new(-6, 0, 0), kinematic);
        agent.Destination = new(6, 0, 0);
        float side = 0;
        Run(2, () => side = MathF.Max(side, agent.Transform.Position.Z));

        Assert.False(agent.Arrived);
        Assert.InRange((agent.Get<Body>()?.Velocity ?? agent.Velocity).Length(), 4.5f, 5.5f);
        Run(3, () => side = MathF.Max(side, agent.Transform.Position.Z));
        Assert.True(agent.Arrived, $"{agent.Transform.Position}");
        Assert.InRange(side, 5, 8);

        agent.Teleport(new(-6, 0, 8));
        Assert.False(agent.Arrived);
        agent.MayMove = false;
        Run(0.2);
        Assert.Equal(-6, agent.Transform.Position.X, 2);
    }

    [Theory]
    [InlineData(0)]
    [InlineData(0.3f)]
    public void Agent_does_not_get_stuck_between_obstacles_too_small_for_the_grid(float startZ)
    {
        service.Grid!.NodeSize = 2.75f;
        foreach (float side in new[] { -0.6f, 0.6f })
            Box("Post", new(0, 1, side), new(0.5f, 2, 0.5f), Layer.Obstacle);
        service.Scan();
        var agent = Agent(new(-6, 0, startZ), kinematic: false);
        agent.Destination = new(6, 0, 0);
        Run(6);
        Assert.True(agent.Arrived, $"{agent.Transform.Position}");
    }

    [Fact]
    public void Stuck_agent_does_not_walk_through_water_to_get_around_an_obstacle()
    {
        service.Grid!.NodeSize = 2.75f;
        service.Grid.Rows = 5;
        foreach (int side in new[] { -1, 1 })
        {
            Box("Post", new(0, 1, side * 0.6f), new(0.5f, 2, 0.5f), Layer.Obstacle);
            Box("Water", new(0, 0.5f, side * 6.4f), new(40, 1, 10), Layer.Water).Get<Collider>()!.IsTrigger = true;
        }
        service.Scan();
        var agent = Agent(new(-3, 0, 0), kinematic: false);
        agent.Destination = new(6, 0, 0);
        Run(6, () => Assert.InRange(agent.Transform.Position.Z, -1.4f, 1.4f));
        Assert.InRange(agent.Transform.Position.X, -1, 0);
    }

    [Fact]
    public void Path_to_an_unreachable_goal_ends_nearby_and_without_a_grid_it_is_straight()
    {
        Box("Wall", new(0, 1, 0), new(1, 2, 20), Layer.Obstacle);
        service.Scan();
        var agent = Agent(new(-6, 0, 0), kinematic: null);
        agent.Destination = new(6, 0, 0);
        Run(2.5);
        Assert.True(agent.Arrived);
        Assert.InRange(agent.PathEnd.X, -2, -1);

        service.Object.DestroyNow();
        Assert.Null(PathService.Active);
        Run(3);
        Assert.Equal(6, agent.Transform.Position.X, 0);
    }

    /// <summary>Otherwise nobody could hit a hero in a corner, because paths end some steps away from walls.</summary>
    [Fact]
    public void Pack_walks_up_to_the_end_of_a_path_that_stops_short_of_its_destination()
    {
        Box("Wall", new(4, 1, 0), new(4, 2, 20), Layer.Obstacle);
        service.Scan();
        var agent = Agent(new(-6, 0, 0), kinematic: false);
        agent.StopDistance = 2.5f;
        agent.Surrounds = true;
        agent.Destination = new(4.5f, 0, 0);
        Run(4);
        Assert.True(agent.Arrived);
        Assert.InRange(Vector3.Distance(agent.Transform.Position.Flat(), agent.PathEnd.Flat()), 0, 0.6f);
    }

    [Fact]
    public void Impulse_pushes_an_agent_back_and_agents_do_not_overlap()
    {
        service.Scan();
        var one = Agent(new(-3, 0, 0), kinematic: false);
        var two = Agent(new(3, 0, 0.1f), kinematic: null);
        one.Destination = two.Destination = Vector3.Zero;
        Run(0.1);
        one.Get<Body>()!.AddVelocity(new(-20, 0, 0));
        Run(0.2);
        Assert.True(one.Transform.Position.X < -3.5f, $"{one.Transform.Position}");
        Run(3);
        Assert.True(Vector3.Distance(one.Transform.Position, two.Transform.Position) > 0.5f);
    }

    [Theory]
    [InlineData(5, 9, 2)]
    [InlineData(10, 6, 3)]
    public void Pack_spreads_around_its_target(int count, float distance, float minAngle)
    {
        service.Scan();
        var pack = Enumerable.Range(0, count).Select(i => Agent(new(distance + i / 5, 0, i % 5 - 2), kinematic: null)).ToList();
        foreach (var agent in pack)
        {
            agent.Surrounds = true;
            agent.BodyRadius = 0.6f;
            agent.StopDistance = 3;
            agent.Destination = Vector3.Zero;
        }
        Run(4);
        var sides = pack.Select(agent => MathF.Atan2(agent.Transform.Position.Z, agent.Transform.Position.X)).ToList();
        Assert.True(sides.Max() - sides.Min() > minAngle, string.Join(", ", sides));
        Assert.All(pack, agent => Assert.True(agent.Arrived || agent.IsWaiting));
    }

    [Fact]
    public void Agent_without_room_waits_behind_others_and_turns_to_its_destination()
    {
        service.Scan();
        var pack = new Vector3[] { new(3, 0, 0), new(4, 0, -1), new(4, 0, 1), new(4, 0, 0) }.Select(position => Agent(position, kinematic: null)).ToList();
        foreach (var agent in pack)
        {
            agent.Surrounds = true;
            agent.BodyRadius = 0.6f;
            agent.Destination = Vector3.Zero;
            agent.MayMove = agent == pack[^1];
        }
        var last = pack[^1];
        Run(0.5);
        Assert.True(last.IsWaiting);
        last.Transform.Rotation = Rotations.Look(Vector3.UnitX);
        Run(0.1);
        Assert.InRange(Vector3.Dot(last.Transform.Forward, Vector3.UnitX), 0, 0.95f);
        Run(1);
        Assert.InRange(last.Transform.Forward.X, -1, -0.9f);
    }

    [Fact]
    public void Pack_around_a_moving_target_does_not_start_and_stop_all_the_time()
    {
        service.Scan();
        var pack = Enumerable.Range(0, 20).Select(i => Agent(Vector3.Transform(new(0, 0, 4 + i * 0.2f), Rotations.Yaw(i * 50)), kinematic: null)).ToList();
        foreach (var agent in pack)
        {
            agent.Surrounds = true;
            agent.BodyRadius = 0.6f;
            agent.StopDistance = 2.5f;
        }
        var changes = pack.ConvertAll(agent => (IsWaiting: false, Time: 0.0));
        int shortChanges = 0;
        Run(10, () =>
        {
            var (sine, cosine) = MathF.SinCos((float)Time.Now * 3);
            for (int i = 0; i < pack.Count; i++)
            {
                pack[i].Destination = new(sine * 2, 0, cosine * 2);
                if (pack[i].IsWaiting == changes[i].IsWaiting)
                    continue;
                if (Time.Now - changes[i].Time < 0.09)
                    shortChanges++;
                changes[i] = (pack[i].IsWaiting, Time.Now);
            }
        });
        Assert.InRange(shortChanges, 0, 5);
    }

    [Fact]
    public void Agents_on_a_narrow_bridge_do_not_step_into_the_water()
    {
        foreach (int side in new[] { -1, 1 })
            Box("Water", new(0, 0.5f, side * 5.5f), new(40, 1, 6), Layer.Water);
        service.Scan();
        var pack = Enumerable.Range(0, 5).Select(i => Agent(new(9, 0, i * 0.6f - 1.2f), kinematic: null)).ToList();
        foreach (var agent in pack)
        {
            agent.Surrounds = true;
            agent.StopDistance = 3;
            agent.Destination = Vector3.Zero;
        }
        Run(4, () => Assert.All(pack, agent => Assert.InRange(agent.Transform.Position.Z, -2.5f, 2.5f)));
    }
}
