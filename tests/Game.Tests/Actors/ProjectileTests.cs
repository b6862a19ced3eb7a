using System.Numerics;

namespace Game.Tests;

public class ProjectileTests
{
    private readonly PlayerController hero = Playing.StartFight();
    private readonly SceneObject ball = SceneObject.Create("Ball");
    private readonly List<(QVActor Receiver, Vector3 Place)> hits = [];

    private static ProjectileManager Manager => ST.ProjectileManager;

    private static int Flying => SceneCount("Ball");

    private static int SceneCount(string name) => Scene.Roots.Count(o => o.Name == name && o.Active) - 1;

    private void OnHit(ProjectileActors actors, Vector3 place) => hits.Add((actors.receiver, place));

    private ProjectileOrder At(QVActor receiver, bool guided = true) => new(guided, ball, Vector3.UnitY, new(hero, receiver), OnHit, travelSpeed: 4);

    [Fact]
    public void A_guided_one_follows_its_target_and_hits_once()
    {
        var foe = Playing.AddEnemy(new(0, 0, 20));
        Manager.AddGuidedProjectile(At(foe));
        Playing.Run(1);
        Assert.Equal((1, 0), (Flying, hits.Count));
        foe.Transform.Position = new(20, 0, 0);
        Playing.Run(3);
        Assert.Equal((0, 1), (Flying, hits.Count));
        Assert.Equal((foe, foe.Transform.Position), hits[0]);
    }

    public static TheoryData<string, Func<ProjectileOrder, ProjectileOrder>, float> Flights => new()
    {
        { "evenly, whatever the curve", o => o with { easing = ZavikEase.InQuad }, 5 },
        { "slow at first", o => o with { easing = ZavikEase.InQuad, easingMagnitude = 1.5f }, 1.25f },
        { "up and down", o => o with { arcHeight = 3 }, 5 },
    };

    [Theory]
    [MemberData(nameof(Flights))]
    public void Half_way(string name, Func<ProjectileOrder, ProjectileOrder> change, float expected)
    {
        _ = name;
        var foe = Playing.AddEnemy(new(0, 0, 100));
        Manager.AddGuidedProjectile(change(At(foe, guided: false) with { nonGuidedTargetPosition = new(0, 1, 10) }));
        // 25 ticks of 0.02 s at 10 units a second.
        for (int tick = 0; tick < 25; tick++)
            GameLoop.Step(1 / 30.0);
        var place = Scene.Roots.Last(o => o.Name == "Ball").Transform.Position;
        Assert.Equal(expected, place.Z, 0.01f);
        Assert.Equal(name == "up and down" ? 4 : 1, place.Y, 0.01f);
    }

    [Theory]
    [InlineData(144)]
    [InlineData(60)]
    [InlineData(45)]
    [InlineData(15)]
    public void A_mark_can_tell_when_it_lands(int frames)
    {
        var foe = Playing.AddEnemy(new(0, 0, 100));
        Manager.AddGuidedProjectile(At(foe, guided: false) with { nonGuidedTargetPosition = new(0, 1, 10) });
        double began = Time.Now;
        while (hits.Count == 0)
            GameLoop.Step(1.0 / frames);
        Assert.Equal(Time.Now - began, ProjectileManager.SecondsOfFlight(Vector3.UnitY, new(0, 1, 10), 4), 0.07);
    }

    [Fact]
    public void A_free_one_ends_where_it_meets_the_receiver_or_at_its_goal()
    {
        var foe = Playing.AddEnemy(new(0, 1, 10));
        Manager.AddGuidedProjectile(At(foe, guided: false) with { nonGuidedTargetPosition = new(0, 1, 30), lifeTime = 0.1f });
        Manager.AddGuidedProjectile(At(foe, guided: false) with { nonGuidedTargetPosition = new(30, 1, 0) });
        Manager.AddGuidedProjectile(At(foe, guided: false) with { nonGuidedTargetPosition = new(-30, 1, 0), travelSpeed = -1 });
        Playing.Run(5);
        Assert.Equal(3, hits.Count);
        Assert.Equal(new Vector3(-30, 1, 0), hits[0].Place);
        Assert.InRange(hits[1].Place.Z, 9, 9.5f);
        Assert.Equal(new Vector3(30, 1, 0), hits[2].Place);
    }

    /// <summary>What circles a foe on a slope dips into it and still strikes; inside a cliff it strikes nobody.</summary>
    [Theory]
    [InlineData(-0.5f, true)]
    [InlineData(-3, false)]
    public void A_ring_on_the_ground_warns_of_what_can_strike(float height, bool warns)
    {
        var shot = new PooledProjectile(ball);
        shot.SetDangerous(true);
        ball.Transform.Position = new(0, height, 0);
        shot.KeepRingOnGround(0);
        Assert.Equal(warns, Assert.Single(ball.Transform.Children).Object.Active);
    }

    [Fact]
    public void A_shield_ends_them_with_their_hits_a_kill_without()
    {
        var foe = Playing.AddEnemy(new(0, 1, 40));
        Manager.AddGuidedProjectile(At(foe));
        Playing.Run(1);
        Manager.EndProjectilesInBounds(new(0, 1, 8), new(2, 2, 8), Quaternion.Identity, CharacterTeam.Enemy);
        Playing.Run(0.1);
        Assert.Empty(hits);
        Manager.EndProjectilesInBounds(new(0, 1, 8), new(2, 2, 8), Quaternion.Identity, CharacterTeam.Player);
        Playing.Run(0.1);
        Assert.InRange(Assert.Single(hits).Place.Z, 6, 8);

        Manager.AddGuidedProjectile(At(foe) with { scatterCount = 1, scatterProjectileCount = 4, scatterPrefab = ball });
        Manager.EndProjectilesInBounds(Vector3.Zero, new(99), Quaternion.Identity, CharacterTeam.Player);
        Manager.KillProjectilesCastFrom(hero);
        Playing.Run(0.1);
        Assert.Equal((0, 1), (Flying, hits.Count));
    }

    [Fact]
    public void It_jumps_to_further_enemies_and_never_to_the_same()
    {
        Enemy first = Playing.AddEnemy(new(0, 0, 10)), second = Playing.AddEnemy(new(0, 0, 16)), third = Playing.AddEnemy(new(0, 0, 23));
        Playing.AddEnemy(new(0, 0, 50));
        Manager.AddGuidedProjectile(At(first) with { ricochet = 2 });
        Playing.Run(8);
        Assert.Equal([first, second, first], hits.Select(h => h.Receiver));
        second.isDead = true;
        hits.Clear();
        Manager.AddGuidedProjectile(At(first) with { ricochet = 2 });
        Playing.Run(8);
        Assert.Equal([first], hits.Select(h => h.Receiver));
        Assert.False(third.IsDead);
    }

    [Fact]
    public void It_scatters_in_generations()
    {
        var foe = Playing.AddEnemy(new(0, 1, 10));
        Manager.AddGuidedProjectile(At(foe) with
        {
            scatterCount = 2,
            scatterProjectileCount = 4,
            scatterPrefab = ball,
            scatterStartRadius = 2,
            scatterProjectileDistance = 5,
            scatterSpeed = 4,
        });
        Playing.Run(6);
        Assert.Equal(1 + 4 + 16, hits.Count);
        // The first child flies to the right of its parent's way.
        Assert.Contains(hits, h => Vector3.Distance(h.Place, new(7, 1, 10)) < 0.01f);
    }

    [Theory]
    [InlineData(0, 0, new float[0])]
    [InlineData(1, 30, new float[] { 30 })]
    [InlineData(3, 0, new float[] { -45, 0, 45 })]
    public void A_fan_opens_around_the_casters_direction(int count, float offset, float[] angles)
    {
        var rays = Manager.GetRadialProjectilePositions(count, offset, 90, 10, 1, new(5, 0, 0), Vector3.UnitY, Vector3.UnitX);
        Assert.Equal(angles, rays.Select(r => MathF.Round(Vectors.SignedAngle(Vector3.UnitX, r.end - r.start))));
        Assert.All(rays, r => Assert.Equal((10f, 1f), (MathF.Round(Vector3.Distance(r.start, r.end), 3), r.start.Y)));
    }

    [Fact]
    public void Bodies_circle_until_their_time_or_owner_ends()
    {
        var order = new OrbitOrder
        {
            projectilePrefab = ball,
            orbitRadius = 3,
            bindingActor = hero,
            bindingTransform = hero.Transform,
            travelSpeed = 2,
            tag = "Stones",
        };
        var stone = Manager.AddOrbitProjectile(order)!;
        Manager.AddOrbitProjectile(order with { tag = "Orbs", angleOffset = 90 });
        Manager.AddOrbitProjectile(order with { tag = "Orbs", lifeTime = 1 });
        Playing.Run(0.5);
        // 2 / 3 × 1.5 = 1 radian a second.
        Assert.Equal(new Vector3(MathF.Cos(0.5f), 0, MathF.Sin(0.5f)) * 3, stone.pooledProjectile.gameObject.Transform.Position, Near);
        Assert.Equal(3, Flying);
        Playing.Run(1);
        Assert.Equal(2, Flying);
        Manager.KillOrbitsWithTag("Stones");
        Playing.Run(0.1);
        Assert.Equal(1, Flying);
        hero.isDead = true;
        Playing.Run(0.1);
        Assert.Equal(0, Flying);
        int made = Scene.Roots.Count(o => o.Name == "Ball");
        Manager.AddOrbitProjectile(order with { ignoreRemovalOnDeath = true });
        Playing.Run(0.1);
        Assert.Equal((1, made), (Flying, Scene.Roots.Count(o => o.Name == "Ball")));
    }

    private static bool Near(Vector3 a, Vector3 b) => Vector3.Distance(a, b) < 0.05f;
}
