using System.Numerics;

namespace Engine.Tests.Effects;

public class ParticleTests
{
    public ParticleTests() => GameLoop.Reset();

    [Fact]
    public void Number_of_particles_follows_from_rate_bursts_and_lifetime()
    {
        var system = Make(rate: 10, life: 10);
        system.Bursts.Add(new() { time = 0.25f, count = 5, cycles = 2, interval = 0.5f });
        Run(0.5);
        Assert.Equal(5 + 5, system.Count);
        Run(0.5);
        Assert.Equal(10 + 10, system.Count);

        // No particles appear or disappear while the game is stopped.
        Time.Scale = 0;
        Run(1);
        Assert.Equal(20, system.Count);
        Time.Scale = 1;

        system.StopEmitting();
        Run(5);
        Assert.Equal(20, system.Count);
        Run(6);
        Assert.False(system.IsPlaying);

        // Reactivating the object restarts the system, but it stays empty because it doesn't emit particles.
        system.Emission = false;
        system.Object.Active = false;
        system.Object.Active = true;
        Run(1);
        Assert.Equal(0, system.Count);
    }

    [Fact]
    public void Rate_can_be_a_curve_over_the_duration()
    {
        var system = Make(rate: 0, life: 10);
        system.Rate = Spread.Parse("0:0 0.499:0 0.5:20 1:20");
        Run(0.5);
        Assert.InRange(system.Count, 0, 1);
        Run(0.48);
        Assert.InRange(system.Count, 8, 11);
    }

    [Fact]
    public void Burst_at_the_start_repeats_in_every_loop()
    {
        var system = Make(rate: 0, life: 100);
        system.Duration = 0.5f;
        system.Bursts.Add(new() { count = 3 });
        Run(1.9);
        Assert.Equal(4 * 3, system.Count);
    }

    [Fact]
    public void Trail_follows_a_falling_body_and_fades()
    {
        var ball = SceneObject.Create("Ball");
        ball.Add<SphereCollider>();
        ball.Add<Body>();
        var trail = ball.Add<TrailRenderer>();
        Run(0.6);
        Assert.True(trail.Points.Count > 5 && trail.Points[^1].Position.Y < -0.5f);
        trail.Emits = false;
        Run(trail.Life + 0.05);
        Assert.Empty(trail.Points);
    }

    [Fact]
    public void Particles_report_what_they_hit()
    {
        var floor = SceneObject.Create("Floor");
        floor.Add<BoxCollider>().Size = new(10, 1, 10);
        var system = Make(rate: 0, life: 10);
        system.Transform.Position = new(0, 3, 0);
        system.Gravity = 10;
        system.Speed = 0;
        system.CollidesWith = LayerMask.Of(Layer.Default);
        var hits = new List<Hit>();
        system.Collided += hits.Add;
        system.Emit(4);
        Run(2);
        Assert.Equal(4, hits.Count);
        Assert.All(hits, hit => Assert.True(hit.Collider.Object == floor && Vector3.Distance(hit.Normal, Vector3.UnitY) < 0.01f));
        Assert.Equal(0, system.Count);
    }

    [Theory]
    [InlineData(0, 0, 0)]
    [InlineData(0.5f, 0.1f, 1)]
    [InlineData(-1, -3, -1.5f)]
    public void Bounce_makes_particles_stick_to_the_floor_bounce_or_fall_through(float bounce, float lowest, float highest)
    {
        var floor = SceneObject.Create("Floor");
        floor.Layer = Layer.Ground;
        floor.Add<BoxCollider>().Size = new(10, 2, 10);
        floor.Transform.Position = -Vector3.UnitY;
        var system = Make(rate: 0, life: 10);
        system.Transform.Position = new(0, 3, 0);
        system.Gravity = 10;
        system.Speed = 0;
        system.Bounce = bounce;
        system.Emit(1);
        // The particle needs 0.77 seconds to reach the floor.
        Run(1);
        Assert.InRange(system.Particles[0].Position.Y, lowest, highest);
    }

    [Fact]
    public void Even_burst_emits_particles_at_equal_angles()
    {
        var system = Make(rate: 0, life: 10);
        system.Shape = EmitterShape.Circle;
        system.Radius = 2;
        system.Even = true;
        system.Emit(6);
        for (int i = 0; i < 6; i++)
            Assert.Equal(2, Vector3.Distance(system.Particles[i].Position, system.Particles[(i + 1) % 6].Position), 0.01f);
    }

    private static ParticleSystem Make(float rate, float life)
    {
        var system = SceneObject.Create("Sparks").Add<ParticleSystem>();
        system.Rate = rate;
        system.Life = life;
        return system;
    }

    private static void Run(double seconds)
    {
        for (int i = 0; i < (int)Math.Round(seconds * 50); i++)
            GameLoop.Step(0.02);
    }
}
