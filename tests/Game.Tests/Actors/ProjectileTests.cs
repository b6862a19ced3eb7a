using System.Numerics;

namespace Game.Tests;

public class ProjectileTests
{
    private readonly PlayerController hero = TestGame.StartWithHero();
    private readonly SceneObject projectile = SceneObject.Create("Ball");
    private readonly List<(QVActor Receiver, Vector3 Position)> hits = [];

    private static ProjectileManager Manager => ST.ProjectileManager;

    private static int FlyingCount => SceneCount("Ball");

    private static int SceneCount(string name) => Scene.Roots.Count(o => o.Name == name && o.Active) - 1;

    private void OnHit(ProjectileActors actors, Vector3 position) => hits.Add((actors.receiver, position));

    private ProjectileOrder OrderFor(QVActor receiver, bool guided = true) =>
        new(guided, projectile, Vector3.UnitY, new(hero, receiver), OnHit, travelSpeed: 4);

    [Fact]
    public void Guided_projectile_follows_its_target_and_hits_once()
    {
        var enemy = TestGame.AddEnemy(new(0, 0, 20));
        Manager.AddGuidedProjectile(OrderFor(enemy));
        TestInput.Wait(1);
        Assert.Equal((1, 0), (FlyingCount, hits.Count));
        enemy.Transform.Position = new(20, 0, 0);
        TestInput.Wait(3);
        Assert.Equal((0, 1), (FlyingCount, hits.Count));
        Assert.Equal((enemy, enemy.Transform.Position), hits[0]);
    }

    public static TheoryData<string, Func<ProjectileOrder, ProjectileOrder>, float> FlightCases => new()
    {
        { "constant speed at default magnitude", o => o with { easing = ZavikEase.InQuad }, 5 },
        { "slow start", o => o with { easing = ZavikEase.InQuad, easingMagnitude = 1.5f }, 1.25f },
        { "arc", o => o with { arcHeight = 3 }, 5 },
    };

    [Theory]
    [MemberData(nameof(FlightCases))]
    public void Easing_and_arc_change_the_flight(string name, Func<ProjectileOrder, ProjectileOrder> change, float expected)
    {
        _ = name;
        var enemy = TestGame.AddEnemy(new(0, 0, 100));
        Manager.AddGuidedProjectile(change(OrderFor(enemy, guided: false) with { nonGuidedTargetPosition = new(0, 1, 10) }));
        // Each of these frames moves projectiles by 0.02 seconds of flight. At 10 units per second, 25 frames are 5 units.
        for (int tick = 0; tick < 25; tick++)
            GameLoop.Step(1 / 30.0);
        var position = Scene.Roots.Last(o => o.Name == "Ball").Transform.Position;
        Assert.Equal(expected, position.Z, 0.01f);
        Assert.Equal(name == "arc" ? 4 : 1, position.Y, 0.01f);
    }

    [Theory]
    [InlineData(144)]
    [InlineData(60)]
    [InlineData(45)]
    [InlineData(15)]
    public void Flight_time_can_be_predicted_at_any_frame_rate(int framesPerSecond)
    {
        var enemy = TestGame.AddEnemy(new(0, 0, 100));
        Manager.AddGuidedProjectile(OrderFor(enemy, guided: false) with { nonGuidedTargetPosition = new(0, 1, 10) });
        double start = Time.Now;
        while (hits.Count == 0)
            GameLoop.Step(1.0 / framesPerSecond);
        Assert.Equal(Time.Now - start, ProjectileManager.SecondsOfFlight(Vector3.UnitY, new(0, 1, 10), 4), 0.07);
    }

    [Fact]
    public void Unguided_projectile_ends_at_its_goal_or_when_it_hits_the_receiver()
    {
        var enemy = TestGame.AddEnemy(new(0, 1, 10));
        Manager.AddGuidedProjectile(OrderFor(enemy, guided: false) with { nonGuidedTargetPosition = new(0, 1, 30), lifeTime = 0.1f });
        Manager.AddGuidedProjectile(OrderFor(enemy, guided: false) with { nonGuidedTargetPosition = new(30, 1, 0) });
        Manager.AddGuidedProjectile(OrderFor(enemy, guided: false) with { nonGuidedTargetPosition = new(-30, 1, 0), travelSpeed = -1 });
        TestInput.Wait(5);
        Assert.Equal(3, hits.Count);
        Assert.Equal(new Vector3(-30, 1, 0), hits[0].Position);
        Assert.InRange(hits[1].Position.Z, 9, 9.5f);
        Assert.Equal(new Vector3(30, 1, 0), hits[2].Position);
    }

    /// <summary>A projectile that sinks slightly into a slope can still hit. One that is deep inside a cliff can't.</summary>
    [Theory]
    [InlineData(-0.5f, true)]
    [InlineData(-3, false)]
    public void Warning_ring_is_visible_if_the_projectile_can_hit(float height, bool isVisible)
    {
        var pooled = new PooledProjectile(projectile);
        pooled.SetDangerous(true);
        projectile.Transform.Position = new(0, height, 0);
        pooled.KeepRingOnGround(0);
        Assert.Equal(isVisible, Assert.Single(projectile.Transform.Children).Object.Active);
    }

    [Fact]
    public void Projectile_stopped_by_a_shield_still_hits_but_a_removed_one_does_not()
    {
        var enemy = TestGame.AddEnemy(new(0, 1, 40));
        Manager.AddGuidedProjectile(OrderFor(enemy));
        TestInput.Wait(1);
        Manager.EndProjectilesInBounds(new(0, 1, 8), new(2, 2, 8), Quaternion.Identity, CharacterTeam.Enemy);
        TestInput.Wait(0.1);
        Assert.Empty(hits);
        Manager.EndProjectilesInBounds(new(0, 1, 8), new(2, 2, 8), Quaternion.Identity, CharacterTeam.Player);
        TestInput.Wait(0.1);
        Assert.InRange(Assert.Single(hits).Position.Z, 6, 8);

        Manager.AddGuidedProjectile(OrderFor(enemy) with { scatterCount = 1, scatterProjectileCount = 4, scatterPrefab = projectile });
        Manager.EndProjectilesInBounds(Vector3.Zero, new(99), Quaternion.Identity, CharacterTeam.Player);
        Manager.KillProjectilesCastFrom(hero);
        TestInput.Wait(0.3);
        Assert.Equal((0, 1), (FlyingCount, hits.Count));
    }

    [Fact]
    public void Ricochet_never_hits_the_same_enemy_twice_in_a_row()
    {
        Enemy first = TestGame.AddEnemy(new(0, 0, 10)), second = TestGame.AddEnemy(new(0, 0, 16)), third = TestGame.AddEnemy(new(0, 0, 23));
        TestGame.AddEnemy(new(0, 0, 50));
        Manager.AddGuidedProjectile(OrderFor(first) with { ricochet = 2 });
        TestInput.Wait(8);
        Assert.Equal([first, second, first], hits.Select(h => h.Receiver));
        second.isDead = true;
        hits.Clear();
        Manager.AddGuidedProjectile(OrderFor(first) with { ricochet = 2 });
        TestInput.Wait(8);
        Assert.Equal([first], hits.Select(h => h.Receiver));
        Assert.False(third.IsDead);
    }

    [Fact]
    public void Scattered_projectiles_scatter_again()
    {
        var enemy = TestGame.AddEnemy(new(0, 1, 10));
        Manager.AddGuidedProjectile(OrderFor(enemy) with
        {
            scatterCount = 2,
            scatterProjectileCount = 4,
            scatterPrefab = projectile,
            scatterStartRadius = 2,
            scatterProjectileDistance = 5,
            scatterSpeed = 4,
        });
        TestInput.Wait(6);
        Assert.Equal(1 + 4 + 16, hits.Count);
        // The first scattered projectile flies to the right of the original direction.
        Assert.Contains(hits, h => Vector3.Distance(h.Position, new(7, 1, 10)) < 0.01f);
    }

    [Theory]
    [InlineData(0, 0, new float[0])]
    [InlineData(1, 30, new float[] { 30 })]
    [InlineData(3, 0, new float[] { -45, 0, 45 })]
    public void Projectile_fan_is_centered_on_the_casters_direction(int count, float offset, float[] angles)
    {
        var rays = Manager.GetRadialProjectilePositions(count, offset, 90, 10, 1, new(5, 0, 0), Vector3.UnitY, Vector3.UnitX);
        Assert.Equal(angles, rays.Select(r => MathF.Round(Vectors.SignedAngle(Vector3.UnitX, r.end - r.start))));
        Assert.All(rays, r => Assert.Equal((10f, 1f), (MathF.Round(Vector3.Distance(r.start, r.end), 3), r.start.Y)));
    }

    [Fact]
    public void Orbiting_projectiles_end_with_their_lifetime_or_owner()
    {
        var order = new OrbitOrder
        {
            projectilePrefab = projectile,
            orbitRadius = 3,
            bindingActor = hero,
            bindingTransform = hero.Transform,
            travelSpeed = 2,
            tag = "Stones",
        };
        var stone = Manager.AddOrbitProjectile(order)!;
        Manager.AddOrbitProjectile(order with { tag = "Orbs", angleOffset = 90 });
        Manager.AddOrbitProjectile(order with { tag = "Orbs", lifeTime = 1 });
        TestInput.Wait(0.5);
        // The stone circles the hero at 2 / 3 × 1.5 = 1 radian per second.
        Assert.Equal(new Vector3(MathF.Cos(0.5f), 0, MathF.Sin(0.5f)) * 3, stone.pooledProjectile.gameObject.Transform.Position, IsNear);
        Assert.Equal(3, FlyingCount);
        TestInput.Wait(1);
        Assert.Equal(2, FlyingCount);
        Manager.KillOrbitsWithTag("Stones");
        TestInput.Wait(0.3);
        Assert.Equal(1, FlyingCount);
        hero.isDead = true;
        TestInput.Wait(0.3);
        Assert.Equal(0, FlyingCount);
        // The objects of the projectiles can be reused once the trails have faded.
        TestInput.Wait(1.5);
        int created = Scene.Roots.Count(o => o.Name == "Ball");
        Manager.AddOrbitProjectile(order with { ignoreRemovalOnDeath = true });
        TestInput.Wait(0.1);
        Assert.Equal((1, created), (FlyingCount, Scene.Roots.Count(o => o.Name == "Ball")));
    }

    /// <summary>The projectile is created at its owner and moves to its orbit in the next frame.</summary>
    [Fact]
    public void Trail_of_an_orbiting_projectile_starts_in_its_orbit()
    {
        projectile.Add<TrailRenderer>();
        var trail = Manager.AddOrbitProjectile(new() { projectilePrefab = projectile, orbitRadius = 9, bindingActor = hero, bindingTransform = hero.Transform })!
            .pooledProjectile.trail!;
        Assert.False(trail.Emits);
        TestInput.Wait(0.1);
        Assert.True(trail.Emits);
    }

    private static bool IsNear(Vector3 a, Vector3 b) => Vector3.Distance(a, b) < 0.05f;
}
