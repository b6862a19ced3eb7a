using System.Numerics;

namespace Game.Tests;

public class HelperTests
{
    [Fact]
    public void A_spiral_goes_around_ring_by_ring()
    {
        Vector2[] cells = [new(0, 0), new(0, -1), new(1, -1), new(1, 0), new(1, 1), new(0, 1), new(-1, 1), new(-1, 0), new(-1, -1), new(-1, -2)];
        Assert.Equal(cells, Enumerable.Range(-1, 10).Select(MathUtil.SpiralPos));
        // Two whole rings touch every cell of a 5 x 5 field once.
        Assert.Equal(25, Enumerable.Range(-1, 25).Select(MathUtil.SpiralPos).Distinct().Count(c => MathF.Abs(c.X) <= 2 && MathF.Abs(c.Y) <= 2));
    }

    [Fact]
    public void What_flies_to_somebody_arrives_where_he_has_gone()
    {
        GameLoop.Reset();
        var hero = SceneObject.Create("Hero").Transform;
        var loot = SceneObject.Create("Loot").Transform;
        (loot.Position, hero.Rotation) = (new(10, 0, 0), Rotations.FromEuler(0, 90, 0));
        loot.DOMoveInTargetLocalSpace(hero, new(0, 1, 0), 0.5f);
        GameLoop.Step(0.25);
        hero.Position = new(3, 0, 7);
        GameLoop.Step(0.3);
        Assert.Equal(new Vector3(3, 1, 7), loot.Position);
    }

    [Fact]
    public void The_density_of_particles_is_told_once_and_kept()
    {
        GameLoop.Reset();
        int before = ST.CurrentParticleDensity, other = before == 2 ? 3 : 2;
        List<int> told = [];
        ST.OnParticleSettingChange += told.Add;
        ST.ChangeParticleDensity(other);
        ST.ChangeParticleDensity(other);
        ST.OnParticleSettingChange -= told.Add;
        Assert.Equal([other], told);
        Assert.Equal(other, Preferences.GetInt("CurrentParticleDensity", 4));
        ST.ChangeParticleDensity(before);
    }
}
