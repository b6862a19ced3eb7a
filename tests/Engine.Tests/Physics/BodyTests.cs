using System.Numerics;
using System.Runtime.CompilerServices;

namespace Engine.Tests;

/// <summary>Records all trigger and contact events of its object.</summary>
public sealed class TouchLog : Component
{
    [NotAuthored] public readonly List<string> Events = [];
    [NotAuthored] public readonly List<Contact> Contacts = [];

    protected override void TriggerEntered(Collider other) => Events.Add($"enter {other.Name}");

    protected override void TriggerStayed(Collider other) => Events.Add($"stay {other.Name}");

    protected override void TriggerLeft(Collider other) => Events.Add($"leave {other.Name}");

    protected override void ContactEntered(Contact contact)
    {
        Contacts.Add(contact);
        Events.Add($"hit {contact.Other.Name}");
    }

    protected override void ContactLeft(Contact contact) => Events.Add($"off {contact.Other.Name}");
}

public class BodyTests
{
    public BodyTests() => GameLoop.Reset();

    private static Body Character(string name, Vector3 position, Layer layer = Layer.Player)
    {
        var o = SceneObject.Create(name);
        o.Layer = layer;
        o.Transform.Position = position;
        var capsule = o.Add<CapsuleCollider>();
        capsule.Center = Vector3.UnitY;
        var body = o.Add<Body>();
        body.Frozen = Freeze.Turn;
        return body;
    }

    private static BoxCollider Box(string name, Vector3 position, Vector3 size)
    {
        var box = SceneObject.Create(name).Add<BoxCollider>();
        box.Size = size;
        box.Transform.Position = position;
        return box;
    }

    private static void Run(double seconds)
    {
        for (int i = 0; i < seconds * 50 - 0.5; i++)
            GameLoop.Step(0.02);
    }

    [Fact]
    public void Destroyed_world_is_freed_even_if_one_of_its_objects_is_still_referenced()
    {
        var hero = Character("Hero", Vector3.Zero);
        hero.UsesGravity = false;
        var (referenced, others) = CreateAndDestroyWorld();
        for (int i = 0; i < 2; i++)
        {
            GC.Collect();
            GC.WaitForPendingFinalizers();
        }
        Assert.False(referenced.Alive());
        Assert.Equal([null, null], others.Select(static other => other.Target));

        [MethodImpl(MethodImplOptions.NoInlining)]
        static (Transform Referenced, WeakReference[] Others) CreateAndDestroyWorld()
        {
            var world = SceneObject.Create("World").Transform;
            var touched = Box("Gate", Vector3.Zero, Vector3.One);
            touched.IsTrigger = true;
            touched.Object.Add<TouchLog>();
            Transform land = SceneObject.Create("Land").Transform, referenced = SceneObject.Create("Pack").Transform;
            foreach (var part in (Transform[])[touched.Transform, land, referenced])
                part.SetParent(world);
            Run(0.1);
            Assert.Contains("enter Hero", touched.Get<TouchLog>()!.Events);
            world.Object.DestroyNow();
            Run(0.1);
            return (referenced, [new(touched), new(land)]);
        }
    }

    [Fact]
    public void Hero_enters_a_growing_trigger_once_and_its_destruction_raises_no_event()
    {
        var hero = Character("Hero", Vector3.Zero);
        hero.UsesGravity = false;
        var log = hero.Object.Add<TouchLog>();
        Run(0.1);

        var area = SceneObject.Create("Area");
        var areaLog = area.Add<TouchLog>();
        area.Transform.Position = new(3, 0, 0);
        var zone = area.Add<SphereCollider>();
        zone.IsTrigger = true;
        zone.Radius = 1;
        Run(0.04);
        Assert.Empty(log.Events);
        // The trigger grows until it touches the hero.
        area.Transform.LocalScale = new(3);
        area.Destroy(0.1);
        Run(0.3);

        Assert.Equal("enter Area", log.Events[0]);
        Assert.Equal("enter Hero", areaLog.Events[0]);
        Assert.InRange(log.Events.Count, 4, 6);
        Assert.All(log.Events.Skip(1), line => Assert.Equal("stay Area", line));
    }

    [Fact]
    public void Disabling_a_trigger_raises_no_event_but_enabling_it_counts_as_entering()
    {
        var hero = Character("Hero", Vector3.Zero);
        hero.IsKinematic = true;
        var log = hero.Object.Add<TouchLog>();
        var zone = Box("Zone", Vector3.Zero, new(2));
        zone.IsTrigger = true;
        Run(0.04);
        zone.Enabled = false;
        Run(0.04);
        zone.Enabled = true;
        Run(0.02);
        zone.Object.Layer = Layer.UI;
        Run(0.02);
        zone.Object.Layer = Layer.HeroZone;
        Run(0.02);
        hero.Position = new(50, 0, 0);
        Run(0.04);

        Assert.Equal(["enter Zone", "stay Zone", "enter Zone", "leave Zone", "enter Zone", "leave Zone"], log.Events);
    }

    [Fact]
    public void Character_walks_smoothly_over_tiles_and_is_stopped_by_a_wall()
    {
        for (int i = 0; i < 12; i++)
            Box($"Tile{i}", new(i, -0.5f, 0), Vector3.One);
        var wall = Box("Wall", new(10, 1, 0), new(1, 4, 4));
        var hero = Character("Hero", new(0, 0.3f, 0));
        var log = hero.Object.Add<TouchLog>();
        Run(1);
        Assert.InRange(hero.Position.Y, -0.03f, 0.03f);
        float highest = 0;
        for (int i = 0; i < 100; i++)
        {
            hero.Velocity = hero.Velocity.WithX(7);
            Run(0.02);
            highest = MathF.Max(highest, MathF.Abs(hero.Position.Y));
        }
        Assert.Equal(9, hero.Position.X, 1);
        Assert.True(highest < 0.08f, $"The character leaves the ground by {highest}");
        Assert.True(Assert.Single(log.Contacts, c => c.Other == wall).Normal.X < -0.9f);
        Assert.DoesNotContain("off Wall", log.Events);
    }

    [Fact]
    public void Moving_floor_carries_the_character_and_moving_wall_pushes_him()
    {
        var floor = Box("Floor", new(0, -0.5f, 0), new(4, 1, 4));
        var hero = Character("Hero", new(1, 0, 0));
        Run(0.5);
        for (int i = 0; i < 100; i++)
        {
            hero.Velocity = Vector3.Zero; // As if the joystick were released.
            floor.Transform.Position += new Vector3(0.1f, 0.02f, 0);
            Run(0.02);
        }
        Assert.Equal(11, hero.Position.X, 0);
        Assert.Equal(2, hero.Position.Y, 0);

        var wall = Box("Wall", new(6, 3, 0), new(1, 2, 3));
        for (int i = 0; i < 60; i++)
        {
            wall.Transform.Position += new Vector3(0.1f, 0, 0);
            Run(0.02);
        }
        Assert.True(hero.Position.X > 12.8f, $"{hero.Position}");
    }

    [Fact]
    public void Character_moved_far_away_from_a_rotating_floor_stands_still()
    {
        var disc = Box("Disc", new(0, -0.5f, 0), new(9, 1, 9));
        Box("Far", new(0, -0.5f, 600), new(99, 1, 99));
        var hero = Character("Hero", new(0, 0, 1));
        disc.Transform.TweenRotation(new Vector3(0, 90, 0), 2).Ease(Ease.Linear);
        Run(1);
        hero.Position = new(0, 0, 600);
        Run(0.2);
        Assert.Equal(0, hero.Position.X, 1);
    }

    [Fact]
    public void Kinematic_body_falls_only_after_it_has_been_released()
    {
        Box("Floor", new(0, -0.5f, 0), new(9, 1, 9));
        var hero = Character("Hero", new(0, 2, 0));
        hero.IsKinematic = true;
        Run(0.5);
        Assert.Equal(2, hero.Position.Y);
        hero.IsKinematic = false;
        Run(0.2);
        Assert.InRange(hero.Position.Y, 1, 1.95f);
        Run(1.5);
        Assert.Equal(0, hero.Position.Y, 1);
        hero.AddImpulse(new(2, 0, 0));
        hero.Frozen |= Freeze.MoveZ;
        hero.AddVelocity(new(0, 0, 5));
        Run(0.5);
        Assert.True(Vector3.Distance(new(1, 0, 0), hero.Position) < 0.1f, $"{hero.Position}");
        hero.DetectsCollisions = false;
        Run(0.5);
        Assert.True(hero.Position.Y < -0.5f);
    }

    [Fact]
    public void Character_continues_from_his_last_position_after_an_infinite_velocity()
    {
        Box("Floor", new(0, -0.5f, 0), new(9, 1, 9));
        var hero = Character("Hero", Vector3.Zero);
        hero.Velocity = new(float.PositiveInfinity, 0, 0);
        for (int i = 0; i < 11; i++)
        {
            hero.Drive(new(0, 0, 5));
            Run(0.02);
        }
        Assert.True(Vector3.Distance(new(0, 0, 1), hero.Position) < 0.1f, $"{hero.Position}");
    }

    /// <summary>A boss who lands on the hero at the edge of the rift must not push him through the floor.</summary>
    [Theory]
    [InlineData(0)]
    [InlineData(1)]
    public void Character_stays_on_the_ground_when_something_large_lands_on_him_in_a_corner(float offset)
    {
        Box("Floor", new(0, -0.5f, 0), new(20, 1, 20));
        Box("Wall", new(1, 2, 0), new(1, 4, 9));
        Box("Wall", new(0, 2, 1), new(9, 4, 1));
        var hero = Character("Hero", Vector3.Zero);
        var boss = Character("Boss", new(-9, 0, -9), Layer.Enemy);
        var shape = boss.Get<CapsuleCollider>()!;
        shape.Center = new(0, 3, 0);
        shape.Radius = 3;
        shape.Height = 6;
        boss.IsKinematic = true;
        Run(0.1);
        boss.Position = new(-offset, 0, -offset);
        Run(0.5);
        Assert.Equal(0, hero.Position.Y, 0.1f);
    }

    [Fact]
    public void Velocity_is_correct_however_the_body_is_moved()
    {
        var hero = Character("Hero", Vector3.Zero);
        hero.UsesGravity = false;
        hero.Velocity = new(3, 0, 0);
        Run(0.1);
        Assert.Equal(3, hero.Velocity.X, 3);
        hero.IsKinematic = true;
        hero.Velocity = new(9, 9, 9);
        Assert.Equal(Vector3.Zero, hero.Velocity);
        // 60 frames, but only 50 physics steps per second.
        for (int i = 0; i < 30; i++)
        {
            hero.Transform.Position += new Vector3(0, 0, 4 / 60f);
            GameLoop.Step(1 / 60d);
            if (i > 1)
                Assert.Equal(4, hero.Velocity.Z, 1);
        }
        hero.Position = new(500, 0, 0);
        GameLoop.Step(1 / 60d);
        Assert.Equal(Vector3.Zero, hero.Velocity);
    }

    [Fact]
    public void Interpolated_body_moves_evenly_between_physics_steps_while_it_rotates()
    {
        var hero = Character("Hero", Vector3.Zero);
        hero.UsesGravity = false;
        hero.Interpolates = true;
        hero.Velocity = new(5, 0, 0);
        float last = 0;
        for (int i = 0; i < 120; i++)
        {
            hero.Rotation = Rotations.Yaw(i);
            GameLoop.Step(1 / 120d);
            float moved = hero.Position.X - last;
            if (i > 5)
                Assert.Equal(5 / 120f, moved, 3);
            last = hero.Position.X;
        }
        Assert.InRange(last, 4.85f, 5);
        Assert.Equal(119, hero.Transform.Forward.Heading(), 1);
    }

    [Theory]
    [InlineData(-30)]
    [InlineData(-70)]
    [InlineData(-140)]
    public void Ground_stops_a_character_however_fast_it_falls(float speed)
    {
        var ground = SceneObject.Create("Ground").Add<MeshCollider>();
        ground.Triangles = [new(0, 0, 0), new(0, 0, 20), new(20, 0, 0), new(20, 0, 0), new(0, 0, 20), new(20, 0, 20)];
        var hero = Character("Hero", new(8, 3, 8));
        hero.Velocity = new(4, speed, 0);
        Run(0.6);
        Assert.Equal(0, hero.Transform.Position.Y, 0.1f);
        Assert.Equal(0, hero.Velocity.Y, 0.1f);
    }

    /// <summary>The solver contains only the ground near moving bodies. It must add the rest in time.</summary>
    [Fact]
    public void Ground_carries_a_character_who_arrives_from_far_away()
    {
        for (int i = 0; i < 12; i++)
        {
            var piece = SceneObject.Create("Ground").Add<MeshCollider>();
            piece.Triangles = [new(0, 0, 0), new(0, 0, 20), new(20, 0, 0), new(20, 0, 0), new(0, 0, 20), new(20, 0, 20)];
            piece.Transform.Position = new(i * 20, 0, 0);
        }
        var hero = Character("Hero", new(10, 0.01f, 10));
        Run(0.5);
        hero.Position = new(230, 0.3f, 10);
        hero.Velocity = new(0, -15, 0);
        Run(0.5);
        Assert.Equal(0, hero.Transform.Position.Y, 0.1f);
        // The solver soon removes the ground where the hero started. It must carry him again when he returns.
        Run(25);
        hero.Position = new(10, 0.3f, 10);
        hero.Velocity = new(0, -15, 0);
        Run(0.5);
        Assert.Equal(0, hero.Transform.Position.Y, 0.1f);
        // The hero must not fall through the ground after being kinematic for a while.
        hero.IsKinematic = true;
        Run(25);
        hero.IsKinematic = false;
        Run(0.5);
        Assert.Equal(0, hero.Transform.Position.Y, 0.1f);
        // Nor may he fall after being inactive for a while, as enemies are while they are far from the hero.
        hero.Object.Active = false;
        Run(25);
        hero.Object.Active = true;
        Run(0.5);
        Assert.Equal(0, hero.Transform.Position.Y, 0.1f);
    }
}
