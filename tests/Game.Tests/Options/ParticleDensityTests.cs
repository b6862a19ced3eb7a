namespace Game.Tests;

public class ParticleDensityTests
{
    [Fact]
    public void Particle_density_scales_the_original_emission_of_effects()
    {
        GameLoop.Reset();
        ST.ChangeParticleDensity(4);
        var effectObject = SceneObject.Create("Fire");
        var particles = effectObject.Add<ParticleSystem>();
        particles.Rate = 40;
        particles.RateOverDistance = 1;
        particles.Bursts = [new() { count = 3 }, new() { count = new(2, 6) }];
        effectObject.Add<ParticleSystemSettingApplier>();

        Check(1, 10, 1, new(1, 2));
        Check(4, 40, 3, new(2, 6));
        effectObject.Active = false;
        ST.ChangeParticleDensity(2);
        Assert.Equal(40, particles.Rate);
        effectObject.Active = true;
        Check(2, 20, 2, new(1, 3));
        ST.ChangeParticleDensity(0);
        Assert.False(particles.Emission);
        Check(4, 40, 3, new(2, 6));

        void Check(int density, float rate, float burst, Spread spread)
        {
            ST.ChangeParticleDensity(density);
            Assert.True(particles.Emission);
            Assert.Equal(
                (rate, 1, burst, spread),
                (particles.Rate.Min, particles.RateOverDistance.Min, particles.Bursts[0].count.Min, particles.Bursts[1].count));
        }
    }
}
