namespace Game.Tests;

public class ParticleDensityTests
{
    [Fact]
    public void Effects_are_thinned_out_from_what_they_were_authored_with()
    {
        GameLoop.Reset();
        ST.ChangeParticleDensity(4);
        var made = SceneObject.Create("Fire");
        var fire = made.Add<ParticleSystem>();
        (fire.Rate, fire.RateOverDistance, fire.Bursts) = (40, 1, [new() { count = 3 }, new() { count = new(2, 6) }]);
        made.Add<ParticleSystemSettingApplier>();

        Check(1, 10, 1, new(1, 2));
        Check(4, 40, 3, new(2, 6));
        made.Active = false;
        ST.ChangeParticleDensity(2);
        Assert.Equal(40, fire.Rate);
        made.Active = true;
        Check(2, 20, 2, new(1, 3));
        ST.ChangeParticleDensity(0);
        Assert.False(fire.Emission);
        Check(4, 40, 3, new(2, 6));

        void Check(int density, float rate, float burst, Spread spread)
        {
            ST.ChangeParticleDensity(density);
            Assert.True(fire.Emission);
            Assert.Equal((rate, 1, burst, spread), (fire.Rate.Min, fire.RateOverDistance.Min, fire.Bursts[0].count.Min, fire.Bursts[1].count));
        }
    }
}
